import type { SeatRole } from '#core/model/systems';
import { hasLaneRoles, teamLanesOn } from '#shared/lanes/lane-defaults';
import { LANE_ROLE_IDS } from '#shared/lanes/lane-roles';
import { getGameMode } from '#shared/matchmaking/game-modes';

/** Those of players who haven't chosen any. */
export const USUAL_LANE_WISHES: readonly SeatRole[] = ['mid', 'top'];

export function hasChosenLanes(wishes: readonly SeatRole[]): boolean {
  return String(wishes) !== String(USUAL_LANE_WISHES);
}

/** The lanes that players of this mode can ask for. There are none where nobody has a lane to themselves. */
export function lanesToChoose(modeId: string): SeatRole[] {
  const mode = getGameMode(modeId);
  if (mode?.teams !== 2 || mode.teamSize === 1 || !hasLaneRoles(mode.mapMode)) return [];
  return LANE_ROLE_IDS.filter((lane) => teamLanesOn(mode.mapId).includes(lane));
}

/** The lanes among a player's wishes that this mode has. The first wish comes first. */
export function wishesIn(modeId: string, wishes: readonly SeatRole[]): SeatRole[] {
  const choice = lanesToChoose(modeId);
  return wishes.filter((lane) => choice.includes(lane));
}
