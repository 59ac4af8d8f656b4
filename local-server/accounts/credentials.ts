/*
 * Handles every way to prove or change who owns an account: guest token, password and recovery
 * key. Checks that need a secret go through prove, which limits guesses and also hashes a
 * replacement secret if there is one. Hashing takes time and lets other requests run, so whatever
 * was checked before it is checked again afterwards, right before writing. Functions that sign
 * someone in end by opening a session, while replacing a password ends sessions.
 */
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
  // Without a token, a new guest is created. An unknown token is refused instead, so that a player
  // with an outdated one does not silently get an empty account.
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
  // The only time the token leaves the server in plain form, since the database keeps just its
  // digest.
  return { ...openSession(server, accountId), guestToken: newToken };
}

export async function register(call: Call<'sign-in'>, wish: Credentials): Promise<LoginReply> {
  const { server } = call;
  const passwordHash = await hashFor(call, wish);
  // Hashing is done before, because the transaction runs synchronously. If the name was taken in
  // the meantime, the refusal also undoes the new account.
  return server.db.transaction(() => {
    const accountId = createAccount(server);
    nameAccount(server, accountId, { username: wish.username, passwordHash });
    return openSession(server, accountId);
  });
}

/** The guest keeps everything; its guest token becomes invalid. */
export async function upgradeGuest(call: Call, wish: Credentials): Promise<void> {
  const { server, accountId } = call;
  requireGuest(call);
  const passwordHash = await hashFor(call, wish);
  // Another request may have bound the same guest while the password was being hashed. Without
  // this second check, it would overwrite that name and password.
  requireGuest(call);
  nameAccount(server, accountId, { username: wish.username, passwordHash });
}

export async function logIn(call: Call<'sign-in'>, { username, password }: Credentials): Promise<LoginReply> {
  const { accountId } = await prove(call, username, { secret: password, against: 'password_hash' });
  return openSession(call.server, accountId);
}

export async function changePassword(call: Call, change: { oldPassword: string; newPassword: string }) {
  // Comes before the old password is checked, so a weak new password costs neither a guess nor a
  // hash.
  requireStrength(change.newPassword);
  const { newHash } = await confirmPassword(call, change.oldPassword, change.newPassword);
  replacePassword(call, newHash);
}

export async function createRecoveryKey(call: Call, password: string): Promise<string> {
  const key = randomCode(RECOVERY_KEY_LENGTH);
  const { accountId, newHash } = await confirmPassword(call, password, key);
  call.server.db.run('UPDATE accounts SET recovery_hash = ? WHERE id = ?', newHash, accountId);
  // Inserts a dash after every four characters except at the end, so 24 characters become six
  // groups. The stored hash is of the key without dashes, which is why recoverAccount passes the
  // typed key through plainCode.
  return key.replace(/.{4}(?=.)/g, '$&-');
}

export async function recoverAccount(
  call: Call<'sign-in'>,
  request: { username: string; recoveryKey: string; newPassword: string },
) {
  requireStrength(request.newPassword);
  const { accountId, newHash } = await prove(call, request.username, {
    secret: plainCode(request.recoveryKey),
    against: 'recovery_hash',
    successor: request.newPassword,
  });
  // Passes no session, since the caller is not signed in and has none to keep. changePassword
  // passes its call, which names the current one.
  replacePassword({ server: call.server, accountId }, newHash);
}

/** The reason why a username is not allowed, or undefined. */
export function usernameFault(
  server: Server,
  username: string,
): Extract<ApiErrorName, `USERNAME_${string}`> | undefined {
  // Allows 4 to 20 ASCII letters, digits and underscores. Names of any other form are refused
  // before the database is asked.
  if (!/^\w{4,20}$/.test(username)) return 'USERNAME_INVALID';
  return findByUsername(server, username) && 'USERNAME_TAKEN';
}

function requireGuest({ server, accountId }: Call): void {
  if (accountRow(server, accountId).username !== null) refuse('ALREADY_REGISTERED');
}

function requireFreeUsername(server: Server, username: string): void {
  const fault = usernameFault(server, username);
  if (fault) refuse(fault);
}

function requireStrength(password: string): void {
  const isStrong =
    password.length >= 8 && password.length <= 64 && /[a-z]/i.test(password) && /\d/.test(password);
  if (!isStrong) refuse('PASSWORD_WEAK');
}

/**
 * Performs all cheap checks before hashing the password. The name may be taken in the meantime, so callers
 * must check it again.
 */
function hashFor(call: Call<'sign-in'>, { username, password }: Credentials): Promise<string> {
  requireFreeUsername(call.server, username);
  requireStrength(password);
  return hashSecret(call, password);
}

function nameAccount(
  server: Server,
  accountId: string,
  { username, passwordHash }: { username: string; passwordHash: string },
) {
  // Nothing is awaited between this check and the update, so no other request can take the name in
  // between.
  requireFreeUsername(server, username);
  const sql = 'UPDATE accounts SET username = ?, password_hash = ?, guest_digest = NULL WHERE id = ?';
  server.db.run(sql, username, passwordHash, accountId);
}

/** Ends access for everyone who knew the old password or recovery key. */
function replacePassword(
  setter: { server: Server; accountId: string; sessionId?: string },
  passwordHash: string,
): void {
  const { server, accountId } = setter;
  // The new password and the end of the sessions belong together. The recovery key is deleted too,
  // so the player has to create a new one.
  server.db.transaction(() => {
    server.db.run(
      'UPDATE accounts SET password_hash = ?, recovery_hash = NULL WHERE id = ?',
      passwordHash,
      accountId,
    );
    endOtherSessions(server, setter);
  });
}

function confirmPassword(call: Call, password: string, successor: string) {
  // A guest has no username and no password to confirm, and is refused before a guess is counted.
  const username = accountRow(call.server, call.accountId).username ?? refuse('FORBIDDEN');
  return prove(call, username, { secret: password, against: 'password_hash', successor });
}

/**
 * Finds the account to which a secret belongs. If it is correct, also hashes the new secret. Callers must
 * use the result before their next `await`.
 */
async function prove(
  call: Call<'sign-in'>,
  username: string,
  claim: { secret: string; against: 'password_hash' | 'recovery_hash'; successor?: string },
): Promise<{ accountId: string; newHash: string }> {
  const { secret, against, successor } = claim;
  // Reads the row anew at each call, so that the state before and after hashing can be compared.
  const read = () => findByUsername(call.server, username);
  // Wrong guesses at an old password don't delay the new one.
  const target = `${against} ${username.toLowerCase()} ${read()?.[against]}`;
  const proved = await limitedGuess(call, target, async () => {
    const account = read();
    // The comparison runs before the check for a missing account, so an unknown name takes the
    // same path as a wrong password and ends in the same refusal.
    if (!(await matchesSecret(call, secret, account?.[against])) || !account) return undefined;
    // Only a correct secret gets this far, so wrong guesses never cost a second hash.
    const newHash = successor === undefined ? '' : await hashSecret(call, successor);
    // The secret may have been replaced while it was being hashed.
    return read()?.[against] === account[against] ? { accountId: account.id, newHash } : undefined;
  });
  return proved ?? refuse(against === 'password_hash' ? 'LOGIN_FAILED' : 'RECOVERY_INVALID');
}
