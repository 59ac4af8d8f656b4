import type { CurrencyId } from '../economy/currencies';
import { get } from './operation';

/** All that an account owns. A hero or skin with an end is on trial. */
export interface AccountAssets {
  balances: Record<CurrencyId, number>;
  heroes: { heroId: string; expiresAt?: string }[];
  skins: { skinId: string; expiresAt?: string }[];
  runes: string[];
  items: { itemId: string; quantity: number }[];
}

/** What is only on trial has an end. */
export function isForGood({ expiresAt }: { expiresAt?: string }): boolean {
  return !expiresAt;
}

export const WALLET_OPERATIONS = {
  assets: get('/assets').answers<AccountAssets>(),
};
