import { groundDistance, pointAround } from '#adventure/common/ground-geometry';
import { IN_FRONT_M } from '#adventure/visit/path-steering';
import { placePlayer } from '#adventure/world/state/bodies';
import type { WorldPlayerState } from '#adventure/world/state/world-player-state';
import type { ScenePoint } from '#core/sessions/arena-scene';

/*
 * Two players on the same spot, such as a region's spawn point, would look like one. Even those who arrive at the same
 * moment, and don't see each other yet, each have a side of their own there. It follows from their `turn`.
 */

const TAKEN_M = 0.5;
/** So that their names rarely cover each other. Players can shop up to 4 m from the spawn point. */
const APART_M = 3.8;
/** In radians: the next one stands on the other side, and not even the fifth after him on the same spot. */
const TURN = 2.4;

/**
 * The player's number among all who are in his region and channel, which each of them counts alike. Undefined without
 * company.
 */
export function turnAmong(selfId: string, otherIds: readonly string[]): number | undefined {
  return otherIds.length > 0 ? otherIds.filter((id) => id < selfId).length : undefined;
}

/** Called when others have just become visible. Whoever comes back from a lost connection into a fight stays where he is. */
export function standApart(
  state: WorldPlayerState,
  others: readonly ScenePoint[],
  turn: number | undefined,
): void {
  const isTaken = others.some((other) => groundDistance(other, state.player) < TAKEN_M);
  if (isTaken && state.flightLockSec === 0) stepAside(state, turn);
}

/** Called on arrival where the others, too, arrive again and again. */
export function stepAside({ player }: WorldPlayerState, turn: number | undefined): void {
  if (turn !== undefined) placePlayer(player, sideOf(player, turn, APART_M));
}

/** Where to stop at a place to which others go as well. */
export function sideOf(place: ScenePoint, turn: number, distanceM = IN_FRONT_M): ScenePoint {
  return pointAround(place, TURN * turn, distanceM);
}
