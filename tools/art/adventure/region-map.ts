/*
 * Builds the map files of one region: a terrain model, a splat texture, a light texture and a JSON
 * file with the atmosphere and the props. One list of placements feeds both the light texture and
 * the JSON, so the two agree on what stands where. The model and its textures line up because they
 * take their frame from the same function. The ground comes from the height grid, is thinned out,
 * and is then joined by far land, water, falls and sculpted pieces.
 */
import type { BufferGeometry } from 'three';
import type { RegionId } from '#adventure/world/catalog/region-records';
import { worldRegions } from '#adventure/world/catalog/regions';
import { REGION_FRAME } from '#adventure/world/catalog/regions/populate';
import { SHOP_ZONE_RADIUS } from '#adventure/world/state/fight/live-sandbox';
import { beyondDisc } from '#adventure/world/terrain/landform';
import { regionLayouts } from '#adventure/world/terrain/region-layouts';
import { placeRegionProps, type RegionProp } from '#adventure/world/terrain/region-props';
import { getRegionTerrain, sampleRegionHeight } from '#adventure/world/terrain/region-terrain';
import { type WorldPropPlacement, worldMapFiles } from '#adventure/world-scene/map/map-meta';
import { FigureSculptor, type Triple } from '#client/assets/fallback/figure-sculptor';
import type { ModelPart } from '../files/glb-writer';
import { range } from '../modelling/shapes';
import { addSupplyRing } from './floors';
import { paintGroundLight } from './ground-light';
import { REGION_DESIGNS } from './region-designs';
import { frameOf, HORIZONS, landHeightAt, SEEN_FAR } from './region-horizons';
import { paintRegionSplat, regionToneAt } from './region-paint';
import { placeUndergrowth } from './region-scenery';
import { partOf, publishFile, writeRigidGlb } from './rigid-models';
import { frameSheet, gridSheet, mapUv, polarSheet, ribbon, thinOut } from './sheets';

/** Builds a region from its layout; the ground is the height grid that the rules use. */
export async function publishRegion(regionId: RegionId): Promise<void> {
  const { mapAssetId } = worldRegions[regionId];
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
    ...frameOf(regionId),
    size: 768,
    props: placements,
    toneAt: (x, z) => regionToneAt(regionId, x, z),
  });
  publishFile(files.light, light);
  // Rounding keeps the file small: above 1 two decimals remain, otherwise four, so 12.3456 becomes
  // 12.35 and 0.12346 becomes 0.1235. Negative numbers also keep four.
  publishFile(
    files.meta,
    JSON.stringify(
      { halfSize: REGION_FRAME.halfSize, ...regionLayouts[regionId].atmosphere, props: placements },
      (_, value) => (typeof value === 'number' ? Number(value.toFixed(value > 1 ? 2 : 4)) : value),
    ),
  );
}

/**
 * Adds the height that a layout prop lacks, and leaves out its radius, which only the placing of
 * plants needs.
 */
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
  const frame = frameOf(regionId);
  const square = layout.terraces[0]!;
  // Points on the square and up to 2 m around it stay, so the ground under the inlay keeps its
  // full grid. Elsewhere the surface may shift by about 4 cm. Texture coordinates must come
  // afterwards, since thinning carries over only positions and normals.
  const walked = thinOut(ground, 0.04, (x, z) => beyondDisc(square, x, z) < 2);
  const parts = [partOf(mapUv(walked, frame), { name: 'ground' })];
  if (frame.farM) {
    const far = frameSheet(
      [0.98, ...SEEN_FAR].map((share) => share * halfSize),
      (x, z) => landHeightAt(regionId, x, z),
    );
    const isSeam = (x: number, z: number) => Math.max(Math.abs(x), Math.abs(z)) < halfSize + 1;
    // Tucking in comes first, so that the thinning works with the lowered edge. The normals are
    // older than that change, so the light on the seam is still that of the untouched land.
    parts.push(partOf(mapUv(thinOut(tuckIn(far, halfSize), 0.5, isSeam), frame), { name: 'ground_far' }));
  }
  const reach = horizon.rise ? [60, 90, 118, 136] : [60, 90, 120, 160, 220, 320, 470];
  parts.push(
    partOf(
      polarSheet([0, 30, ...reach], () => 0),
      { name: 'water' },
    ),
  );
  for (const [k, { width, through }] of horizon.falls.entries()) {
    // A point without a height of its own hangs half a metre above the land.
    const course = through.map(([x, z, y = landHeightAt(regionId, x, z) + 0.5]): Triple => [x, y, z]);
    parts.push(partOf(ribbon(course, width), { name: `water_fall_${k}` }));
  }
  const outer = new FigureSculptor();
  horizon.sculpt?.(outer);
  outer.within({ at: [square.at[0], square.height, square.at[1]] }, () =>
    REGION_DESIGNS[regionId].square.inlay(outer),
  );
  // Only the height is shifted here, because the spawn point brings its own x and z. The inlay
  // above is drawn around the middle of the square instead.
  outer.within({ at: [0, square.height, 0] }, () =>
    addSupplyRing(outer, { ...spawnPoint, radius: SHOP_ZONE_RADIUS }),
  );
  parts.push(partOf(outer.build(), { name: 'outer' }));
  return parts;
}

/** The land beyond begins under the square's edge. */
function tuckIn(sheet: BufferGeometry, halfSize: number): BufferGeometry {
  const position = sheet.getAttribute('position');
  for (const k of range(position.count)) {
    // Distance inward from the edge, negative outside. With a half size of 100, a point at 98 has
    // 2 and sinks by 0.04 + 0.4 = 0.44 m, while one on the edge sinks by 0.04 m.
    const inside = halfSize - Math.max(Math.abs(position.getX(k)), Math.abs(position.getZ(k)));
    // The tolerance still catches points on the edge that rounding has put slightly outside.
    if (inside > -0.01) position.setY(k, position.getY(k) - 0.04 - 0.2 * inside);
  }
  return sheet;
}
