/*
 * Holds the modes on a party's menu with a short description of each, and finds title and
 * description for an id. Titles come from the shared labels, so a mode is renamed there and not
 * here.
 */
import { DUEL_RULE } from '#catalog/mode-cards';
import type { TextPair } from '#shared/text/text-pair';
import { say } from '#ui/language/i18n';
import { modeTitle } from './lobby-labels';

const TOGETHER: TextPair = ['与道友共战人机', 'Together against bots'];

/** The modes that a party can queue for, in the order of the menu, with what awaits it there. */
export const PARTY_MODES: ReadonlyMap<string, TextPair> = new Map([
  ['match_5v5', ['经典三路 · 自由选将', 'Three lanes, blind pick']],
  ['match_3v3', ['紧凑野区 · 高频快攻', 'A small map and quick fights']],
  ['match_1v1', DUEL_RULE],
  ['match_10v10', ['二十仙将同屏团战', 'Twenty heroes on one map']],
  ['ranked_5v5', ['禁选征召 · 争夺胜点', 'Bans, picks and points']],
  ['ranked_3v3', ['三人征召 · 争夺胜点', 'Bans, picks and points']],
  ['ranked_1v1', DUEL_RULE],
  ['bot_5v5', TOGETHER],
  ['bot_3v3', TOGETHER],
  ['bot_10v10', TOGETHER],
  ['aram_5v5', ['单路无限团战', 'One bridge, endless fights']],
  ['urf_5v5', ['零蓝耗 · 极限冷却', 'No costs, short cooldowns']],
  ['clone_5v5', ['五人同将', 'Five of one hero']],
  ['doom_5v5', ['天劫强化 AI', 'Empowered bots']],
  ['royale_solo', ['缩圈求生', 'Outlast the ring']],
]);

/**
 * Ids outside the menu get a general description, since a party can be in a mode that
 * `PARTY_MODES` lacks. The language is picked at the call, so call this while rendering instead of
 * storing the result.
 */
export function partyModeInfo(modeId: string): { title: string; tag: string } {
  const tag = PARTY_MODES.get(modeId) ?? ['实时联机匹配', 'Online matchmaking'];
  return { title: modeTitle(modeId), tag: say(...tag) };
}
