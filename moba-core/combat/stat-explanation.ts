/*
 * Builds the explanation of a unit's stats: a line per stat with its final value, a formula text
 * and an optional note, plus a snapshot of shields, buffs, crowd control, items and combat flags.
 * explainStats walks LINE_RULES, hands each rule the same unit, sums and stats together with that
 * stat's own value and traced contributions, and collects the texts. The numbers arrive finished
 * from the caller; the formulas show how the sums lead to a value but do not decide it. Effects
 * with an end are measured against the context's timeSec, and those already over are left out.
 */
import { getItemPassiveName } from '#core/catalogs/content-names';
import { getItemDef } from '#core/catalogs/item-catalog';
import { formatNum, formatPercent } from '#core/catalogs/number-format';
import {
  formatCompoundPctFormula,
  formatMultFormula,
  formatResistNote,
  formatStatFormula,
  formatSum,
  isZero,
} from '#core/combat/stat-formulas';
import { type StatSums, TOTALS } from '#core/combat/stat-sums';
import { hasLiveBuff, hasMinorRune, holdsItem } from '#core/combat/unit-loadout';
import { BALANCE_RULES } from '#core/model/balance-rules';
import type { Unit } from '#core/model/unit';
import type {
  ExplainedBuff,
  ExplainedCombatMeta,
  ExplainedCrowdControl,
  ExplainedItem,
  ExplainedShield,
  ExplainedStat,
  StatContribution,
  StatExplanationLine,
  UnitStatExplanation,
  UnitStats,
} from '#core/model/unit-stats';
import type { UnitStatContext } from '#core/model/world-contexts';

// Turns an explained stat recomputation into texts for players and testers.

/** What the texts of one line are made from. */
interface LineInput {
  unit: Unit;
  /**
   * Besides the summed bonuses this holds intermediate results such as rawAs and rawMs, which the
   * formulas need to show a value before it is limited.
   */
  sums: StatSums;
  stats: UnitStats;
  /** Final value of the line's stat. */
  value: number;
  contributions: readonly StatContribution[];
}

/**
 * A rule must give a formula, while note may be absent or return undefined; either way the line
 * then has no note.
 */
interface LineRule extends Pick<StatExplanationLine, 'labelZh' | 'group' | 'format'> {
  formula: (input: LineInput) => string;
  note?: (input: LineInput) => string | undefined;
}

/**
 * The sums and stats must belong to the same computation: formulas take their parts from sums and
 * their result from stats, so a mixed pair would print equations that do not add up. The stats
 * object is passed on as it is, not copied, so later changes to it show in the explanation.
 */
export function explainStats(
  unit: Unit,
  context: UnitStatContext,
  sums: StatSums,
  stats: UnitStats,
): UnitStatExplanation {
  const { timeSec, teamDragonStacks } = context;
  // Object.keys returns these keys in the order they were written, so moving an entry in
  // LINE_RULES moves its line. The cast is needed because Object.keys is typed as string[].
  const lines = (Object.keys(LINE_RULES) as ExplainedStat[]).map((key): StatExplanationLine => {
    const { labelZh, group, format, formula, note } = LINE_RULES[key];
    // The trace is optional. Without it the line lists no contributions, and asShares and
    // asFactors work from an empty list.
    const contributions = sums.trace?.getContributions(key) ?? [];
    const value = stats[key];
    const input: LineInput = { unit, sums, stats, value, contributions };
    const line: StatExplanationLine = {
      key,
      labelZh,
      group,
      format,
      finalValue: value,
      formula: formula(input),
      contributions,
    };
    const noteText = note?.(input);
    // Set only when there is a text, so a line without a note lacks the property instead of
    // holding undefined.
    if (noteText !== undefined) line.note = noteText;
    return line;
  });
  // The dragon stacks are copied one level deep and the passives are spread into a new array, so
  // later additions to either source do not reach the explanation.
  return {
    unitId: unit.id,
    name: unit.name,
    kind: unit.kind,
    team: unit.team,
    heroId: unit.heroId,
    level: unit.level,
    form: unit.form,
    alive: unit.alive,
    hp: unit.hp,
    maxHp: stats.maxHp,
    mp: unit.mp,
    maxMp: stats.maxMp,
    resourceType: unit.resourceType,
    statRevision: unit.statRevision,
    timeSec,
    adaptiveType: stats.adaptiveType,
    stats,
    lines,
    shields: explainShields(unit, timeSec),
    buffs: explainBuffs(unit, timeSec),
    ccs: explainCrowdControl(unit, timeSec),
    items: explainItems(unit),
    activeUniquePassives: [...sums.passives].map((id) => ({ id, nameZh: getItemPassiveName(id) })),
    teamDragonStacks: teamDragonStacks && { ...teamDragonStacks },
    combatMeta: explainCombatMeta(unit, timeSec),
  };
}

