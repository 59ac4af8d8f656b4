/*
 * Runs the page's lobby code against a test server in the same process, and compares what the page
 * shows with what the server keeps. The server, one friend and the page's own player are started
 * once and shared, so each test has to leave party, room and screen in a state that the next can
 * use. Requests go out through the page's actions or through the lines of other players. News
 * comes unasked, so checks on it poll, while one more request on the same line shows that the
 * earlier ones have been answered.
 */
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { askBeforeLeaving } from '#adventure/world-scene/way-out';
import { apiClient } from '#app/account/api-client';
import { ApiError } from '#app/account/api-error';
import { type BattleResult, useBattle } from '#app/battle/battle-model';
import { launchBattle } from '#app/battle/launch/launch-battle';
import { quickStartMode } from '#app/battle/launch/local-ready-check';
import { ensureLobbyClient } from '#app/lobby/ensure-lobby-client';
import { LOBBY_ROUTING } from '#app/lobby/lobby-routing';
import { toggleLane } from '#app/lobby/party/party-rules';
import {
  acceptPartyInvite,
  declineInvite,
  declineReservation,
  enterPartyMode,
  enterRoom,
  inviteFriend,
  inviteOrBook,
  joinPartyByCode,
  leaveParty,
  openParty,
  presenceOf,
  updatePartyMember,
  wishForLanes,
} from '#app/lobby/party-actions';
import { lobbyClient } from '#app/online/link/lobby-client';
import { closeChatDrawer, openChatDrawer, useLobby } from '#app/shell/lobby-model';
import { selectHero, useSelections } from '#app/shell/selections-model';
import { closePanel, openPanel, showScreen, useShell } from '#app/shell/shell-model';
import type { SeatRole } from '#core/model/systems';
import { takeAttendance } from '#server/lobby/attendance';
import { leaveRoom } from '#server/lobby/company';
import { lobbyOf, statusOf } from '#server/lobby/lobby';
import { befriend, recordMatch } from '#server/testing/acquaintances';
import { enterLobby, type LobbyPlayer } from '#server/testing/lobby-player';
import { startTestServer, type TestPlayer, type TestServer } from '#server/testing/test-server';
import { enterOpenWorld } from '#server/testing/world-traveller';
import type { PartyInvite, PartyReservation } from '#shared/lobby/lobby-records';
import { toastStore } from '#ui/layers/toast-store';

/**
 * The friend has a lobby line of his own. The player is the account of this page and speaks
 * through the shared lobbyClient.
 */
let server: TestServer;
let friend: LobbyPlayer;
let player: TestPlayer;

beforeAll(async () => {
  server = await startTestServer();
  friend = await enterLobby(server);
  player = await server.pagePlayer();
  showScreen('title');
  ensureLobbyClient();
});
afterAll(async () => {
  for (const lobby of [friend.lobby, lobbyClient]) lobby.disconnect();
  await server.close();
});

/**
 * Each entry begins one way to pass the time, and its name is what the tests below collect. The
 * results are a bot match with an empty result put in, which is enough for it to count as over.
 */
const PASTIMES = {
  trial: () => showScreen('stage_mode'),
  botMatch: () => launchBattle({ kind: 'local', modeId: 'classic_5v5' }),
  results: () => {
    launchBattle({ kind: 'local', modeId: 'classic_5v5' });
    useBattle.setState({ result: {} as BattleResult });
  },
  training: () => {
    quickStartMode('training');
    launchBattle({ kind: 'local', modeId: 'training' });
  },
  exhibition: () => launchBattle({ kind: 'local', modeId: 'classic_5v5', spectate: true }),
};

