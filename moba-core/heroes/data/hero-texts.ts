import { formatNum } from '#core/catalogs/number-format';
import { type KitNumbers, SKILL_SHIELD_SEC, type SkillData } from '#core/heroes/data/hero-data';

/**
 * Fills the numbers of a skill or passive into its text, so that the text always matches the game.
 * - `{slowDuration}`: the value, or its values by rank, such as 70/100/130
 * - `{slowAmount%}`: the same as percentages
 * - `{damage}`, `{shield}`, `{heal}`: the amount by rank, with its scaling
 *
 * Throws for an unknown number: either the text or the data are wrong.
 */
export function fillText(
  text: string,
  numbers: KitNumbers = {},
  skill?: SkillData,
  words = CHINESE_WORDS,
): string {
  const filled = text.replace(/\{(\w+)(%?)\}/g, (placeholder, name: string, percent: string) => {
    const value = numbers[name] ?? (skill && readSkill(skill, name, words));
    if (value === undefined) throw new Error(`no number for ${placeholder} in "${text}"`);
    return typeof value === 'string' ? value : formatValues(value, percent === '%');
  });
  const stopsAtWalls = skill?.behavior === 'dash' && !skill.flags?.includes('ignoresTerrain');
  return stopsAtWalls ? filled + words.stopsAtWalls : filled;
}

type Ratio = 'adRatio' | 'bonusAdRatio' | 'apRatio' | 'armorRatio';

/** What a language adds to the text of a skill. */
export interface SkillWords {
  /** The statistics that amounts scale with. */
  ratios: Readonly<Record<Ratio, string>>;
  bracket(terms: readonly string[]): string;
  /** A sentence for dashes, because their aim may lie behind a wall. */
  stopsAtWalls: string;
}

const CHINESE_WORDS: SkillWords = {
  ratios: { adRatio: '攻击力', bonusAdRatio: '额外攻击力', apRatio: '法术强度', armorRatio: '额外护甲' },
  bracket: (terms) => `（${terms.join('，')}）`,
  stopsAtWalls: '位移不可穿墙。',
};

const DAMAGE_RATIOS: readonly Ratio[] = ['adRatio', 'bonusAdRatio', 'apRatio', 'armorRatio'];
/** Shields and heals scale with ability power only. */
const HELP_RATIOS: readonly Ratio[] = ['apRatio'];

function readSkill(
  skill: SkillData,
  name: string,
  words: SkillWords,
): string | number | readonly number[] | undefined {
  const describeAmount = (base: number | readonly number[] | undefined, ratios: readonly Ratio[]) => {
    if (base === undefined) return undefined;
    const terms = ratios.flatMap((ratio) => {
      const value = skill[ratio];
      return value ? [`+${formatValues(value, true)}${words.ratios[ratio]}`] : [];
    });
    return formatValues(base, false) + (terms.length > 0 ? words.bracket(terms) : '');
  };
  switch (name) {
    case 'damage':
      return describeAmount(skill.damages, DAMAGE_RATIOS);
    case 'shield':
      return describeAmount(skill.shieldAmount, HELP_RATIOS);
    case 'heal':
      return describeAmount(skill.healAmount, HELP_RATIOS);
    case 'shieldSec':
      return SKILL_SHIELD_SEC;
    default:
      return skill[name as 'range' | 'damages'];
  }
}

function formatValues(values: number | readonly number[], asPercent: boolean): string {
  const list = typeof values === 'number' ? [values] : values;
  return list.map((value) => (asPercent ? `${formatNum(value * 100, 2)}%` : formatNum(value, 2))).join('/');
}
