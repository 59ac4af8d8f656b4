import type { CommanderTurn } from '#core/bots/command/commander-turn';
import { distSq, isWithin } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';

const NOMINAL_SPEED = 385;
const NOBODY_COMES_SEC = 99;

/** Average walking time of living heroes to a point, in seconds. */
export function travelSec(alive: readonly Unit[], point: Vec2): number {
  return alive.length > 0 ? meanDistance(alive, point) / NOMINAL_SPEED : NOBODY_COMES_SEC;
}

/** The corresponding walking distance. */
export function travelDistance(alive: readonly Unit[], point: Vec2): number {
  return travelSec(alive, point) * NOMINAL_SPEED;
}

function meanDistance(units: readonly Unit[], { x, y }: Vec2): number {
  let sum = 0;
  for (const unit of units) sum += Math.sqrt(distSq(unit.x, unit.y, x, y));
  return sum / units.length;
}

export function countWithin(units: readonly Unit[], { x, y }: Vec2, range: number): number {
  let count = 0;
  for (const unit of units) if (distSq(unit.x, unit.y, x, y) <= range * range) count++;
  return count;
}

/** Closer than any camp is to a pit. */
const PERSON_AT_PLACE = 1200;

/** Nobody can order a person about, so bots only count on him where he already is. */
export function isPersonElsewhere(
  { humanAllyIds }: Pick<CommanderTurn, 'humanAllyIds'>,
  hero: Unit,
  place: Vec2,
): boolean {
  return humanAllyIds.has(hero.id) && !isWithin(hero, place, PERSON_AT_PLACE);
}
