/*
 * Runs the events, the bag, boosts and season rewards through real client calls against one test
 * server. The tests share that server and its clock, so each moves time on from where the one
 * before left it, and new players keep their accounts apart. Many claims are sent twenty at a
 * time, and balances are compared afterwards to show that a reward was paid once. Where a state
 * would take long to reach, it is written directly through the ledger, the book or the standings.
 */
import { afterAll, expect, test } from 'vitest';
import { openSeason } from '#server/matches/ladder';
import { readStanding, writeStanding } from '#server/matches/standings';
import { playMatch } from '#server/testing/acquaintances';
import { interfere } from '#server/testing/bad-line';
import { startTestServer, type TestPlayer } from '#server/testing/test-server';
import { applyLedger } from '#server/wallet/ledger';
import { DAY_MS, economyDayStart, economyWeekStart } from '#shared/economy/economy-day';
import { HERO_PARTY_EVENT } from '#shared/economy/events/event-tables';
import { coupons, gold, type ItemGrant, item, jade } from '#shared/economy/reward-grants';
import { RANKED_CONFIG } from '#shared/matchmaking/ranked-config';
import { writeInBook } from './account-book';
import { experienceFactor } from './boosts';

const running = await startTestServer();
const { server } = running;
// Starting at the beginning of a week lets the first test advance by days without the weekly
// counts being reset.
server.clock.set(economyWeekStart(Date.now()) + 7 * DAY_MS);
afterAll(() => running.close());

const EVENT = HERO_PARTY_EVENT.id;
const refusal = (errorName: string) => expect.objectContaining({ errorName });
/**
 * `allSettled` is needed because most of the twenty calls may be refused, and a refusal must not
 * end the test.
 */
const twentyAtOnce = (call: () => Promise<unknown>) => Promise.allSettled(Array.from({ length: 20 }, call));
const give = ({ accountId }: TestPlayer, ...grant: ItemGrant[]) =>
  applyLedger(server, { accountId, reason: 'test', grant });

test('a match advances tasks and missions, and each is paid once however often it is requested', async () => {
  const player = await running.player();
  const { client } = player;
  await expect(client.claimTask('d_play_1')).rejects.toEqual(refusal('TASK_NOT_COMPLETE'));
  await expect(client.claimTask('lv_20')).rejects.toEqual(refusal('TASK_NOT_COMPLETE'));
  await expect(client.claimEventMission('hp_daily_match', EVENT)).rejects.toEqual(
    refusal('TASK_NOT_COMPLETE'),
  );
  playMatch(server, player, 'blue', { modeId: 'doom_5v5' });
  const before = (await client.assets()).balances.spirit_stone;
  await twentyAtOnce(client.dailyCheckIn);
  for (const id of ['d_play_1', 'g_play_tank', 'act_d_30', 'lv_2'])
    await twentyAtOnce(() => client.claimTask(id));
  await twentyAtOnce(() => client.voteEventSkin('lyra_classic'));
  await twentyAtOnce(() => client.claimAllEventMissions(EVENT));
  await twentyAtOnce(() => client.exchangeEventReward('ex_jade_100', EVENT));
  // The rewards add up to 1450. Paying one of them twice would make the sum larger.
  expect((await client.assets()).balances.spirit_stone).toBe(before + 300 + 150 + 300 + 150 + 500 + 50);
  // Of 100 tokens gained, 60 are spent, and the 40 left can't pay for the same exchange again.
  expect((await client.activeEvents()).events![0]!.tokenBalance).toBe(40 + 60 - 60);
  expect((await client.eventsExtras()).skinVote!.candidates[0]).toMatchObject({
    id: 'lyra_classic',
    votes: 1,
  });
  expect(await client.tasks()).toMatchObject({ dailyActivity: 50, weeklyActivity: 50 });

  server.clock.advance(DAY_MS);
  expect((await client.eventsExtras()).skinVote!.votedSkinId).toBe('');
  const { tasks, ...activity } = await client.tasks();
  // Progress made yesterday is still there, while the daily activity starts again from zero.
  expect(tasks.find(({ id }) => id === 'g_bot_3')).toMatchObject({ progress: 1 });
  expect(activity).toMatchObject({ dailyActivity: 0, weeklyActivity: 50 });
  expect(tasks.filter(({ claimed }) => claimed).map(({ id }) => id)).toEqual(['g_play_tank']);
  expect(await client.dailyCheckIn()).toMatchObject({ day: 2, dailyCheckIn: { streak: 2 } });
  // Two days forward leaves one day without a check-in: the streak falls back to 1, but the reward
  // day still moves on from 2 to 3.
  server.clock.advance(2 * DAY_MS);
  expect(await client.dailyCheckIn()).toMatchObject({ day: 3, dailyCheckIn: { streak: 1 } });
});

