import { useBattle } from '#app/battle/battle-model';
import { volumesOf } from '#app/settings/client-settings';
import { followLanguage, useSettings } from '#app/settings/settings-model';
import { useLobby } from '#app/shell/lobby-model';
import { type AppScreen, useShell } from '#app/shell/shell-model';
import { appAudio } from '#client/interface-audio/app-audio';
import { GESTURES } from '#client/sound/audio-context';
import { i18n } from '#ui/language/i18n';

/** Music of each screen. Battles have their own. */
const MUSIC: Partial<Record<AppScreen, string>> = {
  gate: 'lobby',
  title: 'lobby',
  ranked_hall: 'lobby',
  party: 'lobby',
  draft: 'draft',
  online_draft: 'draft',
  stage_mode: 'battle_normal',
  open_world: 'lobby',
};
const CONTROLS =
  'button, summary, [role="tab"], [role="switch"], input[type="checkbox"], input[type="radio"]';
const CLICK_VOLUME = 0.55;

/** Connects the sound of the screens to the settings, the current screen and the player's input. */
export function followSound(): void {
  void appAudio.syncVoiceManifest();
  applyVolumes();
  useSettings.subscribe(applyVolumes);
  i18n.onChange(followLanguage);
  playScreenMusic();
  useShell.subscribe(({ screen }, before) => screen !== before.screen && playScreenMusic());
  useBattle.subscribe(({ ready }, before) => ready !== before.ready && playScreenMusic());
  document.addEventListener('visibilitychange', followBackground);
  useLobby.subscribe(followBackground);
  followMatchmaking();
  useBattle.subscribe(followBattleMute);
  useShell.subscribe(followBattleMute);
  // A phone may stop the sound again, for example during a call, so it is unlocked on every touch or key.
  for (const gesture of GESTURES)
    addEventListener(gesture, () => appAudio.unlock(), {
      capture: true,
      passive: true,
    });
  addEventListener('click', clickControl, { capture: true });
}

/** Hidden pages are silent, except to call the player back to a match that was found or to its draft. */
function followBackground(): void {
  const { readyCheck, localReadyCheck, onlineDraft } = useLobby.getState();
  const isAwaited = readyCheck || localReadyCheck || onlineDraft;
  appAudio.setBackgroundSuspended(document.hidden && !isAwaited);
}

function applyVolumes(): void {
  const { audio } = useSettings.getState().settings;
  appAudio.setBusVolumes(volumesOf(audio));
  appAudio.setVoiceLocale(audio.voiceLang);
}

/** The draft's music continues until the battle can be seen and plays its own. */
function playScreenMusic(): void {
  const { screen } = useShell.getState();
  const { launch, ready } = useBattle.getState();
  const isLoading = screen === 'battle' && launch && !ready;
  const id = isLoading ? MUSIC.draft : MUSIC[screen];
  if (id) appAudio.playBgm(id);
  else appAudio.stopBgm();
}

/** Muting a battle also mutes the clicks in its panels. */
function followBattleMute(): void {
  const muted = useShell.getState().screen === 'battle' && useBattle.getState().soundMuted;
  if (muted !== appAudio.isMuted()) appAudio.toggleMute();
}

function followMatchmaking(): void {
  useLobby.subscribe((now, before) => {
    const check = now.readyCheck ?? now.localReadyCheck;
    const checkBefore = before.readyCheck ?? before.localReadyCheck;
    if (check && check.proposalId !== checkBefore?.proposalId) appAudio.playSfx('ui_match_found');
    else if (check?.meAccepted && !checkBefore?.meAccepted) appAudio.playSfx('ui_match_accept');
    else if (now.queue && !before.queue) appAudio.playSfx('ui_queue_start');
  });
}

/** Plays a click, unless pressing the control has already played another sound. */
function clickControl({ target }: MouseEvent): void {
  const control = target instanceof Element ? target.closest(CONTROLS) : null;
  if (!control || control.ariaDisabled === 'true') return;
  const { effectsPlayed } = appAudio;
  setTimeout(() => appAudio.effectsPlayed === effectsPlayed && appAudio.playSfx('ui_click', CLICK_VOLUME));
}
