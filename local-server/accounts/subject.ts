/*
 * Joins the account features into one subject: their tables, and a shape and an answer for each
 * operation. The answers mostly pass the checked input on to the imported functions, which do the
 * work. In the tables, refresh tokens and transfer codes belong to a session and are declared to
 * disappear with its row, so whoever deletes a session need not remove them separately.
 */
import * as v from 'valibot';
import {
  type ACCOUNT_OPERATIONS,
  GUEST_TOKEN_FORM,
  type SESSION_OPERATIONS,
} from '#shared/account-api/accounts';
import { refuse } from '../frame/refusal';
import { NOTHING, text } from '../frame/shapes';
import type { Handlers, Subject } from '../frame/subject';
import { loadSigningKey } from './access-tokens';
import { readAccount } from './accounts';
import {
  changePassword,
  createRecoveryKey,
  enterAsGuest,
  logIn,
  recoverAccount,
  register,
  upgradeGuest,
} from './credentials';
import { checkName } from './name-check';
import { refreshSession, signOut } from './sessions';
import { createTransferCode, redeemTransferCode } from './transfer-codes';

/**
 * The columns of sessions, refresh_tokens and transfer_codes must keep their order, because rows
 * are inserted there without column names. NOCASE makes names that differ only in the case of
 * ASCII letters count as the same. UNIQUE still allows any number of accounts without a username
 * or guest digest, since NULLs do not collide.
 */
const TABLES = `
  CREATE TABLE accounts (
    id TEXT PRIMARY KEY,
    username TEXT UNIQUE COLLATE NOCASE,
    password_hash TEXT,
    recovery_hash TEXT,
    guest_digest TEXT UNIQUE,
    level INTEGER NOT NULL,
    exp INTEGER NOT NULL DEFAULT 0,
    created_at INTEGER NOT NULL
  );
  CREATE TABLE sessions (
    id TEXT PRIMARY KEY,
    account_id TEXT NOT NULL REFERENCES accounts,
    refreshed_at INTEGER NOT NULL
  );
  CREATE INDEX sessions_of_account ON sessions (account_id);
  CREATE TABLE refresh_tokens (
    digest TEXT PRIMARY KEY,
    session_id TEXT NOT NULL REFERENCES sessions ON DELETE CASCADE,
    generation INTEGER NOT NULL
  );
  CREATE INDEX refresh_tokens_of_session ON refresh_tokens (session_id);
  CREATE TABLE transfer_codes (
    account_id TEXT PRIMARY KEY REFERENCES accounts,
    session_id TEXT NOT NULL REFERENCES sessions ON DELETE CASCADE,
    digest TEXT NOT NULL UNIQUE,
    expires_at INTEGER NOT NULL
  );
  CREATE TABLE signing_key (id INTEGER PRIMARY KEY, secret TEXT NOT NULL);
`;

/** Longer than any valid value, so that the field's own check decides. */
const TYPED = text(128);
const CREDENTIALS = v.object({ username: TYPED, password: TYPED });
const DEVICE = { deviceClass: v.picklist(['mobile', 'pc']), deviceId: v.optional(TYPED) };

/**
 * Functions that take the call and the whole input in this order are named directly; the others
 * are wrapped to pick out what they need.
 */
const handlers: Handlers<typeof SESSION_OPERATIONS & typeof ACCOUNT_OPERATIONS> = {
  refreshTokens: {
    shape: v.object({ ...DEVICE, refreshToken: TYPED }),
    // The refresh token alone leads to the session and its account, so nothing else is needed from
    // the call.
    answer: ({ server }, { refreshToken }) => refreshSession(server, refreshToken),
  },
  enterAsGuest: {
    shape: v.object({
      ...DEVICE,
      locale: TYPED,
      guestToken: v.optional(v.pipe(v.string(), v.regex(GUEST_TOKEN_FORM))),
    }),
    // An omitted guestToken arrives as undefined, whereas one of the wrong form already fails the
    // shape.
    answer: ({ server }, { guestToken }) => enterAsGuest(server, guestToken),
  },
  // Only guests created before guest tokens existed need this, and this server never had any.
  retainGuest: { shape: NOTHING, answer: () => refuse('FORBIDDEN') },
  endSession: {
    shape: v.object({ refreshToken: TYPED }),
    // An unknown token is ignored instead of refused, so signing out a second time succeeds as
    // well.
    answer: ({ server }, { refreshToken }) => signOut(server, refreshToken),
  },
  me: { shape: NOTHING, answer: ({ server, accountId }) => ({ account: readAccount(server, accountId) }) },
  login: { shape: CREDENTIALS, answer: logIn },
  register: { shape: CREDENTIALS, answer: register },
  loginTransfer: {
    shape: v.object({ transferCode: TYPED }),
    answer: (call, { transferCode }) => redeemTransferCode(call, transferCode),
  },
  upgrade: { shape: CREDENTIALS, answer: upgradeGuest },
  checkName: {
    shape: v.object({ kind: v.picklist(['username', 'role']), name: TYPED }),
    answer: ({ server }, { kind, name }) => checkName(server, kind, name),
  },
  recovery: {
    shape: v.object({ password: TYPED }),
    answer: async (call, { password }) => ({ recoveryKey: await createRecoveryKey(call, password) }),
  },
  recover: {
    shape: v.object({ username: TYPED, recoveryKey: TYPED, newPassword: TYPED }),
    answer: recoverAccount,
  },
  changePassword: {
    shape: v.object({ oldPassword: TYPED, newPassword: TYPED }),
    answer: changePassword,
  },
  createTransfer: {
    shape: v.object({ forMiniGame: v.boolean(), password: v.optional(TYPED) }),
    // The refusal comes before a code is created, so a code that the account already has stays
    // valid.
    answer: (call, { forMiniGame }) =>
      forMiniGame ? refuse('WECHAT_UNAVAILABLE') : createTransferCode(call),
  },
  antiAddictionStatus: {
    shape: NOTHING,
    // The reply is fixed and depends on neither the account nor the time.
    answer: () => ({
      antiAddiction: {
        canPlay: true,
        noticeZh: '本机服务器不核验年龄，也不限制游戏时长。请合理安排时间。',
        noticeEn: 'The local server checks no ages and limits no play time. Please take breaks.',
      },
    }),
  },
};

export const ACCOUNTS = {
  name: 'accounts',
  migrations: [TABLES],
  handlers,
  // Asks for the signing key when the subject starts, before any operation needs it. The void
  // drops the key, so that start returns nothing.
  start: (server) => void server.state(loadSigningKey),
} satisfies Subject;
