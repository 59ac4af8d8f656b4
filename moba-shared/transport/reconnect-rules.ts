/** When to reconnect a lost battle connection. */

const FIRST_DELAY_MS = 500;
const LONGEST_DELAY_MS = 5000;
const GROWTH = 1.75;
/** Delay if the connection was only silent. */
const FAST_DELAY_MS = 350;

/**
 * Number of failed attempts after which the transport waits until the network or page becomes active again.
 */
export const MAX_RECONNECT_ATTEMPTS = 35;
/** After becoming active again, at most this many failed attempts are counted. */
export const ATTEMPTS_AFTER_WAKE_UP = 2;

/** Increasing delays with a random part, so that not all clients return at the same time. */
export function reconnectDelayMs(attempts: number, fast: boolean): number {
  const grown = Math.min(LONGEST_DELAY_MS, FIRST_DELAY_MS * GROWTH ** Math.min(5, attempts));
  return Math.round((fast ? FAST_DELAY_MS : grown) * (0.85 + 0.3 * Math.random()));
}

/** Close codes with which the server ends a session permanently. */
export function isFinalCloseCode(code: number | undefined): boolean {
  return code === 4018 || code === 4019;
}

const FINAL_ERRORS: ReadonlySet<string> = new Set([
  'not_in_match',
  'replaced',
  'other_device_login',
  'logout_all',
  'password_changed',
  'reuse_detected',
  'anti_addiction_blocked',
  'tribunal_sanction',
]);

export function isFinalError(code: string): boolean {
  return FINAL_ERRORS.has(code) || code.startsWith('anticheat_');
}