// Begins each pastime, cuts the line and lets the ping open a new one. The status is then read on
// the server, so the page must have told it again after the loss.
test('friends see who fights bots, also after a lost line, but can invite whoever only passes the time', async () => {
  const seenInMatch: string[] = [];
  for (const [name, begin] of Object.entries(PASTIMES)) {
    begin();
    lobbyClient.disconnect();
    // Requests are answered in order.
    await lobbyClient.call({ t: 'ping', at: 0 });
    if (statusOf(lobbyOf(server.server).players.get(player.role.roleId)!) === 'in_match')
      seenInMatch.push(name);
    // Ends the pastime, so the next one begins from the lobby.
    showScreen('title');
  }
  expect(seenInMatch).toEqual(['botMatch']);
});

test('whoever opens something in the lobby is out of his match, even if the app never tells that it has ended', async () => {
  // Stands in for the native app. As startBattle returns true, the battle is not run by the page,
  // which goes back to the title while the server still counts the player as in a match.
  vi.stubGlobal('__QIONGSHA_NATIVE__', { startBattle: () => true, platform: 'android' });
  const status = () => statusOf(lobbyOf(server.server).players.get(player.role.roleId)!);
  showScreen('draft');
  launchBattle({ kind: 'local', modeId: 'classic_5v5', localHeroId: 'lyra' });
  await vi.waitFor(() => expect([useShell.getState().screen, status()]).toEqual(['title', 'in_match']));
  // Nobody reports the end of the battle here. Opening a panel has to be enough to put the player
  // online again.
  openPanel('rooms');
  closePanel();
  await vi.waitFor(() => expect(status()).toBe('online'));
  vi.unstubAllGlobals();
});

test('a room shows who could begin at once, and whoever comes back is as ready as he was', async () => {
  // The update changes nothing and only waits for the answers before it. A tick needs both: ready,
  // and not away.
  const isTicked = async () => {
    // Requests are answered in order.
    await lobbyClient.updateCustomMember({});
    const { customRoom, roleId } = useLobby.getState();
    const { ready, away } = customRoom!.members.find(({ playerId }) => playerId === roleId)!;
    return ready && !away;
  };
  // Collects the pastimes during which the player still counts as ready, and checks after each
  // that the tick is back on the title screen.
  const tickedDuring = async () => {
    const ticked: string[] = [];
    for (const [name, begin] of Object.entries(PASTIMES)) {
      begin();
      if (await isTicked()) ticked.push(name);
      showScreen('title');
      expect(await isTicked(), `after the ${name}`).toBe(true);
    }
    return ticked;
  };
  const host = await enterLobby(server);
  await host.lobby.createCustomRoom('1v1', 'match');
  await lobbyClient.joinCustomRoom((await host.hears('onCustomRoom'))[0]!.roomCode);
  // While the host fights bots, inviting him tells that he is already in the room and busy. The
  // empty setPlaying frees him again.
  await host.lobby.setPlaying('bots');
  await inviteFriend(host.roleId, '阿青');
  expect(toastStore.getState()?.text).toBe('阿青 已经加入了 · 对局中');
  await host.lobby.setPlaying();
  // On a slow line, the answer only comes after the player has begun something else.
  void updatePartyMember({ ready: true });
  // The trial and the bot match are missing from the list: during these two the player cannot
  // begin at once, although his ready mark is kept.
  expect(await tickedDuring()).toEqual(['results', 'training', 'exhibition']);

  // The player is away in a trial when the host starts, so the match begins without him, and he is
  // ready again once he is back.
  PASTIMES.trial();
  await host.lobby.startCustomRoom(true);
  await vi.waitFor(() => expect(toastStore.getState()?.text).toBe('房主已开局，这一局没有等你'));
  showScreen('title');
  expect(await isTicked()).toBe(true);
  // A server that refuses setPlaying cannot be told that the player is away. His tick has to go
  // all the same.
  const olderServer = vi.spyOn(lobbyClient, 'setPlaying').mockRejectedValue(ApiError.named('BAD_REQUEST', 0));
  PASTIMES.trial();
  await vi.waitFor(async () => expect(await isTicked()).toBe(false));
  olderServer.mockRestore();
  showScreen('title');
  host.lobby.disconnect();
  lobbyClient.leaveCustomRoom();

  // The same pastimes again, this time with the player as host of his own room.
  await lobbyClient.createCustomRoom('1v1', 'match');
  expect(await tickedDuring(), 'the host').toEqual(['results', 'training', 'exhibition']);
  lobbyClient.leaveCustomRoom();
  // Leaving is not awaited, so the test waits until the room is gone and cannot spill into the
  // next.
  await vi.waitFor(() => expect(useLobby.getState().customRoom).toBeNull());
});

