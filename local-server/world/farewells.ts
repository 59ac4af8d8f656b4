import type { AreaKey } from '#adventure/visit/world-messages';
import type { RegionId } from '#adventure/world/catalog/region-records';
import { worldRegions } from '#adventure/world/catalog/regions';
import type { Server } from '../frame/server';
import { neighboursOf } from '../lobby/neighbours';
import { isInvisible, pushToRole } from '../roles/presence';
import type { Visitor } from './visitor';

/** Tells friends in the area that the player has left for another, or the world. Otherwise, they would search in vain. */
export function bidFarewell(
  server: Server,
  { area, roleId, identity: { name } }: Visitor,
  goal?: AreaKey & { regionId: RegionId },
): void {
  if (isInvisible(server, roleId)) return;
  const { nameZh: regionZh, nameEn: regionEn } = goal ? worldRegions[goal.regionId] : {};
  const params = { name, regionZh, regionEn, channelId: goal?.channelId };
  for (const friendId of neighboursOf(server).friendsOf(roleId))
    if (area.visitors.has(friendId))
      pushToRole(server, friendId, { t: 'notice', code: 'world_left', params });
}
