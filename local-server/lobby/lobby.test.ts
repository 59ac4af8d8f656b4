/*
 * Plays the lobby through from outside: each test starts a server, lets players enter over
 * sockets, and checks what their pages are told. Two players, a and b, are there from the start,
 * and what the lobby asks of its neighbours, such as standings, blocks or the start of a match, is
 * answered by functions passed to serve. Time passes when wait advances the server's clock, so
 * limits of seconds or days are tested at once. As pushes arrive on their own, tests wait for them
 * with hears, and use heard for what has come so far, above all to show that something was not
 * sent.
 */
import { once } from 'node:events';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import type { PlayTeam } from '#core/model/basics';
import { enterLobby, type LobbyPlayer } from '#server/testing/lobby-player';
import { startTestServer, type TestPlayer, type TestServer } from '#server/testing/test-server';
import { API_ERROR_CODES, type ApiErrorName } from '#shared/account/error-codes';
import type { VoicePush } from '#shared/lobby/lobby-messages';
import type { PartyState } from '#shared/lobby/lobby-records';
import type { MessageParams } from '#shared/text/message-format';
import { errorMessage } from '#ui/language/error-message';
import { pushToRole } from '../roles/presence';
import { presenceOf, takeAttendance } from './attendance';
import { lobbyOf } from './lobby';
import { endLobbyMatch, noteArrival } from './matches';
import { makeMatches } from './matchmaker';
import { type LineUp, type LobbyNeighbours, serveLobby } from './neighbours';
import { expireProposals } from './ready-check';
import { regroupVoice } from './voice-relay';

let running: TestServer;
/**
 * Every page that enter opens, in order of entry, including further pages of the same player.
 * Several tests find a player's strength or rank by his index here, where a is 0 and b is 1.
 */
let entered: LobbyPlayer[];
/**
 * What the battle side was asked to start, filled by startMatch below. It shows more than the
 * pages are told, for example account ids and chosen rune pages.
 */
let lineUps: LineUp[];
let a: LobbyPlayer;
let b: LobbyPlayer;

beforeEach(async () => {
  running = await startTestServer();
  // Both lists must be emptied before a and b enter, because enter appends to the first one, and
  // tests rely on a and b being its first two entries.
  entered = [];
  lineUps = [];
  // push returns the new length, so the first match is called m1 and its line-up is lineUps[0].
  // Tests that end a match or look for its start rely on that name.
  serve({ startMatch: (lineUp) => ({ matchId: `m${lineUps.push(lineUp)}`, wsPath: '/ws/battle' }) });
  a = await enter();
  b = await enter();
});
afterEach(async () => {
  // Pages are disconnected before the server closes, so that none of them is left looking for a
  // server that has gone.
  for (const { lobby } of entered) lobby.disconnect();
  await running.close();
});

describe('parties', () => {
  test('an invitation admits only its receiver, and only for a while', async () => {
    const stranger = await enter();
    await a.lobby.createParty('match_5v5');
    await a.lobby.inviteToParty(b.roleId);
    const [{ partyId, fromName }] = await b.hears('onPartyInvited');
    expect(fromName).toBe(a.role.name);
    await refused(stranger.lobby.acceptPartyInvite(partyId), 'INVITE_EXPIRED');
    // The invitation was good when it was given, so only the 61 seconds can be the reason for the
    // refusal that follows.
    wait(61);
    await refused(b.lobby.acceptPartyInvite(partyId), 'INVITE_EXPIRED');
    const countMembers = (count: number) => a.hears('onParty', (party) => party?.members.length === count);
    await a.lobby.inviteToParty(b.roleId);
    await b.lobby.acceptPartyInvite(partyId);
    await countMembers(2);
    // Founding his own party takes b out of a's, which is why a is alone again. The next
    // invitations thus start from the same state as the first.
    await b.lobby.createParty('match_5v5');
    await countMembers(1);
    // b gets both a reservation and an invitation to the same party. After 61 seconds the
    // invitation alone would have expired, as shown above, so the acceptance proves that a
    // reservation lasts longer and isn't replaced by a later invitation.
    await a.lobby.reserveFriend(b.roleId);
    await a.lobby.inviteToParty(b.roleId);
    wait(61);
    await b.lobby.acceptPartyInvite((await b.hears('onPartyReserved'))[0].partyId);
    await countMembers(2);
    // The answer may have been lost.
    await b.lobby.acceptPartyInvite(partyId);

    await stranger.lobby.createParty('match_5v5');
    await stranger.lobby.reserveFriend(b.roleId);
    const booking = await b.hears('onPartyReserved', ({ fromRoleId }) => fromRoleId === stranger.roleId);
    // The stranger was alone, so his party closes. b must be told by the id of that party, because
    // the page may be showing several offers at once.
    await stranger.lobby.leaveParty();
    await b.hears('onNotice', (_, params) => params?.partyId === booking[0].partyId);
  });

  test('a page that is loaded again hears what its player was asked, until its host leaves or is blocked, it was told while free, the player declined or both have met', async () => {
    await party('match_5v5', a);
    // Loads b's page anew and returns how many invitations and reservations it was told of on
    // arrival. The answer to setInvisible marks the end of that: it travels over the same socket
    // after everything that was pushed before.
    const asked = async () => {
      const page = await enter(b);
      // Whatever the lobby says to a newcomer comes before its answers.
      await page.lobby.setInvisible(false);
      return ['onPartyInvited', 'onPartyReserved'].flatMap((name) => page.heard(name as 'onPartyInvited'))
        .length;
    };
    await a.lobby.inviteToParty(b.roleId);
    // The two calls run one after the other. The first page is told of the invitation, which
    // counts 1; the second is not told again, which counts 0.
    expect([await asked(), await asked()]).toEqual([1, 0]);
    await a.lobby.reserveFriend(b.roleId);
    // With a mate in it, the party outlives the departure of its host. What b was asked must go
    // because the host has left, not because the party is closed.
    const mate = await enter();
    await mate.lobby.joinPartyByCode(a.heard('onParty').at(-1)![0]!.code);
    await a.lobby.leaveParty();
    expect(await asked()).toBe(0);

    const page = await enter(b);
    // The party still exists under the same id, now led by the mate. An offer by the former host
    // must not open it, or b would land among people who never asked him.
    await refused(page.lobby.acceptPartyInvite(mate.heard('onParty').at(-1)![0]!.partyId), 'INVITE_EXPIRED');
    await a.lobby.reserveFriend(b.roleId);
    const [{ partyId }] = await page.hears('onPartyReserved');
    await page.lobby.declinePartyInvite(partyId);
    expect(await asked()).toBe(0);

    const again = await enter(b);
    await a.lobby.reserveFriend(b.roleId);
    // This time a joins the party of b. They have each other's company now, so a's earlier
    // question is settled and must not come back when a leaves again.
    await party('match_5v5', again, a);
    await a.lobby.leaveParty();
    expect(await asked()).toBe(0);

    await a.lobby.reserveFriend(b.roleId);
    // The question is still open when the block begins, so this shows that blocks are checked when
    // a page is told, not only when somebody is asked.
    serve({ isBlocked: () => true });
    expect(await asked()).toBe(0);
  });

  test('only the leader gives orders, and another member follows a leader who leaves', async () => {
    await party('match_5v5', a, b);
    const { kickPartyMember, transferPartyLeader, setPartyMode, startQueue } = b.lobby;
    // Each deed is wrapped in a function, so that it starts only when its turn comes. Started
    // together, the later ones could reject before anybody waits for them.
    for (const deed of [
      () => kickPartyMember(a.roleId),
      () => transferPartyLeader(a.roleId),
      () => setPartyMode('bot_5v5'),
      startQueue,
    ])
      await refused(deed(), 'NOT_PARTY_LEADER');
    // The party has two members, more than one side of 1v1 can seat, so the mode is refused and
    // nobody is thrown out.
    await refused(a.lobby.setPartyMode('match_1v1'), 'ROOM_FULL');
    await a.lobby.setPartyMode('match_3v3');
    // The helper had made b ready, so this refusal shows that a change of mode takes readiness
    // back: a mate agreed to the old mode, not to the new one.
    await refused(a.lobby.startQueue(), 'PARTY_NOT_READY');
    await a.lobby.remindPartyReady();
    await b.hears('onNotice', (code) => code === 'party_remind_ready');
    await a.lobby.leaveParty();
    const [left] = await b.hears('onParty', (party) => party?.leaderRoleId === b.roleId);
    await a.lobby.joinPartyByCode(left!.code);
    // Told late, after a lost connection, of a party that the player has left since.
    await a.lobby.call({ t: 'party.leave', partyId: 'another' });
    // If the late request to leave another party had been obeyed, a would no longer be a member
    // here, and there would be nobody to kick.
    await kickPartyMember(a.roleId);
    await a.hears('onNotice', (code) => code === 'party_kicked');
    await a.hears('onParty', (party) => party === null);
  });

  test('a party sees the new avatar, name and sect of a member, and the mode that its leader chooses', async () => {
    await party('match_5v5', a, b);
    // From now on, nobody's status is news that would show the party again.
    takeAttendance(lobbyOf(running.server));
    const { regionId } = b.role;
    const mateOf = (party: PartyState | null) => party?.members.find(({ roleId }) => roleId === b.roleId);
    // These changes are made through the account client, not through the lobby. Each must reach a
    // as a party shown again, and since attendance has been taken, no change of status can be the
    // cause.
    await b.client.updateProfile({ regionId, avatarHeroId: 'lyra' });
    await a.hears('onParty', (party) => mateOf(party)?.avatarHeroId === 'lyra');
    await b.client.renameRole({ regionId, name: 'Paolo' });
    await a.hears('onParty', (party) => mateOf(party)?.name === 'Paolo');
    const terms = { mottoZh: '', regionTag: '', crestId: 1, autoApprove: true, minLevel: 1 };
    await b.client.createSocialSect(regionId, { ...terms, nameZh: '青云' });
    await a.hears('onParty', (party) => mateOf(party)?.sectName === '青云');
    await b.client.leaveSocialSect(regionId);
    await a.hears('onParty', (party) => !mateOf(party)?.sectName);
    await a.lobby.setPartyMode('match_3v3');
    await b.hears('onParty', (party) => party?.modeId === 'match_3v3');
  });

  test('strangers can find a party when it is looking for members', async () => {
    const recommended = async (modeId = 'match_3v3') =>
      (await b.client.recommendedParties(b.role.regionId, modeId)).parties;
    // One player already fills a side of 1v1, so there is no place for which to recruit.
    await party('match_1v1', a);
    await refused(a.lobby.recruitParty(), 'ROOM_FULL');
    await a.lobby.setPartyMode('match_3v3');
    // A party with free places is not listed by itself; its leader has to recruit first.
    expect(await recommended()).toEqual([]);
    await a.lobby.recruitParty('速来');
    const [line] = await b.hears('onChat');
    const recruit = { title: '速来', memberCount: 1, maxSize: 3, lanesNeeded: ['top', 'jungle', 'bot'] };
    expect(line).toMatchObject({ kind: 'recruit', recruit });
    expect(await recommended()).toMatchObject([{ code: line.recruit!.code }]);
    // Searching for a match ends the recruiting, and cancelling the search doesn't bring it back.
    // Otherwise strangers would be sent to a party that has stopped looking.
    await a.lobby.startQueue();
    await a.lobby.cancelQueue();
    expect(await recommended()).toEqual([]);

    // a is in tier 4, and everybody else in tier 2 unless listed. The gap of 2 keeps the party
    // hidden from b; once b is set to 3, the gap is 1 and the party is found. standingOf reads the
    // map at each call, so nothing has to be served again.
    const tiers = new Map([[a.roleId, 4]]);
    const standingOf = (id: string) => ({ mmr: 1200, rank: { tierIndex: tiers.get(id) ?? 2 }, points: 0 });
    serve({ standingOf });
    await a.lobby.setPartyMode('ranked_5v5');
    await a.lobby.recruitParty();
    expect(await recommended('ranked_5v5')).toEqual([]);
    tiers.set(b.roleId, 3);
    expect(await recommended('ranked_5v5')).toHaveLength(1);
  });

  test.each([
    [[2, 4], 'PARTY_RANK_GAP'],
    [[7, 5], 'PARTY_RANK_GAP'],
    [[8, 8], 'PARTY_RANK_GAP'],
    [[2, 2, 2, 2], 'MODE_UNAVAILABLE'],
  ] as const)('realms %j may not queue for rank together', async (realms, refusal) => {
    // One player per number, in order of entry. The first two rows fail because the tiers are 2
    // apart, whichever of the two is higher; in the third, both are in tier 8 and are refused all
    // the same; in the last, the tiers fit, but four together may not queue.
    while (entered.length < realms.length) await enter();
    const standingOf = (id: string) => {
      const tierIndex = realms[entered.findIndex(({ roleId }) => roleId === id)]!;
      return { mmr: 1200, rank: { tierIndex }, points: 400 * tierIndex };
    };
    serve({ standingOf });
    await party('ranked_5v5', a, ...entered.slice(1));
    await refused(a.lobby.startQueue(), refusal);
  });
});

