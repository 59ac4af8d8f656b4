/*
 * Checks local matches from the outside: orders and time go in, and the decoded frames, refusals,
 * notices and chats that come out are compared with what a player or spectator should get.
 * `watchedHost` drives a host directly and records its reports, while the later tests go through a
 * transport and a `BattleClient`, with or without a worker. Time comes from explicit steps, from
 * fake timers or, in a few cases, from the running clock. `WorkerStandIn` lets the worker's code
 * run in the same thread, so that its messages can be watched and cut off.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { BattleClient } from '#battle/client/battle-client';
import { type HostClock, LocalCoreHost } from '#battle/host/local-core-host';
import type { LookaheadBeat } from '#battle/host/lookahead-beat';
import { planLineUp } from '#battle/host/match-line-up';
import { OfflineCoreTransport } from '#battle/host/offline-core-transport';
import { enterMatch } from '#battle/host/replay-match';
import { type LaunchSeat, type LocalCoreConfig, resolveLocalCoreConfig } from '#battle/launch-config';
import { LOCAL_MATCH_FAILED, type LocalCoreInMessage } from '#battle/worker/protocol';
import { WorkerBattleTransport } from '#battle/worker/worker-battle-transport';
import { WorkerMatch } from '#battle/worker/worker-match';
import { DEFAULT_HERO_ROSTER_IDS } from '#core/heroes/hero-roster';
import { getModeRules } from '#core/map/mode-rules';
import { SEAT_ROLES } from '#core/model/systems';
import { isSpellAllowedIn } from '#shared/lobby/mode-spells';
import { ReplayTransport } from '#shared/replay/replay-transport';
import type { ChatMessage, MatchOverInfo, WelcomeMessage } from '#shared/transport/battle-transport';
import { encodeCommandBatch } from '#shared/wire/command-codec';
import type { CmdAck, WireOrder } from '#shared/wire/command-record';
import { decodeSnapshotFrame } from '#shared/wire/snapshot-codec';
import { createSnapshotDecodeState } from '#shared/wire/snapshot-state';
import { CmdRejectCode, EntityKind, WireCcFlags, WireCommandType } from '#shared/wire/wire-enums';

/** A host whose reports are all recorded, with a client that decodes its frames. */
function watchedHost(config: LocalCoreConfig, clock?: HostClock) {
  // Must exist before the host, whose constructor already sends the welcome and a first frame.
  const seen = {
    calls: [] as string[],
    frames: [] as ReturnType<typeof decodeSnapshotFrame>[],
    acks: [] as CmdAck[],
    notices: [] as [string, string][],
    beats: [] as LookaheadBeat[],
    chats: [] as ChatMessage[],
    welcome: undefined as WelcomeMessage | undefined,
    over: undefined as MatchOverInfo | undefined,
  };
  // One decoder reads all frames in turn, since a frame may hold only the changes to the one
  // before. Its entities are therefore the picture that a client would have now.
  const decoder = createSnapshotDecodeState();
  const host = new LocalCoreHost(
    { seed: 7, ...config },
    {
      onWelcome: (welcome) => {
        seen.welcome = welcome;
        seen.calls.push('welcome');
      },
      onFrame: (snapshot) => {
        seen.frames.push(decodeSnapshotFrame(snapshot, decoder));
        seen.calls.push('frame');
      },
      onCmdAck: (ack) => seen.acks.push(ack),
      onNotice: (code, detail) => {
        seen.notices.push([code, detail]);
        seen.calls.push(code);
      },
      onOver: (over) => {
        seen.over = over;
        seen.calls.push('over');
      },
      onTrainingStatus: () => seen.calls.push('training'),
      onMinionDoctrineState: () => seen.calls.push('doctrine'),
      onLookaheadBeat: (beat) => seen.beats.push(beat),
      onChat: (message) => seen.chats.push(message),
    },
    clock,
  );
  let seq = 0;
  const order = (command: WireOrder): void => {
    const commands = [{ ...command, seq: seq++ }];
    host.applyCmdBatchBytes(encodeCommandBatch({ sessionEpoch: 1, clientTick: 0, commands }));
  };
  return { host, seen, order, entities: decoder.entities };
}

