/*
 * Turns combat data of the inspector into short texts for display, and reads a typed time back
 * into seconds. Chinese source texts go through the translation helpers, while sentences built
 * here give both languages to say. The stat functions build on each other: a line's total is
 * formatted like a base contribution, and a summary joins the formatted contributions of a line.
 * Nothing here changes after loading; the lookup tables are built once.
 */
import { DAMAGE_OUTCOME_LABELS, TEAM_LABELS, UNIT_KIND_LABELS } from '#app/battle/inspector/inspector-labels';
import { getBuffDisplayName } from '#core/catalogs/content-names';
import { formatNum as num, formatPercent as pct } from '#core/catalogs/number-format';
import { buffKeyToIconId, getBuffIcon } from '#core/catalogs/status-icons';
import type { DamageTraceUnitRow } from '#core/combat/inspector/trace-aggregates';
import type { DamageByType } from '#core/combat/inspector/trace-filter';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import type { DamageTrace, ResistanceBreakdown } from '#core/model/damage-trace';
import type { StatContribution, StatExplanationLine, UnitStatExplanation } from '#core/model/unit-stats';
import { isTranslated, translate } from '#shared/text/translate';
import { plural } from '#ui/language/amounts';
import { say } from '#ui/language/i18n';

/**
 * The rules explain themselves in Chinese formulas. Text without a complete translation is translated
 * clause by clause, and unknown clauses word by word.
 */
export function explained(text: string): string {
  const whole = translate(text);
  if (!isTranslated() || !CHINESE.test(whole)) return whole;
  // Starts again from the source text, because the lookups need the Chinese wording. The capturing
  // group keeps the separators in the split result, so join restores them before the signs are
  // replaced.
  return text
    .split(/([，；\n])/)
    .map((clause) => {
      const english = translate(clause);
      return CHINESE.test(english) ? clause.replace(WORD, (word) => translate(word)) : english;
    })
    .join('')
    .replace(/[，；、：（）【】]/g, (sign) => LATIN_SIGNS[sign]!);
}

const CHINESE = /\p{Script=Han}/u;
/**
 * A word starts with a Chinese character and may continue with Latin letters or a middle dot.
 * Digits and operators end it, so the numbers of a formula stay untouched. The g flag is harmless
 * in replace, but repeated calls of test would carry over lastIndex; CHINESE has no such flag.
 */
const WORD = /\p{Script=Han}[\p{Script=Han}A-Za-z·]*/gu;
/**
 * Needs an entry for each sign in the last pattern of explained, which looks them up without a
 * fallback.
 */
const LATIN_SIGNS: Readonly<Record<string, string>> = {
  '，': ', ',
  '；': '; ',
  '、': ', ',
  '：': ': ',
  '（': ' (',
  '）': ')',
  '【': '[',
  '】': ']',
};

export function formatContributionValue(
  { op, value }: Pick<StatContribution, 'op' | 'value'>,
  format: StatExplanationLine['format'],
): string {
  // Only the plus has to be added, since negative numbers bring their own minus.
  const sign = value >= 0 ? '+' : '';
  // The operation decides first, and the format of the line matters only for base and the default
  // case. A pct contribution to a flat line is therefore still shown as a percentage.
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
  // Has to come first: the base case knows no percentages and would print the bare number.
  if (format === 'pct') return pct(finalValue, 1);
  return formatContributionValue({ op: 'base', value: finalValue }, format);
}

/** A factor of 1 changes nothing, like a sum of 0. */
export function isStatLineNonZero({ format, finalValue }: StatExplanationLine): boolean {
  // The tolerance absorbs floating-point residue: a factor of 1.0000001 counts as unchanged, while
  // a factor of 0 is 1 away from neutral and counts as a change.
  return Math.abs(finalValue - (format === 'mult' ? 1 : 0)) > 1e-6;
}

export function lineOf(unit: UnitStatExplanation | undefined, key: string): StatExplanationLine | undefined {
  return unit?.lines.find((line) => line.key === key);
}

export function summarizeStatLineSources(
  line: StatExplanationLine | undefined,
  isPercent = false,
): string | undefined {
  // Drops contributions of exactly 0. A missing line, or one with nothing left, ends as undefined
  // instead of an empty string.
  const sources = line?.contributions.filter(({ value }) => value !== 0) ?? [];
  const words = sources.map(
    (part) => `${explained(part.source)} ${formatContributionValue(part, isPercent ? 'pct' : 'flat')}`,
  );
  return words.join(say('、', ', ')) || undefined;
}

