/*
 * Runs the page's social, mail, profile and feedback models against a test server, and checks what
 * the player would see in toasts, stores and balances. pagePlayer() makes the player for whom the
 * shared apiClient speaks, while player() makes others with clients of their own. interfere spoils
 * the line: it replaces an answer, or loses a request or its reply. The stores belong to their
 * modules and outlive a test, so some tests set the state they need or tidy up in onTestFinished.
 * The tests of plain functions do without the server.
 */
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { balancesOf, useAccount } from '#app/account/account-model';
import { refreshAccountData } from '#app/account/account-refresh';
import { apiClient } from '#app/account/api-client';
import { ApiError } from '#app/account/api-error';
import { FeedbackModel } from '#app/account/feedback/feedback-model';
import { loadChatHistory } from '#app/lobby/chat/chat-history';
import { lobbyClient } from '#app/online/link/lobby-client';
import { useLobby } from '#app/shell/lobby-model';
import { UI_HEROES } from '#catalog/heroes/hero-catalog';
import { sendMail } from '#server/mail/mail';
import { befriend, playMatch } from '#server/testing/acquaintances';
import { interfere } from '#server/testing/bad-line';
import { startTestServer, type TestServer } from '#server/testing/test-server';
import { API_ERROR_CODES } from '#shared/account/error-codes';
import type { Friend } from '#shared/account-api/friends';
import { hasUnclaimed } from '#shared/account-api/mail';
import { gold } from '#shared/economy/reward-grants';
import type { LobbyChatLine } from '#shared/lobby/lobby-records';
import { toastStore } from '#ui/layers/toast-store';
import { saveRemark, sendGift, setBlock, setInvisible } from './friends/friend-actions';
import { loadFriends, searchPlayers, shownFriends, useFriends } from './friends/friends-model';
import { loadThread, threadOf, whisper } from './friends/private-thread';
import {
  claimAllMails,
  claimMail,
  deleteMail,
  deleteReadMails,
  forgetMail,
  loadMail,
  useMail,
} from './mail/mail-model';
import { claimTask, isClaimable, loadTasks, useTasks } from './mail/tasks-model';
import { loadCallingCard, overlayCard, toggled } from './profile/calling-card';
import { heroListOf } from './profile/profile-figures';
import { ProfileModel, type ProfileState } from './profile/profile-model';

/**
 * One server serves the whole file; the tests keep apart by making new players.
 */
let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.close());

/**
 * Reads the store at the time of the call, so it gives the toast that is showing then, or
 * undefined.
 */
const toast = () => toastStore.getState()?.text;

// The gifts start together, so the second lotus comes while the first is still running and is
// dropped, although a dew lies between them. One lotus and one dew cost 50 spirit stones and give
// 25 intimacy; a second lotus would change both numbers.
test('a double click pays once, also with another gift in between, and a refusal is reported as one', async () => {
  const [me, friend] = [await server.pagePlayer(), await server.player()];
  await befriend(me, friend);
  const before = (await apiClient.assets()).balances.spirit_stone;
  const gifts = ['gift_immortal_lotus', 'gift_spirit_dew', 'gift_immortal_lotus'];
  await Promise.all(gifts.map((id) => sendGift(friend.role, id)));
  expect((await apiClient.assets()).balances.spirit_stone).toBe(before - 50);
  expect(useAccount.getState().friends).toMatchObject([{ intimacy: 25, dailyDewSent: true }]);
  // The dew of the day has been sent above, so this refusal comes from the server itself.
  await sendGift(friend.role, 'gift_spirit_dew');
  expect(toastStore.getState()?.tone).toBe('cinnabar');

  // A reason that is already written in words is shown as it is, a known code is put into words,
  // and an unknown code gives way to the gift's own failure text.
  for (const [reason, words] of [
    ['今日赠礼已达上限', '今日赠礼已达上限'],
    ['FORBIDDEN', ApiError.text(API_ERROR_CODES.FORBIDDEN)],
    ['gift.cap', '赠礼失败'],
  ] as const) {
    interfere(apiClient, async () => Response.json({ ok: false, reason }));
    await sendGift(friend.role, 'gift_immortal_lotus');
    expect(toastStore.getState()).toMatchObject({ text: words, tone: 'cinnabar' });
  }
});

