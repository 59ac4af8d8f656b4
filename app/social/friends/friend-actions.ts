/*
 * Carries out what the player does to other players: requests, answers, removal, notes, blocking
 * and gifts, and also the switch to invisible. The actions go through perform with a marker,
 * failure texts and the friends reload, and run gives back the success message as a Chinese and
 * English pair. State in the friends model is changed only after the server call has succeeded, so
 * a failure leaves open panels and chats as they were. Some markers are built again in the
 * components to show progress, so both sides must use the same format.
 */
import { setBalances } from '#app/account/account-model';
import { apiClient } from '#app/account/api-client';
import { getSelectedRegionId as region } from '#app/account/region-choice';
import { lobbyClient } from '#app/online/link/lobby-client';
import { perform } from '#app/shell/server-actions';
import type { PlayerBrief } from '#shared/account-api/friends';
import { loadFriends as reload, useFriends } from './friends-model';

type Named = Pick<PlayerBrief, 'roleId' | 'name'>;

export function sendFriendRequest(roleId: string): Promise<void> {
  return perform({
    marker: `req:${roleId}`,
    failure: ['申请发送失败', 'Failed to send request'],
    reload,
    async run() {
      // If the other player had already sent a request, the server may answer "accepted" at once,
      // and the message then reports a friendship instead of a sent request.
      const { status } = await apiClient.friendRequest(region(), { roleId });
      return status === 'accepted'
        ? ['双方互有申请，已直接成为道友！', 'Now friends!']
        : ['结交仙帖已发出，静候对方回应', 'Friend request sent'];
    },
  });
}

/**
 * The answer is sent to the server as the name of the action and is also part of the marker, so
 * accepting and declining the same player have different markers.
 */
export function answerRequest(roleId: string, answer: 'accept' | 'decline'): Promise<void> {
  return perform({
    marker: `${answer}:${roleId}`,
    failure: ['处理失败', 'Action failed'],
    reload,
    async run() {
      await apiClient.friendAction(region(), answer, roleId);
      return answer === 'accept'
        ? ['已结为道友，快去组队开黑吧！', 'Friend added!']
        : ['已婉拒该申请', 'Request declined'];
    },
  });
}

export function removeFriend({ roleId, name }: Named): Promise<void> {
  return perform({
    marker: `rm:${roleId}`,
    failure: ['删除失败', 'Remove failed'],
    reload,
    async run() {
      await apiClient.friendAction(region(), 'remove', roleId);
      // Needed because loadLists keeps a known partner who is no longer among the friends; without
      // this, the chat with the removed friend would stay open. Once it is cleared, the next load
      // opens the first friend's chat.
      endChatWith(roleId);
      return [`已解除与 ${name} 的好友关系`, `Removed ${name}`];
    },
  });
}

export function saveRemark(roleId: string, remark: string): Promise<void> {
  // RemarkEditor passes this same marker to useIsRunning for its save button.
  return perform({
    marker: `remark:${roleId}`,
    failure: ['保存备注失败', 'Failed to save remark'],
    reload,
    async run() {
      // Spaces around the note are dropped, and a note that is empty after that is sent as null: "
      // Ann " becomes "Ann", and "   " becomes null.
      await apiClient.setFriendRemark(region(), roleId, remark.trim() || null);
      // On a slow line, the player may already be writing about another friend.
      useFriends.setState(({ remarkFor }) => ({ remarkFor: remarkFor === roleId ? undefined : remarkFor }));
      return ['道友备注已更新', 'Remark updated'];
    },
  });
}

export function setBlock(roleId: string, blocked: boolean): Promise<void> {
  return perform({
    marker: `blk:${roleId}`,
    failure: ['操作失败', 'Action failed'],
    reload,
    async run() {
      await apiClient.setBlock(region(), roleId, blocked);
      // Runs for unblocking as well as blocking, and does nothing unless the open chat is with
      // this player.
      endChatWith(roleId);
      return blocked ? ['已移入黑名单', 'Blocked player'] : ['已移出黑名单', 'Unblocked player'];
    },
  });
}

export function sendGift({ roleId, name }: Named, giftId: string): Promise<void> {
  // The marker holds both friend and gift, so that GiftTile can show a spinner on the one tile
  // being sent. A change of format must be made there too.
  return perform({
    marker: `gift:${roleId}:${giftId}`,
    failure: ['赠礼失败', 'Failed to send gift'],
    reload,
    async run() {
      const { balances, gained, intimacyLevel } = await apiClient.sendGift(region(), roleId, giftId);
      // The reply brings the new balances, so they are set from it and not worked out from the
      // price.
      setBalances(balances);
      // Closes the gift panel only if it is still that of the friend who got the gift; by now the
      // player may have opened another one.
      useFriends.setState(({ giftsFor }) => ({ giftsFor: giftsFor === roleId ? undefined : giftsFor }));
      return [
        `赠礼成功！与 ${name} 仙缘值 +${gained}（Lv.${intimacyLevel.level} ${intimacyLevel.nameZh}）`,
        `Gift sent! +${gained} intimacy with ${name}`,
      ];
    },
  });
}

export function setInvisible(invisible: boolean): Promise<void> {
  return perform({
    marker: 'invisible',
    failure: ['状态切换失败', 'Failed to toggle status'],
    reload,
    async run() {
      // Unlike the other actions here, this one goes through the lobby client and takes no region.
      await lobbyClient.setInvisible(invisible);
      return invisible
        ? ['已切换为隐身状态（对好友显示离线）', 'Now appearing offline']
        : ['已恢复在线状态', 'Now appearing online'];
    },
  });
}

/**
 * Compares ids, not objects, since a reload replaces the friend objects while the chat may hold an
 * older one.
 */
function endChatWith(roleId: string): void {
  if (useFriends.getState().partner?.roleId === roleId) useFriends.setState({ partner: undefined });
}
