import { formatNum } from '#core/catalogs/number-format';
import { pow } from '#core/kernel/deterministic-math';
import { BALANCE_RULES } from '#core/model/balance-rules';
import type {
  AdaptiveType,
  ExplainedStat,
  RangeType,
  StatContribution,
  StatContributionCategory,
  StatContributionOp,
  StatModifierKey,
  StatModifiers,
} from '#core/model/unit-stats';

const SUM = 0;
const SHARE = 1;
const FACTOR = 2;

export interface StatTotal {
  stat: ExplainedStat;
  op: 'add' | 'pct' | 'mult' | 'mult_comp';
  /** Index of the key's total. */
  index: number;
  combine: typeof SUM | typeof SHARE | typeof FACTOR;
}

let totalCount = 0;

function total(stat: ExplainedStat, op: StatTotal['op']): StatTotal {
  const combine = op === 'mult' ? FACTOR : op === 'mult_comp' ? SHARE : SUM;
  return { stat, op, combine, index: totalCount++ };
}

/**
 * The stat that each modifier belongs to, and how it combines: "add" and "pct" values are summed, "mult"
 * factors are multiplied, and "mult_comp" shares multiply what remains, so that two of 0.35 leave 0.65 x
 * 0.65. Written as a plain literal because script engines look keys up much faster in one than in a table
 * built at run time.
 */
export const TOTALS: Readonly<Record<StatModifierKey, StatTotal>> = {
  hp: total('maxHp', 'add'),
  hpPct: total('maxHp', 'pct'),
  mp: total('maxMp', 'add'),
  hpRegen5: total('hpRegen5', 'add'),
  mpRegen5: total('mpRegen5', 'add'),
  ad: total('ad', 'add'),
  adPct: total('ad', 'pct'),
  ap: total('ap', 'add'),
  apPct: total('ap', 'pct'),
  as: total('as', 'pct'),
  crit: total('crit', 'add'),
  critDmg: total('critMult', 'add'),
  ls: total('ls', 'add'),
  sv: total('sv', 'add'),
  omnivamp: total('omnivamp', 'add'),
  armor: total('armor', 'add'),
  armorPct: total('armor', 'pct'),
  mr: total('mr', 'add'),
  mrPct: total('mr', 'pct'),
  ms: total('ms', 'add'),
  msPct: total('ms', 'pct'),
  msMult: total('ms', 'mult'),
  cdr: total('cdr', 'add'),
  armorPenFlat: total('armorPenFlat', 'add'),
  armorPenPct: total('armorPenPct', 'mult_comp'),
  magicPenFlat: total('magicPenFlat', 'add'),
  magicPenPct: total('magicPenPct', 'mult_comp'),
  armorShredFlat: total('armorShredFlat', 'add'),
  armorShredPct: total('armorShredPct', 'mult_comp'),
  mrShredFlat: total('mrShredFlat', 'add'),
  mrShredPct: total('mrShredPct', 'mult_comp'),
  tenacity: total('tenacity', 'mult_comp'),
  slowResist: total('slowResist', 'mult_comp'),
  range: total('range', 'add'),
  damageReductionPct: total('damageReductionPct', 'mult_comp'),
  damageAmpPct: total('damageAmpPct', 'add'),
  outgoingDamageMult: total('outgoingDamageMult', 'mult'),
  critDamageTakenMult: total('critDamageTakenMult', 'mult'),
  aaDamageTakenMult: total('aaDamageTakenMult', 'mult'),
  healPowerBonus: total('healPowerBonus', 'add'),
  healReceivedBonus: total('healReceivedBonus', 'add'),
  shieldReceivedBonus: total('shieldReceivedBonus', 'add'),
  flatAaBlock: total('flatAaBlock', 'add'),
};

const MODIFIER_KEYS = Object.keys(TOTALS) as StatModifierKey[];

const NEUTRAL_TOTALS = Float64Array.from(MODIFIER_KEYS, (key) => (TOTALS[key].combine === SUM ? 0 : 1));

const unpackedBlocks = new WeakMap<StatModifiers, { total: StatTotal; value: number | undefined }[]>();

/**
 * Running totals of one stat recomputation. Every source adds to them, and the final stats are derived from
 * them once, at the end. With a trace, every addition is recorded; the numbers are the same with and
 * without one. Adding allocates nothing.
 */
export class StatSums {
  trace: StatTrace | null = null;
  private readonly totals = new Float64Array(MODIFIER_KEYS.length);

  /** Unique item passives in effect: the unit's own set, or a new one when tracing. */
  passives: Set<string> = new Set();
  wearsBoots = false;

  // Set by individual rules only, never by modifiers.
  adaptiveForce = 0;
  grievousWounds = 0;
  spellCdrMult = 1;
  mobilitySpellCdrMult = 1;
  itemActiveCdrMult = 1;
  ghosted = false;
  slowImmunity = false;
  crippleImmunity = false;
  unstoppable = false;
  asCap = 0;
  cdrCap = 0;

  /** How the unit attacks: by its definition, its form or a buff. */
  rangeType: RangeType = 'melee';
  attackRange = 0;
  projectileSpeed = 0;
  attackWindupPct = 0;

  /** Values at the unit's level, before any bonus. */
  levelHp = 0;
  levelMp = 0;
  levelHpRegen5 = 0;
  levelMpRegen5 = 0;
  levelAd = 0;
  levelArmor = 0;
  levelMr = 0;