test('a private message without a connection is shown once, waits for its receiver, and is not shown to others', async () => {
  const [me, friend, third] = [await server.pagePlayer(), await server.player(), await server.player()];
  const [myId, friendId] = [me.role.roleId, friend.role.roleId];
  await whisper(friendId, 'hello');
  expect(toast()).toBe('对方暂未在线，已转为离线传音留言');
  // The message can be both in the loaded thread and among the lobby's lines. Joining the two
  // shows that threadOf yields it once.
  const lines = [...(await loadThread(friendId)), ...useLobby.getState().worldChat];
  // Comes from the friend but goes to a third player. A thread that looked at the sender alone
  // would let it in.
  const astray: LobbyChatLine = {
    ...lines[0]!,
    id: 'other',
    fromRoleId: friendId,
    toRoleId: third.role.roleId,
  };
  expect(threadOf([...lines, astray], myId, friendId)).toMatchObject([{ text: 'hello' }]);
  // Both ask for their private history with the same player: the receiver gets the one message,
  // the third player gets none.
  const reads = [friend, third].map(({ client, role }) =>
    client.socialChatHistory(role.regionId, 'private', myId, 45),
  );
  expect((await Promise.all(reads)).map(({ messages }) => messages.length)).toEqual([1, 0]);
  await friend.client.sendPrivateChat(friend.role.regionId, myId, 'hi');
  // The history holds both directions, the older line first.
  expect(await loadChatHistory('private')).toMatchObject([{ text: 'hello' }, { text: 'hi' }]);
});

test('a server may tell less, or by other names, and needs not send back what was said', async () => {
  await server.pagePlayer();
  // The request says fromRoleId and at where the store says roleId and createdAt. The friend below
  // comes without intimacy and remark, which become 0 and an empty text, and the missing list of
  // recent players becomes an empty one.
  const requests = [{ fromRoleId: '8', name: '乙', at: 5, message: '在下' }];
  interfere(apiClient, async () =>
    Response.json({ ok: true, friends: [{ roleId: '7', name: '甲' }], requests, delivered: true }),
  );
  await loadFriends();
  expect(shownFriends(useAccount.getState().friends, '甲')).toMatchObject([{ intimacy: 0, remark: '' }]);
  expect(useFriends.getState().lists).toMatchObject({
    requests: [{ roleId: '8', createdAt: 5, message: '在下' }],
    recent: [],
  });
  // The answer reports the delivery but does not contain the message, so the line in the thread
  // has to come from what the page itself has sent.
  await whisper('7', 'hello');
  const { worldChat, roleId } = useLobby.getState();
  expect(threadOf(worldChat, roleId, '7')).toMatchObject([{ text: 'hello' }]);
});

test('a late answer about one friend leaves the gifts and the note of another open', async () => {
  const [me, friend] = [await server.pagePlayer(), await server.player()];
  await befriend(me, friend);
  // Neither the gift nor the remark sent below is for 'other', so neither answer may close what is
  // open for that id.
  const open = { giftsFor: 'other', remarkFor: 'other' };
  useFriends.setState(open);
  await sendGift(friend.role, 'gift_spirit_dew');
  await saveRemark(friend.role.roleId, '甲');
  expect(useFriends.getState()).toMatchObject(open);
});

test('players found stay while the next name is typed, whatever is loaded again', async () => {
  await server.player();
  await server.pagePlayer();
  useFriends.setState({ view: 'search', query: '' });
  await searchPlayers();
  // The query changes without a new search, so the players found still belong to the old query.
  // Loading the friends must not drop them.
  useFriends.setState({ query: 'half a na' });
  await loadFriends();
  expect(useFriends.getState().found).not.toEqual([]);
});

