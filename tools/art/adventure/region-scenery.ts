import type { RegionId } from '#adventure/world/catalog/region-records';
import { worldRegions } from '#adventure/world/catalog/regions';
import { regionLayouts } from '#adventure/world/terrain/region-layouts';
import type { RegionProp } from '#adventure/world/terrain/region-props';
import { sampleRegionHeight } from '#adventure/world/terrain/region-terrain';
import type { WorldPropPlacement } from '#adventure/world-scene/map/map-meta';
import { Mulberry32Random } from '#core/kernel/random-streams';
import { range } from '../modelling/shapes';
import { REGION_DESIGNS, type SceneryType } from './region-designs';
import { landBeyondAt } from './region-horizons';
import { regionPaintAt } from './region-paint';

const PATCHES = 900;
const TREES_BEYOND = 170;
const DRY = 0.25;

export function placeUndergrowth(regionId: RegionId, props: readonly RegionProp[]): WorldPropPlacement[] {
  const layout = regionLayouts[regionId];
  const { playableRadius, teleports } = worldRegions[regionId];
  const { grass, trees, beside, afloat, onJade } = REGION_DESIGNS[regionId];
  const random = new Mulberry32Random(layout.seed + 1);
  const strew = (type: SceneryType, near: number, far: number, isLarge = false): WorldPropPlacement => {
    const angle = random.range(0, 2 * Math.PI);
    // Underfoot it is densest where everybody arrives.
    const r = isLarge ? Math.sqrt(random.range(near * near, far * far)) : far * random.next() ** 0.65;
    const [x, z] = [r * Math.sin(angle), r * Math.cos(angle)];
    const scale = isLarge ? random.range(1, 1.9) : random.range(0.8, 1.3);
    const y = isLarge ? landBeyondAt(regionId, x, z) - 0.3 : sampleRegionHeight(regionId, x, z);
    return { type, x, y, z, rotY: random.range(0, 2 * Math.PI), scale };
  };
  const isWild = ({ x, y, z }: WorldPropPlacement) => {
    const { road, jade, riverbed } = regionPaintAt(regionId, x, z);
    return (
      y > DRY &&
      road + jade + riverbed < 0.35 &&
      props.every((prop) => Math.hypot(prop.x - x, prop.z - z) > prop.r + 0.4)
    );
  };
  const patches = range(3 * PATCHES)
    .map((k) => strew(grass[k % grass.length]!, 0, playableRadius + 6))
    .filter(isWild)
    .slice(0, PATCHES);
  const beyond = range(trees.length > 0 ? TREES_BEYOND : 0)
    .map((k) => strew(trees[k % trees.length]!, playableRadius + 3, playableRadius + 75, true))
    .filter(({ y }) => y > DRY);
  const daises = teleports.map(({ x, z }) => ({
    type: 'prop_gate_dais',
    x,
    y: sampleRegionHeight(regionId, x, z),
    z,
  }));
  const belongings = props.flatMap(({ type, x, z, rotY, scale }): WorldPropPlacement[] => {
    const [thing, right, forward] = beside[type] ?? [];
    if (!thing) return [];
    const [sin, cos] = [Math.sin(rotY), Math.cos(rotY)];
    const spot = {
      x: x + scale * (right! * cos + forward! * sin),
      z: z + scale * (forward! * cos - right! * sin),
    };
    return [{ type: thing, ...spot, y: sampleRegionHeight(regionId, spot.x, spot.z), rotY, scale }];
  });
  const shards = range(onJade ? 3 * PATCHES : 0)
    .map(() => strew(onJade!, 0, playableRadius))
    .filter(({ x, z }) => regionPaintAt(regionId, x, z).jade > 0.9);
  const pads = range(afloat ? 400 : 0)
    .map(() => strew(afloat!, 0, playableRadius))
    .filter(({ y }) => y < -0.4)
    .map((pad) => ({ ...pad, y: 0.03 }));
  return [...patches, ...beyond, ...daises, ...belongings, ...shards, ...pads];
}

/** How far a crown reaches, and how high it hangs. */
const CROWNS: Readonly<Partial<Record<RegionProp['type'], readonly [radius: number, height: number]>>> = {
  prop_peach_tree: [3.1, 3.8],
  prop_willow: [3.4, 4],
  prop_pine: [2, 3],
  prop_bamboo: [1.5, 3],
  prop_dead_tree: [1.6, 2],
  prop_boulder: [1.8, 0.6],
  prop_stone_spire: [2.8, 3],
  prop_obsidian_spike: [1.4, 1.5],
  prop_cottage: [4, 1.5],
  prop_hall: [8, 3],
  prop_pagoda: [5, 5],
  prop_tent: [3.2, 1],
};

/** The sun stands in the south-west: shade falls to the north-east, by this much for each metre of height. */
const CAST = { x: 0.5, z: -0.55 };

/** The light that props leave to the ground, from 0.45 to 1. */
export function treeShadeAt(props: readonly RegionProp[], x: number, z: number): number {
  let light = 1;
  for (const prop of props) {
    const crown = CROWNS[prop.type];
    if (!crown) continue;
    const [radius, height] = crown;
    const dx = x - prop.x - CAST.x * height * prop.scale;
    const dz = z - prop.z - CAST.z * height * prop.scale;
    light *= 1 - 0.5 * Math.exp(-(((dx * dx + dz * dz) / (radius * prop.scale) ** 2) ** 1.5));
  }
  return Math.max(0.45, light);
}