test('the fog is still updated when every step takes three ticks', () => {
  const { host, seen, order } = watchedHost({ modeId: 'royale' });
  // The half tick shifts the rhythm of the later steps. If they end on ticks 1, 4 and 7, a rule of
  // "every tick divisible by three" would never fire; the encoder instead finds at tick 4 that fog
  // has been due since 3, sends it, and sets the next due tick to 6.
  host.stepRealTime(1.5 / 30);
  order({ type: WireCommandType.Move, x: 7435, y: 7435, flags: 0 });
  for (let step = 0; step < 100; step++) host.stepRealTime(3 / 30);
  expect(seen.frames.slice(-30).some(({ fogUpdated }) => fogUpdated)).toBe(true);
});

/**
 * Both teams get the same heroes in the same order, and every seat asks for the same lane. The
 * size can't exceed the roster.
 */
const seatsFor = (team: 'blue' | 'red', size: number): LaunchSeat[] =>
  Array.from({ length: size }, (_, index) => ({
    name: `${team}${index}`,
    heroId: DEFAULT_HERO_ROSTER_IDS[index]!,
    team,
    lane: 'mid',
    rankRealm: 'jindan',
    rankLabel: '',
    mmr: 1500,
  }));

test('every mode gets a line-up that its rules allow', () => {
  for (const modeId of [
    'classic_5v5',
    'classic_10v10',
    'classic_1v1',
    'aram',
    'clone',
    'training',
    'royale',
  ]) {
    const mode = getModeRules(modeId);
    // The hero 'nobody' isn't in the roster, so the plan has to put another one in the player's
    // seat.
    const config = resolveLocalCoreConfig({ modeId, localHeroId: 'nobody' }, 0);
    const { local, allies, enemies } = planLineUp(config, mode);
    const seats = [local, ...allies, ...enemies];
    expect(seats).toHaveLength(mode.isTrainingMode ? 1 : 2 * mode.teamSize);
    for (const { heroId, spells } of seats) {
      expect(DEFAULT_HERO_ROSTER_IDS).toContain(heroId);
      expect(spells.filter((spellId) => !isSpellAllowedIn(modeId, spellId))).toEqual([]);
      expect(new Set(spells).size).toBe(2);
    }
    if (mode.isCloneMode) expect(new Set(enemies.map(({ heroId }) => heroId)).size).toBe(1);
    if (modeId === 'classic_5v5') {
      expect(new Set([local, ...allies].map(({ lane }) => lane)).size).toBe(5);
    }
  }
});

test('heroes at the same place of both teams have the same lane', () => {
  // Neither the player's lane nor the enemies' lanes follow the order of the seats, yet each side
  // must come out exactly in the order of `SEAT_ROLES`.
  const { host, seen } = watchedHost({
    localRole: 'bot',
    enemyLanes: ['mid', 'support', 'top', 'bot', 'jungle'],
  });
  const { players } = seen.welcome!.matchMeta!;
  for (const side of ['blue', 'red']) {
    const lanes = players
      .filter(({ team }) => team === side)
      .map(({ playerId }) => host.world.ai.getSeat(playerId)?.role);
    expect(lanes).toEqual(SEAT_ROLES);
  }
});

test('ten a side: the heroes of the loading screen play, and every lane has two of a team', () => {
  // Only four allies and five enemies are given, so the plan must find five more heroes for each
  // team without using one twice.
  const [localHeroId, ...others] = DEFAULT_HERO_ROSTER_IDS;
  const launch: LocalCoreConfig = {
    modeId: 'classic_10v10',
    localHeroId,
    localRole: 'support',
    allyHeroes: others.slice(0, 4),
    allyLanes: ['top', 'jungle', 'mid', 'bot'],
    enemyHeroes: others.slice(4, 9),
  };
  const { local, allies, enemies } = planLineUp(
    resolveLocalCoreConfig(launch, 0),
    getModeRules('classic_10v10'),
  );
  expect(allies.slice(0, 4).map(({ heroId }) => heroId)).toEqual(launch.allyHeroes);
  expect(enemies.slice(0, 5).map(({ heroId }) => heroId)).toEqual(launch.enemyHeroes);
  for (const team of [[local, ...allies], enemies]) {
    const lanes = team.map(({ lane }) => lane).sort();
    expect(lanes).toEqual([...SEAT_ROLES, ...SEAT_ROLES].sort());
    expect(new Set(team.map(({ heroId }) => heroId)).size).toBe(10);
  }
});

