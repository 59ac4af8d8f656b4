/*
 * Checks the projection between world and minimap in both directions, and which markers a viewer
 * in an arena gets to see.
 */
import { expect, it } from 'vitest';
import { filterMinimapMarkers, type MinimapMarker } from '#shared/world/minimap-markers';
import { minimapPxToWorld, worldToMinimapPx } from '#shared/world/minimap-projection';

it('projects with north up, or turned with the camera and back again', () => {
  // 82 px cover 100 m, so x is 82 + 50 * 0.82 = 123.
  expect(worldToMinimapPx(50, -100, { mapSizePx: 164, halfSizeM: 100 })).toEqual({ px: 123, py: 0 });
  const view = {
    mapSizePx: 220,
    paddingPx: 10,
    halfSizeM: 50,
    centerX: 5,
    northUp: false,
    cameraYawRad: Math.PI / 2,
  };
  // At 2 px per metre, 10 m to the right of the centre become 20 px upwards after the quarter
  // turn.
  expect(worldToMinimapPx(15, 0, view)).toEqual({ px: expect.closeTo(110), py: expect.closeTo(90) });
  expect(minimapPxToWorld(110, 90, view)).toEqual({ wx: expect.closeTo(15), wz: expect.closeTo(0) });
});

// Channel 2 passes because the viewer names no channel; only two defined values can differ.
it.each<[Partial<MinimapMarker>, boolean]>([
  [{}, true],
  [{ kind: 'npc' }, false],
  [{ regionId: 'north' }, false],
  [{ channelId: 2 }, true],
  [{ stealthed: true }, false],
  [{ stealthed: true, revealed: true }, true],
  [{ alive: false }, false],
])('an arena in the south shows %j: %s', (fields, isShown) => {
  const marker: MinimapMarker = { id: 'a', kind: 'mob', x: 0, z: 0, ...fields };
  expect(filterMinimapMarkers([marker], { layer: 'stage_arena', regionId: 'south' })).toHaveLength(
    Number(isShown),
  );
});
