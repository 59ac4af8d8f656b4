/*
 * Hands out the rewards for videos in two steps: a ticket is issued for an offer and then claimed,
 * with the same conditions checked both times. A claim is paid through the ledger and noted in
 * `video_claims`, from which the daily limits and cooldowns are worked out. The number of claims
 * today also opens chests, and a settled match opens a bonus for a limited time. Tickets live in
 * the server's state, claims and bonuses in the database.
 */
import { randomUUID } from 'node:crypto';
import type { AdRewardStatus, AdSessionTicket } from '#shared/account-api/rewards';
import {
  AD_MILESTONES,
  AD_REWARD_OFFERS,
  type AdRewardOffer,
  MATCH_BONUS_OFFER_ID,
} from '#shared/economy/ad-offers';
import { DAY_MS, economyDayKey, economyDayStart } from '#shared/economy/economy-day';
import { refuse } from '../frame/refusal';
import type { Server } from '../frame/server';
import type { Call } from '../frame/subject';
import { holdingsOf, readBalances } from '../wallet/holdings';
import { applyLedger, type Unlock, wasClaimed } from '../wallet/ledger';

/* No videos are shown here: only the holder of an ad-free pass gets their rewards. */

export const VIDEO_TABLES = `
  CREATE TABLE video_claims (account_id TEXT NOT NULL REFERENCES accounts, offer_id TEXT NOT NULL, at INTEGER NOT NULL);
  CREATE INDEX video_claims_of_account ON video_claims (account_id, offer_id, at);
  CREATE TABLE match_bonuses (account_id TEXT PRIMARY KEY REFERENCES accounts, match_id TEXT NOT NULL, until INTEGER NOT NULL);
`;

/** Granted for a limited time (`forMs`) by using its card. */
export const AD_FREE_PASS: Unlock = { type: 'boost', id: 'ad_free' };

const MATCH_BONUS_MS = 3_600_000;

/**
 * What the server remembers beyond the ticket it sends: the offer and match are taken from here
 * when claiming, so the client can't change them in between.
 */
interface Ticket extends AdSessionTicket {
  offer: AdRewardOffer;
  matchId: string | undefined;
}

/** The keys are account ids. A new ticket replaces the previous one. */
const createTickets = () => new Map<string, Ticket>();

/** Called for each player of a match that has just been settled. */
export function offerMatchBonus({ db, clock }: Server, accountId: string, matchId: string): void {
  // There is one row per account, so a newer match replaces the bonus of an earlier one, even if
  // that was not claimed.
  db.run(
    'INSERT OR REPLACE INTO match_bonuses VALUES (?, ?, ?)',
    accountId,
    matchId,
    clock.now() + MATCH_BONUS_MS,
  );
}

export function readVideoStatus(call: Call): AdRewardStatus {
  const { server, accountId } = call;
  const pass = passOf(call);
  const matchId = bonusMatchOf(call);
  const placements = AD_REWARD_OFFERS.map((offer) => {
    const { id, dailyLimit, rewards } = offer;
    const left = allowanceOf(call, offer);
    const isOpen =
      left.remainingToday > 0 &&
      left.cooldownRemainingSec === 0 &&
      (id !== MATCH_BONUS_OFFER_ID || matchId !== undefined);
    return { id, dailyLimit, rewards, ...left, paused: false, canWatch: isOpen && pass !== undefined };
  });
  // Adds up the claims of today over all offers. An offer with a limit of 3 and 1 remaining
  // contributes 2, and none contributes more than its limit.
  const totalToday = placements.reduce(
    (sum, { dailyLimit, remainingToday }) => sum + dailyLimit - remainingToday,
    0,
  );
  return {
    balances: readBalances(server, accountId),
    placements,
    totalToday,
    wechatReady: false,
    adFreeActive: pass !== undefined,
    adFreeUntil: pass?.expires_at ?? undefined,
    matchId,
    milestones: AD_MILESTONES.map((chest) => ({
      ...chest,
      reached: totalToday >= chest.target,
      claimed: wasClaimed(server, accountId, chestKey(server, chest.target)),
    })),
  };
}

export function issueTicket(
  call: Call,
  { placementId, matchId }: { placementId: string; matchId?: string },
): AdSessionTicket {
  const offer = AD_REWARD_OFFERS.find(({ id }) => id === placementId) ?? refuse('NOT_FOUND');
  requireClaimable(call, { offer, matchId });
  const ticket = { skipAd: true, sessionId: randomUUID(), adToken: randomUUID(), provider: 'ad_free_pass' };
  // Only the last ticket of an account is valid. The offer and match are stored but not returned.
  call.server.state(createTickets).set(call.accountId, { ...ticket, offer, matchId });
  return ticket;
}

