import type { ApiErrorName } from '#shared/account/error-codes';
import type { AccountAssets } from '#shared/account-api/wallet';
import { CURRENCIES } from '#shared/economy/currencies';
import type { RewardGrant } from '#shared/economy/reward-grants';
import { refuse } from '../frame/refusal';
import type { Server } from '../frame/server';
import { amountHeld, type HoldingKind, readBalances } from './holdings';

/** Something that is either owned or not. With `forMs`, it is granted or extended for a limited time. */
export interface Unlock {
  type: Exclude<HoldingKind, RewardGrant['type']>;
  id: string;
  forMs?: number;
}

export interface LedgerEntry {
  accountId: string;
  /** Explains the entry in the ledger, for example "store:rename_card". */
  reason: string;
  /**
   * Set for things that can only be claimed once: a key that is unique within the account, and the refusal of
   * a second claim.
   */
  once?: { key: string; refusal: ApiErrorName };
  spend?: readonly RewardGrant[];
  grant?: readonly (RewardGrant | Unlock)[];
}

/**
 * The only function that changes balances, bags and collections: completely or not at all, and with a
 * ledger entry stating the reason.
 */
export function applyLedger(server: Server, entry: LedgerEntry): AccountAssets['balances'] {
  const { accountId, reason, once, spend = [], grant = [] } = entry;
  return server.db.transaction(() => {
    if (once && wasClaimed(server, accountId, once.key)) refuse(once.refusal);
    for (const cost of spend) take(server, accountId, cost);
    for (const gain of grant) {
      if ('amount' in gain) add(server, accountId, gain);
      else unlock(server, accountId, gain);
    }
    server.db.run(
      'INSERT INTO ledger (account_id, at, reason, once_key, spent, granted) VALUES (?, ?, ?, ?, ?, ?)',
      accountId,
      server.clock.now(),
      reason,
      once?.key ?? null,
      JSON.stringify(spend),
      JSON.stringify(grant),
    );
    return readBalances(server, accountId);
  });
}

export function wasClaimed({ db }: Server, accountId: string, onceKey: string): boolean {
  return (
    db.get('SELECT 1 FROM ledger WHERE account_id = ? AND once_key = ?', accountId, onceKey) !== undefined
  );
}

function take(server: Server, accountId: string, cost: RewardGrant): void {
  const need = amountOf(cost);
  const have = amountHeld(server, accountId, { type: cost.type, id: idOf(cost) });
  if (have < need) {
    if (cost.type === 'item') refuse('ITEM_NOT_OWNED');
    const { nameZh, nameEn } = CURRENCIES[cost.currency];
    refuse('INSUFFICIENT_BALANCE', { currency: { zh: nameZh, en: nameEn }, need, have });
  }
  const sql = 'UPDATE holdings SET amount = amount - ? WHERE account_id = ? AND kind = ? AND id = ?';
  server.db.run(sql, need, accountId, cost.type, idOf(cost));
}

function add({ db }: Server, accountId: string, gain: RewardGrant): void {
  const sql =
    'INSERT INTO holdings VALUES (?, ?, ?, ?, NULL) ON CONFLICT DO UPDATE SET amount = amount + excluded.amount';
  db.run(sql, accountId, gain.type, idOf(gain), amountOf(gain));
}

/**
 * Trial periods are added up. Permanent ownership is never shortened: if either end is missing, so is the
 * result.
 */
function unlock({ db, clock }: Server, accountId: string, { type, id, forMs }: Unlock): void {
  db.run(
    `INSERT INTO holdings VALUES (?1, ?2, ?3, 1, ?4 + ?5)
     ON CONFLICT DO UPDATE SET expires_at = MAX(expires_at, ?4) + ?5`,
    accountId,
    type,
    id,
    clock.now(),
    forMs ?? null,
  );
}

function idOf(grant: RewardGrant): string {
  return grant.type === 'currency' ? grant.currency : grant.id;
}

function amountOf({ amount }: RewardGrant): number {
  if (!Number.isSafeInteger(amount) || amount < 0)
    throw new Error(`A ledger amount must be whole, not ${amount}.`);
  return amount;
}
