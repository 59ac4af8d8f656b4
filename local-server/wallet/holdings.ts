/*
 * Reads what an account holds, without changing it. The other readers build on `holdingsOf`, so
 * they agree on what counts as held: a positive amount that has not expired.
 */
import type { AccountAssets } from '#shared/account-api/wallet';
import { dateText, type Server } from '../frame/server';

/** Boosts are temporary effects of cards. */
export type HoldingKind = 'currency' | 'item' | 'hero' | 'skin' | 'rune' | 'title' | 'boost';

/**
 * `expires_at` is in milliseconds on the server's clock; null means permanent.
 */
interface Holding {
  id: string;
  amount: number;
  expires_at: number | null;
}

export function readAssets(server: Server, accountId: string): AccountAssets {
  const held = (kind: HoldingKind) => holdingsOf(server, accountId, kind);
  // Permanent things get undefined, which JSON leaves out of the reply.
  const endOf = ({ expires_at }: Holding) => (expires_at === null ? undefined : dateText(expires_at));
  return {
    balances: readBalances(server, accountId),
    heroes: held('hero').map((hero) => ({ heroId: hero.id, expiresAt: endOf(hero) })),
    skins: held('skin').map((skin) => ({ skinId: skin.id, expiresAt: endOf(skin) })),
    runes: held('rune').map((rune) => rune.id),
    items: held('item').map((item) => ({ itemId: item.id, quantity: item.amount })),
  };
}

export function readBalances(server: Server, accountId: string): AccountAssets['balances'] {
  const held = holdingsOf(server, accountId, 'currency').map(({ id, amount }) => [id, amount]);
  // The zeros come first, so a currency without a row shows 0 and a held one replaces it.
  return { spirit_stone: 0, jade: 0, coupon: 0, ...Object.fromEntries(held) };
}

/** 1 for a hero, skin, rune or title that is owned or on trial. */
export function amountHeld(
  server: Server,
  accountId: string,
  { type, id }: { type: HoldingKind; id: string },
): number {
  return holdingsOf(server, accountId, type).find((holding) => holding.id === id)?.amount ?? 0;
}

/** Items on trial can still be obtained permanently. */
export function ownsForGood(
  server: Server,
  accountId: string,
  { type, id }: { type: HoldingKind; id: string },
): boolean {
  // A row on trial has a number here and does not count.
  return holdingsOf(server, accountId, type).some((held) => held.id === id && held.expires_at === null);
}

/** Does not include used up or expired items. */
export function holdingsOf({ db, clock }: Server, accountId: string, kind: HoldingKind): Holding[] {
  // The end itself is excluded: what expires at 60000 is already gone at 60000. Ordering by rowid
  // keeps the order of first receipt, since a later gain updates the same row.
  return db.all<Holding>(
    `SELECT id, amount, expires_at FROM holdings
     WHERE account_id = ? AND kind = ? AND amount > 0 AND (expires_at IS NULL OR expires_at > ?) ORDER BY rowid`,
    accountId,
    kind,
    clock.now(),
  );
}
