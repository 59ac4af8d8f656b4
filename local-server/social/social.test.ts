/*
 * Exercises the social features through test clients: friendship, blocks, gifts and mail, bonds,
 * feedback tickets, reports and horns. One server is shared by all tests, so each test creates its
 * own players, and a test that sets the clock ahead affects the later ones unless it turns it
 * back. Pushes are observed by players who enter the lobby; everything else is checked by the
 * result or the error name of a call.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { getSelectedRegionId } from '#app/account/region-choice';
import { API_ERROR_CODES } from '#shared/account/error-codes';
import { DAY_MS, economyDayStart } from '#shared/economy/economy-day';
import { item } from '#shared/economy/reward-grants';
import { errorMessage } from '#ui/language/error-message';
import { befriend, playMatch, recordMatch } from '../testing/acquaintances';
import { enterLobby } from '../testing/lobby-player';
import { startTestServer, type TestPlayer, type TestServer } from '../testing/test-server';
import { applyLedger } from '../wallet/ledger';

const region = getSelectedRegionId();
let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
  // Starts at the beginning of an economy day, which keeps the gifts of one test within the same
  // day.
  server.server.clock.set(economyDayStart(Date.now()) + DAY_MS);
});
afterAll(() => server.close());

const idOf = (player: TestPlayer) => player.role.roleId;
const goldOf = async ({ client }: TestPlayer) => (await client.assets()).balances.spirit_stone;
/**
 * The returned promise must be awaited, or the test could end before the expectation is checked.
 */
const refused = (call: Promise<unknown>, errorName: string) =>
  expect(call).rejects.toMatchObject({ errorName });
const three = () => Promise.all([server.player(), server.player(), server.player()]);

test('a request is pushed, only its receiver can accept it, and a block suspends everything', async () => {
  // Only the second player enters the lobby. That makes them able to hear pushes and online for
  // others, while the first one stays offline.
  const [a, b] = [await server.player('Aster'), await enterLobby(server)];
  await a.client.friendRequest(region, { name: b.role.name });
  await b.hears('onFriendRequest', (_, name) => name === 'Aster');
  // The sender of the request tries to accept it. No request points towards them, so there is
  // nothing to close.
  await refused(a.client.friendAction(region, 'accept', b.roleId), 'NOT_FOUND');
  // Asking back is enough: the server finds the waiting request and accepts it.
  expect(await b.client.friendRequest(region, { roleId: idOf(a) })).toMatchObject({ status: 'accepted' });
  await a.client.setFriendRemark(region, b.roleId, 'rival');
  expect((await a.client.friends(region)).friends).toMatchObject([
    { name: b.role.name, status: 'online', remark: 'rival', rank: { placement: true } },
  ]);
  // The remark belongs to the row of the player who wrote it, so the friend's own list doesn't
  // show it.
  expect((await b.client.friends(region)).friends).toMatchObject([{ status: 'offline', remark: '' }]);
  expect((await a.client.sendPrivateChat(region, b.roleId, 'hello')).delivered).toBe(true);
  // Matches the middle of 'Aster' in another case.
  expect((await b.client.searchPlayers(region, 'STE')).players).toMatchObject([{ isFriend: true }]);

  await b.client.setBlock(region, idOf(a), true);
  // Lifts a block that this player never set. The friend's block must survive it, as the refusals
  // below show.
  await a.client.setBlock(region, b.roleId, false);
  await refused(a.client.sendPrivateChat(region, b.roleId, 'hello?'), 'BLOCKED');
  await refused(a.client.friendRequest(region, { roleId: b.roleId }), 'BLOCKED');
  await refused(a.client.sendGift(region, b.roleId, 'gift_spirit_dew'), 'NOT_FOUND');
  // The other player is still in the lobby, but must look offline across a block.
  expect((await a.client.publicProfile(region, b.roleId)).player).toMatchObject({
    status: 'offline',
    isFriend: false,
  });
  await b.client.setBlock(region, idOf(a), false);
  // The friendship returns without a new request, and its remark with it.
  expect((await a.client.friends(region)).friends).toMatchObject([{ remark: 'rival' }]);
  b.lobby.disconnect();
});

