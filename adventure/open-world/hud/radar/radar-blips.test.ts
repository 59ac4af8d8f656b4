/*
 * Checks how world positions become radar blips: the direction of a turning radar, the treatment
 * of markers beyond the edge, and the merging and order of blips.
 */
import { expect, test } from 'vitest';
import { projectMinimapMarkers, radarView } from '#adventure/open-world/hud/radar/radar-blips';
import { WorldOrbitCamera } from '#adventure/world-scene/orbit-camera';
import type { MinimapMarker } from '#shared/world/minimap-markers';
import { worldToMinimapPx } from '#shared/world/minimap-projection';

const VIEW = { mapSizePx: 164, halfSizeM: 60 };
/**
 * The map is 164 px wide and covers 120 m, so 30 m are 41 px.
 */
const PX_PER_M = 82 / 60;

/**
 * The player stands at the origin, in the middle of the map. The empty filter context is still
 * truthy, so the marker filter runs.
 */
function project(...markers: Omit<MinimapMarker, 'id'>[]) {
  const known = markers.map((marker, index) => ({ id: String(index), ...marker }));
  return projectMinimapMarkers(known, VIEW, { x: 0, z: 0 }, { clusterRadiusPx: 9, filterCtx: {} });
}

test('a radar that turns shows at its top what lies ahead of the camera', () => {
  const camera = new WorldOrbitCamera();
  camera.yaw = 2;
  const { forwardX, forwardZ } = camera.getMoveBasis();
  // 50 m of 100 m is half the way to the top: 82 - 41 = 41.
  const { px, py } = worldToMinimapPx(50 * forwardX, 50 * forwardZ, radarView(100, false, camera.yaw));
  expect([px, py]).toEqual([expect.closeTo(82), expect.closeTo(41)]);
});

test('only what the player is looking for stays visible at the edge', () => {
  // 60 m are 82 px, beyond the reach of 82 - 6 = 76 px. The quest is pulled back to py 82 - 76 =
  // 6, and the mob is dropped.
  const far = { x: 0, z: -60 };
  expect(
    project({ kind: 'quest', ...far }, { kind: 'mob', ...far }, { kind: 'npc', x: 30, z: 0 }),
  ).toMatchObject([
    { kind: 'npc', px: 123, py: 82, edgeClamped: false, distanceM: 30 },
    { kind: 'quest', px: 82, py: 6, edgeClamped: true },
  ]);
});

test('nearby ones of the same kind are merged, and important ones are drawn on top', () => {
  // Converts pixels to metres, so the distances can be compared with the cluster radius of 9 px: 8
  // is merged, 12 is not.
  const at = (px: number) => ({ x: px / PX_PER_M, z: 0 });
  const blips = project(
    { kind: 'boss', ...at(0) },
    { kind: 'mob', ...at(0) },
    { kind: 'mob', ...at(8) },
    { kind: 'npc', ...at(0) },
    { kind: 'npc', ...at(12) },
    { kind: 'gather', ...at(0), available: false },
  );
  expect(blips.map(({ kind, count }) => [kind, count])).toEqual([
    ['npc', 1],
    ['npc', 1],
    ['mob', 2],
    ['boss', 1],
  ]);
});