test('a leader who may not queue for rank learns whose credit is too low', async () => {
  // The score is written straight into the database. At 70 it is below the 80 that the message
  // names as the least for a ranked queue.
  running.server.db.run('UPDATE roles SET credit_score = 70 WHERE id = ?', b.roleId);
  await party('ranked_5v5', a, b);
  const started = a.lobby.startQueue();
  await expect(started).rejects.toThrow(`队友 ${b.role.name} 信誉分不足（需要 80，当前 70）`);
  // Now b himself is the leader. The pattern is tied to the start of the text, so it proves that
  // he reads about his own score, without the name of a mate in front.
  await a.lobby.transferPartyLeader(b.roleId);
  // As leader, a counted as ready without saying so. As a member he has to be ready, or the search
  // could be refused for that reason instead of the credit.
  await a.lobby.setPartyReady(true);
  await expect(b.lobby.startQueue()).rejects.toThrow(/^信誉分不足/);
});

describe('the way into a match', () => {
  test('a queue that is listed as closed for the day takes nobody', async () => {
    const closedMode = async () => (await running.client().modes()).modes.find(({ open }) => !open);
    // Which modes are closed depends on the day, so the clock moves on by whole days until one is.
    // The limit of seven keeps the loop from running forever if every mode is open all week.
    for (let day = 0; day < 7 && !(await closedMode()); day++) wait(86_400);
    await a.lobby.createParty((await closedMode())!.id);
    await refused(a.lobby.startQueue(), 'MODE_UNAVAILABLE');
  });

  test('a party goes through queue, ready check and draft to one team, with bots in the other seats', async () => {
    // Without free heroes, a pool holds only what the player owns. That makes kazar unavailable to
    // b further down.
    serve({ freeHeroes: () => [] });
    await party('match_5v5', a, b);
    await a.lobby.setPartyLanes(['jungle']);
    // Both ask for the jungle, but b would also take the bot lane. So a gets the jungle and b the
    // bot lane, and both have a lane they asked for, as the line-up shows below.
    await b.lobby.setPartyLanes(['jungle', 'bot']);
    await a.lobby.startQueue();
    // The queue counts people, not parties: one party of two gives 2.
    expect((await a.client.matchmakingStats(a.role.regionId)).queuesByMode).toEqual({ match_5v5: 2 });
    // While the party is searching, neither its readiness nor the place of a member may change, or
    // the match would be put together from a party that no longer exists in that form.
    await refused(b.lobby.setPartyReady(false), 'ALREADY_IN_QUEUE');
    await refused(b.lobby.createParty('match_1v1'), 'ALREADY_IN_QUEUE');
    await refused(b.lobby.createCustomRoom('1v1', 'match'), 'ALREADY_IN_QUEUE');
    wait(10);
    await accept(a, b);
    await a.lobby.draftPick('lyra');
    await expect(b.lobby.draftPick('lyra')).rejects.toThrow('该英雄刚刚被锁定');
    await refused(b.lobby.draftPick('kazar'), 'DRAFT_ACTION_INVALID', { reason: 'hero_unavailable' });
    await b.lobby.draftPick('vagner');
    // The skin is not one that a owns. It isn't refused here, but the line-up below has
    // lyra_classic instead, while the spells and the rune page arrive as chosen.
    await a.lobby.draftLoadout({ spells: ['s_heal', 's_flash'], skinId: 'lyra_unpaid', runePageId: 'page' });
    await Promise.all([a.lobby.draftReady(), b.lobby.draftReady()]);

    const [match] = await b.hears('onMatchStart');
    expect(match).toMatchObject({
      matchId: 'm1',
      playerId: `r_${b.roleId}`,
      mapMode: '5v5',
      wsPath: '/ws/battle',
    });
    // The message to b lists all players of the match, so it is searched as a whole text for the
    // account id of a. The line-up for the battle does contain it.
    expect(JSON.stringify(match)).not.toContain(a.accountId);
    const { seats } = lineUps[0]!;
    expect(seats.filter(({ isBot }) => !isBot)).toMatchObject([
      {
        accountId: a.accountId,
        partyId: expect.any(String),
        heroId: 'lyra',
        team: 'blue',
        lane: 'jungle',
        spells: ['s_heal', 's_flash'],
        skinId: 'lyra_classic',
        runePageId: 'page',
      },
      { roleId: b.roleId, heroId: 'vagner', team: 'blue', lane: 'bot' },
    ]);
    // Two teams with five lanes each give ten different pairs, so a set of 10 means that no lane
    // is taken twice in a team and none is empty.
    expect(new Set(seats.map(({ team, lane }) => team + lane)).size).toBe(10);
    await refused(a.lobby.startQueue(), 'PLAYER_BUSY');
    endLobbyMatch(running.server, 'm1', { durationSec: 600 });
    expect(await b.hears('onMatchEnd')).toEqual(['m1', { durationSec: 600 }]);
    // The refusal changes from busy to not ready: the end of the match frees the party, but b's
    // readiness was used up by the match and must be given again.
    await refused(a.lobby.startQueue(), 'PARTY_NOT_READY');
    expect(presenceOf(running.server, a.roleId)).toBe('in_party');
  });

  test.each([
    [
      'whoever asks for a single lane gets it from a mate who has chosen nothing',
      '5v5',
      ['mid'],
      ['top', 'mid'],
    ],
    [
      'a bot goes into the jungle rather than somebody who has not asked for it',
      '3v3',
      ['top'],
      ['bot', 'top'],
    ],
  ] as const)('%s', async (_, teams, wished, given) => {
    await party(`match_${teams}`, a, b);
    // In the first case, b asks only for mid, so a moves to his second wish, top. In the second, b
    // takes top, and 3v3 has no mid lane; a gets the bot lane, and the jungle, for which neither
    // asked, is left to a bot.
    await a.lobby.setPartyLanes(['mid', 'top']);
    await b.lobby.setPartyLanes(wished);
    await a.lobby.startQueue();
    wait(10);
    await accept(a, b);
    const [{ seats }] = await a.hears('onDraft');
    // The party's two seats come first in its team, so the slice holds the lanes of a and b in
    // this order.
    expect(seats.slice(0, 2).map(({ lane }) => lane)).toEqual(given);
  });

  test.each([
    ['declines', () => b.lobby.declineReady()],
    ['cancels too late', () => b.lobby.cancelQueue()],
    ['lets the time pass', () => wait(15)],
  ])('when another player %s, those who have accepted are queued again', async (_, fail) => {
    await duel('match_1v1');
    await accept(a);
    // Both pages must know of one acceptance, and only a may read it as his own. Waiting for this
    // also makes sure that the acceptance was counted before b fails.
    for (const player of [a, b])
      await player.hears('onReady', (ready) => ready?.accepted === 1 && ready.meAccepted === (player === a));
    // The time to accept isn't over yet.
    expireProposals(lobbyOf(running.server));
    await fail();
    await b.hears('onReady', (ready, reason) => !ready && reason === 'declined');
    await vi.waitFor(() => expect(a.heard('onReady')).toContainEqual([null, 'requeued']));
    // a did accept and goes on searching without doing anything. b, whose fault it was in each of
    // the three ways, is back in his party outside the queue.
    expect([a, b].map(({ roleId }) => presenceOf(running.server, roleId))).toEqual(['in_queue', 'in_party']);
  });

  test('strong and weak strangers are spread over both teams, also when a bot plays with them', async () => {
    while (entered.length < 5) await enter();
    // The second and the third player are strong. Bots have ids that match no entered player, so
    // they count as not strong.
    const isStrong = (id: string) => [1, 2].includes(entered.findIndex(({ roleId }) => roleId === id));
    serve({ standingOf: (id) => ({ mmr: isStrong(id) ? 1250 : 1200, rank: null, points: 0 }) });
    for (const player of entered) {
      await party('match_3v3', player);
      await player.lobby.startQueue();
    }
    // As long as all of them are now told.
    await a.hears('onQueue', (queue) => queue?.estimatedWaitSec === 28);
    wait(10);
    // Five people leave one of the six seats empty. After 10 of the 28 seconds they were told, the
    // matchmaker, run by hand, must still leave them waiting instead of filling that seat; the
    // other 18 seconds follow below.
    makeMatches(lobbyOf(running.server));
    expect(lobbyOf(running.server).players.get(a.roleId)!.stage!.kind).toBe('queue');
    wait(18);
    await accept(...entered);
    const [{ seats }] = await a.hears('onDraft');
    // Player ids are r_ followed by the role id, so the slice gives the role id. The two strong
    // players must be on two different sides, which makes the set of their sides 2.
    const strong = seats.filter(({ playerId }) => isStrong(playerId.slice(2))).map(({ side }) => side);
    expect(new Set(strong).size).toBe(2);
  });

  test('whoever has blocked a stranger is not in a team with him', async () => {
    while (entered.length < 4) await enter();
    // Says yes only if both ids belong to a and b, in whichever order they are asked, so the other
    // two players can be placed freely.
    serve({ isBlocked: (...ids) => ids.every((id) => id === a.roleId || id === b.roleId) });
    for (const player of entered) {
      await party('match_3v3', player);
      await player.lobby.startQueue();
    }
    wait(28);
    const [ready] = await a.hears('onReady');
    const sideOf = ({ role }: LobbyPlayer) => ready?.seats.find(({ name }) => name === role.name)?.side;
    expect([sideOf(a), sideOf(b)]).toEqual(['blue', 'red']);
  });

  test.each([
    ['match_5v5', 5, 2],
    ['match_3v3', 3, 1],
  ])('in %s, nobody is left alone with bots against %i friends', async (modeId, size, strangers) => {
    // For 5v5, seven people enter: those with index 1 to 5 are the friends, led by b, while a and
    // the last one come alone. For 3v3 there are four, and a is the only stranger.
    while (entered.length < size + strangers) await enter();
    const friends = entered.slice(1, 1 + size);
    const leaders = [a, b, ...entered.slice(1 + size)];
    for (const leader of leaders) await party(modeId, leader, ...(leader === b ? friends.slice(1) : []));
    for (const { lobby } of leaders) await lobby.startQueue();
    wait(60);
    const [ready] = await a.hears('onReady');
    // The strangers would be a small minority with bots against a full team of friends. So the
    // match offered to a holds the strangers and nobody else but bots.
    expect(ready?.seats.filter(({ isBot }) => !isBot)).toHaveLength(strangers);
  });

  test('a ranked draft hides bans and chat from the opponents, and ends when a player leaves', async () => {
    await duel('ranked_1v1');
    await accept(a, b);
    // Each phase is left to run out by the clock. Waiting for b to hear of it before going on
    // keeps the second wait from coming too early.
    for (const phase of ['intent', 'ban']) {
      wait(10);
      await b.hears('onDraft', (draft) => draft.phase === phase);
    }
    const before = b.heard('onDraft').length;
    await a.lobby.draftIntent('lyra');
    await a.lobby.sendDraftChat('禁了');
    // Ranked 1v1 does not allow this spell, so the request is refused before it reaches the draft.
    // Its answer also comes to b after anything that a's two actions could have sent him, which
    // makes the count below reliable.
    await refused(b.lobby.draftLoadout({ spells: ['s_smite', 's_flash'] }), 'VALIDATION_FAILED', {
      field: 'spells',
    });
    // Not even the time of a message tells that the opponent is thinking aloud.
    expect(b.heard('onDraft')).toHaveLength(before);
    await a.lobby.draftBan('lyra');
    await b.lobby.draftHelpPick('lyra');
    expect([b.heard('onChat'), b.heard('onDraft').at(-1)![0].bans]).toEqual([[], { blue: [], red: [] }]);
    await b.lobby.draftLeave();
    // The three values are the reason, the name of whoever left, and whether the player is
    // searching again. It is true for a, as his own party is still complete.
    expect(await a.hears('onDraftEnd')).toEqual(['aborted', b.role.name, true]);
  });

  test.each([
    ['match_5v5', 5],
    ['aram_5v5', 5],
    ['royale_solo', 5],
    ['bot_10v10', 10],
    ['clone_5v5', 1],
  ])('without picks, a draft of %s ends by its clock with %i heroes a team', async (modeId, heroes) => {
    await soloDraft(modeId);
    await runOutDraft();
    await a.hears('onMatchStart');
    // Collects the different heroes of one team. For a team of five, 5 means that no hero is
    // doubled, while the clone mode must give exactly 1.
    const heroesOf = (side: string) =>
      new Set(lineUps[0]!.seats.flatMap(({ team, heroId }) => (team === side ? heroId : [])));
    expect([heroesOf('blue').size, heroesOf('red').size]).toEqual([heroes, heroes]);
  });

  test('members of a party can vote for the same clone, and all of the team play it', async () => {
    await party('clone_5v5', a, b);
    await a.lobby.startQueue();
    wait(10);
    await accept(a, b);
    await a.lobby.draftPick('lyra');
    // In the draft of match_5v5, a second pick of the same hero is refused. Here a pick is a vote,
    // so it must be accepted.
    await b.lobby.draftPick('lyra');
    const [{ seats }] = await b.hears('onDraft', ({ phase }) => phase === 'final');
    expect(seats.flatMap(({ side, heroId }) => (side === 'blue' ? heroId : []))).toEqual(
      Array(5).fill('lyra'),
    );
  });

  test('a team whose votes differ plays one clone, for which somebody has voted', async () => {
    const c = await enter();
    await party('clone_5v5', a, b, c);
    await a.lobby.startQueue();
    wait(20);
    await accept(a, b, c);
    await a.lobby.draftPick('lyra');
    await b.lobby.draftPick('lyra');
    await c.lobby.draftPick('vagner');
    const [{ seats }] = await b.hears('onDraft', ({ phase }) => phase === 'final');
    // The set holds each hero of the blue team once. With one clone for all, the first is that
    // clone and nothing remains in others. Either voted hero may win, so the test doesn't depend
    // on how the bots vote.
    const [clone, ...others] = new Set(seats.flatMap(({ side, heroId }) => (side === 'blue' ? heroId : [])));
    expect(['lyra', 'vagner']).toContain(clone);
    expect(others).toEqual([]);
  });

  test('a party meets bots as good as it was told', async () => {
    await party('bot_5v5', a, b);
    // The page asks for a tier by one name, and the server keeps it under another: dujie is shown
    // to the party, and passed on to the battle, as nightmare.
    await a.lobby.setPartyMode('bot_5v5', 'dujie');
    await b.hears('onParty', (state) => state?.aiTier === 'nightmare');
    await a.lobby.startQueue();
    wait(1);
    await accept(a, b);
    await runOutDraft();
    await a.hears('onMatchStart');
    expect(lineUps[0]!.aiTier).toBe('nightmare');
  });

  test('ten against ten is open to heroes that nobody owns', async () => {
    await soloDraft('match_10v10');
    const [{ myPool }] = await a.hears('onDraft');
    // The pool is compared with the whole hero table, in its order, so not a single hero may
    // depend on ownership.
    expect(myPool).toEqual([...HERO_DATA_TABLE.keys()]);
  });

  test('whoever leaves costs the party its match, and the others are told who it was', async () => {
    await party('match_5v5', a, b);
    await a.lobby.startQueue();
    wait(10);
    await accept(a);
    await b.lobby.declineReady();
    await a.hears('onReady', (_, reason) => reason === 'declined');
    // Declining cost b his readiness, so he gives it again; without that, the second search would
    // be refused.
    await b.lobby.setPartyReady(true);
    await a.lobby.startQueue();
    wait(10);
    await accept(a, b);
    b.lobby.disconnect();
    await a.hears('onParty', (state) => state?.members[1]?.status === 'offline');
    wait(30);
    // Here requeued is false, because b belonged to the party of a. Where the one who leaves is an
    // opponent, the party of the others is complete and searches again.
    await a.hears('onDraftEnd', (_, dodger, requeued) => dodger === b.role.name && !requeued);
    await a.hears('onParty', (state) => state?.members.length === 1);
  });

  test.each([
    ['has let a match pass', () => wait(30)],
    ['has declined one', () => b.lobby.declineReady()],
  ])('a party does not search again for a member who %s, until he is ready', async (_, fail) => {
    await party('match_5v5', a, b);
    await a.lobby.startQueue();
    wait(10);
    await accept(a);
    await fail();
    // a did accept, but his party can't go on without b, so he returns to the party and not to the
    // queue, unlike a player whose opponent fails.
    await vi.waitFor(() => expect(presenceOf(running.server, a.roleId)).toBe('in_party'));
    await refused(a.lobby.startQueue(), 'PARTY_NOT_READY');
    await a.hears('onParty', (state) => state?.members[1]?.ready === false);
    await b.lobby.setPartyReady(true);
    await a.lobby.startQueue();
    // A party that loses a member during the search stops searching, and its leader is told by an
    // empty queue.
    await b.lobby.leaveParty();
    await a.hears('onQueue', (queue) => queue === null);
  });

  test('a party is called once there is room for its match, and those of one address leave some for others', async () => {
    const crowd = await Promise.all(Array.from({ length: 10 }, () => enter()));
    // All the others share one address. Another one for b shows whether the limit holds for each
    // address or for everybody.
    lobbyOf(running.server).players.get(b.roleId)!.address = 'friend';
    // The ten of the crowd come first and use up what one address may have. a is the eleventh from
    // there and has to wait, while b comes last, but from elsewhere, and is called at once.
    for (const player of [...crowd, a, b]) {
      // Of two who came in the same millisecond, either may be called first.
      wait(0.001);
      await party('bot_5v5', player);
      await player.lobby.startQueue();
    }
    await b.hears('onReady');
    await a.hears('onNotice', (code) => code === 'battle_unavailable');
    expect(a.heard('onReady')).toEqual([]);
    const host = await enter();
    await host.lobby.createCustomRoom('5v5', 'match');
    // A custom room needs a battle as well, so it can't be used to get past the limit of its
    // address.
    await refused(host.lobby.startCustomRoom(), 'SERVICE_UNAVAILABLE');
    // One declined match gives back one place, and a, who has kept his turn in the queue, gets it
    // without asking again.
    await crowd[0]!.lobby.declineReady();
    await a.hears('onReady');
  });

  test('without a battle to go to, the party is told and queued again', async () => {
    // The battle side now starts nothing, which is noticed only when the draft is over.
    // finishDraft then disbands the match without blaming anybody, so a may stay in the queue.
    serve({ startMatch: () => undefined });
    await soloDraft('match_1v1');
    await runOutDraft();
    await a.hears('onNotice', (code) => code === 'battle_unavailable');
    await a.hears('onDraftEnd');
    expect(presenceOf(running.server, a.roleId)).toBe('in_queue');
    const host = await enter();
    await host.lobby.createCustomRoom('1v1', 'match');
    await refused(host.lobby.startCustomRoom(), 'SERVICE_UNAVAILABLE');
  });

  test('a reloaded page gets its party and draft back; one that stays away loses both', async () => {
    await duel('match_1v1');
    await accept(a, b);
    const again = await enter(a);
    expect(await a.hears('onKicked')).toEqual(['replaced']);
    const [party] = await again.hears('onParty', (party) => party);
    await again.hears('onDraft');
    // Told late by a page that was cut off, and knew nothing of the draft.
    await again.lobby.call({ t: 'party.leave', partyId: party!.partyId });
    await again.lobby.draftPick('lyra');
    again.lobby.disconnect();
    await vi.waitFor(() => expect(presenceOf(running.server, a.roleId)).toBe('offline'));
    // After 30 seconds without a page, a counts as gone: b, whose party is complete, is searching
    // again, and a finds no party when he returns.
    wait(30);
    expect(await b.hears('onDraftEnd')).toEqual(['aborted', a.role.name, true]);
    await (await enter(a)).hears('onParty', (party) => party === null);
  });

  test('a phone that wakes up leaves the player at the computer, unless that one sleeps or the player asks', async () => {
    const pc = await running.otherDevice(a);
    // Asks the server each time instead of keeping a socket, since the connection in use changes
    // several times in this test.
    const socketInUse = () => lobbyOf(running.server).players.get(a.roleId)!.line!.socket;
    socketInUse().terminate();
    // The line of a was cut, and the computer has entered meanwhile. When the page of a comes back
    // by itself, it finds a living rival and has to give way; it is told so and gets no welcome.
    const atComputer = await enter(pc);
    expect(await a.hears('onKicked')).toEqual(['replaced']);
    expect(atComputer.heard('onKicked')).toEqual([]);
    // This time the player asks for it himself. Such a connection doesn't name an earlier one to
    // which it returns, so it replaces the computer without checking whether that is awake.
    await a.lobby.connect();
    expect(await atComputer.hears('onKicked')).toEqual(['replaced']);

    let wakeUp = () => {};
    const sleeps = new Promise<void>((resolve) => {
      wakeUp = resolve;
    });
    // Holds back a's next access token, and with it his return, until wakeUp is called. This gives
    // the computer time to connect first.
    vi.spyOn(a.client, 'ensureFreshAccessToken').mockReturnValueOnce(sleeps.then(() => a.client.accessToken));
    socketInUse().terminate();
    await atComputer.lobby.connect();
    // A sleeping device answers nothing, although its connection still seems to be open.
    vi.spyOn(socketInUse(), 'ping').mockReturnValue();
    wakeUp();
    // a is welcomed on entering, on his own request and now, which makes 3. He was sent away only
    // the first time, so the number of kicks stays 1.
    await vi.waitFor(() => expect(a.heard('onWelcome')).toHaveLength(3));
    expect(a.heard('onKicked')).toHaveLength(1);
  });

  test('a device whose login has ended while it was cut off signs out, instead of trying again and again', async () => {
    // With its session gone, the token is no longer accepted. The cut line then makes the device
    // connect again, and the refusal has to end the login there.
    running.server.db.run('DELETE FROM sessions WHERE account_id = ?', a.accountId);
    lobbyOf(running.server).players.get(a.roleId)!.line!.socket.terminate();
    await vi.waitFor(() => expect(a.client.loggedIn).toBe(false));
  });

  test('whoever is cut off when a match ends keeps the place in the party for as long as others', async () => {
    await party('match_5v5', a, b);
    await a.lobby.startQueue();
    wait(10);
    await accept(a, b);
    await runOutDraft();
    await b.hears('onMatchStart');
    b.lobby.disconnect();
    await vi.waitFor(() => expect(lobbyOf(running.server).players.get(b.roleId)!.line).toBeUndefined());
    // Far more than the time after which an absent member loses his place elsewhere in these
    // tests. During a match it doesn't count, and after the end it starts anew: the further 25
    // seconds are still within it.
    wait(600);
    takeAttendance(lobbyOf(running.server));
    endLobbyMatch(running.server, 'm1');
    wait(25);
    takeAttendance(lobbyOf(running.server));
    await (await enter(b)).hears('onParty', (party) => party);
  });

  test('an invisible player returns unseen, after however long an absence, and after a restart', async () => {
    await a.lobby.setInvisible(true);
    a.lobby.disconnect();
    // Each attempt lets another 30 seconds pass, until the lobby has forgotten the player
    // altogether. What makes him invisible later can then only come from what was stored.
    await vi.waitFor(() => {
      wait(30);
      expect(lobbyOf(running.server).players.has(a.roleId)).toBe(false);
    });
    running = await running.restart();
    const again = await enter(a);
    await enter(b);
    // a is connected again and yet appears offline, while b, who came after the restart as well,
    // is seen.
    expect([a, b].map(({ roleId }) => presenceOf(running.server, roleId))).toEqual(['offline', 'online']);
    await again.lobby.setInvisible(false);
    expect(presenceOf(running.server, a.roleId)).toBe('online');
  });

  test('a lost line costs neither the place in the queue nor the news of a match', async () => {
    await party('match_5v5', a, b);
    await a.lobby.startQueue();
    b.lobby.disconnect();
    await a.hears('onParty', (state) => state?.members[1]?.status === 'offline');
    wait(12);
    const back = await enter(b);
    await back.hears('onQueue', (queue) => queue);
    await accept(a, back);
    await runOutDraft();
    await back.hears('onMatchStart');
    const again = await enter(b);
    // b was told of the match, but has not arrived in it yet, so each new page is told again.
    // After noteArrival, there is no need for that any more.
    await again.hears('onMatchStart', ({ matchId }) => matchId === 'm1');
    noteArrival(running.server, b.roleId);
    const later = await enter(b);
    await later.hears('onParty');
    expect(later.heard('onMatchStart')).toEqual([]);
    // Such a push would mean that a proposal had failed, so its absence proves that the lost line
    // of b never cost the party a match.
    expect(a.heard('onReady')).not.toContainEqual([null, expect.anything()]);
  });

  test('a custom room plays the sides, heroes and lanes that were chosen in it', async () => {
    await a.lobby.createCustomRoom('3v3', 'urf', 'yuanying');
    const { roomCode, heroPool } = (await a.hears('onCustomRoom'))[0]!;
    // Looks for any hero outside the pool instead of naming one, so the test holds whichever
    // heroes are free at the time.
    const heroId = [...HERO_DATA_TABLE.keys()].find((id) => !heroPool!.includes(id))!;
    await refused(a.lobby.updateCustomMember({ heroId }), 'ITEM_NOT_OWNED');
    await b.lobby.joinCustomRoom(roomCode);
    // Newcomers go to the side with fewer people, so b was put on red, opposite a. Without this
    // move the two would be opponents.
    await b.lobby.moveTeam('blue');
    await refused(a.lobby.startCustomRoom(), 'PARTY_NOT_READY');
    await b.lobby.updateCustomMember({ heroId: 'orik', ready: true });
    await refused(b.lobby.startCustomRoom(), 'NOT_PARTY_LEADER');
    await b.lobby.setPartyLanes(['jungle']);
    await a.lobby.startCustomRoom();
    const [{ roster, ...match }] = await b.hears('onMatchStart');
    expect(match).toMatchObject({ mapMode: '3v3', ruleset: 'urf', aiTier: 'hard' });
    // Six seats make up 3v3. b comes second in the roster, after the owner of the room, and his
    // wish for the jungle shows in the spells that belong to it.
    expect([roster.length, roster[1]]).toMatchObject([
      6,
      { name: b.role.name, heroId: 'orik', team: 'blue', spells: ['s_smite', 's_flash'] },
    ]);
    const onBotLane = roster.filter(({ lane }) => lane === 'bot');
    // The bots' heroes are drawn at random, but by lane: picksOfTeam takes a hero whose role suits
    // the lane if one is left. So the role on the bot lane is certain, though not the hero.
    expect(onBotLane.map(({ heroId }) => HERO_DATA_TABLE.get(heroId!)?.role)).toEqual(['射手', '射手']);
  });

  test('friends who change sides at the same moment all find a seat, and a double click does not ask for another', async () => {
    const [c, d] = [await enter(), await enter()];
    await a.lobby.createCustomRoom('3v3', 'match');
    const { roomCode } = (await a.hears('onCustomRoom'))[0]!;
    for (const { lobby } of [b, c]) await lobby.joinCustomRoom(roomCode);
    // a and c start on blue and b on red. The moves fill red with all three; the second click of c
    // finds him no longer on blue and changes nothing, so d can still join on blue.
    await Promise.all([a, c, c].map(({ lobby }) => lobby.moveTeam('red')));
    await d.lobby.joinCustomRoom(roomCode);
    // From now on, nobody's status is news that would show the room again.
    takeAttendance(lobbyOf(running.server));
    const reloaded = await enter(d);
    await reloaded.hears('onCustomRoom', (room) => room?.members.length === 4);
    reloaded.lobby.leaveCustomRoom();
    await reloaded.hears('onCustomRoom', (room) => room === null);
    await refused(reloaded.lobby.joinCustomRoom('000000'), 'ROOM_NOT_FOUND');
    // Whoever is in a trial could not start for the others.
    await b.lobby.setPlaying('adventure');
    a.lobby.leaveCustomRoom();
    // b has been in the room longer, but is busy with his trial. leaveRoom therefore prefers c as
    // the new owner.
    await b.hears('onCustomRoom', (room) => room?.hostId === c.roleId && room?.members.length === 2);
    serve({ isBlocked: () => true });
    await refused(reloaded.lobby.joinCustomRoom(roomCode), 'BLOCKED');
  });

  test('in a full room, two who want to change sides trade places, and nobody else is moved', async () => {
    await a.lobby.createCustomRoom('1v1', 'match');
    const { roomCode } = (await a.hears('onCustomRoom'))[0]!;
    await b.lobby.joinCustomRoom(roomCode);
    // Moves write into the same arrays, so this reference shows the seats on the server at any
    // time. Attendance alone could not tell who sits where.
    const { slots } = lobbyOf(running.server).rooms.get(roomCode)!;
    // From now on, nobody's status is news that would show the room again.
    takeAttendance(lobbyOf(running.server));
    const blueAfter = async (...wishes: [LobbyPlayer, PlayTeam][]) => {
      for (const [{ lobby }, side] of wishes) await lobby.moveTeam(side);
      return slots.blue[0]!.player.roleId;
    };
    // Asking twice is no second wish, and whoever asks for his own side has changed his mind.
    expect(await blueAfter([a, 'red'], [a, 'red'], [a, 'blue'], [b, 'blue'])).toBe(a.roleId);
    // b's wish is still open, so this one completes the trade at once: a goes to red and b to
    // blue. The trade clears b's wish, which is why a can't get back in the next step by asking
    // alone.
    expect(await blueAfter([a, 'red'])).toBe(b.roleId);
    expect(await blueAfter([a, 'blue'])).toBe(b.roleId);
    await b.hears('onCustomRoom', (room) => room?.members[0]?.playerId === b.roleId);
  });

  test('whoever was cut off for too long hosts his room again when he is back, but not whoever has left it or begun a trial', async () => {
    const lobby = lobbyOf(running.server);
    const c = await enter();
    await a.lobby.createCustomRoom('3v3', 'match');
    const { roomCode } = (await a.hears('onCustomRoom'))[0]!;
    for (const guest of [b, c]) await guest.lobby.joinCustomRoom(roomCode);
    const { roleId: hostId } = a;
    const room = lobby.rooms.get(roomCode)!;
    const cutOff = async (player: LobbyPlayer) => {
      player.lobby.disconnect();
      await vi.waitFor(() => expect(lobby.players.get(player.roleId)!.line).toBeUndefined());
      // 39 seconds are enough for an absent player to lose his seat when attendance is taken, as
      // long as there are others in the room.
      wait(39);
      takeAttendance(lobby);
    };
    const hostAfter = async (player: LobbyPlayer) => {
      await player.lobby.joinCustomRoom(roomCode);
      return room.owner.roleId;
    };
    const cutOffHeir = async () => {
      const heir = [b, c].find(({ roleId }) => roleId === room.owner.roleId)!;
      await cutOff(heir);
      return heir;
    };
    await cutOff(a);
    // First a and then his heir are cut off, so the third player hosts the room. The heir gets it
    // back when he returns, and a takes it from him, because he was lost before him.
    const standIn = await cutOffHeir();
    expect(await hostAfter(standIn)).toBe(standIn.roleId);
    expect(await hostAfter(a)).toBe(hostId);
    // Leaving on purpose gives up the claim, unlike a lost line. When a joins again, he is a
    // guest.
    a.lobby.leaveCustomRoom();
    expect(await hostAfter(a)).not.toBe(hostId);
    const adventurer = await cutOffHeir();
    // He is back in the lobby, but begins a trial before he joins. admit then gives him a seat,
    // but not the room, since he couldn't start for the others.
    await adventurer.lobby.connect();
    await adventurer.lobby.setPlaying('adventure');
    expect(await hostAfter(adventurer)).not.toBe(adventurer.roleId);
  });

  test("the host of a custom room can start without a guest who isn't ready and keeps his seat, but not without one who only lost his line", async () => {
    const late = await enter();
    await a.lobby.createCustomRoom('3v3', 'match');
    const { roomCode } = (await a.hears('onCustomRoom'))[0]!;
    for (const { lobby } of [late, b]) await lobby.joinCustomRoom(roomCode);
    await b.lobby.updateCustomMember({ heroId: 'orik', ready: true });
    await refused(a.lobby.startCustomRoom(), 'PARTY_NOT_READY');
    b.lobby.disconnect();
    // Without a line, b is shown as not ready. This is only what the others see: his own flag
    // stays set, so startRoom takes him along, while late, who never got ready, is left out.
    await a.hears('onCustomRoom', (room) =>
      room?.members.every(({ name, ready }) => name !== b.role.name || !ready),
    );
    await a.lobby.startCustomRoom(true);
    const back = await enter(b);
    const [{ roster }] = await back.hears('onMatchStart');
    expect(roster.filter(({ isBot }) => !isBot)).toMatchObject([
      { name: a.role.name },
      { name: b.role.name, heroId: 'orik' },
    ]);
    // Whoever leaves the match early can get ready for the next one, but is still missing.
    await back.lobby.updateCustomMember({ ready: true });
    await back.hears(
      'onCustomRoom',
      (room) => room?.members.some(({ name, ready, away }) => name === b.role.name && ready && away) ?? false,
    );
    // late keeps his seat, so the room still has three members. He just isn't told of a match in
    // which he has no part.
    await late.hears('onCustomRoom', (room) => room?.members.length === 3);
    expect(late.heard('onMatchStart')).toEqual([]);
  });

  test('whoever is telling friends a code in another app keeps his party or room until they come, and has time to return', async () => {
    const lobby = lobbyOf(running.server);
    // Both kinds of company must behave alike, so the same steps run once with a room and once
    // with a party. joinPartyByCode takes the code of either.
    for (const found of [
      () => a.lobby.createCustomRoom('1v1', 'match'),
      () => a.lobby.createParty('match_5v5'),
    ]) {
      await found();
      const host = lobby.players.get(a.roleId)!;
      a.lobby.disconnect();
      await vi.waitFor(() => expect(host.line).toBeUndefined());
      // Alone, the host may stay away for 100 seconds without losing anything, as nobody is
      // waiting for him.
      wait(100);
      takeAttendance(lobby);
      await b.lobby.joinPartyByCode((host.party ?? host.room)!.code);
      // Counted from his departure, he has been away for 125 seconds now. The arrival of b must
      // have started the time anew, or he would lose his place here.
      wait(25);
      takeAttendance(lobby);
      // The next round starts from this page, since the old one is disconnected.
      a = await enter(a);
      expect(host.party?.leader ?? host.room?.owner).toBe(host);
    }
  });

  test('friends in a custom room face the bosses of the doom mode together', async () => {
    await a.lobby.createCustomRoom('5v5', 'doom');
    await b.lobby.joinCustomRoom((await a.hears('onCustomRoom'))[0]!.roomCode);
    const [room] = await b.hears('onCustomRoom');
    // In other rooms, the second player would be put on red. Here blue is filled first, because
    // red belongs to the bosses.
    expect(room?.members.map(({ team }) => team)).toEqual(['blue', 'blue']);
  });

  test('a custom room on the bridge plays with the spells of the bridge', async () => {
    await a.lobby.createCustomRoom('aram', 'match');
    await a.hears('onCustomRoom');
    await a.lobby.startCustomRoom();
    const [{ roster }] = await a.hears('onMatchStart');
    // Arrays are not equal to each other in a set, so each pair of spells is joined to a text. A
    // single entry means that all players and bots have the same pair in the same order.
    expect(new Set(roster.map(({ spells }) => spells?.join()))).toEqual(new Set(['s_snowball,s_flash']));
  });

  test('an account plays one match at a time, in whatever region', async () => {
    const { role } = await a.client.createRole('kunlun_1', '第二化身', 'lyra');
    // The same account with a second role in another region. To the lobby, this is another player
    // with a line of his own, so only the account connects the two.
    const elsewhere = await enter({ ...a, role });
    // Both rooms exist before the match begins. The refusal for the second role thus comes from
    // starting, not from creating a room.
    for (const { lobby } of [a, elsewhere]) await lobby.createCustomRoom('1v1', 'match');
    await a.lobby.startCustomRoom();
    await b.lobby.createCustomRoom('1v1', 'match');
    const { roomCode } = (await b.hears('onCustomRoom'))[0]!;
    await refused(a.lobby.joinCustomRoom(roomCode), 'PLAYER_BUSY');
    await refused(a.lobby.createCustomRoom('1v1', 'match'), 'PLAYER_BUSY');
    await refused(elsewhere.lobby.startCustomRoom(), 'PLAYER_BUSY');
    await party('match_1v1', elsewhere);
    await refused(elsewhere.lobby.startQueue(), 'PLAYER_BUSY');
  });
});

