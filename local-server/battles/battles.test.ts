/*
 * Plays online matches on a test server that is started anew for each test, mostly through sockets
 * like those of real clients. The arena's timer keeps advancing the matches in the background,
 * while some tests also push a match forward by hand to pass minutes at once. Messages take effect
 * only when the event loop gets a turn, so the tests poll for results instead of expecting them
 * immediately. What a player sees is checked by decoding the frames received so far.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { TICK_DT } from '#core/model/basics';
import { befriend } from '#server/testing/acquaintances';
import { enterLobby } from '#server/testing/lobby-player';
import { joinBattle, openBattle } from '#server/testing/online-match';
import { startTestServer, type TestServer } from '#server/testing/test-server';
import { ReplayTransport } from '#shared/replay/replay-transport';
import { type CmdAck, MoveFlags, type WireCommand } from '#shared/wire/command-record';
import { decodeEventBlock } from '#shared/wire/event-codec';
import { itemIdToWireIndex } from '#shared/wire/id-tables';
import { decodeSnapshotFrame } from '#shared/wire/snapshot-codec';
import { createSnapshotDecodeState } from '#shared/wire/snapshot-state';
import { CastTargetKind, ChatChannel, WireCommandType } from '#shared/wire/wire-enums';
import { setInvisible } from '../roles/presence';
import { arenaOf } from './arena';
import type { Battle } from './battle';
import { Player } from './player';
import { voteOnSurrender } from './surrender';

type Peer = Awaited<ReturnType<typeof joinBattle>>;

let local: TestServer;
beforeEach(async () => {
  local = await startTestServer();
});
afterEach(() => local.close());

/**
 * Resolves only when both players have connected and loaded. Until then the phase is 'loading' and
 * the world does not tick.
 */
async function startDuel(modeId = 'ranked_1v1') {
  const [ann, bob] = [await local.player(), await local.player()];
  const battle = openBattle(local, modeId, { blue: [ann], red: [bob] });
  const { matchId } = battle;
  const [blue, red] = [await joinBattle(local, ann, { matchId }), await joinBattle(local, bob, { matchId })];
  // The match begins when all of its players have loaded, without waiting for the 90 second limit.
  for (const peer of [blue, red]) peer.send({ t: 'load', progress: 100 });
  await vi.waitFor(() => expect(battle.phase).toBe('playing'));
  return { ann, bob, battle, matchId, blue, red };
}

function skip(battle: Battle, seconds: number): void {
  // Five steps of 0.2 seconds make a second. The loop never yields, so no message from a socket is
  // handled in the meantime, and a long skip counts as silence of the players.
  for (let steps = seconds * 5; steps > 0; steps--) battle.step(0.2);
}

/** Both players stand still but stay connected. */
function idle(battle: Battle, minutes: number): void {
  const { ai } = battle.world;
  // Three spells of 20 seconds make a minute. Noting activity after each one keeps the players
  // from being treated as absent.
  for (let spells = minutes * 3; spells > 0; spells--) {
    skip(battle, 20);
    for (const { playerId } of battle.players) ai.recordHumanActivity(playerId, battle.world.timeSec);
  }
}

/** Decodes all frames of a player. Throws an error if one does not fit the previous ones. */
function picture(peer: Peer) {
  // Frames build on earlier ones, so decoding has to begin with the first frame and go through
  // them in order with one state.
  const state = createSnapshotDecodeState();
  const frames = peer.heard('frame').map(({ snapshot }) => decodeSnapshotFrame(snapshot, state));
  // Throws if no frame has arrived yet. Inside a polling check, that only means another attempt.
  const { serverTick: tick, ackCmdSeq: ack } = frames.at(-1)!;
  // Not every frame carries the statistics, so the latest one that does is used.
  const stats = frames.findLast(({ globalStats }) => globalStats)?.globalStats;
  return { entities: state.entities, tick, ack, stats };
}

const notices = (peer: Peer) => peer.heard('notice').map(({ code }) => code);

test('players see only their own side, and control their own hero only with the latest connection', async () => {
  const { battle, blue, red } = await startDuel();
  const [own, enemy] = battle.seats.map(({ hero }) => hero);
  // The first batch names epoch 9, which is not that of the connection, and must be ignored; the
  // second names the current epoch 1. Only Q (slot 0) may therefore be learned, not W (slot 1).
  for (const [sessionEpoch, slot] of [
    [9, 1],
    [1, 0],
  ] as const) {
    const commands = [{ type: WireCommandType.LevelUp, seq: 7, slot }];
    blue.send({ t: 'cmd', batch: { sessionEpoch, clientTick: 0, commands } });
  }
  // The message to the own team goes first. If it reached the opponent, it would be there before
  // 'all' and spoil the comparison below.
  blue.send({ t: 'chat', channel: 0, text: 'ours' });
  blue.send({ t: 'chat', channel: 1, text: 'all' });
  await vi.waitFor(() => expect(picture(blue).ack).toBe(7));
  await vi.waitFor(() => expect(red.heard('chat').map(({ text }) => text)).toEqual(['all']));
  await vi.waitFor(() =>
    expect([own!.skills!.Q.rank, own!.skills!.W.rank, enemy!.skills!.Q.rank]).toEqual([1, 0, 0]),
  );
  // Both heroes exist in the world, but the enemy is out of sight and must be missing from the
  // frames, not just hidden on the screen.
  expect([own, enemy].map((hero) => picture(blue).entities.has(hero!.id))).toEqual([true, false]);
});

