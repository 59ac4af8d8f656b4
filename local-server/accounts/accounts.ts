/*
 * Creates and reads the rows of the accounts table. An account starts as a guest with only an id,
 * a level and a creation time. Credentials are added later by other code, and an account counts as
 * a guest for as long as its username is null.
 */
import { randomInt } from 'node:crypto';
import type { AccountRecord } from '#shared/account-api/accounts';
import { dateText, type Server } from '../frame/server';

/**
 * Account level from which ranked drafts are available, so that nobody has to earn it on a private server.
 */
const STARTING_LEVEL = 15;

export interface AccountRow {
  id: string;
  username: string | null;
  password_hash: string | null;
  recovery_hash: string | null;
  guest_digest: string | null;
  level: number;
  exp: number;
  created_at: number;
}

/** Creates a guest without credentials and returns its id. */
export function createAccount(server: Server): string {
  // Ids have ten digits, from 1000000000 to 9999999999, since the upper bound is exclusive. If an
  // id is taken, the insert is ignored and changes no row, so the loop draws another.
  for (;;) {
    const id = String(randomInt(1e9, 1e10));
    const sql = 'INSERT OR IGNORE INTO accounts (id, level, created_at) VALUES (?, ?, ?)';
    if (server.db.run(sql, id, STARTING_LEVEL, server.clock.now())) return id;
  }
}

export function accountRow({ db }: Server, accountId: string): AccountRow {
  // Callers must pass the id of an existing account, because the assertion hides a missing row
  // from the type checker.
  return db.get<AccountRow>('SELECT * FROM accounts WHERE id = ?', accountId)!;
}

export function findByUsername({ db }: Server, username: string): AccountRow | undefined {
  return db.get<AccountRow>('SELECT * FROM accounts WHERE username = ?', username);
}

export function readAccount(server: Server, accountId: string): AccountRecord {
  const row = accountRow(server, accountId);
  return {
    accountId,
    username: row.username,
    email: null,
    phone: null,
    level: row.level,
    exp: row.exp,
    createdAt: dateText(row.created_at),
    isGuest: row.username === null,
    legacyGuest: false,
    wechatLinked: false,
    hasRecoveryKey: row.recovery_hash !== null,
  };
}

export function levelOf({ db }: Server, accountId: string): number {
  return db.get<{ level: number }>('SELECT level FROM accounts WHERE id = ?', accountId)!.level;
}