test('after the clock was ahead, what was done then counts as done today, and the days to come are as usual', async () => {
  const player = await running.player();
  const { client } = player;
  const now = server.clock.now();
  // The match and the check-in happen ten days ahead. Once the clock is back, the check-in must
  // count for today, so the next day continues with a streak of 2 and the tenth ends at 11.
  server.clock.set(now + 10 * DAY_MS);
  playMatch(server, player, 'blue');
  await client.dailyCheckIn();
  server.clock.set(now);
  expect(await client.activeEvents()).toMatchObject({ dailyCheckIn: { checkedInToday: true } });
  for (let day = 1; day <= 10; day++) {
    server.clock.set(now + day * DAY_MS);
    expect(await client.dailyCheckIn()).toMatchObject({ dailyCheckIn: { streak: day + 1 } });
  }
  // The tests that follow use the same clock, so it goes back to where it was.
  server.clock.set(now);
});

test('a check-in that is sent again because its answer was lost counts for one day, also if a new one has begun', async () => {
  const { client } = await running.player();
  server.clock.set(economyDayStart(server.clock.now()) + DAY_MS - 5000);
  await client.me();
  // The request reaches the server before midnight, but its answer is dropped after the day has
  // changed. A `TypeError` is also what `fetch` throws when the network fails.
  const pastMidnight = async (send: () => Promise<Response>) => {
    await send();
    server.clock.advance(5000);
    throw new TypeError('lost');
  };
  interfere(client, pastMidnight, { times: 1 });
  expect(await client.dailyCheckIn()).toMatchObject({ day: 1 });
  // Getting day 2 here shows that the repeated request did not use up the new day.
  expect(await client.dailyCheckIn()).toMatchObject({ day: 2 });
});

test('tokens stop at their cap, and an owned hero comes as fragments', async () => {
  const { client, accountId } = await running.player();
  // Starting from 1190, a gain of only 10 shows that the cap is 1200.
  writeInBook({ server, accountId }, (book) => book.add(HERO_PARTY_EVENT.tokenId, 1190));
  expect(await client.claimAllEventMissions(EVENT)).toMatchObject({ tokensGained: 10 });
  // The hero is granted beforehand, so the exchange has to convert it into skin fragments.
  applyLedger(server, { accountId, reason: 'test', grant: [{ type: 'hero', id: 'wukong_jade' }] });
  expect(await client.exchangeEventReward('ex_free_hero', EVENT)).toMatchObject({ converted: true });
  await expect(client.exchangeEventReward('ex_free_hero', EVENT)).rejects.toEqual(refusal('TASK_CLAIMED'));
  expect((await client.assets()).items).toEqual([{ itemId: 'skin_fragment', quantity: 88 }]);
});

test('items of the bag give what they promise, and cannot be used more often than they are owned', async () => {
  const player = await running.player();
  const { useInventoryItem: consume } = player.client;
  const open = (itemId: string, count = 1, choice = {}) => consume({ itemId, count, ...choice });
  give(
    player,
    item('spirit_chest', 3),
    item('hero_choice_pack', 2),
    item('king_crystal', 1),
    item('rename_card', 1),
  );
  for (const count of [-1, 0.5, 1e15])
    await expect(open('spirit_chest', count)).rejects.toEqual(refusal('VALIDATION_FAILED'));
  // This item is in the bag but has no contents to give. It must be refused and still be there at
  // the end.
  await expect(open('king_crystal')).rejects.toEqual(refusal('VALIDATION_FAILED'));
  // Three chests are enough for one use of two. The other calls fail, which leaves one chest and 2
  // × 500 = 1000 gold.
  await twentyAtOnce(() => open('spirit_chest', 2));
  // The first pack unlocks the hero, the second finds it owned and gives 50 fragments, and the
  // remaining calls have no pack to spend.
  await twentyAtOnce(() => open('hero_choice_pack', 1, { choiceHeroId: 'kazar' }));
  await open('rename_card');
  const { balances, heroes, items } = await player.client.assets();
  expect(balances.spirit_stone).toBe(12800 + 1000);
  expect(heroes).toContainEqual({ heroId: 'kazar' });
  expect(Object.fromEntries(items.map(({ itemId, quantity }) => [itemId, quantity]))).toEqual({
    spirit_chest: 1,
    king_crystal: 1,
    rename_card: 1,
    hero_fragment: 50,
  });
});

