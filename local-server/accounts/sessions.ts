import { randomUUID } from 'node:crypto';
import { EventEmitter } from 'node:events';
import type { LoginReply } from '#shared/account-api/accounts';
import { refuse } from '../frame/refusal';
import type { Server } from '../frame/server';
import type { Caller } from '../frame/subject';
import { readAccessToken, signAccessToken } from './access-tokens';
import { digestToken, randomToken } from './secrets';

/** Sent by the sockets to their clients. */
export type SessionEndReason = 'logout_all' | 'password_changed';

/** A session ends if it has not been refreshed for this long. */
const IDLE_LIFETIME_MS = 90 * 24 * 60 * 60 * 1000;

const createEndings = () => new EventEmitter().setMaxListeners(0);

export function openSession(server: Server, accountId: string): LoginReply {
  const sessionId = randomUUID();
  const now = server.clock.now();
  return server.db.transaction(() => {
    server.db.run(
      'DELETE FROM sessions WHERE account_id = ? AND refreshed_at < ?',
      accountId,
      now - IDLE_LIFETIME_MS,
    );
    server.db.run('INSERT INTO sessions VALUES (?, ?, ?)', sessionId, accountId, now);
    return issueTokens(server, { accountId, sessionId }, 0);
  });
}

/**
 * A refresh token only becomes invalid when one of its successors is used. Clients that never received the
 * reply, or two pages refreshing at once, therefore keep a valid one.
 */
export function refreshSession(server: Server, refreshToken: string): LoginReply {
  const { db, clock } = server;
  const found = findByRefreshToken(server, refreshToken) ?? refuse('TOKEN_INVALID');
  if (found.refreshedAt < clock.now() - IDLE_LIFETIME_MS) refuse('TOKEN_EXPIRED');
  db.run(
    'DELETE FROM refresh_tokens WHERE session_id = ? AND generation < ?',
    found.sessionId,
    found.generation,
  );
  db.run('UPDATE sessions SET refreshed_at = ? WHERE id = ?', clock.now(), found.sessionId);
  return issueTokens(server, found, found.generation + 1);
}

/**
 * Returns the owner of an access token. Refuses forged and expired tokens, and those of sessions that have
 * ended.
 */
export function authenticate(server: Server, accessToken: string): Caller {
  const caller = readAccessToken(server, accessToken);
  if (!server.db.get('SELECT 1 FROM sessions WHERE id = ?', caller.sessionId)) refuse('TOKEN_INVALID');
  return caller;
}

export function signOut(server: Server, refreshToken: string): void {
  const found = findByRefreshToken(server, refreshToken);
  if (found) endSession(server, found.sessionId, 'logout_all');
}

/**
 * Called after a password change. The current session can be excluded, so that its page receives the reply
 * before it signs out.
 */
export function endOtherSessions(
  server: Server,
  { accountId, sessionId = '' }: { accountId: string; sessionId?: string },
): void {
  const sql = 'SELECT id FROM sessions WHERE account_id = ? AND id != ?';
  for (const { id } of server.db.all<{ id: string }>(sql, accountId, sessionId))
    endSession(server, id, 'password_changed');
}

/** Returns a function that stops this. */
export function onSessionEnd(
  server: Server,
  sessionId: string,
  listener: (reason: SessionEndReason) => void,
) {
  const endings = server.state(createEndings).once(sessionId, listener);
  return () => void endings.off(sessionId, listener);
}

function endSession(server: Server, sessionId: string, reason: SessionEndReason): void {
  server.db.run('DELETE FROM sessions WHERE id = ?', sessionId);
  server.db.afterCommit(() => server.state(createEndings).emit(sessionId, reason));
}

function issueTokens(server: Server, caller: Caller, generation: number): LoginReply {
  const refreshToken = randomToken();
  server.db.run(
    'INSERT INTO refresh_tokens VALUES (?, ?, ?)',
    digestToken(refreshToken),
    caller.sessionId,
    generation,
  );
  return { accountId: caller.accountId, accessToken: signAccessToken(server, caller), refreshToken };
}

function findByRefreshToken({ db }: Server, refreshToken: string) {
  return db.get<Caller & { generation: number; refreshedAt: number }>(
    `SELECT account_id AS accountId, session_id AS sessionId, generation, refreshed_at AS refreshedAt
     FROM refresh_tokens JOIN sessions ON sessions.id = session_id WHERE digest = ?`,
    digestToken(refreshToken),
  );
}
