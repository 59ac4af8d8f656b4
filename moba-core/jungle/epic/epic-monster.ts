/*
 * Drives the fights of dragons, the pioneer and the baron, and reports their state.
 * stepEpicMonster packs the inputs of a step into a tick and hands it with EPIC_RULES to
 * stepMonster; through those rules act handles phases, the rear eye, the baron's threat and the
 * special attacks. onEpicMonsterDamaged is the second way in: hits add threat, give an idle
 * monster its target, break a soft reset and may strike the pioneer's eye. Both paths share
 * monsterData, so what a hit writes there shapes the next step.
 */
import type { SkillPrimitives } from '#core/combat/skill-primitives';
import { castDragonWakeRoar } from '#core/jungle/epic/dragon-skills';
import {
  BARON_ATTACK_SPEED,
  beginEpicHardReset,
  beginEpicSoftReset,
  ELDER_ATTACK_SPEED,
  type EpicScratch,
  finishEpicMonsterReset,
} from '#core/jungle/epic/epic-resets';
import { applyBaronCorrosion, applyBaronGaze, stepEpicSkills } from '#core/jungle/epic/epic-skills';
import { hurtThroughRearEye, isRearEyeHit, isStruckFromBehind } from '#core/jungle/epic/rear-eye';
import { FULL_PATIENCE, stepMonster } from '#core/jungle/monster/monster-fight';
import { logMonster } from '#core/jungle/monster/monster-log';
import { hasWallBetweenPoints } from '#core/jungle/monster/monster-motion';
import { interruptSoftReset, isInHardReset } from '#core/jungle/monster/monster-resets';
import type { MonsterRules } from '#core/jungle/monster/monster-rules';
import { setMonsterBaseAttackSpeed } from '#core/jungle/monster/monster-stats';
import { addThreat, isVisibleToMonster, threatOf } from '#core/jungle/monster/monster-targets';
import {
  distanceToCamp,
  edgeDistance,
  fillMonsterTick,
  type MonsterTick,
} from '#core/jungle/monster/monster-tick';
import type { MonsterData, MonsterResetPhase, MonsterType } from '#core/model/monsters';
import type { DragonElement, TelemetrySink } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import type { DamageCtx, JungleCallbacks, PrimCtx } from '#core/model/world-contexts';
import type { NavGrid } from '#core/navigation/nav-grid';

// Dragons, the rift pioneer and the baron: the common monster fight plus special attacks, phases and their
// own rules for targets.

const LEAST_THREAT = 10;
const SECOND_PHASE_HEALTH = 0.5;

/**
 * In a fight without a hit on it, the eye is open for 4.5 s and then shut for at least 10 s. A hit
 * takes 12% of maximum health, capped at 2000: 1200 for 10000 health, with the cap reached at
 * about 16667.
 */
const REAR_EYE = { openSec: 4.5, shutSec: 10, mostDamage: 2000, damageShare: 0.12 };

/**
 * The baron changes to a unit whose threat exceeds its target's by this factor, at most once per interval.
 */
const BARON_SWAP = { everySec: 4, threatLead: 1.1, threatKept: 0.85 };

const EPIC_RULES: MonsterRules = {
  softResetHealAtHome: 0.06,
  isPrey: isEpicCombatant,
  isValidTarget: (monster, data, candidate, { now, navGrid }) =>
    isValidEpicMonsterTarget(monster, data, candidate, now, navGrid),
  // Otherwise heroes could hurt a monster that never moves from where it cannot hit them.
  reachBeyondLeash: ({ baseStats }) => (baseStats.ms > 0 ? 250 : 0),
  onTargetSwitch: noteSwitch,
  findLeader: () => null,
  beginSoftReset: (monster, data, { now, telemetry }) => beginEpicSoftReset(monster, data, now, telemetry),
  beginHardReset: (monster, data, { now, telemetry }) => beginEpicHardReset(monster, data, now, telemetry),
  finishReset: finishEpicMonsterReset,
  act,
  flankDistance: () => 0,
};

