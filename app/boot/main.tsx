import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import { refreshAccountData } from '#app/account/account-refresh';
import { apiClient } from '#app/account/api-client';
import { syncCloudSettings } from '#app/account/cloud-settings';
import { launchBattle } from '#app/battle/launch/launch-battle';
import { beginReturn, preloadReturn } from '#app/battle/launch/preload-return';
import { followAccountSession } from '#app/boot/account-session';
import { AppRoot } from '#app/boot/app-root.tsx';
import { followBackButton } from '#app/boot/back-button';
import { followSound } from '#app/boot/screen-sound';
import { loadBattleScreen, SCREENS } from '#app/boot/screens';
import { followWakeLock } from '#app/boot/wake-lock';
import { trackInstallPrompt } from '#app/release/install-prompt';
import { beginStartUp, keepFirstRelease } from '#app/release/start-up';
import { hasAutostart, pageOptions } from '#app/shell/page-address';
import { useShell } from '#app/shell/shell-model';
import { followViewport } from '#app/shell/viewport-model';
import { loadPhrases } from '#ui/language/i18n';

void boot();

async function boot(): Promise<void> {
  beginStartUp();
  trackInstallPrompt();
  followViewport();
  followBackButton();
  followSound();
  followWakeLock();
  followAccountSession();
  connectAfterGate();
  preloadBattle();
  preloadReturn(loadBattleScreen);
  syncCloudSettings();
  await Promise.all([loadPhrases(), hasAutostart && autostart()]);
  flushSync(() => createRoot(document.getElementById('app')!).render(<AppRoot />));
  void keepFirstRelease(hasAutostart ? undefined : preloadLobby());
}

/**
 * The lobby comes after the start screen, so it is loaded while the player is still there, but not before the
 * pictures that he is looking at.
 */
async function preloadLobby(): Promise<void> {
  await Promise.allSettled(Array.from(document.images, (image) => image.decode()));
  // What fails here is loaded again when the player enters.
  await Promise.allSettled([
    import('#app/lobby/ensure-lobby-client'),
    import('#app/lobby/screen/connected-lobby.tsx'),
  ]);
  // Not awaited, because the match may still run in another tab.
  beginReturn().catch(() => {});
}

/**
 * The lobby's connection also loads the hero catalog, which the start screen does not need. Matches stored
 * earlier are sent at this point as well.
 */
function connectAfterGate(): void {
  const stop = useShell.subscribe(async ({ screen }) => {
    if (screen === 'gate') return;
    stop();
    (await import('#app/lobby/ensure-lobby-client')).ensureLobbyClient();
    (await import('#app/battle/results/match-confirmation')).followKeptMatches();
  });
}

/**
 * Players who are choosing a hero will see the battle next, so everything that does not depend on their
 * choice is loaded in advance.
 */
function preloadBattle(): void {
  useShell.subscribe(async ({ screen }, before) => {
    if (screen === before.screen || (screen !== 'draft' && screen !== 'online_draft')) return;
    try {
      await loadBattleScreen();
      await (await import('#app/battle/session/ready-battle')).readyBattle(screen === 'draft');
    } catch {
      // The battle will try again and report the error.
    }
  });
}

async function autostart(): Promise<void> {
  if (apiClient.loggedIn) void refreshAccountData();
  const [{ autostartLaunch }, BattleScreen] = await Promise.all([
    import('#app/boot/autostart'),
    loadBattleScreen(),
  ]);
  // The code of the battle is already loaded, so the loading screen for it is not needed.
  SCREENS.battle = BattleScreen;
  launchBattle(autostartLaunch(pageOptions));
}
