/*
 * Checks the video rewards in two ways. The first test runs the model against a real test server
 * and follows one account through a claim, a refusal and a late reply. The second needs no server:
 * it feeds made-up statuses to the label function.
 */
import { afterAll, expect, test, vi } from 'vitest';
import { AD_FREE_PASS } from '#server/rewards/videos';
import { startTestServer } from '#server/testing/test-server';
import { applyLedger } from '#server/wallet/ledger';
import type { AdRewardStatus } from '#shared/account-api/rewards';
import { offerStateLabel, VideoRewardsModel } from './video-rewards-model';

/**
 * One server serves the whole file, so it is closed after all tests and not after each.
 */
const running = await startTestServer();
afterAll(() => running.close());

test('a pass claims at once; a refusal empties the status; a late reply is dropped', async () => {
  const { accountId } = await running.pagePlayer();
  applyLedger(running.server, { accountId, reason: 'test', grant: [{ ...AD_FREE_PASS, forMs: 3_600_000 }] });
  const model = new VideoRewardsModel();
  const state = model.store.getState;
  const close = model.open();
  await vi.waitUntil(() => state().status);
  await model.claimOffer('daily_gold_supply');
  expect(state().line).toBe('已到账 · 金币×350');
  await model.claimOffer('daily_gold_supply');
  expect(offerStateLabel('daily_gold_supply', state())?.[1]).toBe('Preview');
  // The request is started before `close()` and awaited after it, so its reply meets a closed
  // model. The status was already emptied by the refusal and has to stay that way.
  const late = model.refresh();
  close();
  await late;
  expect(state().status).toBeUndefined();
});

// Each row changes a base case in which the offer can be watched and belongs to match m1. In the
// last row 90s of cooldown less the 10s passed gives 80s.
test.each([
  [{}, {}, undefined, 'Watch in WeChat'],
  [{ adFreeActive: true }, {}, 'm1', undefined],
  [{ adFreeActive: true }, { canWatch: false }, 'm1', 'Unavailable'],
  [{ adFreeActive: true }, {}, 'm2', 'No eligible match'],
  [{ matchId: undefined }, {}, undefined, 'Within 1h'],
  [{}, { remainingToday: 0 }, 'm1', 'Daily limit'],
  [{}, { cooldownRemainingSec: 90 }, 'm1', 'Wait 80s'],
])('with %j and %j, the bonus for %s says %s', (account, placement, matchId, label) => {
  const id = 'match_double_reward';
  const placements = [{ id, canWatch: true, remainingToday: 1, cooldownRemainingSec: 0, ...placement }];
  const status = { wechatReady: true, matchId: 'm1', placements, ...account } as AdRewardStatus;
  expect(offerStateLabel(id, { status, passedSec: 10 }, matchId)?.[1]).toBe(label);
});