// ---------------------------------------------------------------- lines

const asPercent = ({ value }: LineInput) => formatPercent(value);
/**
 * The plus sign marks the value as an increase: 0.1 reads +10%, not a total of 10%.
 */
const asBonusPercent = ({ value }: LineInput) => `+${formatPercent(value)}`;
const asAmount = ({ value }: LineInput) => formatNum(value);
/**
 * Needs the separate contributions, because shares multiply what is left: 35% and 20% give 1 -
 * 0.65 × 0.8 = 48%, not 55%. No cap is passed here, unlike for tenacity.
 */
const asShares = ({ contributions, value }: LineInput) => formatCompoundPctFormula(contributions, value);
const asFactors = ({ contributions, value }: LineInput) => formatMultFormula(contributions, value);

/** One line per stat, in the order in which they are shown. */
const LINE_RULES: Readonly<Record<ExplainedStat, LineRule>> = {
  ad: {
    group: 'offense',
    format: 'flat',
    labelZh: '物理攻击 (AD)',
    // With base 64, bonus 40 and 10 percent this prints (64 + 40) × (1 + 10%) = 114.4; the doom
    // factor multiplies the result after the percentage.
    formula: ({ sums, value }) =>
      formatStatFormula({
        label: '基础AD',
        base: sums.levelAd,
        bonus: sums.get(TOTALS.ad),
        percent: sums.get(TOTALS.adPct),
        doom: sums.doomMult,
        final: value,
      }),
    note: ({ stats }) => `基础AD ${formatNum(stats.baseAd)} + 额外AD ${formatNum(stats.bonusAd)}`,
  },
  ap: { group: 'offense', format: 'flat', labelZh: '法术强度 (AP)', formula: formatAbilityPower },
  as: {
    group: 'offense',
    format: 'as',
    labelZh: '攻击速度 (AS)',
    formula: formatAttackSpeed,
    note: ({ stats }) => {
      // The floor keeps the division from blowing up at an attack speed near zero and so bounds
      // the interval shown. Above the floor, a speed of 0.8 gives 1 / 0.8 = 1.25 seconds.
      const period = 1 / Math.max(BALANCE_RULES.attackSpeed.min, stats.as);
      return `攻速上限 ${formatNum(stats.asCap, 2)}/s · 攻击间隔 ${formatNum(period, 2)}s`;
    },
  },
  crit: {
    group: 'offense',
    format: 'pct',
    labelZh: '暴击率',
    formula: ({ sums, value }) => {
      const sum = sums.get(TOTALS.crit);
      // The clamp is spelled out only when the sum exceeds 1, so 1.3 shows 130% being cut to 100%
      // while 0.25 shows plainly as 25%.
      return sum > 1 ? `clamp(${formatPercent(sum)}, 0%, 100%) = 100%` : formatPercent(value);
    },
  },
  critMult: {
    group: 'offense',
    format: 'mult',
    labelZh: '暴击倍率',
    formula: ({ sums, value }) => {
      const bonus = sums.get(TOTALS.critDmg);
      // Without bonus crit damage the value stands alone, which avoids an equation that adds zero.
      if (isZero(bonus)) return `${formatNum(value, 2)}×`;
      const start = BALANCE_RULES.crit.defaultMultiplier;
      return `${formatNum(start, 2)} + ${formatNum(bonus, 2)} = ${formatNum(value, 2)}×`;
    },
  },
  armorPenPct: {
    group: 'offense',
    format: 'pct',
    labelZh: '百分比物理穿透',
    formula: asShares,
    note: () => '先于固定穿甲生效（仅对正护甲）',
  },
  armorPenFlat: {
    group: 'offense',
    format: 'flat',
    labelZh: '固定物理穿透',
    formula: asAmount,
    note: () => '最后扣减，不能将正护甲穿至负数',
  },
  magicPenPct: {
    group: 'offense',
    format: 'pct',
    labelZh: '百分比法术穿透',
    formula: asShares,
    note: () => '先于固定法穿生效（仅对正魔抗）',
  },
  magicPenFlat: {
    group: 'offense',
    format: 'flat',
    labelZh: '固定法术穿透',
    formula: asAmount,
    note: () => '最后扣减，不能将正魔抗穿至负数',
  },
  outgoingDamageMult: { group: 'offense', format: 'mult', labelZh: '造成伤害倍率', formula: asFactors },
  maxHp: {
    group: 'defense',
    format: 'flat',
    labelZh: '最大生命 (MaxHP)',
    formula: ({ sums, value }) =>
      formatStatFormula({
        label: '基础生命',
        base: sums.levelHp,
        bonus: sums.get(TOTALS.hp),
        percent: sums.get(TOTALS.hpPct),
        doom: sums.doomMult,
        final: value,
        digits: 0,
      }),
  },
  armor: {
    group: 'defense',
    format: 'flat',
    labelZh: '物理防御 (护甲)',
    // No doom factor is passed for armor, and none for magic resistance below, whereas attack
    // damage, ability power and health show it.
    formula: ({ sums, value }) =>
      formatStatFormula({
        label: '基础护甲',
        base: sums.levelArmor,
        bonus: sums.get(TOTALS.armor),
        percent: sums.get(TOTALS.armorPct),
        final: value,
      }),
    note: ({ value }) => formatResistNote(value, '物理'),
  },
  mr: {
    group: 'defense',
    format: 'flat',
    labelZh: '法术防御 (魔抗)',
    formula: ({ sums, value }) =>
      formatStatFormula({
        label: '基础魔抗',
        base: sums.levelMr,
        bonus: sums.get(TOTALS.mr),
        percent: sums.get(TOTALS.mrPct),
        final: value,
      }),
    note: ({ value }) => formatResistNote(value, '法术'),
  },
  armorShredFlat: {
    group: 'defense',
    format: 'flat',
    labelZh: '承受固定护甲削减',
    formula: asAmount,
    note: () => '第1步扣减，可将护甲削至负数',
  },
  armorShredPct: {
    group: 'defense',
    format: 'pct',
    labelZh: '承受百分比护甲削减',
    formula: asShares,
    note: () => '第2步扣减（仅当 R1 > 0）',
  },
  mrShredFlat: {
    group: 'defense',
    format: 'flat',
    labelZh: '承受固定魔抗削减',
    formula: asAmount,
    note: () => '第1步扣减，可将魔抗削至负数',
  },
  mrShredPct: {
    group: 'defense',
    format: 'pct',
    labelZh: '承受百分比魔抗削减',
    formula: asShares,
    note: () => '第2步扣减（仅当 R1 > 0）',
  },
  damageReductionPct: {
    group: 'defense',
    format: 'pct',
    labelZh: '百分比减伤',
    formula: asShares,
    note: () => '乘算叠加：实际承伤 ×(1 - 减伤%)，真实伤害无视',
  },
  damageAmpPct: { group: 'defense', format: 'pct', labelZh: '承受易伤增幅', formula: asBonusPercent },
  aaDamageTakenMult: { group: 'defense', format: 'mult', labelZh: '承受普攻倍率', formula: asFactors },
  critDamageTakenMult: { group: 'defense', format: 'mult', labelZh: '承受暴击倍率', formula: asFactors },
  flatAaBlock: {
    group: 'defense',
    format: 'flat',
    labelZh: '固定普攻格挡',
    formula: ({ value }) => `${formatNum(value)}（单次上限为当次伤害的 40%）`,
  },
  tenacity: {
    group: 'defense',
    format: 'pct',
    labelZh: '韧性',
    // Passing the cap lets the text show the cut: with a cap of 85%, a single share of 90% reads
    // min(85%, 90%) = 85%.
    formula: ({ contributions, value }) =>
      formatCompoundPctFormula(contributions, value, BALANCE_RULES.tenacityCap),
    note: () => `上限 ${formatPercent(BALANCE_RULES.tenacityCap)}`,
  },
  slowResist: { group: 'defense', format: 'pct', labelZh: '减速抗性', formula: asShares },
  ls: { group: 'sustain', format: 'pct', labelZh: '物理吸血', formula: asPercent },
  sv: {
    group: 'sustain',
    format: 'pct',
    labelZh: '法术吸血',
    formula: asPercent,
    note: () => '群体/DoT 效果为 33%',
  },
  omnivamp: {
    group: 'sustain',
    format: 'pct',
    labelZh: '全能吸血',
    formula: asPercent,
    note: () => '群体/DoT/召唤物 33%，对小兵 50%',
  },
  healPowerBonus: { group: 'sustain', format: 'pct', labelZh: '治疗与护盾强度', formula: asBonusPercent },
  healReceivedBonus: { group: 'sustain', format: 'pct', labelZh: '受治疗加成', formula: asBonusPercent },
  shieldReceivedBonus: { group: 'sustain', format: 'pct', labelZh: '受护盾加成', formula: asBonusPercent },
  grievousWounds: {
    group: 'sustain',
    format: 'pct',
    labelZh: '重伤减疗',
    // Shown as a maximum rather than a sum, with the final value alone and rounded to whole
    // percent.
    formula: ({ value }) => (value > 0 ? `max = ${formatPercent(value, 0)}` : '0%'),
  },
  hpRegen5: {
    group: 'sustain',
    format: 'flat',
    labelZh: '每5秒生命回复',
    formula: ({ sums, value }) => formatSum(sums.levelHpRegen5, sums.get(TOTALS.hpRegen5), value),
  },
  ms: {
    group: 'utility',
    format: 'flat',
    labelZh: '移动速度 (MS)',
    formula: formatMoveSpeed,
    note: formatMoveSpeedCap,
  },
  cdr: {
    group: 'utility',
    format: 'pct',
    labelZh: '冷却缩减 (CDR)',
    formula: ({ sums, value }) => {
      // The cap comes from the sums, not from a constant, because it differs by mode: a sum of 0.5
      // reads min(40%, 50%) = 40% under the normal cap, but fits under the 80% cap of URF mode.
      const sum = sums.get(TOTALS.cdr);
      if (sum <= sums.cdrCap) return formatPercent(value);
      return `min(${formatPercent(sums.cdrCap, 0)}, ${formatPercent(sum)}) = ${formatPercent(value)}`;
    },
    note: ({ sums }) => `当前上限 ${formatPercent(sums.cdrCap, 0)}`,
  },
  range: { group: 'utility', format: 'range', labelZh: '攻击距离', formula: formatRange },
  maxMp: {
    group: 'utility',
    format: 'flat',
    labelZh: '最大法力/能量',
    formula: ({ sums, value }) => formatSum(sums.levelMp, sums.get(TOTALS.mp), value, 0),
  },
  mpRegen5: {
    group: 'utility',
    format: 'flat',
    labelZh: '每5秒法力回复',
    formula: ({ sums, value }) => formatSum(sums.levelMpRegen5, sums.get(TOTALS.mpRegen5), value),
  },
};