export function claimTicket(
  call: Call,
  { sessionId, adToken }: Omit<AdSessionTicket, 'skipAd'>,
): AdRewardStatus {
  const { server, accountId } = call;
  const ticket = server.state(createTickets).get(accountId);
  // Without a ticket, `sessionId` is undefined here and differs from the one sent, so this refuses
  // too.
  if (ticket?.sessionId !== sessionId || ticket.adToken !== adToken) refuse('AD_SESSION_INVALID');
  // Checked again because things may have changed since the ticket was issued: the pass or bonus
  // may have run out, or another claim used up the limit.
  requireClaimable(call, ticket);
  const { id, rewards } = ticket.offer;
  // A bonus is keyed by its match, so a second ticket for the same match pays nothing. For other
  // offers the key is the ticket itself, which makes each ticket good for one payment.
  const key = id === MATCH_BONUS_OFFER_ID ? matchKey(ticket.matchId) : `video:${sessionId}`;
  applyLedger(server, {
    accountId,
    reason: `video:${id}`,
    once: { key, refusal: 'AD_SESSION_INVALID' },
    grant: rewards,
  });
  // Comes after the ledger, so a refused claim neither counts towards the daily limit nor starts a
  // cooldown.
  server.db.run('INSERT INTO video_claims VALUES (?, ?, ?)', accountId, id, server.clock.now());
  return { ...readVideoStatus(call), rewards };
}

export function claimVideoChest(call: Call, { target }: { target: number }): AdRewardStatus {
  const { server, accountId } = call;
  const { reached, rewards } =
    readVideoStatus(call).milestones.find((chest) => chest.target === target) ?? refuse('NOT_FOUND');
  if (!reached) refuse('TASK_NOT_COMPLETE');
  const once = { key: chestKey(server, target), refusal: 'TASK_CLAIMED' } as const;
  applyLedger(server, { accountId, reason: `video-chest:${target}`, once, grant: rewards });
  return { ...readVideoStatus(call), rewards };
}

/**
 * The order decides which refusal the player sees: the pass first, then the daily limit, the
 * cooldown and finally the match.
 */
function requireClaimable(call: Call, { offer, matchId }: Pick<Ticket, 'offer' | 'matchId'>): void {
  if (!passOf(call)) refuse('WECHAT_UNAVAILABLE');
  const { remainingToday, cooldownRemainingSec } = allowanceOf(call, offer);
  if (remainingToday === 0) refuse('AD_DAILY_LIMIT', { limit: offer.dailyLimit });
  if (cooldownRemainingSec > 0) refuse('AD_COOLDOWN', { seconds: cooldownRemainingSec });
  if (offer.id === MATCH_BONUS_OFFER_ID && (!matchId || matchId !== bonusMatchOf(call)))
    refuse('AD_SESSION_INVALID');
}

function allowanceOf({ server, accountId }: Call, { id, dailyLimit, cooldownSec }: AdRewardOffer) {
  const now = server.clock.now();
  const dayStart = economyDayStart(now);
  const { today, last } = server.db.get<{ today: number; last: number | null }>(
    // If the clock has been set back, claims in the future are ignored, so that nobody has to wait.
    `SELECT COUNT(*) FILTER (WHERE at >= ? AND at < ?) AS today, MAX(at) FILTER (WHERE at <= ?) AS last
     FROM video_claims WHERE account_id = ? AND offer_id = ?`,
    ...[dayStart, dayStart + DAY_MS, now, accountId, id],
  )!;
  // With a cooldown of 120 seconds and a claim 30.5 seconds ago, 89.5 remain, rounded up to 90, so
  // it never shows 0 too early. Without an earlier claim, `last` is null and counts as 1970, which
  // leaves no cooldown.
  return {
    remainingToday: Math.max(0, dailyLimit - today),
    cooldownRemainingSec: Math.max(0, Math.ceil(cooldownSec - (now - (last ?? 0)) / 1000)),
  };
}

function passOf({ server, accountId }: Call) {
  return holdingsOf(server, accountId, AD_FREE_PASS.type).find(({ id }) => id === AD_FREE_PASS.id);
}

function bonusMatchOf({ server, accountId }: Call): string | undefined {
  const sql = 'SELECT match_id FROM match_bonuses WHERE account_id = ? AND until > ?';
  const matchId = server.db.get<{ match_id: string }>(sql, accountId, server.clock.now())?.match_id;
  // Without a current bonus the key ends in "undefined", but both branches then give undefined. A
  // bonus already claimed is hidden although its row remains.
  return wasClaimed(server, accountId, matchKey(matchId)) ? undefined : matchId;
}

function matchKey(matchId: string | undefined): string {
  return `match-bonus:${matchId}`;
}

/**
 * The day in the key lets each chest be claimed once a day. The status and the claim both build it
 * here, so they agree on what was claimed.
 */
function chestKey({ clock }: Server, target: number): string {
  return `video-chest:${economyDayKey(clock.now())}:${target}`;
}
