import { keepChange } from '#adventure/open-world/actions/changes';
import { leaveDuel } from '#adventure/open-world/actions/duels';
import type { OpenWorld } from '#adventure/open-world/open-world';
import { inFrontOf } from '#adventure/visit/path-steering';
import { wayToQuest } from '#adventure/visit/quest-way';
import { sideOf, stepAside } from '#adventure/visit/stand-apart';
import type { WorldQuest } from '#adventure/world/catalog/quests';
import type { RegionId } from '#adventure/world/catalog/region-records';
import { worldRegions } from '#adventure/world/catalog/regions';
import type { ScenePoint } from '#core/sessions/arena-scene';

/** Called from a window, which closes. */
export function travelTo(open: OpenWorld, regionId: RegionId, place?: ScenePoint): void {
  open.closePanel();
  arriveAt(open, regionId, place);
}

/** Without a position, the player arrives at the region's spawn point. */
export function arriveAt(
  open: OpenWorld,
  regionId: RegionId,
  { x, z }: ScenePoint = worldRegions[regionId].spawnPoint,
): void {
  const { world } = open;
  const isHere = regionId === world.player.region;
  open.controls.letGo();
  if (isHere) leaveDuel(open);
  world.teleportTo(regionId, x, z);
  // In another region, the server first has to tell who is there.
  if (isHere) stepAside(world, open.socket.turn);
  keepChange(open);
}

export function setOffForQuest(open: OpenWorld, quest: WorldQuest): void {
  leaveDuel(open);
  // The quest may have been accepted in a dialog.
  open.closePanel();
  const { world, socket, controls } = open;
  const { turn } = socket;
  const goal = wayToQuest(world, quest);
  // Beasts may guard the very place, and friends have the same quest.
  controls.walkTo(turn === undefined ? inFrontOf(goal, world.player) : sideOf(goal, turn));
}

export function toggleFlight(open: OpenWorld): void {
  if (open.world.flightLockSec > 0) open.notice('战斗结束 3 秒后可御剑', 'Flight unlocks 3s after combat');
  else open.controls.order({ toggleFlight: true });
}
