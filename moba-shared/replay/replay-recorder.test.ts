/*
 * Tests ReplayRecorder mainly through its output: synthetic frames go into capture(), and the
 * exported file is opened and decoded again with the same functions that playback uses. The frame
 * builder ties hero health and tick to the time, so a decoded value shows which frame it came
 * from. The cases cover chunk boundaries, skipped frames, the size limit, restarts and timeline
 * markers. Each test creates its own recorders, so no state passes between them.
 */
import { describe, expect, it } from 'vitest';
import { decodeReplayChunk } from '#shared/replay/replay-chunk';
import { openReplayFile } from '#shared/replay/replay-file';
import { readFinalStats } from '#shared/replay/replay-projection';
import { type ReplayCaptureInput, ReplayRecorder } from '#shared/replay/replay-recorder';
import { blankEntity } from '#shared/wire/entity-record';
import { decodeEventBlock } from '#shared/wire/event-codec';
import type { WireEvent } from '#shared/wire/event-record';
import { createFogGrid } from '#shared/wire/fog-codec';
import type { GlobalStats } from '#shared/wire/global-stats';
import { decodeSnapshotFrame } from '#shared/wire/snapshot-codec';
import { createSnapshotDecodeState } from '#shared/wire/snapshot-state';

const EMOTE: WireEvent = { type: 17, senderId: 1, emoteId: 2 };
const HERO = { name: '', heroId: '', skinId: '', isBot: false };
const META = {
  matchId: 'm1',
  mapId: 'aram',
  modeId: 'aram',
  players: [
    { ...HERO, entityId: 1, playerId: 'a', team: 'blue' as const },
    { ...HERO, entityId: 2, playerId: 'b', team: 'red' as const },
  ],
};

/** A frame in which the hero's health equals the tick. */
function frame(timeMs: number, events: WireEvent[] = [], tick = Math.round(timeMs / 10)): ReplayCaptureInput {
  const hero = { ...blankEntity(), id: 1, hp: tick, maxHp: 60000 };
  // Numbers from 900 on make it visible that the recorder replaces them with its own count from 1.
  const freshEvents = events.map((event, index) => ({ eventSeq: 900 + index, tick, event }));
  return {
    serverTick: tick,
    timeMs,
    matchTimeDeci: timeMs / 100,
    entities: new Map([[1, hero]]),
    fogGrid: createFogGrid(),
    freshEvents,
  };
}

/**
 * Exports with red as the winner and decodes each chunk separately. It throws if nothing has been
 * recorded, because exportBytes() then returns null.
 */
function read(recorder: ReplayRecorder) {
  const file = openReplayFile(recorder.exportBytes('red')!);
  const chunks = file.header.keyframes.map((entry) => decodeReplayChunk(file, entry));
  return { ...file, chunks, times: chunks.map((frames) => frames.map(({ timeMs }) => timeMs)) };
}

