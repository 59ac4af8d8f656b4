/*
 * Turns the choices a player makes about bonds into server calls, run through perform with a
 * marker, failure texts and the friends reload. The run callbacks read the selected region when
 * they start and give back a success message as a pair, Chinese before English. The bonds tab
 * filters its candidates here before it proposes.
 */
import { apiClient } from '#app/account/api-client';
import { getSelectedRegionId as region } from '#app/account/region-choice';
import { perform } from '#app/shell/server-actions';
import type { Friend } from '#shared/account-api/friends';
import type { RelationType } from '#shared/social/relation-types';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';
import { loadFriends as reload } from '../friends/friends-model';

/**
 * The limit is inclusive: for a minimum of 500, a friend with 500 passes and one with 499 does
 * not. A relationStatus other than 'none' rules a friend out for all bond types.
 */
export function eligibleFriends(friends: readonly Friend[], { minIntimacy }: RelationType): Friend[] {
  return friends.filter(
    ({ intimacy, relationStatus }) => intimacy >= minIntimacy && relationStatus === 'none',
  );
}

export async function proposeBond(
  friend: Friend | undefined,
  { id, nameZh, nameEn, minIntimacy }: RelationType,
  onSent: () => void,
): Promise<void> {
  if (!friend)
    return showToast(say(`请先选择一位仙缘值 ≥ ${minIntimacy} 的道友`, 'Pick an eligible friend first'));
  return perform({
    marker: 'rel_propose',
    failure: ['发起结契失败', 'Failed to propose'],
    reload,
    async run() {
      await apiClient.proposeRelation(region(), friend.roleId, id);
      // Runs only once the server call has succeeded, so a failed proposal leaves the form's
      // choice in place.
      onSent();
      return [`已发出【${nameZh}】结契邀请！`, `${nameEn} proposal sent!`];
    },
  });
}

export function answerProposal(peerRoleId: string, accept: boolean): Promise<void> {
  return perform({
    marker: `rel_resp:${peerRoleId}`,
    failure: ['处理失败', 'Action failed'],
    reload,
    async run() {
      await apiClient.respondRelation(region(), peerRoleId, accept);
      return accept
        ? ['喜结仙缘契约！', 'Sworn relation formed!']
        : ['已婉拒该结契申请', 'Proposal declined'];
    },
  });
}

export function unbind(peerRoleId: string): Promise<void> {
  return perform({
    marker: `rel_unbind:${peerRoleId}`,
    failure: ['解除失败', 'Unbind failed'],
    reload,
    async run() {
      await apiClient.unbindRelation(region(), peerRoleId);
      return ['已解除亲密契约', 'Relation unbound'];
    },
  });
}
