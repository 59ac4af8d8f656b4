import { teamVoice } from '#app/lobby/voice/team-voice';
import type { GameClient } from '#client/game-client/game-client';

/** Ties the speaker and the microphone beside the touch minimap to team voice, both ways. Returns what ends that. */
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
