/*
 * Builds valid samples from one simulated match, then hands randomly damaged copies to the
 * decoders and judges how they end. Input passes through feed, which spoils and counts it, and
 * try, which times the reader and separates refusals from crashes. All damage is drawn from one
 * seeded state, so a seed repeats the same run as long as the samples and the order of draws stay
 * the same. Rounds must be awaited one after another, because they share this state and the
 * report.
 */
import { type SplitMix32State, splitMix32Next } from '#core/kernel/hashing';
import { ReplayRecorder } from '#shared/replay/replay-recorder';
import { ReplayTransport } from '#shared/replay/replay-transport';
import { PlayedMatch } from '#shared/testing/played-match';
import { type BuiltFrame, buildReplay } from '#shared/testing/replay-builder';
import { decodeServerMessage } from '#shared/transport/battle-messages';
import { WireWriter } from '#shared/wire/byte-io';
import { decodeCommandBatch, encodeCommandBatch } from '#shared/wire/command-codec';
import { decodeEventBlock, encodeEventBlock } from '#shared/wire/event-codec';
import { encodeJsonFrame } from '#shared/wire/json-frame';
import {
  decodeSnapshotFrame,
  encodeSnapshotFrame,
  SnapshotBaselineMismatchError,
} from '#shared/wire/snapshot-codec';
import {
  createSnapshotDecodeState,
  createSnapshotEncodeState,
  type SnapshotDecodeState,
} from '#shared/wire/snapshot-state';

/*
 * Tests all decoders with damaged messages and files of a real match. A decoder may throw its own errors
 * but must not crash, hang, or return more data than the input could contain.
 */

/** Maximum time per input; generous, because the machine may be busy. */
const PATIENCE_MS = 2000;

/**
 * The first two numbers count spoiled inputs only; slowestMs also includes the single replay calls
 * and the undamaged frame after a broken one.
 */
export interface FuzzReport {
  inputs: number;
  refused: number;
  slowestMs: number;
}

interface Corpus {
  match: PlayedMatch;
  /** The first one is full, each other one is based on its predecessor. */
  frames: Uint8Array[];
  /** The last frame encoded as a full one. */
  wholeFrame: Uint8Array;
  eventBlocks: Uint8Array[];
  batches: Uint8Array[];
  serverMessages: Uint8Array[];
  replays: Uint8Array[];
}

export class WireFuzzer {
  readonly report: FuzzReport = { inputs: 0, refused: 0, slowestMs: 0 };
  private readonly random: SplitMix32State;
  /**
   * Being a field initializer, this runs before the constructor body, which already needs the full
   * frame.
   */
  private readonly corpus = buildCorpus();
  /** The result of the full frame for a receiver without earlier data. */
  private readonly wholePicture: string;

  constructor(seed: number) {
    this.random = { state: seed };
    const state = createSnapshotDecodeState();
    decodeSnapshotFrame(this.corpus.wholeFrame, state);
    this.wholePicture = pictureOf(state);
  }

  /** Damages one input for each decoder; throws if a decoder misbehaves. */
  async round(): Promise<void> {
    const { batches, eventBlocks, serverMessages, replays } = this.corpus;
    await this.feed('command batch', batches, (bytes) => {
      decodeCommandBatch(bytes);
    });
    await this.feed('event block', eventBlocks, (bytes) => {
      const records = decodeEventBlock(bytes);
      // An event takes at least one byte, so more records than bytes means that a count was
      // believed without data behind it. A TypeError is no refusal and is therefore reported as a
      // crash.
      if (records.length > bytes.length) throw new TypeError('more events than bytes');
      reread(() => decodeEventBlock(encodeEventBlock(records)));
    });
    await this.feed('server message', serverMessages, (bytes) => {
      decodeServerMessage(bytes);
    });
    await this.feed('replay', replays, (bytes) => this.watch(bytes));
    await this.feedStream();
  }

