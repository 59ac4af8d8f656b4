import { apiClient } from '#app/account/api-client';
import { API_ERROR_CODES } from '#shared/account/error-codes';
import { errorMessage } from '#ui/language/error-message';
import { say } from '#ui/language/i18n';

export const PASSWORD_CHANGED = () => say('密码已修改，请重新登录', 'Password changed. Sign in again.');
const OTHER_LOGIN = () => errorMessage(API_ERROR_CODES.KICKED_BY_OTHER_LOGIN);
const EXPIRED = () => errorMessage(API_ERROR_CODES.TOKEN_EXPIRED);

/** Reasons that both sockets give for ending a login. */
const SOCKET_REASONS: ReadonlyMap<string, () => string> = new Map([
  ['other_device_login', OTHER_LOGIN],
  ['logout_all', () => say('已退出登录', 'You have been signed out.')],
  ['password_changed', PASSWORD_CHANGED],
  ['reuse_detected', EXPIRED],
]);

/** Either socket may report first that the login has ended. Returns whether this was the reason. */
export function endLoginIfTakenOver(reason: string): boolean {
  if (!SOCKET_REASONS.has(reason)) return false;
  if (apiClient.loggedIn) apiClient.setSession(undefined, 'kicked_by_other_login', reason);
  return true;
}

/** What to tell a player who has not signed out by choice; empty for everybody else. */
export function whyLoginEnded(): string {
  const { lastClearReason, lastClearDetail = '' } = apiClient;
  if (lastClearReason === 'expired') return EXPIRED();
  if (lastClearReason !== 'kicked_by_other_login') return '';
  if (lastClearDetail === 'other_account')
    return say('另一个标签页登录了其他账号', 'Another tab has signed in with a different account.');
  return (SOCKET_REASONS.get(lastClearDetail) ?? OTHER_LOGIN)();
}
