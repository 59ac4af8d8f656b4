import { create } from 'zustand';
import { apiClient } from '#app/account/api-client';
import {
  claimUnfinishedMatch,
  findUnfinishedMatch,
  forgetUnfinishedMatch,
  type LeftMatch,
} from '#app/battle/launch/unfinished-match';
import { useShell } from '#app/shell/shell-model';
import { inTime } from '#client/platform/patience';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';

interface LeftMatchState {
  /** The online match that goes on without the player, or the one against bots that waits for him. */
  match: LeftMatch | null;
  /** The match to which the player does not want to return yet. */
  putOffId: string | undefined;
}

export const useLeftMatch = create<LeftMatchState>(() => ({ match: null, putOffId: undefined }));

const LONGEST_WAIT_MS = 5000;

let lastQuestion = 0;
let isInNativeApp = false;

/** While a native app shows the battle, the page has not left it, although it shows the lobby. */
export function noteNativeBattle(isRunning: boolean): void {
  isInNativeApp = isRunning;
  void lookForLeftMatch();
}

/** Asks the server first: an online match may have been left by closing the page or on another device. */
export async function lookForLeftMatch(): Promise<void> {
  const question = ++lastQuestion;
  const { screen } = useShell.getState();
  if (isInNativeApp || screen === 'battle' || screen === 'gate') return;
  const offer = async ({ match }: Pick<LeftMatchState, 'match'>): Promise<void> => {
    const found = match ?? (await findUnfinishedMatch());
    if (question !== lastQuestion) return;
    if (found === 'outdated') forgetOutdatedMatch();
    useLeftMatch.setState({ match: found === 'outdated' ? null : found });
  };
  const answer = apiClient.loggedIn
    ? apiClient.activeBattle().catch(useLeftMatch.getState)
    : Promise.resolve({ match: null });
  // On a bad line, it may never come. A match against bots waits here nevertheless.
  await inTime(answer, LONGEST_WAIT_MS).catch(() => offer(useLeftMatch.getState()));
  await offer(await answer);
}

function forgetOutdatedMatch(): void {
  forgetUnfinishedMatch();
  showToast(
    say('游戏已更新，中断的人机对局无法继续', "The game was updated, so your interrupted match can't go on"),
  );
}

/** Called for every match of the player that ends. An answer that is still on its way may tell of it, too. */
export function noteMatchEnd(matchId: string): void {
  const { match } = useLeftMatch.getState();
  // Another tab may be playing it.
  if (match?.launch && match.matchId === matchId && claimUnfinishedMatch(match)) forgetUnfinishedMatch();
  if (!match || match.matchId === matchId) forgetLeftMatch();
}

export function putOffReturn(matchId: string | undefined): void {
  useLeftMatch.setState({ putOffId: matchId });
}

export function forgetLeftMatch(): void {
  lastQuestion++;
  useLeftMatch.setState(useLeftMatch.getInitialState());
}