test('whoever blocks a friend no longer writes to him, and the history leaves out what he has said', async () => {
  const [me, rude] = [await server.pagePlayer(), await server.player()];
  const { regionId, roleId } = rude.role;
  await befriend(me, rude);
  await loadFriends();
  // Stands for an open private chat, which the block has to close.
  useFriends.setState({ partner: useAccount.getState().friends[0] });
  await rude.client.sendSocialChat(regionId, { channel: 'world', text: 'noob' });
  await rude.client.sendPrivateChat(regionId, me.role.roleId, 'yes, you');
  const read = () => Promise.all([loadChatHistory('world'), loadChatHistory('private')]);
  // Reading before the block proves that both lines reach this player, so the empty lists at the
  // end are the work of the block.
  expect(await read()).toMatchObject([[{ text: 'noob' }], [{ text: 'yes, you' }]]);
  await setBlock(roleId, true);
  expect(useFriends.getState().partner).toBeUndefined();
  expect(await read()).toEqual([[], []]);
});

test('the invisible switch hides the player from a friend, and shows what the lobby holds', async () => {
  const [me, friend] = [await server.pagePlayer(), await server.player()];
  await befriend(me, friend);
  // Asks through the friend's own client, so it checks what others see and not what this page
  // believes.
  const seenAs = async () => (await friend.client.friends(friend.role.regionId)).friends![0]!.status;
  // The lobby connection is shared by the whole page and would otherwise last into the next test.
  onTestFinished(() => lobbyClient.disconnect());
  // Turning the switch off again shows that the player comes back online, and that the store
  // follows in both directions.
  for (const invisible of [true, false]) {
    await setInvisible(invisible);
    expect(useFriends.getState().lists?.invisible).toBe(invisible);
    expect(await seenAs()).toBe(invisible ? 'offline' : 'online');
  }
});

test('a finished task is claimed once, and its reward shows in the purse', async () => {
  playMatch(server.server, await server.pagePlayer(), 'blue');
  await loadTasks();
  // Reads the store at each call, because the list after the claim is not the one from before.
  const claimable = () => useTasks.getState().tasks!.filter(isClaimable);
  const { id } = claimable()[0]!;
  const before = (await apiClient.assets()).balances;
  // Both claims start at the same moment, like a double click.
  await Promise.all([claimTask(id), claimTask(id)]);
  const after = (await apiClient.assets()).balances;
  expect(toast()).toBe('仙务奖励已领取！');
  expect(claimable().map((task) => task.id)).not.toContain(id);
  expect(after).not.toEqual(before);
  // The account store must hold the same balances as the server, without a reload by the test.
  expect(balancesOf(useAccount.getState().profile)).toEqual(after);
});

// In a match counts as online, so Stan and New come before Old in spite of his 2000 intimacy;
// between the two, 5 beats 0. The filter ' TAN ' loses its spaces and its case, and then finds
// Stan by name and Old by the remark 'My Tank'.
test('friends who are online come first, and a filter reads names and remarks', () => {
  const friends = [
    { roleId: '1', name: 'Old', remark: 'My Tank', status: 'offline', intimacy: 2000 },
    { roleId: '2', name: 'New', remark: '', status: 'online', intimacy: 0 },
    { roleId: '3', name: 'Stan', remark: '', status: 'in_match', intimacy: 5 },
  ] as Friend[];
  const namesOf = (filter: string) => shownFriends(friends, filter).map(({ name }) => name);
  expect([namesOf(''), namesOf(' TAN ')]).toEqual([
    ['Stan', 'New', 'Old'],
    ['Stan', 'Old'],
  ]);
});

