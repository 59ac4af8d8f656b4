/*
 * Casts a skin vote or switches on a weekend buff, each inside runClaim with its own failure title
 * and a message as its result. A signed-in vote goes to the server, and the balances in the reply
 * are passed to setBalances. Without an account the vote is only added to the device's list and
 * pays nothing. The buff has no such device branch.
 */
import { setBalances } from '#app/account/account-model';
import { apiClient } from '#app/account/api-client';
import type { WeekendBuff } from '#shared/economy/events/event-tables';
import { say } from '#ui/language/i18n';
import { loadDeviceVotes, saveDeviceVotes } from './device-book';
import { DEVICE_VOTES_A_DAY, runClaim, useEvents } from './events-model';

export function voteForSkin(skinId: string, label: string): Promise<void> {
  return runClaim(say('投票失败', 'Vote failed'), async () => {
    if (apiClient.loggedIn) {
      // Until extras are loaded the optional chain gives undefined, so the request is sent.
      if (useEvents.getState().extras?.votedSkinIds.length)
        return say('今日已完成皮肤票选，明日 05:00 刷新！', 'Already voted today!');
      const { rewardSpiritStone, balances } = await apiClient.voteEventSkin(skinId);
      setBalances(balances);
      return say(
        `已为【${label}】投票！获得灵石 +${rewardSpiritStone} 真实入账`,
        `Voted for ${label}! +${rewardSpiritStone} Stones`,
      );
    }
    const votedSkinIds = loadDeviceVotes();
    if (votedSkinIds.includes(skinId))
      return say(`你已为【${label}】投过票啦！`, `Already voted for ${label}!`);
    // The repeat check runs before this one, so choosing a skin already voted for gives that
    // message even when no votes are left.
    if (votedSkinIds.length >= DEVICE_VOTES_A_DAY)
      return say('今日 3 张票选券已用完，明日 05:00 刷新！', 'All 3 daily votes used!');
    saveDeviceVotes([...votedSkinIds, skinId]);
    return say(`已为【${label}】投票！`, `Voted for ${label}!`);
  });
}

/** Buffs raise what the server pays for matches, so only accounts have them. */
export function activateWeekendBuff(buffId: WeekendBuff['id'], label: string): Promise<void> {
  return runClaim(say('激活失败', 'Activation failed'), async () => {
    if (useEvents.getState().extras?.activeBuffIds.includes(buffId))
      return say(`【${label}】当前已在服务端生效中（持续 24 小时）`, `${label} is already active`);
    await apiClient.activateWeekendBuff(buffId);
    return say(`已在服务端激活【${label}】，24 小时内对局生效！`, `Activated ${label} for 24h!`);
  });
}
