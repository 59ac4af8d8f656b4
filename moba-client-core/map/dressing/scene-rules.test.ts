/*
 * Checks the name rules on a dresser that a really opened map has created. The module is spied on
 * to get hold of that dresser, and plain meshes with telling names are then dressed in three
 * qualities. Shader keys, shadow flags and the returned lists are compared.
 */
import { BufferGeometry, Group, Mesh, MeshStandardMaterial } from 'three';
import { afterEach, expect, it, vi } from 'vitest';
import { createMapDresser, type MapDresser } from '#client/map/dressing/map-dresser';
import type { MapScene } from '#client/map/map-scene';
import type { QualityName } from '#client/render/quality-presets';
import { openMap } from '#client/testing/open-map';

// With the spy option the real functions still run, while their calls and results are recorded.
vi.mock('#client/map/dressing/map-dresser', { spy: true });

let opened: MapScene;
afterEach(() => opened.dispose());

/** Creates the object that applies the rules, and the meshes of a map file on which it will work. */
function openDresser(quality: QualityName, names: readonly string[]) {
  opened = openMap({ quality }).map;
  // The last result belongs to the map just opened, even if earlier cases have left theirs in the
  // record.
  const dresser: MapDresser = vi.mocked(createMapDresser).mock.results.at(-1)!.value;
  const root = new Group();
  for (const name of names) {
    const mesh = new Mesh(new BufferGeometry(), new MeshStandardMaterial());
    mesh.name = name;
    root.add(mesh);
  }
  return { root, dresser };
}

const describeMesh = (mesh: unknown) => {
  const { name, castShadow, receiveShadow, material } = mesh as Mesh<BufferGeometry, MeshStandardMaterial>;
  // Only the first three parts of the key count, so "a_b_c_d" is compared as "a_b_c".
  return [name, material.customProgramCacheKey().split('_').slice(0, 3).join('_'), castShadow, receiveShadow];
};

it.each([
  ['ultra', false, true],
  ['high', true, true],
  ['low', false, false],
] as const)('dresses a scene by the names of its meshes in quality "%s"', (quality, structures, walls) => {
  // Columns are name, start of the shader key, castShadow and receiveShadow.
  const rows = [
    ['kunlun_terrain_tile_1', 's38_terrain_water', false, true],
    ['S38_SanctuaryWall_rulai', 's38_sanctuary_deity', walls, true],
    ['kunlun_wall_w_mid_river_nw', 'rift_arch_fow', structures, true],
    ['kunlun_wall_1', 's38_wall_xianxia', walls, true],
    ['s38_walls_tripogarden', 's38_jungle_wall', walls, true],
    ['lilypads_2', 'rift_s38_tree', false, false],
    ['river_and_pit_water', 'rift_arch_fow', false, false],
    ['s38_backdrop_1', 's38_backdrop_cloud', false, false],
  ] as const;
  const { root, dresser } = openDresser(
    quality,
    rows.map(([name]) => name),
  );
  // The mesh inside has no name, so it must be classified by this group's. The group is added
  // last, which lets slice(0, -1) drop it from the rows.
  const bush = new Group();
  bush.name = 'S38_Bush_1';
  bush.add(new Mesh(new BufferGeometry(), new MeshStandardMaterial()));
  const { ground, walls: found } = dresser.dressScene(root.add(bush), {});
  expect(root.children.slice(0, -1).map(describeMesh)).toEqual(rows);
  expect(describeMesh(bush.children[0])).toEqual(['', 'rift_s38_scene', false, false]);
  expect([ground, found].map((meshes) => meshes.map(({ name }) => name))).toEqual([
    [rows[0][0]],
    rows.slice(1, 5).map(([name]) => name),
  ]);
  expect(root.getObjectByName('river_and_pit_water')).toMatchObject({ material: { opacity: 0.22 } });
});
