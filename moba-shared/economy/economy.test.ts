/*
 * Checks the reward tables against each other: how grants are labelled, whether given items and
 * titles have names, whether ids clash, and which heroes the token shop offers. The table checks
 * filter for offenders and compare the result with an empty list, so a failing test prints the
 * entries concerned.
 */
import { expect, it } from 'vitest';
import { ACTIVITY_CHESTS } from '#shared/economy/activity-chests';
import { AD_REWARD_OFFERS } from '#shared/economy/ad-offers';
import { HERO_PARTY_OFFERS } from '#shared/economy/events/event-tables';
import { GIFT_CODE_TABLE } from '#shared/economy/gift-codes';
import { STARTER_HERO_IDS } from '#shared/economy/hero-offers';
import { ONLINE_TIME_GIFTS } from '#shared/economy/online-gifts';
import { EARNED_TITLE_NAMES } from '#shared/economy/player-titles';
import { PROGRESSION_CONFIG } from '#shared/economy/progression';
import { coupons, formatRewardLabel, item, jade, REWARD_ITEM_NAMES } from '#shared/economy/reward-grants';
import { SHOP_PACKS } from '#shared/economy/shop-packs';
import { RANKED_CONFIG } from '#shared/matchmaking/ranked-config';

// Each row is a grant with its Chinese and English label. The last three expect the raw id as the
// label. Plain objects inherit properties called 'toString' and 'constructor', so an unguarded
// lookup by key would find a function instead of a missing name.
it.each([
  [jade(45), '钻石×45', '45 Diamonds'],
  [coupons(3000), '点券×3000', '3000 Vouchers'],
  [item('hero_fragment', 3), '英雄碎片×3', 'Hero Frag×3'],
  [item('toString', 2), 'toString×2', 'toString×2'],
  [{ type: 'currency', currency: 'constructor', amount: 7 }, 'constructor×7', 'constructor×7'],
  [{ type: 'hero', id: 'lyra' }, 'lyra', 'lyra'],
])('labels %j', (grant, zh, en) => {
  expect([formatRewardLabel(grant), formatRewardLabel(grant, false)]).toEqual([zh, en]);
});

it('gives away only items and titles that have a name, under ids of their own', () => {
  const rewarding = [
    ...AD_REWARD_OFFERS,
    ...ACTIVITY_CHESTS,
    ...ONLINE_TIME_GIFTS,
    ...PROGRESSION_CONFIG.tasks,
  ];
  const grants = [
    ...[...rewarding, ...GIFT_CODE_TABLE, ...RANKED_CONFIG.seasonRewards].flatMap(({ rewards }) => rewards),
    ...SHOP_PACKS.flatMap((pack) => pack.grants),
  ];
  expect(grants.filter((grant) => grant.type === 'item' && !REWARD_ITEM_NAMES.has(grant.id))).toEqual([]);
  // Tasks without a title key give an empty array, which flatMap drops.
  const titles = PROGRESSION_CONFIG.tasks.flatMap((task) => ('title' in task ? task.title : []));
  expect(titles.filter((title) => !EARNED_TITLE_NAMES.has(title))).toEqual([]);
  // RewardBook records claims by id alone, so a task and a chest with the same id would count as
  // one claim.
  const ids = [...rewarding, ...SHOP_PACKS].map(({ id }) => id);
  expect(new Set(ids).size).toBe(ids.length);
});

it('exchanges star coins only for a hero that not everybody owns', () => {
  const heroes = HERO_PARTY_OFFERS.filter(({ kind }) => kind === 'hero').map(({ targetId }) => targetId);
  expect(heroes.filter((id) => STARTER_HERO_IDS.includes(id))).toEqual([]);
});
