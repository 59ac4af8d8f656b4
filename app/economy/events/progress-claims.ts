/*
 * Carries out the claims for tasks, chests, levels, check-in, online gifts and gift codes. Each
 * one wraps its work in an async function that returns a success message and gives it to
 * `runClaim` with a text for failure. Task and check-in claims ask the server when signed in and
 * otherwise apply the shared rules to the device's book. Claiming everything reads the due ids
 * from the events store twice, so its second round depends on the store having been updated by the
 * first.
 */
import { setBalances } from '#app/account/account-model';
import { apiClient } from '#app/account/api-client';
import { claimOnlineTier, formatRewardList, redeemCode } from '#app/economy/gift-claims';
import { showFailure } from '#app/shell/shell-model';
import { CHECK_IN_ACTIVITY, checkIn } from '#shared/economy/events/check-in';
import { claimableIds, claimFromBoard } from '#shared/economy/events/task-board';
import { translate } from '#shared/text/translate';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';
import { writeInDeviceBook } from './device-book';
import { runClaim, useEvents } from './events-model';

/** Claims the reward of a task, a level or a chest. */
export function claimProgressReward(id: string): Promise<void> {
  // The id is passed twice: as the only reward to claim, and as the reward that this run belongs
  // to. Claiming everything names no single reward.
  return claimInTurn([id], id);
}

/** Claimed tasks fill chests, which are claimed afterwards. */
export async function claimAllProgressRewards(): Promise<void> {
  // The first list is kept so that the second round takes only what has become due since. A reward
  // whose claim failed is still due, and would otherwise be tried and reported again.
  const due = dueRewards();
  await claimInTurn(due);
  const filled = dueRewards().filter((id) => !due.includes(id));
  // An empty list would make `claimInTurn` say that there is nothing to claim, which is right for
  // the first round but not after it.
  if (filled.length > 0) await claimInTurn(filled);
}

/**
 * Reads the store at each call, because the second round needs the later state of the board.
 */
const dueRewards = () => claimableIds(useEvents.getState().board ?? {});

export function claimDailyCheckIn(): Promise<void> {
  const claim = async () => {
    if (apiClient.loggedIn) {
      const { day, reward } = await apiClient.dailyCheckIn();
      return say(
        `第 ${day} 日签到成功：获得 ${reward.name}！`,
        `Day ${day} check-in: ${translate(reward.name)}`,
      );
    }
    // The device's book is changed before the kind is looked at, so the check-in counts either
    // way. A reward other than currency is only named, as something that an account would get.
    const { kind, name } = writeInDeviceBook(checkIn);
    if (kind !== 'currency')
      return say(
        `每日签到成功（+${CHECK_IN_ACTIVITY} 日活跃）！登录账号签到，还可获得 ${name}`,
        `Checked in! With an account, you would also get ${translate(name)}`,
      );
    return say(
      `每日签到成功：获得 ${name}（+${CHECK_IN_ACTIVITY} 日活跃）！`,
      `Check-in claimed: ${translate(name)}!`,
    );
  };
  return runClaim(say('今日已完成签到', 'Already checked in'), claim, 'check_in');
}

export function claimOnlineGiftTier(tierId: string): Promise<void> {
  const claim = async () => {
    const labels = formatRewardList((await claimOnlineTier(tierId)).rewards, say('、', ', '));
    return say(`在线福利领取成功：${labels}`, `Online gift claimed: ${labels}`);
  };
  return runClaim(say('在线时长不足或已领取', 'Claim failed'), claim, tierId);
}

export async function redeemEnteredCode(typed: string, onRedeemed?: () => void): Promise<void> {
  // Blank input ends here, before `runClaim`, so it brings up no message.
  if (!typed.trim()) return;
  // The callback runs only after the code has been accepted. A rejected code skips it, and the
  // caller can leave the typed text in place.
  await runClaim(say('礼包码无效或已领取', 'Invalid code'), async () => {
    const { code, rewards } = await redeemCode(typed.trim());
    const labels = formatRewardList(rewards, say('、', ', '));
    onRedeemed?.();
    return say(`口令【${code}】兑换成功：${labels}`, `Redeemed ${code}: ${labels}`);
  });
}

/** Each claim shows its own message. If some fail, the others are still claimed. */
function claimInTurn(ids: readonly string[], rewardId?: string): Promise<void> {
  const failure = say('领取失败', 'Claim failed');
  const claim = async () => {
    if (ids.length === 0)
      return say('当前暂无可一键领取的活跃奖励，快去参与对局提升活跃度吧！', 'No claimable rewards yet.');
    // One at a time, so that balances are set in the order of the claims and those of the last
    // reply remain.
    for (const id of ids) {
      // The second handler turns a failure into its own message, so the loop goes on: if the
      // second of three ids fails, the third is still claimed.
      await claimOne(id).then(
        () => showToast(say('奖励已成功入账！', 'Reward claimed!')),
        (error) => showFailure(error, failure),
      );
    }
    // The messages have been shown one by one, so there is no closing message to return.
    return undefined;
  };
  return runClaim(failure, claim, rewardId);
}

async function claimOne(id: string): Promise<void> {
  if (apiClient.loggedIn) setBalances((await apiClient.claimTask(id)).balances);
  else writeInDeviceBook((book) => claimFromBoard(book, id));
}
