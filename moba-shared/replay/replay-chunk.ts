import { Gunzip } from 'fflate';
import type { PlayTeam } from '#core/model/basics';
import { crc32 } from '#shared/replay/crc32';
import {
  REPLAY_CHUNK_MAX_BYTES,
  REPLAY_CHUNK_PREFIX_BYTES,
  ReplayCodec,
  type ReplayFile,
  type ReplayKeyframeEntry,
} from '#shared/replay/replay-file';
import { WireReader, WireWriter } from '#shared/wire/byte-io';

/*
 * A few seconds of a match. The first frame is a full snapshot and the others are based on their
 * predecessors, so each chunk can be played without earlier ones.
 */

const FRAME_IS_KEYFRAME = 1;
const FRAME_HAS_FOG_PATCHES = 2;
const FRAME_HAS_VISIBILITY_PATCH = 4;

/** One frame as stored by a recorder. */
export interface RecordedFrame {
  /** Position on the recording's timeline. */
  timeMs: number;
  serverTick: number;
  isKeyframe: boolean;
  /** One snapshot frame. */
  snapshot: Uint8Array;
  /** One event block. */
  events: Uint8Array | null;
  /** Changes of both teams' fog grids. */
  blueFogPatch?: Uint8Array | null;
  redFogPatch?: Uint8Array | null;
  /** See `applyVisibilityPatch`. */
  visibilityPatch?: Uint8Array | null;
}

/** Ids of the entities that each team knows. */
export type TeamIds = Readonly<Record<PlayTeam, ReadonlySet<number>>>;

/** A frame as read from a file; its byte arrays refer to the chunk's memory. */
export interface ReplayFrame extends RecordedFrame {
  blueFogPatch: Uint8Array | null;
  redFogPatch: Uint8Array | null;
  visibilityPatch: Uint8Array | null;
}

/** The content of a chunk, without the length that precedes it in a file. */
export function encodeReplayChunk(frames: readonly RecordedFrame[]): Uint8Array<ArrayBuffer> {
  let capacity = 64;
  for (const { snapshot, events } of frames) capacity += 16 + snapshot.length + (events?.length ?? 0);
  const writer = new WireWriter(capacity).varint(frames.length);
  let lastTimeMs = frames[0]?.timeMs ?? 0;
  for (const frame of frames) {
    const { timeMs, serverTick, isKeyframe, snapshot, events } = frame;
    const { blueFogPatch, redFogPatch, visibilityPatch } = frame;
    const hasFog = Boolean(blueFogPatch ?? redFogPatch);
    const flags =
      (isKeyframe ? FRAME_IS_KEYFRAME : 0) |
      (hasFog ? FRAME_HAS_FOG_PATCHES : 0) |
      (visibilityPatch ? FRAME_HAS_VISIBILITY_PATCH : 0);
    writer.varint(Math.max(0, Math.round(timeMs - lastTimeMs)));
    writer.u32(serverTick).u8(flags);
    writer.varint(snapshot.length).raw(snapshot);
    writeBytes(writer, events);
    if (hasFog) {
      writeBytes(writer, blueFogPatch);
      writeBytes(writer, redFogPatch);
    }
    if (visibilityPatch) writeBytes(writer, visibilityPatch);
    lastTimeMs = timeMs;
  }
  return writer.bytes();
}

function writeBytes(writer: WireWriter, bytes: Uint8Array | null | undefined): void {
  writer.varint(bytes?.length ?? 0);
  if (bytes) writer.raw(bytes);
}

/** Decompresses the payload of a chunk. */
export interface ReplayDecompressor {
  decompress(payload: Uint8Array, codec: number): Uint8Array;
}

/** Throws if any part of the chunk is malformed. */
export function decodeReplayChunk(
  { body, codec }: Pick<ReplayFile, 'body' | 'codec'>,
  entry: ReplayKeyframeEntry,
  decompressor: ReplayDecompressor = defaultDecompressor,
): ReplayFrame[] {
  const start = entry.byteOffset + REPLAY_CHUNK_PREFIX_BYTES;
  const payload = body.subarray(start, entry.byteOffset + entry.byteLength);
  const reader = new WireReader(decompressor.decompress(payload, codec));
  const frameCount = reader.varint();
  if (frameCount !== entry.frameCount) {
    const cause = `frame count = ${frameCount}, index says ${entry.frameCount}`;
    throw new RangeError('Invalid .vrreplay frame count', { cause });
  }
  const frames: ReplayFrame[] = [];
  let { timeMs } = entry;
  for (let i = 0; i < frameCount; i++) {
    timeMs += reader.varint();
    frames.push(readFrame(reader, timeMs));
  }
  return frames;
}

