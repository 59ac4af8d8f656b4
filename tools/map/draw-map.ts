/*
 * Turns the layout of one map variant into a PNG. The top-level code builds the layout and one
 * canvas, which the draw functions share through the module scope. Later paint covers earlier
 * paint, so the calls run from the bottom up: ground and river, then bushes and walls, then
 * buildings and camps, then the optional scenery. The canvas becomes bytes once, after the last of
 * them.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';
import { isInRiverTerrain } from '#core/map/map-areas';
import { buildMapLayout } from '#core/map/map-layouts';
import type { Vec2 } from '#core/model/basics';
import type { MapLayout } from '#core/model/map-layout';
import { type Colour, MapCanvas } from './map-canvas';
import { encodePng } from './png';
import { createRockNoise } from './rock-noise';
import { FIRE_SITES, FISH_SITES, FISH_WATERS, GUIDE_ROUTES } from './scenery-sites';

/**
 * Draws a battle map as a picture.
 * Usage: npx tsx tools/map/draw-map.ts [variant] [file.png] [--scenery]
 */

const [variant = 'classic_5v5', file = `.cache/maps/${variant}.png`] = process.argv
  .slice(2)
  .filter((argument) => !argument.startsWith('--'));

/**
 * The keys blue and red double as team names: drawSites looks up COLOURS[team], so renaming them
 * breaks the markers.
 */
const COLOURS = {
  abyss: [28, 34, 42],
  ground: [98, 126, 76],
  base: [146, 142, 122],
  laneEdge: [150, 148, 98],
  lane: [194, 174, 126],
  river: [70, 140, 166],
  pit: [92, 84, 108],
  bush: [44, 98, 50],
  bushTop: [62, 122, 62],
  shadow: [40, 44, 42],
  thickWall: [84, 82, 92],
  thinWall: [140, 124, 112],
  blue: [58, 120, 230],
  red: [222, 70, 62],
  camp: [240, 198, 72],
  mark: [250, 250, 250],
} satisfies Record<string, Colour>;

const layout = buildMapLayout(variant);
/**
 * The third argument is map units per pixel: a layout 15000 wide gets 10 units per pixel, which
 * keeps the picture 1500 pixels wide whatever the size of the map.
 */
const canvas = new MapCanvas(layout.width, layout.height, layout.width / 1500);
drawGround(layout);
drawTerrain(layout);
drawSites(layout);
if (process.argv.includes('--scenery')) drawScenery();
mkdirSync(dirname(file), { recursive: true });
writeFileSync(file, encodePng(canvas.toPicture()));
process.stdout.write(`${file}\n`);

function drawGround({ width, visionLayerZones, lanes, riverSpine, pits }: MapLayout): void {
  const noise = createRockNoise('meadow');
  const [red, green, blue] = COLOURS.ground;
  canvas.shade(({ x, y }) => {
    // The noise lies in [-1, 1], so the brightness varies from 0.93 to 1.07. Dividing by 3 makes
    // its features three times as large.
    const light = 1 + 0.07 * noise(x / 3, y / 3);
    return [red * light, green * light, blue * light];
  });
  for (const zone of visionLayerZones) {
    if (zone.layer === 2) canvas.polygon(zone.polygon, COLOURS.base, 0.75);
  }
  // All rims come before all lane surfaces, so no rim cuts across a lane where two meet. On a map
  // 1000 wide, 52 against 44 leaves a rim of 4 on each side.
  for (const lane of Object.values(lanes)) canvas.line(lane, 0.052 * width, COLOURS.laneEdge);
  for (const lane of Object.values(lanes)) canvas.line(lane, 0.044 * width, COLOURS.lane);
  if (riverSpine.length > 0) {
    // Scales positions so that the full width of the layout counts as 148.7. Pixels for which the
    // callback gives undefined keep their earlier paint.
    const metres = 148.7 / width;
    canvas.shade(({ x, y }) => (isInRiverTerrain(x * metres, y * metres) ? COLOURS.river : undefined));
  }
  for (const { center, radius } of pits) canvas.disc(center, radius, COLOURS.pit);
}

function drawTerrain({ width, height, walls, bushes, outerBoundary }: MapLayout): void {
  for (const { polygon } of bushes) canvas.polygon(polygon, COLOURS.bush);
  for (const { polygon, center } of bushes) canvas.polygon(shrinkToward(center, polygon), COLOURS.bushTop);
  // Shadows fall to the right and, as y points up, downward. They are all laid before the first
  // wall, so none darkens a neighbouring wall.
  for (const { polygon } of walls) canvas.polygon(shift(polygon, 35, -45), COLOURS.shadow, 0.55);
  for (const { polygon, thin } of walls) {
    canvas.polygon(polygon, thin ? COLOURS.thinWall : COLOURS.thickWall);
    canvas.line([...polygon, polygon[0]!], 22, COLOURS.shadow);
  }
  if (!outerBoundary) return;
  // Both rings are closed by repeating their first corner. The link between them is then walked
  // once in each direction, so its two crossings cancel out.
  const rectangle = [
    { x: 0, y: 0 },
    { x: width, y: 0 },
    { x: width, y: height },
    { x: 0, y: height },
    { x: 0, y: 0 },
  ];
  // With the even-odd rule, the playable area remains unpainted.
  canvas.polygon([...rectangle, ...outerBoundary, outerBoundary[0]!], COLOURS.abyss);
}

function drawSites({ turrets, inhibitors, nexus, fountain, camps, crabs, gates }: MapLayout): void {
  for (const { pos, team } of turrets) canvas.disc(pos, 145, COLOURS[team]);
  for (const { pos, team } of inhibitors) canvas.disc(pos, 110, COLOURS[team], 0.7);
  for (const team of ['blue', 'red'] as const) {
    canvas.disc(nexus[team], 230, COLOURS[team]);
    canvas.disc(fountain[team], 160, COLOURS.mark);
  }
  for (const { pos } of camps) canvas.disc(pos, 95, COLOURS.camp);
  for (const { pos } of crabs) canvas.disc(pos, 60, COLOURS.camp);
  for (const { pos } of gates) canvas.disc(pos, 28, COLOURS.mark, 0.8);
}

/** Draws the scenery with fixed positions on the classic map, to check whether it fits the terrain. */
function drawScenery(): void {
  const dots = (sites: readonly Vec2[], colour: Colour) => {
    for (const site of sites) canvas.disc(site, 35, colour);
  };
  for (const water of FISH_WATERS) canvas.line([...water, water[0]!], 14, COLOURS.mark);
  dots(FIRE_SITES, [255, 140, 30]);
  dots(FISH_SITES, [255, 110, 90]);
  for (const { points } of GUIDE_ROUTES) canvas.line(points, 24, [255, 240, 140]);
}

function shrinkToward(center: Vec2, polygon: readonly Vec2[]): Vec2[] {
  // A corner 50 to the right of the centre moves to 40 to the right of it.
  return polygon.map(({ x, y }) => ({
    x: center.x + 0.8 * (x - center.x),
    y: center.y + 0.8 * (y - center.y),
  }));
}

function shift(polygon: readonly Vec2[], dx: number, dy: number): Vec2[] {
  return polygon.map(({ x, y }) => ({ x: x + dx, y: y + dy }));
}
