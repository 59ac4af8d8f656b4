/*
 * Runs the monsters of ordinary camps. Each step hands a monster to the shared `stepMonster`
 * together with `CAMP_RULES`, which supplies what is special about camps: prey, leaders, resets
 * and special attacks. Hits arrive separately through `onSmallMonsterDamaged`, which picks the
 * target and rouses the rest of the camp. Both paths meet in the monster's data, where target,
 * patience, threat and reset phase are kept, so a hit takes effect in later steps.
 */
import type { SkillPrimitives } from '#core/combat/skill-primitives';
import {
  beginCampHardReset,
  beginCampSoftReset,
  campMateData,
  finishCampMonsterReset,
  followRadius,
} from '#core/jungle/camp/camp-resets';
import { stepCampSpecial, stepGrompFrenzy } from '#core/jungle/camp/camp-specials';
import { stepRiverCrab } from '#core/jungle/camp/river-crab';
import { FULL_PATIENCE, stepMonster } from '#core/jungle/monster/monster-fight';
import { logMonster } from '#core/jungle/monster/monster-log';
import { interruptSoftReset, isInHardReset } from '#core/jungle/monster/monster-resets';
import type { MonsterRules } from '#core/jungle/monster/monster-rules';
import { addThreat, isBetterTarget, isVisibleToMonster } from '#core/jungle/monster/monster-targets';
import { distanceToCamp, fillMonsterTick } from '#core/jungle/monster/monster-tick';
import { dist } from '#core/kernel/geometry';
import type { MonsterData, MonsterType } from '#core/model/monsters';
import type { TelemetrySink, UnitLookup } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import type { DamageCtx, PrimCtx } from '#core/model/world-contexts';
import type { NavGrid } from '#core/navigation/nav-grid';

// Camp monsters: passive until a hero hits one of them, then the whole camp fights.

const LEAST_THREAT = 10;
/** Threat that the other monsters of the camp assign to the attacker, as a share of the damage dealt. */
const CALLED_THREAT_SHARE = 0.5;
/**
 * How long the large wolf shows its call after rousing the camp.
 */
const HOWL_SEC = 0.85;
/** A monster that changes its target again within this time loses patience. */
const RAPID_SWITCH = { sec: 4, patience: 18 };
/**
 * A monster leaves a valid target for another attacker only if that one is no farther than this beyond the
 * leash.
 */
const TAKEOVER_SLACK = 100;

/**
 * Types that are not listed have a flank distance of 0.
 */
const FLANK_DISTANCE: ReadonlyMap<MonsterType, number> = new Map([
  ['wolf_small', 75],
  ['bird_small', 58],
]);

/**
 * The units are passed on to a reset only if `withCamp` is set; without them the monster resets
 * alone.
 */
const CAMP_RULES: MonsterRules = {
  softResetHealAtHome: 0.35,
  isPrey: (unit) => unit.kind === 'hero',
  isValidTarget: (monster, data, candidate, tick) =>
    isValidCampMonsterTarget(monster, data, candidate, tick.now),
  reachBeyondLeash,
  onTargetSwitch: (monster, data, { now, telemetry }) => recordAggroSwitch(monster, data, now, telemetry),
  // Large monsters follow nobody. Small ones look for the large one of their camp.
  findLeader: (monster, data, { units }) => (data.isLarge ? null : findLeader(monster, data, units)),
  beginSoftReset: (monster, data, { now, telemetry, units }, withCamp) =>
    beginCampSoftReset(monster, data, now, telemetry, withCamp ? units : undefined),
  beginHardReset: (monster, data, { now, telemetry, units }, withCamp) =>
    beginCampHardReset(monster, data, now, telemetry, withCamp ? units : undefined),
  finishReset: finishCampMonsterReset,
  act: (monster, data, target, tick) => {
    stepGrompFrenzy(monster, data, tick);
    stepCampSpecial(monster, data, target, tick);
    return true;
  },
  flankDistance: (data) => FLANK_DISTANCE.get(data.monsterType) ?? 0,
};

