import type { LoginReply } from '#shared/account-api/accounts';
import type { Device } from './device';

export const SESSION_KEY = 'vantor_rift_session_v2';
const LAST_METHOD_KEY = 'qiongsha_last_account_v1';

export interface ApiSession extends LoginReply {
  method: 'account' | 'guest';
}

export function readStoredSession(device: Device): ApiSession | undefined {
  try {
    const stored = JSON.parse(device.storage().getItem(SESSION_KEY) ?? '');
    return holdsTokens(stored) ? sessionFrom(stored, (stored as ApiSession).method) : undefined;
  } catch {
    return undefined;
  }
}

/**
 * Does not delete a stored session that differs from the replaced one, because another page has signed in
 * since.
 */
export function storeSession(
  device: Device,
  session: ApiSession | undefined,
  replaced: ApiSession | undefined,
): void {
  try {
    if (session) {
      device.storage().setItem(SESSION_KEY, JSON.stringify(session));
      device.storage().setItem(LAST_METHOD_KEY, session.method);
    } else if (readStoredSession(device)?.refreshToken === replaced?.refreshToken) {
      device.storage().removeItem(SESSION_KEY);
    }
  } catch {
    // Without storage, the session is lost when the page is closed.
  }
}

/** How the player was last signed in on this device. */
export function readLastMethod(device: Device): ApiSession['method'] | undefined {
  try {
    const stored = device.storage().getItem(LAST_METHOD_KEY);
    return stored === 'account' || stored === 'guest' ? stored : undefined;
  } catch {
    return undefined;
  }
}

export function holdsTokens(record: Partial<LoginReply> | null | undefined): record is LoginReply {
  const fields = [record?.accountId, record?.accessToken, record?.refreshToken];
  return fields.every((field) => typeof field === 'string' && field !== '');
}

export function sessionFrom(
  { accountId, accessToken, refreshToken }: LoginReply,
  method: string,
): ApiSession {
  return { accountId, accessToken, refreshToken, method: method === 'guest' ? 'guest' : 'account' };
}

/** When the token was issued and when it expires, by the server's clock. Empty if it cannot be read. */
export function readTokenTimes(token: string): { issuedAt?: number; expiresAt?: number } {
  const parts = token.split('.');
  if (parts.length !== 3) return {};
  try {
    const { iat, exp } = JSON.parse(atob(parts[1]!.replaceAll('-', '+').replaceAll('_', '/')));
    const timeOf = (seconds: unknown) => (typeof seconds === 'number' ? seconds * 1000 : undefined);
    return { issuedAt: timeOf(iat), expiresAt: timeOf(exp) };
  } catch {
    return {};
  }
}