test("a played match: the welcome, a full frame, only the own team's view, refusals and shopping", () => {
  const { host, seen, order, entities } = watchedHost({ localHeroId: 'lyra' });
  // Doctrine reports are left out, as they may come in between.
  expect(seen.calls.filter((call) => call !== 'doctrine').slice(0, 2)).toEqual(['welcome', 'frame']);
  const heroes = () => [...entities.values()].filter(({ kind }) => kind === EntityKind.Hero);
  // Five and not ten, because the fog hides the enemies at the start. Only the player's own hero
  // carries the private details.
  expect(heroes()).toHaveLength(5);
  expect(heroes().filter(({ selfDetail }) => selfDetail)).toHaveLength(1);

  // Slot 3 hasn't been learned yet, so this is refused. The order for item 0 gets no ack, since
  // only refusals are reported.
  order({ type: WireCommandType.Cast, slot: 3, flags: 0, target: { kind: 0 } });
  order({ type: WireCommandType.Buy, itemId: 0 });
  expect(seen.acks).toEqual([{ seq: 0, code: CmdRejectCode.NotLearned, extra: 0 }]);
  const framesBefore = seen.frames.length;
  order({ type: WireCommandType.Buy, itemId: 1 });
  // The purchase is shown by a frame of its own, before any step.
  expect(seen.frames).toHaveLength(framesBefore + 1);
  // Bytes that are no command batch must not throw, nor disturb what follows.
  host.applyCmdBatchBytes(new Uint8Array([250, 1, 2]));

  host.setPlaybackRate(20);
  host.stepRealTime(0.1);
  // A tenth of a second at 20× asks for two seconds of match, but the host runs only 7 ticks of
  // it.
  expect(host.world.tick).toBe(7);
  host.setFogViewMode('all');
  // A player who asks for the full view still sees only his own team.
  expect(heroes()).toHaveLength(5);
  host.setPaused(true);
  host.stepRealTime(0.1);
  expect(host.world.tick).toBe(7);
  order({ type: WireCommandType.LevelUp, slot: 0 });
  // Read from a decoded frame: an order given during a pause takes effect and is shown without a
  // step.
  expect(heroes().find(({ selfDetail }) => selfDetail)?.selfDetail?.skillLevels).toEqual([1, 0, 0, 0]);
  host.applyVote(3);
  // Vote 3 must leave the match running; vote 2 ends it as a surrender, with no best player.
  expect(seen.over).toBeUndefined();
  host.applyVote(2);
  expect(seen.over).toMatchObject({ winner: 'red', reason: 'surrender', mvpPlayerId: null });
});

test('the end tells what each hero dealt and took, summons included', () => {
  const { host, seen } = watchedHost({ localHeroId: 'lyra' });
  const { world, localHero } = host;
  const rival = world.heroes.find(({ team }) => team === 'red')!;
  const turret = world.allStructures.find(({ team }) => team === 'red')!;
  // Its hits must count for its owner: 300 by the hero and 50 by the pet make the 350 below.
  const pet = world.spawnSummon({ owner: localHero, kind: 'summon', templateId: 'pet', x: 0, y: 0, hp: 9 });
  const strike = (sourceId: number, { id: targetId }: { id: number }, amount: number) =>
    world.events.emit({
      type: 'Damage',
      tick: 0,
      timeSec: 0,
      damageType: 'physical',
      isCrit: false,
      sourceId,
      targetId,
      amount,
      rawAmount: amount,
      shieldAbsorbed: 0,
    });
  strike(localHero.id, rival, 300);
  strike(pet.id, rival, 50);
  strike(localHero.id, turret, 70);
  strike(turret.id, localHero, 90);
  host.triggerSurrender();
  const scoreOf = ({ id }: { id: number }) => seen.over?.scores?.find(({ unitId }) => unitId === id);
  // The 70 dealt to the turret is kept apart from hero damage, while the 90 dealt by the turret
  // counts as damage taken.
  expect(scoreOf(localHero)).toMatchObject({ heroDamage: 350, buildingDamage: 70, damageTaken: 90 });
  expect(scoreOf(rival)).toMatchObject({ heroDamage: 0, damageTaken: 350 });
});