test('a gift whose response was lost is shown as claimed, in the mail and in the wallet', async () => {
  // The mail store outlives the test, and its list must not reach the next one.
  onTestFinished(forgetMail);
  const { role } = await server.pagePlayer();
  // Fills the profile in the account store, from which the balance before the claim is read.
  await refreshAccountData();
  const attachments = [gold(500)];
  sendMail(server.server, role.roleId, { category: 'system', topic: 'level_reward', attachments });
  await loadMail();
  const before = balancesOf(useAccount.getState().profile).spirit_stone!;
  // The server still carries out the claim and only the reply is lost. The page therefore reports
  // a failure at first, though the gift has been granted.
  interfere(apiClient, 'lose the answer', { to: '/claim' });
  // Looks the mail up by its amount each time, since a reload may put another object in its place.
  const find = () => useMail.getState().mails!.find(({ attachments }) => attachments[0]?.amount === 500)!;
  await claimMail(find());
  expect(toastStore.getState()?.tone).toBe('cinnabar');
  // Polls, because the mail and the balance may be read anew only after claimMail has returned.
  await expect.poll(() => find().claimed).toBe(true);
  await expect.poll(() => balancesOf(useAccount.getState().profile).spirit_stone).toBe(before + 500);
});

test('claimed mails no longer offer a gift, although the list cannot be read again', async () => {
  onTestFinished(forgetMail);
  const { role } = await server.pagePlayer();
  for (const amount of [1, 2, 3])
    sendMail(server.server, role.roleId, {
      category: 'system',
      topic: 'level_reward',
      attachments: [gold(amount)],
    });
  await loadMail();
  const unclaimed = () => useMail.getState().mails!.filter(hasUnclaimed);
  // Only reading fails from here on; the claims still reach the server. The list can thus change
  // only if the page itself marks the mails as claimed.
  interfere(apiClient, 'lose the request', { method: 'GET' });
  await claimMail(unclaimed()[0]!);
  // Of three mails one is claimed, which leaves two for claimAllMails.
  expect(unclaimed()).toHaveLength(2);
  await claimAllMails();
  expect(unclaimed()).toEqual([]);
});

test('a preview mail is kept until it is claimed, and comes back when all are gone', async () => {
  // Opens the page without making a player, which is when the preview mails appear.
  server.openPage();
  await loadMail();
  const welcome = useMail.getState().mails![0]!;
  // Has no effect, since the gift is not yet claimed. The toast below proves it: two mails are
  // cleared, so the welcome mail was still there.
  await deleteMail(welcome);
  await claimMail(welcome);
  await deleteReadMails();
  expect(toast()).toBe('已清理 2 封已读预览仙邮');
  // With nothing left, loading brings both preview mails back.
  await loadMail();
  expect(useMail.getState().mails).toHaveLength(2);
});

test('a calling card keeps only valid entries, its last choice, and the newest entries', () => {
  // The tags hold no text and playTime is a number, so both keep their defaults; of the lanes only
  // 'top' is known.
  const card = overlayCard(loadCallingCard(), { tags: [{}, 7], lanes: ['top', 'sky'], playTime: 3 });
  expect(card).toEqual({ ...loadCallingCard(), lanes: ['top'] });
  // The only lane chosen stays when it is tapped again. With a limit of 2, adding 'top' to 'mid'
  // and 'jungle' pushes out 'mid', the oldest.
  expect([toggled(['top'], 'top', 2), toggled(['mid', 'jungle'], 'top', 2)]).toEqual([
    ['top'],
    ['jungle', 'top'],
  ]);
});

test('a profile keeps what the server accepted and another device has changed, and restores what was refused', async () => {
  await server.pagePlayer();
  const model = new ProfileModel();
  await model.load();
  const callingCard = { playTime: '午间摸鱼上分', tags: ['保护射手'], lanes: ['top'] };
  // Goes past the model, as a change on another device would, so the model's own card is now out
  // of date.
  await apiClient.updateLoadout({ callingCard });
  model.updateCard({ lanes: ['bot'] });
  model.editLooks({ signature: '征战曜岚，曜岚' });
  await model.saveLooks({ avatarFrame: 'epic' });
  // The server refuses this title. The earlier title must show again, while the frame saved just
  // before stays.
  await model.saveLooks({ equippedTitle: 'title_mvp' });
  const profile = model.store.getState();
  expect(profile.looks).toMatchObject({
    avatarFrame: 'epic',
    equippedTitle: '初入仙途',
    signature: '剑指穹沙，穹沙',
  });
  // Only the lanes come from this page. Sending the whole outdated card would have overwritten the
  // play time and the tags.
  expect((await apiClient.getLoadout()).loadout).toEqual({ callingCard: { ...callingCard, lanes: ['bot'] } });
  const heroIds = heroListOf(profile, 'lyra', 8).map(({ hero }) => hero.id);
  // The hero asked for comes first and is not repeated further down, so the eight entries are
  // eight different heroes.
  expect([heroIds[0], new Set(heroIds).size]).toEqual(['lyra', 8]);
});

