import { STARTER_HERO_IDS } from '#shared/economy/hero-offers';
import { FIRST_PLAYER_TITLE } from '#shared/economy/player-titles';
import { coupons, gold, jade } from '#shared/economy/reward-grants';
import type { Server } from '../frame/server';
import { applyLedger, type LedgerEntry, wasClaimed } from './ledger';

const WELCOME_GIFT: LedgerEntry['grant'] = [
  gold(12800),
  jade(480),
  coupons(1680),
  { type: 'title', id: FIRST_PLAYER_TITLE },
  ...STARTER_HERO_IDS.map((id) => ({ type: 'hero' as const, id })),
];

/** Comes with the first role of an account, since the wallet is shared by all its roles. */
export function giveWelcomeGift(server: Server, accountId: string): void {
  const once = { key: 'welcome', refusal: 'ALREADY_OWNED' } as const;
  if (wasClaimed(server, accountId, once.key)) return;
  applyLedger(server, { accountId, reason: 'welcome', once, grant: WELCOME_GIFT });
}