test('whom a player has blocked is not heard in a match either, and a message that comes too soon is refused', async () => {
  const { ann, bob, blue, red } = await startDuel();
  await bob.client.setBlock(bob.role.regionId, ann.role.roleId, true);
  blue.send({ t: 'chat', channel: 1, text: 'noob' });
  // Once the sender hears his own words, the server has passed them on. Only then is their absence
  // on the other side conclusive.
  await vi.waitFor(() => expect(blue.heard('chat')).toHaveLength(1));
  red.send({ t: 'chat', channel: 1, text: 'gl' });
  await vi.waitFor(() => expect(red.heard('chat').map(({ text }) => text)).toEqual(['gl']));
  // Eight more lines in a row are too many, and the sender is told so.
  for (let line = 0; line < 8; line++) red.send({ t: 'chat', channel: 1, text: 'gl' });
  await vi.waitFor(() => expect(notices(red)).toContain('chat_too_fast'));
});

test('who has loaded first can shop and learn while the others load', async () => {
  const [ann, bob] = [await local.player(), await local.player()];
  const battle = openBattle(local, 'ranked_1v1', { blue: [ann], red: [bob] });
  const blue = await joinBattle(local, ann, { matchId: battle.matchId });
  const itemId = itemIdToWireIndex('c_hp')!;
  const commands = [
    { type: WireCommandType.LevelUp, seq: 0, slot: 0 },
    { type: WireCommandType.Buy, seq: 1, itemId },
  ];
  blue.send({ t: 'cmd', batch: { sessionEpoch: 1, clientTick: 0, commands } });
  // An acknowledgement of 1 covers both orders. No tick runs during loading, so this frame has to
  // be sent outside the regular ones.
  await vi.waitFor(() => expect(picture(blue).ack).toBe(1));
  const { items, selfDetail } = picture(blue).entities.get(battle.seats[0]!.hero.id)!;
  expect([battle.phase, items.includes(itemId), selfDetail?.skillLevels[0]]).toEqual(['loading', true, 1]);
});

test('a surrender is settled once: rank, gold, history, likes, reports and the replay', async () => {
  const { ann, bob, battle, matchId, blue, red } = await startDuel();
  const before = (await ann.client.assets()).balances.spirit_stone!;
  // A surrender right at the beginning would not count as a match, so some minutes have to pass
  // first.
  idle(battle, 3);
  red.send({ t: 'vote', voteKind: 1 });
  // The repeated vote must not settle the match a second time; the balance below rises by 350
  // once.
  red.send({ t: 'vote', voteKind: 1 });
  await blue.closed;
  expect(blue.heard('over')).toMatchObject([{ over: { winner: 'blue', reason: 'surrender' } }]);
  expect((await ann.client.assets()).balances.spirit_stone).toBe(before + 350);
  // One of the five placement matches is used up, which leaves 4.
  expect(await ann.client.rankMe(ann.role.regionId)).toMatchObject({
    games: 1,
    wins: 1,
    rank: { placementLeft: 4 },
  });
  expect((await bob.client.history()).items).toMatchObject([{ matchId, win: false, mvp: 'loser_mvp' }]);
  expect((await ann.client.historyStats()).stats).toMatchObject({ games: 1, mvp: 1, winRate: 100 });
  expect((await local.client().rankLaneLeaderboard(ann.role.regionId, 'all', 9)).entries).toMatchObject([
    { lanePower: 42 },
    { lanePower: 18 },
  ]);

  const { roleId, regionId } = bob.role;
  const like = (by = ann) => by.client.likePlayer(matchId, `r_${roleId}`);
  // Two likes at the same time count as one, as the match detail shows below. Neither the player
  // himself nor somebody who wasn't in the match can give one.
  await Promise.all([like(), like()]);
  for (const by of [bob, await local.player()]) await expect(like(by)).rejects.toMatchObject({ code: 10010 });
  const { players } = (await bob.client.matchDetail(matchId)).match;
  expect(players).toMatchObject([{ payout: { gold: 350, jade: 35 } }, { isMe: true, likes: 1 }]);
  const report = () => ann.client.report(regionId, { matchId, targetRoleId: roleId, category: 'afk' });
  expect(await report()).toMatchObject({ status: 'rejected' });
  // A report that was rejected still counts as made, so a second one is an error.
  await expect(report()).rejects.toMatchObject({ code: 16009 });
  const isReportedFor = async ({ client }: typeof ann) =>
    (await client.matchDetail(matchId)).match.players.map(({ isReported }) => isReported);
  // The mark is visible only to the person who reported, not to the one reported.
  expect([await isReportedFor(ann), await isReportedFor(bob)]).toEqual([
    [false, true],
    [false, false],
  ]);

  const [listed] = (await ann.client.replays()).replays;
  const replay = new ReplayTransport(await ann.client.replayBytes(listed!.replayId));
  const fog = vi.fn();
  replay.onFogOverride(fog);
  await replay.connect({ initialFogView: 'red' });
  expect(fog).toHaveBeenLastCalledWith(expect.any(Uint8Array));
  await expect(ann.client.replayBytes('../vantor-rift')).rejects.toMatchObject({ code: 15003 });
  // Whoever returns after the end gets the stored result instead of being turned away.
  expect((await joinBattle(local, bob, { matchId, reconnect: true })).heard('over')).toHaveLength(1);
});

