import type { ControlMode } from '#app/settings/client-settings';
import { MATCH_BONUS_CONFIG } from '#shared/economy/match-bonus';

const OPENING_CLIPS = ['cast_q', 'cast_w', 'cast_e', 'cast_r', 'attack5', 'dash', 'attack1'];

/** What the lobby's showcase button steps through, on a desktop and on a phone. */
export const SHOWCASE_CLIPS = [...OPENING_CLIPS, 'dance', 'salute', 'cheer', 'victory', 'recall', 'idle'];
export const SHOWCASE_CLIPS_FULL = [
  ...OPENING_CLIPS,
  ...['attack2', 'attack3', 'attack4', 'cast1', 'cast2'],
  ...['dance', 'salute', 'cheer', 'taunt', 'victory', 'recall', 'idle'],
];

/** The clip after the present one that the model has; all count while its clips are not known. */
export function nextShowcaseClip(
  cycle: readonly string[],
  present?: string,
  ofModel?: readonly string[],
): string | undefined {
  const playable = ofModel?.length ? cycle.filter((clip) => ofModel.includes(clip)) : cycle;
  return playable[(playable.indexOf(present ?? '') + 1) % playable.length];
}

/** How long a hero is shown before the next comes by itself, and in what steps that is counted. */
export const SHOWCASE_ADVANCE_MS: Record<ControlMode, number> = { pc: 12_000, mobile: 10_000 };
export const SHOWCASE_STEP_MS = 100;

const { firstWinGold, firstWinJade, mvpJade } = MATCH_BONUS_CONFIG;

/** A phone's chat ticker shows these in turn while the lobby is offline and silent. */
export const LOBBY_CHAT_SAMPLES = [
  '【综合】仙尊·穹沙：5V5问道排位缺个稳健中单，一起开黑上分！',
  '【宗门】每日完成宗门签到与活跃任务可领取灵石、灵玉宝箱~',
  `【系统】每日首胜可领 +${firstWinGold} 灵石、+${firstWinJade} 灵玉，MVP 额外奖励 +${mvpJade} 灵玉！`,
  '【综合】玄冥道友：10V10神祈战场全英雄畅玩，一起来乱斗！',
];
export const CHAT_SAMPLE_MS = 6500;