test('a bot answers a ping in the chat of the team, but not again when the player returns to the match', () => {
  const { host, seen, order } = watchedHost({ localHeroId: 'lyra' });
  const { x, y } = host.localHero;
  order({ type: WireCommandType.Ping, pingType: 6, flags: 0, x, y, targetId: 0 });
  host.stepRealTime(0.1);
  host.stepRealTime(0.1);
  expect(seen.chats).toHaveLength(1);
  const [{ channel, senderId, senderName, text }] = seen.chats as [ChatMessage];
  expect([channel, text]).toEqual(['team', '收到，立即后撤']);
  expect(host.world.getUnit(senderId)).toMatchObject({ name: senderName, team: host.localHero.team });

  host.setPaused(true);
  // The host reports the orders it has taken as notices. Handed over as `unfinished`, they let
  // `enterMatch` return to the match; the bot's answer to the ping was already heard then, so no
  // chat may arrive.
  const reports = seen.notices.filter(([code]) => code === 'orders_taken');
  const unfinished = reports.map(([, report]) => JSON.parse(report));
  const onChat = vi.fn();
  const unheard = { onWelcome() {}, onFrame() {}, onCmdAck() {}, onOver() {} };
  enterMatch({ ...host.config, unfinished }, { ...unheard, onChat });
  expect(onChat).not.toHaveBeenCalled();
});

// The number is the match second around which the bot takes over: an idle player still has his
// hero at 54 s but not at 56 s, a disconnected one at 14 s but not at 16 s.
test.each([
  ['idle', 55],
  ['disconnected', 15],
])('a bot plays for a player who is %s, and gives the hero back at the next order', (state, seconds) => {
  const { host, order, entities } = watchedHost({ modeId: 'classic_1v1', localHeroId: 'lyra' });
  const { world, localHero, config } = host;
  const isPlayedByBot = () => (entities.get(localHero.id)!.ccFlags & WireCcFlags.AI_TAKEOVER) !== 0;
  const runUntil = (timeSec: number) => {
    while (world.timeSec < timeSec) host.stepRealTime(0.2);
  };
  if (state === 'disconnected') world.ai.markPlayerDisconnected(config.localPlayerId, 0);
  const start = { x: localHero.x, y: localHero.y };
  runUntil(seconds - 1);
  expect(isPlayedByBot()).toBe(false);
  runUntil(seconds + 1);
  expect(isPlayedByBot()).toBe(true);
  runUntil(seconds + 15);
  expect(localHero).not.toMatchObject(start);

  order({ type: WireCommandType.Stop });
  // The hero must still be exactly here seconds later, which shows that the bot has let go of it.
  const stop = { x: localHero.x, y: localHero.y };
  runUntil(seconds + 18);
  expect(isPlayedByBot()).toBe(false);
  expect(localHero).toMatchObject(stop);
});

test('the end: a frame, a full frame, and nothing after the report', () => {
  const { host, seen } = watchedHost({});
  host.stepRealTime(0.04);
  seen.calls.length = 0;
  const nexus = host.world.allStructures.find(({ kind, team }) => kind === 'nexus' && team === 'red')!;
  nexus.alive = false;
  host.world.declareWinner('blue', 'nexus_destroyed');
  // Five steps are taken, but the calls must stop with the report.
  for (let i = 0; i < 5; i++) host.stepRealTime(0.04);
  expect(seen.calls.filter((call) => call !== 'doctrine')).toEqual(['frame', 'frame', 'over']);
  expect(seen.over).toMatchObject({ winner: 'blue', reason: 'nexus_destroyed', mvpPlayerId: 'local_player' });
});