  /** After a damaged frame in a stream, the next full frame must restore the receiver completely. */
  private async feedStream(): Promise<void> {
    const { frames, wholeFrame } = this.corpus;
    const state = createSnapshotDecodeState();
    // Leaves room for a successor: of 90 frames, one from 0 to 88 is broken.
    const broken = this.below(frames.length - 1);
    // The intact frames before it supply the baseline on which the broken one builds.
    for (let i = 0; i < broken; i++) decodeSnapshotFrame(frames[i]!, state);
    await this.feed('snapshot frame', [frames[broken]!], (bytes) => {
      const { serverTick, matchTimeDeci } = decodeSnapshotFrame(bytes, state);
      // Whatever the damaged frame left in the state is encoded and read again without that state,
      // so the check rests on these entities alone.
      const entities = [...state.entities.values()];
      const frame = encodeSnapshotFrame({ serverTick, ackCmdSeq: 0, matchTimeDeci, entities });
      reread(() => decodeSnapshotFrame(frame));
    });
    // This frame may be refused for a missing baseline or accepted if the damage was harmless;
    // only a crash or a long delay matters, so the result is ignored.
    await this.try('frame after a broken one', frames[broken + 1]!, (bytes) => {
      decodeSnapshotFrame(bytes, state);
    });
    // Outside of try on purpose: the full frame is intact, so any error here fails the round.
    decodeSnapshotFrame(wholeFrame, state);
    if (pictureOf(state) !== this.wholePicture) throw new Error('a full frame left traces of a broken one');
  }

  /** Plays the replay, jumps to other times and changes the view; each of these may throw. */
  private async watch(bytes: Uint8Array): Promise<void> {
    // Not wrapped in an inner try, so a file that fails to open ends the method and counts as
    // refused.
    const replay = new ReplayTransport(bytes);
    const state = createSnapshotDecodeState();
    // One state receives all frames, across jumps and changes of view too.
    replay.onFrame((snapshot, events) => {
      decodeSnapshotFrame(snapshot, state);
      if (events) decodeEventBlock(events);
    });
    // The duration comes from a damaged file and can be huge, hence the cap. The + 1 makes the
    // very end a possible target and keeps the limit above zero when the duration is 0.
    const middle = this.below(Math.min(2 ** 31, replay.getDurationMs() + 1));
    // The results are ignored, so the later calls still run on a transport whose earlier call was
    // refused.
    await this.try('replay start', bytes, () => replay.connect());
    await this.try('replay step', bytes, () => replay.step(3));
    await this.try('replay view', bytes, () => replay.setFogViewMode(this.below(2) ? 'blue' : 'red'));
    await this.try('replay seek', bytes, () => replay.seek(middle));
    await this.try('replay step', bytes, () => replay.step(3));
    await this.try('replay coverage', bytes, () => {
      replay.getCoverage();
    });
  }

  private async feed(
    what: string,
    samples: readonly Uint8Array[],
    read: (bytes: Uint8Array) => void | Promise<void>,
  ): Promise<void> {
    this.report.inputs++;
    // The other samples of the same kind serve as material for splicing.
    const spoiled = this.spoil(samples[this.below(samples.length)]!, samples);
    if (!(await this.try(what, spoiled, read))) this.report.refused++;
  }

  private async try(
    what: string,
    bytes: Uint8Array,
    read: (bytes: Uint8Array) => void | Promise<void>,
  ): Promise<boolean> {
    const startedAt = Date.now();
    let isAccepted = true;
    try {
      await read(bytes);
    } catch (error) {
      isAccepted = false;
      if (!isRefusal(error)) throw new Error(`${what} crashed on ${toHex(bytes)}`, { cause: error });
    }
    // Taken after success and refusal alike, so a refusal that comes too slowly fails as well.
    const took = Date.now() - startedAt;
    this.report.slowestMs = Math.max(this.report.slowestMs, took);
    if (took > PATIENCE_MS) throw new Error(`${what} took ${Math.round(took)} ms on ${toHex(bytes)}`);
    return isAccepted;
  }

  // ---------------------------------------------------------------- damaging input

