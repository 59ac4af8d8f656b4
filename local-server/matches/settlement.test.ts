/*
 * Plays matches on a test server and checks what their settlement does to rating, experience,
 * mastery, rewards and rank. Most tests take a new player, and the ranked ones often write a
 * standing first, so that the expected points start from a known place. The clock is shared and
 * moves forward when a test needs a new daily allowance.
 */
import { afterAll, expect, test } from 'vitest';
import { DAY_MS } from '#shared/economy/economy-day';
import { playMatch } from '../testing/acquaintances';
import { startTestServer } from '../testing/test-server';
import { hasDeserted } from './conduct';
import { openSeason } from './ladder';
import type { FoughtSeat } from './settlement';
import { readStanding, writeStanding } from './standings';

const running = await startTestServer();
afterAll(() => running.close());

test('what a bot did in the place of an absent player brings the player neither rating nor award', async () => {
  const player = await running.player();
  const present = playMatch(running.server, player, 'blue');
  // For a deserter, judge estimates the rating without any of the seat's results and leaves the
  // seat out when it picks the best players.
  const absent = playMatch(running.server, player, 'blue', { absentSec: 500 });
  expect([present.mvp, absent.mvp]).toEqual(['mvp', null]);
  expect(absent.rating).toBeLessThan(present.rating);
});

test('a match gives experience for each of its minutes, more for a victory, and enough of it a level', async () => {
  const player = await running.player();
  const account = async () => (await player.client.me()).account;
  const { level } = await account();
  const experience = async (winner: 'blue' | 'red') => {
    playMatch(running.server, player, winner);
    return (await account()).exp;
  };
  // The second number is a running total: the defeat gave 100 and the victory 140.
  expect([await experience('red'), await experience('blue')]).toEqual([100, 240]);
  for (let wins = 0; wins < 10; wins++) playMatch(running.server, player, 'blue');
  expect((await account()).level).toBe(level + 1);
  // The day's first victory, and its first three matches as the best of the team.
  expect((await player.client.assets()).balances.jade).toBe(480 + 20 + 8 + 2 * 15);
});

test('a match against bots on the device gives neither mastery of a hero nor the bonus of a video', async () => {
  const player = await running.player();
  expect(playMatch(running.server, player, 'blue', { onDevice: true }).masteryDelta).toBe(0);
  // For a match on the device, creditPlayer returns before it offers the bonus, so no match is
  // attached to the status.
  expect(await player.client.adStatus()).not.toHaveProperty('matchId');
});

test('whoever misses most of a short duel has deserted, but not whoever loses the line for a while or comes too late for a surrender', () => {
  const verdictOn = (absentSec: number, durationSec: number, reason = 'duel_first_blood') =>
    hasDeserted({ absentSec, damageTaken: 900 }, { durationSec, reason });
  // The share of time missed isn't the whole rule: 350 of 900 seconds, about 39%, is desertion,
  // while 50 of 130, about 38%, is not. A surrender excuses even 45 of 70.
  expect([verdictOn(115, 130), verdictOn(350, 900)]).toEqual([true, true]);
  expect([verdictOn(50, 130), verdictOn(200, 900), verdictOn(45, 70, 'surrender')]).toEqual([
    false,
    false,
    false,
  ]);
});

test('a ranked match that a bot won in the place of an absent player gives no points, and one that it lost takes them', async () => {
  const { server } = running;
  const player = await running.player();
  const { roleId } = player.role;
  // Placement must be over, since moveRanks reports a change of 0 during it. With 50 points, a win
  // or a defeat has room to show.
  writeStanding(server, roleId, { ...openSeason(), placementLeft: 0, rung: 8, lp: 50 });
  const play = (winner: 'blue' | 'red', absentSec = 0) =>
    playMatch(server, player, winner, { modeId: 'ranked_1v1', absentSec }).lpDelta;
  expect([play('blue', 500), play('red', 500), play('blue')]).toEqual([0, -18, 20]);
  // Duels between equals leave the average rating where it is.
  server.clock.advance(DAY_MS);
  writeStanding(server, roleId, { ...openSeason(), placementLeft: 0, rung: 8, lp: 50 });
  play('blue');
  expect(readStanding(server, roleId).mmr).toBe(1212);
});