describe('ReplayRecorder', () => {
  it('writes chunks that can each be read alone', () => {
    const recorder = new ReplayRecorder();
    expect(recorder.exportBytes()).toBeNull();
    recorder.setMatchMeta(META);
    recorder.setRecordingContext({ source: 'server_live', recordedView: 'red' });
    // A chunk is closed by the first frame at least 4000 ms after its start. The frame at 4500
    // therefore opens the second chunk, and the first holds 500 to 4400, which is 40 frames.
    for (let timeMs = 500; timeMs <= 9000; timeMs += 100) recorder.capture(frame(timeMs));
    const { header, chunks } = read(recorder);
    expect(header).toMatchObject({
      ...META,
      source: 'server_live',
      viewPrecision: 'single_pov',
      recordedView: 'red',
      winner: 'red',
      startTimeMs: 500,
      durationMs: 9000,
      truncated: false,
    });
    expect(header.keyframes.map(({ timeMs, frameCount }) => [timeMs, frameCount])).toEqual([
      [500, 40],
      [4500, 40],
      [8500, 6],
    ]);
    for (const frames of chunks) {
      // A new decode state for each chunk proves that its keyframe needs nothing from earlier
      // chunks.
      const state = createSnapshotDecodeState();
      expect(frames.map(({ isKeyframe }) => isKeyframe).indexOf(false)).toBe(1);
      for (const { snapshot } of frames) decodeSnapshotFrame(snapshot, state);
      expect(state.entities.get(1)!.hp).toBe(frames.at(-1)!.serverTick);
      expect(state.hasFog).toBe(true);
    }
    // Exporting encodes the open chunk without closing it, so a second export is identical and the
    // frame at 9100 still joins the chunk that began at 8500.
    expect(recorder.exportBytes('red')).toEqual(recorder.exportBytes('red'));
    recorder.capture(frame(9100));
    expect(read(recorder).times.at(-1)).toEqual([8500, 8600, 8700, 8800, 8900, 9000, 9100]);
  });

  it('leaves out frames that follow too soon, unless something happened', () => {
    const recorder = new ReplayRecorder();
    // With the default minimum of 50 ms, 30 is too close to 0. The event gets 40 stored, and the
    // interval then counts from there: 60 is dropped after 20 ms, while 90 is kept after exactly
    // 50.
    for (const input of [frame(0), frame(30), frame(40, [EMOTE]), frame(60), frame(90), frame(4000)]) {
      recorder.capture(input);
    }
    const { times, chunks } = read(recorder);
    expect(times).toEqual([[0, 40, 90], [4000]]);
    expect(decodeEventBlock(chunks[0]![1]!.events!)).toEqual([{ eventSeq: 1, tick: 4, event: EMOTE }]);
  });

  it('drops the oldest chunks beyond its size and says so', () => {
    const recorder = new ReplayRecorder({ maxBodyBytes: 3000 });
    recorder.setMatchMeta(META);
    const kill: WireEvent = {
      type: 2,
      victimId: 2,
      killerId: 1,
      multiKill: 1,
      streak: 1,
      flags: 0,
      x: 5,
      y: 6,
    };
    for (let timeMs = 0; timeMs < 60000; timeMs += 100) {
      // A kill falls on the first frame of each 4000 ms chunk, so the remaining markers must match
      // the remaining keyframes one to one.
      recorder.capture(frame(timeMs, timeMs % 4000 === 0 ? [kill] : []));
    }
    const { header, body } = read(recorder);
    const start = header.keyframes[0]!.timeMs;
    expect(start).toBeGreaterThan(30000);
    expect(header).toMatchObject({ truncated: true, startTimeMs: start, durationMs: 59900 });
    // The limit applies to finished chunks only; the open chunk comes on top of it at export.
    expect(body.length).toBeLessThan(3000 + header.keyframes.at(-1)!.byteLength);
    expect(header.markers.map(({ timeMs }) => timeMs)).toEqual(header.keyframes.map(({ timeMs }) => timeMs));

    const tiny = new ReplayRecorder({ maxBodyBytes: 1 });
    for (let timeMs = 0; timeMs < 20000; timeMs += 100) tiny.capture(frame(timeMs));
    // Two finished chunks are kept however small the limit is, and the open one makes three.
    expect(read(tiny).times.length).toBe(3);
    const late = new ReplayRecorder();
    late.capture(frame(1001));
    // Nothing was deleted here, but a recording that starts later than LATE_START_MS also counts
    // as truncated. The duration is at least 100 ms past the start of the last chunk, hence 1101.
    expect(read(late).header).toMatchObject({ truncated: true, startTimeMs: 1001, durationMs: 1101 });
  });

  it('tells the score of the whole match, even if its beginning is missing', () => {
    const recorder = new ReplayRecorder({ maxBodyBytes: 1 });
    const globalStats = { blueKills: 0, redKills: 3 } as GlobalStats;
    // The last of the 40 frames is at 19500 ms, which gives 39 blue kills. Statistics are stored
    // as totals, so the last chunk alone is enough to read them.
    for (let timeMs = 0; timeMs < 20000; timeMs += 500)
      recorder.capture({ ...frame(timeMs), globalStats: { ...globalStats, blueKills: timeMs / 500 } });
    expect(readFinalStats(read(recorder))).toMatchObject({ blueKills: 39, redKills: 3 });
  });

  it('never writes a chunk that readers refuse', () => {
    // The huge interval leaves the limits on chunk size as the only reason to close a chunk, and a
    // minimum of 0 keeps all 5000 frames.
    const recorder = new ReplayRecorder({ keyframeIntervalMs: 1e9, minSampleMs: 0 });
    for (let tick = 0; tick < 5000; tick++) recorder.capture(frame(tick, [], tick));
    expect(read(recorder).times.map(({ length }) => length)).toEqual([4096, 904]);
  });

  it('starts over when time runs back or the view changes', () => {
    const recorder = new ReplayRecorder();
    recorder.setRecordingContext({ recordedView: 'blue' });
    // Tick 50 after tick 200 resets the recorder, which also forgets the recorded view.
    for (const timeMs of [1000, 2000, 500]) recorder.capture(frame(timeMs, [EMOTE]));
    const { header, times } = read(recorder);
    expect(times).toEqual([[500]]);
    expect(header.recordedView).toBeUndefined();
    // Naming a view while none is set keeps the existing frame. Changing from one named view to
    // another, as with red below, discards the recording.
    recorder.setRecordingContext({ recordedView: 'all' });
    expect(recorder.getFrameCount()).toBe(1);
    recorder.setRecordingContext({ recordedView: 'red' });
    expect(recorder.exportBytes()).toBeNull();
    recorder.setRecordingContext({ recordedView: 'all' });
    recorder.capture(frame(700));
    const omni = read(recorder);
    expect(omni.header).toMatchObject({ recordedView: 'all', viewPrecision: 'omni_only' });
    const state = createSnapshotDecodeState();
    decodeSnapshotFrame(omni.chunks[0]![0]!.snapshot, state);
    expect(state.hasFog).toBe(false);
  });

  it('marks slain players, fallen structures and epic monsters', () => {
    const place = { x: 3, y: 6 };
    const kill = { type: 2, victimId: 1, killerId: 2, multiKill: 1, streak: 1, flags: 0, ...place } as const;
    const tower = { type: 10, towerId: 9, team: 0, killerId: 0, lane: 0, tier: 1, ...place } as const;
    const objective = { type: 9, team: 1, killerId: 2, subKind: 0, ...place } as const;
    const recorder = new ReplayRecorder();
    // Must come before capture(), because markers are made from the player list at the moment an
    // event is recorded.
    recorder.setMatchMeta(META);
    recorder.capture(
      frame(50, [
        kill,
        { ...kill, victimId: 2, killerId: 0 },
        { ...kill, victimId: 77 },
        tower,
        { ...objective, objectiveKind: 4 },
        { ...objective, objectiveKind: 3 },
        { ...objective, objectiveKind: 2, team: 2 },
        { ...objective, objectiveKind: 1 },
      ]),
    );
    const at = { timeMs: 50, occurredTick: 5, ...place };
    // Eight events give six markers. Victim 77 is not among the players and gets none, and one of
    // the four objectives is left out too. The kill with killerId 0 has no actorId, but still
    // counts for blue because a red player died.
    expect(read(recorder).header.markers).toEqual([
      { ...at, kind: 'kill', team: 'red', actorId: 2, targetId: 1 },
      { ...at, kind: 'kill', team: 'blue', targetId: 2 },
      { ...at, kind: 'turret', team: 'red', targetId: 9 },
      { ...at, kind: 'baron', team: 'red' },
      { ...at, kind: 'herald', team: 'blue' },
      { ...at, kind: 'dragon', team: 'red' },
    ]);
  });
});
