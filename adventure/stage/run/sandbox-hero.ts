import type { StageBlessing } from '#adventure/stage/catalog/affixes-and-blessings';
import type { StageEnemyKind } from '#adventure/stage/catalog/stage-records';
import { CORE_HIT_COLOR, observeCoreEvent } from '#adventure/stage/run/combat-observer';
import { isSteering, type StageInput } from '#adventure/stage/run/input-trace';
import { killEnemy } from '#adventure/stage/run/run-damage';
import {
  beginOrbWalk,
  endOrbWalk,
  failure,
  hasLeftAttackPos,
  SUCCESS,
  settleChance,
} from '#adventure/stage/run/run-lesson';
import type { StageEnemy } from '#adventure/stage/run/run-records';
import { describeStageArena, StageCombatAdapter } from '#adventure/stage/run/stage-combat-adapter';
import type { HitOnPlayer, HitOutcome, StageHero } from '#adventure/stage/run/stage-hero';
import type { StageRun } from '#adventure/stage/run/stage-run';
import { applyCc } from '#core/combat/crowd-control-effects';
import { getShieldTotal } from '#core/combat/heals-and-shields';
import { findBuffByKey } from '#core/combat/unit-loadout';
import { SKILL_KEYS, type SkillKey } from '#core/model/basics';
import { type CcType, hasCc } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';
import type { CombatSandboxOptions } from '#core/sessions/combat-sandbox';

const KILL_REWARD = { xp: 60, gold: 35 };
const KILL_WORTH: Record<StageEnemyKind, number> = { imp: 1, archer: 1, guardian: 2, elite: 3, boss: 5 };
/** Skills that have not hit anything after this time count as missed. */
const SKILL_FLIGHT_TICKS = 60;

const ORB_WALK = { criteria: 'Committed core auto attack followed by movement' };
const STOOD_STILL = failure('no_post_attack_move', '普攻出手后及时侧移');
const SKILL_MISSED = failure('projectile_missed', '技能未命中，尝试预判目标移动方向');
const HERO_SLOW = 0.35;
/** Whoever has one of them before a hit is not affected by its crowd control. */
const HERO_IMMUNITIES: readonly CcType[] = ['invulnerable', 'stasis', 'untargetable', 'spell_shield'];
/** The buff of a defensive stance. The hero's combo lesson checks how much damage it has prevented. */
const GUARD_STANCE_KEY = 'daomei_w_guard';

/** A real hero, simulated in its own combat sandbox; the run's player is a copy of its state. */
export class SandboxHero implements StageHero {
  readonly combat: StageCombatAdapter;
  readonly coreCasts = new Map<SkillKey, CoreCast>();

  constructor(
    readonly run: StageRun,
    hero: CombatSandboxOptions['hero'],
  ) {
    const { seed, stage, nativeDrill, player } = run;
    this.combat = new StageCombatAdapter({ seed, arena: describeStageArena(stage.arenaRadius), hero });
    this.combat.heroTargets = nativeDrill;
    this.combat.syncPlayer(player);
  }

  step(input: StageInput): void {
    stepCoreHero(this, input);
  }

  bless(blessing: StageBlessing): void {
    this.combat.applyBlessing(blessing);
    this.combat.syncPlayer(this.run.player);
  }

  takeHit(hit: HitOnPlayer): HitOutcome {
    return damageCoreHero(this, hit);
  }

  /** The sandbox reports it as an event, which the observer shows. */
  heal(amount: number): number {
    return this.combat.healHero(Math.round(amount));
  }

  setHealth(hp: number): void {
    this.run.player.hp = hp;
    this.combat.hero.hp = hp;
  }
}

/** The latest cast of a real hero's skill slot. */
interface CoreCast {
  /** The skill's id, the same for its recast. */
  id: string;
  /** The same moment in ticks of the sandbox and of the run. */
  eventTick: number;
  tick: number;
  trialIndex?: number;
  opportunityId?: string;
}

