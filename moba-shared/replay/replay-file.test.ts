/*
 * Builds small replay files, damages them at chosen places and checks what reading makes of them.
 * Opening validates the fixed bytes, the header and the chunk index; the payloads are unpacked
 * only by `decodeReplayChunk`. A spoiled payload therefore gets through opening and must fail in
 * the second step. The expected index entries come from an intact file built from the same chunks.
 */
import { describe, expect, it } from 'vitest';
import { applyVisibilityPatch, decodeReplayChunk } from '#shared/replay/replay-chunk';
import { openReplayFile } from '#shared/replay/replay-file';
import { type BuiltFrame, buildReplay } from '#shared/testing/replay-builder';

const frame = (timeMs: number): BuiltFrame => ({ timeMs, tick: timeMs / 10, entities: [] });
const CHUNKS = [
  [frame(100), frame(200)],
  [frame(300), frame(450)],
];
/**
 * Cases copy these entries and change one field, so the rest still fits the body.
 */
const { keyframes } = openReplayFile(buildReplay(CHUNKS)).header;
const [first, second] = [keyframes[0]!, keyframes[1]!];

function spoiled(change: (bytes: Uint8Array) => void): Uint8Array {
  const bytes = buildReplay(CHUNKS);
  change(bytes);
  return bytes;
}

// The offsets follow the fixed bytes: version at 4, codec at 6, header length at 8. The length
// bytes 1, 0, 64, 0 are little-endian for 4194305, one more than a header may have.
describe('opening a replay file', () => {
  it.each([
    ['a stub', new Uint8Array(11), 'Invalid .vrreplay buffer (< 12 bytes)'],
    [
      'other magic',
      spoiled((bytes) => bytes.set([80, 75, 3, 4])),
      'Invalid .vrreplay magic "PK\u0003\u0004"',
    ],
    ['another version', spoiled((bytes) => bytes.set([2], 4)), 'Unsupported .vrreplay version'],
    ['another codec', spoiled((bytes) => bytes.set([2], 6)), 'Unsupported .vrreplay codec'],
    ['a header without end', spoiled((bytes) => bytes.set([1, 0, 64, 0], 8)), 'Truncated .vrreplay header'],
    ['a byte too many', new Uint8Array([...buildReplay(CHUNKS), 0]), 'Inconsistent .vrreplay length'],
  ])('refuses %s', (_, bytes, message) => {
    // An error object compares the whole message, whereas a string would also match a part of it.
    expect(() => openReplayFile(bytes)).toThrow(new RangeError(message));
  });

  // The values sit just outside a limit where there is one: 99 is before the first chunk's 100,
  // 4097 exceeds 4096 frames, and 451 is after the last frame at 450. A `byteLength` of 9 is
  // allowed by itself but contradicts the length field in the body, which should then be 5.
  it.each([
    [{ version: 2 }, 'Invalid .vrreplay metadata', 'version = 2'],
    [{ players: {} }, 'Invalid .vrreplay metadata', 'players = {}'],
    [{ keyframes: [] }, 'Invalid .vrreplay metadata', 'keyframes = []'],
    [{ durationMs: 1.5 }, 'Invalid .vrreplay metadata', 'durationMs = 1.5'],
    [
      { keyframes: [second, first] },
      'Invalid .vrreplay chunk index',
      `keyframes[0].byteOffset = ${second.byteOffset}`,
    ],
    [{ keyframes: [first, null] }, 'Invalid .vrreplay chunk index', 'keyframes[1] = null'],
    [
      { keyframes: [first, { ...second, timeMs: 99 }] },
      'Invalid .vrreplay chunk index',
      'keyframes[1].timeMs = 99',
    ],
    [
      { keyframes: [{ ...first, frameCount: 4097 }] },
      'Invalid .vrreplay chunk index',
      'keyframes[0].frameCount = 4097',
    ],
    [
      { keyframes: [{ ...first, byteLength: 9 }] },
      'Invalid .vrreplay chunk index',
      'keyframes[0] payload length',
    ],
    [
      { keyframes: [{ ...first, byteLength: 1e9 }] },
      'Invalid .vrreplay chunk index',
      'keyframes[0].byteLength',
    ],
    [{ keyframes: [first] }, 'Inconsistent .vrreplay length', 'bytes behind the last chunk'],
    [{ startTimeMs: 451 }, 'Invalid .vrreplay start time', 'startTimeMs = 451'],
  ])('refuses a header with %o', (header, message, cause) => {
    const open = () => openReplayFile(buildReplay(CHUNKS, { header }));
    expect(open).toThrow(expect.objectContaining({ message, cause: expect.stringContaining(cause) }));
  });

  it('repairs what is not essential', () => {
    const mark = { kind: 'kill', team: 'red', x: 1, y: 2, detail: '三杀' };
    // The marker at 99 precedes the first chunk at 100, the earliest playable time. Wrong teams,
    // unknown kinds and null are dropped too, and the two markers left are sorted by time.
    const { header } = openReplayFile(
      buildReplay(CHUNKS, {
        header: {
          winner: 'green',
          recordedView: 'everything',
          viewPrecision: 7,
          players: [null, 'x', { entityId: 1, team: 'blue' }],
          markers: [
            { ...mark, timeMs: 300 },
            { ...mark, timeMs: 200 },
            { ...mark, timeMs: 99 },
            { ...mark, timeMs: 200, team: 'neutral' },
            { ...mark, timeMs: 200, kind: 'tower' },
            null,
          ],
        },
      }),
    );
    expect(header).toMatchObject({ winner: null, players: [{ entityId: 1, team: 'blue' }] });
    expect(header.markers).toEqual([
      { ...mark, timeMs: 200 },
      { ...mark, timeMs: 300 },
    ]);
    expect([header.recordedView, header.viewPrecision]).toEqual([undefined, undefined]);
  });
});