/** For longer than his place is kept. */
async function cutOff(roleId: string): Promise<void> {
  const lobby = lobbyOf(server.server);
  const seat = lobby.players.get(roleId)!;
  // Breaks the connection without a goodbye, and waits until the server has noticed before the
  // clock moves.
  seat.line!.socket.terminate();
  await vi.waitFor(() => expect(seat.line).toBeUndefined());
  server.server.clock.advance(39_000);
  // The clock is shared with later tests, so the 39 seconds are taken back when the test ends.
  // Attendance is taken by hand, as moving the clock is not relied on to do it.
  onTestFinished(() => server.server.clock.advance(-39_000));
  takeAttendance(lobby);
}

test('a host who was cut off has his room and his hero again, and whoever stands in for him reads so', async () => {
  const reads = (text: string) => vi.waitFor(() => expect(toastStore.getState()?.text).toBe(text));
  const { roleId } = player.role;
  await lobbyClient.createCustomRoom('3v3', 'match');
  await friend.lobby.joinCustomRoom(useLobby.getState().customRoom!.roomCode);
  // Values that can be recognised when he comes back.
  await updatePartyMember({ team: 'red', heroId: 'lyra' });
  await cutOff(roleId);
  // The player is now second in the list, behind the friend who stayed, and yet he is the host
  // again, with his team and hero.
  const seats = [{ team: 'red' }, { playerId: roleId, team: 'red', heroId: 'lyra' }];
  await vi.waitFor(() =>
    expect(useLobby.getState().customRoom).toMatchObject({ hostId: roleId, members: seats }),
  );

  await friend.lobby.createCustomRoom('1v1', 'match');
  // The friend has also heard of the 3v3 room, so the news is searched for the new one.
  const [room] = await friend.hears('onCustomRoom', (room) => room?.mapMode === '1v1');
  await lobbyClient.joinCustomRoom(room!.roomCode);
  await cutOff(friend.roleId);
  await reads('原房主已离开，现在由你开局');
  await friend.lobby.joinCustomRoom(room!.roomCode);
  await reads('原房主已回来，下一局由其开局');
  await cutOff(roleId);
  // With the friend gone from the room as well, the player finds no place to return to and is told
  // so.
  leaveRoom(lobbyOf(server.server).players.get(friend.roleId)!);
  await reads('断线期间，你已失去房间中的位置');
});

test('whoever accepts an invitation while he is cut off from his room is not taken back there', async () => {
  const host = await enterLobby(server);
  await lobbyClient.createCustomRoom('3v3', 'match');
  await friend.lobby.joinCustomRoom(useLobby.getState().customRoom!.roomCode);
  await host.lobby.createParty('match_5v5');
  await host.lobby.inviteToParty(player.role.roleId);
  // The rejected promise makes waitFor try again until the invitation has arrived.
  const invite = await vi.waitFor(() => useLobby.getState().invites[0] ?? Promise.reject());
  // From here, two places compete for the player: the room he was cut off from and the party he is
  // invited to.
  await cutOff(player.role.roleId);
  await acceptPartyInvite(invite);
  // Requests are answered in order.
  await lobbyClient.setPartyReady(true);
  // The two are the host and the player. Going back to the room would have taken him out of the
  // party.
  expect(useLobby.getState().party?.members).toHaveLength(2);
  await leaveParty();
  host.lobby.disconnect();
});

