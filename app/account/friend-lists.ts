import { apiClient } from '#app/account/api-client';
import type { FriendLists } from '#shared/account-api/friends';

/** Loads the friends with the players around them, and fills in what the server has left out. */
export async function loadFriendLists(regionId: string): Promise<FriendLists> {
  const {
    friends = [],
    requests = [],
    blocks = [],
    recent = [],
    invisible = false,
  } = await apiClient.friends(regionId);
  return {
    friends: friends.map((friend) => ({
      remark: '',
      intimacy: 0,
      relationStatus: 'none',
      dailyDewSent: false,
      ...friend,
    })),
    requests: requests.map(({ fromRoleId, at = '', createdAt = at, ...request }) => ({
      ...request,
      roleId: fromRoleId ?? request.roleId,
      createdAt,
    })),
    blocks,
    recent: recent.map(({ at = '', lastPlayedAt = at, ...player }) => ({ ...player, lastPlayedAt })),
    invisible,
  };
}
