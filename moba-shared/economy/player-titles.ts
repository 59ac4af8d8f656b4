import { translate } from '#shared/text/translate';
export const FIRST_PLAYER_TITLE = '初入仙途';

/** Titles that can be tried without being signed in. */
export const PLAYER_TITLES: readonly string[] = [
  FIRST_PLAYER_TITLE,
  '穹沙剑仙',
  '峡谷战神',
  '无双国士',
  '荣耀尊者',
  '天命玄尊',
];

/** The same in the profile window, where one of them has another name. */
export const PROFILE_TITLES = PLAYER_TITLES.map((title) => (title === '荣耀尊者' ? '荣耀仙尊' : title));

export const EARNED_TITLE_NAMES: ReadonlyMap<string, { zh: string; en: string }> = new Map([
  ['title_novice_victor', { zh: '新秀凯旋', en: 'Novice Victor' }],
  ['title_hundred_victories', { zh: '百战百胜', en: 'Hundred Victories' }],
  ['title_slayer', { zh: '杀伐果决', en: 'Slayer' }],
  ['title_mvp', { zh: '独领风骚', en: 'Most Valuable' }],
]);

/** Titles from achievements are ids with a name; others are shown as they are. */
export function playerTitleName(title: string, zh: boolean): string {
  return EARNED_TITLE_NAMES.get(title)?.[zh ? 'zh' : 'en'] ?? translate(title);
}
