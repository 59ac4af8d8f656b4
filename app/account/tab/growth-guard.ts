/*
 * Asks the server about the account's play restrictions and tells the result in a single toast.
 */
import { apiClient } from '#app/account/api-client';
import { orNothing } from '#app/account/api-error';
import { say } from '#ui/language/i18n';

/** Shows whether the restrictions for minors allow the account to play. */
export async function showGrowthGuardStatus(onToast: (text: string) => void): Promise<void> {
  if (!apiClient.loggedIn)
    return onToast(say('请先登录后查询防沉迷与成长守护状态', 'Sign in to check guard status'));
  const reply = await orNothing(apiClient.antiAddictionStatus());
  // Without an answer the status is reported as unknown, so a failed request is not taken for
  // permission to play.
  if (!reply)
    return onToast(
      say(
        '成长守护状态查询失败（状态未知），请稍后重试',
        'Unable to verify guard status (unknown). Please retry.',
      ),
    );
  const { canPlay, noticeZh, noticeEn } = reply.antiAddiction;
  onToast((canPlay ? '' : say('【当前受限】', '[Blocked] ')) + say(noticeZh, noticeEn));
}
