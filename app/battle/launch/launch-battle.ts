import { whyLoginEnded } from '#app/account/login-takeover';
import { NO_BATTLE, useBattle } from '#app/battle/battle-model';
import { battleToken } from '#app/battle/launch/battle-socket';
import { forgetLeftMatch, noteNativeBattle } from '#app/battle/launch/left-match';
import { forgetOrders, pastOf } from '#app/battle/launch/unfinished-match';
import { useLobby } from '#app/shell/lobby-model';
import { type AppScreen, closePanel, openPanel, showScreen, useShell } from '#app/shell/shell-model';
import { type BattleLaunchConfig, fightsBots } from '#battle/launch-config';
import { isNativeBattleAvailable } from '#battle/native-bridge';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';

let lastLaunchId = 0;

/** Starts a battle and ends the running one. The battle screen opens a session for it. */
export function launchBattle(config: BattleLaunchConfig): void {
  if (config.kind === 'online' && !config.spectate) forgetLeftMatch();
  if (isNativeBattleAvailable()) void offerToShell(config);
  else launchInPage(config);
}

let shellLaunch: BattleLaunchConfig | undefined;

// Some apps never tell that their battle has ended. Whoever opens something in the page is no longer in it.
useShell.subscribe((now, before) => {
  const isOpening =
    now.opening !== before.opening || (now.screen !== before.screen && now.screen !== 'title');
  if (isOpening && shellLaunch?.kind === 'local') shellLaunch = undefined;
});

/** Whether a native app plays this match, or is just being asked to. */
export function isWithShell(matchId: string): boolean {
  return matchId === shellLaunch?.matchId;
}

/** The battle on this device, whether the page or a native app plays it. */
export function presentLaunch(): BattleLaunchConfig | null {
  return shellLaunch ?? useBattle.getState().launch;
}

/** Native apps only report that their battle has ended. */
async function offerToShell(config: BattleLaunchConfig): Promise<void> {
  shellLaunch = config;
  const native = await import('#battle/native-launch').catch(() => undefined);
  const isTaken = native?.startNativeBattle(config, ({ aborted }) => {
    noteNativeBattle(false);
    // An end that is told again, or late, finds the player elsewhere.
    if (shellLaunch !== config) return;
    shellLaunch = undefined;
    returnToCompany();
    showToast(aborted ? say('已退出对局', 'You left the match') : say('对局已结束', 'The match is over'));
  });
  if (isTaken) {
    noteNativeBattle(true);
    leaveBattle();
  } else {
    shellLaunch = undefined;
    launchInPage(config);
  }
}

function launchInPage(config: BattleLaunchConfig): void {
  useBattle.getState().session?.dispose();
  useBattle.setState({ ...NO_BATTLE, launch: { ...config, id: ++lastLaunchId } });
  closePanel();
  showScreen('battle');
}

/** Ends the battle, if there is one, and shows another screen. The party continues to exist. */
export function leaveBattle(screen: AppScreen = 'title'): void {
  const { launch, ready, failure } = useBattle.getState();
  // Nobody gives up a match that could not be loaded, or that has stopped by itself.
  if (launch && ready && failure?.kind !== 'match_stopped') forgetOrders(launch);
  forgetBattle();
  showScreen(screen);
}

/** Leaves the battle for the party or custom room in which the player can start the next one. */
export function returnToCompany(): void {
  const { party, customRoom } = useLobby.getState();
  leaveBattle(party ? 'party' : 'title');
  if (customRoom) openPanel('rooms');
}

// The screen may also be changed by messages from the lobby.
useShell.subscribe((now, before) => before.screen === 'battle' && now.screen !== 'battle' && forgetBattle());

function forgetBattle(): void {
  useBattle.getState().session?.dispose();
  useBattle.setState(NO_BATTLE);
  useLobby.setState({ matchStart: null });
}

/**
 * Used for "restart" and "play again". Online matches cannot be repeated, so players return to the lobby to
 * find another one.
 */
export function playAgain(): void {
  const { launch, session } = useBattle.getState();
  if (!launch) return;
  // The login ended during the match, so the account would earn nothing in the next one. The gate says why.
  if (fightsBots(launch) && session?.accountId && whyLoginEnded()) {
    leaveBattle();
    return;
  }
  if (launch.kind !== 'online') {
    forgetOrders(launch);
    launchBattle(repeatOf(launch));
    return;
  }
  returnToCompany();
  // Whoever has no party comes from a custom room. Its window shows it again as soon as the lobby is connected.
  const { party, line } = useLobby.getState();
  if (!party && line !== 'connected') openPanel('rooms');
}

const REPEATED_FIELDS = [
  'aiTier',
  'localHeroId',
  'localSkinId',
  'localLane',
  'spells',
  'runePage',
  'allyHeroes',
  'enemyHeroes',
  'allyLanes',
  'enemyLanes',
  'spectate',
  'replayBytes',
  'replayHighlights',
  'replayScores',
  'blueTeamName',
  'redTeamName',
  'initialFogView',
  'initialDirectorStyle',
] as const;

function repeatOf(launch: BattleLaunchConfig): BattleLaunchConfig {
  const { kind, modeId } = launch;
  return { kind, modeId, ...Object.fromEntries(REPEATED_FIELDS.map((field) => [field, launch[field]])) };
}

/** Repeats the same launch after a failure. Whoever has been playing a match returns to it. */
export async function retryBattle(): Promise<void> {
  const { launch, session } = useBattle.getState();
  // A match that is over has been paid, and its results are about to be shown.
  if (!launch || session?.client.session.getWinner()) return;
  const returning =
    launch.kind === 'online'
      ? { wsToken: await battleToken(), reconnect: !launch.spectate }
      : { accountId: session?.accountId, ...pastOf(launch) };
  if (useBattle.getState().launch?.id === launch.id) launchBattle({ ...launch, ...returning });
}

/** Watches the replay of the match that has just been played. */
export function watchReplay(openExporterOnLaunch = false): void {
  const { launch, recordedReplay, session } = useBattle.getState();
  const replayBytes = recordedReplay?.bytes ?? launch?.replayBytes ?? session?.client.exportRecordedReplay();
  if (!launch || !replayBytes) {
    showToast(say('未能读取本局录像缓存', 'Recorded replay unavailable'));
    return;
  }
  const { localHeroId, spells, runePage } = launch;
  const { modeId, blueTeamName, redTeamName } = recordedReplay ?? launch;
  launchBattle({
    kind: 'replay',
    modeId,
    aiTier: 'normal',
    localHeroId,
    spells,
    runePage,
    spectate: true,
    blueTeamName,
    redTeamName,
    replayBytes,
    // A file that was imported brings none. Watching it has found them.
    replayHighlights: launch.replayHighlights?.length ? launch.replayHighlights : recordedReplay?.highlights,
    replayScores: recordedReplay?.scores,
    openExporterOnLaunch,
  });
}
