/*
 * Keeps the neutral side's state for one match and passes work on to the camp, monster and reward
 * functions, many of which receive the manager itself to read and change that state. A step stores
 * its callbacks, handles camps and respawns, then moves monsters, then siege pioneers, and once a
 * second looks after the heroes. Between steps the world reports damage, deaths and casts through
 * the on... methods, some of which fall back on what the latest step stored.
 */
import type { SkillPrimitives } from '#core/combat/skill-primitives';
import { hasLiveBuff } from '#core/combat/unit-loadout';
import { onSmallMonsterDamaged, stepSmallMonster } from '#core/jungle/camp/camp-monster';
import {
  BARON_PIT,
  createCamps,
  DRAGON_PIT,
  dismissPioneer,
  forgetLostMonsters,
  type JungleCamp,
  refreshCampAliveMap,
} from '#core/jungle/camp/camps';
import { spawnCamp } from '#core/jungle/camp/spawn-camp';
import { onEpicMonsterDamaged, stepEpicMonster } from '#core/jungle/epic/epic-monster';
import { spawnSiegePioneer, stepSiegePioneers } from '#core/jungle/epic/siege-pioneer';
import { stepHeroUpkeep } from '#core/jungle/rewards/hero-upkeep';
import { applyCloudSoul, applyJungleHitEffects } from '#core/jungle/rewards/hit-effects';
import { grantBlueBuff, grantRedBuff } from '#core/jungle/rewards/jungle-buffs';
import { settleMonsterDeath } from '#core/jungle/rewards/monster-rewards';
import type { EventBus } from '#core/kernel/event-bus';
import type { Xoshiro128Random } from '#core/kernel/random-streams';
import type { LaneId, PlayTeam } from '#core/model/basics';
import type { MapLayout, ModeRules } from '#core/model/map-layout';
import type {
  DragonCounts,
  DragonElement,
  SiegePioneerSummonContext,
  TelemetrySink,
} from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import type { CampAliveInfo } from '#core/model/vision-records';
import type { DamageCtx, JungleCallbacks, PrimCtx } from '#core/model/world-contexts';
import type { VisionSystem } from '#core/vision/vision-system';

/**
 * Lower limit for the damage assumed when onMonsterDamagedByHero is called without one: an attack
 * damage of 4 counts as 10, while 0 is first replaced by 50.
 */
const LEAST_DAMAGE = 10;
const NO_UNITS: readonly Unit[] = [];

/**
 * The neutral side of a match: camps, river crabs, dragons, pioneers and the baron, with their rewards and
 * buffs. Each world has one and calls it only during its tick.
 */
export class JungleManager {
  /**
   * Keyed by camp id. The map's order is also the order in which camps due in the same step are
   * spawned and handed the random stream, so changing it can change a match.
   */
  readonly camps: Map<string, JungleCamp>;

  /**
   * Two separate calls, because a shared object would count each team's dragons for both.
   */
  readonly teamDragonCounts: Record<PlayTeam, DragonCounts> = { blue: noDragons(), red: noDragons() };
  readonly teamDragonTotal: Record<PlayTeam, number> = { blue: 0, red: 0 };
  readonly teamDragonSoul: Record<PlayTeam, DragonElement | null> = { blue: null, red: null };
  readonly firstTwoDragonElements: DragonElement[] = [];
  lockedSoulElement: DragonElement | null = null;
  /** Does not include elder dragons. */
  dragonsSpawned = 0;
  /** Whether a team has a soul; from then on only elder dragons spawn. */
  elderModeActive = false;

  pioneerSpawnsDone = 0;
  pioneerUnitId: number | null = null;

  /** Time from which each hero's soul effects may trigger again. */
  readonly soulCooldowns = new Map<string, number>();
  /** Hits counted by the thunder soul for each pair of attacker and target. */
  readonly thunderSoulStacks = new Map<string, { stacks: number; expireAt: number }>();

