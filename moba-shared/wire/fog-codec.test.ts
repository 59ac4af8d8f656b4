/*
 * Checks the three encodings of the fog grid against exact bytes and by decoding them again, then
 * the lookup of a map point in the grid. The helpers hide the writer and reader: encoding without
 * a previous grid forces a whole grid, and null stands for a block that was not written.
 */
import { describe, expect, it } from 'vitest';
import { WireReader, WireWriter } from '#shared/wire/byte-io';
import {
  createFogGrid,
  FOG_GRID_BYTES,
  type FogGrid,
  isFogPointVisible,
  readFogBlock,
  writeFogBlock,
} from '#shared/wire/fog-codec';

const hex = (bytes: Uint8Array) => Buffer.from(bytes).toString('hex');
const encode = (grid: FogGrid, previous?: FogGrid) => {
  const writer = new WireWriter();
  return writeFogBlock(writer, grid, previous, !previous) ? writer.bytes() : null;
};
const decode = (block: Uint8Array, target = createFogGrid()) => {
  readFogBlock(new WireReader(block), target);
  return target;
};
const filled = (fill: (index: number) => number) => createFogGrid().map((_, index) => fill(index));

describe('fog blocks', () => {
  it('packs a uniform grid into five bytes, without its spare bits', () => {
    // After mode and first value comes one run of 149 × 149 = 22201 cells, the varint b9ad01.
    // These fill 2775 bytes and one bit, so the last byte decodes to 1, not 255.
    expect(hex(encode(createFogGrid())!)).toBe('0000b9ad01');
    const seen = filled(() => 255);
    expect(hex(encode(seen)!)).toBe('0001b9ad01');
    expect(decode(encode(seen)!).at(-1)).toBe(1);
  });

  it('falls back to the plain grid when it holds too many patches', () => {
    // Alternating bits make 22201 runs of one byte each, far more than the 2776 bytes of the plain
    // grid.
    const patchy = filled(() => 0xaa);
    const block = encode(patchy)!;
    expect(block.length).toBe(1 + FOG_GRID_BYTES);
    expect(decode(block)).toEqual(patchy);
  });

  it('sends only what changed, and nothing when nothing did', () => {
    const before = filled((i) => i & 255);
    expect(encode(before, before.slice())).toBeNull();

    const after = before.slice();
    after[2]! ^= 0x81;
    after[3]! ^= 1;
    after[2775]! ^= 0x80;
    const block = encode(after, before)!;
    // Two runs: skip 2 bytes, change 2, then skip 2771 (d315) from byte 4 to the last byte and
    // change 1.
    expect(hex(block)).toBe('01' + '02' + '02' + '02' + '8101' + 'd315' + '01' + '80');
    expect(decode(block, before.slice())).toEqual(after);

    const inverted = encode(
      before.map((byte) => byte ^ 255),
      before,
    )!;
    expect(hex(inverted.subarray(0, 5))).toBe('010100d815');
  });

  // In order: a change starting at byte 2776, an empty run, a run one cell too long, runs that end
  // early, and an unknown mode.
  it.each([
    ['0101d81501ff', '迷雾增量块越界'],
    ['000000', '迷雾 RLE 行程非法'],
    ['0001baad01', '迷雾 RLE 行程非法'],
    ['000101', '包长度不足：需要 1 字节，剩余 0'],
    ['03', '未知迷雾编码模式 mode=3'],
  ])('refuses %s', (bytes, message) => {
    expect(() => decode(Buffer.from(bytes, 'hex'))).toThrow(new RangeError(message));
  });

  it('refuses a grid of another size', () => {
    expect(() => encode(new Uint8Array(2775))).toThrow('迷雾位图长度必须为 2776，收到 2775');
    expect(() => decode(new Uint8Array(1), new Uint8Array(1))).toThrow('目标迷雾缓冲长度必须为 2776');
  });
});

it('stretches its cells over the map, whatever its size', () => {
  const grid = createFogGrid();
  // Column 74, row 148.
  const bit = 148 * 149 + 74;
  // Half the width falls in column 74. A point below the map is clamped to row 148, while 0.99 of
  // the height gives row 147, which is unset.
  grid[bit >> 3] = 1 << (bit & 7);
  for (const map of [
    { width: 14870, height: 14870 },
    { width: 12800, height: 2800 },
  ]) {
    expect(isFogPointVisible(grid, map.width / 2, map.height + 50, map)).toBe(true);
    expect(isFogPointVisible(grid, map.width / 2, map.height * 0.99, map)).toBe(false);
  }
});
