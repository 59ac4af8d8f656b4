/*
 * Drives `BattleClient` from outside and checks what its listeners, queries and sent batches show.
 * Most cases use a `StagedClient`: `frame` hands the client an encoded frame, `show` draws a
 * picture, and `nowMs` and `eventSeq` set the time and the event numbers by hand. Whether `show`
 * ran lately matters, because a client that hasn't drawn for a second counts as unwatched and
 * doesn't hold events back for the view. The replay cases build a small file instead and move
 * through it with `seek` or `update`. Times follow from 30 ticks per second, so tick 300 is second
 * 10.
 */
import { describe, expect, it, test, vi } from 'vitest';
import { BattleClient } from '#battle/client/battle-client';
import { StagedClient } from '#battle/client/testing/staged-client';
import { ReplayTransport } from '#shared/replay/replay-transport';
import { buildReplay } from '#shared/testing/replay-builder';
import { blankEntity } from '#shared/wire/entity-record';
import { encodeEventBlock } from '#shared/wire/event-codec';
import type { WireEvent } from '#shared/wire/event-record';
import { createFogGrid } from '#shared/wire/fog-codec';
import type { GlobalStats } from '#shared/wire/global-stats';
import { SnapshotBaselineMismatchError } from '#shared/wire/snapshot-codec';
import { ChatChannel, EntityKind, WireCommandType, WireEventType, WireTeam } from '#shared/wire/wire-enums';

/**
 * The amount doubles as a label by which a test recognises the event. Damage is the kind that
 * waits for the view, so use it where the delay matters.
 */
const damage = (amount: number, targetId = 2): WireEvent => {
  return { type: WireEventType.Damage, targetId, sourceId: 3, amount, damageType: 0, flags: 0 };
};
/**
 * Level-ups are told without waiting for the view, which suits tests about order, numbering and
 * repeats.
 */
const levelUp = (level: number): WireEvent => ({ type: WireEventType.LevelUp, entityId: 1, level });
const cast = (casterId: number): WireEvent => {
  return { type: WireEventType.Cast, casterId, skillId: 1, slot: 0, x: 0, y: 0, angle: 0 };
};
/**
 * An order without an item slot, so the double-press check in `sendCommand` lets it through and
 * each call uses up one number.
 */
const STOP = { type: WireCommandType.Stop } as const;

/** Collects what listeners receive: amounts of damage and new levels. */
function hear(staged: StagedClient): number[] {
  const heard: number[] = [];
  staged.client.onEvent(({ event }) => {
    // Both kinds share one list so that their order can be checked; a test that mixes them needs
    // numbers that can't be confused.
    if (event.type === WireEventType.Damage) heard.push(event.amount);
    if (event.type === WireEventType.LevelUp) heard.push(event.level);
  });
  // The same array goes on filling after the return, so `hear` has to be called before the frames
  // whose events it should catch.
  return heard;
}

describe('commands', () => {
  it('are numbered from 0 after a welcome, and skip 0 when the numbers start again', () => {
    const staged = new StagedClient();
    staged.frame({ tick: 12 });
    expect([staged.client.sendCommand(STOP), staged.client.sendCommand(STOP)]).toEqual([0, 1]);
    expect(staged.batches[0]).toEqual({ sessionEpoch: 7, clientTick: 12, commands: [{ ...STOP, seq: 0 }] });
    // Puts the counter at its last value. The next step gives 65536 % 65536 = 0, which `|| 1`
    // turns into 1, so 0 marks only the first order after a welcome.
    staged.client.nextCmdSeq = 65535;
    expect([staged.client.sendCommand(STOP), staged.client.sendCommand(STOP)]).toEqual([65535, 1]);
  });

  it('may be answered with a frame before they return, also from inside a listener', () => {
    const staged = new StagedClient();
    const heard = hear(staged);
    staged.frame({ tick: 1 });
    // The answer arrives while `sendCommand` is still running, as a transport in the same process
    // may do it. Order 0 brings tick 2 and level 10, order 1 brings tick 3 and level 11.
    staged.onCommand = ({ commands }) => {
      const { seq } = commands[0]!;
      staged.frame({ tick: 2 + seq, events: [levelUp(10 + seq)], ackCmdSeq: seq });
    };
    const stop = staged.client.onEvent(({ event }) => {
      if (event.type !== WireEventType.LevelUp || event.level !== 1) return;
      // Ends the registration while its own listener is being called, which the list of listeners
      // has to bear.
      stop();
      expect(staged.client.sendCommand(STOP)).toBe(0);
      expect(staged.client.sendCommand(STOP)).toBe(1);
      // Both nested frames are already taken in here, although their events still wait for the
      // outer delivery to finish.
      expect(staged.client.getLastServerTick()).toBe(3);
    });
    staged.frame({ tick: 1, events: [levelUp(1), levelUp(2)] });
    // Level 2 was still undelivered when 10 and 11 arrived. Handing out events directly from a
    // nested frame would give 1, 10, 11, 2.
    expect(heard, 'in the order in which they happened').toEqual([1, 2, 10, 11]);
    expect(staged.client.buffer.newest?.serverTick).toBe(3);
  });
});

