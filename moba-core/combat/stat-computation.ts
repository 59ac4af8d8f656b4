/*
 * Turns a unit's base values, level, form, buffs, items, runes, dragon stacks, mode rules and
 * crowd control into its final stats. `gatherSums` first collects the contributions in a
 * `StatSums`, then `writeStats` combines them into final values and applies floors and caps. Both
 * stages serve the normal path, which updates the unit through one shared `StatSums`, and the
 * explaining path, which works on fresh objects with a trace. The order of the gathering steps
 * matters, because later ones read totals that earlier ones have built up.
 */
import { getBuffDisplayName } from '#core/catalogs/content-names';
import { formatNum } from '#core/catalogs/number-format';
import { explainStats } from '#core/combat/stat-explanation';
import { formatGrowthFormula } from '#core/combat/stat-formulas';
import { baseRangeType, createUnitStats, levelGrowthFactor, statAtLevel } from '#core/combat/stat-growth';
import {
  addBonusManaPassive,
  addDragons,
  addItems,
  addMaxHealthPassive,
  addRunePage,
  addUniquePassives,
  collectUniquePassives,
} from '#core/combat/stat-sources';
import { NO_DIFFERENCE, StatSums, StatTrace, TOTALS } from '#core/combat/stat-sums';
import { clamp } from '#core/kernel/geometry';
import { BALANCE_RULES, RAPID_FIRE_COOLDOWN_SHARE } from '#core/model/balance-rules';
import type { BuffEntry } from '#core/model/buffs';
import { hasCc } from '#core/model/crowd-control';
import type { HeroForm } from '#core/model/hero-definition';
import type { Unit } from '#core/model/unit';
import type { ExplainedStat, UnitBaseStats, UnitStatExplanation, UnitStats } from '#core/model/unit-stats';
import type { UnitStatContext } from '#core/model/world-contexts';

/**
 * Recomputes a unit's stats from everything that affects them. With `explain` it leaves the unit unchanged
 * and returns the stats with the reason for each value; the arithmetic is the same. Runs for every unit
 * whose stats are dirty; calls must not nest.
 */
export function computeUnitStats(unit: Unit, context: UnitStatContext, explain: true): UnitStatExplanation;
export function computeUnitStats(unit: Unit, context: UnitStatContext, explain: false): undefined;
export function computeUnitStats(
  unit: Unit,
  context: UnitStatContext,
  explain: boolean,
): UnitStatExplanation | undefined {
  if (explain) {
    // Fresh sums and a separate stats object keep this branch away from the unit: its stats,
    // passives, health, dirty flag and revision stay as they are.
    const sums = new StatSums();
    sums.trace = new StatTrace();
    const stats = createUnitStats(unit.baseStats);
    gatherSums(sums, unit, context);
    writeStats(stats, sums, unit);
    return explainStats(unit, context, sums, stats);
  }

  unit.activeUniquePassives ??= new Set();
  // The unit's own set is lent to the shared sums, so that collecting the passives fills it in
  // place. This has to happen before gathering; otherwise the set of the previously computed unit
  // would be filled instead.
  sharedSums.passives = unit.activeUniquePassives;
  gatherSums(sharedSums, unit, context);

  const { stats } = unit;
  // Read before `writeStats`, which overwrites this same object; afterwards the old maxima would
  // be lost.
  const { maxHp: oldMaxHp, maxMp: oldMaxMp } = stats;
  writeStats(stats, sharedSums, unit);
  unit.hp = followMaximum(unit.hp, oldMaxHp, stats.maxHp, unit.alive);
  unit.mp = followMaximum(unit.mp, oldMaxMp, stats.maxMp, unit.alive);
  unit.dirtyStats = false;
  // Rises with each recomputation that writes, even if no value changed.
  unit.statRevision++;
  return undefined;
}

/** Shared by all recomputations without an explanation. */
const sharedSums = new StatSums();

/** When maximum health or mana grows, a living unit gains the same amount of the current value. */
function followMaximum(current: number, oldMax: number, newMax: number, alive: boolean): number {
  // A maximum going from 1000 to 1100 lifts a living unit from 400 to 500. A dead unit gains
  // nothing, and neither does one whose old maximum was 0, as there was no earlier maximum to
  // follow.
  const gain = alive && oldMax > 0 && newMax > oldMax ? newMax - oldMax : 0;
  // When the maximum shrinks, just the excess is lost: with a new maximum of 900, 950 becomes 900
  // and 400 stays 400.
  return Math.min(newMax, current + gain);
}

