/** An invented player for a bot. */
export interface PlayerPersona {
  handle: string;
  roleHint: string;
  playstyleZh: string;
  offGameTraitZh: string;
}

/**
 * Roles run 上单, 打野, 中单, 射手, 辅助, in the same order as the red list, so equal indexes face each
 * other.
 */
export const BLUE_PLAYER_PERSONAS: readonly PlayerPersona[] = [
  player('Qing', '上单', '对线寸步不让，最爱单带', '赛前必喝一盏浓茶'),
  player('Lan', '打野', '路线刁钻，算龙算到秒', '笔记本上全是野区草图'),
  player('Shuo', '中单', '稳中带凶，游走果断', '休息日只下围棋'),
  player('Yu', '射手', '补刀细腻，团战敢站前', '键盘比行李还多'),
  player('He', '辅助', '视野勤快，开团不犹豫', '全队的夜宵都是他点的'),
];

export const RED_PLAYER_PERSONAS: readonly PlayerPersona[] = [
  player('Cang', '上单', '抗压一流，专等后期', '养了三只猫'),
  player('Ye', '打野', '酷爱入侵，节奏极快', '从不看赛后评论'),
  player('Jin', '中单', '操作华丽，喜欢冒险', '写得一手好字'),
  player('Shuang', '射手', '走位谨慎，收割冷静', '每天夜跑五公里'),
  player('Mo', '辅助', '保人细致，指挥清楚', '采访永远只说三个字'),
];

/**
 * Has to stay a hoisted function declaration: both lists above call it while the module loads, and
 * a `const` arrow here would throw.
 */
function player(
  handle: string,
  roleHint: string,
  playstyleZh: string,
  offGameTraitZh: string,
): PlayerPersona {
  return { handle, roleHint, playstyleZh, offGameTraitZh };
}