describe('events', () => {
  it('reach the listeners once, however often they are sent', () => {
    const staged = new StagedClient();
    const heard = hear(staged);
    staged.frame({ tick: 1, events: [levelUp(1), levelUp(2)] });
    // Turns the numbering back, so level 2 is sent again as number 2 and only level 3, number 3,
    // is new.
    staged.eventSeq = 1;
    staged.frame({ tick: 2, events: [levelUp(2), levelUp(3)] });
    expect(heard).toEqual([1, 2, 3]);
  });

  it('are reduced to the latest ones if a frame contains too many', () => {
    const staged = new StagedClient();
    const heard = hear(staged);
    // Amounts 100 to 129, all in one tick. The last 12 are 118 to 129; the level-up survives
    // although it is the oldest.
    const flood = Array.from({ length: 30 }, (_, amount) => damage(amount + 100));
    staged.frame({ tick: 1, events: [levelUp(9), ...flood] });
    expect(heard).toEqual([9, ...Array.from({ length: 12 }, (_, index) => 118 + index)]);
  });

  it('all arrive from a frame that stands for many ticks, as at high speed', () => {
    const staged = new StagedClient();
    const heard = hear(staged);
    const records = Array.from({ length: 48 }, (_, index) => {
      // Three records for each of the ticks 1 to 16. A limit on the whole frame, rather than on
      // what happens at one time, would lose some of the 48.
      return { eventSeq: index + 1, tick: 1 + Math.floor(index / 3), event: damage(index) };
    });
    // The event block is swapped in by hand so that the records keep their own ticks while the
    // frame itself says 16.
    staged.transport.sendFrame({ ...staged.encode({ tick: 16 }), events: encodeEventBlock(records) });
    expect(heard).toHaveLength(48);
  });

  it('wait for the moment at which the view shows them, unless the page is hidden', () => {
    const staged = new StagedClient();
    const heard = hear(staged);
    // Frames and pictures alternate at the same pace, so the view settles into its usual distance
    // behind the newest frame.
    for (let tick = 1; tick <= 10; tick++) {
      staged.frame({ tick });
      staged.show(1 / 30);
    }
    staged.frame({ tick: 11, events: [damage(5), levelUp(2)] });
    expect(heard).toEqual([2]);
    staged.show(1 / 30);
    // One more picture isn't enough, since the view is still short of tick 11. The damage comes
    // out only after two further frames and pictures.
    expect(heard).toEqual([2]);
    staged.frame({ tick: 12 });
    staged.show(1 / 30);
    staged.frame({ tick: 13 });
    staged.show(1 / 30);
    expect(heard).toEqual([2, 5]);
    // More than the 1000 ms of `AWAY_MS` without a picture, so `isWatched` turns false and the
    // next damage is told without a `show`.
    staged.nowMs += 2000;
    staged.frame({ tick: 43, events: [damage(7)] });
    expect(heard).toEqual([2, 5, 7]);
  });

  it('tell a cast at once, unless the view does not show its caster yet', () => {
    const staged = new StagedClient();
    const heard: (number | boolean)[] = [];
    staged.client.onEvent(({ event }) => {
      if (event.type !== WireEventType.Cast) return;
      // Notes also whether the caster can be looked up at that moment, because a listener needs
      // the unit to draw the cast.
      heard.push(event.casterId, staged.client.getLastInterpolatedUnit(event.casterId) !== undefined);
    });
    for (let tick = 1; tick <= 10; tick++) {
      staged.frame({ tick });
      staged.show(1 / 30);
    }
    const units = [{ id: 1 }, { id: 2 }];
    // Unit 2 is new in this frame and the view lags behind, so its cast waits, and the cast of
    // unit 1 overtakes it although it was sent later.
    staged.frame({ tick: 11, units, events: [cast(2), cast(1)] });
    expect(heard).toEqual([1, true]);
    for (let tick = 12; tick <= 14; tick++) {
      staged.frame({ tick, units });
      staged.show(1 / 30);
    }
    expect(heard).toEqual([1, true, 2, true]);
  });

  it('are acknowledged in groups', () => {
    const staged = new StagedClient();
    const { acks } = staged.transport;
    staged.frame({ tick: 1, events: [levelUp(1)] });
    staged.frame({ tick: 2, events: [levelUp(2)] });
    // Event 2 alone doesn't cause a message; it waits for more events or for time to pass.
    expect(acks).toEqual([1]);
    staged.frame({ tick: 3, events: Array.from({ length: 12 }, () => levelUp(3)) });
    // Twelve more events bring the newest number to 14, and one acknowledgement covers 2 to 14.
    expect(acks).toEqual([1, 14]);
    staged.frame({ tick: 4, events: [levelUp(4)] });
    // Here time decides: 15 stayed unacknowledged, and after 250 ms the next event sends 16 for
    // both.
    staged.nowMs += 250;
    staged.frame({ tick: 5, events: [levelUp(5)] });
    expect(acks).toEqual([1, 14, 16]);
  });
});