test('surrendering at once counts as a loss for the players who agreed to it, and not as a match for anybody', async () => {
  const [ann, outvoted] = [await local.player(), await local.player()];
  const [bob, cat] = [await local.player(), await local.player()];
  const battle = openBattle(local, 'ranked_3v3', { blue: [ann], red: [outvoted, bob, cat] });
  const before = await ann.client.assets();
  // Two of three votes are enough. The votes are cast directly, since nobody in this match has a
  // connection.
  for (const { accountId } of [bob, cat]) voteOnSurrender(battle, battle.seatOf(accountId)!, true);
  // A declared winner ends a match even while it is loading. The arena's timer notices it and
  // stores the result.
  await vi.waitFor(() => expect(battle.over).toBeDefined());
  expect(await ann.client.assets()).toEqual(before);
  await expect(ann.client.claimTask('d_play_1')).rejects.toMatchObject({ errorName: 'TASK_NOT_COMPLETE' });
  // Those who agreed lose one of their five placement matches although no game is counted. The
  // winner and the outvoted player keep all five.
  for (const [{ client, role }, placementLeft] of [
    [ann, 5],
    [outvoted, 5],
    [bob, 4],
    [cat, 4],
  ] as const)
    expect(await client.rankMe(role.regionId)).toMatchObject({ games: 0, rank: { placementLeft } });
});

test('of the duels that end at once, three a day count between the same two, and no more give points for newcomers, once a rank is found', async () => {
  const [ann, bob] = [await local.player(), await local.player()];
  let lastMatchId = '';
  const play = async (modeId: string, loser = bob) => {
    const battle = openBattle(local, modeId, { blue: [ann], red: [loser] });
    lastMatchId = battle.matchId;
    // Nobody has to connect: the arena settles the match as soon as its world has a winner.
    battle.world.declareWinner('blue', 'duel_first_blood');
    await vi.waitFor(() => expect(battle.over).toBeDefined());
    const standings = [ann, loser].map(({ client, role }) => client.rankMe(role.regionId));
    return [(await ann.client.assets()).balances, ...(await Promise.all(standings))];
  };
  // A custom match leaves the ranking alone, so the first ranked one below is game number 1.
  await play('custom');
  const before = (await ann.client.assets()).balances;
  const first = await play('ranked_1v1');
  expect(first).toMatchObject([{ spirit_stone: before.spirit_stone! + 350 }, { games: 1 }, { games: 1 }]);
  await play('ranked_1v1');
  const third = await play('ranked_1v1');
  expect(third).toMatchObject([{}, { games: 3 }, { games: 3 }]);
  // The fourth match between the same two changes nothing: balances and both standings equal those
  // after the third.
  expect(await play('ranked_1v1')).toEqual(third);
  // Three matches against bob and two against newcomers complete the five placement matches. The
  // sixth is the first one after a rank has been found, and only there does the winner's entry
  // carry the mark.
  for (const [games, givesNoPoints] of [
    [4, undefined],
    [5, undefined],
    [6, true],
  ]) {
    expect(await play('ranked_1v1', await local.player())).toMatchObject([{}, { games }, { games: 1 }]);
    const { players } = (await ann.client.matchDetail(lastMatchId)).match;
    expect(players.map((player) => player.givesNoPoints)).toEqual([givesNoPoints, undefined]);
  }
});

