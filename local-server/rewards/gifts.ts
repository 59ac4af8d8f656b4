/*
 * Pays gifts for time spent online and for gift codes. Both follow one path: find the gift, refuse
 * if it isn't due, then let the ledger grant it under a key that can be used once. The same keys
 * tell which gifts an account has already claimed, so no separate list of claims is kept.
 */
import type { GiftCodeRedemption, OnlineGiftClaim } from '#shared/account-api/rewards';
import { economyDayKey } from '#shared/economy/economy-day';
import { findGiftCode, GIFT_CODE_TABLE } from '#shared/economy/gift-codes';
import { ONLINE_TIME_GIFTS, type OnlineGiftTiers, onlineGiftTiersOf } from '#shared/economy/online-gifts';
import { refuse } from '../frame/refusal';
import type { Call } from '../frame/subject';
import { applyLedger, wasClaimed } from '../wallet/ledger';

export const GIFT_TABLES = `
  CREATE TABLE online_days (
    account_id TEXT PRIMARY KEY REFERENCES accounts,
    day_key TEXT NOT NULL,
    started_at INTEGER NOT NULL
  );
`;

/**
 * The day is part of the key, so a tier can be claimed again on the next day. A gift code's key
 * has no day and therefore works once per account for good.
 */
const onlineKey = (dayKey: string, tierId: string) => `online:${dayKey}:${tierId}`;
const codeKey = (code: string) => `code:${code}`;

/** The first request of a day starts counting the time online. */
export function readOnlineRewards({ server, accountId }: Call): OnlineGiftTiers {
  const now = server.clock.now();
  const dayKey = economyDayKey(now);
  const sql = 'SELECT started_at FROM online_days WHERE account_id = ? AND day_key = ?';
  const day = server.db.get<{ started_at: number }>(sql, accountId, dayKey);
  // The account is the primary key, so a new day overwrites the row of the previous one. Later
  // requests on the same day find the row and keep its start.
  if (!day) server.db.run('INSERT OR REPLACE INTO online_days VALUES (?, ?, ?)', accountId, dayKey, now);
  const claimedOnlineIds = ONLINE_TIME_GIFTS.map(({ id }) => id).filter((id) =>
    wasClaimed(server, accountId, onlineKey(dayKey, id)),
  );
  return onlineGiftTiersOf({ dayKey, sessionStartAt: day?.started_at ?? now, claimedOnlineIds }, now);
}

export function claimOnlineReward(call: Call, { tierId }: { tierId: string }): OnlineGiftClaim {
  // If this is the first request of the day, it starts the count itself, and the tiers are judged
  // at zero time online.
  const { todayKey, tiers } = readOnlineRewards(call);
  const { reached, rewards } = tiers.find(({ id }) => id === tierId) ?? refuse('NOT_FOUND');
  if (!reached) refuse('TASK_NOT_COMPLETE');
  const once = { key: onlineKey(todayKey, tierId), refusal: 'TASK_CLAIMED' } as const;
  const balances = applyLedger(call.server, {
    accountId: call.accountId,
    reason: tierId,
    once,
    grant: rewards,
  });
  return { rewards, balances, onlineRewards: readOnlineRewards(call) };
}

export function readRedeemedCodes({ server, accountId }: Call): string[] {
  return GIFT_CODE_TABLE.map(({ code }) => code).filter((code) =>
    wasClaimed(server, accountId, codeKey(code)),
  );
}

export function redeemGiftCode(call: Call, request: { code: string }): GiftCodeRedemption {
  // The key uses the code from the table, not the text that was sent, so different spellings of
  // one code can't pay twice.
  const { code, titleZh, titleEn, rewards } = findGiftCode(request.code) ?? refuse('GIFT_CODE_INVALID');
  const once = { key: codeKey(code), refusal: 'GIFT_CODE_REDEEMED' } as const;
  const balances = applyLedger(call.server, {
    accountId: call.accountId,
    reason: once.key,
    once,
    grant: rewards,
  });
  return { code, titleZh, titleEn, rewards, balances, redeemedCodes: readRedeemedCodes(call) };
}
