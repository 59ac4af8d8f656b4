/*
 * Gathers the radar's marks from two sources: the world snapshot, and the socket for other players
 * and visible danger areas. The result is a new flat list in world coordinates, not yet filtered
 * by distance.
 */
import type { RadarMark } from '#adventure/open-world/hud/radar/world-radar.tsx';
import type { WorldSocketClient } from '#adventure/open-world/socket/world-socket-client';
import { chestPlaceOf } from '#adventure/world/state/activities/sky-chest';
import { listRegionQuests } from '#adventure/world/state/progress/quest-progress';
import type { WorldSnapshot } from '#adventure/world/state/world-snapshot';

/** Lists everything that the radar shows, including the destinations of quests. */
export function listRadarMarks(
  snapshot: WorldSnapshot,
  socket: Pick<WorldSocketClient, 'getVisiblePeers' | 'visibleTelegraphs'>,
): RadarMark[] {
  const { region, mobs, gatherNodes, telegraphs, activity, quests } = snapshot;
  const marks: RadarMark[] = [];
  // Dead mobs are left out. A mob that is both world boss and elite is listed as a boss.
  for (const { id, x, z, alive, isWorldBoss, isElite } of mobs)
    if (alive) marks.push({ id, x, z, kind: isWorldBoss ? 'boss' : isElite ? 'elite' : 'mob' });
  for (const { id, x, z, available } of gatherNodes) if (available) marks.push({ id, x, z, kind: 'gather' });
  for (const { id, x, z } of region.teleports) marks.push({ id, x, z, kind: 'portal' });
  for (const { id, x, z } of region.npcs) marks.push({ id, x, z, kind: 'npc' });
  for (const { id, x, z } of socket.getVisiblePeers()) marks.push({ id, x, z, kind: 'peer' });
  // The player's own areas are skipped, so only those of others appear as danger.
  for (const { id, x, z, radius, fromPlayer } of socket.visibleTelegraphs(telegraphs))
    if (!fromPlayer) marks.push({ id, x, z, radiusM: radius, kind: 'danger' });
  const chest = chestPlaceOf(activity);
  // Listed as a quest, so the radar holds it at the edge when it is far away.
  if (chest) marks.push({ id: 'sky_chest', kind: 'quest', ...chest });
  for (const { id, waypointX: x, waypointZ: z } of listRegionQuests(region.id, quests))
    if (!quests[id]?.claimed) marks.push({ id, kind: 'quest', x, z });
  return marks;
}
