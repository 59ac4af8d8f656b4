/*
 * Runs the structures of a match. Each step refreshes what can be attacked, fills a shared frame
 * with the tick's data, steps every structure with it, and then lets the fountains heal and fire.
 * Destruction arrives from outside between those steps: it settles gold, events, the respawn time
 * or the winner, and marks the attack flags as outdated. The next step then recomputes them. The
 * rules for targets, rewards and access live in the imported functions; the state that must
 * outlast a tick is kept here.
 */
import type { SkillPrimitives } from '#core/combat/skill-primitives';
import type { EventBus } from '#core/kernel/event-bus';
import { truncate } from '#core/kernel/reused-list';
import type { SpatialHashGrid } from '#core/kernel/spatial-hash-grid';
import { LANE_CONFIG } from '#core/lanes/lane-config';
import {
  createFountainObelisk,
  FOUNTAIN_HEAL_SEC,
  type FountainObeliskState,
  healAtFountains,
  isValidFountainTarget,
  stepFountainLaser,
} from '#core/lanes/structures/fountain';
import { updateStructureSelectability } from '#core/lanes/structures/structure-access';
import { type Destruction, payForInhibitor, payForTurret } from '#core/lanes/structures/structure-rewards';
import { type StructureFrame, stepTurret } from '#core/lanes/structures/turret-step';
import { registerTurretDiveAggro, releaseTurretTarget } from '#core/lanes/structures/turret-targeting';
import { enemyTeam, type LaneId, type PlayTeam, TIME_SLACK, type Vec2 } from '#core/model/basics';
import type { MapLayout, ModeRules } from '#core/model/map-layout';
import type { DeclareWinner, TeamVisibilityTest, TelemetrySink, UnitLookup } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import { isSiegePioneer } from '#core/model/unit-kinds';
import type { DamageCtx, PrimCtx } from '#core/model/world-contexts';

/**
 * The flags are also refreshed at this interval, which catches changes that nobody marked as
 * dirty.
 */
const TICKS_PER_REFRESH = 30;
const INHIBITOR = { regenPerSec: 15, regenDelaySec: 8, respawnSec: LANE_CONFIG.inhibitor.respawnSec };
const NEXUS = LANE_CONFIG.nexus;

/** Turrets, inhibitors, nexuses and fountains of a match. */
export class StructureManager {
  /**
   * Set once, by the first turret to fall, and kept for the rest of the match.
   */
  firstTowerKillerTeam: PlayTeam | null = null;
  fountainTimer = 0;
  /**
   * Stands in for the current time when `onHeroHarmHero` is called without one.
   */
  lastStepNow = 0;
  /**
   * Starts as true so that the first step opens the outer turrets.
   */
  selectabilityDirty = true;
  readonly fountainObelisks: Record<PlayTeam, FountainObeliskState> = {
    blue: createFountainObelisk(),
    red: createFountainObelisk(),
  };

  /**
   * One set serves both fountains, because their lasers run one after the other and keep nothing
   * in it.
   */
  private readonly fountainScratch = { found: [] as Unit[], seenIds: new Set<number>() };
  /** Match state used by structures, refilled on every step. */
  private readonly frame: StructureFrame;

  constructor(
    readonly map: MapLayout,
    readonly mode: ModeRules,
  ) {
    // The cast hides that most fields are still missing; `step` fills them in before the frame is
    // passed on.
    this.frame = { mode, besiegers: { blue: [], red: [] } } as unknown as StructureFrame;
  }