  // Callbacks of the latest step, for calls made between steps.
  lastCb: JungleCallbacks | null = null;
  lastDamageCtx: DamageCtx | undefined;
  lastPrimitives: SkillPrimitives | null = null;
  lastPrimCtx: PrimCtx | null = null;
  telemetry: TelemetrySink | undefined;

  private readonly cachedCampAliveMap = new Map<string, CampAliveInfo>();

  constructor(
    readonly map: MapLayout,
    readonly mode: ModeRules,
  ) {
    this.camps = createCamps(map, mode);
  }

  step(
    timeSec: number,
    dt: number,
    wholeSecond: boolean,
    rng: Xoshiro128Random,
    callbacks: JungleCallbacks,
    primitives: SkillPrimitives,
    primCtx: PrimCtx,
    damageCtx: DamageCtx,
    telemetry?: TelemetrySink,
  ): void {
    this.lastCb = callbacks;
    this.lastDamageCtx = damageCtx;
    this.lastPrimitives = primitives;
    this.lastPrimCtx = primCtx;
    // A step without telemetry keeps the earlier sink, unlike the callbacks above, which are
    // replaced each time. The code below uses the kept one, not the parameter.
    if (telemetry) this.telemetry = telemetry;
    const { map, telemetry: recorder } = this;
    const { navGrid, spatialHash } = primCtx;

    dismissPioneer(this, timeSec, callbacks);
    for (const camp of this.camps.values()) {
      // Comes before the test for an empty camp, so a camp whose last monster is forgotten here
      // can respawn in the same step.
      if (wholeSecond) forgetLostMonsters(camp, callbacks);
      // A camp respawns as a whole: while one of its monsters is left, the time is not looked at.
      if (camp.aliveIds.size === 0 && timeSec >= camp.respawnAt) {
        this.spawnCamp(camp, timeSec, rng, callbacks);
      }
    }
    // Fetched after the camp loop, so that monsters spawned there can already act in this tick.
    const units = callbacks.getUnits();
    for (let i = 0; i < units.length; i++) {
      const unit = units[i]!;
      // Tested when the unit's turn comes, since the step of an earlier monster may have changed
      // it.
      if (unit.kind !== 'monster' || !unit.alive || !unit.monsterData) continue;
      if (unit.monsterData.isEpic) {
        stepEpicMonster(unit, timeSec, dt, units, callbacks, primitives, primCtx, damageCtx, recorder);
      } else {
        stepSmallMonster(
          unit,
          timeSec,
          dt,
          units,
          callbacks.getUnit,
          primitives,
          primCtx,
          damageCtx,
          navGrid,
          recorder,
        );
      }
    }
    // No visibility test is passed, so the pioneers use the one from the damage context.
    stepSiegePioneers(timeSec, dt, units, map, navGrid, damageCtx, recorder, spatialHash);
    // The upkeep below receives no dt: it counts on being called once per second, and running it
    // every tick would multiply its effects.
    if (!wholeSecond) return;
    for (let i = 0; i < units.length; i++) {
      const unit = units[i]!;
      if (unit.kind !== 'hero' || !unit.alive || unit.team === 'neutral') continue;
      stepHeroUpkeep(this, unit, unit.team, timeSec, damageCtx);
    }
  }

  spawnCamp(camp: JungleCamp, timeSec: number, rng: Xoshiro128Random, callbacks: JungleCallbacks): void {
    // Calls the imported function of the same name, not this method.
    spawnCamp(this, camp, timeSec, rng, callbacks);
  }

  setTelemetry(telemetry: TelemetrySink): void {
    this.telemetry = telemetry;
  }

  // ---------------------------------------------------------------- queries

  /** Always returns the same map, which later calls update; do not keep it. */
  getCampAliveMap(): Map<string, CampAliveInfo> {
    refreshCampAliveMap(this.camps, this.cachedCampAliveMap);
    return this.cachedCampAliveMap;
  }

