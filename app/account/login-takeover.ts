import { apiClient } from '#app/account/api-client';
import { API_ERROR_CODES } from '#shared/account/error-codes';
import { errorMessage } from '#ui/language/error-message';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';

export const PASSWORD_CHANGED = () => say('密码已修改，请重新登录', 'Password changed. Sign in again.');

/** Why a server ends a login, and what the player is told. */
const ENDINGS: ReadonlyMap<string, () => string> = new Map([
  ['other_device_login', () => errorMessage(API_ERROR_CODES.KICKED_BY_OTHER_LOGIN)],
  ['logout_all', () => say('已退出登录', 'You have been signed out.')],
  ['password_changed', PASSWORD_CHANGED],
  ['reuse_detected', () => errorMessage(API_ERROR_CODES.TOKEN_EXPIRED)],
]);

/** Either socket may report first that the login has ended. Returns whether this was the reason. */
export function endLoginIfTakenOver(reason: string): boolean {
  const words = ENDINGS.get(reason);
  if (!words) return false;
  if (apiClient.loggedIn) {
    apiClient.setSession(undefined, 'kicked_by_other_login');
    // Shown last, because the way back to the start screen removes earlier messages.
    showToast(words(), { tone: 'cinnabar' });
  }
  return true;
}
