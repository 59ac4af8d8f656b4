/*
 * Lists the chests that activity points open, daily ones first, each with its threshold and a
 * fixed set of rewards. It is plain data: the grants are built once on loading, and nothing here
 * counts points or hands out rewards.
 */
import { coupons, gold, item, jade, type RewardGrant } from '#shared/economy/reward-grants';

export interface ActivityChest {
  /**
   * Names the period and threshold, as in act_d_30, but is typed by hand.
   */
  readonly id: string;
  readonly period: 'daily' | 'weekly';
  /** Activity points of the day or week required to open the chest. */
  readonly threshold: number;
  readonly nameZh: string;
  readonly nameEn: string;
  readonly rewards: readonly RewardGrant[];
}

/**
 * Within a period the thresholds rise. Each is repeated in the id and both names, so a change has
 * to be made in all four places.
 */
export const ACTIVITY_CHESTS: readonly ActivityChest[] = [
  {
    id: 'act_d_30',
    period: 'daily',
    threshold: 30,
    nameZh: '日活跃 30 宝箱',
    nameEn: '30 Daily Activity',
    rewards: [gold(150)],
  },
  {
    id: 'act_d_60',
    period: 'daily',
    threshold: 60,
    nameZh: '日活跃 60 宝箱',
    nameEn: '60 Daily Activity',
    rewards: [gold(200), jade(20)],
  },
  {
    id: 'act_d_90',
    period: 'daily',
    threshold: 90,
    nameZh: '日活跃 90 宝箱',
    nameEn: '90 Daily Activity',
    rewards: [gold(300), jade(30)],
  },
  {
    id: 'act_d_120',
    period: 'daily',
    threshold: 120,
    nameZh: '日活跃 120 宝箱',
    nameEn: '120 Daily Activity',
    rewards: [jade(50), item('skin_fragment', 2)],
  },
  {
    id: 'act_d_150',
    period: 'daily',
    threshold: 150,
    nameZh: '日活跃 150 至尊宝箱',
    nameEn: '150 Daily Grand Chest',
    rewards: [coupons(15), item('skin_fragment', 3)],
  },
  {
    id: 'act_w_500',
    period: 'weekly',
    threshold: 500,
    nameZh: '周活跃 500 礼盒',
    nameEn: '500 Weekly Chest',
    rewards: [gold(800), jade(100), coupons(30)],
  },
  {
    id: 'act_w_1000',
    period: 'weekly',
    threshold: 1000,
    nameZh: '周活跃 1000 至尊礼盒',
    nameEn: '1000 Weekly Grand Chest',
    rewards: [jade(200), coupons(60), item('hero_fragment', 5)],
  },
];
