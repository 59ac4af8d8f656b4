/*
 * Checks that the server keeps the data of its players apart. Two pairs of friends go through the
 * same day, one pair after the other, and what the first pair is shown must be the same before and
 * after the second pair's day. The stranger, the foe and the pest are shared by both pairs, so a
 * query that forgets whose row it wants has something to mix up. A newcomer who does nothing must
 * see no change either.
 */
import { afterAll, expect, test } from 'vitest';
import { befriend, playMatch, recordMatch } from '#server/testing/acquaintances';
import { startTestServer, type TestPlayer } from '#server/testing/test-server';
import { DAY_MS, economyDayStart } from '#shared/economy/economy-day';

const local = await startTestServer();
// No day ends during the test.
local.server.clock.set(economyDayStart(Date.now()) + DAY_MS);
afterAll(() => local.close());
const [stranger, foe, pest] = [await local.player(), await local.player(), await local.player()];

/** Two friends use all that the server stores about its players, and leave something behind everywhere. */
async function spendDay(one: TestPlayer, other: TestPlayer): Promise<void> {
  const { client, role } = one;
  const { client: friend, role: friendRole } = other;
  const { regionId, roleId, name } = role;
  const { roleId: friendId } = friendRole;

  await client.friendRequest(regionId, { roleId: stranger.role.roleId });
  await stranger.client.friendAction(regionId, 'decline', roleId);
  // This second request stays unanswered, which is what `requestSent` shows in the test.
  await client.friendRequest(regionId, { roleId: stranger.role.roleId });
  await befriend(one, other);
  await client.setFriendRemark(regionId, friendId, name);
  await client.setBlock(regionId, foe.role.roleId, true);
  // Ends with the pest blocked. Together with the foe, this makes the two blocks that the test
  // expects.
  for (const blocked of [true, false, true]) await client.setBlock(regionId, pest.role.roleId, blocked);
  for (const giftId of ['gift_jade_pendant', 'gift_phoenix_lantern', 'gift_spirit_dew'])
    await client.sendGift(regionId, friendId, giftId);
  // Read once, so index 1 still means the second mail after the first has been deleted. One mail
  // is claimed and deleted, the next only claimed.
  const { mails } = await friend.mails(regionId);
  await friend.claimMail(mails[0]!.mailId);
  await friend.deleteMail(mails[0]!.mailId);
  await friend.claimMail(mails[1]!.mailId);
  await client.proposeRelation(regionId, friendId, 'mentor');
  await friend.respondRelation(regionId, roleId, true);

  const matchId = recordMatch(local.server, [roleId, friendId], { deserter: friendId });
  // The friend, who is second in the list above, counted from zero. The test finds this like in
  // his role.
  await client.likePlayer(matchId, 'seat_1');
  await client.report(regionId, { matchId, targetRoleId: friendId, category: 'afk' });
  const { cases } = await friend.tribunalCases(regionId);
  await friend.appealVerdict(regionId, cases[0]!.caseId, 'The line was down.');
  playMatch(local.server, one, 'blue', { modeId: 'ranked_5v5' });

  await client.claimTask('d_play_1');
  await client.dailyCheckIn();
  await client.voteEventSkin('lyra_classic');
  await client.redeemGiftCode('qiongsha');
  await client.createOrder('daily_gold_jade_pack');
  const { ticketId } = await client.submitFeedback({
    category: 'bug',
    content: `${name}：卡住了`,
    requestId: 'first',
  });
  await client.updateFeedback(ticketId, { action: 'append', revision: 1, text: 'Again.' });

  // `name` keeps the former name, which the signature, the calling card and the sect below still
  // use.
  await client.renameRole({ regionId, name: `${name}二` });
  await client.updateProfile({ regionId, signature: name });
  await client.updateLoadout({ callingCard: { playTime: name, tags: [], lanes: [] } });
  const terms = { mottoZh: '', regionTag: '', crestId: 1, autoApprove: false, minLevel: 1 };
  const { sect } = await client.createSocialSect(regionId, { ...terms, nameZh: `${name}门` });
  await friend.joinSocialSect(regionId, sect.sectId);
  await client.socialSectDonate(regionId, 500);
}

/** What the server tells a player about himself. */
async function viewOf({ client, role: { regionId } }: TestPlayer) {
  // Just the player's own vote is compared, not the rest of this answer.
  const { skinVote } = await client.eventsExtras();
  // Merges the answers into one object, where a later field replaces an earlier one of the same
  // name. Relations, tickets and history therefore get keys of their own.
  return {
    ...(await client.me()),
    ...(await client.assets()),
    ...(await client.roles()),
    ...(await client.getLoadout()),
    ...(await client.mails(regionId)),
    ...(await client.friends(regionId)),
    ...(await client.publicProfile(regionId, stranger.role.roleId)),
    bonds: await client.socialRelations(regionId),
    tickets: await client.myFeedback(0),
    ...(await client.tribunalCases(regionId)),
    history: await client.history(),
    ...(await client.historyStats()),
    ...(await client.rankMe(regionId)),
    ...(await client.rankMilestones(regionId)),
    ...(await client.tasks()),
    ...(await client.activeEvents()),
    vote: skinVote?.votedSkinId,
    ...(await client.adStatus()),
    ...(await client.shopOrders()),
    ...(await client.shopLimits()),
    ...(await client.mySectStatus(regionId)),
  };
}

test('whatever two friends do, it changes nothing for two others', async () => {
  const [a, b, c, d] = [
    await local.player(),
    await local.player(),
    await local.player(),
    await local.player(),
  ];
  const newcomer = await local.player();
  // Taken before anybody acts, so that the last comparison covers both days.
  const fresh = await viewOf(newcomer);
  await spendDay(a, b);
  const before = [await viewOf(a), await viewOf(b)];
  // Without traces of the first day, the comparison below would prove little. Array lengths count
  // here, so the two empty objects demand exactly two blocks.
  expect(before).toMatchObject([
    { player: { requestSent: true }, blocks: [{}, {}] },
    { roles: [{ likesReceived: 1 }] },
  ]);
  await spendDay(c, d);
  expect([await viewOf(a), await viewOf(b)]).toEqual(before);
  // Nobody leaves a sect in `spendDay`, so this is tried separately.
  await c.client.leaveSocialSect(c.role.regionId);
  expect(await viewOf(a)).toEqual(before[0]);
  expect(await viewOf(newcomer)).toEqual(fresh);
});