/**
 * Assembles the text from the parts that matter and drops neutral ones. With 100 ability power, 35
 * percent and a doom factor of 1, it shows 100 × (1 + 35%) = 135 and no doom part.
 */
function formatAbilityPower({ sums, value }: LineInput): string {
  const percent = sums.get(TOTALS.apPct);
  // A factor is neutral at 1, not 0, hence the subtraction before isZero. With nothing to
  // multiply, the final value says it all.
  if (isZero(percent) && isZero(sums.doomMult - 1)) return `额外AP ${formatNum(value)}`;
  let text = `额外AP ${formatNum(sums.get(TOTALS.ap))}`;
  if (!isZero(percent)) text += ` × (1 + ${formatPercent(percent)})`;
  if (!isZero(sums.doomMult - 1)) text += ` × 末日${formatNum(sums.doomMult, 2)}`;
  return `${text} = ${formatNum(value)}`;
}

function formatAttackSpeed({ unit, sums, value }: LineInput): string {
  let text = `基础 ${formatNum(unit.baseStats.as, 3)} × (1 + ${formatPercent(sums.get(TOTALS.as))})`;
  if (sums.crippleFactor < 1) text += ` × 致残 ${formatNum(sums.crippleFactor, 2)}`;
  // The equation ends at the speed before its limits, since the factors printed so far lead to
  // rawAs and not to the final value.
  text += ` = ${formatNum(sums.rawAs, 3)}`;
  // The tolerance keeps floating-point noise from being reported as clamping. A raw 2.7 limited to
  // 2.5 differs by 0.2 and gets the extra arrow.
  if (Math.abs(sums.rawAs - value) > 0.0001) text += ` → 上下限夹紧 ${formatNum(value, 3)}`;
  return text;
}

