import { randomAt } from '#client/assets/tiling-noise';
import { isUnderRoof, planPalaceHalls } from '#client/map/procedural/palace-halls';
import { isForeground, isRampart, wallHeight } from '#client/map/procedural/rock-walls';
import { edgeOfMap, pointsOnSurroundings } from '#client/map/procedural/surroundings';
import {
  distanceToPolyline,
  fieldAt,
  mapScale,
  type TerrainFields,
} from '#client/map/procedural/terrain-fields';
import { placeJadePines, placePeachTrees } from '#client/scenery/ecology/tree-places';
import { TORCH_ANCHORS } from '#client/scenery/palaces/torch-anchors';
import { dist, pointInPolygon } from '#core/kernel/geometry';
import { isFullClassicMap } from '#core/map/layout-geometry';
import { PLAY_TEAMS, type Vec2 } from '#core/model/basics';
import type { MapBush, MapLayout } from '#core/model/map-layout';

const TREE_CLEARANCE = 210;
const FIRE_CLEARANCE = 160;
/** Trees closer to a camp than this would hide it from the camera. */
const CAMP_VIEW = 880;

/** One plant or stone: its position on the map, height above the ground in metres, rotation and size. */
export interface Planting {
  x: number;
  y: number;
  lift: number;
  turn: number;
  scale: number;
  /** Placed on the surface of the river instead of its bed. */
  floats?: boolean;
}

export interface FloraPlan {
  pines: Planting[];
  peaches: Planting[];
  maples: Planting[];
  shrubs: Planting[];
  rocks: Planting[];
  lotuses: Planting[];
  lanterns: Planting[];
  tufts: Planting[];
  flowers: Planting[];
  /** The tall grass in which heroes can hide. */
  thickets: Planting[];
}

/**
 * Decides where things grow. Nothing that looks solid is placed on walkable ground: trees stand on cliffs,
 * and small stones at their foot.
 */
export function planFlora(layout: MapLayout, fields: TerrainFields, density: number): FloraPlan {
  const plan: FloraPlan = {
    pines: [],
    peaches: [],
    maples: [],
    shrubs: [],
    rocks: [],
    lotuses: [],
    lanterns: placeLanterns(layout, fields),
    tufts: [],
    flowers: [],
    thickets: layout.bushes.flatMap(plantThicket),
  };
  plantCliffTops(layout, fields, plan);
  plantHeights(layout, plan);
  plantOpenGround(layout, fields, plan, density);
  if (isFullClassicMap(layout)) removeReplacedPlants(plan);
  return plan;
}

/** The classic map has animated lotuses, grass and some large trees. Plants in their places are removed. */
function removeReplacedPlants(plan: FloraPlan): void {
  plan.lotuses = [];
  plan.tufts = [];
  const trees = [...placePeachTrees(), ...placeJadePines()];
  for (const kind of ['pines', 'peaches', 'maples', 'shrubs', 'rocks'] as const)
    plan[kind] = plan[kind].filter(({ x, y }) =>
      trees.every((tree) => dist(x, y, tree.x, tree.y) > TREE_CLEARANCE),
    );
}

function plantCliffTops(layout: MapLayout, fields: TerrainFields, plan: FloraPlan): void {
  const unit = 100 * mapScale(layout);
  for (const [index, wall] of layout.walls.entries()) {
    if (isRampart(wall) || wall.polygon.length < 3) continue;
    const top = wallHeight(wall) - 0.12;
    const treeDepth = isForeground(wall) ? 330 : 115;
    for (const { x, y, roll } of scatter(wall.polygon, 105, 300 + index)) {
      if (TORCH_ANCHORS.some(({ at }) => dist(x, y, at.x * unit, at.y * unit) < FIRE_CLEARANCE)) continue;
      const depth = fieldAt(fields, fields.toOpen, x, y);
      const planting = {
        x,
        y,
        lift: top,
        turn: roll * 60,
        scale: 0.8 + 0.5 * randomAt(301, plan.shrubs.length),
      };
      const hidesCamp = layout.camps.some(({ pos }) => dist(x, y, pos.x, pos.y) < CAMP_VIEW);
      if (depth > treeDepth && roll < 0.3 && !hidesCamp) {
        const trees = roll < 0.12 ? colorfulTrees(layout, plan, { x, y }) : plan.pines;
        trees.push({ ...planting, scale: 0.62 + 0.9 * randomAt(302, trees.length) * 0.6 });
      } else if (depth > 70 && roll < 0.72) {
        plan.shrubs.push(planting);
      } else if (depth > 45 && roll > 0.86) {
        plan.rocks.push({ ...planting, scale: 0.6 + 0.4 * roll });
      }
    }
  }
}

/**
 * Peach trees grow on the blue side of the river and maples on the red side, so that players can tell at a
 * glance where they are.
 */
function colorfulTrees({ width, height }: MapLayout, plan: FloraPlan, { x, y }: Vec2): Planting[] {
  return x / width + y / height < 1 ? plan.peaches : plan.maples;
}

/** Trees on the land outside the playable area. */
function plantHeights(layout: MapLayout, plan: FloraPlan): void {
  const halls = PLAY_TEAMS.flatMap((team) => planPalaceHalls(layout, team));
  for (const { x, y, height, roll, isClose } of pointsOnSurroundings(layout)) {
    if (isUnderRoof(halls, { x, y })) continue;
    const planting = { x, y, lift: height - 0.35, turn: roll * 60, scale: 1 + 0.7 * roll };
    // Trees close to the edge would hide units below them from the camera.
    if (!isClose && roll < 0.55) plan.pines.push(planting);
    else if (!isClose && roll < 0.72) colorfulTrees(layout, plan, { x, y }).push(planting);
    else plan.shrubs.push({ ...planting, scale: planting.scale * 1.3 });
  }
}