/** Copies the enemies into the sandbox, gives the orders, runs one tick and copies the results back. */
function stepCoreHero(self: SandboxHero, input: StageInput): void {
  const { run, combat } = self;
  const { player } = run;
  const { hero } = combat;
  const ranksBefore = player.skillRanks;
  combat.syncTargets(run.enemies);
  combat.input(input, player, chooseTarget(run, input));
  const { events, attackTelemetry } = combat.stepTick();
  combat.syncPlayer(player);
  for (const slot of SKILL_KEYS)
    if (player.skillRanks[slot] !== ranksBefore[slot]) run.updateSkillCooldown(slot);

  if (isOwnStep(hero, input) && hasLeftAttackPos(run)) endOrbWalk(run, SUCCESS, ORB_WALK);
  if (attackTelemetry.committed) {
    endOrbWalk(run, STOOD_STILL, ORB_WALK);
    beginOrbWalk(run);
    const target = run.livingEnemy(combat.enemyId(attackTelemetry.targetId ?? 0));
    const { x, z, heroId } = player;
    run.pushEvent({
      kind: 'skill_cast',
      x,
      z,
      targetX: target?.x,
      targetZ: target?.z,
      heroId,
      color: run.skills.Q.color,
    });
  }
  for (const event of events) observeCoreEvent(self, event);
  for (const cast of self.coreCasts.values()) {
    if (run.tickCount - cast.tick < SKILL_FLIGHT_TICKS) continue;
    settleChance(run, cast.opportunityId, SKILL_MISSED);
    cast.opportunityId = undefined;
  }

  for (const enemy of run.enemies) {
    if (!enemy.alive) continue;
    combat.updateTarget(enemy);
    if (enemy.hp <= 0) settleDeath(run, combat, enemy);
  }
  if (player.xp !== hero.xp || player.gold !== hero.gold) combat.syncPlayer(player);
}

/** The chosen enemy, otherwise the one nearest to the aim, otherwise the one nearest to the hero. */
function chooseTarget(run: StageRun, { targetId, aimX, aimZ }: StageInput): StageEnemy | null {
  const anywhere = 2 * run.stage.arenaRadius + 1;
  if (!targetId && aimX !== undefined && aimZ !== undefined)
    return run.findNearestEnemyFrom(aimX, aimZ, anywhere);
  return run.selectEnemy(anywhere, targetId);
}

/** Movement by dashes, blinks or displacements does not count as the player's own. */
function isOwnStep(hero: Unit, input: StageInput): boolean {
  const casts = input.castSkill !== undefined || input.castSpellSlot !== undefined;
  return isSteering(input) && !casts && !hero.activeDash && !hero.activeDisplace;
}

function settleDeath(run: StageRun, combat: StageCombatAdapter, enemy: StageEnemy): void {
  if (!run.nativeDrill) {
    killEnemy(run, enemy, CORE_HIT_COLOR);
    if (run.stage.isHeroTrial) return;
    combat.addXp(KILL_REWARD.xp * KILL_WORTH[enemy.kind]);
    combat.addGold(KILL_REWARD.gold * KILL_WORTH[enemy.kind]);
  } else if (run.executionPos && enemy === run.enemies.at(-1)) enemy.alive = false;
  else {
    // Makes the next synchronisation create a new unit for it.
    enemy.hp = enemy.maxHp;
    combat.removeEnemy(enemy.id);
  }
}

// ---------------------------------------------------------------- hits on the hero

function damageCoreHero(self: SandboxHero, hit: HitOnPlayer): HitOutcome {
  const { run, combat } = self;
  const { damage, cc = 'none', ccDuration = 0, sourceId = '' } = hit;
  const { player } = run;
  const { hero } = combat;
  const now = combat.world.timeSec;
  const shieldBefore = getShieldTotal(hero, now);
  const wasImmune = HERO_IMMUNITIES.some((type) => hasCc(hero, type));
  const dealt = combat.damageHero(sourceId, damage);
  if (dealt > 0) {
    creditGuardStance(self, dealt);
    player.damageTaken += dealt;
    run.pushEvent({ kind: 'damage', x: player.x, z: player.z, value: Math.round(dealt), color: '#DFB45E' });
  }
  if (!wasImmune && cc !== 'none' && ccDuration > 0 && hero.alive) {
    const type = cc === 'knockup' ? 'airborne' : cc;
    const magnitude = cc === 'slow' ? HERO_SLOW : 0;
    applyCc(
      hero,
      {
        type,
        sourceId: combat.enemy(sourceId)?.id ?? 0,
        duration: ccDuration,
        magnitude,
        fromEnemyAbility: true,
      },
      now,
    );
  }
  if (dealt > 0) return 'hit';
  return getShieldTotal(hero, now) < shieldBefore ? 'shield_absorb' : 'invuln_evade';
}

function creditGuardStance({ run, combat, coreCasts }: SandboxHero, dealt: number): void {
  const reduction = findBuffByKey(combat.hero, GUARD_STANCE_KEY)?.modifiers?.damageReductionPct;
  const cast = run.trialCastAt(coreCasts.get('W')?.trialIndex);
  if (cast && reduction) cast.absorbedDamage = (dealt * reduction) / Math.max(0.01, 1 - reduction);
}