/**
 * Ends at rawMs, the speed before the soft caps, so its result can differ from the line's final
 * value; formatMoveSpeedCap explains that difference in the note. Base speed stays in brackets
 * even without a flat bonus.
 */
function formatMoveSpeed({ unit, sums }: LineInput): string {
  const flat = sums.get(TOTALS.ms);
  const percent = sums.get(TOTALS.msPct);
  const mult = sums.get(TOTALS.msMult);
  let text = `(${formatNum(unit.baseStats.ms, 0)}`;
  if (!isZero(flat)) text += ` + ${formatNum(flat)}`;
  text += ')';
  if (!isZero(percent)) text += ` × (1 + ${formatPercent(percent)})`;
  if (!isZero(mult - 1)) text += ` × ${formatNum(mult, 2)}`;
  if (sums.slowFactor < 1) text += ` × 减速${formatNum(sums.slowFactor, 2)}`;
  return `${text} = ${formatNum(sums.rawMs)}`;
}

/**
 * Explains how raw speed becomes final speed, and returns undefined between the lower and upper
 * bands, where no note is wanted.
 */
function formatMoveSpeedCap({ sums, value }: LineInput): string | undefined {
  const { a, ra, b, rb, min } = BALANCE_RULES.moveSpeedSoftCap;
  const raw = sums.rawMs;
  // The added constant is worked back from the final value, not looked up, so the equation ends at
  // the real result. For raw 500, final 480 and rate 0.5 it is 480 - 250 = 230. It is rounded to a
  // whole number for display.
  const describe = (band: string, rate: number, from: number) =>
    `${band}: ${formatNum(from)} × ${formatNum(rate)} + ${formatNum(value - from * rate, 0)} = ${formatNum(value)}`;
  // The higher threshold has to be tested first, because a speed above b would also pass the test
  // against a and be described with the wrong rate.
  if (raw > b) return describe(`软上限(>${b})`, rb, raw);
  if (raw > a) return describe(`软上限(${a}~${b})`, ra, raw);
  // A negative raw speed is shown as 0, so the equation then consists of the added constant alone.
  if (raw < 2 * min) return describe(`软下限(<${2 * min})`, 0.5, Math.max(0, raw));
  return undefined;
}

