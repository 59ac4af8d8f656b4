/*
 * Tests signing in, guest accounts, recovery, transfer codes and refresh tokens through real
 * clients of one test server. The server, its database and its clock are shared by all tests, so
 * each test uses usernames of its own. Time is moved by setting the server's clock, never by
 * waiting.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterAll, beforeEach, expect, it, vi } from 'vitest';
import { logIn } from '#server/accounts/credentials';
import { startTestServer } from '#server/testing/test-server';

const local = await startTestServer();
const { clock } = local.server;
const PASSWORD = 'cloud-gate-1';
const refusal = (errorName: string) => ({ errorName });

afterAll(() => local.close());
// Some tests move the clock by months or back by a day, so each one starts again from the real
// time.
beforeEach(() => clock.set(Date.now()));

async function registered(username: string) {
  const client = local.client();
  await client.register(username, PASSWORD);
  return client;
}

/** Sets the address directly, because all clients of a test have the same real one. */
const logInFrom = (address: string, username: string) =>
  logIn({ server: local.server, language: 'en', address }, { username, password: PASSWORD });

it('keeps the role and wallet of a guest who binds an account, and lets the guest token lapse', async () => {
  const { client, accountId, role } = await local.player();
  const guestToken = client.device.storage().getItem('qiongsha_guest_v1')!;
  expect((await client.guestLogin()).accountId).toBe(accountId);
  await client.upgrade('wanderer', PASSWORD);
  expect(client).toMatchObject({ hasGuest: false, guestNeedsBinding: false });
  await expect(client.upgrade('another', PASSWORD)).rejects.toMatchObject(refusal('ALREADY_REGISTERED'));

  const elsewhere = local.client();
  // Puts the old guest token on a fresh device. Binding the account has cleared its digest, so it
  // no longer finds an account.
  elsewhere.device.storage().setItem('qiongsha_guest_v1', guestToken);
  await expect(elsewhere.guestLogin()).rejects.toMatchObject(refusal('LOGIN_FAILED'));
  // The different capital letter shows that names are matched without regard to case.
  await elsewhere.login('Wanderer', PASSWORD);
  expect((await elsewhere.roles()).roles).toEqual([role]);
  expect((await elsewhere.assets()).balances.spirit_stone).toBe(12800);
});

it('keeps the key of a guest who was on another device, until the account gets a password there', async () => {
  const { client, accountId } = await local.player();
  const other = local.client();
  const move = async (from: typeof client, to: typeof client) =>
    to.loginTransfer((await from.createTransfer(false)).transferCode);
  await move(client, other);
  // The account returns to the first device, which must still hold its own guest key after the
  // round trip.
  await move(other, client);
  await client.me();
  // After 91 days the session is gone, but the guest key still leads to the same account.
  clock.advance(91 * 86_400_000);
  await expect(client.me()).rejects.toMatchObject(refusal('TOKEN_EXPIRED'));
  expect(client.awaitsAccount).toBe(false);
  expect((await client.guestLogin()).accountId).toBe(accountId);

  await move(client, other);
  await other.upgrade('returner', PASSWORD);
  // Binding the account on the other device does not end this session. After the logout, however,
  // no guest key is left here to return with.
  await client.me();
  await client.logout();
  expect(client).toMatchObject({ hasGuest: false, awaitsAccount: true });
});

it('refuses invalid names and passwords without creating an incomplete account', async () => {
  await registered('taken');
  const count = () => local.server.db.get('SELECT COUNT(*) AS accounts FROM accounts');
  const before = count();
  // Each case breaks one rule: a name that differs only in case, a name of three characters, a
  // password without a digit, and one with a letter and a digit but only two characters.
  for (const [username, password, errorName] of [
    ['TAKEN', PASSWORD, 'USERNAME_TAKEN'],
    ['abc', PASSWORD, 'USERNAME_INVALID'],
    ['fresh', 'onlyletters', 'PASSWORD_WEAK'],
    ['fresh', 'a1', 'PASSWORD_WEAK'],
  ] as const) {
    await expect(local.client().register(username, password)).rejects.toMatchObject({ errorName });
  }
  expect(count()).toEqual(before);
});

it('recovers an account once with its key, also after many wrong passwords, ends its sessions, and stores no secret in plain text', async () => {
  const client = await registered('forgetful');
  const { recoveryKey } = await client.recovery(PASSWORD);
  // Latin-1 maps every byte to one character, so even binary database files can be searched for
  // text.
  const stored = readdirSync(local.dataDir)
    .map((name) => readFileSync(join(local.dataDir, name), 'latin1'))
    .join();
  const { refreshToken } = JSON.parse(client.device.storage().getItem('vantor_rift_session_v2')!);
  // The dashes are only for display and the key is hashed without them, so a leaked key would have
  // to be searched for in that form.
  for (const secret of [PASSWORD, recoveryKey.replaceAll('-', ''), refreshToken])
    expect(stored).not.toContain(secret);

  const other = local.client();
  // Six wrong passwords use up the five free guesses. Recovery still works because guesses at the
  // recovery key are counted separately.
  for (let guess = 0; guess < 6; guess++)
    await expect(other.login('forgetful', 'mistyped-1')).rejects.toThrow();
  await other.recover('forgetful', recoveryKey.toLowerCase(), 'new-secret-2');
  // The new password is strong enough, so the refusal can only come from the key, which was
  // deleted when it was used.
  await expect(other.recover('forgetful', recoveryKey, 'thief-3333')).rejects.toMatchObject(
    refusal('RECOVERY_INVALID'),
  );
  await expect(client.me()).rejects.toMatchObject(refusal('TOKEN_INVALID'));
  expect(client).toMatchObject({ lastClearReason: 'expired', awaitsAccount: true });
  // Succeeds at once despite the wrong guesses from the same address, because the count belongs to
  // the old password hash.
  await other.login('forgetful', 'new-secret-2');
});

