import { apiClient } from '#app/account/api-client';

const TAKEOVER_REASONS: ReadonlySet<string> = new Set([
  'other_device_login',
  'logout_all',
  'password_changed',
  'reuse_detected',
]);

/**
 * Handles a sign-in on another device, which either socket may report first. Returns whether this was the
 * reason.
 */
export function endLoginIfTakenOver(reason: string): boolean {
  if (!TAKEOVER_REASONS.has(reason)) return false;
  apiClient.setSession(undefined, 'kicked_by_other_login');
  return true;
}