/**
 * Keep the order when adding a source. The reset comes first because the shared sums still hold
 * the previous unit. Form and buffs must precede `resolveRange`, and the attack type it settles is
 * read by the mode rules.
 */
function gatherSums(sums: StatSums, unit: Unit, context: UnitStatContext): void {
  sums.reset();
  addLevelValues(sums, unit);
  const form = unit.heroDef?.forms?.[unit.form];
  addForm(sums, unit, form);
  const reshapingBuff = addBuffs(sums, unit);
  resolveRange(sums, form, reshapingBuff);

  collectUniquePassives(unit.inventory, sums.passives);
  addItems(sums, unit.inventory);
  addUniquePassives(sums, unit, context);
  addRunePage(sums, unit, context);
  addBonusManaPassive(sums);
  addDragons(sums, unit, context);

  // Follows the ordinary sources because rapid fire converts the cooldown reduction collected so
  // far and scales the collected attack speed. It also adds adaptive force, so the force is paid
  // out afterwards.
  addModeRules(sums, unit, context);
  payAdaptiveForce(sums);
  applyDoomScaling(sums, context);
  // The argument is evaluated before the call, so the passive receives the maximum health without
  // its own contribution. The doom multiplier has to be set by then, since `finalMaxHp` includes
  // it.
  addMaxHealthPassive(sums, finalMaxHp(sums));
  // Comes last because it reads slow resistance and the immunity flags, which the steps before may
  // have set.
  addCrowdControl(sums, unit);
}

function addLevelValues(sums: StatSums, unit: Unit): void {
  const { baseStats: base, level } = unit;
  const curve = base.growthCurve;
  const hasMana = unit.resourceType === 'mana';
  const { trace } = sums;

  sums.levelHp = statAtLevel(base.hp, base.hpGrowth, level, curve);
  // Units without mana keep their base resource at every level; their growth values are ignored,
  // here and for the regeneration below.
  sums.levelMp = hasMana ? statAtLevel(base.mp, base.mpGrowth, level, curve) : base.mp;
  sums.levelHpRegen5 = statAtLevel(base.hpRegen5, base.hpRegen5Growth, level, curve);
  sums.levelMpRegen5 = hasMana
    ? statAtLevel(base.mpRegen5, base.mpRegen5Growth, level, curve)
    : base.mpRegen5;
  sums.levelAd = statAtLevel(base.ad, base.adGrowth, level, curve);
  sums.levelArmor = statAtLevel(base.armor, base.armorGrowth, level, curve);
  sums.levelMr = statAtLevel(base.mr, base.mrGrowth, level, curve);

  const asGrowth = base.asGrowth ?? 0;
  // A share of base attack speed, not an absolute value: growth of 0.036 with a level factor of
  // 3.95 gives 0.1422, that is 14.22 percent.
  const asBonus = asGrowth * levelGrowthFactor(level, curve);
  if (trace) {
    // Records the level 1 value and, if the level changed it noticeably, the growth as a second
    // entry. Stats passed without `growth` get that entry without a formula.
    const note = (stat: ExplainedStat, label: string, start: number, atLevel: number, growth?: number) => {
      trace.from('base', `${label} (Lv.1)`);
      trace.note(stat, 'base', start);
      if (Math.abs(atLevel - start) <= NO_DIFFERENCE) return;
      trace.from('growth', `等级成长 (Lv.${level})`);
      if (growth !== undefined) trace.explain(formatGrowthFormula(growth, level, curve, atLevel - start));
      trace.note(stat, 'add', atLevel - start);
    };
    note('maxHp', '基础生命', base.hp, sums.levelHp, base.hpGrowth ?? 0);
    // A unit with neither a base resource nor a grown one gets no entry for it, instead of a line
    // showing 0.
    if (base.mp > 0 || sums.levelMp > 0) {
      note('maxMp', '基础法力/能量', base.mp, sums.levelMp, base.mpGrowth ?? 0);
    }
    note('hpRegen5', '基础5秒回血', base.hpRegen5, sums.levelHpRegen5);
    if (base.mpRegen5 > 0 || sums.levelMpRegen5 > 0) {
      note('mpRegen5', '基础5秒回蓝', base.mpRegen5, sums.levelMpRegen5);
    }
    note('ad', '基础攻击力', base.ad, sums.levelAd, base.adGrowth ?? 0);
    note('armor', '基础护甲', base.armor, sums.levelArmor, base.armorGrowth ?? 0);
    note('mr', '基础魔抗', base.mr, sums.levelMr, base.mrGrowth ?? 0);

    // Attack speed needs its own notes, because its growth is a percentage of the base and not a
    // difference between two absolute values.
    trace.from('base', '基础攻速');
    trace.note('as', 'base', base.as);
    trace.from('growth', `等级成长攻速 (Lv.${level})`);
    trace.explain(`${formatGrowthFormula(asGrowth * 100, level, curve, asBonus * 100)}%`);
  }
  // Attack speed growth is a bonus on the base value, so it is added like every other bonus.
  sums.add(TOTALS.as, asBonus);
  if (base.armorPenPct) {
    trace?.from('base', '基础物理穿透');
    sums.add(TOTALS.armorPenPct, base.armorPenPct);
  }
  // Affects the explanation alone. The default critical multiplier and the base speed enter the
  // result in `writeOffense` and `writeUtility`.
  if (trace) {
    trace.from('base', '默认暴击倍率');
    trace.note('critMult', 'base', BALANCE_RULES.crit.defaultMultiplier);
    trace.from('base', '基础移速');
    trace.note('ms', 'base', base.ms);
  }
}