describe('chunks', () => {
  const decode = (bytes: Uint8Array, index = 0) => {
    const file = openReplayFile(bytes);
    return decodeReplayChunk(file, file.header.keyframes[index]!);
  };

  it('come out of gzip as they went in', () => {
    // The second chunk also tests the offsets, since its position depends on the packed size of
    // the first.
    expect(decode(buildReplay(CHUNKS, { gzip: true }), 1)).toEqual(decode(buildReplay(CHUNKS), 1));
  });

  /** Replaces the last four bytes, which contain the size of the content. */
  const declare = (size: number) => (payload: Uint8Array) => {
    // The payload may be a view into a larger buffer, so without `byteOffset` the size could land
    // elsewhere.
    new DataView(payload.buffer, payload.byteOffset).setUint32(payload.length - 4, size, true);
    return payload;
  };
  // Every frame takes at least 8 bytes, so 4000 of them unpack to far more than 60 bytes but far
  // less than the maximum, and stay below the frame limit.
  const manyFrames = [Array.from({ length: 4000 }, (_, index) => frame(index * 10))];
  it.each([
    ['a stub', (payload: Uint8Array) => payload.subarray(0, 17), 'Truncated replay gzip chunk'],
    ['no size', declare(0), 'Invalid replay gzip length'],
    ['too large a size', declare(8388609), 'Invalid replay gzip length'],
    ['more than declared', declare(60), 'Truncated replay gzip payload'],
    ['less than declared', declare(8388608), 'Truncated replay gzip payload'],
  ])('are refused with %s', (_, spoil, message) => {
    expect(() => decode(buildReplay(manyFrames, { gzip: true, spoil }))).toThrow(new RangeError(message));
  });

  it('must hold as many frames as the index says', () => {
    // The chunk holds two frames. Opening accepts 3 because it only checks the range.
    const header = { keyframes: [{ ...first, frameCount: 3 }, second] };
    expect(() => decode(buildReplay(CHUNKS, { header }))).toThrow('Invalid .vrreplay frame count');
  });
});

it('changes the visible sets by a patch', () => {
  const blue = new Set([1]);
  const red = new Set([2]);
  // Mode 0 replaces both sets: two ids for blue (5, 6), then one for red (7).
  applyVisibilityPatch(new Uint8Array([0, 2, 5, 6, 1, 7]), blue, red);
  // Mode 1 lists additions before removals for each team: blue gains 8 and loses 5, red gains
  // nothing and loses 7.
  applyVisibilityPatch(new Uint8Array([1, 1, 8, 1, 5, 0, 1, 7]), blue, red);
  applyVisibilityPatch(new Uint8Array([2, 1, 9]), blue, red);
  expect([[...blue], [...red]]).toEqual([[6, 8], []]);
});

describe('a hostile replay', () => {
  it('never returns different frames for a flipped bit in a packed chunk', () => {
    const read = (flipped = -1): string => {
      // Bit 13 is bit 5 of byte 1. The default of -1 matches no byte and leaves the payload
      // intact.
      const spoil = (payload: Uint8Array) =>
        payload.map((byte, at) => (at === flipped >> 3 ? byte ^ (1 << (flipped & 7)) : byte));
      // Stays outside the `try`, as a damaged payload must not prevent opening.
      const file = openReplayFile(buildReplay(CHUNKS, { gzip: true, spoil }));
      try {
        return JSON.stringify(decodeReplayChunk(file, file.header.keyframes[0]!));
      } catch {
        return 'refused';
      }
    };
    // Both outcomes have to occur: some gzip header bits do not affect the contents, while other
    // flips must be refused.
    expect(new Set(Array.from({ length: 400 }, (_, bit) => read(bit)))).toEqual(new Set([read(), 'refused']));
  });

  it('is refused for a header that is nested without end', () => {
    // The text is about 100 kB, well within the header limit, so only the depth check can stop it.
    // That check gives up after 16 levels; quoting the whole value in an error would recurse
    // through all of them.
    const text = new TextEncoder().encode(`{"version":${'['.repeat(50_000)}${']'.repeat(50_000)}}`);
    const start = buildReplay(CHUNKS).slice(0, 12);
    // The length field must match the new text, or the header would be cut off before parsing.
    new DataView(start.buffer).setUint32(8, text.length, true);
    expect(() => openReplayFile(new Uint8Array([...start, ...text]))).toThrow('Invalid .vrreplay metadata');
  });
});
