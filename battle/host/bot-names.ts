/** Names for the bots in the player's own match, by seat; identical from the ready check to the results. */
export const ALLY_BOT_NAMES = [
  '青云散仙',
  '瑶池星官',
  '广寒雪影',
  '昆仑素心',
  '紫微星君',
  '青莲居士',
  '南极仙翁',
  '清源真君',
  '瑶池使者',
];
export const ENEMY_BOT_NAMES = [
  '忘川红莲',
  '幽冥道君',
  '蓬莱舫主',
  '霹雳火灵',
  '太虚剑客',
  '六耳猕猴',
  '蜘蛛妖后',
  '蜈蚣精',
  '混世魔王',
  '铁背苍狼',
];

const LARGEST_TEAM = 10;
const numbered = (word: string) => Array.from({ length: LARGEST_TEAM }, (_, place) => `${word} ${place + 1}`);

/** Names for the bots of online matches, by side and seat. */
export const ONLINE_BOT_NAMES = { blue: numbered('天庭神将'), red: numbered('妖盟战将') };

const BOT_NAMES: ReadonlySet<string> = new Set([
  ...ALLY_BOT_NAMES,
  ...ENEMY_BOT_NAMES,
  ...Object.values(ONLINE_BOT_NAMES).flat(),
]);

/** No screen shows these names during a match, where bots go by their heroes. */
export function isBotName(name: string): boolean {
  return BOT_NAMES.has(name);
}
