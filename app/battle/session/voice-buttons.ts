import { teamVoice } from '#app/online/voice/team-voice';
import type { GameClient } from '#client/game-client/game-client';

/**
 * Connects the speaker and microphone buttons beside the touch minimap with the voice chat. Returns a
 * function that stops this.
 */
export function followVoice({ mobileUiHandlers, mobileHud }: GameClient): () => void {
  mobileUiHandlers.onToggleVoiceSpeaker = (muted) =>
    void teamVoice.setMode(muted ? 'off' : 'listen', 'match');
  mobileUiHandlers.onToggleVoiceMic = async (muted) => {
    await teamVoice.setMode(muted ? 'listen' : 'open', 'match');
    const { statusNote } = teamVoice.getSnapshot();
    if (statusNote) mobileHud.showToast(statusNote);
  };
  return teamVoice.subscribe(({ mode }) =>
    mobileHud.setVoiceState(mode === 'off', mode === 'off' || mode === 'listen'),
  );
}