test('a bot replaces a missing player until the match is loaded again; a second device takes over the connection', async () => {
  const [ann, bob] = [await local.player(), await local.player()];
  const battle = openBattle(local, 'match_3v3', { blue: [ann, bob], red: [] });
  const { matchId } = battle;
  const [first, ally] = [
    await joinBattle(local, ann, { matchId }),
    await joinBattle(local, bob, { matchId }),
  ];
  for (const peer of [first, ally]) peer.send({ t: 'load', progress: 100 });
  // Pages vote by a message, the native shells by an order.
  const commands = [{ type: WireCommandType.Surrender, seq: 0, vote: 0 }];
  const order = { t: 'cmd', batch: { sessionEpoch: 1, clientTick: 0, commands } } as const;
  // Both kinds of refusal must end the vote. The ally proposes anew in each round, because the
  // refusal has closed the previous vote.
  for (const refusal of [{ t: 'vote', voteKind: 0 } as const, order]) {
    ally.send({ t: 'vote', voteKind: 1 });
    await vi.waitFor(() => expect(first.heard('chat')[0]?.text).toContain('1/2'));
    await vi.waitFor(() =>
      expect(picture(first).stats).toMatchObject({ surrenderActive: true, surrenderYes: 1 }),
    );
    first.send(refusal);
    // With two voters both have to agree, so a single refusal decides.
    await vi.waitFor(() => expect(picture(first).stats).toMatchObject({ surrenderActive: false }));
    expect(first.heard('chat').at(-1)?.text).toBe('投降表决未通过');
  }
  first.socket.terminate();
  await vi.waitFor(() => expect(notices(ally)).toContain('player_disconnected'));
  // Nobody surrenders for a mate who is only reloading the page.
  ally.send({ t: 'vote', voteKind: 1 });
  // The vote stays open instead of succeeding, because the player who has just lost the connection
  // still counts.
  await vi.waitFor(() => expect(picture(ally).stats).toMatchObject({ surrenderActive: true }));
  // Long enough for a bot to take over the seat of a player who has lost the connection.
  skip(battle, 16);
  const seat = battle.world.ai.seats.get(battle.seats[0]!.playerId)!;
  expect(seat.controller).toBe('AI_TAKEOVER');
  expect((await ann.client.activeBattle()).match).toMatchObject({ matchId, lane: battle.seats[0]!.lane });
  const unseen = battle.world.heroes.find(({ team }) => team === 'red')!;
  // Kills are public, the level of an unseen hero is not. The welcome below must contain the score
  // and nothing about level 5.
  Object.assign(unseen, { kills: 2, level: 5 });
  const second = await joinBattle(local, ann, { matchId, reconnect: true });
  const { knownHeroes } = second.heard('welcome')[0]!;
  expect(knownHeroes?.[0]?.shown).toEqual({ kills: 2, deaths: 0, assists: 0 });
  // Connecting is not enough; the bot steers until the page reports that it has loaded.
  expect(seat.controller).toBe('AI_TAKEOVER');
  // Whoever is back but still loading has a say in it, too.
  voteOnSurrender(battle, battle.seatOf(bob.accountId)!, true);
  expect(battle.world.winner).toBeNull();
  second.send({ t: 'load', progress: 100 });
  await vi.waitFor(() => expect(seat.controller).toBe('HUMAN'));
  const third = await joinBattle(local, ann, { matchId, reconnect: true });
  third.send({ t: 'load', progress: 100 });
  await second.closed;
  // The older connection is told why it ends, so that it can be distinguished from a lost one.
  expect(second.heard('error')).toMatchObject([{ code: 'replaced' }]);
  await vi.waitFor(() => expect(picture(third).tick).toBeGreaterThan(490));
  await vi.waitFor(() => expect(seat.disconnectedAt).toBeNull());

  // Who is connected but away cannot keep the others from surrendering.
  skip(battle, 80);
  expect(seat.controller).toBe('AI_TAKEOVER');
  // Nor does a connection that returns by itself bring the player back.
  const fourth = await joinBattle(local, ann, { matchId, reconnect: true });
  // The new connection is open, but the player still counts as disconnected until loading is
  // complete.
  expect(seat.disconnectedAt).not.toBeNull();
  fourth.send({ t: 'load', progress: 100 });
  await vi.waitFor(() => expect(seat.disconnectedAt).toBeNull());
  // After an absence without activity, loading alone doesn't end the takeover, unlike after the
  // lost connection above.
  expect(seat.controller).toBe('AI_TAKEOVER');
  // The absent mate has no say any more, so this single vote is enough.
  ally.send({ t: 'vote', voteKind: 1 });
  await ally.closed;
  expect(ally.heard('over')).toMatchObject([{ over: { reason: 'surrender' } }]);
});

test('a proposal to surrender that nobody answers ends after a minute', async () => {
  const [ann, bob] = [await local.player(), await local.player()];
  const battle = openBattle(local, 'match_3v3', { blue: [ann, bob], red: [] });
  const { matchId } = battle;
  const blue = await joinBattle(local, ann, { matchId });
  const ally = await joinBattle(local, bob, { matchId });
  for (const peer of [blue, ally]) peer.send({ t: 'load', progress: 100 });
  blue.send({ t: 'vote', voteKind: 1 });
  await vi.waitFor(() => expect(picture(ally).stats).toMatchObject({ surrenderActive: true }));
  idle(battle, 1);
  // Remembers the present tick, because a frame from before the end of the vote could still be the
  // latest one received.
  const { tick } = battle.world;
  await vi.waitFor(() => expect(picture(ally).tick).toBeGreaterThan(tick));
  expect(picture(ally).stats).toMatchObject({ surrenderActive: false });
});

test('a hero steered by a stick stops once nothing more is heard of the player, or when he is back', async () => {
  const { ann, battle, matchId, blue } = await startDuel();
  const { hero } = battle.seats[0]!;
  const steer = async (peer: Peer, sessionEpoch: number) => {
    // Steering by stick sets a direction that lasts, so the hero would walk on without further
    // orders.
    const order = { type: WireCommandType.Move, seq: 0, x: 7000, y: 7000, flags: MoveFlags.ANALOG } as const;
    peer.send({ t: 'cmd', batch: { sessionEpoch, clientTick: 0, commands: [order] } });
    await vi.waitFor(() => expect(hero.analogDir).not.toBeNull());
  };
  await steer(blue, 1);
  // Three seconds pass in total, but never more than about one without a message. Waiting for the
  // pong makes sure that the ping was handled before time goes on.
  for (let pings = 1; pings <= 3; pings++) {
    skip(battle, 1);
    blue.send({ t: 'ping', clientTimeMs: pings });
    await vi.waitFor(() => expect(blue.heard('pong')).toHaveLength(pings));
  }
  expect(hero.analogDir).not.toBeNull();
  // Silence is checked once per match second and has to exceed 2 seconds, so it is noticed after
  // about 3 at the latest. The extra 0.2 leaves a margin.
  skip(battle, 3.2);
  expect(hero.analogDir).toBeNull();

  await steer(blue, 1);
  // A new connection takes over the seat and must not inherit the direction of the old one.
  await joinBattle(local, ann, { matchId });
  expect(hero.analogDir).toBeNull();
});

