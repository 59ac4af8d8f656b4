import { DAY_MS, economyDayStart } from '#shared/economy/economy-day';
import type { Server } from '../frame/server';
import { readBalances } from './holdings';

export const SETTLED_TABLES = `
  CREATE TABLE settled_requests (
    account_id TEXT NOT NULL REFERENCES accounts,
    request_id TEXT NOT NULL,
    at INTEGER NOT NULL,
    reply TEXT NOT NULL,
    PRIMARY KEY (account_id, request_id)
  );
`;

const MAX_ID_LENGTH = 64;
/** For so long, a page asks again by itself. One press just before the new day must not count for both days. */
const REPEATED_FOR_MS = 20_000;
/** By then, a request that its sender has given up can no longer arrive. */
const SECRET_KEPT_MS = 10 * 60_000;

/** By account and request. Replies that take time to make may hold a key, so they are never written to the disk. */
const createUnstoredReplies = () => new Map<string, Promise<object>>();

/**
 * Answers a payment. If it is repeated because the reply was lost, the first reply is returned with the current
 * balances, and nothing is paid again.
 */
export function settleOnce<Reply extends object>(
  { server, accountId, isDaily = false }: { server: Server; accountId: string; isDaily?: boolean },
  requestId: unknown,
  answer: () => Reply,
): Reply | Promise<object> {
  if (typeof requestId !== 'string' || requestId.length > MAX_ID_LENGTH) return answer();
  const { db, clock } = server;
  const now = clock.now();
  const settled = db.get<{ reply: string }>(
    'SELECT reply FROM settled_requests WHERE account_id = ? AND request_id = ? AND at >= ?',
    accountId,
    requestId,
    isDaily ? Math.min(economyDayStart(now), now - REPEATED_FOR_MS) : 0,
  );
  if (settled) {
    const reply: Reply = JSON.parse(settled.reply);
    return 'balances' in reply ? { ...reply, balances: readBalances(server, accountId) } : reply;
  }
  const unstored = server.state(createUnstoredReplies);
  const key = `${accountId} ${requestId}`;
  const known = unstored.get(key);
  if (known) return known;
  const reply = answer();
  if (reply instanceof Promise) {
    const forget = () => unstored.delete(key);
    unstored.set(key, reply);
    reply.then(() => setTimeout(forget, SECRET_KEPT_MS).unref(), forget);
    return reply;
  }
  db.run('DELETE FROM settled_requests WHERE account_id = ? AND at < ?', accountId, now - DAY_MS);
  const sql = 'INSERT OR REPLACE INTO settled_requests VALUES (?, ?, ?, ?)';
  db.run(sql, accountId, requestId, now, JSON.stringify(reply));
  return reply;
}