test('a code leads to its party or room, wherever it is typed', async () => {
  // A player is in a party or in a room, so one field can hold the code of either.
  const shown = () => {
    const { screen, panel } = useShell.getState();
    const { party, customRoom } = useLobby.getState();
    return { screen, panel, code: party?.code ?? customRoom?.roomCode };
  };
  await friend.lobby.createCustomRoom('1v1', 'match');
  const [room] = await friend.hears('onCustomRoom', (room) => room);
  // He has a party of his own at first, and joining by code has to take him out of it. The hero is
  // selected before joining, since the room should receive it.
  await openParty();
  selectHero('lyra');
  // The code of a room, given where a party is expected, opens the rooms panel.
  await joinPartyByCode(room!.roomCode);
  expect(shown()).toEqual({ screen: 'title', panel: 'rooms', code: room!.roomCode });
  expect(useLobby.getState().customRoom!.members[1]!.heroId).toBe('lyra');
  // A 1v1 room is full with two members, so the third is refused.
  const late = await enterLobby(server);
  await expect(late.lobby.joinPartyByCode(room!.roomCode)).rejects.toThrow('房间已满');
  late.lobby.disconnect();
  lobbyClient.leaveCustomRoom();

  await friend.lobby.createParty('match_5v5');
  const [party] = await friend.hears('onParty', (party) => party);
  // The other way round: the code of a party, given where a room is expected, leads to the party
  // screen.
  await enterRoom(lobbyClient.joinCustomRoom(party!.code));
  expect(shown()).toEqual({ screen: 'party', panel: null, code: party!.code });
  await expect(lobbyClient.joinCustomRoom('1')).rejects.toThrow('当前大区没有这个房间');
});

test('a late answer about a party does not end the match or trial that the player has begun meanwhile', async () => {
  // The request is already under way when it is passed in, so begin runs before its answer
  // arrives.
  const screenAfter = async (answer: Promise<unknown>, begin: () => void) => {
    begin();
    await answer;
    return useShell.getState().screen;
  };
  const beginMatch = () => showScreen('battle');
  await lobbyClient.leaveParty();
  showScreen('title');
  expect(await screenAfter(openParty(), beginMatch)).toBe('battle');
  showScreen('party');
  expect(await screenAfter(leaveParty(), beginMatch)).toBe('battle');
  // "Play again", pressed on the results after an invitation was accepted there.
  PASTIMES.botMatch();
  expect(await screenAfter(openParty(), PASTIMES.botMatch)).toBe('battle');
  await lobbyClient.leaveParty();

  showScreen('stage_mode');
  // Does nothing until the trial has begun; then it holds the function that lifts the question
  // asked before leaving.
  let endTrial = () => {};
  const beginTrial = () => {
    endTrial = askBeforeLeaving(
      () => {},
      () => '已消耗的仙露不会返还。',
    );
  };
  // The trial has no screen of its own to tell it by: it is the open question that keeps the late
  // answer from moving the player.
  expect(await screenAfter(openParty(), beginTrial)).toBe('stage_mode');
  endTrial();
  await leaveParty();
  // The counterpart: with nothing begun in between, the same answer does open the party screen.
  expect(await screenAfter(openParty(), () => {})).toBe('party');
  showScreen('title');
});

test('a leader who chooses another mode leads his party there, until he leaves it', async () => {
  await openParty();
  showScreen('title');
  // The party was founded in another mode and the player is on the title, so both screen and mode
  // have to change.
  await enterPartyMode('match_3v3');
  expect([useShell.getState().screen, useLobby.getState().party?.modeId]).toEqual(['party', 'match_3v3']);
  await leaveParty();
  expect(lobbyOf(server.server).players.get(player.role.roleId)!.party).toBeUndefined();
});