  private spoil(sample: Uint8Array, others: readonly Uint8Array[]): Uint8Array {
    // A copy, because later rounds draw from the same samples.
    let bytes = sample.slice();
    // One to four changes, each applied to the outcome of the previous one.
    for (let changes = 1 + this.below(4); changes > 0; changes--) {
      // May point just past the end, so bytes can also be appended there: 10 bytes allow 0 to 10.
      // A typed array ignores a write to that index.
      const at = this.below(bytes.length + 1);
      const length = 1 + this.below(8);
      switch (this.below(7)) {
        case 0:
          bytes[at] = this.below(256);
          break;
        case 1:
          if (at < bytes.length) bytes[at]! ^= 1 << this.below(8);
          break;
        case 2:
          // The highest possible values.
          bytes.fill(255, at, at + length);
          break;
        case 3:
          // Removes up to eight bytes: ABCDE with at 1 and length 2 becomes ADE.
          bytes = join(bytes.subarray(0, at), bytes.subarray(at + length));
          break;
        case 4:
          // Repeats up to eight bytes: ABCDE with at 1 and length 2 becomes ABCBCDE.
          bytes = join(bytes.subarray(0, at), bytes.subarray(at, at + length), bytes.subarray(at));
          break;
        case 5:
          // Cuts off the end, which leaves nothing if at is 0.
          bytes = bytes.slice(0, at);
          break;
        default: {
          const other = others[this.below(others.length)]!;
          // Joins the head of this sample to the tail of a random one, possibly itself, so intact
          // parts meet in the wrong place.
          bytes = join(bytes.subarray(0, at), other.subarray(this.below(other.length + 1)));
        }
      }
    }
    return bytes;
  }

  private below(limit: number): number {
    // The limit must be above zero, since a remainder by 0 is NaN.
    return splitMix32Next(this.random) % limit;
  }
}

/** Accepted data may be encoded again by recorders and replays, and the result must be readable. */
function reread(read: () => void): void {
  try {
    read();
  } catch (error) {
    // Data that was just encoded has to be accepted, so even a proper refusal is turned into a
    // TypeError, which counts as a crash.
    throw new TypeError('cannot be read again', { cause: error });
  }
}

/** Errors thrown by the JavaScript engine when a decoder requests too much memory. */
const EXHAUSTION = /array length|allocation|call stack|string length|invalid count/i;

/** Errors that decoders throw on purpose, including those of JSON and the gzip library. */
function isRefusal(error: unknown): boolean {
  // The engine reports these as RangeError too, the class decoders use for refusals, so the
  // message must be tested before the class.
  if (error instanceof RangeError && EXHAUSTION.test(error.message)) return false;
  // The last case covers fflate, whose errors carry a numeric code; the string codes of Node
  // errors do not match it.
  return (
    error instanceof RangeError ||
    error instanceof SnapshotBaselineMismatchError ||
    error instanceof SyntaxError ||
    (error instanceof Error && 'code' in error && typeof error.code === 'number')
  );
}

function pictureOf({ entities, fogGrid, globalStats, lastTick }: SnapshotDecodeState): string {
  // Two states are equal only if their entities also come in the same order.
  return JSON.stringify([[...entities.values()], toHex(fogGrid), globalStats, lastTick]);
}

function join(...parts: Uint8Array[]): Uint8Array<ArrayBuffer> {
  const writer = new WireWriter(parts.reduce((sum, { length }) => sum + length, 0));
  for (const part of parts) writer.raw(part);
  return writer.bytes();
}

function toHex(bytes: Uint8Array): string {
  // At most 4000 bytes are printed, which bounds the error message; the true length stands in
  // front.
  const shown = Array.from(bytes.subarray(0, 4000), (byte) => byte.toString(16).padStart(2, '0'));
  return `${bytes.length} bytes ${shown.join('')}`;
}

// ---------------------------------------------------------------- samples

