import { advanced, directionTo, groundDistance, pointAround } from '#adventure/common/ground-geometry';
import { placePlayer } from '#adventure/world/state/bodies';
import type { WorldPlayerState } from '#adventure/world/state/world-player-state';
import type { ScenePoint } from '#core/sessions/arena-scene';

const TAKEN_M = 0.5;
/** So that their names rarely cover each other. Players can shop up to 4 m from the spawn point. */
const APART_M = 3.8;
/** In radians: the next one stands on the other side. */
const TURN = 3;
/** Whoever is so near sets off together with the player. */
const TOGETHER_M = 10;

/**
 * Called on arrival: two players on the same spot, such as a region's spawn point, would look like one. Whoever comes
 * back from a lost connection into a fight stays where he is.
 */
export function standApart({ player, flightLockSec }: WorldPlayerState, others: readonly ScenePoint[]): void {
  const isTaken = others.some((other) => groundDistance(other, player) < TAKEN_M);
  if (isTaken && flightLockSec === 0) placePlayer(player, pointAround(player, TURN * others.length, APART_M));
}

/** Where to walk so as not to end on the spot of a friend who sets off for the same place, or is there already. */
export function besideFriend(
  place: ScenePoint,
  walker: ScenePoint,
  others: readonly ScenePoint[],
): ScenePoint {
  const friend = others.find(
    (other) => groundDistance(other, walker) < TOGETHER_M || groundDistance(other, place) < APART_M,
  );
  return friend ? advanced(place, directionTo(friend, walker), APART_M) : place;
}