export function stepSmallMonster(
  monster: Unit,
  now: number,
  dt: number,
  units: readonly Unit[],
  getUnit: UnitLookup,
  primitives: SkillPrimitives,
  primCtx: PrimCtx,
  damageCtx: DamageCtx,
  navGrid: NavGrid | undefined = primCtx.navGrid,
  telemetry?: TelemetrySink,
): void {
  const data = monster.monsterData;
  if (!monster.alive || monster.kind !== 'monster' || !data || data.isEpic) return;
  // The crab has a step of its own and never reaches the fighting rules below.
  if (data.monsterType === 'crab') {
    stepRiverCrab(monster, data, now, dt, getUnit, navGrid, telemetry);
    return;
  }
  const tick = fillMonsterTick(now, dt, units, getUnit, primitives, primCtx, damageCtx, navGrid, telemetry);
  stepMonster(monster, data, tick, CAMP_RULES);
}

/**
 * Sight alone decides here. Distance from the camp is checked separately, as in `takesOver`.
 */
export function isValidCampMonsterTarget(
  monster: Unit,
  data: MonsterData,
  target: Unit,
  now: number,
): boolean {
  return isVisibleToMonster(monster, data, target, now);
}

/** Players who make a monster run back and forth between heroes soon cause it to reset. */
export function recordAggroSwitch(
  monster: Unit,
  data: MonsterData,
  now: number,
  telemetry: TelemetrySink | undefined,
): void {
  // Without an earlier switch the time counts as minus infinity, so the switch is not rapid.
  const isRapid = now - (data.lastTargetSwitchAt ?? Number.NEGATIVE_INFINITY) <= RAPID_SWITCH.sec;
  // A fight starts with count 0. Switches 2 s and 5 s into it give counts 1 and 2, and the second
  // lowers patience from 100 to 82. A pause of more than 4 s starts again at 1.
  const switches = isRapid ? (data.aggroSwitchCount ?? 0) + 1 : 1;
  data.aggroSwitchCount = switches;
  data.lastTargetSwitchAt = now;
  if (switches < 2) return;
  data.patience = Math.max(0, data.patience - RAPID_SWITCH.patience);
  data.inCampSince = undefined;
  logMonster(telemetry, now, monster, 'rapid aggro switch patience -18', {
    switches,
    patience: Math.round(data.patience),
  });
}

// ---------------------------------------------------------------- being hit

/** Called when a hero, or a unit summoned by one, has damaged the monster. */
export function onSmallMonsterDamaged(
  monster: Unit,
  hero: Unit,
  now: number,
  units: readonly Unit[],
  amount = 50,
  telemetry?: TelemetrySink,
): void {
  const data = monster.monsterData;
  if (!data) return;
  // Recorded before any early return, so even a hit during a hard reset leaves its time and
  // attacker.
  data.lastDamagedByHeroAt = now;
  data.lastAttackerId = hero.id;
  if (isInHardReset(data)) return;
  if (data.resetPhase === 'soft') {
    const { leashRadius } = data;
    // The reset goes on only if monster and hero are both beyond the leash. If either is inside,
    // the hit breaks it off, and the method returns without adding threat or rousing the camp.
    if (distanceToCamp(data, monster) > leashRadius && distanceToCamp(data, hero) > leashRadius) return;
    interruptSoftReset(monster, data, now);
    startFight(data, hero, now);
    const { campId, patience } = data;
    logMonster(telemetry, now, monster, `soft reset interrupted by hero#${hero.id}`, { campId, patience });
  }
  // Fills in only a missing value; patience that has dropped to 0 stays 0.
  data.patience ??= FULL_PATIENCE;
  const threat = Math.max(LEAST_THREAT, amount);
  addThreat(data, hero.id, threat);
  // The crab collects threat but gets no target here, since it does not fight.
  if (data.monsterType === 'crab') return;
  if (data.aggroTargetId === null) startFight(data, hero, now);
  else if (data.aggroTargetId !== hero.id && takesOver(monster, data, hero, now, units)) {
    data.aggroTargetId = hero.id;
    recordAggroSwitch(monster, data, now, telemetry);
  }
  // Called on every hit and not just the first, because it also renews the time of the last hit
  // for the others.
  if (!data.isEpic) raisePack(monster, data, hero, now, units, threat, telemetry);
}

