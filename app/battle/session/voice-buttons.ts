import { useAccount } from '#app/account/account-model';
import type { BattleSession } from '#app/battle/session/battle-session';
import { endTeamVoice, teamVoice } from '#app/online/voice/team-voice';
import type { VoiceMode } from '#app/online/voice/team-voice-chat';
import { say } from '#ui/language/i18n';

/**
 * Connects the speaker and microphone buttons beside the touch minimap with the voice chat. Returns a
 * function that stops this.
 */
export function followVoice({ client, launch }: BattleSession): () => void {
  const { mobileUiHandlers, mobileHud } = client;
  // Viewers have no voice control.
  if (launch.spectate) endTeamVoice();
  const showMode = (mode: VoiceMode) =>
    mobileHud.setVoiceState(mode === 'off', mode === 'off' || mode === 'listen');
  const choose = async (mode: VoiceMode) => {
    if (!useAccount.getState().online) {
      showMode('off');
      mobileHud.showToast(say('登录后可与队友语音', 'Sign in to talk with teammates'));
      return;
    }
    await teamVoice.setMode(mode, 'match');
    const { statusNote } = teamVoice.getSnapshot();
    if (statusNote) mobileHud.showToast(statusNote);
  };
  mobileUiHandlers.onToggleVoiceSpeaker = (muted) => void choose(muted ? 'off' : 'listen');
  mobileUiHandlers.onToggleVoiceMic = (muted) => void choose(muted ? 'listen' : 'open');
  return teamVoice.subscribe(({ mode }) => showMode(mode));
}
