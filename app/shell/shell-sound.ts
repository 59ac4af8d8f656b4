/*
 * Drives the app's audio from its stores: volumes from the settings, music from the screen, muting
 * from the battle, and effects from matchmaking and clicks. Starting it applies the current
 * volumes and music once and then subscribes, because a store reports only later changes. Nothing
 * here ends the subscriptions, so they last as long as the page.
 */
import { useBattle } from '#app/battle/battle-model';
import { useLobby } from '#app/lobby/lobby-model';
import type { AudioSettings } from '#app/settings/client-settings';
import { useSettings } from '#app/settings/settings-model';
import { type AppScreen, useShell } from '#app/shell/shell-model';
import { appAudio } from '#client/interface-audio/app-audio';
import { GESTURES } from '#client/sound/audio-context';

/** Battles and adventures bring their own. */
const MUSIC: Partial<Record<AppScreen, string>> = {
  gate: 'lobby',
  title: 'lobby',
  ranked_hall: 'lobby',
  party: 'lobby',
  draft: 'draft',
  online_draft: 'draft',
};
const CONTROLS =
  'button, summary, [role="tab"], [role="switch"], input[type="checkbox"], input[type="radio"]';
const CLICK_VOLUME = 0.55;

/** Gives the screens' sound its volumes, its music and the first gesture, and a click to every control. */
export function followSound(): void {
  void appAudio.syncVoiceManifest();
  applyVolumes(useSettings.getState().settings.audio);
  useSettings.subscribe(({ settings }) => applyVolumes(settings.audio));
  wishMusic(useShell.getState().screen);
  useShell.subscribe(({ screen }, before) => screen !== before.screen && wishMusic(screen));
  followMatchmaking();
  // Muting depends on both the battle's flag and the screen, so a change of either store has to
  // check it.
  useBattle.subscribe(followBattleMute);
  useShell.subscribe(followBattleMute);
  // A phone may take the output away again, for a call.
  for (const gesture of GESTURES)
    addEventListener(gesture, () => appAudio.unlock(), { capture: true, passive: true });
  // The capture phase runs before the control's own handlers, so the count of effects is taken
  // before they can play one.
  addEventListener('click', clickControl, { capture: true });
  document.addEventListener('visibilitychange', () => appAudio.setBackgroundSuspended(document.hidden));
}

function applyVolumes(audio: AudioSettings): void {
  // The settings are percentages and the buses take fractions: 80 becomes 0.8.
  appAudio.setBusVolumes({
    master: audio.master / 100,
    bgm: audio.bgm / 100,
    sfx: audio.sfx / 100,
    voice: audio.voice / 100,
    announcer: audio.announcer / 100,
    ui: audio.ui / 100,
    ping: audio.ping / 100,
  });
  appAudio.setVoiceLocale(audio.voiceLang);
}

function wishMusic(screen: AppScreen): void {
  const id = MUSIC[screen];
  // A screen without an entry, such as the battle, stops the lobby's music.
  if (id) appAudio.playBgm(id);
  else appAudio.stopBgm();
}

/** A battle's mute button silences the clicks of its panels too. */
function followBattleMute(): void {
  // Outside the battle screen this is false, so leaving a muted battle brings the sound back.
  const muted = useShell.getState().screen === 'battle' && useBattle.getState().soundMuted;
  // The mute can only be toggled here, so it is compared first; otherwise every unrelated change
  // of the stores would flip it.
  if (muted !== appAudio.isMuted()) appAudio.toggleMute();
}

function followMatchmaking(): void {
  useLobby.subscribe((now, before) => {
    // The server's check takes precedence over the local one of a match against bots.
    const check = now.readyCheck ?? now.localReadyCheck;
    const checkBefore = before.readyCheck ?? before.localReadyCheck;
    // A change plays one sound at most, the first that applies. A new proposal id means another
    // match was found; the same id with the player's acceptance newly set plays the accept sound.
    if (check && check.proposalId !== checkBefore?.proposalId) appAudio.playSfx('ui_match_found');
    else if (check?.meAccepted && !checkBefore?.meAccepted) appAudio.playSfx('ui_match_accept');
    else if (now.queue && !before.queue) appAudio.playSfx('ui_queue_start');
    else if (now.pendingInvite && !before.pendingInvite) appAudio.playSfx('ping');
  });
}

/** A control whose press makes a sound of its own does not click as well. */
function clickControl({ target }: MouseEvent): void {
  // The click may land on an icon or text inside the control, so the search goes up from there.
  const control = target instanceof Element ? target.closest(CONTROLS) : null;
  if (!control || control.ariaDisabled === 'true') return;
  const { effectsPlayed } = appAudio;
  // Runs after the click's handlers: if the count has moved from 7 to 8 meanwhile, the control
  // made its own sound and the click is left out.
  setTimeout(() => appAudio.effectsPlayed === effectsPlayed && appAudio.playSfx('ui_click', CLICK_VOLUME));
}
