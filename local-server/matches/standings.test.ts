/*
 * Moves the server's clock between seasons, also backwards, and checks that a role's rank is
 * lowered once per new season and that rewards and chests arrive once. Players get a finished
 * placement or a number of games written directly, then play and return on chosen dates. What was
 * paid is read from their mails. The clock is shared by all tests, so each one sets its own date
 * first.
 */
import { afterAll, expect, test } from 'vitest';
import { playMatch } from '#server/testing/acquaintances';
import { startTestServer, type TestPlayer } from '#server/testing/test-server';
import { gold, jade } from '#shared/economy/reward-grants';
import { openSeason } from './ladder';
import { readStanding, writeStanding } from './standings';

const running = await startTestServer();
const { server } = running;
afterAll(() => running.close());

const travelTo = (date: string) => server.clock.set(Date.parse(`${date}T12:00:00Z`));
const rungOf = ({ role }: TestPlayer) => readStanding(server, role.roleId).rung;

/** The seasons that were rewarded, by the mails that a returning player finds. */
async function rewardedSeasons({ client, role }: TestPlayer) {
  await client.guestLogin();
  await client.rankMe(role.regionId);
  const { mails } = await client.mails(role.regionId);
  // Object() lets the property be read even if a mail has no season among its parameters.
  return mails.filter(({ topic }) => topic === 'season_reward').map(({ params }) => Object(params.season).zh);
}

async function gradedPlayer() {
  const player = await running.player();
  writeStanding(server, player.role.roleId, { ...openSeason(), rung: 20, placementLeft: 0 });
  return player;
}

test('one season follows the other, and each ends once, with its reward', async () => {
  travelTo('2026-12-29');
  const player = await gradedPlayer();
  const { client, role } = player;
  // The rank falls by 4 rungs at each return in a new season. Between June and December a whole
  // season passes without a match: it lowers the rank no further, 12 to 8, and brings no reward.
  for (const [date, seasonId, ended, rung] of [
    ['2027-02-28', 's2', [], 20],
    ['2027-03-02', 's3', ['S2'], 16],
    ['2027-06-02', 's4', ['S3', 'S2'], 12],
    ['2027-12-02', 's6', ['S4', 'S3', 'S2'], 8],
  ] as const) {
    travelTo(date);
    // A page that was left open may have fetched the older rewards with nobody there, so they wait.
    expect(await rewardedSeasons(player)).toEqual(ended);
    // The match stores a standing for this season. Without it, the next step would have nothing
    // new to reward.
    playMatch(server, player, 'blue', { modeId: 'ranked_5v5' });
    expect(rungOf(player)).toBe(rung);
    expect((await client.rankMe(role.regionId)).seasonId).toBe(seasonId);
  }
});

test.each([
  ['played', true],
  ['only looked in', false],
])('a role neither drops nor is paid twice if it %s while the clock was ahead', async (_what, plays) => {
  travelTo('2027-02-20');
  const player = await gradedPlayer();
  const { client, role } = player;
  const play = () => {
    for (let game = 0; game < 5; game++) playMatch(server, player, 'blue', { modeId: 'ranked_5v5' });
  };
  travelTo('2027-12-02');
  expect(await rewardedSeasons(player)).toEqual(['S2']);
  if (plays) play();

  travelTo('2027-02-21');
  const rung = rungOf(player);
  play();
  const climbed = rungOf(player);
  expect(climbed).toBeGreaterThanOrEqual(rung);
  const { entries } = await client.leaderboard(role.regionId, 0, 100);
  // If the role played ahead, its standing now carries s3 while s2 is running, and the list must
  // still show it.
  expect(entries.map(({ roleId }) => roleId)).toContain(role.roleId);
  expect(await client.leaderboard('kunlun_1', 0, 100)).toMatchObject({ entries: [] });

  travelTo('2027-03-05');
  expect(await rewardedSeasons(player)).toEqual(['S2']);
  // With matches played ahead, the stored season is already s3, so the rank stays. Otherwise it is
  // still s2, which is now over, and the new season starts 4 rungs lower.
  expect(rungOf(player)).toBe(plays ? climbed : climbed - 4);
  play();
  travelTo('2027-06-02');
  expect(await rewardedSeasons(player)).toEqual(['S2', 'S3']);
  play();
  travelTo('2027-09-02');
  // The mails are ordered by when they were sent, newest first. The one for S2 went out while the
  // clock stood in December, so it stays on top.
  expect(await rewardedSeasons(player)).toEqual(['S2', 'S4', 'S3']);
});

test('chests that were not opened before the season ended come by mail, and pay once', async () => {
  travelTo('2026-12-29');
  const { client, role } = await running.player();
  writeStanding(server, role.roleId, { ...openSeason(), placementLeft: 1, games: 15 });
  await client.claimRankMilestone(role.regionId, 'games_5');
  // An earlier release has rewarded the season, without its chests.
  server.db.run('UPDATE standings SET rewarded = 1 WHERE role_id = ?', role.roleId);
  travelTo('2027-03-02');
  await client.guestLogin();
  // The second visit must find the chest already marked as opened and send nothing.
  for (let visit = 0; visit < 2; visit++) await client.rankMe(role.regionId);
  expect((await client.mails(role.regionId)).mails).toMatchObject([
    { topic: 'rank.milestone', params: { games: 15 }, attachments: [gold(1200), jade(200)] },
  ]);
  // Back in the season of the chest, its key is the same one that the mail has used up, so it
  // can't be opened by hand as well.
  travelTo('2027-02-28');
  await client.guestLogin();
  await expect(client.claimRankMilestone(role.regionId, 'games_15')).rejects.toMatchObject({
    errorName: 'TASK_CLAIMED',
  });
});