test('a client that reconnects by itself leaves the match to another page in use, unless that one sleeps', async () => {
  const { ann, matchId, blue } = await startDuel();
  // The number is the epoch of the connection that the client lost. The first connection to a seat
  // has epoch 1.
  const comesBack = (returnsTo: number) => joinBattle(local, ann, { matchId, reconnect: true, returnsTo });
  // Its own lost connection may still seem to be open.
  const again = await comesBack(1);
  await blue.closed;
  // The seat is at epoch 2 by now, so a client that returns to epoch 1 finds somebody else there
  // and has to give way.
  expect((await comesBack(1)).heard('error')).toMatchObject([{ code: 'replaced' }]);
  // A paused socket answers nothing, which makes the page look asleep. The same request is then
  // admitted.
  again.socket.pause();
  expect((await comesBack(1)).heard('welcome')).toHaveLength(1);
});

test('the list of running matches names friends, but not those who are invisible', async () => {
  const { ann, bob } = await startDuel('match_1v1');
  const guest = await local.player();
  for (const player of [ann, bob]) await befriend(guest, player);
  setInvisible(local.server, ann.role.roleId, true);
  const { matches } = await guest.client.liveSpectate(guest.role.regionId);
  expect(matches[0]!.friends!.map(({ roleId }) => roleId)).toEqual([bob.role.roleId]);
});

test('a spectator stays behind the delay wherever it seeks, and sees the end after the players, even on a new connection', async () => {
  const { battle, matchId, red, ann } = await startDuel('match_1v1');
  const guest = await local.player();
  const liveFor = async ({ client, role }: typeof ann) => (await client.liveSpectate(role.regionId)).matches;
  // The guest is offered the match, but a player who takes part in it is not.
  expect([await liveFor(guest), await liveFor(ann)]).toMatchObject([[{ matchId }], []]);
  skip(battle, 40);
  const former = await joinBattle(local, guest, { matchId, spectate: true });
  const watcher = await joinBattle(local, guest, { matchId, spectate: true, spectateStart: 'start' });
  await former.closed;
  // The second visit of the same account replaces the first instead of taking another place.
  expect(battle.spectators.size).toBe(1);
  // A spectator's controls travel as chat text. The target of the seek lies far beyond the end of
  // the match, and must be limited to what the delay allows.
  for (const text of ['/spectate rate 8', '/spectate seek 9999.00', '/vision red'])
    watcher.send({ t: 'chat', channel: 0, text });
  await vi.waitFor(() => expect(picture(watcher).tick).toBeGreaterThan(310));
  // The delay is at least 900 ticks, however fast or far the spectator moves.
  expect(picture(watcher).tick).toBeLessThanOrEqual(battle.world.tick - 900);
  // With the view of red, the blue hero is hidden and the red one visible.
  expect(battle.seats.map(({ hero }) => picture(watcher).entities.has(hero.id))).toEqual([false, true]);
  // Who pauses is no longer live, and is again after catching up.
  const mode = () =>
    JSON.parse(watcher.heard('notice').findLast(({ code }) => code === 'spectate_delay')!.detail!).mode;
  await vi.waitFor(() => expect(mode()).toBe('live'));
  watcher.send({ t: 'chat', channel: 0, text: '/spectate pause 1' });
  await vi.waitFor(() => expect([...battle.spectators][0]).toMatchObject({ paused: true }));
  // While the spectator pauses, the match runs on for 10 seconds, which is enough to fall behind
  // the broadcast.
  skip(battle, 10);
  watcher.send({ t: 'chat', channel: 0, text: '/spectate pause 0' });
  await vi.waitFor(() => expect(mode()).toBe('start'));
  // At normal speed the gap would stay the same, so only a higher rate leads back to the live
  // position.
  watcher.send({ t: 'chat', channel: 0, text: '/spectate rate 8' });
  await vi.waitFor(() => expect(mode()).toBe('live'));
  const answers = () =>
    watcher
      .heard('notice')
      .flatMap(({ code, detail }) => (/_reset|_vision/.test(code) ? [code, detail] : []));
  const heardBefore = answers().length;
  // All four arrive before the next jump.
  const held = vi.spyOn([...battle.spectators][0]!, 'step').mockReturnValue();
  for (const text of ['/spectate seek 2', '/vision blue', '/spectate seek 3', '/vision all'])
    watcher.send({ t: 'chat', channel: 0, text });
  // Messages are handled in order, so the pong proves that all four orders have arrived.
  watcher.send({ t: 'ping', clientTimeMs: 0 });
  await vi.waitFor(() => expect(watcher.heard('pong')).toHaveLength(1));
  held.mockRestore();
  await vi.waitFor(() => expect(answers().length).toBeGreaterThan(heardBefore + 6));
  // The answers must alternate as the orders did. If seeks or changes of view were merged, or
  // carried out in another order, one of the pairs would be missing or swapped.
  expect(
    answers()
      .filter((word) => /spectate_|all|blue/.test(word ?? ''))
      .slice(-6),
  ).toEqual([
    'spectate_lookahead_reset',
    'spectate_vision',
    'blue',
    'spectate_lookahead_reset',
    'spectate_vision',
    'all',
  ]);
  const foe = await local.player();
  await foe.client.setBlock(foe.role.regionId, guest.role.roleId, true);
  const deaf = await joinBattle(local, foe, { matchId, spectate: true });
  const other = await joinBattle(local, await local.player(), { matchId, spectate: true });
  // This goes to everybody, but among spectators only: the other one hears it, while the one who
  // blocked the sender and the players don't.
  watcher.send({ t: 'chat', channel: 1, text: 'what a duel' });
  for (const { heard } of [watcher, other])
    await vi.waitFor(() =>
      expect(heard('chat')).toMatchObject([{ senderName: guest.role.name, text: 'what a duel' }]),
    );
  for (const { socket } of [other, deaf]) socket.terminate();
  red.send({ t: 'vote', voteKind: 1 });
  await red.closed;
  // The player's connection has already ended with the result, but the spectator is still behind
  // and must not learn it early.
  expect([...red.heard('chat'), ...deaf.heard('chat'), ...watcher.heard('over')]).toEqual([]);
  watcher.socket.terminate();
  // The match itself is kept for a while after the last spectator has gone, which makes the return
  // below possible.
  await vi.waitFor(() => expect(battle.spectators.size).toBe(0));
  // It goes on with the frame that it saw last, and the delay ends as it began: at normal speed.
  const returned = await joinBattle(local, guest, {
    ...{ matchId, spectate: true, reconnect: true, spectateResume: { tick: 200, paused: true, rate: 1 } },
  });
  await vi.waitFor(() => expect(picture(returned).tick).toBe(200));
  // Takes back the time that has passed since the end, so that the full delay applies again.
  battle.sinceOverSec = 0;
  returned.send({ t: 'chat', channel: 0, text: '/spectate live' });
  await vi.waitFor(() => expect(picture(returned).tick).toBeGreaterThan(200));
  expect(picture(returned).tick).toBeLessThan(battle.world.tick - 800);
  // Pretends that half a minute has passed since the end. The broadcast may then reach the last
  // frame, and only now does the spectator get the result.
  battle.sinceOverSec = 30;
  await returned.closed;
  expect(returned.heard('over')).toHaveLength(1);
});