test('cards and buffs apply to the next match, and a potion resets the statistics of a hero', async () => {
  const player = await running.player();
  const { client, role } = player;
  give(
    player,
    ...['gold_double', 'exp_double', 'rank_protect_card', 'forget_potion'].map((id) => item(id, 1)),
  );
  expect(playMatch(server, player, 'red').goldEarned).toBe(80);
  await client.useInventoryItem({ itemId: 'gold_double', count: 1 });
  await client.activateWeekendBuff('buff_2x_exp');
  await client.useInventoryItem({ itemId: 'exp_double', count: 1 });
  // The card and the buff multiply: 2 × 2 = 4.
  expect(experienceFactor({ server, accountId: player.accountId })).toBe(4);
  await client.activateWeekendBuff('buff_rank_shield');
  expect(playMatch(server, player, 'red')).toMatchObject({ goldEarned: 160, masteryDelta: 36 });
  // With the placement matches done and some points in hand, a ranked loss can cost points.
  writeStanding(server, role.roleId, {
    ...readStanding(server, role.roleId),
    placementLeft: 0,
    rung: 12,
    lp: 50,
  });
  const playRanked = (winner: 'blue' | 'red') => playMatch(server, player, winner, { modeId: 'ranked_5v5' });
  const losses = Array.from({ length: 4 }, () => playRanked('red'));
  // The buff is drawn on first and covers two losses, the single card covers the third, and the
  // fourth counts.
  expect(losses.map(({ lpDelta }) => lpDelta === 0)).toEqual([true, true, true, false]);
  await expect(client.activateWeekendBuff('buff_rank_shield')).rejects.toMatchObject({
    errorName: 'TASK_CLAIMED',
  });
  // The meter only rises by games that were played well.
  expect([losses[0], playRanked('blue')].map((seat) => seat?.courageDelta)).toEqual([0, 25]);
  const drink = (targetHeroId: string) =>
    client.useInventoryItem({ itemId: 'forget_potion', count: 1, targetHeroId });
  // The player has no matches with this hero, so the potion is kept. The next call depends on
  // that, as only one was given.
  expect((await drink('lyra')).message).toContain('道具未消耗');
  await drink('orik');
  expect((await client.historyStats()).stats.games).toBe(0);
});

test('the daily limit applies only to basic match gold, not to bonuses', async () => {
  const player = await running.player();
  const play = (winner: 'blue' | 'red') => playMatch(server, player, winner).goldEarned;
  give(player, item('gold_double', 1));
  await player.client.useInventoryItem({ itemId: 'gold_double', count: 1 });
  const losses = Array.from({ length: 38 }, () => play('red'));
  // A loss earns 80, doubled by the card. After 36 losses 2880 of the daily 3000 is used, so the
  // 37th still gives 80 + 80. The 38th gets the last 40 and its full bonus of 80.
  expect(losses.slice(36)).toEqual([160, 120]);
  // With the limit reached, just the bonus is left: 80 for a loss and 150 for a win. The first win
  // of the day brings 200 more.
  expect([play('red'), play('blue'), play('blue')]).toEqual([80, 350, 150]);
  server.clock.advance(DAY_MS);
  // A day later the card has run out and the limit has been renewed, so the basic 80 is paid
  // without a bonus.
  expect(play('red')).toBe(80);
});

test('the end of a season pays for the rank that was reached, once and by mail', async () => {
  const [first, second] = RANKED_CONFIG.seasons;
  server.clock.set(Date.parse(first!.endsAt) - DAY_MS);
  const players = [await running.player(), await running.player(), await running.player()] as const;
  const [tribulation, newcomer, returning] = players;
  for (const [{ role }, rung, placementLeft] of [
    [tribulation, 28, 0],
    [newcomer, 9, 2],
    [returning, 12, 0],
  ] as const)
    writeStanding(server, role.roleId, { ...openSeason(), rung, placementLeft });
  // The rank is requested before the mails, so that both reads happen after the season has
  // changed.
  const letters = async ({ client, role }: TestPlayer) => {
    await client.rankMe(role.regionId);
    const { mails } = await client.mails(role.regionId);
    return mails.filter(({ topic }) => topic === 'season_reward');
  };
  expect(await letters(tribulation)).toEqual([]);

  server.clock.set(Date.parse(second!.startsAt));
  // A match in progress when the season changes overwrites the old rank. The reward must be paid all the
  // same.
  playMatch(server, returning, 'blue', { modeId: 'ranked_5v5' });
  expect((await letters(returning)).map(({ attachments }) => attachments[0])).toEqual([gold(1800)]);
  // Two placement matches were still to be played, so there is no rank to reward.
  expect(await letters(newcomer)).toEqual([]);
  // The first call is made for its effect alone. The second must still find exactly one letter,
  // since `toMatchObject` also compares the length of an array.
  await letters(tribulation);
  expect(await letters(tribulation)).toMatchObject([
    {
      params: { season: { zh: 'S1', en: '1' }, tier: { zh: '渡劫', en: 'Tribulation' } },
      attachments: [gold(6000), jade(2500), coupons(60), item('frame_season_dujie', 1)],
    },
  ]);
});
