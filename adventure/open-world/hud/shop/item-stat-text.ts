/*
 * Turns the stats of an item into one line of text, driven by a table that gives each stat its
 * order, number format and names. A stat without a row in that table is silently left out.
 */
import type { ItemDefinition } from '#core/model/items';
import type { TextPair } from '#shared/text/text-pair';
import { say } from '#ui/language/i18n';

type StatName = keyof ItemDefinition['stats'];

const flat = (value: number) => value;
/**
 * Shares are stored as fractions: 0.29 becomes 29%. Without rounding, 100 * 0.29 would print as
 * 28.999999999999996.
 */
const percent = (value: number) => `${Math.round(100 * value)}%`;

/** In the order in which they are shown. */
const STAT_PHRASES: readonly [
  stat: StatName,
  write: (value: number) => number | string,
  nameZh: string,
  nameEn: string,
][] = [
  ['ad', flat, '攻击', 'AD'],
  ['ap', flat, '法强', 'AP'],
  ['hp', flat, '生命', 'HP'],
  ['armor', flat, '护甲', 'armor'],
  ['mr', flat, '魔抗', 'magic resist'],
  ['as', percent, '攻速', 'attack speed'],
  ['crit', percent, '暴击', 'crit'],
  ['cdr', percent, '急速', 'cooldown reduction'],
  ['ls', percent, '吸血', 'life steal'],
  ['ms', flat, '移速', 'move speed'],
  ['msPct', percent, '移速', 'move speed'],
];

/** By the id of the active. */
export const ITEM_ACTIVE_LABELS: ReadonlyMap<string, TextPair> = new Map([
  ['act_stasis', ['✨ 主动[金身]：2.5s 无敌凝滞', '✨ Active: 2.5s of stasis']],
  ['act_qss', ['💎 主动[水银]：秒解控制', '💎 Active: breaks free']],
  ['act_botrk', ['🗡 主动[破军]：吸取10%生命+减速', '🗡 Active: drains 10% health and slows']],
  ['act_rand', ['❄ 主动[镇岳]：周围冰环减速', '❄ Active: a ring of ice slows all around']],
]);

/** The stats of an item in one line. */
export function itemStatText({ stats, passives, uniquePassives }: ItemDefinition): string {
  const phrases = STAT_PHRASES.flatMap(([stat, write, nameZh, nameEn]) => {
    const value = stats[stat];
    // A missing stat and a stat of 0 both give an empty list, which flatMap drops, so no stray
    // separator remains.
    return value ? say(`+${write(value)}${nameZh}`, `+${write(value)} ${nameEn}`) : [];
  });
  // Reached without any phrase: an item with passives still says something, another one gives an
  // empty text.
  return phrases.join(' · ') || (passives || uniquePassives ? say('特殊被动', 'Special passive') : '');
}