/**
 * Setting the switch time along with count 0 makes the first change of target free, even right
 * after the start.
 */
function startFight(data: MonsterData, hero: Unit, now: number): void {
  data.aggroTargetId = hero.id;
  data.aggroSwitchCount = 0;
  data.lastTargetSwitchAt = now;
  data.inCampSince = now;
}

function takesOver(
  monster: Unit,
  data: MonsterData,
  hero: Unit,
  now: number,
  units: readonly Unit[],
): boolean {
  const current = findById(units, data.aggroTargetId);
  const holds =
    current !== undefined &&
    isValidCampMonsterTarget(monster, data, current, now) &&
    distanceToCamp(data, current) <= data.leashRadius + reachBeyondLeash(monster);
  // A target that is gone, unseen or too far out gives way to any attacker, whatever that one's
  // distance.
  if (!holds) return true;
  // With a leash of 600, an attacker 701 from the camp cannot draw the monster away from a valid
  // target.
  if (distanceToCamp(data, hero) > data.leashRadius + TAKEOVER_SLACK) return false;
  return isBetterTarget(monster, current, hero);
}

/** Makes every monster of the camp attack the hero, wherever it is. */
function raisePack(
  monster: Unit,
  data: MonsterData,
  hero: Unit,
  now: number,
  units: readonly Unit[],
  threat: number,
  telemetry: TelemetrySink | undefined,
): void {
  let alertedCount = 0;
  for (let i = 0; i < units.length; i++) {
    const mate = units[i]!;
    const mateData = campMateData(monster, data, mate);
    if (!mateData || isInHardReset(mateData)) continue;
    if (mateData.resetPhase === 'soft') interruptSoftReset(mate, mateData, now);
    // Set even for a monster that already has a target, so a hit on one member counts as a recent
    // hit on all of them, apart from those in a hard reset.
    mateData.lastDamagedByHeroAt = now;
    // A monster that is already fighting keeps its own target.
    if (mateData.aggroTargetId !== null) continue;
    startFight(mateData, hero, now);
    mateData.lastAttackerId = hero.id;
    // Written this way round, the test also catches missing patience, which `<= 0` would not.
    if (!(mateData.patience > 0)) mateData.patience = FULL_PATIENCE;
    // A hit with threat 100 gives the others 50 each; one with 12 gives them 10, the minimum.
    addThreat(mateData, hero.id, Math.max(LEAST_THREAT, CALLED_THREAT_SHARE * threat));
    telemetry?.incEnv('monsterPackAggros');
    alertedCount++;
  }
  // Later hits of the same fight usually find everyone busy and end here, so the call is not
  // repeated with every blow.
  if (alertedCount === 0) return;
  // Stands before the telemetry check, so that the animation does not depend on logging.
  if (data.monsterType === 'wolf_big') {
    data.animAction = 'cast1';
    data.animActionUntil = now + HOWL_SEC;
  }
  if (!telemetry?.enabled) return;
  const { campId } = data;
  telemetry.log(now, 'monster', `Camp ${campId} pack aggro (${alertedCount} allies) -> hero#${hero.id}`, {
    team: 'neutral',
    unitId: monster.id,
    data: { campId, alertedCount, heroId: hero.id },
  });
}

// ---------------------------------------------------------------- distances and look-ups

function reachBeyondLeash(monster: Unit): number {
  // Range 200 and radius 65 give 625; range 100 and radius 40 would give 500, so 550 applies.
  return Math.max(550, monster.stats.range + monster.radius + 360);
}

function findLeader(monster: Unit, data: MonsterData, units: readonly Unit[]): Unit | null {
  for (let i = 0; i < units.length; i++) {
    const mate = units[i]!;
    if (!campMateData(monster, data, mate)?.isLarge) continue;
    // The first living large member decides. If it is too far away there is no leader, and the
    // search does not go on.
    return dist(monster.x, monster.y, mate.x, mate.y) <= followRadius(data) ? mate : null;
  }
  return null;
}

/**
 * An id of null matches no unit, so the result is undefined.
 */
function findById(units: readonly Unit[], id: number | null): Unit | undefined {
  for (let i = 0; i < units.length; i++) if (units[i]!.id === id) return units[i];
  return undefined;
}