function addForm(sums: StatSums, unit: Unit, form: HeroForm | undefined): void {
  const base = unit.baseStats;
  // A form replaces these four values as a set. A field it leaves undefined does not fall back to
  // the base value. Type, range and projectile speed are provisional until `resolveRange` has
  // looked at the buffs.
  sums.rangeType = form ? form.rangeType : baseRangeType(base);
  sums.attackRange = form ? form.attackRange : base.range;
  sums.projectileSpeed = form ? form.projectileSpeed : base.projectileSpeed;
  sums.attackWindupPct = form ? form.attackWindupPct : base.attackWindupPct;
  if (!form) return;
  sums.trace?.from('form', `形态·${form.id}`);
  sums.addAll(form.modifiers);
}

/** Returns the buff that decides whether the unit attacks at range: the last one with an override. */
function addBuffs(sums: StatSums, unit: Unit): BuffEntry | undefined {
  const { buffs } = unit;
  const { trace } = sums;
  let reshaping: BuffEntry | undefined;
  for (let i = 0; i < buffs.length; i++) {
    const buff = buffs[i]!;
    // Skips the whole buff, including its flags, healing reduction and range override, while the
    // unit is in another form.
    if (buff.formBound && buff.formBound !== unit.form) continue;
    if (trace) {
      const stacks = buff.stacks > 1 ? ` ×${buff.stacks}` : '';
      trace.from('buff', `${getBuffDisplayName(buff.key)}${stacks}`);
    }
    sums.addAll(buff.modifiers, buff.stacks);
    // The strongest healing reduction wins; values of several buffs are not added, and stacks do
    // not raise it.
    if (buff.grievousWounds && buff.grievousWounds > sums.grievousWounds) {
      sums.grievousWounds = buff.grievousWounds;
      trace?.note('grievousWounds', 'max', buff.grievousWounds);
    }
    // These flags are just switched on, so one buff is enough and the order of the buffs does not
    // matter for them.
    if (buff.ghosted) sums.ghosted = true;
    if (buff.slowImmunity) sums.slowImmunity = true;
    if (buff.crippleImmunity) sums.crippleImmunity = true;
    if (buff.unstoppable) sums.unstoppable = true;
    // Overwritten by each later match, so the order in the buff array decides.
    if (buff.rangeOverride) reshaping = buff;
  }
  return reshaping;
}