test('a delayed broadcast runs ahead, and changes its view without a second simulation', () => {
  const { host, seen, entities } = watchedHost({
    spectate: true,
    broadcastDelaySec: 2,
    blueSeats: seatsFor('blue', 5),
    redSeats: seatsFor('red', 5),
  });
  expect(seen.frames).toHaveLength(1);
  // The first steps only fill the delay and show nothing, so the loop counts frames rather than
  // steps; 400 is the limit if none come.
  for (let i = 0; i < 400 && seen.frames.length < 30; i++) host.stepRealTime(1 / 30);
  // Slightly less than the delay of 2 s, because frame times are in tenths and the display also
  // moves between ticks.
  expect(host.world.timeSec - seen.frames.at(-1)!.matchTimeDeci / 10).toBeGreaterThan(1.8);
  // Beats are sent only in the full view, which this spectator has at first.
  expect(seen.beats.length).toBeGreaterThan(1);
  const heroes = () => [...entities.values()].filter(({ kind }) => kind === EntityKind.Hero);
  expect(heroes()).toHaveLength(10);
  expect(heroes().every(({ selfDetail }) => selfDetail)).toBe(true);

  const { tick } = host.world;
  seen.notices.length = 0;
  host.setFogViewMode('red');
  // The view changes by encoding the last shown frame again, so the world must not move.
  expect(host.world.tick).toBe(tick);
  expect(heroes()).toHaveLength(5);
  expect(seen.notices.map(([code]) => code)).toEqual([
    'spectate_lookahead_reset',
    'spectate_vision',
    'spectate_delay',
  ]);

  const fallen = host.world.heroes.find(({ team }) => team === 'red')!;
  fallen.alive = false;
  // Thirty seconds keep the hero dead for the whole check: the 90 steps below are 3 s, longer than
  // the 2 s of delay after which the death is shown.
  fallen.respawnAt = host.world.timeSec + 30;
  for (let i = 0; i < 90; i++) host.stepRealTime(1 / 30);
  expect(entities.get(fallen.id)).toMatchObject({ alive: false });
});

test('after 8× on a device that is slower than that, a broadcast goes on at normal speed', () => {
  let nowMs = 0;
  // One tick fills a step.
  const clock = { wallMs: () => 0, monotonicMs: () => (nowMs += 13) };
  const { host, seen } = watchedHost({ modeId: 'classic_1v1', spectate: true, broadcastDelaySec: 2 }, clock);
  const playFor = (seconds: number) => {
    const from = seen.frames.at(-1)!.matchTimeDeci / 10;
    for (let step = 0; step < seconds * 60; step++) host.stepRealTime(1 / 60);
    return seen.frames.at(-1)!.matchTimeDeci / 10 - from;
  };
  playFor(2);
  host.setPlaybackRate(8);
  // With 60 steps a second and one tick each, the match runs at twice its normal 30 ticks a
  // second: about 20 s in 10 s, not the 80 s that were asked for.
  expect(playFor(10)).toBeGreaterThan(19);
  host.setPlaybackRate(1);
  // Had the display time run on towards 80 s, the broadcast would still go at double speed here.
  // It is held at the simulated time instead, so 4 s of stepping show 4 s of match.
  expect(playFor(4)).toBeCloseTo(4, 0);
});