/**
 * Without a bonus the range is followed by its melee or ranged label. With one, the min form
 * appears even when the cap is not reached: 150 + 50 reads min(800, 150 + 50) = 200.
 */
function formatRange({ sums, stats, value }: LineInput): string {
  const bonus = sums.get(TOTALS.range);
  const final = formatNum(value, 0);
  if (isZero(bonus)) return `${final}（${stats.rangeType === 'melee' ? '近战' : '远程'}）`;
  const cap = BALANCE_RULES.maxAttackRange;
  return `min(${cap}, ${formatNum(sums.attackRange, 0)} + ${formatNum(bonus, 0)}) = ${final}`;
}

// ---------------------------------------------------------------- the unit's state

/** Null when it never ends: explanations are sent as JSON, which cannot express infinity. */
function remaining(end: number, timeSec: number): number | null {
  // An end of 12 at time 10 gives 2. The lower bound of 0 covers ends already past, although the
  // callers here filter those out first.
  return Number.isFinite(end) ? Math.max(0, end - timeSec) : null;
}

function explainShields(unit: Unit, timeSec: number): ExplainedShield[] {
  // A shield must have some amount left and end strictly after timeSec; one that ends at this very
  // moment is already gone.
  return unit.shields
    .filter((shield) => shield.amount > 0 && shield.expireAt > timeSec)
    .map(({ id, key, type, amount, maxAmount, expireAt }) => ({
      id,
      key,
      type,
      amount,
      maxAmount,
      remainingSec: remaining(expireAt, timeSec),
    }));
}

