/*
 * Loads an account's tallies into a `RewardBook` and saves them again after a change. Rewards that
 * the book pays go through the ledger, with the book's key as the reason.
 */
import { RewardBook, type Tally } from '#shared/economy/events/reward-book';
import { refuse } from '../frame/refusal';
import type { Call } from '../frame/subject';
import { applyLedger } from '../wallet/ledger';

export const BOOK_TABLES = `
  CREATE TABLE reward_books (account_id TEXT PRIMARY KEY REFERENCES accounts, tallies TEXT NOT NULL);
`;

export type Owner = Pick<Call, 'server' | 'accountId'>;

/** For reading only. */
export function openBook(owner: Owner): RewardBook {
  const { server, accountId } = owner;
  const { level, tallies } = server.db.get<{ level: number; tallies: string | null }>(
    'SELECT level, tallies FROM accounts LEFT JOIN reward_books ON account_id = id WHERE id = ?',
    accountId,
  )!;
  const book = new RewardBook({
    now: server.clock.now(),
    level,
    tallies: new Map<string, Tally>(JSON.parse(tallies ?? '[]')),
    pay: (key, grant) => applyLedger(server, { accountId, reason: key, grant }),
    refuse,
  });
  if (book.isCorrected) store(owner, book);
  return book;
}

export function writeInBook<Result>(owner: Owner, write: (book: RewardBook) => Result): Result {
  // The whole row is replaced at the end, so `write` must not call `writeInBook` for the same
  // account: the outer store would overwrite the inner changes. If `write` throws, its changes to
  // the tallies are not stored.
  const book = openBook(owner);
  const result = write(book);
  store(owner, book);
  return result;
}

function store({ server, accountId }: Owner, { keeper }: RewardBook): void {
  const tallies = JSON.stringify([...keeper.tallies]);
  server.db.run('INSERT OR REPLACE INTO reward_books VALUES (?, ?)', accountId, tallies);
}