  /** Runs every tick over all units. */
  step(
    timeSec: number,
    dt: number,
    tick: number,
    units: readonly Unit[],
    primitives: SkillPrimitives,
    primCtx: PrimCtx,
    damageCtx: DamageCtx,
    events: EventBus,
    isVisible: TeamVisibilityTest,
    onInhibitorRespawn: (unit: Unit) => void,
    telemetry?: TelemetrySink,
  ): void {
    this.lastStepNow = timeSec;
    if (this.selectabilityDirty || tick % TICKS_PER_REFRESH === 1) {
      this.updateStructureSelectability(units);
      this.selectabilityDirty = false;
    }
    const getUnit = primCtx.getUnit ?? damageCtx.getUnit;
    // The same object is refilled every tick, so code that holds on to it will see later values.
    const { frame } = this;
    frame.timeSec = timeSec;
    frame.dt = dt;
    frame.tick = tick;
    frame.units = units;
    frame.primitives = primitives;
    frame.primCtx = primCtx;
    frame.damageCtx = damageCtx;
    frame.events = events;
    frame.isVisible = isVisible;
    frame.getUnit = getUnit;
    frame.telemetry = telemetry;

    // Must run before the loop, so that every turret finds this tick's attackers in the frame.
    listBesiegers(units, frame.besiegers);
    for (let i = 0; i < units.length; i++) {
      const unit = units[i]!;
      if (unit.kind === 'turret') {
        if (unit.alive && unit.turretData) stepTurret(frame, unit, unit.turretData);
      } else if (unit.kind === 'inhibitor') {
        // Called for destroyed inhibitors too, as they have a respawn time to wait for.
        this.stepInhibitor(frame, unit, onInhibitorRespawn);
      } else if (unit.kind === 'nexus') {
        regenerate(unit, timeSec, dt, NEXUS.regenPerSec, NEXUS.regenDelaySec);
      }
    }

    this.fountainTimer += dt;
    if (this.fountainTimer >= FOUNTAIN_HEAL_SEC - TIME_SLACK) {
      // Subtracting keeps the remainder, where a reset to 0 would slow the healing down. At 30
      // ticks per second, the first round comes after 8 ticks with 0.017 left over, and the next
      // after 7 more.
      this.fountainTimer -= FOUNTAIN_HEAL_SEC;
      this.stepFountainHealing(timeSec, units);
    }
    this.stepFountainObelisks(timeSec, units, damageCtx, getUnit, primCtx.spatialHash);
  }

  private stepInhibitor(frame: StructureFrame, unit: Unit, onRespawn: (unit: Unit) => void): void {
    const data = unit.inhibitorData;
    if (!data) return;
    const { timeSec, tick, dt, events } = frame;
    if (unit.alive) {
      regenerate(unit, timeSec, dt, INHIBITOR.regenPerSec, INHIBITOR.regenDelaySec);
      return;
    }
    // A `respawnAt` of 0 means that no respawn is scheduled.
    if (data.respawnAt <= 0 || timeSec < data.respawnAt) return;
    unit.alive = true;
    unit.hp = unit.stats.maxHp;
    data.respawnAt = 0;
    // The refresh of this step has already run, so the way to the nexus closes on the next one.
    this.selectabilityDirty = true;
    // Called once the unit is alive with full health, so the callback sees the finished state.
    onRespawn(unit);
    const { mapId } = data;
    events.emit({ type: 'InhibitorRespawn', tick, timeSec, inhibitorId: unit.id, mapId, team: unit.team });
  }

  onStructureDestroyed(
    structure: Unit,
    killer: Unit | null,
    units: readonly Unit[],
    timeSec: number,
    tick: number,
    events: EventBus,
    declareWinner: DeclareWinner,
  ): void {
    this.selectabilityDirty = true;
    const winners = structure.team === 'blue' ? 'red' : 'blue';
    const fall: Destruction = { structure, killer, winners, units, mode: this.mode, timeSec, tick, events };
    const { id, team, turretData, inhibitorData } = structure;
    if (structure.kind === 'nexus') {
      declareWinner(winners, 'nexus_destroyed');
    } else if (turretData) {
      releaseTurretTarget(turretData);
      // Has to be read before the next line fills in the team, or no turret would ever count as
      // the first.
      const isFirst = this.firstTowerKillerTeam === null;
      // The opposing team gets the credit even if a minion or nobody made the kill.
      this.firstTowerKillerTeam ??= winners;
      payForTurret(fall, turretData, isFirst);
      const { mapId } = turretData;
      const killerId = killer?.id ?? null;
      events.emit({ type: 'TowerDestroy', tick, timeSec, turretId: id, mapId, team, killerId });
    } else if (inhibitorData) {
      // Set before the event below, which reports the time.
      inhibitorData.respawnAt = timeSec + INHIBITOR.respawnSec;
      payForInhibitor(fall);
      const { mapId, respawnAt } = inhibitorData;
      events.emit({ type: 'InhibitorDestroy', tick, timeSec, inhibitorId: id, mapId, team, respawnAt });
    }
  }

