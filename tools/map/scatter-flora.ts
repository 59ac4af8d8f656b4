/*
 * Scatters flora by drawing random points and keeping those that pass the rules for their kind.
 * Distance fields measured from the layout answer most of the rules. All kinds share one random
 * stream and one list of taken places, so the order of the calls is part of the result: moving,
 * adding or resizing one changes the positions after it. The collected rows are finally written as
 * exported number tables and formatted.
 */
import { writeFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { planFlora } from '#client/map/procedural/flora-placement';
import { proceduralGroundHeight } from '#client/map/procedural/ground-relief';
import { isForeground, isRampart, wallHeight } from '#client/map/procedural/rock-walls';
import { distanceToPolyline, fieldAt, measureTerrain } from '#client/map/procedural/terrain-fields';
import { RIVER_SURFACE_M } from '#client/platform/terrain-height';
import { TORCH_ANCHORS } from '#client/scenery/palaces/torch-anchors';
import { dist, pointInPolygon } from '#core/kernel/geometry';
import { Mulberry32Random } from '#core/kernel/random-streams';
import { MAP_EXTENT, mirrorPoint, mirrorPointDiagonal } from '#core/map/layout-geometry';
import { buildMapLayout } from '#core/map/map-layouts';
import type { Vec2 } from '#core/model/basics';
import { runTool } from '../run/prepare.mjs';

/**
 * Places plants and animals on the classic map: trees on cliffs, flowers and grass on meadows, lotuses and
 * pebbles along the river. The same terrain always gives the same positions.
 * Usage: npx tsx tools/map/scatter-flora.ts
 */

const OUTPUT = fileURLToPath(
  new URL('../../moba-client-core/scenery/ecology/flora-spots.ts', import.meta.url),
);

const layout = buildMapLayout('classic_5v5');
const fields = measureTerrain(layout);
const random = new Mulberry32Random(25131);
/**
 * Grows with each accepted spot and its copies; reach is the gap they were placed with.
 */
const taken: (Vec2 & { reach: number })[] = [];

const toWall = ({ x, y }: Vec2) => fieldAt(fields, fields.toWall, x, y);
const toLane = ({ x, y }: Vec2) => fieldAt(fields, fields.toLane, x, y);
const toTrail = ({ x, y }: Vec2) => fieldAt(fields, fields.toTrail, x, y);
const toBush = ({ x, y }: Vec2) => fieldAt(fields, fields.toBush, x, y);
const isInside = ({ x, y }: Vec2) => fieldAt(fields, fields.toEdge, x, y) > 80;
const toRiver = ({ x, y }: Vec2) => distanceToPolyline(x, y, layout.riverSpine);
const heightAt = ({ x, y }: Vec2) => proceduralGroundHeight(layout, x, y);
const nearest = (point: Vec2, sites: readonly Vec2[]) =>
  Math.min(...sites.map(({ x, y }) => dist(point.x, point.y, x, y)));
const camps = [...layout.camps, ...layout.crabs].map(({ pos }) => pos);
const toCamp = (point: Vec2) => nearest(point, camps);
/**
 * Measured from the rim of the pit, so it is negative inside.
 */
const toPit = (point: Vec2) =>
  Math.min(...layout.pits.map(({ center, radius }) => dist(point.x, point.y, center.x, center.y) - radius));
const toBase = (point: Vec2) => nearest(point, [layout.nexus.blue, layout.nexus.red]);

/**
 * Converts the anchors to map units, at 100 to the metre.
 */
const torches = TORCH_ANCHORS.map(({ at }) => ({ x: at.x * 100, y: at.y * 100 }));
const lanterns = planFlora(layout, fields, 1).lanterns;

const isMeadow = (point: Vec2) =>
  isInside(point) &&
  toWall(point) > 45 &&
  toLane(point) > 540 &&
  toRiver(point) > 760 &&
  toBush(point) > 40 &&
  toBase(point) > 3100 &&
  toPit(point) > 150 &&
  nearest(point, lanterns) > 130;
/** Whether a point lies between the outer lanes. */
const isInland = ({ x, y }: Vec2) => Math.min(x, y) > 1720 && Math.max(x, y) < 13150;
/**
 * Stricter than isMeadow: it also keeps clear of trails and camps, and of the ground outside the
 * outer lanes.
 */
const isQuietMeadow = (point: Vec2) =>
  isInland(point) && isMeadow(point) && toTrail(point) > 150 && toCamp(point) > 430;

/** Water that is deep enough for lotuses, away from the places where teams fight. */
const isCalmWater = (point: Vec2) =>
  isInside(point) &&
  toWall(point) > 90 &&
  toLane(point) > 900 &&
  toBush(point) > 60 &&
  toPit(point) > 80 &&
  toRiver(point) > 230 &&
  heightAt(point) < RIVER_SURFACE_M - 0.06;

/** Exact, unlike the distance fields, which have the resolution of their cells. */
const wallAt = ({ x, y }: Vec2) => layout.walls.find(({ polygon }) => pointInPolygon(x, y, polygon));

/** Height of a cliff's top in metres, if the point is well inside one behind which nobody can hide. */
function cliffTopAt(point: Vec2, depth: number): number | null {
  const wall = wallAt(point);
  if (!wall || isRampart(wall) || isForeground(wall)) return null;
  // The field gives the distance to open ground, so a larger depth keeps points farther from the
  // cliff's edge.
  if (fieldAt(fields, fields.toOpen, point.x, point.y) < depth) return null;
  return heightAt(point) + wallHeight(wall);
}

/**
 * Returns up to `count` suitable points that are at least `gap` away from each other and from everything
 * placed before.
 */
function scatter(
  count: number,
  gap: number,
  isFit: (point: Vec2) => boolean,
  copies: (point: Vec2) => Vec2[] = () => [],
): Vec2[] {
  const spots: Vec2[] = [];
  // The limit on attempts ends the search when the ground is full, so fewer spots than requested
  // may come back.
  for (let attempt = 0; attempt < 60_000 && spots.length < count; attempt += 1) {
    const spot = { x: Math.round(random.next() * MAP_EXTENT), y: Math.round(random.next() * MAP_EXTENT) };
    const all = [spot, ...copies(spot)];
    // The copies must pass the same tests as the spot, so a pair is accepted or rejected as a
    // whole.
    if (all.some(isTaken(gap)) || !all.every(isFit)) continue;
    for (const point of all) taken.push({ ...point, reach: gap });
    // Copies reserve their room in taken but are not returned; callers get one spot per pair.
    spots.push(spot);
  }
  return spots;
}

/**
 * The smaller of the two gaps decides. A small tuft with gap 70 may stand 70 away from a rabbit's
 * home placed with gap 900, while two homes must be 900 apart.
 */
const isTaken = (gap: number) => (point: Vec2) =>
  taken.some(({ x, y, reach }) => dist(x, y, point.x, point.y) < Math.min(gap, reach));

/**
 * Takes one number from the shared stream. With limits 0.9 and 1.2, a draw of 0.5 gives 1.05.
 */
const sized = (least: number, most: number) =>
  Math.round((least + (most - least) * random.next()) * 100) / 100;
/**
 * Rounds to centimetres. Callers must pass points that lie on a suitable cliff, as null is not
 * handled.
 */
const metres = (height: number | null) => Math.round(height! * 100) / 100;

function trees(pairs: number, singles: number, depth: number, scale: readonly [number, number]) {
  // The top of a tree must not hide a camp from the camera or touch a fire.
  const isFit = (point: Vec2) =>
    cliffTopAt(point, depth) !== null &&
    toCamp(point) > 880 &&
    toPit(point) > 350 &&
    toLane(point) > 650 &&
    nearest(point, torches) > 320;
  // Pairs are placed before singles and so have the first choice of cliffs. Their rows hold five
  // numbers, because the two cliff tops can differ in height; rows of singles hold four. The tops
  // are read with depth 0, which points that passed the stricter test also satisfy.
  const mirrored = scatter(pairs, 430, isFit, (spot) => [mirrorPoint(spot)]);
  const extra = scatter(singles, 400, isFit);
  return [
    mirrored.flatMap((spot) => [
      spot.x,
      spot.y,
      metres(cliffTopAt(spot, 0)),
      metres(cliffTopAt(mirrorPoint(spot), 0)),
      sized(...scale),
    ]),
    extra.flatMap((spot) => [spot.x, spot.y, metres(cliffTopAt(spot, 0)), sized(...scale)]),
  ];
}

/** Groups of pebbles along the shoreline, from one end of the river to the other and back. */
function pebbles(): number[] {
  // These rows, like the two written out further down, bypass scatter: they are not tested and
  // reserve no room.
  const fixed = [
    [7718, 6890, 1.73, 0],
    [7442, 6600, 1.67, 0],
    [8110, 7326, 2.63, 0],
  ];
  const last = [3144, 10927, 0.95, 1];
  // The sum of x and y limits the shore to a band of 1400 on either side of the diagonal; a sum
  // 1000 over the extent is about 707 away from it. The last condition admits ground from 0.04
  // below to 0.12 above the river's surface.
  const isShore = (point: Vec2) =>
    point.x > 2389 &&
    point.x < 12467 &&
    point.y > 2302 &&
    point.y < 12554 &&
    Math.abs(point.x + point.y - MAP_EXTENT) < 1400 * Math.SQRT2 &&
    isInside(point) &&
    toWall(point) > 25 &&
    !wallAt(point) &&
    toLane(point) > 560 &&
    toBush(point) > 10 &&
    Math.abs(heightAt(point) - RIVER_SURFACE_M - 0.04) < 0.08;
  const rows = (count: number, gap: number, small: 0 | 1) =>
    scatter(count, gap, isShore).map(({ x, y }) => [x, y, sized(-3.49, 3.27), small]);
  // Large pebbles go first, with the wider gap, and the small ones fill in between.
  const large = rows(175, 60, 0);
  const small = rows(40, 38, 1);
  return [...fixed, ...large, [3667, 11958, -2.24, 1], ...small, last].flat();
}

const [peach, peachExtra] = trees(9, 6, 130, [0.9, 1.2]);
const [pine, pineExtra] = trees(8, 4, 130, [0.9, 1.25]);
const diagonalTwin = (spot: Vec2) => [mirrorPointDiagonal(spot)];
// Critters need room to move, or they would run into the rocks.
const homes = scatter(4, 900, (point) => isQuietMeadow(point) && toWall(point) > 410, diagonalTwin);
/**
 * Flowers keep 210 away from trails, more than the 150 that isQuietMeadow asks for.
 */
const flowers = scatter(12, 260, (point) => isQuietMeadow(point) && toTrail(point) > 210, diagonalTwin);
const clusters = scatter(14, 220, isQuietMeadow, diagonalTwin);
/**
 * Also tests the water about 156 units away on both sides along the diagonal, so a lotus does not
 * end up at the edge of a calm patch.
 */
const lotuses = scatter(
  14,
  300,
  (point) =>
    isCalmWater(point) &&
    isCalmWater({ x: point.x + 110, y: point.y - 110 }) &&
    isCalmWater({ x: point.x - 110, y: point.y + 110 }),
);
const shore = pebbles();
const twin = (spot: Vec2) => [mirrorPoint(spot)];
const large = scatter(260, 105, isQuietMeadow, twin);
/**
 * Small tufts may come closer to trails and camps than large ones, and their gap of 70 lets them
 * fill the spaces left over.
 */
const small = scatter(
  420,
  70,
  (point) => isInland(point) && isMeadow(point) && toTrail(point) > 110 && toCamp(point) > 410,
  twin,
);

const points = (spots: readonly Vec2[]) => spots.flatMap(({ x, y }) => [x, y]);
/**
 * The sizes are drawn while this object is built, from top to bottom, so the order of these
 * entries affects the numbers too. Flowers cycle through 0 to 4 in their last column.
 */
const tables: Record<string, number[]> = {
  PEACH_TREES: peach!,
  PEACH_TREES_EXTRA: peachExtra!,
  JADE_PINES: pine!,
  JADE_PINES_EXTRA: pineExtra!,
  FLOWER_CLUSTERS: clusters.flatMap(({ x, y }) => [x, y, sized(0.85, 1.2)]),
  LOTUSES: lotuses.flatMap(({ x, y }) => [x, y, sized(0.85, 1.2)]),
  SPIRIT_FLOWERS: flowers.flatMap(({ x, y }, k) => [x, y, sized(1.1, 1.45), k % 5]),
  RABBITS: points(homes),
  TUFTS_LARGE: points(large),
  TUFTS_SMALL: points(small),
  SHORE_PEBBLES: shore,
};
const text = Object.entries(tables).map(([name, values]) => `export const ${name} = [${values.join(', ')}];`);
writeFileSync(
  OUTPUT,
  `/**
 * Where things grow and live on the classic map, row after row; flora-tables.ts says what each number of a row means.
 * Written by tools/map/scatter-flora.ts: change the rules there, not the numbers here.
 */

${text.join('\n\n')}
`,
);
runTool('biome', ['format', '--write', OUTPUT]);
// Counts numbers, not rows: 14 clusters of three numbers print as 42.
for (const [name, values] of Object.entries(tables)) console.log(name, values.length);
