/*
 * Runs the token event, in which missions earn tokens and a shop exchanges them for prizes. The
 * state lives in the player's RewardBook: the balance is a tally over all time, while finished
 * missions and exchanges are claims within a day or round. readTokenEvent combines these with the
 * event tables, and claiming starts from its result. For an exchange, an offer from findOffer is
 * handed to exchangeTokens, which writes the claim and the new balance back to the book.
 */
import { item } from '#shared/economy/reward-grants';
import {
  HERO_PARTY_EVENT,
  HERO_PARTY_MISSIONS,
  HERO_PARTY_OFFERS,
  type MissionRule,
  type OfferRule,
} from './event-tables';
import { type Prize, type RewardBook, ROUND_MS, type Span, spanStart } from './reward-book';

export interface TokenMission extends MissionRule {
  progress: number;
  completed: boolean;
  claimed: boolean;
  claimable: boolean;
}

export type TokenExchangeOffer = OfferRule & { exchanged: number; remaining: number; canExchange: boolean };

export type TokenEvent = typeof HERO_PARTY_EVENT & {
  endsAt: string;
  tokenBalance: number;
  missions: TokenMission[];
  exchangeShop: TokenExchangeOffer[];
};

const { tokenId, tokenCap } = HERO_PARTY_EVENT;

/**
 * An accelerated mission counts over the whole round, so its three wins can be spread over several
 * days.
 */
const spanOf = ({ group }: MissionRule): Span => (group === 'daily' ? 'day' : 'round');

/** A new round resets missions and shop limits; tokens are kept. */
export function readTokenEvent(book: RewardBook): TokenEvent {
  const { now } = book.keeper;
  const tokenBalance = book.count(tokenId, 'ever');
  return {
    ...HERO_PARTY_EVENT,
    endsAt: new Date(spanStart('round', now) + ROUND_MS).toISOString(),
    tokenBalance,
    missions: HERO_PARTY_MISSIONS.map((mission) => {
      const { id, action, target } = mission;
      // Without an action, progress equals the target and the mission is complete at once.
      const progress = action ? book.count(action, spanOf(mission)) + book.headStart(id) : target;
      const completed = progress >= target;
      const claimed = book.timesClaimed(id, spanOf(mission)) > 0;
      return { ...mission, progress, completed, claimed, claimable: completed && !claimed };
    }),
    exchangeShop: HERO_PARTY_OFFERS.map((offer) => {
      const exchanged = book.timesClaimed(offer.id, 'round');
      const remaining = offer.limit - exchanged;
      return { ...offer, exchanged, remaining, canExchange: remaining > 0 && tokenBalance >= offer.cost };
    }),
  };
}

/** Claims one mission, or all that are ready. Tokens above the limit are lost. */
export function claimMissions(
  book: RewardBook,
  missionId?: string,
): { claimedIds: string[]; tokensGained: number } {
  const { missions, tokenBalance } = readTokenEvent(book);
  // A named mission is kept even if it is not claimable, so that the checks below can refuse it
  // with a specific reason. Without a name, only claimable ones remain, and an empty result simply
  // gains 0 tokens.
  const wanted = missions.filter(({ id, claimable }) => (missionId ? id === missionId : claimable));
  if (missionId && wanted.length === 0) book.keeper.refuse('NOT_FOUND');
  for (const mission of wanted) {
    const { id, completed, bonus } = mission;
    if (!completed) book.keeper.refuse('TASK_NOT_COMPLETE');
    book.claim({ id, span: spanOf(mission), prizes: bonus ? [item(bonus.id, bonus.amount)] : [] });
  }
  const earned = wanted.reduce((sum, { tokens }) => sum + tokens, 0);
  // With a balance of 1150 and 100 tokens earned, min(100, 1200 - 1150) = 50 are added. The
  // missions count as claimed all the same.
  const tokensGained = Math.min(earned, tokenCap - tokenBalance);
  book.add(tokenId, tokensGained);
  return { claimedIds: wanted.map(({ id }) => id), tokensGained };
}

export function findOffer(book: RewardBook, offerId: string): TokenExchangeOffer {
  return (
    readTokenEvent(book).exchangeShop.find(({ id }) => id === offerId) ??
    book.keeper.refuse('PRODUCT_NOT_FOUND')
  );
}

/**
 * The prize defaults to what the offer describes; a caller can pass another one, and cost and
 * limit still apply.
 */
export function exchangeTokens(book: RewardBook, offer: TokenExchangeOffer, prize = prizeOf(offer)): void {
  // Reads the balance again instead of relying on canExchange, which dates from when the offer was
  // read.
  if (book.count(tokenId, 'ever') < offer.cost) book.keeper.refuse('ITEM_NOT_OWNED');
  // Refuses once the round's limit is reached, so this has to come before the tokens are taken.
  book.claim({ id: offer.id, span: 'round', times: offer.limit, prizes: [prize] });
  book.add(tokenId, -offer.cost);
}

function prizeOf({ kind, targetId, amount }: OfferRule): Prize {
  // Checking kind also narrows targetId to a CurrencyId, because both are destructured from the
  // same union.
  if (kind === 'currency') return { type: kind, currency: targetId, amount };
  return kind === 'item' ? item(targetId, amount) : { type: kind, id: targetId };
}
