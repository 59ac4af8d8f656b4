/*
 * Describes the requests about accounts and sessions as data: an operation pairs a verb and path
 * with the type of its reply and, where it takes arguments, a function that turns them into named
 * fields. Nothing is sent from here; `address` later distributes the fields over path, query and
 * body. Signing in yields a `LoginReply`, whose refresh token feeds the session's own operations
 * until it ends.
 */
import { allow, get, post, repeatable, settledOnce } from './operation';

export interface AccountRecord {
  accountId: string;
  /** None for a guest. */
  username: string | null;
  email: string | null;
  phone: string | null;
  level: number;
  /** Experience gathered toward the next level. */
  exp: number;
  createdAt: string;
  isGuest: boolean;
  /** A guest account created before guest tokens existed; a device may still be given a token for it. */
  legacyGuest: boolean;
  wechatLinked: boolean;
  hasRecoveryKey: boolean;
}

export interface LoginReply {
  accountId: string;
  accessToken: string;
  /**
   * Goes back as the only credential in `refreshTokens` and `endSession`, so it has to be kept
   * along with the access token.
   */
  refreshToken: string;
}

export interface DeviceFields {
  deviceClass: 'mobile' | 'pc';
  /**
   * If undefined, `address` drops it, so the request has no such field at all.
   */
  deviceId?: string;
}

export interface NameVerdict {
  valid: boolean;
  messageZh: string;
  messageEn: string;
}

export interface PlayTimeStatus {
  canPlay: boolean;
  noticeZh: string;
  noticeEn: string;
}

/**
 * Exactly 64 lowercase hex digits, which is 32 bytes; uppercase digits or a 63rd as the last one
 * fail. Without the `g` flag, repeated tests keep no position between them.
 */
export const GUEST_TOKEN_FORM = /^[0-9a-f]{64}$/;

/** Sent by the client's session itself, never by screens. */
export const SESSION_OPERATIONS = {
  refreshTokens: allow(
    'open',
    post(
      '/auth/refresh',
      (request: DeviceFields & { refreshToken: string }) => request,
    ).answers<LoginReply>(),
  ),
  enterAsGuest: allow(
    'open',
    repeatable(
      post(
        '/auth/guest',
        (request: DeviceFields & { locale: string; guestToken?: string }) => request,
      ).answers<LoginReply & { guestToken?: string }>(),
    ),
  ),
  retainGuest: post('/account/guest/retain').answers<{ accountId: string; guestToken: string }>(),
  endSession: allow('open', post('/auth/logout', (refreshToken: string) => ({ refreshToken })).answers()),
};

/**
 * The parameter names become the field names in the body, so renaming one changes what login,
 * register and upgrade send.
 */
const credentials = (username: string, password: string) => ({ username, password });

/**
 * Whatever carries a password or key is a POST, which keeps it in the body and out of the URL.
 * `checkName` is a GET, so its fields become a query such as `/names/check?kind=role&name=abc`.
 */
export const ACCOUNT_OPERATIONS = {
  me: get('/account').answers<{ account: AccountRecord }>(),
  login: allow('sign-in', post('/auth/login', credentials).answers<LoginReply>()),
  register: allow('sign-in', post('/auth/register', credentials).answers<LoginReply>()),
  loginTransfer: allow(
    'sign-in',
    settledOnce(post('/auth/transfer', (transferCode: string) => ({ transferCode })).answers<LoginReply>()),
  ),
  upgrade: post('/account/upgrade', credentials).answers(),
  checkName: allow(
    'open',
    get('/names/check', (kind: 'username' | 'role', name: string) => ({ kind, name })).answers<NameVerdict>(),
  ),
  recovery: settledOnce(
    post('/account/recovery-key', (password: string) => ({ password })).answers<{ recoveryKey: string }>(),
  ),
  recover: allow(
    'open',
    post('/auth/recover', (username: string, recoveryKey: string, newPassword: string) => ({
      username,
      recoveryKey,
      newPassword,
    })).answers(),
  ),
  changePassword: settledOnce(
    post('/account/password', (oldPassword: string, newPassword: string) => ({
      oldPassword,
      newPassword,
    })).answers(),
  ),
  createTransfer: post('/account/transfer-code', (forMiniGame: boolean, password?: string) => ({
    forMiniGame,
    password,
  })).answers<{ transferCode: string; expiresIn: number }>(),
  antiAddictionStatus: get('/account/play-time').answers<{ antiAddiction: PlayTimeStatus }>(),
};