export function stepEpicMonster(
  monster: Unit,
  now: number,
  dt: number,
  units: readonly Unit[],
  callbacks: JungleCallbacks,
  primitives: SkillPrimitives,
  primCtx: PrimCtx,
  damageCtx: DamageCtx,
  telemetry?: TelemetrySink,
): void {
  const data = monster.monsterData;
  if (!monster.alive || !data) return;
  const tick = fillMonsterTick(
    now,
    dt,
    units,
    callbacks.getUnit,
    primitives,
    primCtx,
    damageCtx,
    primCtx.navGrid,
    telemetry,
  );
  stepMonster(monster, data, tick, EPIC_RULES);
}

/** Units that an epic monster may attack: heroes and units that fight for them. */
export function isEpicCombatant(unit: Unit): boolean {
  if (unit.kind === 'hero') return true;
  if (unit.kind !== 'summon' || unit.team === 'neutral' || !unit.summonData) return false;
  return !unit.summonData.isTrap && unit.summonData.templateId !== 'spirit_fruit_plant';
}

/** The baron cannot move, so it also ignores units hidden behind a wall. */
export function isValidEpicMonsterTarget(
  monster: Unit,
  data: MonsterData,
  candidate: Unit,
  now: number,
  navGrid?: NavGrid,
): boolean {
  if (!isVisibleToMonster(monster, data, candidate, now)) return false;
  if (data.monsterType !== 'baron' || !navGrid) return true;
  return !hasWallBetweenPoints(navGrid, monster.x, monster.y, candidate.x, candidate.y);
}

// ---------------------------------------------------------------- fighting

function act(monster: Unit, data: MonsterData, target: Unit, tick: MonsterTick): boolean {
  // Runs before the early returns below, so a pioneer in mid-swing or a dragon about to roar still
  // changes phase on time.
  enterPhase(monster, data, tick);
  switch (data.monsterType) {
    case 'pioneer':
      openRearEye(data, tick.now);
      // The auto attack has no target until the lock set by showCast has passed, 1.15 s for a
      // swipe (0.65 + 0.5). Returning here also skips stepEpicSkills, so the pioneer's cooldowns
      // stand still meanwhile.
      if (isSwinging(monster, tick.now)) {
        monster.autoAttack.targetId = null;
        return false;
      }
      break;
    case 'baron':
      markVictim(monster, data, target, tick.now);
      // A swap changes the stored target but not the local one, so an attack cast below in this
      // step still aims at the old target.
      swapByThreat(monster, data, target, tick);
      break;
    default:
      // The roar takes the place of the special attacks for this step. finishEpicMonsterReset
      // clears the flag, so the dragon roars again after a full reset.
      if (!data.wakeRoarDone) {
        wake(monster, data, tick);
        return true;
      }
  }
  stepEpicSkills(monster, data, target, tick);
  return true;
}

/** At half health, the elder dragon and the baron attack faster until they reset. */
function enterPhase(monster: Unit, data: MonsterData, { telemetry }: MonsterTick): void {
  // Phase 2 stays even if the monster heals above half, until finishEpicMonsterReset sets it back
  // to 1. A dragon or pioneer gets the number too, but no change of speed.
  if (data.phase === 2 || monster.hp > SECOND_PHASE_HEALTH * monster.stats.maxHp) return;
  data.phase = 2;
  const { as } = monster.baseStats;
  if (data.monsterType === 'elder_dragon') {
    setMonsterBaseAttackSpeed(monster, Math.max(as, ELDER_ATTACK_SPEED.enraged));
    telemetry?.incEnv('elderEnrages');
  } else if (data.monsterType === 'baron') {
    setMonsterBaseAttackSpeed(monster, Math.max(as, BARON_ATTACK_SPEED.frenzied));
    telemetry?.incEnv('baronFrenzies');
  }
}

function wake(monster: Unit, data: MonsterData, tick: MonsterTick): void {
  const scratch: EpicScratch = monster.customState;
  // Saved before the roar, because finishEpicMonsterReset puts this value back. A later roar keeps
  // the first value, so a changed speed cannot replace the original one.
  if (data.monsterType === 'dragon') scratch._dragonBaseAs ??= monster.baseStats.as;
  const { now, units, primitives, primCtx, damageCtx, telemetry } = tick;
  castDragonWakeRoar(monster, data, now, units, primitives, primCtx, damageCtx, telemetry);
}

function isSwinging(monster: Unit, now: number): boolean {
  const scratch: EpicScratch = monster.customState;
  return now < (scratch._pioneerFacingLockUntil ?? 0);
}

