import { type WireReader, WireWriter } from '#shared/wire/byte-io';

/** The fog bitmap is a square grid that covers the whole map, whatever the map's size. */
export const FOG_GRID_SIDE = 149;
export const FOG_GRID_CELLS = FOG_GRID_SIDE * FOG_GRID_SIDE;
export const FOG_GRID_BYTES = Math.ceil(FOG_GRID_CELLS / 8);

/**
 * One bit per cell, set where the receiver's team has vision. Cell (column, row) is bit row × 149 + column,
 * least significant bit of each byte first; rows follow y.
 */
export type FogGrid = Uint8Array;

export const FogBlockMode = { RunLength: 0, XorDelta: 1, Raw: 2 } as const;

export function createFogGrid(): FogGrid {
  return new Uint8Array(FOG_GRID_BYTES);
}

/**
 * Whether the cell containing the point is visible, on a map of this size. Points outside the map use the
 * nearest cell.
 */
export function isFogPointVisible(grid: FogGrid, x: number, y: number, map: FogMapSize): boolean {
  const bit = fogCellAxis(y, map.height) * FOG_GRID_SIDE + fogCellAxis(x, map.width);
  return ((grid[bit >> 3]! >> (bit & 7)) & 1) === 1;
}

export interface FogMapSize {
  width: number;
  height: number;
}

function fogCellAxis(coordinate: number, extent: number): number {
  return Math.min(FOG_GRID_SIDE - 1, Math.max(0, Math.floor((coordinate / extent) * FOG_GRID_SIDE) || 0));
}

/**
 * Writes the changes since the previous grid, or the whole grid if there is none or `forceAbsolute` is set.
 * Returns false without writing anything if nothing changed. `scratch` must have the size of a grid.
 */
export function writeFogBlock(
  writer: WireWriter,
  grid: FogGrid,
  previous: FogGrid | undefined,
  forceAbsolute: boolean,
  scratch: Uint8Array = createFogGrid(),
): boolean {
  if (grid.length !== FOG_GRID_BYTES) {
    throw new RangeError(`迷雾位图长度必须为 ${FOG_GRID_BYTES}，收到 ${grid.length}`);
  }
  if (!forceAbsolute && previous) return writeChanges(writer, grid, previous, scratch);
  writeWhole(writer, grid);
  return true;
}

function writeChanges(writer: WireWriter, grid: FogGrid, previous: FogGrid, changes: Uint8Array): boolean {
  let runs = 0;
  let last = 0;
  for (let i = 0; i < FOG_GRID_BYTES; i++) {
    const change = grid[i]! ^ previous[i]!;
    changes[i] = change;
    if (change !== 0 && last === 0) runs++;
    last = change;
  }
  if (runs === 0) return false;

  writer.u8(FogBlockMode.XorDelta).varint(runs);
  let at = 0;
  for (; runs > 0; runs--) {
    const from = at;
    while (changes[at] === 0) at++;
    const start = at;
    while (at < FOG_GRID_BYTES && changes[at] !== 0) at++;
    writer.varint(start - from).varint(at - start);
    for (let i = start; i < at; i++) writer.u8(changes[i]!);
  }
  return true;
}

/** Compressed as runs of equal cells, or uncompressed if there are too many small areas. */
function writeWhole(writer: WireWriter, grid: FogGrid): void {
  const runs = new WireWriter(512);
  let value = grid[0]! & 1;
  runs.u8(FogBlockMode.RunLength).u8(value);
  let length = 0;
  for (let bit = 0; bit < FOG_GRID_CELLS; bit++) {
    if (((grid[bit >> 3]! >> (bit & 7)) & 1) === value) length++;
    else {
      runs.varint(length);
      value ^= 1;
      length = 1;
    }
  }
  runs.varint(length);
  if (runs.length <= FOG_GRID_BYTES) writer.raw(runs.buf.subarray(0, runs.length));
  else writer.u8(FogBlockMode.Raw).raw(grid);
}

/** Applies one block to the receiver's grid. After an error, the grid may be partly changed. */
export function readFogBlock(reader: WireReader, target: FogGrid): void {
  if (target.length !== FOG_GRID_BYTES) throw new RangeError(`目标迷雾缓冲长度必须为 ${FOG_GRID_BYTES}`);
  const mode = reader.u8();
  switch (mode) {
    case FogBlockMode.XorDelta:
      readChanges(reader, target);
      return;
    case FogBlockMode.RunLength:
      readRuns(reader, target);
      return;
    case FogBlockMode.Raw:
      target.set(reader.take(FOG_GRID_BYTES));
      return;
    default:
      throw new RangeError(`未知迷雾编码模式 mode=${mode}`);
  }
}

function readChanges(reader: WireReader, target: FogGrid): void {
  let at = 0;
  for (let runs = reader.varint(); runs > 0; runs--) {
    at += reader.varint();
    const end = at + reader.varint();
    if (end > FOG_GRID_BYTES) throw new RangeError('迷雾增量块越界');
    for (; at < end; at++) target[at]! ^= reader.u8();
  }
}

function readRuns(reader: WireReader, target: FogGrid): void {
  target.fill(0);
  let isSeen = (reader.u8() & 1) === 1;
  let at = 0;
  while (at < FOG_GRID_CELLS) {
    const end = at + reader.varint();
    if (end <= at || end > FOG_GRID_CELLS) throw new RangeError('迷雾 RLE 行程非法');
    if (isSeen) setBits(target, at, end);
    at = end;
    isSeen = !isSeen;
  }
}

function setBits(target: FogGrid, from: number, end: number): void {
  let bit = from;
  while (bit < end && (bit & 7) !== 0) {
    target[bit >> 3]! |= 1 << (bit & 7);
    bit++;
  }
  const wholeBytes = (end - bit) >> 3;
  if (wholeBytes > 0) {
    target.fill(255, bit >> 3, (bit >> 3) + wholeBytes);
    bit += wholeBytes * 8;
  }
  for (; bit < end; bit++) target[bit >> 3]! |= 1 << (bit & 7);
}
