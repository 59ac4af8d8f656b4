/*
 * Tests claims, votes and loading through the functions that the window itself calls, with one
 * test server for the whole run. A test that does not call pagePlayer plays as a visitor without
 * an account, so its results are read from the device's wallet. The others compare the toast and
 * the store with the balances that the server reports. Several hold back or lose answers on
 * purpose, to check which load may be shown and that nothing is paid twice.
 */
import { afterAll, afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { apiClient } from '#app/account/api-client';
import { loadDeviceWallet } from '#app/economy/device-wallet';
import { UI_HEROES } from '#catalog/heroes/hero-catalog';
import { playMatch } from '#server/testing/acquaintances';
import { interfere } from '#server/testing/bad-line';
import { startTestServer } from '#server/testing/test-server';
import { DAY_MS } from '#shared/economy/economy-day';
import { claimableIds } from '#shared/economy/events/task-board';
import { toastStore } from '#ui/layers/toast-store';
import { DEVICE_VOTES_A_DAY, loadEvents, useEvents } from './events-model';
import {
  claimAllProgressRewards,
  claimDailyCheckIn,
  claimOnlineGiftTier,
  claimProgressReward,
  redeemEnteredCode,
} from './progress-claims';
import { taskDisplayTitle } from './task-titles';
import { claimAllTokenMissions, claimTokenMission, exchangeTokenReward } from './token-claims';
import { voteForSkin } from './votes-and-buffs';

const running = await startTestServer();
// void keeps the hook from returning a value, because Vitest runs a function returned by
// beforeEach as a cleanup.
beforeEach(() => void running.openPage());
// Some tests move the date with vi.setSystemTime; without this, the following ones would run on
// the wrong day.
afterEach(() => void vi.useRealTimers());
afterAll(() => running.close());

const toast = () => toastStore.getState()?.text;
const tokens = () => useEvents.getState().active?.events[0].tokenBalance;
/**
 * The gold of the level rewards, 7400 in all, beginning with 500 for lv_2 and 600 for lv_3.
 */
const LEVEL_GOLD = 500 + 600 + 1000 + 800 + 1500 + 3000;

test('on the device one key pays every reward, and opening the window again pays none', async () => {
  await loadEvents();
  // The demonstration gives no head start for this task, so it is refused as unfinished.
  await claimProgressReward('d_win_1');
  expect(toast()).toBe('任务尚未完成，或已重置');
  await claimAllProgressRewards();
  await claimDailyCheckIn();
  const wallet = loadDeviceWallet();
  // 12800 + 7400 + 350 + 650 makes 21200.
  expect(wallet.spirit_stone).toBe(12800 + LEVEL_GOLD + (150 + 200) + (150 + 500));

  // Empties the store as if the window were new, while the claims stored on the device remain. The
  // repeated claims below must therefore leave the wallet as it was.
  useEvents.setState(useEvents.getInitialState());
  await loadEvents();
  for (const id of ['lv_2', 'd_play_1', 'act_d_30']) await claimProgressReward(id);
  await claimDailyCheckIn();
  expect(loadDeviceWallet()).toEqual(wallet);
});

test("the device's tokens buy only what it can deliver", async () => {
  await claimAllTokenMissions();
  for (const id of ['ex_free_hero', 'ex_hero_choice', 'ex_jade_100']) await exchangeTokenReward(id);
  // Of the three exchanges only the jade goes through. Tokens: 160 as a head start, 100 from
  // missions, 60 spent, so 200 are left. Jade rises from 480 to 580.
  expect([tokens(), loadDeviceWallet().jade]).toEqual([160 + 100 - 60, 480 + 100]);
});

test('the device does not claim to have received items', async () => {
  await redeemEnteredCode('QIONGSHA');
  expect(toast()).toBe('口令【QIONGSHA】兑换成功：金币×888、钻石×88、英雄碎片×5（需登录）');
  await claimDailyCheckIn();
  // The next day makes a second check-in possible. Its reward is an item, which the device cannot
  // pay, so the toast points to signing in.
  vi.setSystemTime(Date.now() + DAY_MS);
  await claimDailyCheckIn();
  expect(toast()).toContain('登录账号签到，还可获得 英雄碎片×6');
});

test('votes on the device are restored the next day', async () => {
  // The fourth vote exceeds DEVICE_VOTES_A_DAY, which is 3.
  for (const skinId of ['a', 'b', 'c', 'd']) await voteForSkin(skinId, skinId);
  expect(toast()).toContain('已用完');
  vi.setSystemTime(Date.now() + DAY_MS);
  await voteForSkin('a', 'a');
  expect(useEvents.getState().extras?.votedSkinIds).toEqual(['a']);
});

test("signed in, the account is paid and the device's wallet is left alone", async () => {
  const { client } = await running.pagePlayer();
  await loadEvents();
  // Started twice at the same moment, yet the level gold may arrive only once.
  await Promise.all([claimAllProgressRewards(), claimAllProgressRewards()]);
  expect(toast()).toBe('奖励已成功入账！');
  expect((await client.assets()).balances.spirit_stone).toBe(12800 + LEVEL_GOLD);
  expect(loadDeviceWallet().spirit_stone).toBe(12800);
});

test('rewards claimed at the same time are all paid, and each once', async () => {
  const { client } = await running.pagePlayer();
  await loadEvents();
  const tones: unknown[] = [];
  // subscribe runs at once and returns the function that ends the subscription; onTestFinished
  // calls that one after the test.
  onTestFinished(toastStore.subscribe((toast) => toast && tones.push(toast.tone)));
  const claims = [
    () => claimProgressReward('lv_2'),
    () => claimProgressReward('lv_3'),
    () => claimOnlineGiftTier('online_5m'),
    () => claimTokenMission('hp_daily_login'),
    claimDailyCheckIn,
  ];
  // Each of the five claims starts twice, and "Claim all" comes on top. Five gold toasts are
  // expected, so the six surplus calls must stay silent.
  await Promise.all([...claims, ...claims, claimAllProgressRewards].map((claim) => claim()));
  expect(tones).toEqual(claims.map(() => 'gold'));
  // 12800 + 500 + 600 + 150 + 300 makes 14350; the 300 are those of the first check-in day. The
  // token mission pays 40 tokens and no gold.
  expect((await client.assets()).balances.spirit_stone).toBe(12800 + 500 + 600 + 150 + 300);
  expect(tokens()).toBe(40);
});

test('a refusal is told at once, and a second try does not wait until the lists are loaded', async () => {
  const { client } = await running.pagePlayer();
  // This load never ends. If runClaim waited for the reload after a failure, the test would hang
  // here instead of reaching the toast.
  vi.spyOn(client, 'tasks').mockReturnValueOnce(new Promise(() => {}));
  await redeemEnteredCode('nonsense');
  expect(toast()).toBe('礼包码无效或已过期');
});

test("a check-in is today's, also if the answer to yesterday's was lost", async () => {
  await running.pagePlayer();
  // The server receives the check-in, but its answers are lost until restore is called.
  const restore = interfere(apiClient, 'lose the answer');
  await claimDailyCheckIn();
  restore();
  running.server.clock.advance(DAY_MS);
  // The server is shared by all tests, so its clock has to be set back.
  onTestFinished(() => running.server.clock.advance(-DAY_MS));
  await loadEvents();
  await claimDailyCheckIn();
  expect(toast()).toContain('第 2 日签到成功');
});

test('one key also claims the chests that its tasks have filled', async () => {
  // The match completes tasks. Claiming them fills activity chests that were not claimable when
  // the claim began, and these must be claimed as well.
  playMatch(running.server, await running.pagePlayer(), 'blue');
  await loadEvents();
  await claimAllProgressRewards();
  expect(claimableIds(useEvents.getState().board!)).toEqual([]);
});

test.each([
  ['claimed a reward', () => claimProgressReward('lv_2')],
  ['signed out', () => apiClient.logout().then(loadEvents)],
])('a slow load does not show the old rewards to whoever has %s meanwhile', async (_, act) => {
  await running.pagePlayer();
  // A real answer from before the act, delivered only after it.
  const late = await apiClient.tasks();
  let arrive = (_: typeof late) => {};
  // The promise runs its function immediately, so arrive is already the real resolve when it is
  // called below.
  vi.spyOn(apiClient, 'tasks').mockReturnValueOnce(new Promise((resolve) => (arrive = resolve)));
  const slowLoad = loadEvents();
  await act();
  // The board as the newer load has left it. The late answer belongs to a load with a lower
  // number, which keep ignores.
  const { board } = useEvents.getState();
  arrive(late);
  await slowLoad;
  expect(useEvents.getState().board).toEqual(board);
});

test('a paid reward does not look claimable until the last of several loads has ended', async () => {
  await running.pagePlayer();
  await apiClient.claimTask('lv_2');
  // The requests of this load are sent before the call returns, so the mock on the next line
  // affects only the second load, whose tasks never arrive. The board has to come from the first.
  const load = loadEvents();
  vi.spyOn(apiClient, 'tasks').mockReturnValueOnce(new Promise(() => {}));
  void loadEvents();
  await load;
  expect(claimableIds(useEvents.getState().board!)).not.toContain('lv_2');
});

test.each([
  [claimDailyCheckIn, '第 1 日签到成功：获得 金币×300！', 300],
  [() => redeemEnteredCode('QIONGSHA'), '口令【QIONGSHA】兑换成功：金币×888、钻石×88、英雄碎片×5', 888],
  [() => claimProgressReward('lv_2'), '奖励已成功入账！', 500],
  [claimAllTokenMissions, '一键领取 1 项任务，获得 星辰币 +40！', 0],
])('if the first reply to a claim is lost, it still says what was paid (%#)', async (claim, news, paid) => {
  const { client } = await running.pagePlayer();
  await loadEvents();
  // Only one answer is lost, after the server has already paid. The toast must still name the
  // reward, and the balance may rise only once.
  interfere(apiClient, 'lose the answer', { times: 1 });
  await claim();
  expect(toast()).toBe(news);
  expect((await client.assets()).balances.spirit_stone).toBe(12800 + paid);
});

test('events that a server leaves out are the built-in ones, and no list of free heroes frees them all', async () => {
  await running.pagePlayer();
  // Every request gets this same reply. The empty candidate list also means that the votes per day
  // stay at the device's number instead of the 1 of an account.
  interfere(apiClient, async () => Response.json({ ok: true, events: [], skinVote: { candidates: [] } }));
  await loadEvents();
  const { active, extras, error } = useEvents.getState();
  expect([error, active?.events[0].missions]).toEqual([null, expect.arrayContaining([expect.anything()])]);
  expect(extras).toMatchObject({ votesADay: DEVICE_VOTES_A_DAY, weeklyFree: UI_HEROES.map(({ id }) => id) });
});

// The cases: a title that is only a key, a title that merely repeats the id in other case, a
// readable title, which is kept, and no title for an unknown task, which shows the id.
test.each([
  ['a_wins_10', 'title_novice_victor', 'Win 10 Matches Total'],
  ['w_new', 'W_new', 'Weekly Bounty'],
  ['w_new', 'Slay a dragon', 'Slay a dragon'],
  ['other', undefined, 'other'],
])('the task %s titled %s reads "%s"', (id, title, shown) => {
  expect(taskDisplayTitle(id, title, false)).toBe(shown);
});
