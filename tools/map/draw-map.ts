import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';
import { isInRiverTerrain } from '#core/map/map-areas';
import { buildMapLayout } from '#core/map/map-layouts';
import type { Vec2 } from '#core/model/basics';
import type { MapLayout } from '#core/model/map-layout';
import { type Colour, MapCanvas } from './map-canvas';
import { encodePng } from './png';
import { FIRE_SITES, FISH_SITES, FISH_WATERS, GUIDE_ROUTES } from './scenery-sites';

/**
 * Draws a battle map as a picture.
 * Usage: npx tsx tools/map/draw-map.ts [variant] [file.png] [--scenery]
 */

const [variant = 'classic_5v5', file = `.cache/maps/${variant}.png`] = process.argv
  .slice(2)
  .filter((argument) => !argument.startsWith('--'));

const COLOURS = {
  cliff: [38, 44, 52],
  ground: [108, 134, 84],
  base: [142, 140, 118],
  lane: [196, 178, 128],
  river: [72, 142, 168],
  bush: [40, 92, 46],
  thickWall: [64, 62, 70],
  thinWall: [122, 108, 100],
  blue: [58, 120, 230],
  red: [222, 70, 62],
  camp: [238, 196, 70],
  pit: [148, 96, 190],
  mark: [250, 250, 250],
} satisfies Record<string, Colour>;

const layout = buildMapLayout(variant);
const canvas = new MapCanvas(layout.width, layout.height, layout.width / 1500);
drawGround(layout);
drawTerrain(layout);
drawSites(layout);
if (process.argv.includes('--scenery')) drawScenery();
mkdirSync(dirname(file), { recursive: true });
writeFileSync(file, encodePng(canvas.toPicture()));
process.stdout.write(`${file}\n`);

function drawGround({ width, height, outerBoundary, visionLayerZones, lanes, riverSpine }: MapLayout): void {
  const whole = [
    { x: 0, y: 0 },
    { x: width, y: 0 },
    { x: width, y: height },
    { x: 0, y: height },
  ];
  canvas.fill(COLOURS.ground);
  for (const zone of visionLayerZones) {
    if (zone.layer === 2) canvas.polygon(zone.polygon, COLOURS.base, 0.7);
  }
  for (const lane of Object.values(lanes)) canvas.line(lane, 0.045 * width, COLOURS.lane, 1);
  if (riverSpine.length > 0) {
    const metres = 148.7 / width;
    canvas.shade(({ x, y }) => (isInRiverTerrain(x * metres, y * metres) ? COLOURS.river : undefined));
  }
  // Everything between the map's rectangle and the playable edge.
  if (outerBoundary)
    canvas.polygon([...whole, whole[0]!, ...outerBoundary, outerBoundary[0]!], COLOURS.cliff);
}

function drawTerrain({ walls, bushes, pits }: MapLayout): void {
  for (const pit of pits) canvas.disc(pit.center, pit.radius, COLOURS.pit, 0.35);
  for (const bush of bushes) canvas.polygon(bush.polygon, COLOURS.bush, 0.85);
  for (const wall of walls) canvas.polygon(wall.polygon, wall.thin ? COLOURS.thinWall : COLOURS.thickWall);
}

function drawSites({ turrets, inhibitors, nexus, fountain, camps, crabs, pits, gates }: MapLayout): void {
  for (const { pos, team } of turrets) canvas.disc(pos, 145, COLOURS[team]);
  for (const { pos, team } of inhibitors) canvas.disc(pos, 110, COLOURS[team], 0.7);
  for (const team of ['blue', 'red'] as const) {
    canvas.disc(nexus[team], 230, COLOURS[team]);
    canvas.disc(fountain[team], 160, COLOURS.mark);
  }
  for (const { pos } of camps) canvas.disc(pos, 95, COLOURS.camp);
  for (const { pos } of crabs) canvas.disc(pos, 60, COLOURS.camp);
  for (const { center, mouthTarget } of pits) canvas.line([center, mouthTarget], 30, COLOURS.mark, 0.8);
  for (const { pos } of gates) canvas.disc(pos, 28, COLOURS.mark, 0.8);
}

/** Fixed places of scenery, to see whether the terrain suits them. */
function drawScenery(): void {
  const dots = (sites: readonly Vec2[], colour: Colour) => {
    for (const site of sites) canvas.disc(site, 35, colour);
  };
  for (const water of FISH_WATERS) canvas.line([...water, water[0]!], 14, COLOURS.mark);
  dots(FIRE_SITES, [255, 140, 30]);
  dots(FISH_SITES, [255, 110, 90]);
  for (const route of Object.values(GUIDE_ROUTES)) canvas.line(route, 24, [255, 240, 140]);
}
