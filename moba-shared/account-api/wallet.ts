import type { CurrencyId } from '../economy/currencies';
import { get } from './operation';

/** Everything an account owns. A hero or skin with an expiry date is a trial. */
export interface AccountAssets {
  balances: Record<CurrencyId, number>;
  heroes: { heroId: string; expiresAt?: string }[];
  skins: { skinId: string; expiresAt?: string }[];
  runes: string[];
  items: { itemId: string; quantity: number }[];
}

/** Trials have an expiry date; everything else is permanent. */
export function isForGood({ expiresAt }: { expiresAt?: string }): boolean {
  return !expiresAt;
}

export const WALLET_OPERATIONS = {
  assets: get('/assets').answers<AccountAssets>(),
};