describe('a welcome', () => {
  it.each([
    ['keeps a player from hearing the same events again in the same match', 'm1', 1, [1]],
    ['starts anew for another match', 'm2', 1, [1, 1]],
    ['starts anew for a spectator', 'm1', 0, [1, 1]],
  ])('%s', (_, matchId, heroEntityId, expected) => {
    const staged = new StagedClient({ mode: 'online' });
    const heard = hear(staged);
    staged.frame({ tick: 1, events: [levelUp(1)] });
    staged.transport.welcome(staged.welcome({ matchId }, { heroEntityId }));
    // The event after the welcome gets number 1 again. It counts as a repeat only if the client
    // kept its memory of the numbers.
    staged.eventSeq = 0;
    staged.frame({ tick: 2, forceFull: true, events: [levelUp(1)] });
    expect(heard).toEqual(expected);
    expect(staged.client.buffer.length).toBe(1);
    // Order numbers begin at 0 again in each of the three cases, even where the event numbers are
    // kept.
    expect(staged.client.sendCommand(STOP)).toBe(0);
  });

  it('after a lost connection leaves the picture, the last events and what was seen of the enemies', () => {
    const staged = new StagedClient({ mode: 'online' });
    const heard = hear(staged);
    for (let tick = 1; tick <= 3; tick++) {
      staged.frame({ tick, units: [{ id: 1 }, { id: 2, level: 7 }] });
      staged.show(1 / 30);
    }
    staged.frame({ tick: 4, events: [damage(5)] });
    // The damage of tick 4 is still waiting for the view, so the welcome has something to lose.
    expect(heard).toEqual([]);
    const shown = { kills: 3, deaths: 0, assists: 1 };
    // The welcome brings the score of enemy 2, but not its level. No picture is drawn before the
    // next check, so the waiting damage must be released by the welcome itself.
    staged.transport.welcome(staged.welcome({}, { knownHeroes: [{ entityId: 2, tick: 80, shown }] }));
    expect(heard).toEqual([5]);
    expect(staged.show()).toMatchObject([{ id: 1 }, { id: 2 }]);
    staged.frame({ tick: 90, forceFull: true });
    const [, enemy] = staged.client.getAllMatchHeroes(staged.show());
    // Two sources meet here: the score comes from the welcome, level 7 from what the client saw
    // before the connection was lost.
    expect(enemy).toMatchObject({ ...shown, level: 7, visible: false });
  });

  it('of the same match continues the recording', () => {
    const staged = new StagedClient();
    const record = () => staged.client.recording.recorder.getFrameCount();
    staged.frame({ tick: 2 });
    staged.transport.welcome(staged.welcome());
    staged.frame({ tick: 4, forceFull: true });
    expect(record()).toBe(2);
    staged.transport.welcome(staged.welcome({ matchId: 'm2' }));
    expect(record()).toBe(0);
    expect(staged.client.exportRecordedReplay()).toBeNull();
  });
});

