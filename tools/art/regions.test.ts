/*
 * Checks that the published files still match the rules of the game. One test recomputes the
 * version in the manifest; the others run for each region and compare its terrain mesh and list of
 * props with what clampToRegion and placeRegionProps work out. The last one walks over the rules'
 * ground from the spawn point and needs no mesh. Nothing is generated here, so changed rules fail
 * until the maps are published again.
 */
import { readFileSync } from 'node:fs';
import { type Mesh, Raycaster, Vector3 } from 'three';
import { MeshoptDecoder } from 'three/addons/libs/meshopt_decoder.module.js';
import { GLTFLoader } from 'three/addons/loaders/GLTFLoader.js';
import { describe, expect, test } from 'vitest';
import { groundDistance } from '#adventure/common/ground-geometry';
import { worldQuests } from '#adventure/world/catalog/quests';
import { worldRegionList } from '#adventure/world/catalog/regions';
import { placeRegionProps } from '#adventure/world/terrain/region-props';
import { clampToRegion } from '#adventure/world/terrain/region-terrain';
import { propModelFile, type WorldMapMeta, worldMapFiles } from '#adventure/world-scene/map/map-meta';
import { Mulberry32Random } from '#core/kernel/random-streams';
import type { ScenePoint } from '#core/sessions/arena-scene';
import { versionOf } from './files/catalog-writer';

const loader = new GLTFLoader().setMeshoptDecoder(MeshoptDecoder);
const POINTS_PER_REGION = 250;
const published = (url: string) => readFileSync(`public${url}`);

test('a page that keeps older maps or models asks for the new ones', () => {
  const { assets, manifestHash } = JSON.parse(published('/assets/manifest.json').toString());
  expect(manifestHash).toBe(versionOf(assets));
});

describe.each(worldRegionList)('the map of $id', ({ id, mapAssetId, playableRadius, ...region }) => {
  const files = worldMapFiles(mapAssetId);
  const meta: WorldMapMeta = JSON.parse(published(files.meta).toString());

  test('shows the ground that the rules know', async () => {
    // A Buffer can be a view into a larger shared block. The copy has a buffer of its own that
    // holds just this file, as the parser needs.
    const { buffer } = new Uint8Array(published(files.terrain));
    const { scene } = await loader.parseAsync(buffer, '');
    // Nothing is rendered here, so the matrices that the raycaster relies on must be brought up to
    // date by hand.
    scene.updateMatrixWorld(true);
    const ground = scene.getObjectByName('ground') as Mesh;
    const random = new Mulberry32Random(7);
    const down = new Raycaster();
    const steps = Array.from({ length: POINTS_PER_REGION }, () => {
      // The square root spreads the points evenly over the disc: a quarter of them fall within
      // half the radius, which has a quarter of the area.
      const [angle, r] = [random.range(0, 2 * Math.PI), playableRadius * Math.sqrt(random.next())];
      const { x, z, groundY } = clampToRegion(id, r * Math.cos(angle), r * Math.sin(angle));
      // Uses the x and z that clampToRegion returns, since it may have moved the point. The ray
      // starts at a height of 200 and finds only ground below that.
      down.set(new Vector3(x, 200, z), new Vector3(0, -1, 0));
      return Math.abs(down.intersectObject(ground)[0]!.point.y - groundY);
    });
    expect(Math.max(...steps)).toBeLessThan(0.15);
  });

  test('has every obstacle where the rules have it, and a model for each of its props', () => {
    // Props are paired by index, so the published list has to keep the order of placeRegionProps.
    const moved = placeRegionProps(id).filter(({ type, x, z }, index) => {
      const shown = meta.props[index]!;
      return shown.type !== type || groundDistance(shown, { x, z }) > 0.05;
    });
    expect(moved).toEqual([]);
    for (const type of new Set(meta.props.map((prop) => prop.type)))
      expect(published(propModelFile(type)).length).toBeGreaterThan(0);
  });

  test('lets a walker reach all that quests ask for', () => {
    const reached = walkFrom(id, region.spawnPoint);
    const quests = [...worldQuests.values()].filter((quest) => quest.region === id);
    const places = [
      ...quests.map(({ waypointX, waypointZ }) => ({ x: waypointX, z: waypointZ })),
      ...[region.spawns, region.gatherNodes, region.npcs, region.teleports].flat(),
    ];
    expect(places.filter((place) => !reached.has(cellOf(place)))).toEqual([]);
  });
});

/**
 * Names the square metre around a whole-numbered point: 2.4 and 1.6 both give 2.
 */
const cellOf = ({ x, z }: ScenePoint) => `${Math.round(x)},${Math.round(z)}`;

/** All places that a player can reach on foot, in steps of a metre. */
function walkFrom(regionId: string, start: ScenePoint): Set<string> {
  const reached = new Set([cellOf(start)]);
  const frontier = [start];
  // The loop also visits what is pushed while it runs, which makes the list a queue. It ends once
  // blocked ground encloses everything reached.
  for (const { x, z } of frontier) {
    for (const next of [
      { x: x + 1, z },
      { x: x - 1, z },
      { x, z: z + 1 },
      { x, z: z - 1 },
    ]) {
      if (reached.has(cellOf(next)) || clampToRegion(regionId, next.x, next.z).blocked) continue;
      reached.add(cellOf(next));
      frontier.push(next);
    }
  }
  return reached;
}
