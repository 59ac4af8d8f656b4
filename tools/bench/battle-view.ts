/*
 * Plays a match to a late state, connects a client and prints what its work costs, with exit code
 * 1 if a figure is over its limit. The script takes the place of server, network and clock: feed
 * encodes snapshots, transport delivers them, and nowMs moves only by hand. All frames are encoded
 * with one shared state, so they must be delivered in the order in which they were made.
 */
import { performance } from 'node:perf_hooks';
import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';
import { BattleClient } from '#battle/client/battle-client';
import { FeedTransport } from '#battle/client/testing/feed-transport';
import { PlayedMatch } from '#shared/testing/played-match';
import { encodeSnapshotFrame } from '#shared/wire/snapshot-codec';
import { createSnapshotEncodeState } from '#shared/wire/snapshot-state';

/*
 * The cost of the battle client for each match frame and each display frame, in a late match with ten heroes
 * and a spectator who sees everything. Times are medians; bytes are the garbage that a running match
 * produces.
 *
 *   npx tsx tools/bench/battle-view.ts
 */

const PLAY_TICKS = 9000;
const SHOWN_TICKS = 600;
const TICK_SEC = 1 / 30;
setFlagsFromString('--expose-gc');
/**
 * Only a context created after the flag was set has gc as a global, hence the new one.
 */
const collectGarbage = runInNewContext('gc') as () => void;

let nowMs = 0;
const match = new PlayedMatch({ seed: 5, spectated: true });
const baseline = createSnapshotEncodeState();
const feed = {
  welcome: () => ({
    playerId: 'spectator',
    heroEntityId: 0,
    team: 'blue' as const,
    phase: 'playing',
    serverTime: 0,
    sessionEpoch: 1,
    matchMeta: match.describe(),
  }),
  frame: (forceFull = false) => {
    const { input } = match.frame();
    return { snapshot: encodeSnapshotFrame({ ...input, forceFull }, baseline), events: null };
  },
  step: () => {
    match.step();
    return feed.frame();
  },
  take: () => [],
};
const transport = new FeedTransport(feed, 'offline_core');
const client = new BattleClient(transport, { now: () => nowMs });

for (let tick = 0; tick < PLAY_TICKS; tick++) {
  match.step();
  match.world.drainEvents();
}
await client.connect();
/**
 * Encoded in advance, so that the time for playing and encoding stays out of the measurements.
 */
const frames = Array.from({ length: SHOWN_TICKS }, () => feed.step());

const frameTimes: number[] = [];
const sampleTimes: number[] = [];
for (const frame of frames) {
  nowMs += TICK_SEC * 1000;
  frameTimes.push(timed(() => transport.sendFrame(frame)));
  // Two display frames for each match frame, as on a 60 Hz screen. The update moves the view on
  // but is not timed.
  for (let half = 0; half < 2; half++) {
    client.update(TICK_SEC / 2);
    sampleTimes.push(timed(() => client.sampleInterpolatedUnits()));
  }
}

const units = client.sampleInterpolatedUnits().length;
const rows: [what: string, value: string, isGood: boolean][] = [
  ['taking in a frame, decoding and recording included', ms(median(frameTimes)), median(frameTimes) < 1],
  [`showing ${units} units`, ms(median(sampleTimes)), median(sampleTimes) < 0.1],
  ...[
    bytesRow('bytes per frame kept for the view', () => {
      nowMs += 33;
      client.buffer.store(client.decodeState, nowMs, 0);
    }),
    bytesRow('bytes per display frame', () => {
      // A step this tiny keeps the view almost still: all 4000 runs together advance it by 4 ms.
      client.update(0.000001);
      client.sampleInterpolatedUnits();
    }),
  ],
];
for (const [what, value, isGood] of rows) {
  console.log(what.padEnd(52), value.padStart(12), isGood ? '' : 'TOO MUCH');
  if (!isGood) process.exitCode = 1;
}

function bytesRow(what: string, run: () => void): [string, string, boolean] {
  // These runs warm up the code, so that one-time allocations are not counted below.
  for (let i = 0; i < 2000; i++) run();
  collectGarbage();
  const before = process.memoryUsage().heapUsed;
  for (let i = 0; i < 2000; i++) run();
  // A collection during the runs can make the difference negative, hence the lower limit of 0.
  const bytes = Math.max(0, Math.round((process.memoryUsage().heapUsed - before) / 2000));
  return [what, String(bytes), bytes < 200];
}

function timed(run: () => void): number {
  const startMs = performance.now();
  run();
  return performance.now() - startMs;
}

function median(values: readonly number[]): number {
  // For an even count, this is the upper of the two middle values: the 301st of 600.
  return values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)]!;
}

function ms(value: number): string {
  return `${value.toFixed(3)} ms`;
}
