import { create } from 'zustand';
import { apiClient } from '#app/account/api-client';
import { isApiError } from '#app/account/api-error';
import { readStored, writeStored } from '#app/settings/stored-record';
import { ADVENTURES, useShell } from '#app/shell/shell-model';
import type { MatchDetail } from '#shared/account-api/matches';
import type { ActiveBattleMatch } from '#shared/lobby/running-matches';
import { fieldsOf } from '#shared/text/outside-values';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';

export interface LeftMatchState {
  /** The online match that goes on without the player, who cannot join another one until it ends. */
  match: ActiveBattleMatch | null;
  /** The match to which the player does not want to return yet. */
  putOffId: string | undefined;
  /** The match that was last played in a native app, which does not show its result. */
  nativeId: string | undefined;
  /** How the match ended. The details are missing if it was stopped or if they could not be loaded. */
  end: { detail?: MatchDetail; wasStopped?: boolean } | null;
}

export const useLeftMatch = create<LeftMatchState>(() => ({
  match: null,
  putOffId: undefined,
  nativeId: undefined,
  end: null,
}));

/** The match that the account has joined here and whose end it has not seen, kept while the page is closed. */
const JOINED_KEY = 'vantor_rift_joined_match_v1';

let lastQuestion = 0;
let isInNativeApp = false;

/** While a native app shows the battle, the page has not left it, although it shows the lobby. */
export function noteNativeBattle(isRunning: boolean, playedId?: string): void {
  isInNativeApp = isRunning;
  if (playedId) useLeftMatch.setState({ nativeId: playedId });
  void lookForLeftMatch();
}

export function noteJoinedMatch(matchId: string | undefined): void {
  // Players who have reloaded on the way into it would otherwise be told later that they had left it.
  forgetLeftMatch();
  writeStored(JOINED_KEY, { accountId: apiClient.accountId, matchId });
}

function joinedId(): string | undefined {
  const { accountId, matchId } = fieldsOf(readStored(JOINED_KEY));
  return accountId === apiClient.accountId && typeof matchId === 'string' ? matchId : undefined;
}

/** Asks the server, because the match may have been left by closing the page or on another device. */
export async function lookForLeftMatch(): Promise<void> {
  const question = ++lastQuestion;
  const { screen } = useShell.getState();
  if (isInNativeApp || screen === 'battle' || screen === 'gate' || !apiClient.loggedIn) return;
  const reply = await apiClient.activeBattle().catch(() => undefined);
  if (!reply || question !== lastQuestion) return;
  const { match, nativeId } = useLeftMatch.getState();
  const knownId = match?.matchId ?? nativeId ?? joinedId();
  useLeftMatch.setState({ match: reply.match });
  if (knownId && !reply.match) await tellEnd(knownId);
}

/** Called for every match of the player that ends. */
export async function noteMatchEnd(matchId: string): Promise<void> {
  writeStored(JOINED_KEY, null);
  const { match, putOffId, nativeId } = useLeftMatch.getState();
  if ([match?.matchId, putOffId, nativeId].includes(matchId)) await tellEnd(matchId);
}

export function putOffReturn(matchId: string | undefined): void {
  useLeftMatch.setState({ putOffId: matchId });
}

/** Called before the player looks for another match. Offers to return instead if there is one. */
export function isStillInMatch(): boolean {
  putOffReturn(undefined);
  if (!useLeftMatch.getState().match) return false;
  // A banner with the way back is shown there instead of the dialog.
  if (ADVENTURES.includes(useShell.getState().screen))
    showToast(
      say(
        '你的对局仍在进行，结束前不能参加其他对局',
        "Your match is still on. Until it ends, you can't play another one.",
      ),
    );
  return true;
}

export function forgetLeftMatch(): void {
  useLeftMatch.setState(useLeftMatch.getInitialState());
}

async function tellEnd(matchId: string): Promise<void> {
  lastQuestion++;
  forgetLeftMatch();
  writeStored(JOINED_KEY, null);
  try {
    const { match: detail } = await apiClient.matchDetail(matchId);
    useLeftMatch.setState({ end: { detail } });
  } catch (error) {
    useLeftMatch.setState({ end: { wasStopped: isApiError(error, 'MATCH_NOT_FOUND') } });
  }
}
