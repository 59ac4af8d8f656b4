import { DAY_MS } from '#shared/economy/economy-day';
import { WEEKEND_BUFF_LIMITS, type WeekendBuff } from '#shared/economy/events/event-tables';
import { PROGRESSION_CONFIG } from '#shared/economy/progression';
import { item } from '#shared/economy/reward-grants';
import { refuse } from '../frame/refusal';
import { amountHeld } from '../wallet/holdings';
import { applyLedger } from '../wallet/ledger';
import { type Owner, openBook, writeInBook } from './account-book';

/*
 * Effects of cards and weekend buffs on a match's rewards. While a gold card is active, the gold buff keeps
 * what it can still give this week.
 */

export type BoostId = WeekendBuff['id'] | 'gold_double' | 'exp_double';

export function isBoosted(owner: Owner, id: BoostId): boolean {
  const { server, accountId } = owner;
  return amountHeld(server, accountId, { type: 'boost', id }) > 0 && !isUsedUp(owner, id);
}

/** On any day of the week, because friends on a private server do not only play at weekends. */
export function activateBuff(owner: Owner, id: WeekendBuff['id']): void {
  const { server, accountId } = owner;
  if (isBoosted(owner, id)) refuse('ALREADY_OWNED');
  if (isUsedUp(owner, id)) refuse('TASK_CLAIMED');
  applyLedger(server, { accountId, reason: id, grant: [{ type: 'boost', id, forMs: DAY_MS }] });
}

/** Whether a buff has given all that it can give this week. */
function isUsedUp(owner: Owner, id: BoostId): boolean {
  const gift = id === 'buff_2x_stone' ? 'extraGold' : id === 'buff_rank_shield' && 'shieldedLosses';
  return gift && openBook(owner).count(gift, 'week') >= WEEKEND_BUFF_LIMITS[gift];
}

/**
 * The part of the gold still allowed by the daily limit: one for matches, one for some of the trials (see
 * `hasDailyLimit`). Cards, buffs and bonuses are not limited.
 */
export function drawDailyGold(owner: Owner, id: 'matchGold' | 'trialGold', wanted: number): number {
  return drawAllowance(owner, { id, span: 'day', limit: PROGRESSION_CONFIG.matchReward.dailyCap }, wanted);
}

/** Bonus gold of a match, which is also paid if the daily limit has been reached. */
export function drawExtraGold(owner: Owner, earned: number): number {
  if (isBoosted(owner, 'gold_double')) return earned;
  return isBoosted(owner, 'buff_2x_stone') ? drawOnWeek(owner, 'extraGold', earned) : 0;
}

/** The buff is free and can always be renewed, so a card that was paid for counts on top of it. */
export function experienceFactor(owner: Owner): number {
  return (isBoosted(owner, 'exp_double') ? 2 : 1) * (isBoosted(owner, 'buff_2x_exp') ? 2 : 1);
}

export function masteryFactor(owner: Owner): number {
  return isBoosted(owner, 'buff_2x_exp') ? 2 : 1;
}

/**
 * Returns whether a ranked loss is ignored: because of the buff if possible, otherwise by using up a card.
 */
export function spendRankShield(owner: Owner): boolean {
  const { server, accountId } = owner;
  if (isBoosted(owner, 'buff_rank_shield') && drawOnWeek(owner, 'shieldedLosses', 1) > 0) return true;
  const card = item('rank_protect_card', 1);
  if (amountHeld(server, accountId, card) === 0) return false;
  applyLedger(server, { accountId, reason: 'rank_shield', spend: [card] });
  return true;
}

function drawOnWeek(owner: Owner, id: keyof typeof WEEKEND_BUFF_LIMITS, wanted: number): number {
  return drawAllowance(owner, { id, span: 'week', limit: WEEKEND_BUFF_LIMITS[id] }, wanted);
}

/** Returns how much of the wanted amount the limit still allows, and counts it. */
export function drawAllowance(
  owner: Owner,
  { id, span, limit }: { id: string; span: 'day' | 'week'; limit: number },
  wanted: number,
): number {
  return writeInBook(owner, (book) => {
    const drawn = Math.max(0, Math.min(wanted, limit - book.count(id, span)));
    book.add(id, drawn);
    return drawn;
  });
}
