/** When a lost battle connection is tried again, and when not. */

const FIRST_DELAY_MS = 500;
const LONGEST_DELAY_MS = 5000;
const GROWTH = 1.75;
/** A connection that only fell silent is worth a quick try. */
const FAST_DELAY_MS = 350;

/** Failed attempts before the transport rests until the network or the page comes back. */
export const MAX_RECONNECT_ATTEMPTS = 35;
/** A wake-up counts as at most so many failed attempts. */
export const ATTEMPTS_AFTER_WAKE_UP = 2;

/** Growing delays, each spread a little so that a server's clients do not return all at once. */
export function reconnectDelayMs(attempts: number, fast: boolean): number {
  const grown = Math.min(LONGEST_DELAY_MS, FIRST_DELAY_MS * GROWTH ** Math.min(5, attempts));
  return Math.round((fast ? FAST_DELAY_MS : grown) * (0.85 + 0.3 * Math.random()));
}

/** The server ends a session for good with these close codes. */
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
