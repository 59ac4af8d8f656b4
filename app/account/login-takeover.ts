import { apiClient } from '#app/account/api-client';

const TAKEOVER_REASONS: ReadonlySet<string> = new Set([
  'other_device_login',
  'logout_all',
  'password_changed',
  'reuse_detected',
]);

/** Either socket may be the first to hear that the login is no longer this page's. Returns whether it was that. */
export function endLoginIfTakenOver(reason: string): boolean {
  if (!TAKEOVER_REASONS.has(reason)) return false;
  apiClient.setSession(undefined, 'kicked_by_other_login');
  return true;
}