test('whoever is online hears at once what a friend does, and a legendary gift is news for the whole realm', async () => {
  const [{ client, role }, b] = [await server.player(), await enterLobby(server)];
  // Compares with the count from before the deed, because earlier steps have already caused news
  // of the same kind.
  const hears = async (news: 'onFriendChanged' | 'onRelationChanged', deed: Promise<unknown>) => {
    const heard = b.heard(news).length;
    await deed;
    await vi.waitFor(() => expect(b.heard(news)).toHaveLength(heard + 1));
  };
  await b.client.friendRequest(region, { roleId: role.roleId });
  await hears('onFriendChanged', client.friendAction(region, 'accept', b.roleId));
  // This gift is legendary, so besides the change and the mail it causes a line in the world
  // channel.
  await hears('onFriendChanged', client.sendGift(region, b.roleId, 'gift_oath_seal'));
  await b.hears('onChat', ({ channel, text }) => channel === 'world' && text.includes(role.name));
  await b.hears('onMailNew');
  await b.client.proposeRelation(region, role.roleId, 'mentor');
  await hears('onRelationChanged', client.respondRelation(region, b.roleId, true));
  expect((await b.client.mails(region)).mails[0]).toMatchObject({ topic: 'social.relation_bound' });
  await hears('onRelationChanged', client.unbindRelation(region, b.roleId));
  // Now the proposal goes the other way, since only its receiver hears a request.
  await client.proposeRelation(region, b.roleId, 'mentor');
  await b.hears('onRelationRequest');
  // Blocking makes the friendship vanish and unblocking brings it back, so each of the two is a
  // change worth one push.
  for (const blocked of [true, false])
    await hears('onFriendChanged', client.setBlock(region, b.roleId, blocked));
  await hears('onFriendChanged', client.friendAction(region, 'remove', b.roleId));
  b.lobby.disconnect();
});

test('a gift is paid by the giver and claimed once, by its receiver alone', async () => {
  const [a, b, stranger] = await three();
  await befriend(a, b);
  const before = await goldOf(a);
  await a.client.sendGift(region, idOf(b), 'gift_jade_pendant');
  const { mailId } = (await b.client.mails(region)).mails[0]!;
  // To a stranger, the mail must look as if it didn't exist.
  for (const act of ['markMailRead', 'claimMail', 'deleteMail'] as const)
    await refused(stranger.client[act](mailId), 'MAIL_NOT_FOUND');
  // The gold has not been claimed yet, and deleting the mail would lose it.
  await refused(b.client.deleteMail(mailId), 'MAIL_HAS_ATTACHMENTS');
  await b.client.markMailRead(mailId);
  expect((await b.client.mails(region)).mails).toMatchObject([{ read: true, claimed: false }]);
  // Three claims compete for one attachment. Those that come too late may be refused, so the
  // outcome is judged by the balances alone.
  await Promise.allSettled([
    b.client.claimMail(mailId),
    b.client.claimMail(mailId),
    b.client.claimAllMails(region),
  ]);
  // The pendant costs the giver 120 and brings the receiver 50, once.
  expect([await goldOf(a), await goldOf(b)]).toEqual([before - 120, before + 50]);
  // The mail can go now because it is both read and claimed.
  expect(await b.client.deleteReadMails(region)).toMatchObject({ deleted: 1 });
  expect((await b.client.mails(region)).mails).toEqual([]);
});

