import type { ItemDefinition } from '#core/model/items';

type StatName = keyof ItemDefinition['stats'];

const flat = (value: number) => value;
const percent = (value: number) => `${Math.round(100 * value)}%`;

/** In the order in which they are read. */
const STAT_PHRASES: readonly [stat: StatName, write: (value: number) => number | string, nameZh: string][] = [
  ['ad', flat, '攻击'],
  ['ap', flat, '法强'],
  ['hp', flat, '生命'],
  ['armor', flat, '护甲'],
  ['mr', flat, '魔抗'],
  ['as', percent, '攻速'],
  ['crit', percent, '暴击'],
  ['cdr', percent, '急速'],
  ['ls', percent, '吸血'],
  ['ms', flat, '移速'],
  ['msPct', percent, '移速'],
];

/** By the id of the item's active. */
export const ITEM_ACTIVE_LABELS: ReadonlyMap<string, string> = new Map([
  ['act_stasis', '✨ 主动[金身]：2.5s 无敌凝滞'],
  ['act_qss', '💎 主动[水银]：秒解控制+50%移速'],
  ['act_botrk', '🗡 主动[破军]：吸取10%生命+减速'],
  ['act_rand', '❄ 主动[镇岳]：周围冰环减速'],
]);

/** What an item gives, on one line. */
export function itemStatText({ stats }: Pick<ItemDefinition, 'stats'>): string {
  const phrases = STAT_PHRASES.flatMap(([stat, write, nameZh]) => {
    const value = stats[stat];
    return value ? `+${write(value)}${nameZh}` : [];
  });
  return phrases.join(' · ') || '特殊被动';
}
