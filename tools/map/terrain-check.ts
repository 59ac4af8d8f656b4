/*
 * Compares the stored wall and bush outlines with their plans and the fixed scenery sites with the
 * terrain, and returns one sentence for each broken rule. Walls and bushes meet their plans by
 * position in the list, so both lists must keep the same order. The outline checks fill a record
 * from message to verdict, which `faultsOf` turns into text; the scenery checks build their
 * sentences directly.
 */
import { dist } from '#core/kernel/geometry';
import {
  CLASSIC_BUSHES,
  CLASSIC_OUTER_BOUNDARY,
  CLASSIC_WALLS,
  TERRAIN_LATTICE,
} from '#core/map/classic-terrain';
import { mirrorPolygon } from '#core/map/layout-geometry';
import type { Vec2 } from '#core/model/basics';
import { boxOf, isSimple, largestGap, outlinesTouch, signedArea, signedDistance, toPoints } from './outlines';
import { FIRE_SITES, FISH_SITES, FISH_WATERS } from './scenery-sites';
import { BUSH_PLANS, WALL_PLANS } from './terrain-plans';

/** Lists where the stored outlines of the classic map differ from their plans; empty if they match. */
export function findOutlineFaults(): string[] {
  return [...wallFaults(), ...bushFaults(), ...sceneryFaults()];
}

/**
 * The outlines use 100 units to the metre, so 12 m² in `areaM2` stand for 120,000 square units.
 */
const SQUARE_METRE = 10_000;
/** Largest allowed distance between a red wall and the reflection of its blue counterpart. */
const COUNTERPART_GAP = 90;

function wallFaults(): string[] {
  return CLASSIC_WALLS.flatMap((wall, i) => {
    const { id, polygon, areaM2 } = wall;
    const plan = WALL_PLANS[i]!;
    const { minX, maxX, minY, maxY } = boxOf(polygon);
    // Only an id that ends in `_r` can find a partner; for other walls this stays undefined and
    // the symmetry check is skipped.
    const counterpart = CLASSIC_WALLS.find((other) => `${other.id}_r` === id);
    // The area may be off by one percent, and since it is signed, a clockwise outline fails here
    // too. A wall is compared only with those before it, so a touching pair is reported once,
    // under the later id.
    return faultsOf(id, {
      'is not the planned wall': plan.id !== id,
      'differs from its drawing': plan.drawn !== undefined && !sameOutline(polygon, toPoints(plan.drawn)),
      'fills another box': [minX, maxX, minY, maxY].join() !== plan.box.join(),
      'has another area': Math.abs(signedArea(polygon) / (areaM2 * SQUARE_METRE) - 1) > 0.01,
      ...commonOutlineFaults(polygon, plan.vertices),
      'touches another wall': CLASSIC_WALLS.slice(0, i).some((other) =>
        outlinesTouch(polygon, other.polygon),
      ),
      'strays from its counterpart':
        counterpart !== undefined &&
        largestGap(polygon, mirrorPolygon(counterpart.polygon)) > COUNTERPART_GAP,
    });
  });
}

function bushFaults(): string[] {
  return CLASSIC_BUSHES.flatMap(({ id, center, radius, polygon }, i) => {
    const plan = BUSH_PLANS[i]!;
    // The stored radius is the farthest corner's distance rounded up: 249.3 goes with 250, but
    // 250.1 needs 251.
    const reach = Math.max(...polygon.map(({ x, y }) => dist(x, y, center.x, center.y)));
    return faultsOf(id, {
      'differs from its drawing': plan.drawn !== undefined && !sameOutline(polygon, toPoints(plan.drawn)),
      'does not fit its radius': Math.ceil(reach) !== radius,
      ...commonOutlineFaults(polygon, plan.vertices),
      'does not hold its centre': signedDistance(center, polygon) > 0,
      'grows beyond the edge': polygon.some((corner) => signedDistance(corner, CLASSIC_OUTER_BOUNDARY) > 0),
    });
  });
}

function commonOutlineFaults(polygon: readonly Vec2[], vertices: number): Record<string, boolean> {
  return {
    'has another number of corners': polygon.length !== vertices,
    'leaves the lattice': polygon.some(({ x, y }) => x % TERRAIN_LATTICE !== 0 || y % TERRAIN_LATTICE !== 0),
    'runs clockwise': signedArea(polygon) <= 0,
    'crosses itself': !isSimple(polygon),
  };
}

/** Fires must be on walls or outside the playable area; fish must not swim into walls. */
function sceneryFaults(): string[] {
  const wallDistance = (site: Vec2) =>
    Math.min(...CLASSIC_WALLS.map(({ polygon }) => signedDistance(site, polygon)));
  const place = ({ x, y }: Vec2) => `(${Math.round(x)}, ${Math.round(y)})`;
  // `wallDistance` is negative inside a wall. A fire 15 deep gives -15, which is above -20, so it
  // is reported unless it lies at least 20 beyond the outer boundary. Fish need 30 to the nearest
  // wall.
  return [
    ...FIRE_SITES.filter(
      (site) => wallDistance(site) > -20 && signedDistance(site, CLASSIC_OUTER_BOUNDARY) < 20,
    ).map((site) => `the fire at ${place(site)} burns on open ground`),
    ...FISH_SITES.filter((site) => wallDistance(site) < 30).map(
      (site) => `the fish at ${place(site)} is ashore`,
    ),
    ...FISH_WATERS.flatMap((water) =>
      CLASSIC_WALLS.filter(({ polygon }) => outlinesTouch(water, polygon)).map(
        ({ id }) => `${id} stands in the fish water`,
      ),
    ),
  ];
}

function faultsOf(subject: string, faults: Record<string, boolean>): string[] {
  return Object.entries(faults).flatMap(([text, isFaulty]) => (isFaulty ? [`${subject} ${text}`] : []));
}

/**
 * Exact and in order: the same corners listed from another starting corner count as different.
 */
function sameOutline(a: readonly Vec2[], b: readonly Vec2[]): boolean {
  return a.length === b.length && a.every(({ x, y }, i) => x === b[i]!.x && y === b[i]!.y);
}
