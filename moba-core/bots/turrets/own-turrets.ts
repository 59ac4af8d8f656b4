/*
 * Searches the team's living turrets for the one closest to a place, and returns undefined if none
 * qualifies.
 */
import { distSq, isWithin } from '#core/kernel/geometry';
import type { PlayTeam, Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** The team's turret nearest to the position, limited to those within `mostFromHome` of its fountain. */
export function findNearestOwnTurret(
  { allStructures, map }: World,
  team: PlayTeam,
  place: Vec2,
  mostFromHome = Number.POSITIVE_INFINITY,
): Unit | undefined {
  let nearest: Unit | undefined;
  let leastSq = Number.POSITIVE_INFINITY;
  for (const turret of allStructures) {
    if (turret.kind !== 'turret' || !turret.alive || turret.team !== team) continue;
    const distanceSq = distSq(turret.x, turret.y, place.x, place.y);
    // A turret too far from the fountain is skipped without updating `leastSq`, so it cannot hide
    // an eligible one farther from the place. Equal distances keep the earlier turret.
    if (distanceSq >= leastSq || !isWithin(turret, map.fountain[team], mostFromHome)) continue;
    nearest = turret;
    leastSq = distanceSq;
  }
  return nearest;
}
