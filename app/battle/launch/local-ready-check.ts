/*
 * Imitates in the browser the ready check that comes before a match. Pressing a mode card stores
 * the match and a list of seats in useLobby, and a timer then lets bots accept until the draft
 * opens or the player runs out of time. The timer and the player's own acceptance both start from
 * the check in the store, so neither overwrites the other with an old copy. The player's seat has
 * to stay first in the list, because acceptLocalReadyCheck finds it by its place.
 */
import { getDisplayRank, useAccount } from '#app/account/account-model';
import { type LocalMatch, useLobby } from '#app/shell/lobby-model';
import { useSelections } from '#app/shell/selections-model';
import { openPanel, showScreen } from '#app/shell/shell-model';
import { botNameAt } from '#battle/host/bot-names';
import { UI_HEROES } from '#catalog/heroes/hero-catalog';
import { MODE_CARDS } from '#catalog/mode-cards';
import { getModeRules } from '#core/map/mode-rules';
import type { PlayTeam } from '#core/model/basics';
import type { ReadyCheck, ReadyCheckSeat } from '#shared/lobby/lobby-records';
import { queueModeForMode } from '#shared/lobby/match-modes';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';

const STEP_MS = 340;
const DEADLINE_MS = 18_000;
/**
 * Applies until the player accepts. In a check with nine bots, 2, 4, 6, 8 and then 9 have
 * accepted, which takes five steps or 1.7 seconds. After the player has accepted, the remaining
 * bots follow in a single step.
 */
const BOTS_PER_STEP = 2;
/** The red team shows other heroes than the blue one. */
const FIRST_RED_HERO = 5;
/**
 * Larger teams are cut to this size for the check only, so a mode with ten players a side shows
 * ten seats in total.
 */
const FULL_TEAM = 5;
const NAMELESS_PLAYER = '穹沙剑尊';

let stepTimer: ReturnType<typeof setInterval> | undefined;

/** Handles a press on a mode card: opens the watch centre or starts a match against bots in that mode. */
export function quickStartMode(modeId: string, matchType?: string): void {
  if (matchType === 'spectate') openPanel('watch_center');
  else
    startLocalReadyCheck(
      { modeId, isRankedBp: matchType === 'ranked_bp' },
      queueModeForMode(modeId, matchType),
    );
}

export function localMatchTitle({ modeId }: Pick<LocalMatch, 'modeId'>): string {
  const { nameZh, nameEn } = MODE_CARDS.find(({ id }) => id === modeId) ?? MODE_CARDS[0]!;
  return say(nameZh, nameEn);
}

/**
 * Replaces the ready check of the server. After everyone has accepted, the draft against bots begins. Nobody
 * joins the player in the training ground, so there it begins at once.
 */
function startLocalReadyCheck(localMatch: LocalMatch, queueModeId: string): void {
  // Without this, a second press would leave the earlier timer running, and two timers would
  // advance the same check.
  stopLocalReadyCheck();
  const { modeId } = localMatch;
  const { teamSize, isTrainingMode } = getModeRules(modeId);
  useSelections.setState({ modeId });
  useLobby.setState({ localMatch });
  if (isTrainingMode) {
    showScreen('draft');
    return;
  }
  const now = Date.now();
  const size = Math.min(FULL_TEAM, teamSize);
  // The first blue bot gives way to the player. With a size of 5, that makes 1 + 4 + 5 = 10 seats.
  const [, ...allies] = botSeats('blue', size);
  const seats = [playerSeat(), ...allies, ...botSeats('red', size)];
  useLobby.setState({
    localReadyCheck: {
      proposalId: `local_${now}`,
      modeId: queueModeId,
      deadline: now + DEADLINE_MS,
      total: seats.length,
      accepted: 0,
      meAccepted: false,
      seats,
    },
  });
  stepTimer = setInterval(step, STEP_MS);
}

export function acceptLocalReadyCheck(): void {
  const check = useLobby.getState().localReadyCheck;
  // The spread keeps the same seat objects, which matters because accept finds them by identity.
  if (check) accept({ ...check, meAccepted: true }, check.seats.slice(0, 1));
}

/** Also called when the player declines. */
export function stopLocalReadyCheck(): void {
  clearInterval(stepTimer);
  useLobby.setState({ localReadyCheck: null });
}

/**
 * Completion is noticed one step after the last acceptance, so the full count is visible for a
 * moment. The deadline binds only a player who has not accepted.
 */
function step(): void {
  const check = useLobby.getState().localReadyCheck;
  if (!check) stopLocalReadyCheck();
  else if (check.accepted === check.total) {
    stopLocalReadyCheck();
    showScreen('draft');
  } else if (!check.meAccepted && Date.now() > check.deadline) {
    stopLocalReadyCheck();
    showToast(say('确认超时，已退出本次匹配队列', "You didn't accept in time and have left the queue"));
  } else {
    const waiting = check.seats.filter(({ isBot, accepted }) => isBot && !accepted);
    if (waiting.length > 0) accept(check, check.meAccepted ? waiting : waiting.slice(0, BOTS_PER_STEP));
  }
}

function accept(check: ReadyCheck, accepting: readonly ReadyCheckSeat[]): void {
  // The count is taken afresh from the seats, so accepting twice does not count twice.
  const seats = check.seats.map((seat) => (accepting.includes(seat) ? { ...seat, accepted: true } : seat));
  useLobby.setState({
    localReadyCheck: { ...check, seats, accepted: seats.filter((seat) => seat.accepted).length },
  });
}

function playerSeat(): ReadyCheckSeat {
  return {
    name: useAccount.getState().profile.summonerName || NAMELESS_PLAYER,
    avatarHeroId: useSelections.getState().heroId,
    side: 'blue',
    isBot: false,
    accepted: false,
    rank: getDisplayRank(),
  };
}

function botSeats(side: PlayTeam, teamSize: number): ReadyCheckSeat[] {
  const firstHero = side === 'blue' ? 0 : FIRST_RED_HERO;
  // Blue bots take heroes from index 0 and red ones from index 5; the remainder wraps around if
  // the catalog is shorter.
  return Array.from({ length: teamSize }, (_, place) => ({
    name: botNameAt(place, side === 'red'),
    avatarHeroId: UI_HEROES[(firstHero + place) % UI_HEROES.length]!.id,
    side,
    isBot: true,
    accepted: false,
  }));
}
