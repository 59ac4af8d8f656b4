/*
 * Checks the conversions between map and scene, and which source the ground height comes from. The
 * height test works on the module's shared sampler and grid, and its steps build on one another,
 * so their order matters.
 */
import { afterEach, describe, expect, it } from 'vitest';
import {
  coreFacingToSceneYaw,
  coreToScene,
  sceneToCore,
  wrapAngle,
  wrapAngleDelta,
} from '#client/platform/scene-coordinates';
import {
  setTerrainElevationSampler,
  setTerrainHeightGrid,
  terrainElevationAtCore,
} from '#client/platform/terrain-height';

describe('scene coordinates', () => {
  it('convert both ways', () => {
    expect(coreToScene(14870, 14870)).toEqual({ x: 148.7, y: 0, z: -148.7 });
    const { x, y, z } = coreToScene(1234, 5678, 90);
    expect(sceneToCore(x, y, z)).toEqual({ x: 1234, y: 5678, z: 90 });
  });

  it('turn the short way round', () => {
    for (const [angle, wrapped] of [
      [Math.PI, -Math.PI],
      [3 * Math.PI, -Math.PI],
      [-1.5 * Math.PI, Math.PI / 2],
    ] as const) {
      expect(wrapAngle(angle)).toBeCloseTo(wrapped, 12);
    }
    // -3 - 3 is -6, and one full turn more gives 0.283.
    expect(wrapAngleDelta(3, -3)).toBeCloseTo(0.283, 3);
    expect(coreFacingToSceneYaw(Math.PI / 2)).toBeCloseTo(-Math.PI, 12);
  });
});

describe('ground height', () => {
  afterEach(() => {
    setTerrainElevationSampler(null);
    setTerrainHeightGrid(null);
  });

  it('comes from the surface, else from the grid, else is 0', () => {
    expect(terrainElevationAtCore(5, 5)).toBe(0);
    setTerrainHeightGrid({ size: 2, values: [0, 2, 0, 2] });
    // Half-way between the columns 0 and 2, which gives 1. Both rows are alike, so y makes no
    // difference.
    expect(terrainElevationAtCore(7435, 100)).toBeCloseTo(1, 9);
    // Points off the map take the height at its nearest edge.
    expect(terrainElevationAtCore(99999, -500)).toBe(2);
    setTerrainElevationSampler((x) => (x < 100 ? 0.4 : null));
    expect([terrainElevationAtCore(50, 0), terrainElevationAtCore(7435, 0)]).toEqual([0.4, 1]);
    // Eight values do not fill a 3 x 3 grid, so it is refused and the former grid goes too. The
    // sampler has no surface at 7435, which leaves 0.
    setTerrainHeightGrid({ size: 3, values: [0, 1, 2, 3, 4, 5, 6, 7] });
    expect(terrainElevationAtCore(7435, 0)).toBe(0);
  });
});