test('training reports itself, leaves hero and waves to a born support, and its actions show at once', () => {
  const { host, seen, entities } = watchedHost({
    modeId: 'training',
    localHeroId: 'lyra',
    localRole: 'mid',
    localSpells: ['s_smite', 's_flash'],
  });
  expect(seen.calls).toEqual(['welcome', 'doctrine', 'frame', 'training', 'doctrine']);
  expect(host.world.getMinionDoctrineSnapshot('blue').supportHeroId).toBe(host.localHero.id);
  host.applyTrainingAction({ kind: 'max_level' });
  // There is no step in between, so the action has to send a frame itself.
  expect(entities.get(host.localHero.id)?.level).toBe(18);
  host.applyTrainingAction({ kind: 'spawn_dummy', trajectory: 'strafe' });
  host.stepRealTime(0.15);
  expect([...entities.values()].filter(({ kind }) => kind === EntityKind.Hero).length).toBeGreaterThan(1);
  const dummy = host.world.heroes.at(-1)!;
  const { x, y } = dummy;
  seen.calls.length = 0;
  host.stepRealTime(0.25);
  expect(dummy).not.toMatchObject({ x, y });
  expect(seen.calls).toContain('training');
  // Goes past the 55 s after which a bot takes over for an idle player elsewhere; training must
  // leave the hero alone.
  while (host.world.timeSec < 61) host.stepRealTime(0.2);
  expect(entities.get(host.localHero.id)!.ccFlags & WireCcFlags.AI_TAKEOVER).toBe(0);
});

test('without a worker the match runs on the page, and a client plays it', async () => {
  const transport = new WorkerBattleTransport({ seed: 7, localHeroId: 'lyra' }, () => {
    throw new Error('no workers here');
  });
  const client = new BattleClient(transport, { now: () => performance.now() });
  await client.connect();
  for (let i = 0; i < 30; i++) client.update(1 / 30);
  expect(client.sampleInterpolatedUnits().find(({ id }) => id === client.getLocalHeroId())?.heroId).toBe(
    'lyra',
  );
  expect(client.getSelfHeroHudDetail()?.gold).toBeGreaterThan(0);
  client.disconnect();
});

test('the recording of a played match shows the same units, played through or entered anywhere', async () => {
  const transport = new WorkerBattleTransport({ seed: 7, localHeroId: 'lyra', useWorker: false });
  const client = new BattleClient(transport, { now: () => 0 });
  // Sorted by id, because the two clients may have added the same units in a different order.
  const unitsOf = ({ decodeState }: BattleClient) =>
    JSON.stringify([...decodeState.entities].sort(([a], [b]) => a - b));
  const live = new Map<number, string>();
  await client.connect();
  client.sendCommand({ type: WireCommandType.Move, x: 7000, y: 7000, flags: 0 });
  // Stores the picture of each tick before moving on; the last one is stored after the loop.
  for (; client.matchTimeSec < 120; client.update(0.2)) live.set(client.getLastServerTick(), unitsOf(client));
  live.set(client.getLastServerTick(), unitsOf(client));

  const replay = new ReplayTransport(client.exportRecordedReplay()!);
  const viewer = new BattleClient(replay, { now: () => 0 });
  // A tick that the live client never stopped at has no entry and fails, so the replay has to stop
  // on the same ticks.
  const expectSameUnits = () => expect(unitsOf(viewer)).toBe(live.get(viewer.getLastServerTick()));
  await viewer.connect();
  for (; replay.getPlayheadMs() < replay.getDurationMs(); viewer.update(0.2)) expectSameUnits();
  expect(viewer.getLastServerTick()).toBe(client.getLastServerTick());
  // Jumps both backward and forward, so the picture can't depend on the frames that were shown
  // just before.
  for (const sec of [101, 3, 119, 67]) {
    replay.seek(sec * 1000);
    expect(viewer.matchTimeSec).toBeCloseTo(sec, 0);
    expectSameUnits();
  }
});

test('a match without a page steps by whole ticks and ends once', async () => {
  const transport = new OfflineCoreTransport({ platform: { now: () => 0 } });
  const client = new BattleClient(transport, { now: () => 0 });
  const ends: string[] = [];
  client.onGameOver(({ reason }) => ends.push(reason));
  await client.connect();
  const { frameCount } = client;
  client.update(1);
  expect(client.frameCount - frameCount).toBe(6);
  expect(transport.world.heroes).toHaveLength(2);
  client.sendCommand({ type: WireCommandType.Surrender, vote: 1 });
  for (let i = 0; i < 5; i++) client.update(0.1);
  expect(ends).toEqual(['surrender']);
});