describe('what players hear of each other', () => {
  test('friends and sect members see what a player is doing, unless the player is hidden', async () => {
    const mate = await enter();
    serve({
      // Only a has a friend and a sect here. b hears of him as a friend and mate as a sect member,
      // so each of the two ways is tested alone.
      friendsOf: (roleId) => (roleId === a.roleId ? [b.roleId] : []),
      sectOf: (roleId) => (roleId === a.roleId ? { name: '青云', roleIds: [mate.roleId] } : undefined),
    });
    await party('match_5v5', a);
    for (const other of [b, mate])
      await other.hears('onPresence', (roleId, status) => roleId === a.roleId && status === 'in_party');
    const told = b.heard('onPresence').length;
    const back = await enter(a);
    // The reload itself makes news of a. Waiting for it keeps that news from arriving in the
    // middle of the following steps.
    await vi.waitFor(() => expect(b.heard('onPresence').length).toBeGreaterThan(told));
    await back.lobby.setPlaying('bots');
    await b.hears('onPresence', (_, status) => status === 'in_match');
    await party('match_5v5', b);
    await refused(b.lobby.inviteToParty(a.roleId), 'PLAYER_BUSY');
    // A page that is closed can't say that its match is over.
    const again = await enter(a);
    await b.hears('onPresence', (_, status) => status === 'in_party');
    await again.lobby.setInvisible(true);
    await b.hears('onPresence', (_, status) => status === 'offline');
  });

  test('a mate who fights bots is shown in a match, unless he is ready: then his party can search', async () => {
    await party('match_5v5', a, b);
    await b.lobby.setPlaying('bots');
    // The helper had made b ready, and a ready member isn't shown in a match against bots. He
    // takes it back first, so that the status can be seen.
    await b.lobby.setPartyReady(false);
    const isShown = (wanted: string) =>
      a.hears('onParty', (shown) => shown?.members.some(({ status }) => status === wanted) ?? false);
    await isShown('in_match');
    await b.lobby.setPartyReady(true);
    await a.lobby.startQueue();
    wait(10);
    await b.hears('onReady');
  });

  test.each([
    ['leads his party now', () => a.lobby.transferPartyLeader(b.roleId)],
    ['has left his party', () => b.lobby.leaveParty()],
  ])('whoever was ready and %s is shown in his match against bots', async (_, change) => {
    await party('match_5v5', a, b);
    await b.lobby.setPlaying('bots');
    // b is ready in his party, which counts for more than his match against bots. Either change
    // takes that readiness away, and the match becomes visible.
    expect(presenceOf(running.server, b.roleId)).toBe('in_party');
    await change();
    expect(presenceOf(running.server, b.roleId)).toBe('in_match');
  });

  test('a message reaches its channel, but nobody who has blocked its author, and cannot pretend to be the system', async () => {
    const foe = await enter();
    serve({
      // True only for a and foe together, in whichever order they are given, so b hears both of
      // them.
      isBlocked: (...pair) => pair.includes(foe.roleId) && pair.includes(a.roleId),
      sectOf: () => ({ name: '青云', roleIds: [a.roleId, b.roleId] }),
    });
    await party('match_5v5', a);
    await a.lobby.sendPartyChat('party');
    await a.lobby.sendWorldChat('world', { kind: 'system' });
    await a.lobby.sendSectChat('sect');
    await refused(a.lobby.sendPrivateChat(foe.roleId, 'unwanted'), 'BLOCKED');
    await a.lobby.sendPrivateChat(b.roleId, 'private');
    // The private message was sent last. Once both have it, everything before it has arrived too,
    // and the lists can be compared.
    await Promise.all([a, b].map((player) => player.hears('onChat', ({ text }) => text === 'private')));
    const texts = [a, b, foe].map((player) =>
      player
        .heard('onChat')
        .map(([{ text, kind }]) => kind ?? text)
        .join(),
    );
    expect(texts).toEqual(['party,world,sect,private', 'world,sect,private', '']);
    const spam = async () => {
      // requirePatience starts with an allowance of ten per role, and the messages above have used
      // some of it already, so twelve in a row can't all pass.
      for (let line = 0; line < 12; line++) await a.lobby.sendWorldChat('spam');
    };
    await refused(spam(), 'RATE_LIMITED', { seconds: 1 });
  });

  test('a line that is sent again because its answer was lost is heard once, whichever way it takes', async () => {
    const { client, lobby, role } = a;
    // Each key is sent over both ways but heard once, which gives 2. The two without a key are
    // sent once each and are separate messages despite the same text, which gives 2 more, so 4 in
    // all.
    for (const key of ['first', 'second', undefined, undefined]) {
      await lobby.sendPrivateChat(b.roleId, '在吗', { key });
      if (key) await client.sendPrivateChat(role.regionId, b.roleId, '在吗', key);
    }
    await lobby.sendPrivateChat(b.roleId, '完', { key: 'third' });
    await b.hears('onChat', ({ text }) => text === '完');
    expect(b.heard('onChat').filter(([{ text }]) => text === '在吗')).toHaveLength(4);
  });

  test('a whisper waits for the return of whoever was away, or has not read it', async () => {
    const foe = await enter();
    wait(60);
    await a.lobby.sendPrivateChat(b.roleId, 'heard');
    await b.hears('onChat', ({ text }) => text === 'heard');
    // Marks only what b has read so far. The next whisper reaches his page as well, but isn't
    // marked, so it must come again when he returns.
    await b.client.readWhispers(b.role.regionId, a.roleId, running.server.clock.now());
    await a.lobby.sendPrivateChat(b.roleId, 'unread');
    await b.hears('onChat', ({ text }) => text === 'unread');
    // The waits of a minute keep the messages well apart from the moments at which b leaves and
    // returns. Messages within a few seconds of a lost line could be sent again for that reason
    // alone.
    wait(60);
    b.lobby.disconnect();
    await vi.waitFor(() => expect(presenceOf(running.server, b.roleId)).toBe('offline'));
    await foe.lobby.sendPrivateChat(b.roleId, 'unwanted');
    await foe.hears('onChat', ({ text }) => text === 'unwanted');
    await a.lobby.sendPrivateChat(b.roleId, 'missed');
    await a.hears('onChat', ({ text }) => text === 'missed');
    // Whoever was not addressed must hear nothing on arrival. The answer to setInvisible shows
    // that the greeting is complete before this is checked.
    const stranger = await enter();
    await stranger.lobby.setInvisible(false);
    expect(stranger.heard('onChat')).toEqual([]);
    // The block comes after foe's whisper was kept. It is left out on return nevertheless, so
    // blocks also hold for messages that are already waiting.
    serve({ isBlocked: (...pair) => pair.includes(foe.roleId) });
    wait(60);
    const back = await enter(b);
    await back.hears('onChat', ({ text }) => text === 'missed');
    expect(back.heard('onChat').map(([{ text }]) => text)).toEqual(['unread', 'missed']);
  });

  test('after the update that brought the marks, a whisper of the time before waits until it is read, too', async () => {
    await a.lobby.sendPrivateChat(b.roleId, 'heard');
    await b.hears('onChat');
    wait(60);
    b.lobby.disconnect();
    await vi.waitFor(() => expect(presenceOf(running.server, b.roleId)).toBe('offline'));
    wait(60);
    await a.lobby.sendPrivateChat(b.roleId, 'missed');
    // Gives all stored lines the state of those written before there were marks. The server must
    // then tell by the time what b has missed: the first was sent while he was there, the second
    // after he had left.
    running.server.db.run('UPDATE chat_lines SET unread = NULL');
    running = await running.restart();
    // Two visits, because hearing the whisper is not reading it. After the first one, it must
    // still be waiting.
    for (let visit = 1; visit <= 2; visit++) {
      const back = await enter(b);
      await back.lobby.setInvisible(false);
      expect(back.heard('onChat').map(([{ text }]) => text)).toEqual(['missed']);
      back.lobby.disconnect();
      await vi.waitFor(() => expect(presenceOf(running.server, b.roleId)).toBe('offline'));
      wait(60);
    }
  });

  test('what a party said while a member was away waits for him, and a reloaded page hears all that he has heard there', async () => {
    await party('match_5v5', a);
    // b is not in the party yet. talks keeps the hearers with each line, so this one is not shown
    // to him later, although he belongs to the party by then.
    await a.lobby.sendPartyChat('early');
    await b.lobby.joinPartyByCode((await a.hears('onParty'))[0]!.code);
    await a.lobby.sendPartyChat('heard');
    await b.hears('onChat');
    // With a minute in between, the first message is older than what a returning page is told
    // again. b's page, which comes back by itself, therefore gets missed and not heard a second
    // time.
    wait(60);
    lobbyOf(running.server).players.get(b.roleId)!.line!.socket.terminate();
    await vi.waitFor(() => expect(presenceOf(running.server, b.roleId)).toBe('offline'));
    await a.lobby.sendPartyChat('missed');
    await b.hears('onChat', ({ text }) => text === 'missed');
    const reloaded = await enter(b);
    await reloaded.hears('onChat', ({ text }) => text === 'missed');
    // Both pages end with the same two lines: one kept heard and was sent the rest, the other
    // started empty and was sent all that its player could hear in the party.
    for (const page of [b, reloaded])
      expect(page.heard('onChat').map(([{ text }]) => text)).toEqual(['heard', 'missed']);
  });

  test('voice connects players who belong together, and nobody else', async () => {
    const pushes: VoicePush[] = [];
    // Sent as a raw request, since the text only serves to tell the attempts apart in the list of
    // pushes.
    const signal = (sdp: string) =>
      a.lobby.call({ t: 'voice.signal', toRoleId: b.roleId, payload: { kind: 'offer', sdp } });
    b.lobby.subscribeVoice((push) => pushes.push(push));
    for (const { lobby } of [a, b]) await lobby.call({ t: 'voice.join', scope: 'match', muted: true });
    await signal('as a stranger');
    await a.lobby.createCustomRoom('1v1', 'match');
    await b.lobby.joinCustomRoom((await a.hears('onCustomRoom'))[0]!.roomCode);
    // The room puts a and b on different sides. Voice is grouped again at once, so the next signal
    // is judged by that state and not by the one before.
    regroupVoice(lobbyOf(running.server));
    await signal('as an opponent');
    await party('match_5v5', a, b);
    await vi.waitFor(() =>
      expect(pushes.at(-1)).toMatchObject({ peers: [{ roleId: b.roleId }, { roleId: a.roleId }] }),
    );
    await signal('as a mate');
    const { regionId } = a.role;
    await a.client.setBlock(regionId, b.roleId, true);
    await vi.waitFor(() => expect(pushes.at(-1)).toMatchObject({ peers: [{ roleId: b.roleId }] }));
    await signal('as a blocked mate');
    await a.client.setBlock(regionId, b.roleId, false);
    a.lobby.disconnect();
    await vi.waitFor(() => expect(pushes.at(-1)).toMatchObject({ action: 'leave' }));
    // Four signals were sent, and only the one between mates may arrive. As a stranger, as an
    // opponent and while blocked, a gets nothing through to b.
    expect(pushes.filter(({ t }) => t === 'voice.signal')).toMatchObject([
      { fromRoleId: a.roleId, payload: { sdp: 'as a mate' } },
    ]);
  });
});

