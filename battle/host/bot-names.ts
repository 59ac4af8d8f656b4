/** Names for the bots in the player's own match. */
export const ALLY_BOT_NAMES = [
  '穹沙剑仙',
  '太乙真人',
  '赤脚大仙',
  '东华帝君',
  '紫微星君',
  '青莲居士',
  '南极仙翁',
  '清源真君',
  '瑶池使者',
];
export const ENEMY_BOT_NAMES = [
  '九头虫',
  '金角妖王',
  '青狮精',
  '白象怪',
  '黑熊精',
  '六耳猕猴',
  '蜘蛛妖后',
  '蜈蚣精',
  '混世魔王',
  '铁背苍狼',
];

/**
 * The name that a bot of the player's own match has from the ready check to the result. Places are counted from 0 in
 * each team; the player has the first one of his own.
 */
export function botNameAt(place: number, isEnemy: boolean): string {
  const [names, index] = isEnemy ? [ENEMY_BOT_NAMES, place] : [ALLY_BOT_NAMES, place - 1];
  return names.at(index % names.length)!;
}

const LARGEST_TEAM = 10;
const numbered = (word: string) => Array.from({ length: LARGEST_TEAM }, (_, place) => `${word} ${place + 1}`);

/** Names for the bots of online matches, by side and seat. */
export const ONLINE_BOT_NAMES = { blue: numbered('天庭神将'), red: numbered('妖盟战将') };

const BOT_NAMES: ReadonlySet<string> = new Set([
  ...ALLY_BOT_NAMES,
  ...ENEMY_BOT_NAMES,
  ...Object.values(ONLINE_BOT_NAMES).flat(),
]);

/** Tells the bots of a match from people. */
export function isBotName(name: string): boolean {
  return BOT_NAMES.has(name);
}