function resolveRange(sums: StatSums, form: HeroForm | undefined, reshaping: BuffEntry | undefined): void {
  const override = reshaping?.rangeOverride;
  if (override) {
    sums.rangeType = override.rangeType;
    sums.attackRange = override.attackRange;
    // An override without a projectile speed keeps the one from the form or the base values, not
    // one from an earlier override that lost. The windup share is not touched by overrides at all.
    sums.projectileSpeed = override.projectileSpeed ?? sums.projectileSpeed;
  }
  const { trace } = sums;
  if (!trace) return;
  // Names the source that won, in the same precedence as the values: buff, then form, then base.
  if (override) trace.from('buff', `射程覆写·${reshaping.key}`);
  else if (form) trace.from('form', `形态射程·${form.id}`);
  else trace.from('base', '基础射程');
  trace.note('range', 'base', sums.attackRange);
}

function addModeRules(sums: StatSums, unit: Unit, context: UnitStatContext): void {
  if (unit.kind !== 'hero') return;
  const { trace } = sums;
  // The modes exclude each other here: with rapid fire on, a doom cooldown bonus in the context is
  // ignored.
  if (context.urfMode) {
    addRapidFireRules(sums);
  } else if (context.doomCdrBonus) {
    trace?.from('mode', '末日人机冷却加成');
    sums.add(TOTALS.cdr, context.doomCdrBonus);
    sums.cdrCap = DOOM_CDR_CAP;
  }
  // Uses the resolved type, so a melee hero whom a buff currently makes ranged does not get this
  // resistance.
  if (sums.rangeType === 'melee') {
    trace?.from('mode', '大乱斗近战魔抗');
    sums.add(TOTALS.mr, context.aramMeleeMrBonus);
  }
}

const DOOM_CDR_CAP = 0.6;
const RAPID_FIRE_CDR = 0.8;

function addRapidFireRules(sums: StatSums): void {
  const { trace } = sums;
  // In this mode everyone already has full cooldown reduction, so additional cooldown reduction is
  // converted into damage.
  trace?.from('mode', '无限火力·溢出冷却转化');
  // Each 10 percent of cooldown reduction yields 12 force, so 0.3 gives 36. A negative total gives
  // 0. The total must be read here, before the next statement replaces it.
  sums.addAdaptiveForce((Math.max(0, sums.get(TOTALS.cdr)) / 0.1) * 12);
  sums.set(TOTALS.cdr, RAPID_FIRE_CDR);
  // Value and cap are set together; a lower cap would cut the fixed 0.8 again in `writeUtility`.
  sums.cdrCap = RAPID_FIRE_CDR;
  trace?.from('mode', '无限火力固定冷却');
  trace?.note('cdr', 'cap', RAPID_FIRE_CDR);

  trace?.from('mode', '无限火力移速');
  sums.add(TOTALS.ms, 60);
  trace?.from('mode', '无限火力攻速放大');
  // Scales the bonus collected so far, level growth included: a melee hero with 0.4 gets 0.2 + 0.2
  // more and ends at 0.8. Attack speed added after this point would not be amplified.
  sums.add(TOTALS.as, sums.get(TOTALS.as) * 0.5 + (sums.rangeType === 'melee' ? 0.2 : 0));
  // Raises the cap but does not lower one that is already higher.
  sums.asCap = Math.max(sums.asCap, BALANCE_RULES.attackSpeed.urfCap);
  trace?.from('mode', '无限火力暴击效果');
  sums.add(TOTALS.critDmg, 0.25);
  trace?.from('mode', '无限火力韧性');
  sums.add(TOTALS.tenacity, 0.25);
  // Multiplied, not assigned, so that reductions from other sources remain in effect.
  sums.spellCdrMult *= RAPID_FIRE_COOLDOWN_SHARE;
  sums.itemActiveCdrMult *= RAPID_FIRE_COOLDOWN_SHARE;
}

/**
 * Adaptive force becomes attack damage or ability power, whichever the unit has more bonus of; a tie gives
 * attack damage.
 */
