import { useBattle } from '#app/battle/battle-model';
import { hasHumanTeammate } from '#app/battle/hud/hud-texts';
import type { BattleSession } from '#app/battle/session/battle-session';
import { endTeamVoice, teamVoice } from '#app/online/voice/team-voice';
import type { VoiceMode } from '#app/online/voice/team-voice-chat';
import { useLobby } from '#app/shell/lobby-model';
import type { HudSnapshot } from '#shared/view/hud-snapshot';

/** Whoever has only bots around has nobody to talk to, and sees no voice control. */
export function canTalkToSomebody(hud: HudSnapshot | null): boolean {
  const { party } = useLobby.getState();
  const isWithFriends = teamVoice.getSnapshot().connected || (party?.members.length ?? 0) > 1;
  return isWithFriends || (hud !== null && hasHumanTeammate(hud));
}

/**
 * Connects the speaker and microphone buttons beside the touch minimap with the voice chat. Returns a
 * function that stops this.
 */
export function followVoice({ client, launch }: BattleSession): () => void {
  const { mobileUiHandlers, mobileHud } = client;
  // Viewers have no voice control.
  if (launch.spectate) endTeamVoice();
  const choose = async (mode: VoiceMode) => {
    await teamVoice.setMode(mode, 'match');
    const { statusNote } = teamVoice.getSnapshot();
    if (statusNote) mobileHud.showToast(statusNote);
  };
  mobileUiHandlers.onToggleVoiceSpeaker = (muted) => void choose(muted ? 'off' : 'listen');
  mobileUiHandlers.onToggleVoiceMic = (muted) => void choose(muted ? 'listen' : 'open');
  const showButtons = ({ hud }: { hud: HudSnapshot | null }) => {
    const showVoice = canTalkToSomebody(hud);
    if (showVoice !== mobileHud.sceneCapabilities.showVoice) mobileHud.setSceneCapabilities({ showVoice });
  };
  showButtons(useBattle.getState());
  const stops = [
    useBattle.subscribe(showButtons),
    teamVoice.subscribe(({ mode, muted }) => mobileHud.setVoiceState(mode === 'off', muted)),
  ];
  return () => {
    for (const stop of stops) stop();
  };
}
