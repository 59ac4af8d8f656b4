import { performance } from 'node:perf_hooks';
import { ReplayRecorder } from '#shared/replay/replay-recorder';
import { ReplayTransport } from '#shared/replay/replay-transport';
import { PlayedMatch } from '#shared/testing/played-match';
import { encodeEventBlock } from '#shared/wire/event-codec';
import { decodeSnapshotFrame, encodeSnapshotFrame } from '#shared/wire/snapshot-codec';
import { createSnapshotDecodeState, createSnapshotEncodeState } from '#shared/wire/snapshot-state';

/**
 * The cost of transmitting a match. A frame of 150 units with 40 changes should be built and encoded in under
 * 0.12 ms and decoded in under 0.06 ms; a delta frame for one player should take under 500 bytes; the replay
 * of 30 minutes should stay under the recorder's limit of 28 MiB, open in under 50 ms and seek in under 30
 * ms.
 *
 *   npx tsx tools/bench/wire.ts [minutes = 30]
 */

const UNITS = 150;
const CHANGES = 40;
const FRAMES_PER_ROUND = 300;
const ROUNDS = 40;
const SEEKS = 200;
const MIB = 1024 * 1024;

const minutes = Number(process.argv[2] ?? 30);
measureFrames();
measurePlayer();
await measureReplay();

function measureFrames(): void {
  const match = new PlayedMatch({ spectated: true });
  const { world, view } = match;
  while (view.entities.length < UNITS) {
    match.step();
    match.frame();
  }
  // The match is no longer stepped; each frame only moves and damages the next few units.
  const units = world.units.filter((unit) => view.visibleIds.has(unit.id));
  const sent = createSnapshotEncodeState();
  const held = createSnapshotDecodeState();
  let next = 0;
  const rounds = Array.from({ length: ROUNDS }, () => {
    const frames: Uint8Array[] = [];
    let encodeMs = 0;
    for (let i = 0; i < FRAMES_PER_ROUND; i++) {
      for (let change = 0; change < CHANGES; change++) {
        const unit = units[next % units.length]!;
        // Alternates between up and down, so that no value leaves its range.
        const step = Math.floor(next++ / units.length) % 2 === 0 ? 1 : -1;
        unit.x += 8 * step;
        unit.hp -= step;
      }
      world.tick++;
      const start = performance.now();
      frames.push(encodeSnapshotFrame(match.frame().input, sent));
      encodeMs += performance.now() - start;
    }
    const start = performance.now();
    for (const frame of frames) decodeSnapshotFrame(frame, held);
    return { encode: encodeMs / FRAMES_PER_ROUND, decode: (performance.now() - start) / FRAMES_PER_ROUND };
  });
  const figures = (['encode', 'decode'] as const).map((what) => {
    const sorted = rounds.map((round) => round[what]).sort((a, b) => a - b);
    return `${what} ${sorted[0]!.toFixed(4)} ms at best, ${sorted[ROUNDS / 2]!.toFixed(4)} ms in the median round`;
  });
  console.log(
    `${view.entities.length} units, ${CHANGES} changes: ${figures.join('; ')} (budgets 0.12 and 0.06)`,
  );
}

function measurePlayer(): void {
  const match = new PlayedMatch();
  const sent = createSnapshotEncodeState();
  let frameBytes = 0;
  let eventBytes = 0;
  while (match.world.timeSec < minutes * 60) {
    match.step();
    const { input, events } = match.frame();
    frameBytes += encodeSnapshotFrame(input, sent).length;
    if (events.length > 0) eventBytes += encodeEventBlock(events).length;
  }
  const perFrame = (bytes: number) => (bytes / match.world.tick).toFixed(0);
  console.log(
    `one player's delta frame over ${minutes} minutes: ${perFrame(frameBytes)} bytes on average (target 500), ` +
      `and ${perFrame(eventBytes)} for its events`,
  );
}

async function measureReplay(): Promise<void> {
  const match = new PlayedMatch({ spectated: true });
  const recorder = new ReplayRecorder();
  recorder.setMatchMeta(match.describe());
  recorder.setRecordingContext({ recordedView: 'all' });
  const sent = createSnapshotEncodeState();
  const held = createSnapshotDecodeState();
  let captureMs = 0;
  while (match.world.timeSec < minutes * 60) {
    match.step();
    const { input, events } = match.frame();
    const { serverTick, matchTimeDeci } = decodeSnapshotFrame(encodeSnapshotFrame(input, sent), held);
    const start = performance.now();
    recorder.capture({
      serverTick,
      timeMs: (serverTick * 1000) / 30,
      matchTimeDeci,
      entities: held.entities,
      globalStats: held.globalStats,
      freshEvents: events,
    });
    captureMs += performance.now() - start;
  }
  const file = recorder.exportBytes()!;

  const openMs = performance.now();
  const replay = new ReplayTransport(file);
  const openedMs = performance.now() - openMs;
  await replay.connect();
  const seeks = Array.from({ length: SEEKS }, (_, index) => {
    const start = performance.now();
    // Each seek goes far from the previous one, so that its chunk is never cached.
    replay.seek((((index * 37) % SEEKS) / SEEKS) * replay.getDurationMs());
    return performance.now() - start;
  }).sort((a, b) => a - b);
  const { truncated } = replay.getCoverage();
  console.log(
    `replay of ${minutes} minutes, every hero in detail: ${(file.length / MIB).toFixed(1)} MiB (limit 28), ` +
      `${truncated ? 'TRUNCATED' : 'whole'}; recorded at ${(captureMs / match.world.tick).toFixed(3)} ms a tick; ` +
      `opened in ${openedMs.toFixed(1)} ms (budget 50); seeks ${seeks[SEEKS / 2]!.toFixed(1)} ms in the median, ` +
      `${seeks.at(-1)!.toFixed(1)} ms at most (budget 30)`,
  );
}
