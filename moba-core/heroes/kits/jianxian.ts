/*
 * Builds the hero definition of pk_jianxian, with the skill commits and passive hooks that drive
 * him in a match. Skills leave buffs on the caster or entries in his `customState`, and later
 * hooks pick these up: the attack hook spends what Q prepared, the kill hook adds to the
 * resistances, and the tick advances both spin and regeneration. The spin itself lives in the spin
 * module, but R ends it from here. Targeting for R and the regeneration rules are split into small
 * functions that work on plain values, and some of them are exported.
 */
import { formatNum } from '#core/catalogs/number-format';
import { readyNextAttack } from '#core/combat/auto-attacks';
import { applyCc } from '#core/combat/crowd-control-effects';
import { applyHeal } from '#core/combat/heals-and-shields';
import { HERO_LEVEL_CAP } from '#core/combat/rewards';
import { levelScaledValue } from '#core/combat/stat-growth';
import { buildHeroDefinition } from '#core/heroes/data/hero-adapters';
import { PK_JIANXIAN } from '#core/heroes/data/heroes/pk-jianxian';
import { recommendedRunePage } from '#core/heroes/data/recommended-runes';
import {
  giveSwordBuff,
  isJianxianSpinning,
  startSpin,
  stepJianxianSpin,
  stopSpin,
} from '#core/heroes/kits/jianxian-spin';
import { findBuffByKey, removeBuffByKey } from '#core/heroes/kits/kit-buffs';
import { computeBonusMaxHp, giveShield, removeAllSlows, valueAtRank } from '#core/heroes/kits/kit-effects';
import { aimedUnit, isValidSkillTarget } from '#core/heroes/kits/kit-targets';
import { cos, sin } from '#core/kernel/deterministic-math';
import { clamp, dist } from '#core/kernel/geometry';
import type { SkillKey, Vec2 } from '#core/model/basics';
import type { HeroDefinition, SkillCommitContext, SkillDefinition } from '#core/model/hero-definition';
import type { Unit } from '#core/model/unit';
import type { StatModifiers } from '#core/model/unit-stats';
import type { World } from '#core/model/world-api';

/*
 * A swordsman without a resource. He walks in, spins, and cuts down whoever has little left; left in peace for
 * a while, he comes back whole.
 */

/** What he remembers in his `customState`, besides his spin. */
export interface JianxianMemory {
  /** Whether he regenerates now. */
  _pkJxPassiveActive?: boolean;
  /** Time gathered towards the next pulse of regeneration. */
  _pkJxPassiveTickAccum?: number;
  /** When he was last disturbed. */
  _pkJxPassiveBreakAt?: number;
  /** Armor and magic resistance gained by kills. */
  _pkJxWPassiveResist?: number;
}

const { passive, skills } = PK_JIANXIAN;
/**
 * Links the two halves of Q: chargeWithSword gives the buff under this key, strikeEmpowered finds
 * and removes it.
 */
const EMPOWER_KEY = 'pk_jianxian_q_empower';
/**
 * Stands for "never disturbed". At world time 0 the quiet time then already reads 999 seconds, so
 * a fresh hero need not wait before he regenerates.
 */
const LONG_AGO = -999;
/** Health below the maximum by less than this does not trigger regeneration. */
const FULL_HEALTH_SLACK = 0.5;

/** Distance of the ultimate when no target or point is given. */
const DEFAULT_AIM_DIST = 260;
/** Extra range at which the ultimate still hits the targeted unit, and any other unit. */
const AIMED_LEEWAY = 60;
const NEARBY_LEEWAY = 80;
/** Heroes are preferred over other targets unless those are closer to the aimed point by more than this. */
const HERO_PREFERENCE = 1200;

const built = buildHeroDefinition(PK_JIANXIAN);

/**
 * Fields written after the spread replace those of the built definition as a whole, so skills and
 * passive come from here alone. Base stats are merged instead: only the terrain radius, vision
 * radius and growth curve are set here. R starts as a self cast like the others and then overrides
 * its target type and indicator.
 */
