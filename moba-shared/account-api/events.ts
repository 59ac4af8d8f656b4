import type { CurrencyBalances } from '../economy/currencies';
import type { CheckInDay, CheckInState } from '../economy/events/check-in';
import type { WeekendBuff } from '../economy/events/event-tables';
import type { TaskBoard } from '../economy/events/task-board';
import type { TokenEvent } from '../economy/events/token-event';
import type { OnlineGiftTiers } from '../economy/online-gifts';
import { get, post, settledDaily, settledOnce } from './operation';

export interface AccountTasks extends TaskBoard {
  /** The titles that the player has earned. */
  titles: string[];
  exp: number;
  /** 0 at the highest level. */
  expToNext: number;
}

export interface ActiveEvents {
  events: [TokenEvent];
  dailyCheckIn: CheckInState;
  onlineRewards: OnlineGiftTiers;
  redeemedCodes: readonly string[];
}

/** The events as servers send them: some leave out what they don't offer. */
export interface ActiveEventsReply {
  events?: Partial<TokenEvent>[];
  dailyCheckIn?: Partial<CheckInState>;
  onlineRewards?: Partial<OnlineGiftTiers>;
  redeemedCodes?: readonly string[];
}

export interface MissionClaim extends ActiveEvents {
  claimedIds: string[];
  tokensGained: number;
}

export interface SkinCandidate {
  heroId: string;
  /** Id of the skin. */
  id: string;
  votes: number;
  tag: string;
}

export interface EventsExtras {
  /** `votedSkinId` is the skin the player voted for today, or empty. */
  skinVote: { votedSkinId: string; candidates: SkinCandidate[] };
  weekendBuffs: { activeIds: string[] };
  weeklyFree: string[];
}

export const EVENT_OPERATIONS = {
  tasks: get('/tasks').answers<AccountTasks>(),
  /** Also accepts a chest's id, or "lv_5" for the reward of a level. */
  claimTask: settledDaily(
    post('/tasks/claim', (id: string) => ({ id })).answers<{ balances: CurrencyBalances }>(),
  ),
  activeEvents: get('/events').answers<ActiveEventsReply>(),
  claimEventMission: settledOnce(
    post('/events/:eventId/claim', (missionId: string, eventId: string) => ({
      missionId,
      eventId,
    })).answers<MissionClaim>(),
  ),
  claimAllEventMissions: settledOnce(
    post('/events/:eventId/claim-all', (eventId: string) => ({ eventId })).answers<MissionClaim>(),
  ),
  /** `converted`: the player already owned the reward and got skin fragments instead. */
  exchangeEventReward: settledOnce(
    post('/events/:eventId/exchange', (offerId: string, eventId: string) => ({
      offerId,
      eventId,
    })).answers<ActiveEvents & { converted: boolean }>(),
  ),
  recordEventShare: post('/events/share').answers<ActiveEvents>(),
  dailyCheckIn: settledDaily(
    post('/events/check-in').answers<ActiveEvents & { day: number; reward: CheckInDay }>(),
  ),
  eventsExtras: get('/events/extras').answers<Partial<EventsExtras>>(),
  voteEventSkin: settledDaily(
    post('/events/vote', (skinId: string) => ({ skinId })).answers<
      EventsExtras & { balances: CurrencyBalances; rewardSpiritStone: number }
    >(),
  ),
  activateWeekendBuff: settledOnce(
    post('/events/buffs', (buffId: WeekendBuff['id']) => ({ buffId })).answers<EventsExtras>(),
  ),
};
