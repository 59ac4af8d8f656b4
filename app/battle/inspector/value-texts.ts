import { DAMAGE_OUTCOME_LABELS } from '#app/battle/inspector/inspector-labels';
import type { DamageByType } from '#core/combat/inspector/trace-filter';
import { DAMAGE_SOURCE_LABELS, getBuffDisplayName } from '#core/content/catalogs/content-names';
import { formatNum as num, formatPercent as pct } from '#core/content/catalogs/number-format';
import type { DamageTrace, ResistanceBreakdown } from '#core/model/damage-trace';
import type { StatContribution, StatExplanationLine, UnitStatExplanation } from '#core/model/unit-stats';

export function formatContributionValue(
  { op, value }: Pick<StatContribution, 'op' | 'value'>,
  format: StatExplanationLine['format'],
): string {
  const sign = value >= 0 ? '+' : '';
  switch (op) {
    case 'base':
      return format === 'mult' ? `${num(value, 2)}×` : num(value, format === 'as' ? 3 : 1);
    case 'mult':
      return `×${num(value, 2)}`;
    case 'pct':
    case 'mult_comp':
      return sign + pct(value, 1);
    case 'cap':
      return `= ${pct(value, 0)}`;
    case 'max':
      return `max ${pct(value, 0)}`;
    default:
      return sign + (format === 'pct' ? pct(value, 1) : num(value, 2) + (format === 'mult' ? '×' : ''));
  }
}

export function formatStatLineValue({ format, finalValue }: StatExplanationLine): string {
  if (format === 'pct') return pct(finalValue, 1);
  return formatContributionValue({ op: 'base', value: finalValue }, format);
}

/** A factor of 1 changes as little as a sum of 0. */
export function isStatLineNonZero({ format, finalValue }: StatExplanationLine): boolean {
  return Math.abs(finalValue - (format === 'mult' ? 1 : 0)) > 1e-6;
}

export function lineOf(unit: UnitStatExplanation | undefined, key: string): StatExplanationLine | undefined {
  return unit?.lines.find((line) => line.key === key);
}

export function summarizeStatLineSources(
  line: StatExplanationLine | undefined,
  isPercent = false,
): string | undefined {
  const sources = line?.contributions.filter(({ value }) => value !== 0) ?? [];
  const words = sources.map(
    (part) => `${part.source} ${formatContributionValue(part, isPercent ? 'pct' : 'flat')}`,
  );
  return words.join('、') || undefined;
}

export function shieldDisplayName(key: string | undefined, fromLifeline = false): string {
  const name = key ? (DAMAGE_SOURCE_LABELS.get(key) ?? getBuffDisplayName(key)) : '护盾';
  return fromLifeline ? `${name}（救主）` : name;
}

/** What a hit did: the amount, or what stopped it. */
export function hitResultText({ outcome }: DamageTrace, amount: number): string {
  return outcome === 'normal' ? num(amount, 1) : DAMAGE_OUTCOME_LABELS[outcome];
}

export function byTypeText(byType: DamageByType): string {
  return `物 ${num(byType.physical, 0)} · 法 ${num(byType.magical, 0)} · 真 ${num(byType.true, 0)}`;
}

/** The word for a resistance, and the stat lines of its four steps. */
export const RESIST_WORDS = {
  armor: {
    name: '护甲',
    flatShred: 'armorShredFlat',
    pctShred: 'armorShredPct',
    pctPen: 'armorPenPct',
    flatPen: 'armorPenFlat',
  },
  mr: {
    name: '魔抗',
    flatShred: 'mrShredFlat',
    pctShred: 'mrShredPct',
    pctPen: 'magicPenPct',
    flatPen: 'magicPenFlat',
  },
} as const;

export function factorFormula({ effectiveResist, multiplier }: ResistanceBreakdown, digits: number): string {
  const resist = num(effectiveResist, digits);
  const formula = effectiveResist >= 0 ? `100 / (100 + ${resist})` : `2 - 100 / (100 - (${resist}))`;
  return `承伤系数 = ${formula} = ${num(multiplier, 4)}`;
}

/** "12:03.4". */
export function clockText(seconds: number): string {
  const tenths = Math.max(0, Math.round(seconds * 10));
  return `${Math.floor(tenths / 600)}:${((tenths % 600) / 10).toFixed(1).padStart(4, '0')}`;
}

/** Reads "95", "1:35" or "1:35.5"; null for anything else. */
export function parseTimeFilterText(text: string): number | null {
  const found = /^(?:(\d+)[:：])?(\d+(?:\.\d*)?)$/.exec(text.trim());
  return found && 60 * Number(found[1] ?? 0) + Number(found[2]);
}
