/*
 * Plays through the life of sects with real clients against one test server. Players and sects
 * stay in its database from test to test, so the tests use different sect names, and found gives
 * each of them a leader, the sect's id and a way to add recruits. Refusals are compared by
 * errorName alone. Ranks, mails and balances are read back through the client, as a player would
 * see them.
 */
import { afterAll, expect, test, vi } from 'vitest';
import { getSelectedRegionId } from '#app/account/region-choice';
import { enterLobby } from '#server/testing/lobby-player';
import { startTestServer, type TestPlayer } from '#server/testing/test-server';
import { DAY_MS, economyDayStart } from '#shared/economy/economy-day';
import { SECT_QUESTS, type SectMemberAction } from '#shared/social/sect-rules';

const running = await startTestServer();
// Starts at the same time of day whatever the real hour, so that a run does not cross into a new
// day between a check-in and its second attempt.
running.server.clock.set(economyDayStart(Date.now()) + DAY_MS);
afterAll(() => running.close());

const REGION = getSelectedRegionId();
const TERMS = { mottoZh: '', regionTag: '昆仑', crestId: 1, autoApprove: true, minLevel: 1 };
const refusal = (errorName: string) => expect.objectContaining({ errorName });
const DENIED = refusal('SECT_PERMISSION_DENIED');
const statusOf = ({ client }: TestPlayer) => client.mySectStatus(REGION);
const manage = ({ client }: TestPlayer, { role }: TestPlayer, action: SectMemberAction) =>
  client.manageSectMember(REGION, role.roleId, action);

/**
 * The given terms override TERMS. With autoApprove off, recruit returns a player who has only
 * applied and is not yet a member.
 */
async function found(nameZh: string, terms = {}) {
  const leader = await running.player();
  const { sectId } = (await leader.client.createSocialSect(REGION, { ...TERMS, ...terms, nameZh })).sect;
  const recruit = async () => {
    const player = await running.player();
    await player.client.joinSocialSect(REGION, sectId, '求收');
    return player;
  };
  return { leader, sectId, recruit };
}

test('members can do only what their rank allows, and only in their own sect', async () => {
  const { leader, recruit } = await found('青云门');
  const [vice, elder, disciple] = [await recruit(), await recruit(), await recruit()];
  // One after the other, since the second promotion of the same player builds on the first:
  // disciple to elder, then elder to vice leader.
  for (const member of [vice, vice, elder]) await manage(leader, member, 'promote');
  const forbidden = [
    [disciple, elder, 'kick'],
    [elder, disciple, 'promote'],
    [elder, elder, 'promote'],
    [vice, leader, 'demote'],
    [vice, elder, 'transfer_leader'],
    [leader, vice, 'promote'],
    [leader, disciple, 'demote'],
  ] as const;
  for (const [actor, member, action] of forbidden)
    await expect(manage(actor, member, action)).rejects.toEqual(DENIED);
  await expect(elder.client.updateSectSettings(REGION, { ...TERMS, announcement: '' })).rejects.toEqual(
    DENIED,
  );
  // A leader has the rank to kick, but the disciple is not in his sect, and that is checked before
  // the rank.
  await expect(manage((await found('天音寺')).leader, disciple, 'kick')).rejects.toEqual(
    refusal('NOT_FOUND'),
  );

  await manage(elder, disciple, 'kick');
  await manage(leader, elder, 'transfer_leader');
  const roles = await Promise.all([leader, vice, elder, disciple].map(statusOf));
  // The old leader steps down to vice leader, the other vice leader keeps his rank, and the kicked
  // disciple has none.
  expect(roles.map(({ myRole }) => myRole)).toEqual(['vice_leader', 'vice_leader', 'leader', null]);
  const letters = async ({ client }: TestPlayer) =>
    (await client.mails(REGION)).mails.flatMap(({ category, topic }) => (category === 'sect' ? topic : []));
  // The newest mail comes first.
  expect(await letters(disciple)).toEqual(['sect.kicked', 'sect.welcome']);
  // Handing over the lead is a step down for the old leader, so he gets no letter.
  expect(await letters(leader)).toEqual([]);
  expect(await letters(elder)).toEqual(['sect.promoted', 'sect.promoted', 'sect.welcome']);
  // Two vice leaders with equal contribution remain. The founder's row is older, so the lead goes
  // back to him.
  await elder.client.leaveSocialSect(REGION);
  expect((await statusOf(leader)).myRole).toBe('leader');
});

