/*
 * Checks the fog through the texel arrays behind its uniforms, so no renderer is needed. Each test
 * builds its own FogOfWar, sets a view mode, feeds it bitmaps made by `sight` and reads single
 * cells back with `shown`. Order matters throughout: the first bitmap marks the start of the
 * fight, and later changes of side treat explored ground differently.
 */
import { describe, expect, it } from 'vitest';
import { FOG_TEX_SIZE } from '#client/map/fog/fog-grid';
import { FogOfWar } from '#client/map/fog/fog-of-war';
import { buildMapLayout } from '#core/map/map-layouts';
import { FOG_GRID_SIDE } from '#shared/wire/fog-codec';

const layout = buildMapLayout('classic_5v5');

/** A vision bitmap in which the given cells are visible. */
function sight(...cells: readonly (readonly [column: number, row: number])[]): Uint8Array {
  // One bit for each of 149 * 149 = 22201 cells, rounded up to whole bytes. 2776 is also a
  // multiple of 4, which the view as 32-bit words below relies on.
  const bits = new Uint8Array(2776);
  for (const [column, row] of cells) {
    const cell = row * FOG_GRID_SIDE + column;
    // Column 3 of row 1 is cell 152, which is bit 0 of byte 19.
    bits[cell >> 3]! |= 1 << (cell & 7);
  }
  return bits;
}

function shown(
  fog: FogOfWar,
  column: number,
  row: number,
  layer: 'uFogCurr' | 'uFogPrev' | 'uFogWallCurr',
): number {
  const { data } = fog.uniforms[layer].value.image as { data: Uint8Array };
  // Rows are as long as the texture is wide, not as long as the grid.
  return data[row * FOG_TEX_SIZE + column]!;
}

describe('fog of war', () => {
  it('darkens areas that were seen before, with a smooth transition', () => {
    const fog = new FogOfWar(layout, true);
    fog.setViewMode('blue');
    fog.updateFromBitmap(sight([74, 74]));
    fog.step(1);
    fog.updateFromBitmap(sight([75, 74]));
    expect([shown(fog, 74, 74, 'uFogCurr'), shown(fog, 75, 74, 'uFogCurr')]).toEqual([128, 255]);
    fog.step(0.045);
    expect(fog.alpha).toBeCloseTo(0.5);
    fog.updateFromBitmap(sight([74, 74]));
    // The interrupted blend becomes the new start: halfway from 128 to 255 is 191.5, rounded to
    // 192.
    expect(shown(fog, 75, 74, 'uFogPrev')).toBe(192);
    fog.step(1);
    // No cell differs from the current state, so no new blend begins and alpha stays at 1.
    fog.updateFromBitmap(sight([74, 74]));
    expect(fog.alpha).toBe(1);
  });

  it('accepts words as well as bytes, and treats missing cells of a short bitmap as unseen', () => {
    const bytes = sight([3, 1], [148, 148]);
    const fog = new FogOfWar(layout, false);
    fog.setViewMode('red');
    fog.updateFromBitmap(new Uint32Array(bytes.buffer));
    // Texel 149, 149 lies just outside the grid and repeats the last cell, 148, 148.
    expect([shown(fog, 3, 1, 'uFogCurr'), shown(fog, 149, 149, 'uFogCurr')]).toEqual([255, 255]);
    // 100 bytes cover cells 0 to 799: cell 152 is still included, while cell 22200 reads as unseen
    // and falls back to explored.
    fog.updateFromBitmap(bytes.subarray(0, 100));
    expect([shown(fog, 3, 1, 'uFogCurr'), shown(fog, 148, 148, 'uFogCurr')]).toEqual([255, 128]);
  });

  it('lights walls beside visible ground, and no farther', () => {
    const fog = new FogOfWar(layout, false);
    fog.setViewMode('blue');
    const wall = layout.walls.find(({ blocksVision }) => blocksVision)!;
    const cellOf = (value: number) => Math.floor((value / layout.width) * FOG_GRID_SIDE);
    const middle = wall.polygon.reduce((sum, { x, y }) => ({ x: sum.x + x, y: sum.y + y }), { x: 0, y: 0 });
    const row = cellOf(middle.y / wall.polygon.length);
    const cells = Array.from({ length: FOG_GRID_SIDE }, (_, column) => column);
    const bits = sight(...cells.map((column) => [column, row] as const));
    fog.updateFromBitmap(bits);
    // The row beside the visible one is merely explored, at 128, so anything brighter is wall
    // light.
    const lit = cells.filter((column) => shown(fog, column, row + 1, 'uFogWallCurr') > 128);
    expect(lit.length).toBeGreaterThan(0);
    expect(lit.length).toBeLessThan(FOG_GRID_SIDE);
    expect(cells.every((column) => shown(fog, column, row + 8, 'uFogWallCurr') <= 128)).toBe(true);
  });

  it('is off for spectators, and a change of sides forgets what was explored', () => {
    const fog = new FogOfWar(layout, false);
    fog.setViewMode('all');
    // Not drawn in this mode, yet it counts as the start of the fight, so the switch to blue
    // clears the explored ground.
    fog.updateFromBitmap(sight([1, 1]));
    expect([fog.uniforms.uFogEnabled.value, shown(fog, 9, 9, 'uFogCurr')]).toEqual([0, 255]);
    fog.setViewMode('blue');
    expect(shown(fog, 1, 1, 'uFogCurr')).toBe(0);
    fog.updateFromBitmap(sight([1, 1]));
    // Setting the same side again must not wipe the fog.
    fog.setViewMode('blue');
    expect(shown(fog, 1, 1, 'uFogCurr')).toBe(255);
    fog.setViewMode('red');
    expect(shown(fog, 1, 1, 'uFogCurr')).toBe(0);
  });

  it('shows the ground to both teams from the start, whatever was set before the team was known', () => {
    const fog = new FogOfWar(layout, false);
    fog.setViewMode('blue');
    fog.setViewMode('red');
    fog.updateFromBitmap(sight([1, 1]));
    expect([shown(fog, 1, 1, 'uFogCurr'), shown(fog, 9, 9, 'uFogCurr')]).toEqual([255, 128]);
  });

  it('stays lifted until the opening is over, even if the view is confirmed again', () => {
    const fog = new FogOfWar(layout, false);
    fog.lift(true);
    fog.setViewMode('blue');
    expect(fog.uniforms.uFogEnabled.value).toBe(0);
    fog.lift(false);
    expect(fog.uniforms.uFogEnabled.value).toBe(1);
  });
});