function payAdaptiveForce(sums: StatSums): void {
  const { trace, adaptiveForce: force } = sums;
  // Decided before the force is added, and set even without any force because `writeOffense`
  // copies it into the stats. Attack damage from levels is kept apart in `levelAd` and does not
  // count as bonus.
  sums.adaptiveType = sums.get(TOTALS.ad) >= sums.get(TOTALS.ap) ? 'physical' : 'magical';
  if (force <= 0) return;
  if (sums.adaptiveType === 'physical') {
    // A force of 36 is worth 21.6 attack damage, or 36 ability power in the other branch.
    const ad = force * 0.6;
    trace?.from('adaptive', '适应之力→物理攻击 (×0.6)');
    trace?.explain(`${formatNum(force)} × 0.6 = +${formatNum(ad, 2)}（${trace.getAdaptiveSources()}）`);
    sums.add(TOTALS.ad, ad);
  } else {
    trace?.from('adaptive', '适应之力→法术强度 (×1.0)');
    trace?.explain(`${formatNum(force)} × 1.0（${trace.getAdaptiveSources()}）`);
    sums.add(TOTALS.ap, force);
  }
}

/** In the doom mode, the red side grows stronger during the match, up to a limit. */
function applyDoomScaling(sums: StatSums, context: UnitStatContext): void {
  // Time is in seconds and growth per minute: 0.025 at 1800 seconds would be 0.75 and is limited
  // to 0.5. Without doom values in the context the multiplier comes out as 1.
  const growth = Math.min(0.5, ((context.doomGrowthPerMin ?? 0) * context.timeSec) / 60);
  sums.doomMult = (context.doomStatMult ?? 1) * (1 + growth);
  const { trace, doomMult } = sums;
  // Skips just the notes; the multiplier is already stored and takes effect in `finalMaxHp` and
  // `writeOffense`.
  if (!trace || Math.abs(doomMult - 1) <= NO_DIFFERENCE) return;
  trace.from('mode', '末日人机倍率');
  trace.note('maxHp', 'mult', doomMult);
  trace.note('ad', 'mult', doomMult);
  trace.note('ap', 'mult', doomMult);
}

/** Attack speed slows multiply; of movement slows only the strongest counts. */
function addCrowdControl(sums: StatSums, unit: Unit): void {
  const { ccs } = unit;
  const { trace } = sums;
  // The share of a slow that gets through: 0.75 with a slow resistance of 0.25, and 0 for an
  // immune unit.
  const slowTaken = sums.slowImmunity ? 0 : 1 - sums.getShare(TOTALS.slowResist);
  let strongestSlow = 0;
  let isPolymorphed = false;
  for (let i = 0; i < ccs.length; i++) {
    const entry = ccs[i]!;
    switch (entry.type) {
      case 'cripple': {
        // Leaves the switch, not the loop, so a damage amplification on the same entry is still
        // counted below.
        if (sums.crippleImmunity) break;
        // Without the floor, a magnitude above 1 would make the factor negative, and two such
        // cripples would multiply to a positive speed.
        const factor = Math.max(0, 1 - entry.magnitude);
        sums.crippleFactor *= factor;
        trace?.from('cc', `控制·减攻速(${entry.key ?? 'cripple'})`);
        trace?.note('as', 'mult', factor);
        break;
      }
      case 'slow':
        // A self-inflicted slow takes its full magnitude, past both resistance and immunity.
        // Otherwise 0.5 against a resistance of 0.25 leaves 0.375.
        strongestSlow = Math.max(strongestSlow, entry.magnitude * (entry.isSelfSlow ? 1 : slowTaken));
        break;
      case 'fear':
        strongestSlow = Math.max(strongestSlow, FEAR_SLOW * slowTaken);
        break;
      case 'polymorph':
        isPolymorphed = true;
        break;
    }
    // Vulnerability to one specific attacker is applied when that attacker hits.
    if (entry.damageAmp && entry.damageAmpSourceId === undefined) {
      trace?.from('cc', `控制·全局易伤(${entry.key ?? entry.type})`);
      sums.add(TOTALS.damageAmpPct, entry.damageAmp);
    }
  }
  const factor = Math.max(0, 1 - strongestSlow);
  // Polymorph sets an upper limit instead of multiplying: alone it gives 0.7, together with a slow
  // to 0.5 it gives 0.5. Slow immunity does not prevent it.
  sums.slowFactor = isPolymorphed ? Math.min(POLYMORPH_SPEED, factor) : factor;
  if (trace && sums.slowFactor < 1 - NO_DIFFERENCE) {
    trace.from('cc', isPolymorphed ? '控制·变形/减速' : '控制·最强减速');
    trace.note('ms', 'mult', sums.slowFactor);
  }
}

