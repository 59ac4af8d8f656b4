/*
 * Answers the requests about tasks, missions, check-ins, votes and weekend buffs. Changes run
 * inside `writeInBook`, which stores the tallies before the answer is read. The answer is then
 * built from a newly opened book and current balances, so that the client sees the state after its
 * own change. The rules for claiming and exchanging are in the shared event modules, and this code
 * adds what they need to know about the account.
 */
import * as v from 'valibot';
import type { AccountTasks, ActiveEvents, EVENT_OPERATIONS } from '#shared/account-api/events';
import { checkIn, readCheckIn } from '#shared/economy/events/check-in';
import {
  HERO_PARTY_EVENT,
  OWNED_HERO_SKIN_FRAGMENTS,
  SKIN_VOTE_CANDIDATES,
  SKIN_VOTE_GOLD,
  WEEKEND_BUFFS,
} from '#shared/economy/events/event-tables';
import type { RewardBook } from '#shared/economy/events/reward-book';
import { claimFromBoard, readTaskBoard } from '#shared/economy/events/task-board';
import { claimMissions, exchangeTokens, findOffer, readTokenEvent } from '#shared/economy/events/token-event';
import { PROGRESSION_CONFIG } from '#shared/economy/progression';
import { item } from '#shared/economy/reward-grants';
import { ID, NOTHING } from '../frame/shapes';
import type { Call, Handlers, Subject } from '../frame/subject';
import { readOnlineRewards, readRedeemedCodes } from '../rewards/gifts';
import { holdingsOf, ownsForGood, readBalances } from '../wallet/holdings';
import { BOOK_TABLES, openBook, writeInBook } from './account-book';
import { activateBuff } from './boosts';
import { readExtras, VOTE_TABLES, voteForSkin } from './extras';

/**
 * A literal, so a request naming another event is rejected by its shape.
 */
const EVENT = { eventId: v.literal(HERO_PARTY_EVENT.id) };

const handlers: Handlers<typeof EVENT_OPERATIONS> = {
  tasks: { shape: NOTHING, answer: readTasks },
  claimTask: {
    shape: v.object({ id: ID }),
    answer(call, { id }) {
      writeInBook(call, (book) => claimFromBoard(book, id));
      // Read after the claim, because the book pays through the ledger and the new balance has to
      // be in the answer.
      return { balances: readBalances(call.server, call.accountId) };
    },
  },
  activeEvents: { shape: NOTHING, answer: readEvents },
  claimEventMission: {
    shape: v.object({ ...EVENT, missionId: ID }),
    answer: (call, { missionId }) => changeEvents(call, (book) => claimMissions(book, missionId)),
  },
  claimAllEventMissions: { shape: v.object(EVENT), answer: (call) => changeEvents(call, claimMissions) },
  exchangeEventReward: {
    shape: v.object({ ...EVENT, offerId: ID }),
    answer: (call, { offerId }) =>
      changeEvents(call, (book) => {
        const offer = findOffer(book, offerId);
        // Ownership is checked before the exchange, which may itself grant the hero. An owned hero
        // is paid out as skin fragments; otherwise `undefined` leaves the offer's own prize in
        // place.
        const converted =
          offer.kind === 'hero' &&
          ownsForGood(call.server, call.accountId, { type: 'hero', id: offer.targetId });
        exchangeTokens(book, offer, converted ? item('skin_fragment', OWNED_HERO_SKIN_FRAGMENTS) : undefined);
        return { converted };
      }),
  },
  recordEventShare: {
    shape: NOTHING,
    answer(call) {
      writeInBook(call, (book) => book.add('share'));
      return readEvents(call);
    },
  },
  dailyCheckIn: {
    shape: NOTHING,
    answer(call) {
      const reward = writeInBook(call, checkIn);
      // `day` is repeated beside `reward`, and the events already show today's check-in because
      // the book was stored first.
      return { ...readEvents(call), day: reward.day, reward };
    },
  },
  eventsExtras: { shape: NOTHING, answer: readExtras },
  voteEventSkin: {
    shape: v.object({ skinId: v.picklist(SKIN_VOTE_CANDIDATES.map(({ skinId }) => skinId)) }),
    answer(call, { skinId }) {
      voteForSkin(call, skinId);
      const balances = readBalances(call.server, call.accountId);
      return { ...readExtras(call), balances, rewardSpiritStone: SKIN_VOTE_GOLD };
    },
  },
  activateWeekendBuff: {
    shape: v.object({ buffId: v.picklist(WEEKEND_BUFFS.map(({ id }) => id)) }),
    answer(call, { buffId }) {
      activateBuff(call, buffId);
      return readExtras(call);
    },
  },
};

export const EVENTS = { name: 'events', migrations: [BOOK_TABLES, VOTE_TABLES], handlers } satisfies Subject;

function readTasks(call: Call): AccountTasks {
  const { server, accountId } = call;
  const board = readTaskBoard(openBook(call));
  return {
    ...board,
    titles: holdingsOf(server, accountId, 'title').map(({ id }) => id),
    exp: server.db.get<{ exp: number }>('SELECT exp FROM accounts WHERE id = ?', accountId)!.exp,
    expToNext: PROGRESSION_CONFIG.levelExp[board.level - 1] ?? 0,
  };
}

function readEvents(call: Call): ActiveEvents {
  const book = openBook(call);
  return {
    events: [readTokenEvent(book)],
    dailyCheckIn: readCheckIn(book),
    onlineRewards: readOnlineRewards(call),
    redeemedCodes: readRedeemedCodes(call),
  };
}

function changeEvents<Outcome>(call: Call, change: (book: RewardBook) => Outcome): Outcome & ActiveEvents {
  // The order matters: the left part changes and stores the book, and `readEvents` then opens it
  // again. Swapped, the answer would show the tokens and missions from before the change.
  return { ...writeInBook(call, change), ...readEvents(call) };
}
