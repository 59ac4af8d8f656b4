/*
 * Checks the placing of props through the public loader, with a real asset manager on an in-memory
 * platform. A helper loads the given instances into a fresh group, and the tests then read
 * matrices and colours back from the instanced meshes. One test covers thinning, invalid entries
 * and a model file that is absent; the other covers size, tint and lantern flames.
 */
import { Color, Group, type InstancedMesh, Matrix4 } from 'three';
import { expect, it } from 'vitest';
import { AssetManager } from '#client/assets/asset-manager';
import { createInstancedProps } from '#client/map/props/instanced-props';
import type { ScenerySite } from '#client/map/scenery/scenery-site';
import { RENDER_QUALITY_PRESETS } from '#client/render/quality-presets';
import { FilePlatform, makeSquareGlb } from '#client/testing/file-platform';

async function place(instances: object[], density = 0.5) {
  const assets = new AssetManager({
    platform: new FilePlatform({ '/map/wall.glb': makeSquareGlb('wall', 2) }),
  });
  // Only the members that this path reads are filled in, hence the cast.
  const site = {
    assets,
    preset: { ...RENDER_QUALITY_PRESETS.high, grassDensity: density },
    injectWorldFog: () => {},
  } as unknown as ScenerySite;
  const group = new Group();
  // The second file is not on the platform, so this kind has to be drawn with a substitute shape.
  const props = { rampart: { file: 'wall.glb', blocking: true }, broken: { file: 'missing.glb' } };
  const metadata = { instances, props } as never;
  await createInstancedProps(site, group).loadInstancedPropsFromMeta('/map', metadata);
  const meshOf = (kind: string) => group.getObjectByName(`inst_${kind}`) as InstancedMesh;
  const placesOf = (kind: string) => {
    const mesh = meshOf(kind);
    const matrices = Array.from({ length: mesh.count }, () => new Matrix4());
    for (const [k, matrix] of matrices.entries()) mesh.getMatrixAt(k, matrix);
    // Matrices hold 32-bit floats, so values such as 4.7 match only after rounding.
    return matrices.map(({ elements }) => Array.from(elements, (value) => Math.round(value * 100) / 100));
  };
  return { group, meshOf, placesOf };
}

it('reduces small objects evenly, but none that block the way or are known by their place', async () => {
  // The height y carries the index, which later shows which props survived. An x of 0 lies outside
  // the play area, while x 70 with z -70 becomes 7000 on both axes and lies inside.
  const row = (type: string, x = 0) => Array.from({ length: 12 }, (_, k) => ({ type, x, y: k, z: -70 }));
  const strewn = [...row('pebble'), ...row('rampart', 70), ...row('prop_archway'), ...row('broken')];
  const { placesOf } = await place([...strewn, { type: 'pebble', x: 'a' }, null as never]);
  // At density 0.5 an index stays if 17 times it, modulo 100, is below 50: 0, 17 and 34 pass, 51,
  // 68 and 85 fail, then 2, 19 and 36 pass. Element 13 of a matrix is its y position.
  expect(placesOf('pebble').map((place) => place[13])).toEqual([0, 1, 2, 6, 7, 8]);
  const counts = ['rampart', 'prop_archway', 'broken'].map((kind) => placesOf(kind).length);
  expect(counts).toEqual([12, 12, 6]);
});

it('gives each prop its size and colour, and each lantern a flame', async () => {
  const { meshOf, placesOf } = await place([
    { type: 'rampart', x: 1, y: 2, z: 3, scale: 2, scaleY: 3, tint: 0xff0000 },
    { type: 'rampart', x: 1, y: 2, z: 3, tint: 0 },
    { type: 'prop_stone_lantern', x: 0, y: 1, z: 0, scale: 2 },
  ]);
  expect(placesOf('rampart')[0]).toEqual([2, 0, 0, 0, 0, 3, 0, 0, 0, 0, 2, 0, 1, 2, 3, 1]);
  const colors = [0, 1].map((k) => {
    const color = new Color();
    meshOf('rampart').getColorAt(k, color);
    return color.getHex();
  });
  // A tint of 0 counts as no tint, so the second rampart stays white.
  expect(colors).toEqual([0xff0000, 0xffffff]);
  // The flame's height grows with the lantern: 1 + 1.85 * 2 = 4.7.
  expect(placesOf('lantern_flames')[0]!.slice(12, 15)).toEqual([0, 4.7, 0]);
});
