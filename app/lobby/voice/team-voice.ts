import { lobbyClient } from '#app/lobby/link/lobby-client';
import { TeamVoiceChat } from '#app/lobby/voice/team-voice-chat';
import { useShell } from '#app/shell/shell-model';

const TALK_KEY = 'KeyV';

export const teamVoice = new TeamVoiceChat(lobbyClient);

// The key also works while the voice control is hidden, but not while the player is typing.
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

// The microphone must not stay open on screens that have no voice control.
useShell.subscribe(({ screen }, before) => {
  if (screen !== before.screen && screen !== 'battle' && screen !== 'online_draft') teamVoice.leave();
});
