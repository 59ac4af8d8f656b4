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

const PATCHES = 1200;
/** Distance around the arrival point within which scenery is placed, in metres. */
const ARRIVAL_M = 34;
const LITTER = 260;
const TREES_BEYOND = 170;
const DRY = 0.25;

export function placeUndergrowth(regionId: RegionId, props: readonly RegionProp[]): WorldPropPlacement[] {
  const layout = regionLayouts[regionId];
  const { playableRadius, teleports } = worldRegions[regionId];
  const { grass, litter, trees, beside, afloat, onJade } = REGION_DESIGNS[regionId];
  const random = new Mulberry32Random(layout.seed + 1);
  const strew = (type: SceneryType, near: number, far: number, isLarge = false): WorldPropPlacement => {
    const angle = random.range(0, 2 * Math.PI);
    // Small plants are densest near the arrival point.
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
    .map((k) => strew(grass[k % grass.length]!, 0, k % 8 ? playableRadius + 6 : ARRIVAL_M))
    .filter(isWild)
    .slice(0, PATCHES);
  const strewn = range(LITTER)
    .map((k) => strew(litter[k % litter.length]!, 8, playableRadius + 6))
    .filter(isWild);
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
  const pads = range(afloat?.[1] ?? 0)
    .map(() => strew(afloat![0], 0, playableRadius))
    .filter(({ y }) => y < -0.4)
    .map((pad) => ({ ...pad, y: 0.03 }));
  return [...patches, ...strewn, ...beyond, ...daises, ...belongings, ...shards, ...pads];
}
