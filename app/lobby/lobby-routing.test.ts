/*
 * Drives the lobby's message callbacks directly, as the server connection would, and checks what
 * the player then sees: the screen, the open window, the toast and the lobby store. The callbacks
 * work on real stores under a fake clock, with spies in place of single client calls. Many tests
 * play a sequence such as lost line, welcome and state told again, because the routing decides by
 * what it was told before and by how much time has passed. The order of messages is therefore part
 * of what they check.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { askBeforeLeaving } from '#adventure/world-scene/way-out';
import { getDisplayRank, useAccount } from '#app/account/account-model';
import { apiClient } from '#app/account/api-client';
import { useLeftMatch } from '#app/battle/launch/left-match';
import { acceptLocalReadyCheck, quickStartMode } from '#app/battle/launch/local-ready-check';
import { useInscriptions } from '#app/collection/inscriptions/inscription-model';
import { LOBBY_ROUTING as push } from '#app/lobby/lobby-routing';
import { declineReservation, joinPartyByCode, leaveParty, leaveRoom } from '#app/lobby/party-actions';
import { lobbyClient } from '#app/online/link/lobby-client';
import { teamVoice } from '#app/online/voice/team-voice';
import {
  closeChatDrawer,
  noteWhispersSeen,
  openChatDrawer,
  openNewestChat,
  useLobby,
} from '#app/shell/lobby-model';
import { type AppScreen, openPanel, showScreen, useShell } from '#app/shell/shell-model';
import type { SeatRole } from '#core/model/systems';
import type { Friend } from '#shared/account-api/friends';
import type { DraftView } from '#shared/draft/draft-view';
import { DAY_MS } from '#shared/economy/economy-day';
import type {
  CustomRoomView,
  LobbyChatLine,
  MatchStartInfo,
  PartyInvite,
  PartyReservation,
  PartyState,
  QueueStatus,
  ReadyCheck,
} from '#shared/lobby/lobby-records';
import type { ActiveBattleMatch } from '#shared/lobby/running-matches';
import { clearToast, toastStore } from '#ui/layers/toast-store';

const lobby = useLobby.getState;
const screen = () => useShell.getState().screen;
const toast = () => toastStore.getState()?.text;
const PARTY = { members: [] as PartyState['members'] } as PartyState;

// The clock is faked first, because the callbacks set timers and compare times with Date.now().
// The account and inscription stores and the routing's own module variables, such as isTakenOver,
// are not reset here, so a test that changes them has to put them back or allow for it.
beforeEach(() => {
  vi.useFakeTimers();
  useLobby.setState(useLobby.getInitialState());
  showScreen('title');
  clearToast();
});
afterEach(() => vi.useRealTimers());

// The message about the party comes first and closes only the party's own screen. From the ranked
// hall it is the notice that leads to the title, and it spares matches and adventures.
test.each([
  ['party', 'title'],
  ['ranked_hall', 'title'],
  ['stage_mode', 'stage_mode'],
] as const)('being removed from the party on %s leads to %s', (before, after) => {
  showScreen(before);
  push.onParty(null);
  push.onNotice('party_kicked');
  expect(screen()).toBe(after);
});

test("an invitation expires by the server's clock, even if the device's is wrong", () => {
  const serverTime = Date.now() - 3_600_000;
  push.onWelcome({ roleId: '1', accountId: '1', name: '', serverTime });
  // The invitation lasts for expiresAt - Date.now() - clockOffsetMs. With the device an hour
  // ahead, that is -3,540,000 + 3,600,000 = 60,000 ms. Without the offset the delay would be
  // negative and the invitation gone at once.
  push.onPartyInvited({ expiresAt: serverTime + 60_000 } as PartyInvite);
  vi.advanceTimersByTime(59_000);
  expect(lobby().invites).toHaveLength(1);
  vi.advanceTimersByTime(1000);
  expect(lobby().invites).toEqual([]);
});

test("days turn by the server's date, even after its computer has slept", () => {
  const now = Date.now() + DAY_MS;
  push.onWelcome({ roleId: '1', accountId: '1', name: '', serverTime: Date.now(), now });
  expect(lobby()).toMatchObject({ clockOffsetMs: 0, dateOffsetMs: DAY_MS });
  // Without now, the callback falls back to serverTime, so both offsets become one day. The clock
  // stands still between the calls, so exact values can be expected.
  push.onWelcome({ roleId: '1', accountId: '1', name: '', serverTime: now });
  expect(lobby(), 'an older server').toMatchObject({ dateOffsetMs: DAY_MS });
});

test('a toast that explains a change of screen or window stays visible after it', () => {
  useLobby.setState({ party: PARTY });
  push.onDraftEnd('aborted', '阿青');
  // Showing a screen clears the toast, as the last lines of this test prove, so the callback must
  // change the screen first and speak afterwards.
  expect([screen(), toast()]).toEqual(['party', '阿青 退出选人，已自动返回队列']);
  push.onError('信誉不足');
  expect([useShell.getState().panel, toast()]).toEqual(['tribunal', '信誉不足']);
  showScreen('title');
  expect(toast()).toBeUndefined();
});

test.each([
  ['told of again', 'online_draft'],
  ['over meanwhile', 'party'],
  ['never heard of again', 'title'],
])('after a lost line, a draft that is %s leads to %s', (fate, after) => {
  // Each call stores a new onlineDraft object, even for an equal draft. The timers compare by
  // identity, so being told again keeps them from ending it.
  const tellDraft = () => push.onDraft({} as DraftView, 'match_5v5', []);
  useLobby.setState({ party: PARTY });
  tellDraft();
  push.onChat({ channel: 'draft' } as LobbyChatLine);
  push.onDisconnected();
  // The timer set on disconnecting fires after more than 25 and at most 30 seconds, that of the
  // welcome 2 seconds after it. So a draft that is over ends at 25 + 2 = 27 seconds, one never
  // heard of again by 25 + 5 = 30.
  vi.advanceTimersByTime(25_000);
  expect(screen()).toBe('online_draft');
  if (fate !== 'never heard of again')
    push.onWelcome({ roleId: '1', accountId: '1', name: '', serverTime: Date.now() });
  if (fate === 'told of again') tellDraft();
  vi.advanceTimersByTime(fate === 'over meanwhile' ? 2000 : 5000);
  const goesOn = after === 'online_draft';
  expect([screen(), lobby().onlineDraft !== null]).toEqual([after, goesOn]);
  expect(lobby().draftChat).toHaveLength(goesOn ? 1 : 0);
  // A bot may have played and lost the match meanwhile.
  if (fate === 'over meanwhile') expect(toast()).toContain('结果见个人战绩');
});

test.each([
  ['a search that goes on', (queue: QueueStatus) => push.onQueue(queue), undefined],
  [
    'a search that he then ends himself',
    (queue: QueueStatus) => {
      push.onQueue(queue);
      push.onQueue(null);
    },
    undefined,
  ],
  ['a match that was found and missed', () => {}, '断线期间，匹配已结束'],
])('after a lost line, the player reads of %s: %s', (_, tellState, told) => {
  const queue = { modeId: 'match_5v5' } as QueueStatus;
  push.onParty(PARTY);
  push.onQueue(queue);
  // The line is lost twice before it holds.
  for (let time = 0; time < 2; time++) {
    // The second call finds the queue already emptied by the first. The search is still
    // remembered, because disconnecting can raise wasSearching but not lower it.
    push.onDisconnected();
    push.onDisconnected();
    push.onWelcome({ roleId: '1', accountId: '1', name: '', serverTime: Date.now() });
    push.onParty(PARTY);
    if (time === 0) push.onQueue(queue);
    else tellState(queue);
  }
  // Both welcomes have set a timer of 2000 ms and no time has passed between them, so both fire
  // now. If wasSearching is still set, the first tells of it and clears it, which keeps the second
  // silent.
  vi.advanceTimersByTime(2000);
  expect(toast()).toBe(told);
});

test('a draft that goes on in another tab is not called off in this one', () => {
  push.onDraft({} as DraftView, 'match_5v5', []);
  // The takeover empties onlineDraft, so the disconnect after it finds no draft to set a timer
  // for. By 30 seconds the takeover's own toast has gone as well.
  push.onKicked('replaced');
  push.onDisconnected();
  vi.advanceTimersByTime(30_000);
  expect([screen(), toast()]).toEqual(['title', undefined]);
});

test('whoever was cut off for too long reads that the party is gone, whoever leaves it, here or on another device, does not', () => {
  // The three calls below share the routing's flags, so their order matters: the takeover in the
  // first must not silence the second, and the lost line in the second must not make the third
  // speak.
  const loseParty = (isCutOff: boolean, isTakenOver = false) => {
    push.onParty(PARTY);
    showScreen('party');
    if (isTakenOver) push.onKicked('replaced');
    if (isCutOff) push.onDisconnected();
    push.onWelcome({ roleId: '1', accountId: '1', name: '', serverTime: Date.now() });
    push.onParty(null);
    return [screen(), toast()];
  };
  expect(loseParty(true, true)).toEqual(['title', undefined]);
  expect(loseParty(true)).toEqual(['title', '断线期间，你已失去队伍中的位置']);
  expect(loseParty(false)).toEqual(['title', undefined]);
});

test('whoever was cut off while he joined a party still tells it his lanes', () => {
  const setPartyLanes = vi.spyOn(lobbyClient, 'setPartyLanes').mockResolvedValue();
  for (const lanes of [['support'], []] as SeatRole[][]) {
    push.onDisconnected();
    push.onWelcome({ roleId: '1', accountId: '1', name: '', serverTime: Date.now() });
    push.onParty({ members: [{ roleId: '1', lanes }] } as PartyState);
    // The count runs on over both rounds. A seat that has lanes is left alone, and one without any
    // gets the player's wishes, so the total goes from 0 to 1.
    expect(setPartyLanes).toHaveBeenCalledTimes(lanes.length === 0 ? 1 : 0);
  }
  setPartyLanes.mockRestore();
});

test('a party that is left without a connection stays left, unless the player goes back into it', async () => {
  const members = [{ roleId: '1', lanes: ['mid'] }, { roleId: '2' }];
  const left = { partyId: 'p', code: '123456', members } as PartyState;
  const welcome = () => push.onWelcome({ roleId: '1', accountId: '1', name: '', serverTime: Date.now() });
  const send = vi.spyOn(lobbyClient, 'rawSend').mockReturnValue(1);
  const leaveCutOff = async () => {
    push.onParty(left);
    showScreen('party');
    push.onDisconnected();
    await leaveParty();
  };
  await leaveCutOff();
  expect([screen(), lobby().party]).toEqual(['title', null]);
  welcome();
  // Leaving while cut off sends nothing yet. The one message goes out with the welcome, because
  // leftParty is still set.
  expect(send.mock.calls).toEqual([[{ t: 'party.leave', partyId: 'p' }]]);
  // The first answer still names the party that was left, so it is ignored. The null after it
  // clears leftParty, and stays silent because the store holds no party that could have been lost.
  for (const told of [left, null]) push.onParty(told);
  expect([lobby().party, toast()]).toEqual([null, undefined]);

  await leaveCutOff();
  // Going back in by code withdraws the pending leave: the count below stays at 1, and the party
  // told next is accepted.
  await joinPartyByCode(left.code);
  welcome();
  push.onParty(left);
  expect([lobby().party, send.mock.calls.length]).toEqual([left, 1]);
});

test('a room that is left stays left, though the server has not read it yet or the line is just lost', () => {
  const leave = vi.spyOn(lobbyClient, 'leaveCustomRoom').mockReturnValue();
  const returnTo = (room: CustomRoomView | null) => {
    push.onDisconnected();
    push.onWelcome({ roleId: '1', accountId: '1', name: '', serverTime: Date.now() });
    push.onCustomRoom(room, null);
    return [leave.mock.calls.length, lobby().customRoom];
  };
  const room = { roomId: 'r', roomCode: '123456' } as CustomRoomView;
  push.onCustomRoom(room, null);
  expect(returnTo(room)).toEqual([0, room]);
  leaveRoom();
  push.onCustomRoom(room, null);
  expect(lobby().customRoom).toBeNull();
  // One leave came from leaveRoom itself, the second from the welcome, which sends it again while
  // leftRoomId is set.
  expect(returnTo(room)).toEqual([2, null]);
  // Once the server has read it, he can come back.
  push.onCustomRoom(null, null);
  expect(returnTo(room)).toEqual([2, room]);
});

test.each([
  ['a mate who leaves', '2', '阿青 已离开，匹配已结束'],
  ['the leader who leaves', '1', '大师兄 已离开，匹配已结束，房间队长已移交'],
  ['a mate who cancels', undefined, '队友取消了匹配'],
])('the others read that their search was ended by %s', (_, leaver, told) => {
  const party = {
    members: [{ roleId: '1', name: '大师兄' }, { roleId: '2', name: '阿青' }, { roleId: '3' }],
  } as PartyState;
  push.onParty(party);
  push.onQueue({ modeId: 'match_5v5' } as QueueStatus);
  push.onQueue(null);
  // With leaver undefined nobody is filtered out, so the members stay the same and the text can
  // name no one.
  const rest = { ...party, members: party.members.filter(({ roleId }) => roleId !== leaver) };
  push.onParty(rest);
  // This notice comes after the party's news and would replace it in the one toast, so it carries
  // the farewell in front of its own text.
  if (leaver === '1') push.onNotice('party_leader_changed');
  expect(toast()).toBe(told);
  clearToast();
  push.onParty(rest);
  expect(toast()).toBeUndefined();
});

test.each([
  [
    'while this player was cut off',
    () => {
      // Losing the line leaves the party in the store, so the state told after the return can
      // still be compared with it.
      push.onDisconnected();
      push.onWelcome({ roleId: '1', accountId: '1', name: '', serverTime: Date.now() });
    },
    '阿青 已离开队伍',
  ],
  ['and thus their draft', () => push.onDraftEnd('aborted', '阿青', false), '队友 阿青 退出选人，匹配已取消'],
  [
    'as soon as he had joined',
    (before: PartyState, after: PartyState) => {
      push.onParty(after);
      push.onParty(before);
      expect(toast()).toBe('阿青 加入了队伍');
    },
    '阿青 已离开队伍',
  ],
])('the others read who has left their party %s', (_, leave, told) => {
  const me = { roleId: '1', lanes: ['mid'] };
  const before = { partyId: 'p', members: [me, { roleId: '2', name: '阿青' }] } as PartyState;
  const after = { partyId: 'p', members: [me] } as PartyState;
  push.onParty(before);
  leave(before, after);
  // After a draft that he ended, this message must not replace the longer text with a plain
  // farewell, so his departure counts as told.
  push.onParty(after);
  expect(toast()).toBe(told);
});

test.each([
  ['the leader', '1', [undefined, '大家都已准备就绪，等你开局', undefined]],
  ['no other member', '2', [undefined, undefined, undefined]],
])('%s reads, where he does not see it, that all others are ready', (_, leaderRoleId, told) => {
  useLobby.setState({ roleId: '1' });
  // The members are listed as 3, 2, 1, so 0 ready means nobody, 2 means both others, and 3
  // includes the player himself. The party stays in the store between rounds.
  const read = [0, 2, 3].map((readyCount) => {
    const members = ['3', '2', '1'].map((roleId, index) => ({
      roleId,
      lanes: ['mid'],
      ready: index < readyCount,
    }));
    clearToast();
    push.onParty({ partyId: 'p', leaderRoleId, members } as unknown as PartyState);
    return toast();
  });
  expect(read).toEqual(told);
});

test.each([
  ['the party is gone', () => push.onParty(null)],
  ['he plays on in another tab', () => push.onKicked('replaced')],
])('whoever talks to the party goes on in the lobby, until %s', async (_, end) => {
  push.onParty(PARTY);
  showScreen('party');
  await teamVoice.setMode('listen', 'party');
  for (const screen of ['title', 'ranked_hall'] as const) showScreen(screen);
  expect(teamVoice.getSnapshot().connected).toBe(true);
  end();
  expect(teamVoice.getSnapshot().connected).toBe(false);
});

test('who waits for the next match is announced until both are in one party, also beside others', () => {
  const [reservation, other] = ['2', '3'].map((fromRoleId) => ({ fromRoleId }) as PartyReservation);
  for (const asked of [other, reservation]) push.onPartyReserved(asked!);
  // The party now holds role 2, which removes his request and keeps that of role 3. His repeated
  // request is then ignored, because he is already with the player.
  push.onParty({ members: [{ roleId: '2' }] } as PartyState);
  push.onPartyReserved(reservation!);
  expect(lobby().reservations).toEqual([other]);
});

test('whoever declines one of two mates who wait for his next match can still join the other', () => {
  const decline = vi.spyOn(lobbyClient, 'declinePartyInvite').mockResolvedValue();
  const mates = ['2', '3'].map((fromRoleId) => ({ fromRoleId, partyId: 'p' }) as PartyReservation);
  for (const mate of mates) push.onPartyReserved(mate);
  // Both requests share one partyId. Declining the first sends nothing while the other mate still
  // waits, and declining the second sends the one message.
  const told = mates.map((mate) => {
    declineReservation(mate);
    return decline.mock.calls.length;
  });
  expect(told).toEqual([0, 1]);
  decline.mockRestore();
});

test('of the attempts to reconnect, only the first is told', () => {
  push.onReconnecting(1);
  expect(toast()).toContain('自动重连');
  clearToast();
  push.onReconnecting(2);
  expect(toast()).toBeUndefined();
});

test('after a lost line, open windows load again, because nobody told them of changes', () => {
  const reasons = () => {
    const { social, sectChanges, tribunalVerdicts } = useAccount.getState().badges;
    return [social, sectChanges, tribunalVerdicts];
  };
  const before = reasons();
  push.onDisconnected();
  push.onWelcome({ roleId: '1', accountId: '1', name: '', serverTime: Date.now() });
  expect(reasons()).toEqual(before.map((count) => count + 1));
});

test('chats keep their last lines, count what the drawer does not show, and open at what the party said', () => {
  openChatDrawer('world');
  for (let line = 0; line < 200; line++) {
    for (const channel of ['party', 'world', 'sect', 'custom']) push.onChat({ channel } as LobbyChatLine);
  }
  const { partyChat, worldChat, unreadChat } = lobby();
  expect([partyChat.length, worldChat.length]).toEqual([41, 151]);
  expect(unreadChat).toEqual({ party: 200, world: 0, sect: 200 });
  openNewestChat();
  expect(lobby().chatDrawer.channel).toBe('party');
});

test('whispers of others count as unread until they are read, there or in the drawer', () => {
  const hear = (fromRoleId: string) => push.onChat({ channel: 'private', fromRoleId } as LobbyChatLine);
  for (const writer of ['1', '2', lobby().roleId]) hear(writer);
  expect(lobby().unreadChat.private).toBe(2);
  noteWhispersSeen('1');
  expect(lobby().unreadChat.private).toBe(1);
  openChatDrawer('private', '1');
  expect(lobby().unreadChat.private).toBe(1);
  for (const writer of ['1', '2']) hear(writer);
  // One entry for each unread line, not for each writer: role 2's older line and his new one. Role
  // 1 is on view, so he adds none.
  expect(lobby().unreadWhisperers).toEqual(['2', '2']);
  openChatDrawer('private', '');
  hear('2');
  expect([lobby().unreadChat.private, toast()]).toEqual([0, undefined]);
});

test("in an adventure, a friend's whispers are told once, one by one, and only after anything at stake", () => {
  showScreen('open_world');
  useAccount.setState({ friends: [{ roleId: '1' } as Friend] });
  const hear = (text: string, fromRoleId = '1') =>
    push.onChat({ id: text, channel: 'private', fromRoleId, fromName: '阿青', text } as LobbyChatLine);
  hear('在吗');
  expect(toast()).toBe('【密语】阿青：在吗');
  clearToast();
  hear('在吗');
  hear('买吗', 'stranger');
  const end = askBeforeLeaving(vi.fn(), () => '本次挑战不作结算。');
  hear('来吗');
  hear('快来');
  // The first line leaves the queue after 3 seconds. From then on the stake is checked once a
  // second, and the two new lines wait.
  vi.advanceTimersByTime(10_000);
  expect(toast()).toBeUndefined();
  end();
  // The next check falls at 11 seconds and shows the first waiting line. Each line takes 3
  // seconds, so the other follows at 14, and the queue is empty at 17.
  vi.advanceTimersByTime(1000);
  expect(toast()).toBe('【密语】阿青：来吗');
  vi.advanceTimersByTime(3000);
  expect(toast()).toBe('【密语】阿青：快来');
  vi.advanceTimersByTime(3000);
  expect(toast()).toBeUndefined();
  useAccount.setState({ friends: [] });
});

test("the lobby's chat line opens with its writer, or with everybody while others are unread, too", () => {
  const openAfter = (...writers: string[]) => {
    closeChatDrawer();
    for (const fromRoleId of writers) push.onChat({ channel: 'private', fromRoleId } as LobbyChatLine);
    openNewestChat();
    return lobby().chatDrawer.partnerId;
  };
  // The order counts: the first opening shows everybody and so reads role 1's line too, which
  // leaves role 2 as the only unread writer for the second.
  expect([openAfter('1', '2'), openAfter('2', '2')]).toEqual(['', '2']);
});

test('without a rank of its own the account shows that of its party seat, completed', () => {
  push.onParty({
    members: [{ roleId: lobby().roleId, lanes: ['mid'], rank: { tierId: 'unknown', placementGames: 3 } }],
  } as PartyState);
  // A tier that isn't known falls back to index 0, and three placement games played leave two. The
  // seat gives no cap, so that is filled in.
  expect(getDisplayRank()).toMatchObject({
    tierIndex: 0,
    tierName: '凡尘',
    placementLeft: 2,
    courageCap: 100,
  });
});

test('bots accept two at a time, and wait eighteen seconds for the player', () => {
  quickStartMode('classic_5v5');
  const accepted = Array.from(
    { length: 6 },
    () => vi.advanceTimersByTime(340) && lobby().localReadyCheck?.accepted,
  );
  // Ten seats hold nine bots, so the fifth step adds the last one, 8 + 1 = 9, and the player's own
  // seat stays open.
  expect(accepted).toEqual([2, 4, 6, 8, 9, 9]);
  // Six steps of 340 ms took 2040 ms, so this leads to 18,240 ms, just past the limit.
  vi.advanceTimersByTime(16_200);
  expect([lobby().localReadyCheck, screen(), toast()]).toEqual([
    null,
    'title',
    '确认超时，已退出本次匹配队列',
  ]);
});

test('whoever was cut off in his room and began a trial is not taken out of it by the match of the room', () => {
  useLobby.setState({ customRoom: {} as CustomRoomView });
  const isTakenFrom = (place: AppScreen) => {
    showScreen(place);
    push.onMatchStart({ matchId: 'm', roster: [] as MatchStartInfo['roster'] } as MatchStartInfo);
    const isCalled = lobby().matchStart !== null;
    useLobby.setState({ matchStart: null });
    return isCalled;
  };
  quickStartMode('classic_5v5');
  expect([isTakenFrom('stage_mode'), isTakenFrom('title')]).toEqual([false, true]);
  // Its draft would take him out of the match of the room.
  expect(lobby().localReadyCheck, 'the call to a match against bots').toBeNull();
});

test.each([
  ['title', { team: 'blue', payout: { gold: 90, jade: 0 } }, '你的对局以胜利结束 · +90 金币'],
  ['title', { team: 'red', unpaidFor: 'absence' }, '你的对局以失败结束 · 挂机或离场过久，没有奖励'],
  [
    'title',
    { team: 'red', lpDelta: -25, rankMove: { event: 'demoted', rank: { tierId: 'zhuji', division: 4 } } },
    '你的对局以失败结束 · 降级 · 筑基 IV -25 LP',
  ],
  ['title', undefined, '你的对局已结束'],
  ['stage_mode', { team: 'blue' }, undefined],
] as const)('on %s, whoever has left a match that blue wins, as %o, reads %s', async (place, me, told) => {
  const match = me && { winner: 'blue', players: [{ isMe: true, ...me }] };
  const detail = vi.spyOn(apiClient, 'matchDetail').mockResolvedValue({ match } as never);
  useLeftMatch.setState({ match: { matchId: 'm' } as ActiveBattleMatch });
  showScreen(place);
  // The end of another match must neither ask for details nor forget the one he left. For his own,
  // the ids are compared before noteMatchEnd drops the match, or the outcome would go untold.
  for (const matchId of ['another', 'm']) push.onMatchEnd(matchId);
  await vi.advanceTimersByTimeAsync(0);
  expect([detail.mock.calls, toast()]).toEqual([[['m']], told]);
  expect(useLeftMatch.getState().match, 'he could return to').toBeNull();
  detail.mockRestore();
});

test('a match with people ends the call to one against bots, and its draft is not hidden by a window', () => {
  quickStartMode('classic_5v5');
  push.onReady({ proposalId: 'online' } as ReadyCheck);
  expect(lobby().readyCheck).toMatchObject({ proposalId: 'online' });
  openPanel('store');
  push.onDraft({} as DraftView, 'match_5v5', []);
  expect(useShell.getState().panel).toBeNull();
  // Longer than a call against bots waits. Had that call gone on, its timeout would have led to
  // the title with a toast.
  vi.advanceTimersByTime(20_000);
  expect([lobby().localReadyCheck, screen(), toast()]).toEqual([null, 'online_draft', undefined]);
});

test('whoever is called into a draft while he changes rune pages reads that the saved ones count', () => {
  openPanel('runes');
  // A lastSaved that isn't null marks unsaved changes. It is set back to null below, since
  // beforeEach doesn't reset this store.
  useInscriptions.setState(({ store }) => ({ lastSaved: store }));
  push.onDraft({} as DraftView, 'match_5v5', []);
  useInscriptions.setState({ lastSaved: null });
  expect([useShell.getState().panel, toast()]).toEqual([null, expect.stringContaining('使用已保存的铭文页')]);
});

test('once the player accepts, all bots do, and the draft begins', () => {
  quickStartMode('classic_3v3', 'ranked_bp');
  acceptLocalReadyCheck();
  // Two at a time, the five bots would need three steps. Once the player has accepted, one step is
  // enough, and the next opens the draft.
  vi.advanceTimersByTime(340);
  expect(lobby().localReadyCheck).toMatchObject({ modeId: 'ranked_3v3', accepted: 6, total: 6 });
  vi.advanceTimersByTime(340);
  expect([screen(), lobby().localMatch]).toEqual(['draft', { modeId: 'classic_3v3', isRankedBp: true }]);
});