export function shieldDisplayName(key = ''): string {
  if (!key) return translate('护盾');
  // Fixed names win over skills. For skills, one ending is cut off, so "x_shield" is looked up as
  // "x"; the later fallbacks use the full key again.
  const name = SHIELD_NAMES.get(key) ?? SKILL_NAMES.get(key.replace(/_(shield|ally)$/, ''));
  return translate(name ?? getBuffIcon(buffKeyToIconId(key) ?? 0)?.nameZh ?? getBuffDisplayName(key));
}

const SHIELD_NAMES: ReadonlyMap<string, string> = new Map([
  ['i_lifeline_shield', '救主护盾'],
  ['i_locket_shield', '炽阳吊坠'],
  ['i_gargoyle_shield', '石化坚甲'],
  ['i_bt_overheal', '嗜血长歌'],
  ['dragon_mountain_shield', '山岩龙盾'],
  ['soul_mountain', '山脉龙魂'],
  ['soul_cloud_shield', '疾风龙魂'],
]);

/**
 * Maps skill ids to names across all heroes; if an id occurs twice, the later name wins. Each hero
 * needs a passive, because destructuring undefined would throw while the module loads.
 */
const SKILL_NAMES: ReadonlyMap<string | undefined, string> = new Map(
  [...HERO_DATA_TABLE.values()].flatMap(({ passive, skills }) =>
    [passive!, ...Object.values(skills)].map(({ id, name }) => [id, name] as const),
  ),
);

/** The result of a hit: its damage, or the reason why there was none. */
export function hitResultText({ outcome }: DamageTrace, amount: number): string {
  return outcome === 'normal' ? num(amount, 1) : translate(DAMAGE_OUTCOME_LABELS[outcome]);
}

export function hitCount(hits: number): string {
  return say(`${hits}次`, plural(hits, 'hit'));
}

export function sideAndKind({ team, kind }: Pick<DamageTraceUnitRow, 'team' | 'kind'>): string {
  return [TEAM_LABELS[team], UNIT_KIND_LABELS[kind]].map(translate).join(say('·', ' · '));
}

export function byTypeText(byType: DamageByType): string {
  // Each sum is rounded separately, so the parts may not add up to a rounded total.
  const [physical, magical, truly] = [byType.physical, byType.magical, byType.true].map((sum) => num(sum, 0));
  return say(
    `物 ${physical} · 法 ${magical} · 真 ${truly}`,
    `${physical} physical · ${magical} magic · ${truly} true`,
  );
}

/** The name of each resistance and the stats of its four steps. */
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
  // The two branches meet at a factor of 1 for a resistance of 0. 25 gives 100 / 125 = 0.8, and
  // -25 gives 2 - 100 / 125 = 1.2. The printed result is the recorded multiplier, so rounding the
  // resistance does not affect it.
  const formula = effectiveResist >= 0 ? `100 / (100 + ${resist})` : `2 - 100 / (100 - (${resist}))`;
  return `${say('承伤系数', 'Damage factor')} = ${formula} = ${num(multiplier, 4)}`;
}

/** Formats a time as "12:03.4". */
export function clockText(seconds: number): string {
  // Rounds to tenths before splitting off the minutes, so 59.96 becomes 600 tenths and "1:00.0",
  // not "0:60.0". Negative times show as zero.
  const tenths = Math.max(0, Math.round(seconds * 10));
  return `${Math.floor(tenths / 600)}:${((tenths % 600) / 10).toFixed(1).padStart(4, '0')}`;
}

/** Accepts "95", "1:35" or "1:35.5". Returns null for anything else. */
export function parseTimeFilterText(text: string): number | null {
  const found = /^(?:(\d+)[:：])?(\d+(?:\.\d*)?)$/.exec(text.trim());
  // "1:35.5" gives 60 + 35.5 = 95.5. Seconds may exceed 59, so "1:75" gives 135. As "0" validly
  // gives 0, callers must compare with null to detect a failure.
  return found && 60 * Number(found[1] ?? 0) + Number(found[2]);
}