test('members who are online hear at once who comes, rises and goes, and of new settings', async () => {
  const { leader, recruit } = await found('离恨天');
  const member = await enterLobby(running, await recruit());
  const hears = async <News>(news: Promise<News>) => {
    // The request is already under way when hears is called, but its answer cannot be handled
    // before this line has run, so the count is the one from before the change.
    const heard = member.heard('onSectChanged').length;
    const result = await news;
    await vi.waitFor(() => expect(member.heard('onSectChanged').length).toBeGreaterThan(heard));
    return result;
  };
  const newcomer = await hears(recruit());
  await hears(manage(leader, newcomer, 'promote'));
  await hears(newcomer.client.leaveSocialSect(REGION));
  await hears(leader.client.updateSectSettings(REGION, { ...TERMS, announcement: '' }));
  member.lobby.disconnect();
});

test('a disciple whom two officers promote at once rises by one rank', async () => {
  const { leader, recruit } = await found('灵霄殿');
  const disciple = await recruit();
  // The last argument is the rank that the officer saw. Without it the second call would be a
  // valid promotion from elder to vice leader.
  const promote = () => leader.client.manageSectMember(REGION, disciple.role.roleId, 'promote', 'disciple');
  await promote();
  await expect(promote()).rejects.toEqual(refusal('VERSION_CONFLICT'));
  expect((await statusOf(disciple)).myRole).toBe('elder');
});

test('an application waits for an elder, and only members read the chat', async () => {
  const { leader, sectId, recruit } = await found('焚香谷', { autoApprove: false });
  const { lobby, hears } = await enterLobby(running, leader);
  const [first, second] = [await recruit(), await recruit()];
  await hears('onSectChanged');
  lobby.disconnect();
  // joinSect knows no waiting, so a sect that wants an application first refuses here.
  await expect(first.client.joinSect(sectId)).rejects.toEqual(DENIED);
  // This sect admits without approval but from level 30, which keeps it out of the suggestions for
  // a new player. Its leader also serves as the outsider who must not receive the chat.
  const rival = await enterLobby(running, (await found('玉清观', { minLevel: 30 })).leader);
  const suggested = (await first.client.worldSects()).sects.map(({ nameZh }) => nameZh);
  expect(suggested).not.toContain('玉清观');
  await leader.client.reviewSectApp(REGION, first.role.roleId, true);
  // The first applicant is a member by now, but a disciple may not decide about others.
  await expect(first.client.reviewSectApp(REGION, second.role.roleId, true)).rejects.toEqual(DENIED);
  // A disciple sees an empty list although the second application is still waiting, as the
  // leader's view shows.
  expect((await statusOf(first)).applications).toEqual([]);
  expect((await statusOf(leader)).applications).toMatchObject([{ name: second.role.name, message: '求收' }]);

  await leader.client.sendSocialChat(REGION, { channel: 'sect', text: '密令' });
  // Waits for an answer on the rival's own connection, so that a chat message meant for him would
  // have arrived before the list is checked.
  await rival.lobby.setInvisible(false);
  expect(rival.heard('onChat')).toEqual([]);
  rival.lobby.disconnect();
  const read = async ({ client }: TestPlayer) =>
    (await client.socialChatHistory(REGION, 'sect', undefined, 50)).messages;
  expect([await read(first), await read(second)]).toMatchObject([[{ text: '密令', sectName: '焚香谷' }], []]);
});

