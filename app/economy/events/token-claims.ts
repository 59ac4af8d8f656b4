/*
 * Carries out what a player can do in the token event: claim one or all missions, exchange tokens
 * and share the link. Each action gives `runClaim` a failure text and an async function that
 * returns the message for success or throws. Signed in, the server does the work for the event
 * that is on show. Signed out, the shared event rules are applied to the device's book, while
 * sharing only copies the address.
 */
import { apiClient } from '#app/account/api-client';
import { HERO_PARTY_EVENT } from '#shared/economy/events/event-tables';
import { claimMissions, exchangeTokens, findOffer } from '#shared/economy/events/token-event';
import { translate } from '#shared/text/translate';
import { copyTextToClipboard } from '#ui/files/copy-text';
import { plural } from '#ui/language/amounts';
import { say } from '#ui/language/i18n';
import { writeInDeviceBook } from './device-book';
import { runClaim, useEvents } from './events-model';

/** An account's server may run another event than the built-in one. */
const shownEvent = () => useEvents.getState().active?.events[0] ?? HERO_PARTY_EVENT;

export function claimTokenMission(missionId: string): Promise<void> {
  const claim = async () => {
    // Read once before waiting, so the message fits the path that was taken even if the player
    // signs in or out meanwhile.
    const { loggedIn } = apiClient;
    const { id, tokenName } = shownEvent();
    // Both paths give the number of tokens gained. The server needs the event's id as well, while
    // the device's book gets just the mission's.
    const { tokensGained } = loggedIn
      ? await apiClient.claimEventMission(missionId, id)
      : writeInDeviceBook((book) => claimMissions(book, missionId));
    return say(
      `领取成功：${tokenName} +${tokensGained}`,
      `Claimed +${tokensGained}${loggedIn ? ' tokens' : ''}`,
    );
  };
  return runClaim(say('领取失败', 'Claim failed'), claim, missionId);
}

export function claimAllTokenMissions(): Promise<void> {
  return runClaim(say('一键领取失败', 'Claim all failed'), async () => {
    const { id, tokenName } = shownEvent();
    if (apiClient.loggedIn) {
      const { claimedIds, tokensGained } = await apiClient.claimAllEventMissions(id);
      const count = claimedIds.length;
      // Having nothing to claim is an ordinary answer here and not a failure, so it is returned
      // and not thrown.
      if (count === 0) return say('暂无可一键领取的活动任务', 'No claimable missions right now');
      return say(
        `一键领取 ${count} 项任务，获得 ${tokenName} +${tokensGained}！`,
        `Claimed ${plural(count, 'mission')} (+${tokensGained})!`,
      );
    }
    // Passed without a mission id, `claimMissions` is not limited to one mission as it is in
    // `claimTokenMission`.
    const { claimedIds, tokensGained } = writeInDeviceBook(claimMissions);
    if (claimedIds.length === 0) return say('暂无可领取的活动任务', 'No claimable missions');
    return say(
      `一键领取 ${claimedIds.length} 项任务，${tokenName} +${tokensGained}！`,
      `Claimed +${tokensGained}!`,
    );
  });
}

export function exchangeTokenReward(offerId: string): Promise<void> {
  return runClaim(say('兑换失败', 'Exchange failed'), async () => {
    const { id, tokenName } = shownEvent();
    if (apiClient.loggedIn) {
      // `converted` marks a reward that the account already had, for which it got skin fragments.
      const { converted } = await apiClient.exchangeEventReward(offerId, id);
      return converted
        ? say('已拥有该奖励，已自动折算为皮肤碎片！', 'Converted to fragments!')
        : say('兑换成功，奖励已发放至钱包/背包！', 'Reward exchanged!');
    }
    // The offer is looked up in the book itself and not taken from the page. Both checks stand
    // before `exchangeTokens`, because a refusal must come before any tokens are spent.
    return writeInDeviceBook((book) => {
      const offer = findOffer(book, offerId);
      if (!offer.canExchange) throw new Error(say(`${tokenName}不足或已达兑换上限`, 'Not enough tokens'));
      // The device has no bag, so the tokens would be spent for nothing.
      if (offer.kind !== 'currency')
        throw new Error(say('请先登录后兑换英雄与道具', 'Sign in to exchange for heroes and items'));
      exchangeTokens(book, offer);
      return say(`兑换成功：【${offer.name}】！`, `Exchanged ${translate(offer.name)}!`);
    });
  });
}

export function shareEventLink(): Promise<void> {
  return runClaim(say('分享上报失败', 'Share failed'), async () => {
    // The origin has no path or query, so the link leads to the start page whatever the player has
    // open.
    const link = location.origin;
    // Copying comes before the server call because browsers may allow it only shortly after a
    // click, and waiting for a reply could use up that time.
    const isCopied = await copyTextToClipboard(link);
    // The share is recorded even if copying failed, since the player is then given the address to
    // pass on by hand. If recording fails, the whole action counts as failed, although the link
    // may have been copied.
    if (apiClient.loggedIn) await apiClient.recordEventShare();
    if (!isCopied) return say(`未能复制，请手动分享：${link}`, `Could not copy. Share this address: ${link}`);
    return apiClient.loggedIn
      ? say(
          '已复制分享链接并完成分享任务，现在可以领取奖励！',
          'Share link copied! You can now claim the mission.',
        )
      : say('已复制活动链接', 'Event link copied');
  });
}