const JIANXIAN: HeroDefinition = {
  ...built,
  roles: ['fighter', 'top', 'jungle'],
  defaultRunePage: recommendedRunePage(PK_JIANXIAN),
  baseStats: { ...built.baseStats, terrainRadius: 32, visionRadius: 1350, growthCurve: 'nonlinear' },
  skills: {
    Q: swordSkill('Q', chargeWithSword),
    W: swordSkill('W', bearUp),
    E: swordSkill('E', startSpin),
    R: {
      ...swordSkill('R', severSky),
      targetType: 'ground',
      indicator: { shape: 'circle', range: skills.R.range, radius: skills.R.radius },
      maxRank: 3,
      groundPointPolicy: 'clamp',
    },
  },
  passive: {
    id: passive.id,
    name: passive.name,
    onTick: stepPassive,
    onDeadTick: stepPassive,
    onTakeDamage: disturb,
    onHit: strikeEmpowered,
    onKill: hardenByKill,
  },
};

/**
 * Returns the same object on every call, so a caller that changed it would change the hero for
 * everyone.
 */
export function getJianxianHeroDef(): HeroDefinition {
  return JIANXIAN;
}

/** A skill that he casts on himself and that costs nothing. */
function swordSkill(slot: SkillKey, onCommit: (ctx: SkillCommitContext) => void): SkillDefinition {
  const { id, name, range, radius, castTime, cooldowns, costs } = skills[slot];
  return {
    id,
    slot,
    name,
    targetType: 'self',
    castRange: range,
    indicator: { shape: 'selfAoe', radius },
    castTime,
    cooldown: cooldowns,
    cost: costs ?? [0],
    costType: 'none',
    onCommit,
  };
}

// ---------------------------------------------------------------- Q

function chargeWithSword({ world, caster, rank }: SkillCommitContext): void {
  // Q hits nothing by itself. It gives two separate buffs: a haste whose duration grows by rank,
  // and an empowerment that waits for the next attack that hits.
  const { hasteAmount, numbers } = skills.Q;
  removeAllSlows(caster);
  giveSwordBuff(world, caster, {
    key: 'pk_jianxian_q_ms',
    duration: valueAtRank(numbers.hasteSec, rank),
    modifiers: { msPct: hasteAmount },
  });
  // The rank travels with the buff, so the strike uses the rank at the time of the cast. Cast at
  // rank 2 and raised to 3 before the attack lands, it still deals rank 2 damage.
  giveSwordBuff(world, caster, { key: EMPOWER_KEY, duration: numbers.empowerSec, data: { rank } });
  readyNextAttack(caster);
  world.recalcUnitStats(caster);
}

/** The empowered attack is used up even when its damage is blocked. */
function strikeEmpowered(world: World, jianxian: Unit, target: Unit): void {
  const empower = findBuffByKey(jianxian, EMPOWER_KEY);
  // A dead target returns before the buff is removed, so the empowerment stays for another attack
  // while it lasts.
  if (!empower || !target.alive) return;
  const rank = clamp(Number(empower.data?.rank ?? 1), 1, 5);
  // Removed before any damage is dealt, so whatever runs inside dealDamage finds no empowerment
  // left to spend again.
  removeBuffByKey(jianxian, EMPOWER_KEY);
  world.recalcUnitStats(jianxian);

  const { id, damages, adRatio, silenceDuration } = skills.Q;
  const { ad } = jianxian.stats;
  const base = valueAtRank(damages, rank);
  // With a base of 30, a ratio of 0.4 and 100 attack damage, this gives 30 + 40 = 70.
  const amount = base + adRatio * ad;
  world.dealDamage({
    source: jianxian,
    target,
    amount,
    damageType: 'physical',
    isAbility: true,
    sourceKey: id,
    rawFormula: world.isCombatDebugActive()
      ? `[Q 致命剑击 Lv.${rank}] 基础 ${formatNum(base)} + ${formatNum(adRatio * 100)}%×AD ${formatNum(ad)} = ${formatNum(amount)}（沉默 ${silenceDuration}s）`
      : undefined,
    // The silence hangs on the hit succeeding, unlike the empowerment, which is already gone by
    // now.
    onHitSuccess: () => {
      const silence = { duration: silenceDuration, sourceId: jianxian.id, key: `${id}_silence` };
      applyCc(target, { type: 'silence', ...silence, fromEnemyAbility: true }, world.timeSec);
    },
  });
}

// ---------------------------------------------------------------- W

function bearUp({ world, caster, rank }: SkillCommitContext): void {
  // One rank value feeds both armor and magic resistance. The percentage bonuses, damage reduction
  // and tenacity are the same at every rank.
  const { numbers } = skills.W;
  const resist = valueAtRank(numbers.resists, rank);
  giveSwordBuff(world, caster, {
    key: 'pk_jianxian_w_courage',
    duration: valueAtRank(numbers.durations, rank),
    modifiers: {
      armor: resist,
      mr: resist,
      armorPct: numbers.resistBonus,
      mrPct: numbers.resistBonus,
      damageReductionPct: numbers.damageReduction,
      tenacity: numbers.tenacity,
    },
  });
  // The shield runs on its own timer, so it can end at a different moment than the buff above.
  giveShield(world, caster, {
    key: 'pk_jianxian_w_shield',
    amount: valueAtRank(numbers.shields, rank) + numbers.bonusHpRatio * computeBonusMaxHp(caster),
    duration: numbers.shieldSec,
  });
  world.recalcUnitStats(caster);
}