test('a spectator at high speed gets fewer frames, but every event', async () => {
  const { battle, matchId } = await startDuel('match_1v1');
  skip(battle, 140);
  const { heard } = await joinBattle(local, await local.player(), {
    ...{ matchId, spectate: true },
    spectateResume: { tick: 2000, paused: false, rate: 8 },
  });
  await vi.waitFor(() => expect(heard('frame').length).toBeGreaterThan(80));
  const frames = heard('frame');
  const state = createSnapshotDecodeState();
  const ticks = frames.map(({ snapshot }) => decodeSnapshotFrame(snapshot, state).serverTick);
  // At normal speed, frames are 2 ticks apart. An average above 6 shows that frames are being left
  // out.
  expect((ticks.at(-1)! - ticks[0]!) / ticks.length).toBeGreaterThan(6);
  const records = frames.flatMap(({ events }) => (events ? decodeEventBlock(events) : []));
  expect(records.length).toBeGreaterThan(20);
  // The numbers must continue without a gap or a repetition, even where the frames between were
  // skipped.
  expect(records.map(({ eventSeq }) => eventSeq - records[0]!.eventSeq)).toEqual([...records.keys()]);
});

test('players who do not belong to a match are told so, and invalid data closes only their own socket', async () => {
  const { ann, bob, matchId, blue } = await startDuel();
  const refusals = [
    [ann, { matchId, token: 'forged' }, 'auth_failed'],
    [ann, { matchId, spectate: true }, 'spectate_forbidden'],
    [ann, { matchId: 'from before a restart', reconnect: true }, 'not_in_match'],
    [await local.player(), { matchId }, 'not_in_match'],
  ] as const;
  for (const [player, hello, code] of refusals)
    expect((await joinBattle(local, player, hello)).heard('error')).toMatchObject([{ code }]);
  // More than the 600 messages that a socket may send at once.
  const flood = Array.from({ length: 900 }, () => Uint8Array.of(9));
  for (const junk of [[Uint8Array.of(3, 1)], [Uint8Array.of(99)], [new Uint8Array(9000).fill(7)], flood]) {
    // Each kind of junk needs a new connection, because the one before it has been closed.
    const { socket, closed } = await joinBattle(local, bob, { matchId });
    for (const bytes of junk) socket.send(bytes);
    await closed;
  }
  // The opponent's frames must go on after all of this.
  const { tick } = picture(blue);
  await vi.waitFor(() => expect(picture(blue).tick).toBeGreaterThan(tick));
});

test('a client that stops reading is disconnected, and the other one plays on', async () => {
  const { battle, blue, red } = await startDuel();
  const deaf = battle.players[1]!;
  red.socket.pause();
  const filler = 'x'.repeat(60_000);
  // That is 30 million characters for a socket that reads nothing, so they pile up on the server's
  // side until it gives up the line.
  for (let sent = 0; sent < 500; sent++) deaf.line?.notice('filler', filler);
  await vi.waitFor(() => expect(deaf.line).toBeUndefined());
  const { tick } = picture(blue);
  await vi.waitFor(() => expect(picture(blue).tick).toBeGreaterThan(tick));
  // The paused socket doesn't notice by itself that it was cut off.
  red.socket.terminate();
});

test('a match waits only so long for its players to load, and does not count when nobody comes', async () => {
  const ann = await local.player();
  const battle = openBattle(local, 'match_3v3', { blue: [ann], red: [] });
  // Five seconds short of the limit of 90 for loading.
  skip(battle, 85);
  expect(battle.phase).toBe('loading');
  // Loading ends after 5 more seconds, and the match is called off when nobody has come for
  // another 60. The arena then removes it on its own next step.
  skip(battle, 190);
  await vi.waitFor(() => expect(arenaOf(local.server).battles.size).toBe(0));
  expect((await ann.client.history()).items).toEqual([]);
});

