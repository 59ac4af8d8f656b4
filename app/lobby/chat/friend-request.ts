/*
 * Sends a friend request through perform, which gets the work, the failure text and the reload as
 * one description.
 */
import { useAccount } from '#app/account/account-model';
import { refreshAccountData } from '#app/account/account-refresh';
import { apiClient } from '#app/account/api-client';
import { perform } from '#app/shell/server-actions';

/** Asks the player whose card is shown to become a friend. */
export function requestFriendship(roleId: string, name: string): Promise<void> {
  // The marker contains the role id, so requests to different players are told apart.
  return perform({
    marker: `req:${roleId}`,
    failure: ['申请失败', 'Request failed'],
    reload: () => refreshAccountData(),
    async run() {
      const { status } = await apiClient.friendRequest(useAccount.getState().regionId, { roleId });
      // The answer may already be a friendship, which needs other words than a request that waits.
      return status === 'accepted'
        ? [`已与 ${name} 互为道友`, `Now friends with ${name}`]
        : [`已向 ${name} 发出结交帖`, `Friend request sent to ${name}`];
    },
  });
}
