/*
 * Places a ward in the best bush within reach when the hero has one to spare. placeInBush filters
 * the bushes with isWorthWard, ranks the rest by location plus a small pseudo-random bonus, and
 * hands the winner to placeDueWard. The bonus comes from a hash, not from a random stream, so
 * repeated calls within one period agree on it.
 */
import { pickBushAmbushPoint } from '#core/bots/awareness/places/bushes';
import { isInRiverBand, isNearMapEdge, isOwnTerritory } from '#core/bots/awareness/places/map-queries';
import { hasOwnStealthWardNear, hasOwnWardNear } from '#core/bots/awareness/team/team-wards';
import { type DueWards, PLACING_RANGE, placeDueWard } from '#core/bots/vision/ward-placing';
import type { WardRound } from '#core/bots/vision/ward-round';
import { dist, distSq, isWithin } from '#core/kernel/geometry';
import { enemyTeam, type Vec2 } from '#core/model/basics';
import type { MapBush } from '#core/model/map-layout';
import type { SeatRole } from '#core/model/systems';

/** Wards that were not requested, in bushes that enemies may use. */

const BUSH_FROM_SEC: Readonly<Partial<Record<SeatRole, number>>> = { support: 52, jungle: 115 };
const OTHERS_FROM_SEC = 125;
const BUSH_RANGE = 580;
const BUSH_SPACING = 900;

/** Places a ward in a bush near the hero and returns its kind. */
export function placeInBush(round: WardRound, due: DueWards): keyof DueWards | undefined {
  const { world, hero, team, role } = round;
  if (world.timeSec < (BUSH_FROM_SEC[role] ?? OTHERS_FROM_SEC)) return undefined;
  // Stealth wards are used first; a control ward is spent only if no stealth ward is due.
  const slot = due.stealth >= 0 ? due.stealth : due.control;
  let best: MapBush | undefined;
  let bestScore = Number.NEGATIVE_INFINITY;
  for (const bush of world.map.bushes) {
    const { x, y } = bush.center;
    if (dist(hero.x, hero.y, x, y) > BUSH_RANGE || !isWorthWard(round, bush, slot === due.control)) continue;
    // The bonus stays below 8, which is less than the gap between the base scores 10, 18 and 30.
    // It therefore decides only between bushes of the same class: a hash ending in 500 adds 4, so
    // a river bush gets 34.
    const score = baseScore(round, x, y) + ((bushHash(round, bush) % 1000) / 1000) * 8;
    if (score <= bestScore) continue;
    best = bush;
    bestScore = score;
  }
  if (!best) return undefined;
  const { x, y } = world.map.fountain[enemyTeam(team)];
  const rim = pickBushAmbushPoint(world, team, best, x, y, bushHash(round, best));
  // The far side of a long bush is out of range.
  return placeDueWard(round, due, slot, isWithin(hero, rim, PLACING_RANGE) ? rim : best.center);
}

function baseScore({ world }: WardRound, x: number, y: number): number {
  if (isInRiverBand(world, x, y)) return 30;
  return isNearMapEdge(world, x, y) ? 10 : 18;
}

const CAMP_RADIUS_SQ = 1050 * 1050;

function isWorthWard({ world, team, role }: WardRound, bush: MapBush, isControl: boolean): boolean {
  const { bushId, center } = bush;
  const { x, y } = center;
  const isRiver = isInRiverBand(world, x, y);
  // Control wards go into river bushes only.
  if ((isControl && !isRiver) || isOwnTerritory(world, team, x, y)) return false;
  if ((role === 'jungle' || role === 'mid') && isNearMapEdge(world, x, y)) return false;
  // River bushes are exempt, even when they lie close to an own camp.
  if (role === 'jungle' && !isRiver && isAtOwnCamp(world.map.camps, team, center)) return false;
  if (hasOwnWardNear(world.units, team, x, y, bushId)) return false;
  // Control wards ignore the spacing to stealth wards, but the check above still keeps two wards
  // out of one place.
  return isControl || !hasOwnStealthWardNear(world.units, team, x, y, BUSH_SPACING);
}

function isAtOwnCamp(camps: WardRound['world']['map']['camps'], team: string, { x, y }: Vec2): boolean {
  return camps.some((camp) => camp.team === team && distSq(camp.pos.x, camp.pos.y, x, y) <= CAMP_RADIUS_SQ);
}

const PERIOD_SEC = 75;

/** Heroes prefer different bushes, and change their preference from time to time. */
function bushHash({ world, hero }: WardRound, { bushId }: MapBush): number {
  // The period changes every 75 s: 74 s gives 0 and 80 s gives 1.
  const period = Math.floor(world.timeSec / PERIOD_SEC);
  const hash =
    world.rng.seed ^
    Math.imul(hero.id, 2654435761) ^
    Math.imul(period, 374761393) ^
    Math.imul(bushId, 668265263);
  // Makes the value unsigned. A negative hash would leave a negative remainder and turn the bonus
  // into a penalty.
  return hash >>> 0;
}
