/*
 * Searches the map's bushes for places to hide and wait. One route filters bushes by radius, snaps
 * their centres to walkable ground and sorts them, so that the nearest is simply the head of the
 * list. Another weighs closeness, traffic and danger against each other and keeps the best score.
 * Once a bush is chosen, a point inside it can be worked out from its outline.
 */
import { isInRiverBand, isNearMapEdge } from '#core/bots/awareness/places/map-queries';
import type { TacticalMap } from '#core/bots/awareness/team/tactical-map';
import { dist, distSq, normalize } from '#core/kernel/geometry';
import type { PlayTeam, Vec2 } from '#core/model/basics';
import type { MapBush } from '#core/model/map-layout';
import type { World } from '#core/model/world-api';

/** A bush with a walkable point at its centre and that point's distance from the search position. */
export interface BushCandidate extends AmbushBushPick {
  bush: MapBush;
}

export interface AmbushBushPick extends Vec2 {
  bushId: number;
  d: number;
}

/**
 * The coordinates are the bush's bare centre, not snapped to walkable ground as in a pick from
 * `listBushesNear`.
 */
export interface AmbushBushChoice extends Vec2 {
  bushId: number;
  score: number;
}

/** Bushes within the radius, nearest first. */
export function listBushesNear(
  world: World,
  team: PlayTeam,
  x: number,
  y: number,
  radius: number,
  skipEdgeBushes = true,
): BushCandidate[] {
  const found: BushCandidate[] = [];
  for (const bush of world.map.bushes) {
    const { center, bushId } = bush;
    if (distSq(x, y, center.x, center.y) > radius * radius) continue;
    if (skipEdgeBushes && isNearMapEdge(world, center.x, center.y)) continue;
    const point = world.navGrid.clampToWalkable(center.x, center.y, team);
    // The distance is measured to the bush's centre, so snapping the point does not change the
    // order.
    found.push({ bushId, x: point.x, y: point.y, d: dist(x, y, center.x, center.y), bush });
  }
  return found.sort((a, b) => a.d - b.d);
}

export function findNearestAmbushBush(
  world: World,
  team: PlayTeam,
  x: number,
  y: number,
  radius: number,
  skipEdgeBushes = true,
): AmbushBushPick | undefined {
  return listBushesNear(world, team, x, y, radius, skipEdgeBushes)[0];
}

const SKEW_PER_SLOT = 0.16;

/** A point in the bush on the side facing the target; different slots keep several heroes apart. */
export function pickBushAmbushPoint(
  world: World,
  team: PlayTeam,
  { bushId, center, polygon }: MapBush,
  towardX: number,
  towardY: number,
  slot = 0,
): Vec2 {
  const middle = world.navGrid.clampToWalkable(center.x, center.y, team);
  // An outline needs three corners to have an inside; this also guarantees the first corner read
  // below.
  if (polygon.length < 3) return middle;
  const forward = normalize(towardX - center.x, towardY - center.y);
  // Slots 0 to 4 give -0.32, -0.16, 0, 0.16 and 0.32; slot 5 starts over. Only slot 2 aims
  // straight at the target.
  const skew = ((slot % 5) - 2) * SKEW_PER_SLOT;

  let best = polygon[0]!;
  let bestReach = Number.NEGATIVE_INFINITY;
  for (const corner of polygon) {
    const dx = corner.x - center.x;
    const dy = corner.y - center.y;
    // Length along the aim plus a skewed share of the sideways offset. Aiming along (1, 0) with
    // skew 0.32, a corner at (90, 50) reaches 106 and beats one at (100, 0).
    const reach = dx * forward.x + dy * forward.y + (dy * forward.x - dx * forward.y) * skew;
    if (reach <= bestReach) continue;
    best = corner;
    bestReach = reach;
  }
  // Slots 0, 1 and 2 go 52, 57 and 62 percent of the way to the corner.
  const share = 0.52 + (Math.abs(slot) % 3) * 0.05;
  const x = center.x + (best.x - center.x) * share;
  const y = center.y + (best.y - center.y) * share;
  const point = world.navGrid.clampToWalkable(x, y, team);
  // Snapping to walkable ground can move the point out of the bush, and the middle then takes its
  // place.
  return world.vision.getBushIdAt(point.x, point.y) === bushId ? point : middle;
}

const NEAREST_AMBUSH = 220;
const MOST_DANGER = 2.2;
const WOLVES_RANGE = 1500;

/** The best bush for an ambush near a point: close, safe and on a route that enemies use. */
export function findBestAmbushBush(
  map: TacticalMap,
  world: World,
  x: number,
  y: number,
  maxDist: number,
): AmbushBushChoice | null {
  let best: AmbushBushChoice | null = null;
  for (const { bushId, center } of world.map.bushes) {
    const d = dist(x, y, center.x, center.y);
    // With a `maxDist` below 220 no bush passes, so the division by it below never meets zero.
    if (d > maxDist || d < NEAREST_AMBUSH) continue;
    const danger = map.sampleDanger(center.x, center.y);
    if (danger > MOST_DANGER) continue;
    // With `maxDist` 2000, a busy bush 500 away at danger 1 scores 37.5 + 25 - 15 = 47.5. Negative
    // danger earns no bonus.
    const score =
      ((maxDist - d) / maxDist) * 50 + (isOftenPassed(world, center) ? 25 : 10) - Math.max(0, danger) * 15;
    if (!best || score > best.score) best = { bushId, x: center.x, y: center.y, score };
  }
  return best;
}

/** Along the river, with its pits and the jungle's entrances, and beside the wolves. */
function isOftenPassed(world: World, { x, y }: Vec2): boolean {
  return (
    isInRiverBand(world, x, y) ||
    world.map.camps.some(
      ({ campType, pos }) => campType === 'wolf' && dist(x, y, pos.x, pos.y) <= WOLVES_RANGE,
    )
  );
}