/** Kept free, because heroes gather here and would walk through anything that stood in it. */
const FOUNTAIN_YARD = 600;

/** Lanterns beside the gates and along the outer edge of both bases. */
function placeLanterns(layout: MapLayout, fields: TerrainFields): Planting[] {
  const sites: Vec2[] = [];
  for (const { pos, team, width } of layout.gates) {
    const heart = layout.nexus[team];
    const length = dist(pos.x, pos.y, heart.x, heart.y) || 1;
    const across = { x: -(pos.y - heart.y) / length, y: (pos.x - heart.x) / length };
    for (const side of [-0.5, 0.5]) {
      sites.push({ x: pos.x + across.x * width * side, y: pos.y + across.y * width * side });
    }
  }
  const edge = edgeOfMap(layout);
  for (const [index, point] of edge.entries()) {
    if (index % 6 !== 0) continue;
    const { x, y } = point;
    const isBase = [layout.nexus.blue, layout.nexus.red].some((heart) => dist(x, y, heart.x, heart.y) < 2900);
    const inwards = {
      x: x + Math.sign(layout.width / 2 - x) * 45,
      y: y + Math.sign(layout.height / 2 - y) * 45,
    };
    const isAtFountain = [layout.fountain.blue, layout.fountain.red].some(
      (well) => dist(x, y, well.x, well.y) < FOUNTAIN_YARD,
    );
    if (isBase && !isAtFountain) sites.push(inwards);
  }
  return sites
    .filter(
      ({ x, y }) => fieldAt(fields, fields.toWall, x, y) > 40 && fieldAt(fields, fields.toEdge, x, y) > 0,
    )
    .map(({ x, y }) => ({ x, y, lift: 0, turn: 0, scale: 1 }));
}

function plantOpenGround(layout: MapLayout, fields: TerrainFields, plan: FloraPlan, density: number): void {
  const spacing = 95 / Math.sqrt(Math.max(0.1, density));
  const { riverSpine, nexus } = layout;
  const mapSize = mapScale(layout);
  const ground = [
    { x: 0, y: 0 },
    { x: layout.width, y: 0 },
    { x: layout.width, y: layout.height },
    { x: 0, y: layout.height },
  ];
  for (const { x, y, roll } of scatter(ground, spacing, 500)) {
    const toWall = fieldAt(fields, fields.toWall, x, y);
    if (toWall <= 0 || fieldAt(fields, fields.toEdge, x, y) <= 0) continue;
    if (layout.pits.some(({ center, radius }) => dist(x, y, center.x, center.y) < radius)) continue;
    const toRiver = distanceToPolyline(x, y, riverSpine) / mapSize;
    const toLane = fieldAt(fields, fields.toLane, x, y) / mapSize;
    const planting = { x, y, lift: 0, turn: roll * 60, scale: 0.75 + 0.6 * randomAt(501, Math.floor(x + y)) };
    if (toRiver < 720) {
      const isQuiet =
        toRiver > 280 && toRiver < 430 && dist(x, y, layout.width / 2, layout.height / 2) > 1500;
      if (isQuiet && roll < 0.07) plan.lotuses.push({ ...planting, floats: true });
      else if (toRiver > 560 && roll < 0.45 && toLane > 560)
        plan.tufts.push({ ...planting, scale: planting.scale * 1.5 });
      continue;
    }
    const isBase = [nexus.blue, nexus.red].some((heart) => dist(x, y, heart.x, heart.y) < 3100 * mapSize);
    if (isBase || toLane < 520) continue;
    const toTrail = fieldAt(fields, fields.toTrail, x, y);
    if (toWall < 55 && roll < 0.12) plan.rocks.push({ ...planting, scale: 0.35 + 0.3 * roll });
    else if (toTrail > 190 && roll < 0.72) (roll < 0.11 ? plan.flowers : plan.tufts).push(planting);
  }
}

/** Fills a bush exactly to its outline, so that players see where they are hidden. */
function plantThicket(bush: MapBush): Planting[] {
  const { center, radius } = bush;
  const outline = bush.polygon.length >= 3 ? bush.polygon : circle(center, radius);
  return scatter(outline, 44, 700 + bush.bushId).map(({ x, y, roll }) => ({
    x,
    y,
    lift: 0,
    turn: roll * 60,
    scale: 0.85 + 0.4 * roll,
  }));
}

/** Random points in a polygon, about `spacing` apart, each with a random number. */
function scatter(polygon: readonly Vec2[], spacing: number, seed: number): (Vec2 & { roll: number })[] {
  const xs = polygon.map(({ x }) => x);
  const ys = polygon.map(({ y }) => y);
  const [minX, minY] = [Math.min(...xs), Math.min(...ys)];
  const columns = Math.ceil((Math.max(...xs) - minX) / spacing);
  const rows = Math.ceil((Math.max(...ys) - minY) / spacing);
  const points: (Vec2 & { roll: number })[] = [];
  for (let cell = 0; cell < columns * rows; cell += 1) {
    const column = cell % columns;
    const x = minX + (column + randomAt(seed, cell * 3)) * spacing;
    const y = minY + ((cell - column) / columns + randomAt(seed, cell * 3 + 1)) * spacing;
    if (pointInPolygon(x, y, polygon)) points.push({ x, y, roll: randomAt(seed, cell * 3 + 2) });
  }
  return points;
}

function circle({ x, y }: Vec2, radius: number): Vec2[] {
  return Array.from({ length: 12 }, (_, k) => {
    const angle = (k / 12) * Math.PI * 2;
    return { x: x + Math.cos(angle) * radius, y: y + Math.sin(angle) * radius };
  });
}
