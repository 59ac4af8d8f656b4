/*
 * Declares the wallet's tables and its `assets` operation, which takes no input and reads the
 * holdings of the asking account.
 */
import type { WALLET_OPERATIONS } from '#shared/account-api/wallet';
import { NOTHING } from '../frame/shapes';
import type { Handlers, Subject } from '../frame/subject';
import { readAssets } from './holdings';
import { SETTLED_TABLES } from './settled-requests';

/**
 * The primary key of `holdings` lets a repeated gain update its row. In `ledger`, a once key is
 * unique per account, while entries with a null key may repeat freely.
 */
const TABLES = `
  CREATE TABLE holdings (
    account_id TEXT NOT NULL REFERENCES accounts,
    kind TEXT NOT NULL,
    id TEXT NOT NULL,
    amount INTEGER NOT NULL CHECK (amount >= 0),
    expires_at INTEGER,
    PRIMARY KEY (account_id, kind, id)
  );
  CREATE TABLE ledger (
    id INTEGER PRIMARY KEY,
    account_id TEXT NOT NULL REFERENCES accounts,
    at INTEGER NOT NULL,
    reason TEXT NOT NULL,
    once_key TEXT,
    spent TEXT NOT NULL,
    granted TEXT NOT NULL,
    UNIQUE (account_id, once_key)
  );
`;

const handlers: Handlers<typeof WALLET_OPERATIONS> = {
  assets: { shape: NOTHING, answer: ({ server, accountId }) => readAssets(server, accountId) },
};

export const WALLET = { name: 'wallet', migrations: [TABLES, SETTLED_TABLES], handlers } satisfies Subject;
