import { groundDistance, pointAround } from '#adventure/common/ground-geometry';
import { IN_FRONT_M } from '#adventure/visit/path-steering';
import { placePlayer } from '#adventure/world/state/bodies';
import type { WorldPlayerState } from '#adventure/world/state/world-player-state';
import type { ScenePoint } from '#core/sessions/arena-scene';

const TAKEN_M = 0.5;
/** So that their names rarely cover each other. Players can shop up to 4 m from the spawn point. */
const APART_M = 3.8;
/** In radians: the next one stands on the other side, and not even the fifth after him on the same spot. */
const TURN = 2.4;

/**
 * Called on arrival: two players on the same spot, such as a region's spawn point, would look like one. Whoever comes
 * back from a lost connection into a fight stays where he is.
 */
export function standApart({ player, flightLockSec }: WorldPlayerState, others: readonly ScenePoint[]): void {
  const isTaken = others.some((other) => groundDistance(other, player) < TAKEN_M);
  if (isTaken && flightLockSec === 0) placePlayer(player, pointAround(player, TURN * others.length, APART_M));
}

/**
 * Where to stop at a place that others may go to as well: each has a side of his own, whoever sets off first. `turn` is
 * his number among them.
 */
export function sideOf(place: ScenePoint, turn: number): ScenePoint {
  return pointAround(place, TURN * turn, IN_FRONT_M);
}