test('a match without a page does not silently skip the purchase of an item', async () => {
  const transport = new OfflineCoreTransport({ platform: { now: () => 0 } });
  const client = new BattleClient(transport, { now: () => 0 });
  await client.connect();
  const codes: number[] = [];
  transport.onCmdAck(({ code }) => codes.push(code));
  // Sent ahead of the cast: the refusal of the cast shows that the orders behind the purchase were
  // still read, and no other code may appear.
  client.sendCommand({ type: WireCommandType.Buy, itemId: 0 });
  client.sendCommand({ type: WireCommandType.Cast, slot: 3, flags: 0, target: { kind: 0 } });
  client.update(0.1);
  expect(codes).toEqual([CmdRejectCode.NotLearned]);
});

/** Runs the code of the worker in this thread, with the interface of a worker. */
class WorkerStandIn {
  onmessage: ((event: { data: unknown }) => void) | null = null;
  onerror: ((event: { message: string }) => void) | null = null;
  readonly sent: string[] = [];
  /** With no delay at all, fake timers would let messages overtake each other. */
  private readonly match = new WorkerMatch((data) => setTimeout(() => this.onmessage?.({ data }), 1));

  /**
   * Runs the match code at once, on the caller's stack; only the answers are delayed, by 1 ms.
   */
  postMessage(message: LocalCoreInMessage): void {
    this.sent.push(message.t);
    this.match.receive(message);
  }

  terminate(): void {
    this.match.stop();
  }
}

test.each([true, false])('the match does what its player asks for, in a worker: %s', async (isInWorker) => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const open = async (config: LocalCoreConfig, isPaused = false) => {
    const worker = isInWorker ? (new WorkerStandIn() as unknown as Worker) : undefined;
    const transport = new WorkerBattleTransport({ seed: 7, ...config }, () => worker);
    const client = new BattleClient(transport, { now: () => performance.now() });
    onTestFinished(() => client.disconnect());
    transport.setPaused(isPaused);
    const connecting = client.connect();
    // The worker's answers come after 1 ms of fake time; without this, the connection in a worker
    // would never be made.
    await vi.advanceTimersByTimeAsync(1);
    await connecting;
    const ticksIn = (ms: number) => {
      const tick = client.getLastServerTick();
      // Moves both clocks by 20 ms per frame: the timers, by which a match in a worker steps
      // itself, and the client's update, which drives a match on the page.
      for (let frame = 0; frame < ms / 20; frame++) {
        vi.advanceTimersByTime(20);
        client.update(0.02);
      }
      return client.getLastServerTick() - tick;
    };
    const heroes = () => client.sampleInterpolatedUnits().filter(({ kind }) => kind === 'hero');
    return { transport, client, ticksIn, heroes };
  };

  const watched = await open({ modeId: 'classic_1v1', spectate: true }, true);
  expect(watched.ticksIn(500)).toBe(0);
  watched.transport.setPaused(false);
  watched.transport.setPlaybackRate(4);
  // Four times the normal speed would be 120 ticks; the rest is leeway for start and delivery.
  expect(watched.ticksIn(1000)).toBeGreaterThan(110);
  expect(watched.heroes()).toHaveLength(2);
  watched.transport.setPaused(true);
  watched.transport.setFogViewMode('red');
  expect(watched.ticksIn(500)).toBeLessThan(2);
  expect(watched.heroes()).toHaveLength(1);

  const trained = await open({ modeId: 'training' });
  trained.transport.sendTrainingAction({ kind: 'max_level' });
  trained.ticksIn(200);
  expect(trained.heroes()[0]?.level).toBe(18);
  expect(trained.transport.getTrainingStatus()).toBeDefined();

  const played = await open({ localRole: 'support' });
  // One list for all kinds of reports, so that their order among each other is checked too.
  const heard: string[] = [];
  played.client.onNotice((code, detail) => heard.push(`${code} ${detail}`));
  played.client.onChat(({ text }) => heard.push(text));
  played.client.onGameOver(({ reason }) => heard.push(reason));
  played.client.onCmdAck(({ code }) => heard.push(`refused ${code}`));
  played.client.sendCommand({ type: WireCommandType.Cast, slot: 3, flags: 0, target: { kind: 0 } });
  played.transport.sendMinionDoctrine({ kind: 'infuse_gold' });
  // An unknown action must come back as a notice and not hold up the vote after it.
  played.transport.sendMinionDoctrine({ kind: 'to_the_moon' });
  played.transport.sendVote(1);
  played.ticksIn(100);
  expect(heard).toEqual([
    `refused ${CmdRejectCode.NotLearned}`,
    expect.stringContaining('消耗 150 金币注灵'),
    'minion_doctrine_rejected unknown_action',
    'surrender',
  ]);
});