test('a gift can be claimed for a month, and a letter that arrives while the clock is ahead costs nobody an older one', async () => {
  const [a, b] = await three();
  await befriend(a, b);
  await a.client.sendGift(region, idOf(b), 'gift_jade_pendant');
  const { mailId } = (await b.client.mails(region)).mails[0]!;
  const { clock } = server.server;
  const today = clock.now();
  // Two days around the end of the month: on day 29 the mail is still listed, on day 31 it can't
  // be claimed.
  clock.set(today + 29 * DAY_MS);
  expect((await b.client.mails(region)).mails).toHaveLength(1);
  clock.set(today + 31 * DAY_MS);
  await refused(b.client.claimMail(mailId), 'MAIL_NOT_FOUND');
  // Arrives while the first mail counts as expired. Had that mail been deleted on this occasion,
  // it would be missing once the clock is back.
  await a.client.sendGift(region, idOf(b), 'gift_spirit_dew');
  clock.set(today);
  // Both gifts are claimed on top of the 12800 that a new account holds: 50 from the pendant and
  // 10 from the dew.
  expect(await b.client.claimAllMails(region)).toMatchObject({
    claimed: 2,
    balances: { spirit_stone: 12800 + 50 + 10 },
  });
});

test('the daily gift can be sent once a day, also by players who end their friendship and renew it', async () => {
  const [a, b, c] = await three();
  const giveDew = () => a.client.sendGift(region, idOf(b), 'gift_spirit_dew');
  await befriend(a, b);
  await giveDew();
  await a.client.friendAction(region, 'remove', idOf(b));
  expect((await b.client.friends(region)).friends).toEqual([]);
  await befriend(a, b);
  // One dew gave 5 intimacy, which ending the friendship has not erased.
  expect((await b.client.friends(region)).friends).toMatchObject([{ intimacy: 5 }]);
  // The count of the day has survived as well, so renewing the friendship brings no second dew.
  await refused(giveDew(), 'GIFT_DAILY_LIMIT');
  await befriend(a, c);
  // The limit holds for each friend separately, so another friend can still get one.
  await a.client.sendGift(region, idOf(c), 'gift_spirit_dew');
  server.server.clock.advance(DAY_MS);
  expect((await giveDew()).gained).toBe(5);
});

test('a day of gifts brings only so much gold, however many friends send them', async () => {
  const receiver = await server.player('福星');
  // Each call uses a new friend, so that the limits per friend don't interfere with the receiver's
  // limit for the day.
  const send = async () => {
    const friend = await server.player();
    await befriend(friend, receiver);
    for (const [giftId, times] of [
      ['gift_oath_seal', 3],
      ['gift_phoenix_lantern', 5],
    ] as const)
      for (let count = 0; count < times; count++)
        await friend.client.sendGift(region, idOf(receiver), giftId);
    return friend;
  };
  await send();
  await send();
  // Compares the whole message, because the giver's own limit has the same error code but no
  // parameters.
  const refusal = errorMessage(API_ERROR_CODES.GIFT_DAILY_LIMIT, { whose: 'friend', name: '福星' });
  await expect(send()).rejects.toThrow(refusal);
  // Two senders fit into a day and the third doesn't. A day later the allowance is fresh.
  server.server.clock.advance(DAY_MS);
  await send();
});

test('close friends earn more gold together, and both get the frame of their bond', async () => {
  const [a, b] = await three();
  const earnTogether = () =>
    playMatch(server.server, a, 'red', { mate: { roleId: b.role.roleId } }).goldEarned;
  await befriend(a, b);
  expect(earnTogether()).toBe(80);
  // Six gifts in all, enough to reach both the level with the gold bonus and the one with the
  // frame.
  for (const giftId of ['gift_oath_seal', 'gift_phoenix_lantern'])
    for (let times = 0; times < 3; times++) await a.client.sendGift(region, idOf(b), giftId);
  // Ten percent more than before: 80 + 8.
  expect(earnTogether()).toBe(88);
  // Only one of them sent gifts, yet both must be able to wear the frame.
  for (const { client } of [a, b])
    expect(
      (await client.updateProfile({ regionId: region, avatarFrame: 'frame_bond' })).role.avatarFrame,
    ).toBe('frame_bond');
});