test('matches against bots give no mastery badge, and every hero shows the games that the history counts', () => {
  const heroIds = UI_HEROES.map(({ id }) => id);
  const profile = {
    ...new ProfileModel().store.getState(),
    stats: { heroes: heroIds.map((heroId, index) => ({ heroId, games: 40 - index, winRate: 50 })) },
    role: { masterySummary: { topHeroes: [{ heroId: heroIds[9], level: 2, masteryPoints: 300 }] } },
  } as unknown as ProfileState;
  // The hero at index n has 40 - n games, so the first six show 40 to 35, at level 1 for want of a
  // mastery entry. The hero at index 9 has one and is listed beyond the limit of 6, with level 2
  // and 40 - 9 = 31 games.
  const list = heroListOf(profile, 'lyra', 6);
  expect(list.map(({ level, games }) => [level, games])).toEqual([
    ...[40, 39, 38, 37, 36, 35].map((games) => [1, games]),
    [2, 31],
  ]);
});

test('a ticket whose reply was lost is not filed again by the retry', async () => {
  await server.pagePlayer();
  const model = new FeedbackModel({ initial: 'bug', initialMatchId: 'm1' });
  expect(model.hasUnsent).toBe(false);
  model.store.setState({ content: 'It broke.' });
  // Taken before the spy steps in, so that the mock can pass the ticket on to the real method.
  const { submitFeedback } = apiClient;
  // The server files the ticket, and only then does the page see an error. The mock works once, so
  // the retry goes through undisturbed.
  vi.spyOn(apiClient, 'submitFeedback').mockImplementationOnce(async (ticket) => {
    await submitFeedback(ticket);
    throw new Error('lost');
  });
  await model.submit();
  expect(model.store.getState()).toMatchObject({ error: '连接失败，请重试。', content: 'It broke.' });
  await model.submit();
  const { list, active } = model.store.getState();
  // The match also checks the length of the list: a ticket filed twice would make it two entries.
  expect(list).toMatchObject([{ id: active, matchId: 'm1' }]);
});

test('a resolved ticket is rated without losing the draft, and reopened only as it was last read', async () => {
  await server.pagePlayer();
  const model = new FeedbackModel({ initial: 'support' });
  const state = model.store.getState;
  model.store.setState({ content: 'Where is my skin?' });
  await model.submit();
  const id = state().active;
  // Writes the status straight into the database, because the player's page has no action that
  // resolves a ticket.
  server.server.db.run(
    "UPDATE tickets SET record = json_set(record, '$.status', 'resolved') WHERE id = ?",
    id,
  );
  model.editDraft(id, ' Still gone ');
  // Rating raises the revision from 1 to 2, and must leave the unsent draft alone.
  await model.update(id, { action: 'rate', revision: 1, rating: 4 });
  expect([state().list[0]?.rating, model.hasUnsent]).toEqual([4, true]);
  // Still names revision 1, from before the rating, and is refused; the same request with revision
  // 2 goes through.
  await model.update(id, { action: 'reopen', revision: 1, text: 'Still gone' });
  expect(state().error).toBe('进度已变化，请刷新工单。');
  await model.update(id, { action: 'reopen', revision: 2, text: 'Still gone' });
  expect(state().list).toMatchObject([{ status: 'open', messages: [{ by: 'staff' }, { reopened: true }] }]);
  // The reopening has sent the draft, though without the spaces around it, so nothing counts as
  // unsent.
  expect(model.hasUnsent).toBe(false);
});