describe('a hostile socket', () => {
  const frame = (message: object) => JSON.stringify({ rid: 1, ...message });

  // The second value says whether the socket greets properly first. The first two rows test the
  // greeting itself; the oversized message has 40,000 characters, above the limit of 32,000, and
  // the flood of 2000 goes far beyond the 300 that may come at once.
  test.each([
    ['has a false token', false, [frame({ t: 'hello', token: 'x', regionId: 'x' })]],
    ['skips the greeting', false, [frame({ t: 'party.create', modeId: 'match_5v5' })]],
    ['sends junk', true, ['{']],
    ['sends no record', true, ['null']],
    ['sends too much at once', true, [frame({ t: 'ping', at: 1, ballast: 'x'.repeat(40_000) })]],
    ['floods', true, Array(2000).fill(frame({ t: 'ping', at: 1 }))],
  ])('that %s is closed, and the others go on', async (_, greets, frames) => {
    const socket = await rawSocket(greets ? await running.player() : undefined);
    for (const each of frames) socket.send(each);
    await once(socket, 'close');
    await a.lobby.createParty('match_5v5');
  });

  test('that stops reading is dropped before its backlog grows', async () => {
    const player = await running.player();
    (await rawSocket(player)).pause();
    // Half a million characters at a time. The first ones vanish into buffers of the system, so
    // pushing is repeated every millisecond until the server has dropped the socket and there is
    // nobody left to push to.
    const push = () =>
      pushToRole(running.server, player.role.roleId, { t: 'notice', code: 'x'.repeat(500_000) });
    await vi.waitFor(() => expect(push()).toBe(false), { interval: 1, timeout: 30_000 });
  });

  test.each(['party.join', 'custom.join'] as const)(
    'cannot try one code after the other with %s',
    async (t) => {
      // Thirty guesses are more than requirePatience lets a role make at once. All are wrong, so
      // allSettled is needed to collect the reasons of the refusals.
      const guesses = Array.from({ length: 30 }, () => a.lobby.call({ t, code: '000000' }));
      const answers = await Promise.allSettled(guesses);
      const refusals = answers.map((answer) => answer.status === 'rejected' && answer.reason.errorName);
      expect(refusals).toContain(String(API_ERROR_CODES.RATE_LIMITED));
    },
  );

  test('gets errors for unknown or invalid messages, and cannot gain anything with additional fields', async () => {
    // Every plain object inherits a property of this name. It must not be taken for a request that
    // the lobby knows.
    await refused(a.lobby.call({ t: 'constructor' } as never), 'BAD_REQUEST');
    await refused(a.lobby.setPartyLanes(['mid', 'mid']), 'VALIDATION_FAILED', { field: 'lanes' });
    // The additional role id is that of b, but a request is always about the player of its own
    // socket. The party founded afterwards belongs to a, which shows that the connection hasn't
    // changed hands.
    await a.lobby.call({ t: 'presence.invisible', invisible: false, roleId: b.roleId } as never);
    await a.lobby.createParty('match_5v5');
    await a.hears('onParty', (party) => party?.leaderRoleId === a.roleId);
  });

  async function rawSocket(player: TestPlayer | undefined): Promise<WebSocket> {
    // Replacing http also turns https into wss. The empty listener is needed because an error
    // event without any listener would be thrown and end the test run.
    const socket = new WebSocket(`${running.url.replace('http', 'ws')}/ws/lobby`).on('error', () => {});
    await once(socket, 'open');
    if (!player) return socket;
    socket.send(frame({ t: 'hello', token: player.client.accessToken, regionId: player.role.regionId }));
    // The first message is the welcome. Waiting for it makes sure that the server treats the
    // following frames as those of a player.
    await once(socket, 'message');
    return socket;
  }
});