// Pressing a lane toggles it in the list the party shows. Lanes that the player never chose are
// replaced by the first press; chosen ones are added to.
test('the first lane that a player presses replaces the usual ones, but none that was chosen before a reload', async () => {
  await openParty();
  const myLanes = () => useLobby.getState().party!.members[0]!.lanes;
  const lanesAfter = async (pressed: SeatRole) => {
    wishForLanes(toggleLane(myLanes(), pressed));
    // Requests are answered in order.
    await lobbyClient.setPartyReady(false);
    return myLanes();
  };
  expect(await lanesAfter('jungle')).toEqual(['jungle']);
  // Clears what the page remembers, as a reload does. The server still has jungle, so bot joins it
  // and does not replace it.
  useSelections.setState(useSelections.getInitialState());
  expect(await lanesAfter('bot')).toEqual(['jungle', 'bot']);
  // On a slow line, both are pressed before the first answer, and what the server has told before arrives in between.
  const { party } = useLobby.getState();
  // Plays the party as it was before the next presses, with jungle and bot, as if the server had
  // just sent it.
  const hearOldLanes = () => LOBBY_ROUTING.onParty(structuredClone(party));
  // Had the old lanes counted in between, support would have been added to them and mid would be
  // lost.
  wishForLanes(toggleLane(myLanes(), 'mid'));
  hearOldLanes();
  expect(await lanesAfter('support')).toEqual(['mid', 'support']);
  // Once the presses have been answered, the server's word counts again, even if it differs from
  // what was pressed.
  hearOldLanes();
  expect(myLanes()).toEqual(['jungle', 'bot']);
  await leaveParty();
  await openParty();
  // The new party starts with the lanes that were pressed last, not with those heard last.
  expect(myLanes(), 'in his next party').toEqual(['mid', 'support']);
});

test('whoever declines the next match with a friend is not asked again, and stays at the device he has changed to', async () => {
  // Questions that the server has open for this player. Declining must remove the entry, or he
  // could be asked again.
  const { questions } = lobbyOf(server.server).players.get(player.role.roleId)!;
  const reserved = async () => {
    await friend.lobby.reserveFriend(player.role.roleId);
    return vi.waitFor(() => useLobby.getState().reservations[0] ?? Promise.reject());
  };
  declineReservation(await reserved());
  await vi.waitFor(() => expect(questions.size).toBe(0));

  // This reservation is fetched before the player changes devices and declined after it, when the
  // page's line is closed.
  const late = await reserved();
  const other = await enterLobby(server, player);
  await vi.waitFor(() => expect(useLobby.getState().line).toBe('closed'));
  declineReservation(late);
  // A connection that should not happen cannot be waited for, so the test leaves it some time to
  // show. It would have thrown the other device out.
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect(other.heard('onKicked')).toEqual([]);
  other.lobby.disconnect();
  // The following tests need the page's line again.
  await lobbyClient.connect();
});

test.each([
  ['opens his party', openParty],
  [
    'enters the code of another party',
    async () => {
      // The code leads nowhere at once and is kept as wanted. It is cleared here so that it cannot
      // act in a later test.
      await joinPartyByCode('000000');
      expect(useLobby.getState().wantedPartyCode).toBe('000000');
      useLobby.setState({ wantedPartyCode: null });
    },
  ],
])('whoever joins a friend on another device and then %s here stays with the friend', async (_, press) => {
  await openParty();
  await friend.lobby.createParty('match_5v5');
  // Signing in as the same player elsewhere closes the line of this page. The party with the
  // friend is then joined on that device only.
  const other = await enterLobby(server, player);
  await vi.waitFor(() => expect(useLobby.getState().line).toBe('closed'));
  await friend.lobby.inviteToParty(player.role.roleId);
  await other.lobby.acceptPartyInvite((await other.hears('onPartyInvited'))[0].partyId);
  // Either press brings the page back to the lobby, where it has to find the friend's party and
  // not replace it.
  await press();
  expect(useLobby.getState().party?.members).toHaveLength(2);
  await friend.lobby.leaveParty();
});