test('changing the sect does not pay the check-in or a quest again, and donations never exceed the balance', async () => {
  const { leader } = await found('合欢派');
  const { client } = leader;
  await client.socialSectCheckIn(REGION);
  // The gifts are sent together to compete for one balance, and allSettled lets the refused ones
  // pass. Five gifts of 2000 succeed; the 1000 left at the end do not cover a sixth.
  await Promise.allSettled(Array.from({ length: 20 }, () => client.socialSectDonate(REGION, 2000)));
  await client.claimSectQuest(REGION, 'sq_donate');
  expect(await statusOf(leader)).toMatchObject({
    checkedInToday: true,
    mySect: { contribution: 10_050, weeklyActivity: 10_050, level: 8 },
  });
  // The last member leaves and the sect is deleted, which frees its name for the next found.
  await client.leaveSocialSect(REGION);
  await client.joinSect((await found('合欢派')).sectId);
  await expect(client.sectCheckIn()).rejects.toEqual(refusal('TASK_CLAIMED'));
  await expect(client.claimSectQuest(REGION, 'sq_donate')).rejects.toEqual(refusal('TASK_CLAIMED'));
  expect((await client.assets()).balances).toMatchObject({
    spirit_stone: 12800 - 2000 + 200 - 10_000,
    jade: 480 + 15 + 30,
  });
});

test('whoever is thrown out of a sect gets the rewards he has earned there by mail, once', async () => {
  const { leader, recruit } = await found('天衍宗');
  const member = await recruit();
  const { client } = member;
  await client.socialSectDonate(REGION, 500);
  await manage(leader, member, 'kick');
  const { mails } = await client.mails(REGION);
  // The letters of welcome and dismissal carry no attachments, so the rewards of the one finished
  // quest are all there is.
  expect(mails.flatMap(({ attachments }) => attachments)).toEqual(SECT_QUESTS[1].rewards);
  await client.joinSect((await found('玄天宗')).sectId);
  // The mail has marked the quest as claimed for the account, and the new sect does not change
  // that.
  await expect(client.claimSectQuest(REGION, 'sq_donate')).rejects.toEqual(refusal('TASK_CLAIMED'));
});

test('the fifth supporter founds a sect, the others hear who comes and goes, and its name is reserved in the meantime', async () => {
  const founder = await enterLobby(running);
  const players = await Promise.all(Array.from({ length: 4 }, () => running.player()));
  const [second, ...rest] = players as [TestPlayer, ...TestPlayer[]];
  await founder.client.startSectForming(REGION, { ...TERMS, nameZh: '鬼王宗' });
  await expect(found(' 鬼王宗 ')).rejects.toEqual(refusal('SECT_EXISTS'));
  const { formingId } = (await founder.client.socialSectForming(REGION)).forming[0]!;
  const support = ({ client }: TestPlayer) => client.supportSectForming(REGION, formingId);
  // Support is a toggle. The second player joins and withdraws, then three others join, which
  // leaves four supporters with the founder and founds nothing yet.
  for (const player of [second, second, ...rest])
    expect(await support(player)).not.toHaveProperty('promotedSect');
  const hears = (changes: number) =>
    vi.waitFor(() => expect(founder.heard('onSectChanged')).toHaveLength(changes));
  // One change for the start of the sect and five for the toggles.
  await hears(6);
  // A role supports one sect at a time, so starting his own withdraws this player from the
  // founder's, which is the seventh change.
  await rest[0]!.client.startSectForming(REGION, { ...TERMS, nameZh: '玄火坛' });
  await hears(7);
  await support(rest[0]!);
  founder.lobby.disconnect();
  // The three others and the founder make four again, and the second player is the fifth. No
  // forming sect is left, as the rival project lost its only supporter when he returned.
  expect(await support(second)).toMatchObject({
    forming: [],
    promotedSect: { memberCount: 5, leaderName: founder.role.name },
  });
  expect((await founder.client.mails(REGION)).mails).toMatchObject([{ topic: 'sect.promoted' }]);
});
