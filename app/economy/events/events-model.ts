import { create } from 'zustand';
import { setBadges } from '#app/account/account-model';
import { countClaims, refreshAccountData } from '#app/account/account-refresh';
import { apiClient } from '#app/account/api-client';
import { getOnlineGiftTiers, getRedeemedGiftCodes } from '#app/economy/device-gifts';
import { failureText, showFailure } from '#app/shell/shell-model';
import { UI_HEROES } from '#catalog/heroes/hero-catalog';
import type {
  ActiveEvents,
  ActiveEventsReply,
  EventsExtras,
  SkinCandidate,
} from '#shared/account-api/events';
import { readCheckIn } from '#shared/economy/events/check-in';
import { SKIN_VOTE_CANDIDATES } from '#shared/economy/events/event-tables';
import { readTaskBoard, type TaskBoard } from '#shared/economy/events/task-board';
import { readTokenEvent } from '#shared/economy/events/token-event';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';
import { loadDeviceVotes, openDeviceBook } from './device-book';

/** Votes, buffs and free heroes in the same form for an account and for the device. */
export interface Extras {
  candidates: readonly SkinCandidate[];
  votesADay: number;
  votedSkinIds: readonly string[];
  activeBuffIds: readonly string[];
  weeklyFree: readonly string[];
}

/** Each part is null until it has been loaded. */
interface EventsState {
  board: TaskBoard | null;
  active: ActiveEvents | null;
  extras: Extras | null;
  error: string | null;
}

export const DEVICE_VOTES_A_DAY = 3;

export const useEvents = create<EventsState>(() => ({
  board: null,
  active: null,
  extras: null,
  error: null,
}));

/** The rewards that are being claimed, also while the window is closed; "claim" stands for several. */
const useClaiming = create<readonly string[]>(() => []);
export const useClaimBusy = () => useClaiming((claiming) => claiming.length > 0);
/** A reward waits for "Claim all" and the like, but not for other rewards. */
export const useRewardBusy = () => useClaiming((claiming) => claiming.includes('claim'));

let lastLoad = 0;
let shownLoad = 0;

/**
 * If a part cannot be loaded, the old one is kept. Answers to loads before the one shown are ignored: a reward that has
 * been claimed since would look claimable again.
 */
export async function loadEvents(): Promise<void> {
  const load = ++lastLoad;
  useEvents.setState({ error: null });
  const keep = (patch: Partial<EventsState>) => {
    if (load < shownLoad) return;
    shownLoad = load;
    useEvents.setState(patch);
  };
  if (apiClient.loggedIn) {
    const loads = [
      apiClient.tasks().then((board) => keep({ board: { ...readDevice().board, ...board } })),
      apiClient.activeEvents().then((reply) => keep({ active: accountEvents(reply) })),
      apiClient.eventsExtras().then((extras) => keep({ extras: accountExtras(extras) })),
    ];
    await Promise.all(
      loads.map((part) =>
        part.catch((error) =>
          keep({ error: failureText(error, say('活动读取失败', 'Failed to load events')) }),
        ),
      ),
    );
  } else keep(readDevice());
  const { active, board } = useEvents.getState();
  if (active && board && load === lastLoad) setBadges({ events: countClaims(active, board) });
}

/**
 * Runs a claim. Afterwards, events and balances are loaded again, even if the claim has failed. Claims that name
 * their reward run even beside others.
 */
export async function runClaim(
  failure: string,
  claim: () => Promise<string | undefined>,
  rewardId = 'claim',
): Promise<void> {
  const claiming = useClaiming.getState();
  if (rewardId === 'claim' ? claiming.length > 0 : claiming.includes(rewardId)) return;
  useClaiming.setState([...claiming, rewardId], true);
  const reload = () => {
    if (apiClient.loggedIn) void refreshAccountData();
    return loadEvents();
  };
  try {
    const success = await claim();
    if (success) showToast(success);
    await reload();
  } catch (error) {
    showFailure(error, failure);
    // A second try need not wait for this.
    void reload();
  }
  useClaiming.setState((now) => now.filter((id) => id !== rewardId), true);
}

/** What the server leaves out is as in the built-in event. */
function accountEvents({ events = [], dailyCheckIn, onlineRewards, redeemedCodes }: ActiveEventsReply) {
  const { active } = readDevice();
  return {
    events: [{ ...active.events[0], ...events[0] }],
    dailyCheckIn: { ...active.dailyCheckIn, ...dailyCheckIn },
    onlineRewards: { ...active.onlineRewards, ...onlineRewards },
    redeemedCodes: redeemedCodes ?? [],
  } satisfies ActiveEvents;
}

function accountExtras({ skinVote, weekendBuffs, weeklyFree }: Partial<EventsExtras>): Extras {
  const { extras } = readDevice();
  return {
    ...extras,
    ...(skinVote?.candidates?.length && { candidates: skinVote.candidates, votesADay: 1 }),
    ...(weeklyFree?.length && { weeklyFree }),
    votedSkinIds: skinVote?.votedSkinId ? [skinVote.votedSkinId] : [],
    activeBuffIds: weekendBuffs?.activeIds ?? [],
  };
}

function readDevice(): { board: TaskBoard; active: ActiveEvents; extras: Extras } {
  const book = openDeviceBook();
  const event = readTokenEvent(book);
  // The server alone counts who shares the event.
  const missions = event.missions.filter(({ action }) => action !== 'share');
  const votedSkinIds = loadDeviceVotes();
  const candidates = SKIN_VOTE_CANDIDATES.map(({ heroId, skinId, baseVotes, tagZh, tagEn }) => ({
    heroId,
    id: skinId,
    votes: baseVotes + Number(votedSkinIds.includes(skinId)),
    tag: say<string>(tagZh, tagEn),
  }));
  return {
    board: readTaskBoard(book),
    active: {
      events: [{ ...event, missions }],
      dailyCheckIn: readCheckIn(book),
      onlineRewards: getOnlineGiftTiers(),
      redeemedCodes: getRedeemedGiftCodes(),
    },
    extras: {
      candidates,
      votedSkinIds,
      activeBuffIds: [],
      votesADay: DEVICE_VOTES_A_DAY,
      weeklyFree: UI_HEROES.map(({ id }) => id),
    },
  };
}