/**
 * Without an argument, a new player enters. With a known one, the same player opens another page,
 * which replaces the one in use.
 */
async function enter(known?: TestPlayer): Promise<LobbyPlayer> {
  const player = await enterLobby(running, known);
  entered.push(player);
  return player;
}

/**
 * The answers are added to those given before. Tests that serve only blocks or standings can still
 * start matches with startMatch from beforeEach.
 */
function serve(answers: Partial<LobbyNeighbours>): void {
  serveLobby(running.server, answers);
}

/**
 * Moves only the server's clock and takes no real time, so pushes caused by it still have to be
 * awaited.
 */
function wait(seconds: number): void {
  running.server.clock.advance(seconds * 1000);
}

/**
 * Compares the text that a player would read, so the parameters must be right as well as the name
 * of the error.
 */
function refused(request: Promise<void>, name: ApiErrorName, params?: MessageParams): Promise<void> {
  return expect(request).rejects.toThrow(errorMessage(API_ERROR_CODES[name], params));
}

/**
 * Members are made ready, but the leader isn't, as he counts as ready anyway. The party returns
 * able to queue at once.
 */
async function party(modeId: string, leader: LobbyPlayer, ...members: LobbyPlayer[]): Promise<void> {
  await leader.lobby.createParty(modeId);
  const [founded] = await leader.hears('onParty');
  for (const { lobby } of members) {
    await lobby.joinPartyByCode(founded!.code);
    await lobby.setPartyReady(true);
  }
}

/**
 * Two parties of one search for the same mode, so a and b meet as opponents and not as mates.
 */
async function duel(modeId: string): Promise<void> {
  for (const player of [a, b]) {
    await party(modeId, player);
    await player.lobby.startQueue();
  }
}

/**
 * Waits for each player's own proposal before accepting, as it may reach the pages at different
 * times.
 */
async function accept(...players: LobbyPlayer[]): Promise<void> {
  for (const player of players) {
    await player.hears('onReady', (ready) => ready);
    await player.lobby.acceptReady();
  }
}

async function soloDraft(modeId: string): Promise<void> {
  await party(modeId, a);
  await a.lobby.startQueue();
  wait(4);
  await accept(a);
}

/**
 * Picks nothing and lets the time for choosing pass, then the time of the final phase. The phase
 * is awaited in between, because a single long wait could not show that the draft went through it.
 */
async function runOutDraft(): Promise<void> {
  wait(45);
  await a.hears('onDraft', ({ phase }) => phase === 'final');
  wait(15);
}
