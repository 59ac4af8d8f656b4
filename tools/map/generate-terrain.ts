/*
 * Shapes walls, bushes and the outer boundary from their plans and writes them as a TypeScript
 * module of number lists. Walls come first because the bushes measure their distance to the
 * finished walls. A plan with a drawn outline is used as it stands; the others are shaped from a
 * spine, noise and a target size. The plans are matched by index with the classic walls and
 * bushes, so both lists must keep the same order.
 */
import { execFileSync } from 'node:child_process';
import { writeFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { CLASSIC_BUSHES, CLASSIC_WALLS, TERRAIN_LATTICE } from '#core/map/classic-terrain';
import { MAP_EXTENT, mirrorPoint } from '#core/map/layout-geometry';
import type { Vec2 } from '#core/model/basics';
import { signedArea, signedDistance, toPoints } from './outlines';
import { createRockNoise } from './rock-noise';
import { BUSH_PLANS, EDGE_PLAN, WALL_PLANS, type WallPlan } from './terrain-plans';
import { type SpinePoint, shapeBush, shapeEdge, shapeWall } from './terrain-shapes';

/**
 * Writes the outlines of the classic map's terrain. The same plans always give the same outlines.
 * Usage: npx tsx tools/map/generate-terrain.ts
 */

const SQUARE_METRE = 10_000;
const OUTPUT = fileURLToPath(new URL('../../moba-core/map/classic-outlines.ts', import.meta.url));

const walls = WALL_PLANS.map(buildWall);
/**
 * Needs the finished walls, which buildBush reads from the module scope.
 */
const bushes = BUSH_PLANS.map(buildBush);
const boundary = buildBoundary();

writeFileSync(
  OUTPUT,
  `/**
 * Outlines of the classic map's terrain, in the order of its walls and bushes: the first corner, then
 * the step to each next one, all as x, y in fives of map units.
 * Written by tools/map/generate-terrain.ts: change the plans there, not the numbers here.
 */

export const WALL_OUTLINES: readonly (readonly number[])[] = ${listOutlines(walls)};

export const BUSH_OUTLINES: readonly (readonly number[])[] = ${listOutlines(bushes)};

export const BOUNDARY_OUTLINE: readonly number[] = ${listOutline(boundary)};
`,
);
// Runs after the file is written and throws if the formatter fails, in which case the unformatted
// file remains.
execFileSync('npx', ['biome', 'format', '--write', OUTPUT], { stdio: 'ignore' });

function buildWall(plan: WallPlan, index: number): Vec2[] {
  if (plan.drawn) return toPoints(plan.drawn);
  const [minX, maxX, minY, maxY] = plan.box;
  return shapeWall({
    seed: plan.id,
    rock: rockOf(plan),
    spine: spineOf(plan),
    box: { minX, maxX, minY, maxY },
    area: CLASSIC_WALLS[index]!.areaM2 * SQUARE_METRE,
    vertices: plan.vertices,
  });
}

/** Red walls share the large features of their blue counterparts, but have different details. */
function rockOf({ id }: WallPlan): (x: number, y: number) => number {
  const own = createRockNoise(id);
  if (!id.endsWith('_r')) return own;
  // Cuts off the "_r" to get the seed of the blue wall.
  const counterpart = createRockNoise(id.slice(0, -2));
  // Reads the blue noise at the mirrored position, so that matching places on both walls get the
  // same bulges. The weights add up to 1, which keeps the range of the noise.
  return (x, y) => 0.75 * counterpart(MAP_EXTENT - x, MAP_EXTENT - y) + 0.25 * own(x, y);
}

function spineOf(plan: WallPlan): SpinePoint[] {
  if (plan.spine) return toSpine(plan.spine);
  // A red plan without a spine borrows the one of the plan whose id lacks the "_r". The mirrored x
  // and y replace the original ones, while the width is kept.
  const counterpart = WALL_PLANS.find(({ id }) => `${id}_r` === plan.id);
  return toSpine(counterpart?.spine ?? []).map((point) => ({ ...point, ...mirrorPoint(point) }));
}

function toSpine(numbers: readonly number[]): SpinePoint[] {
  const spine: SpinePoint[] = [];
  // Reads x, y and width in threes; an incomplete group at the end is dropped.
  for (let i = 0; i + 2 < numbers.length; i += 3) {
    spine.push({ x: numbers[i]!, y: numbers[i + 1]!, width: numbers[i + 2]! });
  }
  return spine;
}

function buildBush({ vertices, drawn }: (typeof BUSH_PLANS)[number], index: number): Vec2[] {
  if (drawn) return toPoints(drawn);
  const { id, center, radius, centerline, widths } = CLASSIC_BUSHES[index]!;
  return shapeBush({
    seed: id,
    center,
    radius,
    vertices,
    spine: centerline.map((point, i) => ({ ...point, width: widths[i]! })),
    // The nearest wall decides; the result is negative inside a wall.
    wallDistance: (x, y) => Math.min(...walls.map((wall) => signedDistance({ x, y }, wall))),
  });
}

function buildBoundary(): Vec2[] {
  const half = toPoints(EDGE_PLAN);
  // The plan covers half of the boundary. Its mirror images follow in the same order, because a
  // mirroring through the centre keeps the direction of travel.
  const outline = shapeEdge('edge', [...half, ...half.map((point) => mirrorPoint(point, MAP_EXTENT))], 170);
  return signedArea(outline) > 0 ? outline : outline.reverse();
}

function listOutlines(outlines: readonly Vec2[][]): string {
  return `[${outlines.map(listOutline).join(',\n')}]`;
}

function listOutline(outline: readonly Vec2[]): string {
  const steps = outline.map(({ x, y }, i) => {
    // The first corner is measured from the origin and so stays absolute. With a lattice of 5, the
    // corners (100, 200) and (110, 195) become 20, 40, 2, -1.
    const from = outline[i - 1] ?? { x: 0, y: 0 };
    return `${(x - from.x) / TERRAIN_LATTICE}, ${(y - from.y) / TERRAIN_LATTICE}`;
  });
  return `[${steps.join(', ')}]`;
}