test('a bond needs intimacy, the consent of the other player, and a free slot', async () => {
  const [a, first, second] = await three();
  for (const suitor of [first, second]) {
    const propose = () => suitor.client.proposeRelation(region, idOf(a), 'dao_partner');
    await befriend(a, suitor);
    // A new friendship has too little intimacy for this bond, and a single lantern is enough to
    // change that.
    await refused(propose(), 'INTIMACY_TOO_LOW');
    await a.client.sendGift(region, idOf(suitor), 'gift_phoenix_lantern');
    await propose();
    // Suitors can't consent on behalf of the player they asked.
    await refused(suitor.client.respondRelation(region, idOf(a), true), 'NOT_FOUND');
  }
  await a.client.setFriendRemark(region, idOf(first), 'rival');
  const remarks = (await a.client.friends(region)).friends!.map(({ remark }) => remark);
  // Writing a remark must not change the order of the list, in which the first friend still comes
  // first.
  expect(remarks).toEqual(['rival', '']);
  const partners = async () =>
    (await a.client.socialRelations(region)).active.map(({ peerRoleId }) => peerRoleId);
  await a.client.respondRelation(region, idOf(first), true);
  // Both proposals could wait side by side, but this kind of bond has one slot, which the first
  // suitor now fills.
  await refused(a.client.respondRelation(region, idOf(second), true), 'RELATION_LIMIT');
  // The block suspends the first bond and thereby frees the slot for the second suitor.
  await a.client.setBlock(region, idOf(first), true);
  await a.client.respondRelation(region, idOf(second), true);
  // Lifting the block would leave two active bonds for one slot. The returning one is ended, and
  // the newer one stays.
  await a.client.setBlock(region, idOf(first), false);
  expect(await partners()).toEqual([idOf(second)]);
  await a.client.friendAction(region, 'remove', idOf(second));
  // The first suitor lost the bond but not the friendship or its intimacy, so a new proposal is
  // possible at once.
  await first.client.proposeRelation(region, idOf(a), 'dao_partner');
  await a.client.respondRelation(region, idOf(first), true);
  expect(await partners()).toEqual([idOf(first)]);
});

test('a proposal that waits for an answer can be replaced by whoever made it', async () => {
  const [a, b] = await three();
  await befriend(a, b);
  await a.client.sendGift(region, idOf(b), 'gift_phoenix_lantern');
  for (const kind of ['mentor', 'confidant']) await a.client.proposeRelation(region, idOf(b), kind);
  // The friend has a proposal to answer and can't make a counterproposal meanwhile.
  await refused(b.client.proposeRelation(region, idOf(a), 'mentor'), 'FORBIDDEN');
  const statusFor = async ({ client }: TestPlayer) =>
    (await client.friends(region)).friends![0]!.relationStatus;
  // The proposer sees 'none', as they are free to propose something else.
  expect([await statusFor(a), await statusFor(b)]).toEqual(['none', 'pending']);
  expect((await b.client.socialRelations(region)).incoming).toMatchObject([{ relationType: 'confidant' }]);
});

test('a ticket is filed once for a request, and changed only by its owner at its latest revision', async () => {
  const [{ client }, stranger] = await three();
  const file = (requestId = 'r1') =>
    client.submitFeedback({ category: 'bug', content: 'It broke.', requestId });
  const { ticketId } = await file();
  // The same request id returns the ticket that exists already, so a repeated submission files
  // nothing new.
  expect((await file()).ticketId).toBe(ticketId);
  expect((await file('r2')).ticketId).not.toBe(ticketId);
  const update = { action: 'append', revision: 1, text: 'Again.' } as const;
  await refused(stranger.client.updateFeedback(ticketId, update), 'NOT_FOUND');
  await refused(client.updateFeedback(ticketId, { action: 'rate', revision: 1, rating: 5 }), 'FORBIDDEN');
  await client.updateFeedback(ticketId, update);
  // The first append raised the revision, so the same update is now outdated.
  await refused(client.updateFeedback(ticketId, update), 'VERSION_CONFLICT');
  // The newest ticket comes first. The refused second append has left no message behind.
  expect((await client.myFeedback(0)).items).toMatchObject([
    { messages: [{ by: 'staff' }] },
    { status: 'open', messages: [{ by: 'staff' }, { text: 'Again.' }] },
  ]);
  expect((await stranger.client.myFeedback(0)).items).toEqual([]);
});