function buildCorpus(): Corpus {
  const match = new PlayedMatch({ spectated: true });
  const recorder = new ReplayRecorder({ keyframeIntervalMs: 1000 });
  recorder.setMatchMeta(match.describe());
  const sent = createSnapshotEncodeState();
  const held = createSnapshotDecodeState();
  const corpus: Corpus = {
    match,
    frames: [],
    wholeFrame: new Uint8Array(),
    eventBlocks: [],
    batches: [],
    serverMessages: [],
    replays: [],
  };
  const bothSides: BuiltFrame[] = [];
  // Lets the match develop for 95 seconds, so that the samples show more than its opening.
  while (match.world.timeSec < 95) match.step();
  // Throws away the events up to now, which would otherwise all land in the first sample.
  match.frame();

  for (let i = 0; i < 90; i++) {
    match.step();
    const { input, events } = match.frame();
    const frame = encodeSnapshotFrame(input, sent);
    // Decoding the frame at once means that the replays store what a receiver holds, not the exact
    // values of the world.
    decodeSnapshotFrame(frame, held);
    corpus.frames.push(frame);
    if (events.length > 0) corpus.eventBlocks.push(encodeEventBlock(events));
    // Copies, because held moves on with each frame while these are encoded only after the loop.
    const entities = [...held.entities.values()].map((entity) => ({ ...entity }));
    // The last frame is at 89 * 33 = 2937 ms, so the recording spans more than one keyframe
    // interval.
    const timeMs = i * 33;
    const { serverTick: tick } = input;
    recorder.capture({
      serverTick: tick,
      timeMs,
      matchTimeDeci: input.matchTimeDeci,
      entities: held.entities,
      fogGrid: held.fogGrid,
      globalStats: held.globalStats,
      freshEvents: events,
    });
    const ids = entities.map(({ id }) => id);
    // Invented visibility with every combination: id 4 is seen by blue only, 9 by red only, 6 by
    // both and 5 by neither.
    const [blue, red] = [ids.filter((id) => id % 2 === 0), ids.filter((id) => id % 3 === 0)];
    const fog = held.fogGrid.slice();
    bothSides.push({ timeMs, tick, entities, events, blueFog: fog, redFog: fog, visible: { blue, red } });
  }
  // No tick has passed since the last frame, so this is the same moment, encoded without need of
  // earlier data.
  corpus.wholeFrame = encodeSnapshotFrame({ ...match.frame().input, forceFull: true }, sent);

  const chunks = [bothSides.slice(0, 30), bothSides.slice(30, 60), bothSides.slice(60)];
  // The recorder's own file, then the same frames built with plain and with compressed chunks.
  corpus.replays.push(recorder.exportBytes()!, buildReplay(chunks), buildReplay(chunks, { gzip: true }));
  corpus.batches.push(...sampleBatches());
  // Has to follow the loop, because it reuses a recorded frame and an event block.
  corpus.serverMessages.push(...sampleServerMessages(corpus));
  return corpus;
}

/**
 * A single batch of commands with different fields, so damage can reach several branches of the
 * decoder.
 */
function sampleBatches(): Uint8Array[] {
  const place = { x: 100, y: 200 };
  return [
    encodeCommandBatch({
      sessionEpoch: 1,
      clientTick: 300,
      commands: [
        { type: 1, seq: 1, ...place, flags: 0 },
        { type: 2, seq: 2, targetId: 9, flags: 1 },
        { type: 6, seq: 3, slot: 0, flags: 0, target: { kind: 4, x1: 1, y1: 2, x2: 3, y2: 4 } },
        { type: 6, seq: 4, slot: 4, flags: 0, target: { kind: 3, angle: 1 } },
        { type: 13, seq: 5, pingType: 2, flags: 0, ...place, targetId: 0 },
        { type: 17, seq: 6, vote: 1 },
      ],
    }),
  ];
}

function sampleServerMessages({ match, frames, eventBlocks }: Corpus): Uint8Array[] {
  const welcome = {
    playerId: 'p1',
    heroEntityId: 1,
    team: 'blue',
    phase: 'playing',
    matchMeta: match.describe(),
  };
  // The second message gives the length of its frame but not of the event block, which simply
  // fills the rest.
  return [
    encodeJsonFrame(64, welcome),
    new WireWriter().u8(65).varint(frames[1]!.length).raw(frames[1]!).raw(eventBlocks[0]!).bytes(),
    new WireWriter().u8(66).varint(123456).varint(654321).bytes(),
    encodeJsonFrame(67, { code: 'spectate_delay', detail: '{"delaySec":30}' }),
    encodeJsonFrame(68, { winner: 'red', invalid: false, reason: 'surrender', durationSec: 900 }),
    new WireWriter().u8(70).u16(7).u8(5).varint(0).bytes(),
    new WireWriter().u8(71).u8(0).u16(3).str('玩家').str('集合').bytes(),
  ];
}