/** Every minion and monster he kills gives him permanent resistances. */
function hardenByKill(world: World, jianxian: Unit, victim: Unit): void {
  if (victim.team === jianxian.team) return;
  const { resistPerKill, maxKillResist } = skills.W.numbers;
  const state = jianxian.customState;
  const before = state._pkJxWPassiveResist ?? 0;
  // At the cap nothing is left to gain, so the buff is not given again.
  if (before >= maxKillResist) return;
  state._pkJxWPassiveResist = Math.min(maxKillResist, before + resistPerKill);
  // The buff carries the whole total under one key, not just the latest gain. It has no end and
  // outlasts death, as the count in `customState` does.
  giveSwordBuff(world, jianxian, {
    key: 'pk_jianxian_w_passive',
    duration: Number.POSITIVE_INFINITY,
    persistThroughDeath: true,
    modifiers: killResistModifiers(state),
  });
  world.recalcUnitStats(jianxian);
}

/** The permanent resistances that `customState` counts, never more than kills can give. */
export function killResistModifiers({ _pkJxWPassiveResist = 0 }: JianxianMemory): StatModifiers {
  const resist = Math.min(skills.W.numbers.maxKillResist, Number(_pkJxWPassiveResist));
  return { armor: resist, mr: resist };
}

// ---------------------------------------------------------------- R

/** The ultimate: deals more damage the more health its target is missing. */
function severSky(ctx: SkillCommitContext): void {
  // The spin ends before a target is sought, so a cast that finds nobody still stops it and deals
  // no damage.
  const { world, caster, rank } = ctx;
  if (isJianxianSpinning(caster)) stopSpin(world, caster);
  const target = findSeverTarget(ctx);
  if (!target) return;
  const { id, damages, numbers } = skills.R;
  const base = valueAtRank(damages, rank);
  const ratio = valueAtRank(numbers.missingHpRatios, rank);
  // Held at zero in case health exceeds the maximum. A target at 800 of 2000 misses 1200; with a
  // base of 150 and a ratio of 0.25 it takes 150 + 300 = 450.
  const missing = Math.max(0, target.stats.maxHp - target.hp);
  const amount = base + ratio * missing;
  world.dealDamage({
    source: caster,
    target,
    amount,
    damageType: 'true',
    isAbility: true,
    sourceKey: id,
    rawFormula: world.isCombatDebugActive()
      ? `[R 剑圣裁决 Lv.${rank}] 基础真伤 ${formatNum(base)} + ${formatNum(ratio * 100)}%×已损生命 ${formatNum(missing)} = ${formatNum(amount)}`
      : undefined,
  });
}

/**
 * A valid aimed unit within reach wins outright, whatever stands nearer. Otherwise all valid
 * targets compete by their distance to the aimed point, or to a point ahead of the caster if none
 * was given.
 */
function findSeverTarget(ctx: SkillCommitContext): Unit | undefined {
  const { world, caster } = ctx;
  const aimed = aimedUnit(ctx);
  if (aimed && isValidSkillTarget(caster, aimed) && isSeverable(caster, aimed, AIMED_LEEWAY)) return aimed;
  const foes = world.getUnits().filter((unit) => isValidSkillTarget(caster, unit));
  return pickSevered(caster, ctx.targetPos ?? pointAhead(ctx), foes);
}

/**
 * Only the fields that the choice of a target needs, so pickSevered also accepts objects that are
 * not full units.
 */
type Body = Pick<Unit, 'x' | 'y' | 'radius' | 'kind'>;

