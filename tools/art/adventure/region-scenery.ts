/*
 * Scatters plants, litter, trees and small belongings over a region whose props are already
 * placed. Most kinds start as a surplus of random candidates, which are then filtered by paint,
 * height, slope or distance. All of them draw from one stream seeded by the layout, so the order
 * of the blocks and the number of draws per candidate matter: one extra draw moves everything that
 * is strewn after it.
 */
import type { RegionId } from '#adventure/world/catalog/region-records';
import { worldRegions } from '#adventure/world/catalog/regions';
import { SHOP_ZONE_RADIUS } from '#adventure/world/state/fight/live-sandbox';
import { beyondCourses, beyondDisc } from '#adventure/world/terrain/landform';
import { regionLayouts } from '#adventure/world/terrain/region-layouts';
import type { RegionProp } from '#adventure/world/terrain/region-props';
import { sampleRegionHeight } from '#adventure/world/terrain/region-terrain';
import type { WorldPropPlacement } from '#adventure/world-scene/map/map-meta';
import { Mulberry32Random } from '#core/kernel/random-streams';
import { range } from '../modelling/shapes';
import { REGION_DESIGNS, type SceneryType } from './region-designs';
import { landHeightAt } from './region-horizons';
import { regionPaintAt, steepnessAt } from './region-paint';

const PATCHES = 1000;
/** Every fourth patch grows within this distance of a place with a name, in metres. */
const PLACE_M = 26;
const LITTER = 260;
/**
 * Candidates, not a result: those on wet or steep land are dropped without replacement.
 */
const TREES_BEYOND = 170;
/** The camera can go this far beyond the edge. */
const CAMERA_M = 36;
/**
 * Lowest ground for plants and litter, in metres above the water at height 0.
 */
const DRY = 0.25;