test('once a rank is found, only the first duels of a day against bots change it, up or down', async () => {
  const { server } = running;
  const player = await running.player();
  const { roleId } = player.role;
  const play = (winner: 'blue' | 'red', modeId = 'ranked_1v1') =>
    playMatch(server, player, winner, { modeId });
  // Placement games return from isWorthPoints before anything is drawn, so these five leave the
  // day's allowance untouched.
  for (let game = 0; game < 5; game++) expect(play('blue')).not.toHaveProperty('givesNoPoints');
  writeStanding(server, roleId, { ...readStanding(server, roleId), lp: 50 });
  const duels = [play('blue'), play('red'), play('blue'), play('blue'), play('red')];
  expect(duels.map(({ lpDelta }) => lpDelta)).toEqual([20, -18, 20, 0, 0]);
  // The flag is only set when a match gives nothing, so the first three duels yield undefined.
  expect(duels.map(({ givesNoPoints }) => givesNoPoints)).toEqual([...Array(3), true, true]);
  // Only modes with one player per team draw on the allowance, so a team match still costs points
  // after it is spent.
  expect(play('red', 'ranked_3v3').lpDelta).toBe(-18);
  server.clock.advance(DAY_MS);
  expect(play('blue').lpDelta).toBe(20);
});

test('a ranked defeat costs nothing if a mate has left or never left the base, unless both came in one party', async () => {
  const { server } = running;
  const player = await running.player();
  const loseWithout = (mate: Partial<FoughtSeat>) => {
    // Every defeat starts from the same standing, which makes the changes comparable.
    writeStanding(server, player.role.roleId, { ...openSeason(), placementLeft: 0, rung: 8, lp: 50 });
    const match = { modeId: 'ranked_3v3', mate: { absentSec: 500, ...mate } };
    return playMatch(server, player, 'red', match);
  };
  // A mate is a stranger only if his party id is set and differs from the player's. The second
  // call names no other party, so that defeat costs the full 18 points.
  const [left, sentAway] = [loseWithout({ partyId: 'another' }), loseWithout({})];
  expect(left).toMatchObject({ lpDelta: 0, starDelta: 0, rankMove: { event: 'deserted_by_mate' } });
  expect(sentAway).toMatchObject({ lpDelta: -18, starDelta: -1 });
  const idle = { partyId: 'another', absentSec: 0, damageTaken: 0 };
  // Being present but never damaged counts as desertion too. With 90 damage taken, the mate has
  // fought and the defeat counts.
  expect([loseWithout(idle).lpDelta, loseWithout({ ...idle, damageTaken: 90 }).lpDelta]).toEqual([0, -18]);
  // The party is needed to move the ranks, but judge drops it from the record.
  expect(left).not.toHaveProperty('partyId');
});

test.each([
  ['on the bridge', { modeId: 'aram_5v5', mapMode: 'aram' }],
  ['in the shrinking ring', { modeId: 'royale_solo', mapMode: 'royale' }],
])('a match %s counts in the ranking of heroes, but not in that of lanes', async (_, mode) => {
  const player = await running.player();
  const { client, role } = player;
  playMatch(running.server, player, 'blue', mode);
  const rankings = [
    client.rankHeroPowerLeaderboard(role.regionId, 9),
    client.rankLaneLeaderboard(role.regionId, 'all', 9),
  ];
  // A player who isn't listed yields undefined, which is what the ranking of lanes should give.
  const wins = (await Promise.all(rankings)).map(({ entries }) => entries.find(({ isMe }) => isMe)?.wins);
  expect(wins).toEqual([1, undefined]);
  // The mastery itself is kept, although the match counts for no lane.
  expect((await client.roleMe(role.regionId)).role.masterySummary).toMatchObject({ totalPoints: 42 });
});
