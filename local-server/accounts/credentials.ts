import type { ApiErrorName } from '#shared/account/error-codes';
import type { LoginReply } from '#shared/account-api/accounts';
import { refuse } from '../frame/refusal';
import type { Server } from '../frame/server';
import type { Call } from '../frame/subject';
import { type AccountRow, accountRow, createAccount, findByUsername } from './accounts';
import { limitedGuess } from './guess-limit';
import { digestToken, hashSecret, matchesSecret, plainCode, randomCode, randomToken } from './secrets';
import { endOtherSessions, openSession } from './sessions';

const RECOVERY_KEY_LENGTH = 24;

interface Credentials {
  username: string;
  password: string;
}

export function enterAsGuest(server: Server, guestToken?: string): LoginReply & { guestToken?: string } {
  if (guestToken) {
    const guest = server.db.get<AccountRow>(
      'SELECT * FROM accounts WHERE guest_digest = ?',
      digestToken(guestToken),
    );
    return openSession(server, guest?.id ?? refuse('LOGIN_FAILED'));
  }
  const accountId = createAccount(server);
  const newToken = randomToken();
  server.db.run('UPDATE accounts SET guest_digest = ? WHERE id = ?', digestToken(newToken), accountId);
  return { ...openSession(server, accountId), guestToken: newToken };
}

export async function register(server: Server, { username, password }: Credentials): Promise<LoginReply> {
  const passwordHash = await hashNewPassword(password);
  return server.db.transaction(() => {
    const accountId = createAccount(server);
    nameAccount(server, accountId, { username, passwordHash });
    return openSession(server, accountId);
  });
}

/** The guest keeps all it has; its guest token stops working. */
export async function upgradeGuest(server: Server, accountId: string, { username, password }: Credentials) {
  const passwordHash = await hashNewPassword(password);
  if (accountRow(server, accountId).username !== null) refuse('ALREADY_REGISTERED');
  nameAccount(server, accountId, { username, passwordHash });
}

export async function logIn(server: Server, { username, password }: Credentials): Promise<LoginReply> {
  const account = await prove(server, username, { secret: password, against: 'password_hash' });
  return openSession(server, account.id);
}

export async function changePassword(
  { server, accountId, sessionId }: Call,
  change: { oldPassword: string; newPassword: string },
) {
  const passwordHash = await hashNewPassword(change.newPassword);
  await confirmPassword(server, accountId, change.oldPassword);
  replacePassword(server, { accountId, sessionId }, passwordHash);
}

export async function createRecoveryKey(
  server: Server,
  accountId: string,
  password: string,
): Promise<string> {
  const key = randomCode(RECOVERY_KEY_LENGTH);
  const keyHash = await hashSecret(key);
  await confirmPassword(server, accountId, password);
  server.db.run('UPDATE accounts SET recovery_hash = ? WHERE id = ?', keyHash, accountId);
  return key.replace(/.{4}(?=.)/g, '$&-');
}

export async function recoverAccount(
  server: Server,
  request: { username: string; recoveryKey: string; newPassword: string },
) {
  const passwordHash = await hashNewPassword(request.newPassword);
  const account = await prove(server, request.username, {
    secret: plainCode(request.recoveryKey),
    against: 'recovery_hash',
  });
  replacePassword(server, { accountId: account.id }, passwordHash);
}

/** Why an account can't be called so, if it can't. */
export function usernameFault(
  server: Server,
  username: string,
): Extract<ApiErrorName, `USERNAME_${string}`> | undefined {
  if (!/^\w{4,20}$/.test(username)) return 'USERNAME_INVALID';
  return findByUsername(server, username) && 'USERNAME_TAKEN';
}

function nameAccount(
  server: Server,
  accountId: string,
  { username, passwordHash }: { username: string; passwordHash: string },
) {
  const fault = usernameFault(server, username);
  if (fault) refuse(fault);
  const sql = 'UPDATE accounts SET username = ?, password_hash = ?, guest_digest = NULL WHERE id = ?';
  server.db.run(sql, username, passwordHash, accountId);
}

/** Whoever knew the old password or held the old recovery key is out. */
function replacePassword(
  server: Server,
  setter: { accountId: string; sessionId?: string },
  passwordHash: string,
): void {
  const { accountId } = setter;
  server.db.transaction(() => {
    server.db.run(
      'UPDATE accounts SET password_hash = ?, recovery_hash = NULL WHERE id = ?',
      passwordHash,
      accountId,
    );
    endOtherSessions(server, setter);
  });
}

function hashNewPassword(password: string): Promise<string> {
  const strong =
    password.length >= 8 && password.length <= 64 && /[a-z]/i.test(password) && /\d/.test(password);
  return strong ? hashSecret(password) : refuse('PASSWORD_WEAK');
}

function confirmPassword(server: Server, accountId: string, password: string): Promise<AccountRow> {
  const username = accountRow(server, accountId).username ?? refuse('FORBIDDEN');
  return prove(server, username, { secret: password, against: 'password_hash' });
}

/** The account whose secret this is. Callers act on it before their next `await`. */
async function prove(
  server: Server,
  username: string,
  { secret, against }: { secret: string; against: 'password_hash' | 'recovery_hash' },
): Promise<AccountRow> {
  const proved = await limitedGuess(server, `${against}:${username.toLowerCase()}`, async () => {
    const hash = findByUsername(server, username)?.[against];
    if (!(await matchesSecret(secret, hash))) return undefined;
    // The secret may have been replaced while it was hashed.
    const account = findByUsername(server, username);
    return account?.[against] === hash ? account : undefined;
  });
  return proved ?? refuse(against === 'password_hash' ? 'LOGIN_FAILED' : 'RECOVERY_INVALID');
}