export function placeUndergrowth(regionId: RegionId, props: readonly RegionProp[]): WorldPropPlacement[] {
  const layout = regionLayouts[regionId];
  const { playableRadius, spawnPoint, teleports } = worldRegions[regionId];
  const { grass, litter, trees, beside, afloat, onJade } = REGION_DESIGNS[regionId];
  const random = new Mulberry32Random(layout.seed + 1);
  const strew = (type: SceneryType, near: number, far: number, isLarge = false): WorldPropPlacement => {
    // For large things, the root of an evenly drawn square gives equal density over the whole
    // ring. For small ones an exponent of 0.5 would do the same; 0.65 draws them inward, so that
    // half lie within 0.64 of the far radius.
    const angle = random.range(0, 2 * Math.PI);
    // Small plants are densest near the arrival point.
    const r = isLarge ? Math.sqrt(random.range(near * near, far * far)) : far * random.next() ** 0.65;
    const [x, z] = [r * Math.sin(angle), r * Math.cos(angle)];
    const scale = isLarge ? random.range(1, 1.9) : random.range(0.8, 1.3);
    // Trees stand outside the playable circle and take the height of the wider land. They are sunk
    // by 0.3 m so that their foot does not hang free on a slope.
    const y = isLarge ? landHeightAt(regionId, x, z) - 0.3 : sampleRegionHeight(regionId, x, z);
    return { type, x, y, z, rotY: random.range(0, 2 * Math.PI), scale };
  };
  // Runs after the cheaper tests, because the paint of a single spot can take many samples of the
  // floor.
  const isWild = ({ x, y, z }: WorldPropPlacement) => {
    const { road, jade, demon, riverbed, trodden } = regionPaintAt(regionId, x, z);
    return (
      y > DRY &&
      road + jade + demon + riverbed + trodden < 0.35 &&
      props.every((prop) => Math.hypot(prop.x - x, prop.z - z) > prop.r + 0.4)
    );
  };
  // Nobody treads along the edges of roads and around whatever stands in the way. Elsewhere, plants grow in clumps.
  const isUntrodden = ({ x, z }: WorldPropPlacement) =>
    beyondCourses(layout.roads, x, z) < 2.2 ||
    beyondCourses(layout.rivers, x, z) < 5 ||
    props.some((prop) => prop.r > 0 && Math.hypot(prop.x - x, prop.z - z) < prop.r + 1.6);
  // Depends on the position alone, so all kinds of grass share the same clumps.
  const isClump = ({ x, z }: WorldPropPlacement) =>
    Math.sin(0.21 * x + 2 * Math.sin(0.13 * z)) * Math.cos(0.24 * z) > 0.3;
  // The first filter must directly follow the map, since it needs the index to be the candidate's
  // number. The kinds alternate, so cutting the list at the end favours none of them.
  const patches = range(6 * PATCHES)
    .map((k) => {
      const type = grass[k % grass.length]!;
      if (k % 4) return strew(type, 0, playableRadius + 6);
      // Takes the terraces in turn: with three of them, candidates 0, 4, 8 and 12 go to terraces
      // 0, 1, 2 and 0.
      const [aside, ahead] = layout.terraces[(k / 4) % layout.terraces.length]!.at;
      // Strewn around the origin and then moved to the terrace, so the height has to be sampled
      // again at the new spot.
      const { x, z, ...patch } = strew(type, 0, PLACE_M);
      const spot = { x: x + aside, z: z + ahead };
      return { ...patch, ...spot, y: sampleRegionHeight(regionId, spot.x, spot.z) };
    })
    .filter((patch, k) => k % 4 === 0 || isUntrodden(patch) || isClump(patch))
    .filter(isWild)
    .slice(0, PATCHES);
  const strewn = range(5 * LITTER)
    .map((k) => strew(litter[k % litter.length]!, 8, playableRadius + 6))
    // Stones have been cleared from the square, and shrubs from where players arrive.
    .filter(({ type, x, z }) =>
      type === 'prop_shrub'
        ? Math.hypot(x - spawnPoint.x, z - spawnPoint.z) > SHOP_ZONE_RADIUS + 2
        : beyondDisc(layout.terraces[0]!, x, z) > 0,
    )
    .filter(isUntrodden)
    .filter(isWild)
    .slice(0, LITTER);
  const beyond = range(trees.length > 0 ? TREES_BEYOND : 0)
    .map((k) => strew(trees[k % trees.length]!, playableRadius + 3, playableRadius + 75, true))
    .filter(({ x, y, z }) => y > DRY && steepnessAt(regionId, x, z) < 0.3)
    // The camera looks over the nearer ones at whoever flies along the edge.
    .map((tree) =>
      Math.hypot(tree.x, tree.z) > playableRadius + CAMERA_M
        ? tree
        : { ...tree, scale: Math.min(1.2, tree.scale ?? 1) },
    );
  const daises = teleports.map(({ x, z }) => ({
    type: 'prop_gate_dais',
    x,
    y: sampleRegionHeight(regionId, x, z),
    z,
  }));
  const belongings = props.flatMap(({ type, x, z, rotY, scale }): WorldPropPlacement[] => {
    // Offsets to the right and forward are in the prop's own frame and grow with its scale. Types
    // without an entry get nothing.
    const [thing, right, forward] = beside[type] ?? [];
    if (!thing) return [];
    // Around something larger than life there is more of it, in its natural size.
    const count = Math.max(1, Math.floor(scale));
    // A prop of scale 3.6 gets three things a third of a turn apart, each at scale 1.2. One of
    // scale 0.8 gets a single thing at 0.8.
    return range(count).map((k) => {
      const turn = rotY + (2 * Math.PI * k) / count;
      const [sin, cos] = [Math.sin(turn), Math.cos(turn)];
      const spot = {
        x: x + scale * (right! * cos + forward! * sin),
        z: z + scale * (forward! * cos - right! * sin),
      };
      const y = sampleRegionHeight(regionId, spot.x, spot.z);
      return { type: thing, ...spot, y, rotY: turn, scale: scale / count };
    });
  });
  const shards = range(onJade ? 3600 : 0)
    .map(() => strew(onJade!, 0, playableRadius))
    .filter(({ x, z }) => regionPaintAt(regionId, x, z).jade > 0.9);
  // The filter needs the height of the bed, so the pads are lifted to just above the water only
  // afterwards.
  const pads = range(afloat?.[1] ?? 0)
    .map(() => strew(afloat![0], 0, playableRadius))
    .filter(({ y }) => y < -0.4)
    .map((pad) => ({ ...pad, y: 0.03 }));
  return [...patches, ...strewn, ...beyond, ...daises, ...belongings, ...shards, ...pads];
}
