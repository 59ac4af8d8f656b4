import type { RegionId } from '#adventure/world/catalog/region-records';
import { worldRegions } from '#adventure/world/catalog/regions';
import { SHOP_ZONE_RADIUS } from '#adventure/world/state/fight/live-sandbox';
import { regionLayouts } from '#adventure/world/terrain/region-layouts';
import { placeRegionProps, type RegionProp } from '#adventure/world/terrain/region-props';
import { getRegionTerrain, sampleRegionHeight } from '#adventure/world/terrain/region-terrain';
import { type WorldPropPlacement, worldMapFiles } from '#adventure/world-scene/map/map-meta';
import { FigureSculptor, type Triple } from '#client/assets/fallback/figure-sculptor';
import type { ModelPart } from '../files/glb-writer';
import { addSupplyRing } from './floors';
import { paintGroundLight } from './ground-light';
import { REGION_DESIGNS } from './region-designs';
import { HORIZONS, landBeyondAt } from './region-horizons';
import { paintRegionSplat, regionToneAt } from './region-paint';
import { placeUndergrowth } from './region-scenery';
import { partOf, publishFile, writeRigidGlb } from './rigid-models';
import { frameSheet, gridSheet, mapUv, polarSheet, ribbon } from './sheets';

/** Distances of the rings of land beyond the square, as multiples of half its side. */
const SEEN_FAR = [1, 1.02, 1.05, 1.09, 1.14, 1.2, 1.27, 1.35, 1.45, 1.57, 1.7, 1.86, 2.05, 2.3, 2.7];

/** Builds a region from its layout; the ground is the height grid that the rules use. */
export async function publishRegion(regionId: RegionId): Promise<void> {
  const { mapAssetId, halfSize } = worldRegions[regionId];
  const files = worldMapFiles(mapAssetId);
  const props = placeRegionProps(regionId);
  publishFile(files.terrain, await writeRigidGlb(mapAssetId, sculptRegion(regionId)));
  publishFile(files.splat, await paintRegionSplat(regionId));
  const placements = [
    ...props.map((prop) => onGround(regionId, prop)),
    ...placeUndergrowth(regionId, props),
    ...HORIZONS[regionId].props,
  ];
  const light = await paintGroundLight({
    halfSize,
    size: 768,
    props: placements,
    toneAt: (x, z) => regionToneAt(regionId, x, z),
  });
  publishFile(files.light, light);
  publishFile(
    files.meta,
    JSON.stringify({ halfSize, ...regionLayouts[regionId].atmosphere, props: placements }, (_, value) =>
      typeof value === 'number' ? Number(value.toFixed(value > 1 ? 2 : 4)) : value,
    ),
  );
}

function onGround(regionId: RegionId, { type, x, z, rotY, scale }: RegionProp): WorldPropPlacement {
  return { type, x, y: sampleRegionHeight(regionId, x, z), z, rotY, scale };
}

function sculptRegion(regionId: RegionId): ModelPart[] {
  const { gridSize, halfSize, heightsCm } = getRegionTerrain(regionId)!;
  const layout = regionLayouts[regionId];
  const horizon = HORIZONS[regionId];
  const { spawnPoint } = worldRegions[regionId];
  const ground = gridSheet(
    halfSize,
    gridSize,
    Array.from(heightsCm, (height) => 0.01 * height),
  );
  const parts = [partOf(mapUv(ground, halfSize), { name: 'ground' })];
  if (horizon.rise) {
    const far = frameSheet(
      [0.98, ...SEEN_FAR].map((share) => share * halfSize),
      (x, z) => landBeyondAt(regionId, x, z),
    );
    parts.push(partOf(mapUv(far, halfSize), { name: 'ground_far' }));
  }
  const reach = horizon.rise ? [60, 90, 118, 128] : [60, 90, 120, 160, 220, 320, 470];
  parts.push(
    partOf(
      polarSheet([0, 30, ...reach], () => 0),
      { name: 'water' },
    ),
  );
  for (const [k, { width, through }] of horizon.falls.entries()) {
    const course = through.map(([x, z, y = landBeyondAt(regionId, x, z) + 0.5]): Triple => [x, y, z]);
    parts.push(partOf(ribbon(course, width), { name: `water_fall_${k}` }));
  }
  const outer = new FigureSculptor();
  horizon.sculpt?.(outer);
  const square = layout.terraces[0]!;
  outer.within({ at: [square.at[0], square.height, square.at[1]] }, () =>
    REGION_DESIGNS[regionId].square.inlay(outer),
  );
  outer.within({ at: [0, square.height, 0] }, () =>
    addSupplyRing(outer, { ...spawnPoint, radius: SHOP_ZONE_RADIUS }),
  );
  parts.push(partOf(outer.build(), { name: 'outer' }));
  return parts;
}