const FEAR_SLOW = 0.4;
const POLYMORPH_SPEED = 0.7;

/**
 * Besides the stats this stores `rawAs` and `rawMs` in the sums, the speeds before their limits,
 * so it has to run before `explainStats` receives the sums.
 */
function writeStats(stats: UnitStats, sums: StatSums, unit: Unit): void {
  writePools(stats, sums);
  writeOffense(stats, sums, unit.baseStats);
  writeDefense(stats, sums);
  writeUtility(stats, sums, unit);
}

function writePools(stats: UnitStats, sums: StatSums): void {
  stats.baseHp = sums.levelHp;
  stats.maxHp = finalMaxHp(sums);
  stats.baseMp = sums.levelMp;
  stats.maxMp = Math.max(0, sums.levelMp + sums.get(TOTALS.mp));
  stats.hpRegen5 = sums.levelHpRegen5 + sums.get(TOTALS.hpRegen5);
  stats.mpRegen5 = sums.levelMpRegen5 + sums.get(TOTALS.mpRegen5);

  stats.grievousWounds = sums.grievousWounds;
  stats.healPowerBonus = sums.get(TOTALS.healPowerBonus);
  stats.healReceivedBonus = sums.get(TOTALS.healReceivedBonus);
  stats.shieldReceivedBonus = sums.get(TOTALS.shieldReceivedBonus);
  // Negative modifiers can push a total below zero; the floor keeps them from turning the effect
  // around.
  stats.ls = Math.max(0, sums.get(TOTALS.ls));
  stats.sv = Math.max(0, sums.get(TOTALS.sv));
  stats.omnivamp = Math.max(0, sums.get(TOTALS.omnivamp));
}

function writeOffense(stats: UnitStats, sums: StatSums, base: UnitBaseStats): void {
  const { doomMult } = sums;
  stats.baseAd = sums.levelAd;
  // The percentage applies to level and bonus damage together: 100 from levels, 20 bonus and 10
  // percent give 132. `bonusAd` is then 32, so it contains the percentage and doom gains too.
  stats.ad = Math.max(0, (sums.levelAd + sums.get(TOTALS.ad)) * (1 + sums.get(TOTALS.adPct)) * doomMult);
  stats.bonusAd = Math.max(0, stats.ad - stats.baseAd);
  stats.ap = Math.max(0, sums.get(TOTALS.ap) * (1 + sums.get(TOTALS.apPct)) * doomMult);
  stats.adaptiveType = sums.adaptiveType;
  stats.baseAs = base.as;
  // Cripples multiply the finished speed, not just the bonus. The clamp below leaves even a fully
  // crippled unit the minimum attack speed.
  sums.rawAs = base.as * (1 + sums.get(TOTALS.as)) * sums.crippleFactor;
  stats.as = clamp(sums.rawAs, BALANCE_RULES.attackSpeed.min, sums.asCap);
  stats.asCap = sums.asCap;
  stats.crit = clamp(sums.get(TOTALS.crit), 0, 1);
  stats.critMult = BALANCE_RULES.crit.defaultMultiplier + sums.get(TOTALS.critDmg);
  stats.armorPenFlat = Math.max(0, sums.get(TOTALS.armorPenFlat));
  // Shares from separate sources multiply what is left, so two of 0.35 give 1 − 0.65 × 0.65 =
  // 0.5775 and not 0.7.
  stats.armorPenPct = sums.getShare(TOTALS.armorPenPct);
  stats.magicPenFlat = Math.max(0, sums.get(TOTALS.magicPenFlat));
  stats.magicPenPct = sums.getShare(TOTALS.magicPenPct);
  stats.outgoingDamageMult = Math.max(0, sums.get(TOTALS.outgoingDamageMult));
}

