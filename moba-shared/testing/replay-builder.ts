/*
 * Assembles replay files from frames given as plain data. A file is a short preamble, a JSON
 * header and then the chunks, each preceded by its length. Every chunk is encoded with a fresh
 * snapshot state, so it does not depend on the ones before it, and the keyframe list in the header
 * tells where each begins. The chunks are therefore written first and the header last.
 */
import { gzipSync } from 'fflate';
import type { ReplayFileHeader, ReplayKeyframeEntry } from '#shared/replay/replay-file';
import { WireWriter } from '#shared/wire/byte-io';
import type { WireEntity } from '#shared/wire/entity-record';
import { encodeEventBlock } from '#shared/wire/event-codec';
import type { WireEventRecord } from '#shared/wire/event-record';
import { type FogGrid, writeFogBlock } from '#shared/wire/fog-codec';
import { encodeSnapshotFrame } from '#shared/wire/snapshot-codec';
import { createSnapshotEncodeState } from '#shared/wire/snapshot-state';
import { encodeUtf8 } from '#shared/wire/utf8';

/** A frame with any data a recorder could know, even what both teams saw. */
export interface BuiltFrame {
  timeMs: number;
  tick: number;
  entities: WireEntity[];
  events?: WireEventRecord[];
  blueFog?: FogGrid;
  redFog?: FogGrid;
  /** Ids visible to each team. */
  visible?: { blue: number[]; red: number[] };
}

export interface BuiltFile {
  header?: Record<string, unknown>;
  fileFlags?: number;
  gzip?: boolean;
  /** Called with the finished payload of every chunk, to damage it. */
  spoil?: (payload: Uint8Array, chunk: number) => Uint8Array;
}

/**
 * Creates files that the recorder does not write: with compressed chunks, with the knowledge of one team only, or
 * with errors.
 */
export function buildReplay(
  chunks: BuiltFrame[][],
  { header, fileFlags = 0, gzip, spoil }: BuiltFile = {},
): Uint8Array {
  const body = new WireWriter();
  const keyframes: ReplayKeyframeEntry[] = chunks.map((frames, index) => {
    const contents = encodeChunk(frames);
    const packed = gzip ? gzipSync(contents) : contents;
    // Spoiling follows compression, so it hits the bytes as stored, and the length written below
    // is that of the spoiled payload.
    const payload = spoil?.(packed, index) ?? packed;
    // Offsets count from the start of the body, not of the file. The length field is part of the
    // chunk: a payload of 10 bytes gives a byteLength of 14, and the next chunk starts 14 bytes
    // later.
    const byteOffset = body.length;
    body.u32(payload.length).raw(payload);
    // A chunk needs at least one frame, as the first one supplies its tick and time.
    const { tick, timeMs } = frames[0]!;
    return {
      index,
      tick,
      timeMs,
      byteOffset,
      byteLength: body.length - byteOffset,
      frameCount: frames.length,
    };
  });
  const whole: ReplayFileHeader = {
    version: 1,
    matchId: 'built',
    mapId: 'classic_5v5',
    modeId: 'classic_5v5',
    durationMs: chunks.at(-1)?.at(-1)?.timeMs ?? 0,
    source: 'elsewhere',
    winner: null,
    players: [],
    markers: [],
    keyframes,
  };
  // Fields given by the caller come last and replace the computed ones, even the keyframes.
  const text = encodeUtf8(JSON.stringify({ ...whole, ...header }));
  const file = new WireWriter().raw(encodeUtf8('VRRP')).u16(1);
  file.u8(gzip ? 1 : 0).u8(fileFlags);
  // The length in front of the header text tells a reader where the body begins, to which the
  // keyframe offsets are added.
  return file.u32(text.length).raw(text).raw(body.bytes()).bytes();
}

function encodeChunk(frames: BuiltFrame[]): Uint8Array {
  const writer = new WireWriter().varint(frames.length);
  // One state serves the whole chunk: its first frame is full, and each later one builds on its
  // predecessor.
  const baseline = createSnapshotEncodeState();
  // Times are stored as differences that start at 0 in every chunk: 990, 1023 and 1056 ms become
  // 0, 33 and 33.
  let lastTimeMs = frames[0]!.timeMs;
  frames.forEach(({ timeMs, tick, entities, events, blueFog, redFog, visible }, index) => {
    // 1 marks the first frame, 2 fog and 4 visibility, so a first frame with both has 7.
    const flags = (index === 0 ? 1 : 0) | (blueFog || redFog ? 2 : 0) | (visible ? 4 : 0);
    writer
      .varint(timeMs - lastTimeMs)
      .u32(tick)
      .u8(flags);
    const matchTimeDeci = Math.round(timeMs / 100);
    writeBlob(
      writer,
      encodeSnapshotFrame({ serverTick: tick, ackCmdSeq: 0, matchTimeDeci, entities }, baseline),
    );
    // Events have a place in every frame, if need be an empty one; fog and visibility are present
    // only when flagged.
    writeBlob(writer, events && encodeEventBlock(events));
    if (flags & 2) {
      // Fog of one team sets the flag for both, and the other team then gets an empty blob, which
      // keeps the order readable.
      writeBlob(writer, blueFog && encodeFog(blueFog));
      writeBlob(writer, redFog && encodeFog(redFog));
    }
    if (visible) writeBlob(writer, encodeVisibility(visible));
    lastTimeMs = timeMs;
  });
  return writer.bytes();
}

function writeBlob(writer: WireWriter, bytes: Uint8Array | undefined): void {
  writer.varint(bytes?.length ?? 0);
  if (bytes) writer.raw(bytes);
}

function encodeFog(grid: FogGrid): Uint8Array {
  const writer = new WireWriter();
  writeFogBlock(writer, grid, undefined, true);
  return writer.bytes();
}

function encodeVisibility({ blue, red }: { blue: number[]; red: number[] }): Uint8Array {
  const writer = new WireWriter().u8(0);
  // Blue comes before red, each as a count followed by that many ids.
  for (const ids of [blue, red]) {
    writer.varint(ids.length);
    for (const id of ids) writer.varint(id);
  }
  return writer.bytes();
}