function openRearEye(data: MonsterData, now: number): void {
  if (now < (data.eyeOpenUntil ?? 0) || now < (data.eyeCooldownUntil ?? 0)) return;
  // Both ends are fixed at the moment of opening: an eye opened at 100 s shuts at 104.5 and may
  // reopen from 114.5. strikeRearEye overwrites both, so a hit at 102 s allows the next opening
  // from 112.
  data.eyeOpenUntil = now + REAR_EYE.openSec;
  data.eyeCooldownUntil = data.eyeOpenUntil + REAR_EYE.shutSec;
}

/** Every attack of the baron marks its target, reduces its resistances and lowers its threat. */
function markVictim(baron: Unit, data: MonsterData, target: Unit, now: number): void {
  const scratch: EpicScratch = baron.customState;
  const { attackSeq } = baron.autoAttack;
  // act runs far more often than the baron attacks; comparing the sequence number with the last
  // one handled keeps one attack from marking the target repeatedly.
  if (attackSeq <= (scratch._baronLastSeq ?? 0)) return;
  scratch._baronLastSeq = attackSeq;
  applyBaronGaze(baron, target, now);
  applyBaronCorrosion(baron, target, now);
  // Each attack takes off 15%, so 1000 threat becomes 850 and then 722.5, unless the target adds
  // more.
  data.threatTable?.set(target.id, threatOf(data, target.id) * BARON_SWAP.threatKept);
}

/** The marked target deals only half damage, so other attackers soon exceed its threat. */
function swapByThreat(baron: Unit, data: MonsterData, target: Unit, tick: MonsterTick): void {
  const { now, units, telemetry } = tick;
  if (baron.autoAttack.phase === 'windup') return;
  // A missing time counts as infinitely long ago, so the first swap needs no wait.
  if (now - (data.lastTargetSwitchAt ?? Number.NEGATIVE_INFINITY) < BARON_SWAP.everySec) return;
  let rival: Unit | null = null;
  // The bar starts at 1.1 times the target's threat and rises with each better rival, so the loop
  // ends with the highest one; on a tie the earlier unit stays. With 850 threat on the target, a
  // hero needs more than 935. The target cannot pass its own bar.
  let mostThreat = BARON_SWAP.threatLead * threatOf(data, target.id);
  for (let i = 0; i < units.length; i++) {
    const unit = units[i]!;
    if (unit.kind !== 'hero') continue;
    const threat = threatOf(data, unit.id);
    if (threat <= mostThreat || edgeDistance(baron, unit) > baron.stats.range) continue;
    if (!EPIC_RULES.isValidTarget(baron, data, unit, tick)) continue;
    rival = unit;
    mostThreat = threat;
  }
  if (!rival) return;
  data.aggroTargetId = rival.id;
  baron.autoAttack.targetId = rival.id;
  noteSwitch(baron, data, tick);
  telemetry?.incEnv('baronAggroSwaps');
}

function noteSwitch(_monster: Unit, data: MonsterData, { now }: MonsterTick): void {
  // Also serves as onTargetSwitch, so a change made by the common fight restarts the baron's 4 s
  // interval as well.
  data.aggroSwitchCount = (data.aggroSwitchCount ?? 0) + 1;
  data.lastTargetSwitchAt = now;
}

// ---------------------------------------------------------------- being hit

/** Called when a hero, or a unit summoned by one, has damaged the monster. */
export function onEpicMonsterDamaged(
  monster: Unit,
  hero: Unit,
  now: number,
  threat = 50,
  damageCtx?: DamageCtx,
  telemetry?: TelemetrySink,
): void {
  const data = monster.monsterData;
  // Damage from hurtThroughRearEye may lead back here while it is being applied; leaving at once
  // keeps it from adding threat or striking the eye again.
  if (isRearEyeHit() || !data?.isEpic) return;
  data.lastDamagedByHeroAt = now;
  data.lastAttackerId = hero.id;
  if (isInHardReset(data)) return;
  if (data.resetPhase === 'soft') {
    const { leashRadius } = data;
    // The hit cannot break the reset when monster and hero are both outside the leash; one of them
    // inside is enough.
    if (distanceToCamp(data, monster) > leashRadius && distanceToCamp(data, hero) > leashRadius) return;
    interruptSoftReset(monster, data, now);
    data.aggroTargetId = hero.id;
    const { monsterType, patience } = data;
    logMonster(telemetry, now, monster, `soft reset interrupted by hero#${hero.id}`, {
      monsterType,
      patience,
    });
  }
  data.patience ??= FULL_PATIENCE;
  addThreat(data, hero.id, Math.max(LEAST_THREAT, threat));
  if (data.aggroTargetId === null) {
    data.aggroTargetId = hero.id;
    data.inCampSince = now;
  }
  if (data.monsterType === 'pioneer') strikeRearEye(monster, data, hero, now, damageCtx, telemetry);
}