  adaptiveType: AdaptiveType = 'physical';
  /** Scaling of doom bots; 1 for everybody else. */
  doomMult = 1;
  /** What remains of attack speed and movement speed under crowd control. */
  crippleFactor = 1;
  slowFactor = 1;
  /** Attack and movement speed before their caps. */
  rawAs = 0;
  rawMs = 0;

  /** Resets all totals for the next unit. */
  reset(): void {
    this.totals.set(NEUTRAL_TOTALS);
    this.adaptiveForce = 0;
    this.grievousWounds = 0;
    this.spellCdrMult = 1;
    this.mobilitySpellCdrMult = 1;
    this.itemActiveCdrMult = 1;
    this.ghosted = false;
    this.slowImmunity = false;
    this.crippleImmunity = false;
    this.unstoppable = false;
    this.asCap = BALANCE_RULES.attackSpeed.cap;
    this.cdrCap = BALANCE_RULES.cdrCap;
    this.doomMult = 1;
    this.crippleFactor = 1;
    this.slowFactor = 1;
  }

  /** The combined value: a sum, a product of factors or, for shares, what remains after all of them. */
  get(total: StatTotal): number {
    return this.totals[total.index] as number;
  }

  /** Overrides a total, whatever was added before. */
  set(total: StatTotal, value: number): void {
    this.totals[total.index] = value;
  }

  /** What shares come to that combine as 1 - (1 - a) x (1 - b) ..., from 0 to 1. */
  getShare(total: StatTotal): number {
    return Math.min(1, Math.max(0, 1 - this.get(total)));
  }

  /** Adds a block of modifiers `stacks` times. */
  addAll(modifiers: StatModifiers | undefined, stacks = 1): void {
    if (!modifiers) return;
    if (this.trace) {
      // Goes through the keys in a fixed order, so that explanations list them consistently.
      for (const key of MODIFIER_KEYS) this.add(TOTALS[key], modifiers[key], stacks);
      return;
    }
    for (const key in modifiers) {
      this.add(TOTALS[key as StatModifierKey], modifiers[key as StatModifierKey], stacks);
    }
  }

  /** `addAll` with one stack for blocks that never change; the list of their keys is cached. */
  addFixed(modifiers: StatModifiers): void {
    if (this.trace) {
      this.addAll(modifiers);
      return;
    }
    let bonuses = unpackedBlocks.get(modifiers);
    if (!bonuses) {
      bonuses = MODIFIER_KEYS.map((key) => ({ total: TOTALS[key], value: modifiers[key] })).filter(
        (bonus) => bonus.value !== undefined,
      );
      unpackedBlocks.set(modifiers, bonuses);
    }
    for (let i = 0; i < bonuses.length; i++) {
      const { total, value } = bonuses[i]!;
      this.add(total, value);
    }
  }

  /**
   * Adds one bonus. Absent and 0 values are ignored, except for damage factors, where 0 is meaningful and
   * stacks do not multiply.
   */
  add(total: StatTotal, value: number | undefined, stacks = 1): void {
    if (value === undefined) return;
    const { index, combine } = total;
    const before = this.totals[index] as number;
    let amount = value * stacks;
    if (combine === SUM) {
      if (amount === 0) return;
      this.totals[index] = before + amount;
    } else if (combine === SHARE) {
      if (amount === 0) return;
      this.totals[index] = before * Math.max(0, 1 - amount);
    } else {
      amount = value;
      if (total === TOTALS.msMult) {
        if (value === 0) return;
        if (stacks !== 1) amount = pow(value, stacks);
      }
      this.totals[index] = before * amount;
      if (Math.abs(amount - 1) <= NO_DIFFERENCE) return;
    }
    this.trace?.noteTotal(total, amount);
  }

  /** Adaptive force becomes attack damage or ability power, whichever the unit has more of. */
  addAdaptiveForce(amount: number): void {
    this.adaptiveForce += amount;
    this.trace?.noteAdaptive(amount);
  }
}

/** Differences up to this size are not shown in an explanation. */
export const NO_DIFFERENCE = 1e-6;

/**
 * Records the contributions to each stat during an explained recomputation, in order. A source names itself
 * once before it adds.
 */
export class StatTrace {
  private readonly contributions = new Map<ExplainedStat, StatContribution[]>();
  private readonly adaptiveSources: string[] = [];
  private category: StatContributionCategory | null = null;
  private source = '';
  private detail: string | undefined;

  /** Names the source of the following contributions. */
  from(category: StatContributionCategory, source: string): void {
    this.category = category;
    this.source = source;
    this.detail = undefined;
  }

  /** Adds a detail to the next contribution. */
  explain(detail: string): void {
    this.detail = detail;
  }

  /** Stops recording; used where the contributions are recorded separately. */
  mute(): void {
    this.category = null;
  }

  note(stat: ExplainedStat, op: StatContributionOp, value: number): void {
    if (!this.category) return;
    const { category, source, detail } = this;
    const row: StatContribution = { stat, category, source, op, value };
    if (detail !== undefined) row.detail = detail;
    this.detail = undefined;
    const rows = this.contributions.get(stat);
    if (rows) rows.push(row);
    else this.contributions.set(stat, [row]);
  }

  noteTotal(total: StatTotal, value: number): void {
    this.note(total.stat, total.op, value);
  }

  noteAdaptive(amount: number): void {
    if (Math.abs(amount) > NO_DIFFERENCE) this.adaptiveSources.push(`${this.source}+${formatNum(amount, 1)}`);
  }

  getAdaptiveSources(): string {
    return this.adaptiveSources.join('、');
  }

  getContributions(stat: ExplainedStat): StatContribution[] {
    return this.contributions.get(stat) ?? [];
  }
}