test.each([
  ['the team whose last player left first loses', { blue: [0, 20], red: [10] }, { winner: 'blue' }],
  ['a match in which a fault cut off everybody does not count', { blue: [0, 20], red: [18] }, undefined],
  ['a team of bots stays', { blue: [20], red: [] }, { winner: 'red' }],
])('when all have left, %s', async (_what, { blue, red }, over) => {
  const arrive = (team: number[]) => Promise.all(team.map(() => local.player()));
  const battle = openBattle(local, 'match_3v3', { blue: await arrive(blue), red: await arrive(red) });
  // Pretends that each player was connected once and left at the given second. The order is that
  // of the seats, blue before red.
  for (const [index, leftAtSec] of [...blue, ...red].entries())
    Object.assign(battle.players[index]!, { epoch: 1, leftAtSec });
  // Loading takes the full 90 seconds, as nobody reports progress. A match is given up 180 seconds
  // after the last departure, here at 20 + 180 = 200, so 205 is enough.
  skip(battle, 90 + 205);
  await vi.waitFor(() => expect(arenaOf(local.server).running).toEqual([]));
  // In the first case, red left at 10 and blue at 20, so red loses. With 20 and 18, the difference
  // is below 5 seconds and there is no result. Bots count as leaving at infinity, so they win
  // against any team of players who left.
  expect(battle.over).toEqual(over && expect.objectContaining(over));
});

test('after a restart, an unfinished match does not count, and a finished one is reported as before', async () => {
  const settled = await startDuel();
  settled.red.send({ t: 'vote', voteKind: 1 });
  await settled.blue.closed;
  const lost = await startDuel();
  const { balances } = await settled.ann.client.assets();
  // Replaces the shared variable, so that the server closed after the test is the new one.
  local = await local.restart();

  const [over, gone] = await Promise.all(
    [settled, lost].map(({ ann, matchId }) => joinBattle(local, ann, { matchId, reconnect: true })),
  );
  expect(over!.heard('over')).toMatchObject([{ over: { winner: 'blue' } }]);
  expect(gone!.heard('error')).toMatchObject([{ code: 'not_in_match' }]);
  // Reporting the old result again must not pay for it again.
  expect((await settled.ann.client.assets()).balances).toEqual(balances);
  expect((await lost.ann.client.history()).items).toEqual([]);
});

test('while the nexus collapses, players hear what is said, but not that a mate leaves', async () => {
  const [ann, bob] = [await local.player(), await local.player()];
  const battle = openBattle(local, 'match_3v3', { blue: [ann, bob], red: [] });
  const { matchId } = battle;
  const [first, mate] = [
    await joinBattle(local, ann, { matchId }),
    await joinBattle(local, bob, { matchId }),
  ];
  battle.world.declareWinner('blue', 'nexus_destroyed');
  // The result is announced at once, but the lines stay open for 3 more seconds, which the rest of
  // this test uses.
  await vi.waitFor(() => expect(mate.heard('over')).toHaveLength(1));
  first.send({ t: 'chat', channel: ChatChannel.All, text: 'gg' });
  await vi.waitFor(() => expect(mate.heard('chat').at(-1)).toMatchObject({ text: 'gg' }));
  first.socket.close();
  // Waiting for the end of the line makes sure that a notice about the departure would have
  // arrived by now.
  await mate.closed;
  expect(notices(mate)).not.toContain('player_disconnected');
});

test('a result that cannot be stored is not lost: it is stored as soon as the disk has room', async () => {
  const { ann, battle, blue } = await startDuel();
  const { db } = local.server;
  // Makes storing a match fail, as a full disk would.
  db.script("CREATE TRIGGER disk BEFORE INSERT ON matches BEGIN SELECT RAISE(ABORT, 'is full'); END");
  const noted = vi.spyOn(console, 'error').mockImplementationOnce(() => {});
  battle.world.declareWinner('blue', 'nexus_destroyed');
  // The first attempt has failed by now. The match is not over for the arena yet, so it will try
  // again.
  await vi.waitFor(() => expect(noted).toHaveBeenCalledOnce());
  db.script('DROP TRIGGER disk');
  // The line ends only after the result has been stored, so its end shows that a later attempt
  // succeeded.
  await blue.closed;
  expect(blue.heard('over')).toHaveLength(1);
  expect((await ann.client.history()).items).toMatchObject([{ win: true }]);
  noted.mockRestore();
});

test('whoever was cut off before he heard the battle is called into it again', async () => {
  const player = await enterLobby(local);
  await player.lobby.createCustomRoom('1v1', 'match');
  await player.lobby.startCustomRoom();
  const [{ matchId }] = await player.hears('onMatchStart');
  const peer = await joinBattle(local, player, { matchId });
  // Opens another lobby page for the same player and reports whether it is called into the match.
  // The measured round trip serves as a sign that the greeting is complete, so that a missing call
  // is certain.
  const isCalled = async () => {
    const page = await enterLobby(local, player);
    await page.hears('onRtt');
    page.lobby.disconnect();
    return page.heard('onMatchStart').length > 0;
  };
  expect(await isCalled()).toBe(true);
  // Any progress shows that the page knows about the battle; it need not have finished loading.
  peer.send({ t: 'load', progress: 12 });
  peer.send({ t: 'ping', clientTimeMs: 0 });
  // The ping was sent after the progress, so its answer proves that the progress has been handled.
  await vi.waitFor(() => expect(peer.heard('pong')).toHaveLength(1));
  expect(await isCalled()).toBe(false);
});