function readFrame(reader: WireReader, timeMs: number): ReplayFrame {
  const serverTick = reader.u32();
  const flags = reader.u8();
  const hasFog = (flags & FRAME_HAS_FOG_PATCHES) !== 0;
  return {
    timeMs,
    serverTick,
    isKeyframe: (flags & FRAME_IS_KEYFRAME) !== 0,
    snapshot: reader.take(reader.varint()),
    events: readBytes(reader),
    blueFogPatch: hasFog ? readBytes(reader) : null,
    redFogPatch: hasFog ? readBytes(reader) : null,
    visibilityPatch: (flags & FRAME_HAS_VISIBILITY_PATCH) !== 0 ? readBytes(reader) : null,
  };
}

/** A length of 0 means absent. */
function readBytes(reader: WireReader): Uint8Array | null {
  const length = reader.varint();
  return length === 0 ? null : reader.take(length);
}

const GZIP_MIN_BYTES = 18;
/**
 * Small enough that even extremely compressed input unpacks to only a few megabytes before the length is
 * checked again.
 */
const GZIP_SLICE_BYTES = 8192;

export const defaultDecompressor: ReplayDecompressor = {
  decompress(payload, codec) {
    return codec === ReplayCodec.Gzip ? gunzipChunk(payload) : payload;
  },
};

/** Stops immediately if the input unpacks to more than its declared size. */
function gunzipChunk(payload: Uint8Array): Uint8Array {
  if (payload.length < GZIP_MIN_BYTES) throw new RangeError('Truncated replay gzip chunk');
  const trailer = new WireReader(payload.subarray(-8));
  const sum = trailer.u32();
  const length = trailer.u32();
  if (length < 1 || length > REPLAY_CHUNK_MAX_BYTES) {
    throw new RangeError('Invalid replay gzip length', { cause: `size field = ${length}` });
  }
  const contents = new Uint8Array(length);
  let at = 0;
  const gunzip = new Gunzip((part) => {
    if (at + part.length > length) failUnpacked(at + part.length, length);
    contents.set(part, at);
    at += part.length;
  });
  for (let from = 0; from < payload.length; from += GZIP_SLICE_BYTES) {
    const end = from + GZIP_SLICE_BYTES;
    gunzip.push(payload.subarray(from, end), end >= payload.length);
  }
  if (at !== length) failUnpacked(at, length);
  if (crc32(contents) !== sum)
    throw new RangeError('Invalid replay gzip checksum', { cause: `CRC-32 field = ${sum}` });
  return contents;
}

function failUnpacked(found: number, declared: number): never {
  throw new RangeError('Truncated replay gzip payload', { cause: `${found} bytes, declared ${declared}` });
}

/**
 * The patch that turns the ids of an earlier frame into the current ones; null if they are the same. Without
 * earlier ids, it contains all.
 */
export function encodeVisibilityPatch(
  now: TeamIds,
  before: TeamIds | undefined,
): Uint8Array<ArrayBuffer> | null {
  const lists = before
    ? [
        without(now.blue, before.blue),
        without(before.blue, now.blue),
        without(now.red, before.red),
        without(before.red, now.red),
      ]
    : [[...now.blue], [...now.red]];
  if (before && lists.every(({ length }) => length === 0)) return null;
  const writer = new WireWriter(64).u8(before ? 1 : 0);
  for (const ids of lists) {
    writer.varint(ids.length);
    for (const id of ids) writer.varint(id);
  }
  return writer.bytes();
}

function without(ids: ReadonlySet<number>, others: ReadonlySet<number>): number[] {
  return [...ids].filter((id) => !others.has(id));
}

/** Updates the ids of units visible to each team. Unknown patch modes are ignored. */
export function applyVisibilityPatch(patch: Uint8Array, blue: Set<number>, red: Set<number>): void {
  const reader = new WireReader(patch);
  switch (reader.u8()) {
    case 0:
      blue.clear();
      readIds(reader, (id) => blue.add(id));
      red.clear();
      readIds(reader, (id) => red.add(id));
      return;
    case 1:
      readIds(reader, (id) => blue.add(id));
      readIds(reader, (id) => blue.delete(id));
      readIds(reader, (id) => red.add(id));
      readIds(reader, (id) => red.delete(id));
  }
}

function readIds(reader: WireReader, apply: (id: number) => void): void {
  for (let left = reader.varint(); left > 0; left--) apply(reader.varint());
}