function explainBuffs(unit: Unit, timeSec: number): ExplainedBuff[] {
  // Filtering before mapping keeps expired buffs from showing up with 0 seconds left. Modifiers
  // are copied one level deep, so later edits to the buff's own object do not alter the
  // explanation.
  return unit.buffs
    .filter((buff) => buff.expireAt > timeSec)
    .map(({ key, stacks, maxStacks, expireAt, modifiers, grievousWounds }) => ({
      key,
      stacks,
      maxStacks,
      remainingSec: remaining(expireAt, timeSec),
      modifiers: modifiers && { ...modifiers },
      grievousWounds,
    }));
}

function explainCrowdControl(unit: Unit, timeSec: number): ExplainedCrowdControl[] {
  // Follows the same strict rule as buffs, but crowd control entries name their end expiresAt, not
  // expireAt.
  return unit.ccs
    .filter((entry) => entry.expiresAt > timeSec)
    .map(({ type, magnitude, expiresAt, damageAmp, damageAmpSourceId }) => ({
      type,
      magnitude,
      remainingSec: remaining(expiresAt, timeSec),
      damageAmp,
      damageAmpSourceId,
    }));
}

/**
 * Empty slots are skipped but the original index is kept, so items in the first and third places
 * report slots 0 and 2. The slot therefore cannot be replaced by the position in the result.
 */
function explainItems(unit: Unit): ExplainedItem[] {
  const items: ExplainedItem[] = [];
  unit.inventory.forEach((held, slot) => {
    if (!held) return;
    const { itemId, enchantId } = held;
    // An id the catalog does not know is shown as its own name, so the item still appears in the
    // list.
    const item: ExplainedItem = { slot, itemId, name: getItemDef(itemId)?.name ?? itemId };
    if (enchantId) {
      item.enchantId = enchantId;
      item.enchantName = getItemDef(enchantId)?.name ?? enchantId;
    }
    items.push(item);
  });
  return items;
}

/**
 * Flags are set only when they hold, so a missing property means no and an ordinary unit can yield
 * an empty object. Turret, minion and monster data may be absent, but customState is read directly
 * and must exist.
 */
function explainCombatMeta(unit: Unit, timeSec: number): ExplainedCombatMeta {
  const { turretData, minionData, monsterData, customState } = unit;
  const meta: ExplainedCombatMeta = {};
  if (hasMinorRune(unit, 'r_m_coup')) meta.hasCoupRune = true;
  if (holdsItem(unit, 'i_jg')) meta.hasJungleItem = true;
  if (turretData?.fortified) meta.turretFortified = true;
  if (turretData?.backdoorActive) meta.turretBackdoor = true;
  if (minionData?.minionType) meta.minionType = minionData.minionType;
  if (
    unit.kind === 'minion' &&
    (minionData?.baronEmpowered || hasLiveBuff(unit, 'baron_minion_aura', timeSec))
  ) {
    // Holds for minions only, through either the flag in their own data or an aura buff still live
    // at timeSec.
    meta.baronEmpoweredMinion = true;
  }
  if (monsterData?.monsterType) meta.monsterType = monsterData.monsterType;
  if (customState.isTrainingDummy || customState.trainingInvincible) meta.isTrainingImmortal = true;
  return meta;
}