test('a match that throws an error ends without a result, and its players are free', async () => {
  const other = await startDuel();
  const player = await enterLobby(local);
  await player.lobby.createCustomRoom('1v1', 'match');
  await player.lobby.startCustomRoom();
  const [{ matchId }] = await player.hears('onMatchStart');
  const peer = await joinBattle(local, player, { matchId });
  vi.spyOn(console, 'error').mockImplementationOnce(() => {});
  // Makes the arena's next step of this match throw, while the other duel keeps its real method.
  arenaOf(local.server).battles.get(matchId)!.step = () => expect.unreachable();
  await peer.closed;
  expect(peer.heard('error')).toMatchObject([{ code: 'not_in_match' }]);
  // The end is announced without a result, which frees the player for another match.
  expect(await player.hears('onMatchEnd')).toEqual([matchId, undefined]);
  expect((await player.client.history()).items).toEqual([]);
  expect(arenaOf(local.server).running).toEqual([other.battle]);
  player.lobby.disconnect();
});

test('a server with too little time plays matches in short steps, so that players can still sign in', async () => {
  const { battle } = await startDuel();
  const steps: number[] = [];
  // Blocks the whole process for 150 ms per step, so that the server can never catch up.
  battle.step = (dtSec) => {
    steps.push(dtSec);
    for (const start = performance.now(); performance.now() < start + 150; );
  };
  // Signing in needs several turns of the event loop, which it gets only in the pauses between the
  // steps.
  await local.player();
  // The arena hands over at most 1/15 of a second (about 0.067) at once, even if it owes more.
  expect(Math.max(...steps)).toBeLessThan(0.1);
});

test('casts that a stall has held up come out one after the other, unless they are over a second old', async () => {
  const battle = openBattle(local, 'ranked_1v1', { blue: [await local.player()], red: [] });
  const { world } = battle;
  const seat = battle.players[0]!;
  const { hero } = seat;
  const refusals: number[] = [];
  // Stands in for a connection. It only collects the numbers of the acknowledgements, which here
  // belong to refused orders.
  const line = { send: ({ ack }: { ack?: CmdAck }) => ack && refusals.push(ack.seq), notice() {} };
  const player = new Player(local.server, battle, seat, line as never);
  // Lets the server's clock follow the match, so that the age of an order depends on ticks and not
  // on the speed of the test.
  vi.spyOn(local.server.clock, 'steady').mockImplementation(() => 1000 * world.timeSec);
  player.arrive();
  player.hear({ t: 'load', progress: 100 });
  /** Returns the slots of the casts that come out. Each order's number tells how many ticks ago it was given. */
  const castsAfter = (orders: [type: 'Cast' | 'Recall', agoTicks: number, slot?: number][]) => {
    // Mana, rank and cooldown are reset, so that only the age and the order of the casts decide
    // what comes out.
    hero.mp = hero.stats.maxMp;
    for (const skill of Object.values(hero.skills!)) Object.assign(skill, { rank: 1, cooldownRemaining: 0 });
    const nowTick = world.tick;
    for (const [type, seq, slot = 0] of orders) {
      const target = { kind: CastTargetKind.Point, x: hero.x + 300, y: hero.y };
      const command = { type: WireCommandType[type], seq, slot, flags: 0, target } as WireCommand;
      // The sequence number doubles as the age: an order with number 27 claims to have been given
      // 27 ticks ago.
      player.hear({ t: 'cmd', batch: { sessionEpoch: 1, clientTick: nowTick - seq, commands: [command] } });
    }
    // A set keeps the order of first insertion and drops repetitions, so a cast that lasts for
    // many ticks appears once, in its place.
    const slots = new Set<number>();
    for (let ticks = 0; ticks < 75; ticks++) {
      battle.step(TICK_DT);
      if (hero.castState) slots.add(hero.castState.slot);
    }
    return [...slots];
  };
  // The step that ends the loading phase discards its time, so a match that is still loading is
  // started by this without running ticks.
  battle.step(2);
  expect(
    castsAfter([
      ['Cast', 45, 3],
      ['Cast', 27, 0],
      ['Cast', 16, 1],
      ['Cast', 5, 2],
    ]),
  ).toEqual([0, 1, 2]);
  // Of the ages 45, 27, 16 and 5, only the first is over a second and is refused. The others come
  // out from the oldest to the newest.
  expect(refusals).toEqual([45]);

  // A line that is only slow is never silent for long.
  player.hear({ t: 'ping', clientTimeMs: 0 });
  battle.step(1);
  // The same age of 45 ticks that was refused above is accepted now.
  expect(castsAfter([['Cast', 45, 3]])).toEqual([3]);

  // What was ordered last counts most.
  expect(
    castsAfter([
      ['Cast', 27, 0],
      ['Cast', 16, 1],
      ['Recall', 5],
    ]),
  ).toEqual([0, 1]);
  // The recall is given after both casts and must neither replace them nor be interrupted by them.
  expect(hero.channelState?.kind).toBe('recall');
});
