/**
 * Holds the daily bounties, the chests for activity points, and the starting state of a day. The
 * catalog is fixed, while a player's progress is a separate record that refers to it by id, so
 * texts, targets and rewards are not stored with the progress.
 */
export type BountyId =
  | 'bounty_perfect_dodge'
  | 'bounty_signature_combo'
  | 'bounty_activity_clear'
  | 'bounty_fast_qa'
  | 'bounty_duel_win';

export interface WorldBounty {
  readonly id: BountyId;
  readonly titleZh: string;
  readonly titleEn: string;
  readonly target: number;
  readonly activePoints: number;
  readonly rewardStones: number;
  readonly rewardExp: number;
}

/**
 * Means something only together with the bounty of the same id, whose target says how much
 * progress is needed.
 */
export interface BountyProgress {
  id: BountyId;
  progress: number;
  claimed: boolean;
}

/** Can be opened once a day with enough activity points, which are earned by claiming bounties. */
export interface ActivityChest {
  readonly points: number;
  readonly stones: number;
  readonly exp: number;
  readonly titleZh: string;
  readonly titleEn: string;
}

export const worldBounties: readonly WorldBounty[] = [
  {
    id: 'bounty_perfect_dodge',
    titleZh: '凌波身法：触发 3 次极限闪避',
    titleEn: 'Trigger 3 Perfect Dodges',
    target: 3,
    activePoints: 35,
    rewardStones: 160,
    rewardExp: 240,
  },
  {
    id: 'bounty_signature_combo',
    titleZh: '招式大成：打出 2 次英雄招牌连招',
    titleEn: 'Complete 2 Signature MOBA Combos',
    target: 2,
    activePoints: 35,
    rewardStones: 180,
    rewardExp: 280,
  },
  {
    id: 'bounty_activity_clear',
    titleZh: '九霄游历：参与并完成 1 场奇遇活动',
    titleEn: 'Finish 1 Live Open-World Activity',
    target: 1,
    activePoints: 40,
    rewardStones: 220,
    rewardExp: 320,
  },
  {
    id: 'bounty_fast_qa',
    titleZh: '丝滑连击：触发 6 次光速 QA / 技能穿插普攻',
    titleEn: 'Weave 6 Fast-QA Auto-Cancels',
    target: 6,
    activePoints: 30,
    rewardStones: 150,
    rewardExp: 220,
  },
  {
    id: 'bounty_duel_win',
    titleZh: '以武会友：在 3D 金色结界切磋获胜 1 次',
    titleEn: 'Win 1 3D Golden Ring Duel',
    target: 1,
    activePoints: 40,
    rewardStones: 240,
    rewardExp: 340,
  },
];

/**
 * In rising order of points. All five bounties give 180, so not all are needed: any one reaches
 * the first chest, any two the second (at least 30 + 35 = 65), and any three the last (at least 30
 * + 35 + 35 = 100).
 */
export const activityChests: readonly ActivityChest[] = [
  { points: 30, stones: 200, exp: 260, titleZh: '活跃初礼', titleEn: 'First gift' },
  { points: 60, stones: 380, exp: 480, titleZh: '仙途精进', titleEn: "Traveler's gift" },
  { points: 100, stones: 680, exp: 880, titleZh: '九霄满勤匣', titleEn: 'Sky coffer' },
];

/**
 * Returns new objects on each call, so progress made on one day or by one player doesn't leak into
 * another's.
 */
export function createDayBounties(): BountyProgress[] {
  return worldBounties.map(({ id }) => ({ id, progress: 0, claimed: false }));
}