test('a player who left a match gets one penalty however many report it, and can appeal once', async () => {
  const [deserter, ...others] = await three();
  const matchIn = (modeId: string) =>
    recordMatch(server.server, [deserter, ...others].map(idOf), { deserter: idOf(deserter), modeId });
  const inRoom = { matchId: matchIn('custom'), targetRoleId: idOf(deserter), category: 'afk' } as const;
  // A match in a custom room doesn't count for reports.
  expect(await others[0].client.report(region, inRoom)).toMatchObject({ status: 'rejected' });
  const matchId = matchIn('match_5v5');
  for (const { client } of others)
    await client.report(region, { matchId, targetRoleId: idOf(deserter), category: 'afk' });
  const about = idOf(others[1]);
  // This player did not leave, so the report is unfounded. It must not cost the reporter any
  // credit either.
  await others[0].client.report(region, { matchId, targetRoleId: about, category: 'afk' });
  const creditScores = async () =>
    Promise.all(
      [deserter, others[0]].map(async ({ client }) => (await client.roleMe(region)).role.creditScore),
    );
  // Two reports of the same match took 5 points once, not twice.
  expect(await creditScores()).toEqual([95, 100]);
  // The three met in two matches, but each of the others is listed once.
  expect((await others[0].client.friends(region)).recent).toHaveLength(2);
  expect((await deserter.client.mails(region)).mails).toMatchObject([{ topic: 'tribunal.verdict' }]);
  const { cases } = await deserter.client.tribunalCases(region);
  expect(cases).toMatchObject([{ role: 'accused', canAppeal: true }]);
  const appeal = ({ client }: TestPlayer) =>
    client.appealVerdict(region, cases[0]!.caseId, 'The line was down.');
  // Only the accused can appeal, not a player who reported the case.
  await refused(appeal(others[0]), 'APPEAL_NOT_ALLOWED');
  expect(await appeal(deserter)).toMatchObject({
    cases: [{ status: 'appealed' }],
    appeals: [{ status: 'pending' }],
  });
  await refused(appeal(deserter), 'APPEAL_ALREADY_EXISTS');
  for (const player of [deserter, others[0]]) playMatch(server.server, player, 'red');
  // A finished match returns one point, from 95 to 96, while a full score stays at 100.
  expect(await creditScores()).toEqual([96, 100]);
});

test('a horn item allows one message to the whole realm', async () => {
  const [a, b] = [await server.player(), await enterLobby(server)];
  const blow = (channel: 'world' | 'recruit' | 'sect') =>
    a.client.sendSocialChat(region, { channel, text: '缺中单', kind: 'horn' });
  const horns = async () => (await a.client.assets()).items.find(({ itemId }) => itemId === 'speaker_horn');
  await refused(blow('world'), 'ITEM_NOT_OWNED');
  applyLedger(server.server, { accountId: a.accountId, reason: 'test', grant: [item('speaker_horn', 2)] });
  // The refused message must not use up a horn, which the count below confirms.
  await refused(blow('sect'), 'SECT_NOT_IN');
  await blow('recruit');
  await b.hears('onChat', ({ kind, text }) => kind === 'horn' && text === '缺中单');
  // Repeated because the response was lost.
  await blow('recruit');
  // Of two horns, one was spent on the message and none on its repetition.
  expect(await horns()).toMatchObject({ quantity: 1 });
  expect((await b.client.socialChatHistory(region, 'recruit', undefined, 9)).messages).toHaveLength(1);
  // The horn message is kept only under the channel it was sent to.
  expect((await b.client.socialChatHistory(region, 'world', undefined, 9)).messages).toEqual([]);
});