test('whoever accepts the invitation of a friend who has just accepted his own is with him, and reads a refusal only if he is not', async () => {
  await friend.lobby.createParty('match_5v5');
  await friend.lobby.inviteToParty(player.role.roleId);
  // Kept for later: by the time it is accepted, the friend has already come over to the player's
  // party.
  const invite = await vi.waitFor(() => useLobby.getState().invites[0] ?? Promise.reject());
  await leaveParty();
  // Without a party, the invitation founds one.
  await inviteFriend(friend.roleId, '阿青');
  expect(toastStore.getState()?.text).toBe('已向 阿青 发送 5V5 仙阵开黑邀请');
  await friend.lobby.acceptPartyInvite((await friend.hears('onPartyInvited'))[0].partyId);
  openPanel('social');
  // The friend's old party is no longer there to be joined, but the two are together, so this
  // counts as success. The open social panel closes and the party is shown.
  expect(await acceptPartyInvite(invite)).toBe(true);
  expect(useLobby.getState().party!.members).toHaveLength(2);
  expect(useShell.getState()).toMatchObject({ screen: 'party', panel: null });
  await friend.lobby.leaveParty();
  // Now the friend is gone, so the refusal counts and its text is shown.
  expect(await acceptPartyInvite({ ...invite, partyId: 'gone' })).toBe(false);
  expect(toastStore.getState()?.text).toBe('当前大区没有这支队伍');
});

test('friends who want to fight each other read where the other has gone, and meet in a room, whoever invites', async () => {
  // The server only lets players ask others a few times in a row, which earlier tests have done.
  server.server.clock.advance(10_000);
  onTestFinished(() => server.server.clock.advance(-10_000));
  const { name } = friend.role;
  const invited = () => vi.waitFor(() => useLobby.getState().invites[0] ?? Promise.reject());
  const members = () => useLobby.getState().customRoom?.members.length;
  await friend.lobby.createParty('match_5v5');
  await friend.lobby.inviteToParty(player.role.roleId);
  await acceptPartyInvite(await invited());
  // Opening a room takes the friend out of the party, and the player left behind reads where he
  // went and that he now leads.
  await friend.lobby.createCustomRoom('1v1', 'match');
  await vi.waitFor(() => expect(toastStore.getState()?.text).toBe(`${name} 去了自定义房间，房间队长已移交`));
  await friend.lobby.inviteToParty(player.role.roleId);
  const invite = await invited();
  // An invitation into a room looks like one into a party, with 'custom' as its mode. A 1v1 room
  // has one member so far and holds two.
  expect(invite).toMatchObject({ modeId: 'custom', memberCount: 1, maxSize: 2 });
  // Accepting has to lead out of the trial and into the rooms panel.
  PASTIMES.trial();
  await acceptPartyInvite(invite);
  expect([members(), useLobby.getState().invites]).toEqual([2, []]);
  expect(useShell.getState()).toMatchObject({ screen: 'title', panel: 'rooms' });
  lobbyClient.leaveCustomRoom();
  // A booking is accepted by the same function and also leads into the friend's room.
  await friend.lobby.reserveFriend(player.role.roleId);
  await acceptPartyInvite(await vi.waitFor(() => useLobby.getState().reservations[0] ?? Promise.reject()));
  expect([members(), useLobby.getState().reservations]).toEqual([2, []]);

  // The next evening, he has booked her match before she opens the room.
  friend.lobby.leaveCustomRoom();
  await friend.lobby.reserveFriend(player.role.roleId);
  await enterRoom(lobbyClient.createCustomRoom('1v1', 'match'));
  // Opening a room does not use up the friend's booking. It goes only when the two have met there.
  expect(useLobby.getState().reservations).toHaveLength(1);
  expect(await inviteFriend(friend.roleId, name)).toBe(true);
  const [{ partyId }] = await friend.hears('onPartyInvited', ({ modeId }) => modeId === 'custom');
  await friend.lobby.acceptPartyInvite(partyId);
  await vi.waitFor(() => expect([members(), useLobby.getState().reservations]).toEqual([2, []]));
  // The friend is in the room by now, so no second invitation is sent.
  expect(await inviteFriend(friend.roleId, name)).toBe(false);
  expect(toastStore.getState()?.text).toBe(`${name} 已经加入了`);
  // Nobody is offered a room that its host has left.
  const late = await enterLobby(server);
  friend.lobby.leaveCustomRoom();
  await vi.waitFor(() => expect(members()).toBe(1));
  // The offer belongs to the room. When its last member leaves, the invited player gets a notice
  // with the same id, so the offer can be withdrawn.
  await lobbyClient.inviteToParty(late.roleId);
  const [offer] = await late.hears('onPartyInvited');
  lobbyClient.leaveCustomRoom();
  await late.hears('onNotice', (_, params) => params?.partyId === offer.partyId);
  late.lobby.disconnect();
  await vi.waitFor(() => expect(useLobby.getState().customRoom).toBeNull());
});

