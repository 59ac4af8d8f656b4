/*
 * Tests rewards through a real client against one running server whose clock is set by hand. The
 * tests share that server and clock, so time moves on from one to the next, and each test creates
 * its own players to start with fresh claims. Videos need an ad-free pass, which is granted
 * straight through the ledger.
 */
import { afterAll, expect, test } from 'vitest';
import { playMatch } from '#server/testing/acquaintances';
import { startTestServer, type TestPlayer } from '#server/testing/test-server';
import { applyLedger } from '#server/wallet/ledger';
import { DAY_MS, economyDayStart } from '#shared/economy/economy-day';
import { AD_FREE_PASS } from './videos';

const running = await startTestServer();
const { server } = running;
// Starting at the beginning of a day leaves room to advance by minutes without crossing into the
// next one, which would reset daily limits and time online.
server.clock.set(economyDayStart(Date.now()) + DAY_MS);
afterAll(() => running.close());

const refusal = (errorName: string) => expect.objectContaining({ errorName });
/**
 * Most of these calls are meant to be refused. `allSettled` waits for all twenty, where
 * `Promise.all` would reject at the first refusal.
 */
const twentyAtOnce = (call: () => Promise<unknown>) => Promise.allSettled(Array.from({ length: 20 }, call));
const givePass = ({ accountId }: TestPlayer) =>
  applyLedger(server, { accountId, reason: 'test', grant: [{ ...AD_FREE_PASS, forMs: DAY_MS }] });
const claimVideo = async ({ client }: TestPlayer, offerId: string, matchId?: string) =>
  client.claimAdSession(await client.createAdSession(offerId, 'web_commercial', matchId));

test('a code, an online gift and a ticket sent twenty times pay once each', async () => {
  const player = await running.player();
  const { client } = player;
  givePass(player);
  const ticket = await client.createAdSession('daily_gold_supply', 'web_commercial');
  await twentyAtOnce(() => client.redeemGiftCode(' qiongsha'));
  await twentyAtOnce(() => client.claimOnlineReward('online_5m'));
  await twentyAtOnce(() => client.claimAdSession(ticket));
  await expect(client.claimOnlineReward('online_15m')).rejects.toEqual(refusal('TASK_NOT_COMPLETE'));
  // This also lets the video's cooldown pass. Otherwise the next claim would be refused with
  // AD_COOLDOWN before the ledger could recognise the used ticket.
  server.clock.advance(10 * 60_000);
  await expect(client.claimAdSession(ticket)).rejects.toEqual(refusal('AD_SESSION_INVALID'));
  const { balances } = await client.claimOnlineReward('online_15m');
  // Each gift appears once in these sums, although its request was sent twenty times.
  expect(balances).toMatchObject({ spirit_stone: 12800 + 888 + 150 + 350, jade: 480 + 88 + 25 });
  const newcomer = await running.player();
  const tooEarly = ({ client }: TestPlayer) =>
    expect(client.claimOnlineReward('online_15m')).rejects.toEqual(refusal('TASK_NOT_COMPLETE'));
  await tooEarly(newcomer);
  // The player had reached this tier, but on another day the count starts again with the first
  // request.
  server.clock.advance(DAY_MS);
  await tooEarly(player);
});

test('videos need a pass, keep their cooldown and limit, and fill a chest', async () => {
  const player = await running.player();
  const claim = () => claimVideo(player, 'daily_coupon_welfare');
  await expect(claim()).rejects.toEqual(refusal('WECHAT_UNAVAILABLE'));
  givePass(player);
  for (let video = 0; video < 3; video++) {
    await expect(player.client.claimAdMilestone(3)).rejects.toEqual(refusal('TASK_NOT_COMPLETE'));
    await claim();
    // After the third video both the limit and the cooldown apply. The limit is checked first, so
    // its refusal is the one expected.
    await expect(claim()).rejects.toEqual(refusal(video < 2 ? 'AD_COOLDOWN' : 'AD_DAILY_LIMIT'));
    server.clock.advance(120_000);
  }
  expect((await player.client.claimAdMilestone(3)).balances).toMatchObject({ jade: 510, coupon: 1740 });
  await expect(player.client.claimAdMilestone(3)).rejects.toEqual(refusal('TASK_CLAIMED'));
  // A pass lasts one day and minutes of the first are already gone, so it would not reach the
  // claim on the following day.
  givePass(player);
  server.clock.advance(DAY_MS);
  await claim();
});

test('the bonus for a match can be claimed once, and only within an hour', async () => {
  const player = await running.player();
  const claim = (matchId: string) => claimVideo(player, 'match_double_reward', matchId);
  const play = async () => {
    playMatch(server, player, 'red');
    return (await player.client.adStatus()).matchId!;
  };
  givePass(player);
  const first = await play();
  await expect(claim('other')).rejects.toEqual(refusal('AD_SESSION_INVALID'));
  expect(await claim(first)).not.toHaveProperty('matchId');
  const second = await play();
  // Exactly one hour is already too late: the bonus needs an end later than now, and here the two
  // are equal at best.
  server.clock.advance(3_600_000);
  await expect(claim(second)).rejects.toEqual(refusal('AD_SESSION_INVALID'));
});

test('nobody has to wait a day because the clock was set back', async () => {
  const player = await running.player();
  const { client } = player;
  givePass(player);
  const climb = { kind: 'tower', stageId: 'tower_f1', floor: 1, heroId: 'lyra' } as const;
  const { profile } = await client.stageStart({ ...climb, blessingIds: [], idempotencyKey: 'climb' });
  await claimVideo(player, 'daily_coupon_welfare');
  // The first claim now lies a day in the future. If it counted as the last one, the cooldown
  // would block the next claim for more than a day.
  server.clock.set(server.clock.now() - DAY_MS);
  await claimVideo(player, 'daily_coupon_welfare');
  // Reads the profile once at the earlier time, before the six minutes that should bring one point
  // of stamina pass.
  await client.stageProfile();
  server.clock.advance(6 * 60_000);
  expect((await client.stageProfile()).profile.stamina).toBe(profile.stamina + 1);
});