it('slows down guessing, also in parallel and after the clock was set back, but not for the owner', async () => {
  const client = await registered('besieged');
  // Freezes the steady clock that the guess limit uses, so that slow hashing cannot use up the
  // waiting time.
  const standing = vi.spyOn(clock, 'steady').mockReturnValue(clock.steady());
  const guesses = Array.from({ length: 8 }, (_, index) =>
    client.login('besieged', `guess-${index}`).catch((error) => error.errorName),
  );
  // Five of the eight guesses are free. The other three arrive while those count as wrong, and are
  // refused.
  expect((await Promise.all(guesses)).filter((name) => name === 'RATE_LIMITED')).toHaveLength(3);
  await logInFrom('192.0.2.7', 'besieged');
  // Setting the wall clock back must neither shorten nor lengthen the wait, which depends on the
  // steady clock.
  clock.set(clock.now() - 24 * 3_600_000);
  await expect(client.login('besieged', PASSWORD)).rejects.toMatchObject(refusal('RATE_LIMITED'));
  standing.mockRestore();
  // The wait after five wrong guesses is exactly five seconds, so the right password is accepted
  // again.
  clock.advance(5000);
  await client.login('besieged', PASSWORD);
});

it('does not delay other players when a single address sends a thousand logins', async () => {
  const { client } = await local.player();
  await registered('patient');
  const answers: string[] = [];
  const flood = Array.from({ length: 1000 }, (_, index) =>
    logInFrom('198.51.100.1', `nobody_${index}`).catch(({ errorName }) => answers.push(errorName)),
  );
  await Promise.all([logInFrom('192.0.2.7', 'patient'), client.me()]);
  const hashed = () => answers.filter((name) => name === 'LOGIN_FAILED').length;
  // When the other player's login is done, at most about half of the flood's 22 hashes may be.
  // This shows that addresses take turns.
  expect(hashed()).toBeLessThan(12);
  await Promise.all(flood);
  // Two hashes run at once and twenty more requests may wait for one address, which makes 22. The
  // other 978 are refused without hashing.
  expect([hashed(), new Set(answers)]).toEqual([22, new Set(['RATE_LIMITED', 'LOGIN_FAILED'])]);
});

it('takes a transfer code once, even if the answer is lost, within five minutes, while its session lasts', async () => {
  const { client, accountId } = await local.player();
  const code = async () => (await client.createTransfer(false)).transferCode;
  const other = local.client();
  const refuses = (typed: string) =>
    expect(other.loginTransfer(typed)).rejects.toMatchObject(refusal('HANDOFF_INVALID'));

  // Creating a second code replaces the first one of the same session.
  const [replaced, good] = [await code(), await code()];
  await refuses(replaced);
  const { fetch: real } = other.device;
  let lost = { requestId: '' };
  // Lets the server handle the request but loses its answer. The real fetch is restored first, so
  // that the client's retry gets through.
  other.device.fetch = async (url, request) => {
    other.device.fetch = real;
    await real(url, request);
    lost = JSON.parse(String(request.body));
    throw new TypeError('Failed to fetch');
  };
  // The added dash shows that a code may be typed in groups.
  expect((await other.loginTransfer(good.replace(/.{4}/, '$&-'))).accountId).toBe(accountId);
  await other.me();
  expect(other.guestNeedsBinding).toBe(true);
  await refuses(good);
  // Knowing the request id of a successful transfer is not enough, because the code must match
  // too.
  const withoutCode = { ...lost, transferCode: replaced };
  await expect(other.request('POST', '/auth/transfer', withoutCode, { auth: false })).rejects.toMatchObject(
    refusal('HANDOFF_INVALID'),
  );
  const late = await code();
  // Exactly five minutes, so a code is already refused at its limit.
  clock.advance(300_000);
  await refuses(late);
  const orphan = await code();
  await client.logout();
  await refuses(orphan);
});

it('accepts a refresh token until its successor is used', async () => {
  const client = local.client();
  const refresh = (refreshToken: string) =>
    client.request<{ refreshToken: string }>(
      'POST',
      '/auth/refresh',
      { refreshToken, deviceClass: 'pc' },
      { auth: false },
    );
  const first = await client.guestLogin();
  // Both calls use the same token and must succeed, as when an answer was lost. Only the first
  // successor is kept.
  const [second] = [await refresh(first.refreshToken), await refresh(first.refreshToken)];
  // Using the successor is what finally invalidates the first token.
  await refresh(second.refreshToken);
  await expect(refresh(first.refreshToken)).rejects.toMatchObject({ status: 401 });
});