test('what a friend writes is announced on the other device, too, until it is read on one', async () => {
  const { roleId } = player.role;
  // Sends one line and waits until the page has it, so the next step cannot overtake it.
  const hear = async (text: string) => {
    await friend.lobby.sendPrivateChat(roleId, text);
    await vi.waitFor(() => expect(useLobby.getState().worldChat.at(-1)?.text).toBe(text));
  };
  await hear('read later');
  // The realm has said so much since that it is no longer kept.
  useLobby.setState({ worldChat: [] });
  // Opening the private chat counts as reading what came before, and what arrives while it is open
  // is read at once.
  openChatDrawer('private', '');
  await hear('read at once');
  closeChatDrawer();
  await hear('unread');
  // Asks the database directly. One unread line is left of three: the one sent after the drawer
  // was closed.
  const countUnread = () => server.server.db.get('SELECT COUNT(*) AS lines FROM chat_lines WHERE unread');
  await expect.poll(countUnread).toEqual({ lines: 1 });
  const other = await enterLobby(server, player);
  await other.hears('onChat');
  // The other device is given the unread line and not the two that were read here.
  expect(other.heard('onChat')).toMatchObject([[{ text: 'unread' }]]);

  // Reading on the other device has to reach this page when it connects again.
  await other.client.readWhispers(player.role.regionId, friend.roleId, Date.now());
  await lobbyClient.connect();
  expect(useLobby.getState().unreadWhisperers).toEqual([]);
});

test('declining an invitation leaves those of other friends, also one that comes before the answer', async () => {
  // Only the ids matter here, so the records are made up and put straight into the store.
  const [first, next] = [{ partyId: 'first' }, { partyId: 'next' }] as PartyInvite[];
  const reservations = ['first', 'second'].map((partyId) => ({ partyId }) as PartyReservation);
  useLobby.setState({ invites: [first!, { ...first!, partyId: 'second' }], reservations });
  declineInvite('second');
  // Comes after the decline but before its answer. Restoring or replacing the list on the answer
  // would lose it.
  useLobby.setState(({ invites }) => ({ invites: [...invites, next!] }));
  // Answers come in the order of the requests.
  await lobbyClient.declinePartyInvite('none');
  // The booking with the same id as the declined invitation is gone as well.
  expect(useLobby.getState()).toMatchObject({ invites: [first, next], reservations: [first] });
  useLobby.setState({ invites: [], reservations: [] });
});

test('a friend who fights bots can be booked, is not called free as a mate, nor busy when he is away', async () => {
  // The server only lets players ask others a few times in a row, which earlier tests have done.
  server.server.clock.advance(10_000);
  onTestFinished(() => server.server.clock.advance(-10_000));
  await befriend(player, friend);
  // The page may still be loading its friends from the server.
  await friend.lobby.setPlaying('bots');
  await vi.waitFor(() => expect(presenceOf(friend.roleId).canReserve).toBe(true));
  // He is busy with bots, so the same function books him for later where it would otherwise invite
  // him.
  await inviteOrBook(friend.roleId, '阿青');
  await friend.hears('onPartyReserved');
  await openParty();
  await friend.lobby.joinPartyByCode(useLobby.getState().party!.code);
  // As a member of the party he is neither invited nor booked; the player reads that he has joined
  // and is still in a match.
  await inviteOrBook(friend.roleId, '阿青');
  expect(toastStore.getState()?.text).toBe('阿青 已经加入了 · 对局中');
  await friend.lobby.leaveParty();
  friend.lobby.disconnect();
  await vi.waitFor(() => expect(presenceOf(friend.roleId).isOnline).toBe(false));
  // Without a line he is offline, which has to be told apart from being busy.
  expect(await inviteFriend(friend.roleId, '阿青')).toBe(false);
  expect(toastStore.getState()?.text).toBe('阿青 当前不在线');
});

