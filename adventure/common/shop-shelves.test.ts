/*
 * Plays a shopper who follows the advice for 30 steps of a campaign run, then checks for
 * duplicates and unspent gold.
 */
import { expect, test } from 'vitest';
import { advisedWares, nextPurchase } from '#adventure/common/shop-shelves';
import { createRunFromTicket } from '#adventure/stage/run/run-from-ticket';
import { buildStartLoadout } from '#adventure/stage/run/stage-loadout';

test('whoever keeps buying what is offered spends the gold on different items', () => {
  const heroId = 'pk_jianxian';
  const build = buildStartLoadout('c4_s6', heroId);
  const run = createRunFromTicket({ kind: 'campaign', stageId: 'c4_s6', floor: 6, heroId, seed: 1, build });
  const wishes = advisedWares(heroId).map(({ id }) => id);
  // With nothing affordable, `buyItemId` is undefined and the run just steps on.
  for (let tick = 0; tick < 30; tick++)
    run.step({ buyItemId: nextPurchase(wishes, run.player.items, (id) => run.quoteItem(id).canBuy) });
  // Empty slots are null; two of them would look like a duplicate.
  const bought = run.player.items.filter((id) => id !== null);
  expect(new Set(bought).size).toBe(bought.length);
  expect(run.player.gold).toBeLessThan(1000);
});
