import { formatNum } from '#core/catalogs/number-format';
import { isReviving } from '#core/combat/revive';
import { PK_JIANXIAN } from '#core/heroes/data/heroes/pk-jianxian';
import { type GivenBuff, giveBuff, removeBuffByKey } from '#core/heroes/kits/kit-buffs';
import { isDoomRedSide, playTeamOf, valueAtRank } from '#core/heroes/kits/kit-effects';
import { isValidSkillTarget } from '#core/heroes/kits/kit-targets';
import { clamp, dist } from '#core/kernel/geometry';
import type { SkillCommitContext } from '#core/model/hero-definition';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** The whirl of pk_jianxian's E, stored in his `customState` under keys that bots read too. */
export interface JianxianSpin {
  /** Seconds of spin left; 0 while he does not spin. */
  _pkJxESpinRemain?: number;
  /** Seconds between two pulses. */
  _pkJxETickInterval?: number;
  /** Time gathered towards the next pulse. */
  _pkJxETickAccum?: number;
  _pkJxERank?: number;
  /** Pulses that landed, by unit id. */
  _pkJxEHitCounts?: Map<number, number>;
}

const { E } = PK_JIANXIAN.skills;
const SPIN_KEY = 'pk_jianxian_e_spin';
/** The first pulse comes as soon as this much of the spin has passed. */
const FIRST_PULSE_SEC = 0.05;
const MIN_INTERVAL_SEC = 0.18;
/** Attack speed that should be a whole number of steps may fall short of it by rounding. */
const STEP_SLACK = 1e-9;

export function isJianxianSpinning(jianxian: Unit): boolean {
  return (jianxian.customState._pkJxESpinRemain ?? 0) > 0;
}

/** Higher attack speed adds pulses to the same duration. */
export function startSpin({ world, caster, rank }: SkillCommitContext): void {
  const { spinSec, minPulses, maxPulses, bonusAsPerPulse } = E.numbers;
  const bonusAs = Math.max(0, caster.stats.as / Math.max(0.1, caster.baseStats.as) - 1);
  const extraPulses = Math.floor(bonusAs / bonusAsPerPulse + STEP_SLACK);
  const interval = spinSec / clamp(minPulses + extraPulses, minPulses, maxPulses);
  const state = caster.customState;
  state._pkJxESpinRemain = spinSec;
  state._pkJxETickInterval = interval;
  state._pkJxETickAccum = Math.max(0, interval - FIRST_PULSE_SEC);
  state._pkJxERank = rank;
  state._pkJxEHitCounts = new Map<number, number>();
  giveSwordBuff(world, caster, { key: SPIN_KEY, duration: spinSec, ghosted: true });
  world.recalcUnitStats(caster);
}

export function stopSpin(world: World, jianxian: Unit): void {
  jianxian.customState._pkJxESpinRemain = 0;
  removeBuffByKey(jianxian, SPIN_KEY);
  world.recalcUnitStats(jianxian);
}

/** Also runs while the hero is dead, so that the spin does not continue after a respawn or a revive. */
export function stepJianxianSpin(world: World, jianxian: Unit, dt: number): void {
  const state = jianxian.customState;
  if (!isJianxianSpinning(jianxian)) return;
  if (!jianxian.alive || isReviving(jianxian)) {
    state._pkJxESpinRemain = 0;
    state._pkJxETickAccum = 0;
    state._pkJxEHitCounts = undefined;
    removeBuffByKey(jianxian, SPIN_KEY);
    return;
  }
  const { _pkJxESpinRemain = 0, _pkJxETickInterval = 0, _pkJxETickAccum = 0 } = state;
  state._pkJxESpinRemain = Math.max(0, _pkJxESpinRemain - dt);
  const interval = Math.max(MIN_INTERVAL_SEC, _pkJxETickInterval);
  let gathered = _pkJxETickAccum + dt;
  for (; gathered >= interval; gathered -= interval) pulse(world, jianxian);
  state._pkJxETickAccum = gathered;
  if (state._pkJxESpinRemain > 0) return;
  state._pkJxEHitCounts = undefined;
  stopSpin(world, jianxian);
}

/** Gives a buff that carries the hero's team and restarts its duration. */
export function giveSwordBuff(world: World, jianxian: Unit, buff: GivenBuff, receiver = jianxian): void {
  const sourceTeam = playTeamOf(jianxian);
  giveBuff(world, jianxian, { replaceExpire: true, sourceTeam, ...buff }, receiver);
}

function pulse(world: World, jianxian: Unit): void {
  const { x, y } = jianxian;
  const { doomRadius, adRatios, nearestMult } = E.numbers;
  const radius = isDoomRedSide(world, jianxian) ? doomRadius : E.radius;
  const distanceOf = (unit: Unit) => dist(x, y, unit.x, unit.y);
  const struck = world
    .getUnits()
    .filter((unit) => isValidSkillTarget(jianxian, unit) && distanceOf(unit) <= radius + unit.radius)
    .sort((a, b) => distanceOf(a) - distanceOf(b));

  const { _pkJxERank: rank = 1 } = jianxian.customState;
  const { ad } = jianxian.stats;
  const damage = valueAtRank(E.damages, rank) + valueAtRank(adRatios, rank) * ad;
  for (const unit of struck) {
    if (!unit.alive) continue;
    const isNearest = unit === struck[0];
    const amount = isNearest ? damage * nearestMult : damage;
    world.dealDamage({
      source: jianxian,
      target: unit,
      amount,
      damageType: 'physical',
      isAbility: true,
      isAoE: true,
      isDoT: true,
      sourceKey: E.id,
      rawFormula: world.isCombatDebugActive() ? describePulse({ rank, ad, amount, isNearest }) : undefined,
      onHitSuccess: () => shredAfterManyHits(world, jianxian, unit),
    });
  }
}

function shredAfterManyHits(world: World, jianxian: Unit, unit: Unit): void {
  const { shredHits, shred, shredSec } = E.numbers;
  jianxian.customState._pkJxEHitCounts ??= new Map();
  const counts = jianxian.customState._pkJxEHitCounts;
  const hits = (counts.get(unit.id) ?? 0) + 1;
  counts.set(unit.id, hits);
  if (hits < shredHits) return;
  const buff = { key: 'pk_jianxian_e_shred', duration: shredSec, cleansableSpellDebuff: true };
  giveSwordBuff(world, jianxian, { ...buff, modifiers: { armorShredPct: shred } }, unit);
  world.recalcUnitStats(unit);
}

function describePulse(hit: { rank: number; ad: number; amount: number; isNearest: boolean }): string {
  const { rank, ad, amount, isNearest } = hit;
  const base = formatNum(valueAtRank(E.damages, rank));
  const ratio = formatNum(valueAtRank(E.numbers.adRatios, rank) * 100);
  const bonus = isNearest ? ` ×${E.numbers.nearestMult}最近增伤` : '';
  return `[E 剑刃审判 Lv.${rank}] (${base} + ${ratio}%×AD ${formatNum(ad)})${bonus} = ${formatNum(amount)}`;
}