function strikeRearEye(
  monster: Unit,
  data: MonsterData,
  hero: Unit,
  now: number,
  damageCtx: DamageCtx | undefined,
  telemetry: TelemetrySink | undefined,
): void {
  if (!monster.alive || now >= (data.eyeOpenUntil ?? 0) || !isStruckFromBehind(monster, hero)) return;
  // The eye is shut before the damage is dealt, so one opening yields one hit. The cooldown counts
  // from the hit, not from the planned closing time.
  data.eyeOpenUntil = 0;
  data.eyeCooldownUntil = now + REAR_EYE.shutSec;
  const amount = Math.min(REAR_EYE.mostDamage, REAR_EYE.damageShare * monster.stats.maxHp);
  telemetry?.incEnv('pioneerEyeProcs');
  if (telemetry?.enabled) {
    const damage = Math.round(amount);
    const message = `${monster.name} rear eye procced by hero#${hero.id} for ${damage} true dmg`;
    telemetry.log(now, 'boss', message, { team: hero.team, unitId: monster.id });
  }
  if (!damageCtx) return;
  hurtThroughRearEye(monster, hero, amount, damageCtx);
}

// ---------------------------------------------------------------- what bots see

export type EpicMonsterType = Extract<MonsterType, 'dragon' | 'elder_dragon' | 'pioneer' | 'baron'>;

export interface EpicMonsterStatus {
  monsterType: EpicMonsterType;
  inCombat: boolean;
  resetting: boolean;
  resetPhase: MonsterResetPhase;
  phase: number;
  patience: number;
  aggroTargetId: number | null;
  hpRatio: number;
  eyeOpen: boolean;
  eyeRemainingSec: number;
  nextSkill1Sec: number;
  nextSkill2Sec: number;
  nextSkill3Sec: number;
  dragonElement: DragonElement | undefined;
}

/** Null for everything that is no epic monster. */
export function getEpicMonsterStatus(monster: Unit, now: number): EpicMonsterStatus | null {
  const data = monster.monsterData;
  if (!data?.isEpic || !isEpicType(data.monsterType)) return null;
  const { monsterType, aggroTargetId, resetting, dragonElement } = data;
  const eyeOpenUntil = data.eyeOpenUntil ?? Number.NEGATIVE_INFINITY;
  const eyeOpen = monsterType === 'pioneer' && !resetting && now < eyeOpenUntil;
  // Skill timers fall below 0 while an attack waits for its target to come into range, so they are
  // cut off at 0. A missing resetPhase is derived from the resetting flag.
  return {
    monsterType,
    inCombat: aggroTargetId !== null && !resetting && data.resetPhase !== 'soft',
    resetting,
    resetPhase: data.resetPhase ?? (resetting ? 'hard' : 'none'),
    phase: data.phase ?? 1,
    patience: data.patience ?? FULL_PATIENCE,
    aggroTargetId,
    hpRatio: monster.stats.maxHp > 0 ? monster.hp / monster.stats.maxHp : 0,
    eyeOpen,
    eyeRemainingSec: eyeOpen ? eyeOpenUntil - now : 0,
    nextSkill1Sec: Math.max(0, data.skillTimer1),
    nextSkill2Sec: Math.max(0, data.skillTimer2),
    nextSkill3Sec: Math.max(0, data.skillTimer3 ?? 0),
    dragonElement,
  };
}

/**
 * A type added to EpicMonsterType must be added here too: the compiler does not notice its
 * absence, and getEpicMonsterStatus would return null for it.
 */
function isEpicType(type: MonsterType): type is EpicMonsterType {
  return type === 'dragon' || type === 'elder_dragon' || type === 'pioneer' || type === 'baron';
}