  /** Makes turrets in range of both heroes attack the hero who harmed the other. */
  onHeroHarmHero(
    units: readonly Unit[],
    attacker: Unit,
    victim: Unit,
    isVisible: TeamVisibilityTest,
    timeSec = this.lastStepNow,
    getUnit?: UnitLookup,
    telemetry?: TelemetrySink,
  ): void {
    registerTurretDiveAggro(units, attacker, victim, isVisible, timeSec, getUnit, telemetry);
  }

  /** Lanes in which the opposing team's inhibitor is destroyed. */
  getDownEnemyInhibitors(units: readonly Unit[], team: PlayTeam): Set<LaneId> {
    const down = new Set<LaneId>();
    for (const unit of units) {
      if (unit.inhibitorData && !unit.alive && unit.team === enemyTeam(team))
        down.add(unit.inhibitorData.lane);
    }
    return down;
  }

  updateStructureSelectability(units: readonly Unit[]): void {
    updateStructureSelectability(units);
  }

  // ---------------------------------------------------------------- fountains

  /** The unit that a team's fountain laser is hitting. */
  getFountainTargetId(team: PlayTeam): number | null {
    return this.fountainObelisks[team].currentTargetId;
  }

  isValidFountainTarget(team: PlayTeam, fountain: Vec2, range: number, unit?: Unit): boolean {
    return isValidFountainTarget(team, fountain, range, unit);
  }

  stepFountainHealing(timeSec: number, units: readonly Unit[]): void {
    // In modes without fountain healing the timer runs on, but the rounds do nothing. The laser
    // does not depend on this setting.
    if (this.mode.fountainHeals) healAtFountains(this.map, timeSec, units);
  }

  stepFountainObelisks(
    timeSec: number,
    units: readonly Unit[],
    damageCtx: DamageCtx,
    getUnit: UnitLookup,
    spatialHash?: SpatialHashGrid,
  ): void {
    const { map, fountainObelisks, fountainScratch } = this;
    stepFountainLaser(
      'blue',
      fountainObelisks.blue,
      map,
      timeSec,
      units,
      damageCtx,
      getUnit,
      fountainScratch,
      spatialHash,
    );
    stepFountainLaser(
      'red',
      fountainObelisks.red,
      map,
      timeSec,
      units,
      damageCtx,
      getUnit,
      fountainScratch,
      spatialHash,
    );
  }
}

/**
 * Overwrites the lists from the start and then cuts them to length, which avoids new arrays each
 * tick. Without the cut, units from an earlier tick would remain at the end.
 */
function listBesiegers(units: readonly Unit[], besiegers: Record<PlayTeam, Unit[]>): void {
  let blue = 0;
  let red = 0;
  for (let i = 0; i < units.length; i++) {
    const unit = units[i]!;
    if (!unit.alive || !isBesieger(unit)) continue;
    if (unit.team === 'blue') besiegers.blue[blue++] = unit;
    else if (unit.team === 'red') besiegers.red[red++] = unit;
  }
  truncate(besiegers.blue, blue);
  truncate(besiegers.red, red);
}

function isBesieger(unit: Unit): boolean {
  return unit.kind === 'minion' || isSiegePioneer(unit);
}

function regenerate(unit: Unit, timeSec: number, dt: number, perSec: number, delaySec: number): void {
  const { maxHp } = unit.stats;
  // Any newer damage restarts the delay. A dead unit is left alone, since an inhibitor comes back
  // through its respawn and not by regaining health.
  if (!unit.alive || unit.hp >= maxHp || timeSec - unit.lastDamagedAt < delaySec) return;
  unit.hp = Math.min(maxHp, unit.hp + perSec * dt);
}