function writeDefense(stats: UnitStats, sums: StatSums): void {
  stats.baseArmor = sums.levelArmor;
  // Unlike attack damage, armor and magic resistance have no floor at 0, whereas their bonus parts
  // below do.
  stats.armor = (sums.levelArmor + sums.get(TOTALS.armor)) * (1 + sums.get(TOTALS.armorPct));
  stats.bonusArmor = Math.max(0, stats.armor - stats.baseArmor);
  stats.baseMr = sums.levelMr;
  stats.mr = (sums.levelMr + sums.get(TOTALS.mr)) * (1 + sums.get(TOTALS.mrPct));
  stats.bonusMr = Math.max(0, stats.mr - stats.baseMr);

  stats.armorShredFlat = Math.max(0, sums.get(TOTALS.armorShredFlat));
  stats.armorShredPct = sums.getShare(TOTALS.armorShredPct);
  stats.mrShredFlat = Math.max(0, sums.get(TOTALS.mrShredFlat));
  stats.mrShredPct = sums.getShare(TOTALS.mrShredPct);
  stats.damageReductionPct = sums.getShare(TOTALS.damageReductionPct);
  stats.damageAmpPct = Math.max(0, sums.get(TOTALS.damageAmpPct));
  stats.critDamageTakenMult = Math.max(0, sums.get(TOTALS.critDamageTakenMult));
  stats.aaDamageTakenMult = Math.max(0, sums.get(TOTALS.aaDamageTakenMult));
  stats.flatAaBlock = Math.max(0, sums.get(TOTALS.flatAaBlock));
  // The total holds the remaining factor, so a single bonus of 0.25 is stored as 0.75 and
  // subtracting it from 1 gives 0.25 back. The cap limits the combined result.
  stats.tenacity = Math.min(BALANCE_RULES.tenacityCap, 1 - sums.get(TOTALS.tenacity));
  stats.slowResist = sums.getShare(TOTALS.slowResist);
}

function writeUtility(stats: UnitStats, sums: StatSums, unit: Unit): void {
  const base = unit.baseStats;
  // Flat speed is added first, then percentages apply as one sum, floored so that large penalties
  // cannot reverse the sign, and finally the multipliers. The slow follows separately below.
  const walkingMs =
    (base.ms + sums.get(TOTALS.ms)) * Math.max(0, 1 + sums.get(TOTALS.msPct)) * sums.get(TOTALS.msMult);
  sums.rawMs = walkingMs * sums.slowFactor;
  stats.ms = applyMoveSpeedSoftCap(sums.rawMs);
  stats.cdr = clamp(sums.get(TOTALS.cdr), 0, sums.cdrCap);
  stats.spellCdrMult = sums.spellCdrMult;
  stats.mobilitySpellCdrMult = sums.mobilitySpellCdrMult;
  stats.itemActiveCdrMult = sums.itemActiveCdrMult;

  // Bonus range is added to the form's or override's range before the cap, so a buff setting 900
  // still ends at the maximum.
  stats.range = Math.min(BALANCE_RULES.maxAttackRange, sums.attackRange + sums.get(TOTALS.range));
  stats.rangeType = sums.rangeType;
  stats.projectileSpeed = sums.projectileSpeed;
  stats.attackWindupPct = sums.attackWindupPct;
  stats.attackWindupMod = base.attackWindupMod ?? 1;
  // An untargetable unit counts as ghosted even without a buff that says so.
  stats.ghosted = sums.ghosted || hasCc(unit, 'untargetable');
  stats.slowImmunity = sums.slowImmunity;
  stats.unstoppable = sums.unstoppable;
}

function finalMaxHp(sums: StatSums): number {
  // Stays at 1 or more, even when penalties exceed the health from levels. Shared by the maximum
  // health passive and `writePools`, so both use the same formula.
  return Math.max(1, (sums.levelHp + sums.get(TOTALS.hp)) * (1 + sums.get(TOTALS.hpPct)) * sums.doomMult);
}

/** High speeds give diminishing returns, and slowed units always keep some speed. */
export function applyMoveSpeedSoftCap(raw: number): number {
  // Up to `a` speed counts in full, between `a` and `b` at the rate `ra`, and beyond `b` at `rb`.
  // Adjacent branches agree at the boundaries, so there is no jump.
  const { a, ra, b, rb, min } = BALANCE_RULES.moveSpeedSoftCap;
  if (raw > b) return a + (b - a) * ra + (raw - b) * rb;
  if (raw > a) return a + (raw - a) * ra;
  // At twice `min` both formulas give the same value. Below it half of the speed is lost but `min`
  // is added: with a `min` of 110, 100 becomes 160. Zero and negative speeds give `min`.
  return raw >= 2 * min ? raw : min + Math.max(0, raw) / 2;
}
