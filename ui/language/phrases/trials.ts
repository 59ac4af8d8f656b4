import type { Phrases } from '#shared/text/phrase-book';

/** The stage trials: campaign, tower, daily realm, their goals and results. */
export const TRIAL_PHRASES: Phrases = {
  渡劫闯关: 'Trials',
  '破关成功 {stars}': 'Cleared {stars}',
  挑战失败: 'Failed',
  再次挑战: 'Try again',
  '镇妖塔 · 第 {floor} 层': 'Demon Tower · Floor {floor}',
  每日秘境: 'Daily Realm',
};