  getObjectiveRespawnSec(timeSec: number): { dragonSec: number; baronSec: number } {
    return {
      dragonSec: this.secondsUntil(DRAGON_PIT, timeSec),
      baronSec: this.secondsUntil(BARON_PIT, timeSec),
    };
  }

  private secondsUntil(campId: string, timeSec: number): number {
    const camp = this.camps.get(campId);
    // Zero has three meanings: the camp is alive, is due now, or does not exist on this map. A
    // camp due at 600 gives 60 when asked at 540.
    return camp && camp.aliveIds.size === 0 ? Math.max(0, camp.respawnAt - timeSec) : 0;
  }

  getLockedSoulElement(): DragonElement | null {
    return this.lockedSoulElement;
  }

  hasBaronBuff(unit: Unit, timeSec: number): boolean {
    return hasLiveBuff(unit, 'buff_baron', timeSec);
  }

  hasElderBuff(unit: Unit, timeSec: number): boolean {
    return hasLiveBuff(unit, 'buff_elder', timeSec);
  }

  // ---------------------------------------------------------------- what the world reports

  onMonsterDamagedByHero(
    monster: Unit,
    hero: Unit,
    timeSec: number,
    units: readonly Unit[] = this.lastCb?.getUnits() ?? NO_UNITS,
    damage = Math.max(LEAST_DAMAGE, hero.stats.ad || 50),
    damageCtx: DamageCtx | undefined = this.lastDamageCtx,
    telemetry: TelemetrySink | undefined = this.telemetry,
  ): void {
    // Arguments left out come from the latest step; before the first step the unit list is empty
    // and the damage context undefined.
    if (!monster.monsterData) return;
    if (monster.monsterData.isEpic) {
      onEpicMonsterDamaged(monster, hero, timeSec, damage, damageCtx, telemetry);
    } else {
      onSmallMonsterDamaged(monster, hero, timeSec, units, damage, telemetry);
    }
  }

  onMonsterDeath(
    monster: Unit,
    killer: Unit | null,
    timeSec: number,
    tick: number,
    units: readonly Unit[],
    events: EventBus,
    vision: VisionSystem,
    sourceKey?: string,
  ): void {
    const data = monster.monsterData;
    if (!data) return;
    // The manager goes along because the dragon counts, soul state and camps are kept here.
    settleMonsterDeath(this, { monster, data, killer, timeSec, tick, units, events, vision, sourceKey });
  }

  onHeroDealDamage(
    source: Unit,
    target: Unit,
    isAutoAttack: boolean,
    timeSec: number,
    damageCtx: DamageCtx,
  ): void {
    applyJungleHitEffects(this, source, target, isAutoAttack, timeSec, damageCtx);
  }

  /** Part of the world's interface; no jungle rule uses it. */
  onHeroTakeHeroDamage(_target: Unit, _timeSec: number): void {}

  onHeroCastUltimate(hero: Unit, timeSec: number): void {
    applyCloudSoul(this, hero, timeSec);
  }

  grantBlueBuff(hero: Unit, timeSec: number): void {
    grantBlueBuff(hero, timeSec);
  }

  grantRedBuff(hero: Unit, timeSec: number): void {
    grantRedBuff(hero, timeSec);
  }

  /** Uses the hero's pioneer eye; null when it has none or it has expired. */
  summonSiegePioneer(
    context: SiegePioneerSummonContext,
    hero: Unit,
    lane: LaneId,
    timeSec: number,
    telemetry: TelemetrySink | undefined = this.telemetry,
  ): Unit | null {
    // Spends the eye even when it turns out to be expired, so this must not be called just to ask
    // whether a summon is possible; holdsPioneerEye answers that without changing anything.
    return spawnSiegePioneer(context, hero, lane, timeSec, telemetry);
  }
}

function noDragons(): DragonCounts {
  return { fire: 0, mountain: 0, ocean: 0, cloud: 0, thunder: 0 };
}
