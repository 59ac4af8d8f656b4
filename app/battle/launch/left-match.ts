import { create } from 'zustand';
import { apiClient } from '#app/account/api-client';
import { readStored, writeStored } from '#app/settings/stored-record';
import { useShell } from '#app/shell/shell-model';
import type { ActiveBattleMatch } from '#shared/lobby/running-matches';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';

interface LeftMatchState {
  /** The online match that goes on without the player. */
  match: ActiveBattleMatch | null;
  /** The match to which the player does not want to return yet. */
  putOffId: string | undefined;
}

export const useLeftMatch = create<LeftMatchState>(() => ({ match: null, putOffId: undefined }));

/** The id of the player's online match, until he has seen its result. */
const UNSEEN_KEY = 'vantor_rift_unseen_result_v1';

let lastQuestion = 0;
let isInNativeApp = false;

/** While a native app shows the battle, the page has not left it, although it shows the lobby. */
export function noteNativeBattle(isRunning: boolean): void {
  isInNativeApp = isRunning;
  void lookForLeftMatch();
}

/** Asks the server, because the match may have been left by closing the page or on another device. */
export async function lookForLeftMatch(): Promise<void> {
  const question = ++lastQuestion;
  const { screen } = useShell.getState();
  if (isInNativeApp || screen === 'battle' || screen === 'gate' || !apiClient.loggedIn) return;
  const reply = await apiClient.activeBattle().catch(() => undefined);
  if (!reply || question !== lastQuestion) return;
  useLeftMatch.setState({ match: reply.match });
  if (!reply.match) await tellUnseenResult();
}

/** Without an id, the player has seen the result. */
export function noteUnseenResult(matchId?: string): void {
  writeStored(UNSEEN_KEY, matchId ?? null);
}

async function tellUnseenResult(): Promise<void> {
  const matchId = readStored(UNSEEN_KEY);
  if (!matchId) return;
  noteUnseenResult();
  const latest = (await apiClient.history(undefined, 1).catch(() => undefined))?.items[0];
  if (latest?.matchId !== matchId) return;
  showToast(
    latest.win
      ? say('上一场对局已结束：胜利', 'Your last match is over: you won')
      : say('上一场对局已结束：失败', 'Your last match is over: you lost'),
  );
}

/** Called for every match of the player that ends. An answer that is still on its way may tell of it, too. */
export function noteMatchEnd(matchId: string): void {
  const { match } = useLeftMatch.getState();
  if (!match || match.matchId === matchId) forgetLeftMatch();
}

export function putOffReturn(matchId: string | undefined): void {
  useLeftMatch.setState({ putOffId: matchId });
}

export function forgetLeftMatch(): void {
  lastQuestion++;
  useLeftMatch.setState(useLeftMatch.getInitialState());
}