/** The unit that the ultimate hits when it is aimed at the ground. */
export function pickSevered<Foe extends Body>(
  caster: Vec2,
  aim: Vec2,
  foes: readonly Foe[],
): Foe | undefined {
  let best: Foe | undefined;
  let lowest = Number.POSITIVE_INFINITY;
  for (const foe of foes) {
    if (!isSeverable(caster, foe, NEARBY_LEEWAY)) continue;
    // The lowest rating wins. A hero 900 away from the aimed point rates 900, a minion 50 away
    // rates 1250, so the hero is hit.
    const rating = dist(aim.x, aim.y, foe.x, foe.y) + (foe.kind === 'hero' ? 0 : HERO_PREFERENCE);
    // On equal ratings the earlier foe in the list stays, which makes the result depend on the
    // order of the list.
    if (rating >= lowest) continue;
    best = foe;
    lowest = rating;
  }
  // Undefined when the list is empty or nobody is in reach.
  return best;
}

/**
 * The target's radius counts towards the reach, so touching its edge is enough. With a range of
 * 400, a radius of 30 and a leeway of 60, its center may be 490 away.
 */
function isSeverable(caster: Vec2, { x, y, radius }: Body, leeway: number): boolean {
  return dist(caster.x, caster.y, x, y) <= skills.R.range + radius + leeway;
}

function pointAhead({ caster, angle }: SkillCommitContext): Vec2 {
  return { x: caster.x + cos(angle) * DEFAULT_AIM_DIST, y: caster.y + sin(angle) * DEFAULT_AIM_DIST };
}

// ---------------------------------------------------------------- passive

function stepPassive(world: World, jianxian: Unit, dt: number): void {
  // Runs on living and dead ticks alike. On a dead tick the spin is cleared, and the regeneration
  // switches itself off and drops its gathered time.
  stepJianxianSpin(world, jianxian, dt);
  stepJianxianRegen(world, jianxian, dt);
}

export function isJianxianRegenActive(jianxian: Unit, now: number): boolean {
  if (!jianxian.alive) return false;
  const disturbedAt = jianxian.customState._pkJxPassiveBreakAt ?? LONG_AGO;
  // The later of the two times counts, so either one alone can hold the regeneration back. With a
  // quiet time of 7, a disturbance at 10 and hero damage at 12, it starts at 19.
  return now - Math.max(disturbedAt, jianxian.lastHeroDamageTakenAt ?? LONG_AGO) >= passive.numbers.quietSec;
}

/** Share of his maximum health that he regenerates per second. */
export function jianxianRegenFraction(level = 1): number {
  const { regenAtLevel1, regenAtLevel18 } = passive.numbers;
  // Fractions are dropped and the level is kept within bounds first: 0 counts as 1, and anything
  // above the cap counts as the cap.
  return levelScaledValue(regenAtLevel1, regenAtLevel18, clamp(Math.floor(level), 1, HERO_LEVEL_CAP));
}

/**
 * Heals in whole pulses rather than a little on each tick, and carries the remaining time over to
 * the next tick.
 */
function stepJianxianRegen(world: World, jianxian: Unit, dt: number): void {
  const state = jianxian.customState;
  const { maxHp } = jianxian.stats;
  state._pkJxPassiveActive = isJianxianRegenActive(jianxian, world.timeSec);
  if (!state._pkJxPassiveActive || jianxian.hp >= maxHp - FULL_HEALTH_SLACK) {
    // Time gathered before an interruption or at full health is lost, so the next heal needs a
    // full pulse again.
    state._pkJxPassiveTickAccum = 0;
    return;
  }
  const { pulseSec } = passive.numbers;
  const gathered = (state._pkJxPassiveTickAccum ?? 0) + dt;
  // A long tick can hold several pulses. With a pulse of 0.5 seconds and 1.2 gathered, two are
  // healed at once and 0.2 is kept.
  const pulses = Math.floor(gathered / pulseSec);
  state._pkJxPassiveTickAccum = gathered - pulses * pulseSec;
  if (pulses === 0) return;
  // The fraction is per second, hence the factor of the pulse length. With 2000 maximum health, a
  // fraction of 0.01 and one pulse of 0.5 seconds, he heals 10.
  const amount = maxHp * jianxianRegenFraction(jianxian.level) * pulseSec * pulses;
  const { timeSec, events, tick } = world;
  applyHeal(jianxian, jianxian, amount, timeSec, { events, tick });
}

/** Damage from minions and ordinary monsters does not interrupt the regeneration. */
function disturb(world: World, jianxian: Unit, source: Unit): void {
  const isSerious = source.kind === 'hero' || source.kind === 'turret' || source.monsterData?.isEpic === true;
  if (!isSerious) return;
  // The time is what keeps the regeneration off, since the next step works the flag out again from
  // it. Clearing the flag here only makes the change visible at once.
  jianxian.customState._pkJxPassiveBreakAt = world.timeSec;
  jianxian.customState._pkJxPassiveActive = false;
}
