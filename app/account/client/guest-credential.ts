import { GUEST_TOKEN_FORM } from '#shared/account-api/accounts';
import { say } from '#ui/language/i18n';
import type { Device } from './device';

export const GUEST_KEY = 'qiongsha_guest_v1';
const OWNER_KEY = 'qiongsha_guest_owner_v1';
const FORMER_KEY = 'qiongsha_former_guests_v1';
const MOST_FORMER_GUESTS = 5;

/** The token with which this device signs in as its guest, and the id of the guest's account. */
export interface GuestCredential {
  token?: string;
  owner?: string;
}

/** Returns an empty credential if the storage cannot be read. */
export function peekGuestCredential(device: Device): GuestCredential {
  try {
    return readGuestCredential(device);
  } catch {
    return {};
  }
}

/**
 * The credential for signing in. An empty one allows creating a new guest, because the new token can be
 * stored.
 */
export function usableGuestCredential(device: Device): GuestCredential {
  let credential: GuestCredential;
  try {
    credential = readGuestCredential(device);
    if (!credential.token) probeGuestStorage(device);
  } catch {
    fail(
      '无法保存游客进度，请允许本地存储或使用账号登录',
      "Guest progress can't be saved. Allow local storage, or sign in with an account.",
    );
  }
  const { token, owner } = credential;
  if (!token && owner) {
    fail(
      '本机游客凭据缺失，请用账号或换机码登录',
      "This device's guest key is missing. Sign in with an account or a transfer code.",
    );
  }
  if (token && !GUEST_TOKEN_FORM.test(token)) {
    fail(
      '本机游客凭据损坏，请用账号或换机码登录',
      "This device's guest key is damaged. Sign in with an account or a transfer code.",
    );
  }
  return credential;
}

export function bindGuestCredential(device: Device, accountId?: string, guestToken?: string): void {
  if (!accountId || !guestToken || !GUEST_TOKEN_FORM.test(guestToken))
    fail('游客凭据无效', "The guest key isn't valid.");
  const { token = guestToken, owner = accountId } = peekGuestCredential(device);
  if (token !== guestToken || owner !== accountId) {
    fail(
      '设备已有其他游客，请先绑定账号',
      'This device already holds another guest. Set a password for that one first.',
    );
  }
  try {
    device.storage().setItem(GUEST_KEY, guestToken);
    device.storage().setItem(OWNER_KEY, accountId);
  } catch {
    // Reading the value back shows whether it was stored.
  }
  const kept = peekGuestCredential(device);
  if (kept.token !== guestToken || kept.owner !== accountId) {
    fail('无法保存游客凭据，请使用账号登录', "The guest key can't be saved. Sign in with an account.");
  }
}

export function probeGuestStorage(device: Device): void {
  const storage = device.storage();
  const [key, probe] = [`${GUEST_KEY}:test`, '0'.repeat(64)];
  try {
    storage.setItem(key, probe);
    if (storage.getItem(key) !== probe) fail('无法保存游客进度', "Guest progress can't be saved.");
  } finally {
    storage.removeItem(key);
  }
}

/**
 * The token is kept among those of earlier guests: the server may only have run with other data for a while, or may
 * later be restored to a state in which the guest had no password yet.
 */
export function forgetGuestCredential(device: Device): void {
  const { token } = peekGuestCredential(device);
  // First, so that a full storage has room for the token.
  removeKeys(device, [GUEST_KEY, OWNER_KEY]);
  try {
    const former = readFormerGuests(device).filter((other) => other !== token);
    if (token) device.storage().setItem(FORMER_KEY, [token, ...former].slice(0, MOST_FORMER_GUESTS).join());
  } catch {
    // Storage that cannot be accessed keeps nothing.
  }
}

/** For devices that others use, too. */
export function forgetAllGuests(device: Device): void {
  removeKeys(device, [GUEST_KEY, OWNER_KEY, FORMER_KEY]);
}

/** The tokens of earlier guests, latest first. */
export function readFormerGuests(device: Device): string[] {
  const tokens = device.storage().getItem(FORMER_KEY)?.split(',') ?? [];
  return tokens.filter((token) => GUEST_TOKEN_FORM.test(token));
}

/**
 * The server does not know the device's guest: its data was deleted, or the guest has been bound to an
 * account.
 */
export class UnknownGuestError extends Error {
  readonly errorName = 'LOGIN_FAILED';

  constructor() {
    super(
      say(
        '本服务器不认识这台设备的游客。若已绑定账号，请用账号登录；否则可以重新开始。',
        "This server doesn't know this device's guest. If you set a password for it, sign in; otherwise start over.",
      ),
    );
  }
}

/** Throws an error with a message for the player. */
export function fail(zh: string, en: string): never {
  throw new Error(say(zh, en));
}

function readGuestCredential(device: Device): GuestCredential {
  const storage = device.storage();
  return { token: storage.getItem(GUEST_KEY) || undefined, owner: storage.getItem(OWNER_KEY) || undefined };
}

function removeKeys(device: Device, keys: readonly string[]): void {
  try {
    for (const key of keys) device.storage().removeItem(key);
  } catch {
    // Storage that cannot be accessed contains nothing to delete.
  }
}