describe('frames', () => {
  it('that refer to something unknown are reported to the transport, and a full one repairs the view', () => {
    const staged = new StagedClient();
    staged.frame({ tick: 1 });
    // Encoded but not sent. The frame of tick 3 then builds on tick 2, which the client doesn't
    // have.
    staged.encode({ tick: 2 });
    expect(() => staged.frame({ tick: 3 })).toThrow(SnapshotBaselineMismatchError);
    staged.frame({ tick: 4, forceFull: true, units: [{ id: 1, hp: 77 }] });
    expect(staged.client.getSelfHeroHudDetail()?.hp).toBe(77);
  });

  it('restart the view when a full one does not follow on', () => {
    const staged = new StagedClient();
    for (const tick of [1, 2, 3]) staged.frame({ tick });
    expect(staged.client.buffer.length).toBe(3);
    // A full frame of a tick already held doesn't continue the sequence, so the three buffered
    // frames give way to this one.
    staged.frame({ tick: 3, forceFull: true });
    expect(staged.client.buffer.length).toBe(1);
    staged.frame({ tick: 3, units: [{ id: 1, hp: 50 }] });
    expect(staged.client.buffer.length, 'a second frame of a tick takes the place of the first').toBe(1);
    expect(staged.show()[0]?.hp).toBe(50);
  });

  it('of the same tick, as after the end of a match, do not turn the view back', () => {
    const staged = new StagedClient();
    const show = (tick: number) => {
      staged.frame({ tick, units: [{ id: 1, x: 10 * tick }] });
      return staged.show(1 / 30)[0]!.x;
    };
    for (let tick = 1; tick <= 30; tick++) show(tick);
    const shown = Array.from({ length: 30 }, () => show(30));
    // The first two pictures may still be catching up with x = 10 * 30 = 300. After that, any
    // other value would mean that the view moved back.
    expect(shown.slice(2).every((x) => x === 300)).toBe(true);
  });

  it('are all shown at the end of a match, which the view would never reach on an unstable line', () => {
    const staged = new StagedClient({ mode: 'online' });
    // Ten seconds of 100 ms jitter widen the gap between the view and the newest frame, so the
    // view lags well behind the last one.
    for (let second = 0; second < 10; second++) staged.client.clock.adaptDelay(0, 100, 1);
    for (let tick = 2; tick <= 20; tick += 2) {
      staged.frame({ tick });
      staged.show(1 / 15);
    }
    staged.frame({ tick: 22, units: [{ id: 1, deaths: 1 }] });
    for (let picture = 0; picture < 6; picture++) staged.show(1 / 15);
    expect(staged.show(0)[0]!.deaths).toBe(0);
    staged.client.showNewestFrame();
    // Sampled directly and without a time step, so only `showNewestFrame` can have brought the
    // view to the death in tick 22.
    expect(staged.client.sampleInterpolatedUnits()[0]!.deaths).toBe(1);
  });

  it('report fog once after each change, and none after a jump in time', () => {
    const staged = new StagedClient();
    const { client, transport } = staged;
    const fogGrid = createFogGrid().fill(3);
    staged.frame({ tick: 1, fogGrid });
    expect(client.consumeDirtyFogGrid()).toEqual(fogGrid);
    staged.frame({ tick: 2, fogGrid });
    expect(client.consumeDirtyFogGrid()).toBeNull();
    transport.notice('replay_timeline_reset', '2');
    // `consumeDirtyFogGrid` returns null both for no change and for fog that is gone. Whoever must
    // tell them apart has to read `fogDirty` before consuming.
    expect(client.fogDirty).toBe(true);
    expect(client.consumeDirtyFogGrid()).toBeNull();
    expect(client.fogDirty).toBe(false);
    expect(client.getCurrentFogGrid()).toBeNull();
  });

  it('say when dragon and baron are next up', () => {
    const staged = new StagedClient();
    const globalStats = { dragonNextSpawnSec: 0, baronNextSpawnSec: 40 } as GlobalStats;
    expect(staged.client.getObjectiveRespawnSec()).toBeUndefined();
    staged.frame({ tick: 300, globalStats });
    // At second 10, the dragon's 0 - 10 is raised to 0, and the baron's 40 - 10 leaves 30.
    expect(staged.client.getObjectiveRespawnSec()).toEqual({ dragonSec: 0, baronSec: 30 });
  });
});