test('whoever looks elsewhere reads what a friend does: he accepts, joins party and room, gets ready, honours and travels', async () => {
  // The server only lets players ask others a few times in a row, which earlier tests have done.
  server.server.clock.advance(20_000);
  onTestFinished(() => server.server.clock.advance(-20_000));
  // The store holds one toast at a time, so each step waits for its text before the next can
  // replace it.
  const reads = (text: string) => vi.waitFor(() => expect(toastStore.getState()?.text).toBe(text));
  const mate = await enterLobby(server);
  const { name } = mate.role;
  await befriend(player, mate);
  await reads(`已与 ${name} 互为道友`);

  await openParty();
  // The player leaves the party screen, so the news has to reach him as a toast.
  showScreen('title');
  closePanel();
  await mate.lobby.joinPartyByCode(useLobby.getState().party!.code);
  await reads(`${name} 加入了队伍`);
  await lobbyClient.createCustomRoom('1v1', 'match');
  await mate.lobby.joinCustomRoom(useLobby.getState().customRoom!.roomCode);
  await reads(`${name} 进入了自定义房间`);
  await mate.lobby.updateCustomMember({ ready: true });
  await reads('大家都已准备就绪，等你开局');
  mate.lobby.leaveCustomRoom();
  await reads(`${name} 离开了自定义房间`);
  lobbyClient.leaveCustomRoom();

  // Honours belong to a match, so one is recorded with both. Seat 0 is the first in the list, the
  // page's player.
  const matchId = recordMatch(server.server, [player.role.roleId, mate.roleId]);
  await mate.client.likePlayer(matchId, 'seat_0');
  await reads(`${name} 为你点赞`);

  const [here, there] = [
    await enterOpenWorld(server, { known: player }),
    await enterOpenWorld(server, { known: mate }),
  ];
  await there.socket.switchRegionOrChannel('yunhai', 2);
  await reads(`${name} 去了云海群峰 · 2线`);
  await there.socket.switchRegionOrChannel(here.socket.regionId);
  // Waits until the two see each other in the same region again. Only then does the mate leave the
  // world.
  await here.play(() => here.socket.getStatus().realPeerCount === 1);
  there.socket.dispose();
  await reads(`${name} 离开了九州世界`);
  here.socket.dispose();
  mate.lobby.disconnect();
});

test('nobody waits in a party for a player who signs out, but whoever has changed his password comes back to it', async () => {
  await openParty();
  // The server's record is fetched while the player is connected, as it is still needed when his
  // line is gone.
  const seat = lobbyOf(server.server).players.get(player.role.roleId)!;
  const { party } = seat;
  await apiClient.upgrade('wanderer', 'passw0rd');
  // Changing the password ends the line but not the place in the party, which the next login finds
  // by the same id.
  await apiClient.changePassword('passw0rd', 'passw0rd2');
  await vi.waitFor(() => expect(seat.line).toBeUndefined());
  await apiClient.login('wanderer', 'passw0rd2');
  await vi.waitFor(() => expect(useLobby.getState().party?.partyId).toBe(party!.partyId));
  // Signing out ends the line as well, but here the place in the party goes with it.
  void apiClient.logout();
  await vi.waitFor(() => expect(seat.line).toBeUndefined());
  expect(seat.party).toBeUndefined();
});