test('a match whose worker fails at once runs on the page; a later failure is told, but no pause', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const notices: string[] = [];
  const open = (worker: object) => {
    const transport = new WorkerBattleTransport({ seed: 7 }, () => worker as Worker);
    const client = new BattleClient(transport, { now: () => performance.now() });
    onTestFinished(() => client.disconnect());
    client.onNotice((code) => notices.push(code));
    return { transport, client, connecting: client.connect() };
  };
  const broken = { postMessage() {}, terminate() {} } as unknown as WorkerStandIn;
  const onPage = open(broken);
  // Nothing has arrived from the worker yet, so the transport can still start the match on the
  // page.
  broken.onerror!({ message: 'no such script' });
  await onPage.connecting;
  onPage.client.update(0.1);
  expect(onPage.client.getLastServerTick()).toBeGreaterThan(0);

  const returning = open(broken);
  // Once a message has come from the worker, an error is passed on: connecting fails with its text
  // instead of starting on the page.
  broken.onmessage!({ data: { t: 'notice', code: 'match_replayed', detail: '0.5' } });
  broken.onerror!({ message: 'no memory' });
  await expect(returning.connecting).rejects.toThrow('no memory');

  const worker = new WorkerStandIn();
  const { transport, connecting } = open(worker);
  await vi.advanceTimersByTimeAsync(1);
  await connecting;
  transport.setPaused(true);
  await vi.advanceTimersByTimeAsync(30_000);
  expect(notices).not.toContain(LOCAL_MATCH_FAILED);
  // From here on no message reaches the match, so it no longer answers. Unlike the pause before,
  // this silence has to be reported.
  worker.postMessage = () => {};
  await vi.advanceTimersByTimeAsync(30_000);
  expect(notices.at(-1)).toBe(LOCAL_MATCH_FAILED);
});

test('in a worker the match waits for its client, then steps itself', async () => {
  const worker = new WorkerStandIn();
  const transport = new WorkerBattleTransport(
    { seed: 7, waitForLoadReady: true },
    () => worker as unknown as Worker,
  );
  const client = new BattleClient(transport, { now: () => performance.now() });
  await client.connect();
  // This is running time, not fake time: 60 ms would be enough for a tick if the match didn't wait
  // for its client.
  await new Promise((resolve) => setTimeout(resolve, 60));
  expect([client.frameCount, client.getLastServerTick()]).toEqual([1, 0]);
  transport.sendLoadProgress(100);
  await vi.waitFor(() => expect(client.getLastServerTick()).toBeGreaterThan(0));

  const notices: string[] = [];
  client.onNotice((code) => notices.push(code));
  // The worker's code goes on after this error, so the match must continue and the player is told
  // nothing.
  worker.onerror?.({ message: 'an order broke off' });
  const tick = client.getLastServerTick();
  await vi.waitFor(() => expect(client.getLastServerTick()).toBeGreaterThan(tick));
  expect(notices).toEqual([]);

  client.sendCommand({ type: WireCommandType.LevelUp, slot: 0 });
  // The level-up was given just before and must still go out ahead of the stop. The list below
  // also shows that the running match needs no messages to step.
  client.disconnect();
  expect(worker.sent).toEqual(['start', 'load_progress', 'cmd', 'stop']);

  const early = new WorkerBattleTransport(
    {},
    () => ({ postMessage() {}, terminate() {} }) as unknown as Worker,
  );
  const connecting = early.connect();
  // This worker never answers, so without a rejection on disconnecting the promise would stay
  // open.
  early.disconnect();
  await expect(connecting).rejects.toThrow();
});