test('after a jump in a replay, an enemy in the fog is as the team last saw them, or dead if killed since', async () => {
  const seat = (entityId: number, team: string) => ({ entityId, team, name: team, heroId: 'lyra' });
  const hero = { ...blankEntity(), kind: EntityKind.Hero, maxHp: 900 };
  const [own, enemy] = [
    { ...hero, id: 1 },
    { ...hero, id: 2, team: WireTeam.Red },
  ];
  // Frames at 1, 5, 9 and 13 s. The enemy is in the first two only, at level 3 and then 7, and is
  // missing from the others as if in the fog.
  const chunks = [[own, { ...enemy, level: 3 }], [own, { ...enemy, level: 7 }], [own], [own]].map(
    (entities, index) => [{ timeMs: 1000 + 4000 * index, tick: 1 + index, entities }],
  );
  const players = [seat(1, 'blue'), seat(2, 'red')];
  const kill = { kind: 'kill', team: 'blue', actorId: 1, targetId: 2 };
  const markers = [
    { ...kill, timeMs: 2000, occurredTick: 1 },
    { ...kill, timeMs: 12_000, occurredTick: 3 },
  ];
  const header = { players, recordedView: 'blue', viewPrecision: 'single_pov', markers };
  const replay = new ReplayTransport(buildReplay(chunks, { header }));
  const client = new BattleClient(replay, { now: () => 0 });
  await replay.connect();
  const enemyAt = (timeMs: number) => {
    replay.seek(timeMs);
    // `update` isn't called, so the render clock doesn't move; the wanted time is given to the
    // sampler directly.
    return client.getAllMatchHeroes(client.sampler.sample(client.buffer, timeMs, client))[1];
  };
  // Last seen at 5 s without deaths, then killed at 12 s: 0 + 1 = 1. The kill at 2 s came before
  // that sighting and must not be added.
  expect(enemyAt(13_000)).toMatchObject({ level: 7, alive: false, deaths: 1 });
  // Seeking back has to drop what was learned later, both level 7 and the death.
  expect(enemyAt(1000)).toMatchObject({ level: 3, alive: true, deaths: 0 });
  expect(enemyAt(9000), 'seen since the first kill').toMatchObject({ level: 7, alive: true, deaths: 0 });
});

test('a replay with a damaged part plays on behind it', async () => {
  const chunks = [0, 1, 2].map((index) => [
    { timeMs: 1000 + 1000 * index, tick: 1 + index, entities: [{ ...blankEntity(), id: 1, maxHp: 900 }] },
  ]);
  // Overwrites the middle chunk from byte 20 on; the first and last chunks stay readable.
  const spoil = (payload: Uint8Array, chunk: number) => (chunk === 1 ? payload.fill(255, 20) : payload);
  const replay = new ReplayTransport(buildReplay(chunks, { spoil }));
  const client = new BattleClient(replay, { now: () => 0 });
  await replay.connect();
  const warned = vi.spyOn(console, 'warn').mockImplementation(() => {});
  // Four seconds in all, enough to get past the damaged chunk to the frame at 3 s. An error that
  // came back at every step would fail the check for a single warning.
  for (let steps = 0; steps < 8; steps++) client.update(0.5);
  expect(client.getLastServerTick()).toBe(3);
  expect(warned).toHaveBeenCalledOnce();
  warned.mockRestore();
});

test("in a team's view, a spectator still knows the enemies in the fog, unless time went back", () => {
  const staged = new StagedClient();
  staged.frame({ tick: 900, units: [{ id: 1 }, { id: 2, level: 7, gold: 500 }] });
  staged.show();
  const enemyAt = (tick: number) => {
    staged.transport.notice('spectate_lookahead_reset', '2');
    staged.frame({ tick, forceFull: true, units: [{ id: 1 }] });
    return staged.client.getAllMatchHeroes(staged.show())[1]!;
  };
  // Same tick, so level 7 is still valid, but the 500 gold isn't shown for an enemy out of sight.
  expect(enemyAt(900)).toMatchObject({ level: 7, gold: 0 });
  // Tick 300 lies before the sighting at tick 900, so keeping level 7 would reveal the future.
  expect(enemyAt(300)).toMatchObject({ level: 1 });
});

describe('notices and forwarders', () => {
  it('keep the connection flags and reach the listeners until they leave', () => {
    const staged = new StagedClient({ mode: 'online' });
    const { client, transport } = staged;
    const heard: unknown[] = [];
    const listener = (code: string, detail?: string) => heard.push([code, detail]);
    const stop = client.onNotice(listener);
    // The same function is registered twice, so each notice is heard twice until one registration
    // ends.
    client.onNotice(listener);
    transport.notice('net_degraded', 'slow');
    expect(client.getNetworkQuality()).toMatchObject({ level: 'poor', degraded: true });
    stop();
    // A second call must do nothing. If it removed the listener by its identity, the other
    // registration would go as well and the last notice would be lost.
    stop();
    transport.notice('spectate_delay', 'no json');
    expect(heard).toEqual([
      ['net_degraded', 'slow'],
      ['net_degraded', 'slow'],
      ['spectate_delay', 'no json'],
    ]);
  });

  it('chat to all or to the team', () => {
    const staged = new StagedClient();
    const channels: number[] = [];
    // `sendChat` is optional on a transport and the client skips it when absent, so it is put in
    // place here to record the channel.
    Object.assign(staged.transport, { sendChat: (channel: number) => channels.push(channel) });
    staged.client.sendChat('all', 'hi');
    staged.client.sendChat('team', 'hi');
    expect(channels).toEqual([ChatChannel.All, ChatChannel.Team]);
  });
});
