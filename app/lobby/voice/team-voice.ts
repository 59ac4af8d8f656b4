import { lobbyClient } from '#app/lobby/link/lobby-client';
import { TeamVoiceChat } from '#app/lobby/voice/team-voice-chat';
import { useShell } from '#app/shell/shell-model';

const TALK_KEY = 'KeyV';

export const teamVoice = new TeamVoiceChat(lobbyClient);

// The key talks also while the control is put away, but not in a text field.
globalThis.addEventListener?.(
  'keydown',
  ({ code, target }) => {
    const isTyping = target instanceof Element && target.matches(':read-write');
    if (code === TALK_KEY && !isTyping) teamVoice.setPttActive(true);
  },
  true,
);
globalThis.addEventListener?.(
  'keyup',
  ({ code }) => code === TALK_KEY && teamVoice.setPttActive(false),
  true,
);
globalThis.addEventListener?.('blur', () => teamVoice.setPttActive(false));

// No microphone stays open where no control shows it.
useShell.subscribe(({ screen }, before) => {
  if (screen !== before.screen && screen !== 'battle' && screen !== 'online_draft') teamVoice.leave();
});
