import { lobbyClient } from '#app/online/link/lobby-client';
import { TeamVoiceChat } from '#app/online/voice/team-voice-chat';
import { useLobby } from '#app/shell/lobby-model';
import { type AppScreen, LOBBY_SCREENS, useShell } from '#app/shell/shell-model';
import { TALK_KEY } from '#shared/input/keybinds';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';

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

/**
 * With whom the player talks on the screens that have a voice control. In a party, the lobby's other screens have
 * one, too.
 */
const SCOPES: Partial<Record<AppScreen, string>> = {
  party: 'party',
  online_draft: 'match',
  battle: 'match',
};

useShell.subscribe((now, before) => now.screen !== before.screen && followPlayer());
useLobby.subscribe((now, before) => now.party !== before.party && !now.party && followPlayer());

function followPlayer(): void {
  const { screen } = useShell.getState();
  const isWithParty = LOBBY_SCREENS.includes(screen) && useLobby.getState().party !== null;
  const scope = SCOPES[screen] ?? (isWithParty && 'party');
  if (scope) teamVoice.moveTo(scope);
  else endTeamVoice();
}

/** For places without a voice control: the microphone must not stay open where it cannot be closed. */
export function endTeamVoice(): void {
  const { connected } = teamVoice.getSnapshot();
  // The player may still be answering whether the page may use the microphone.
  teamVoice.leave();
  if (connected) showToast(say('已退出队伍语音频道', 'You have left team voice'));
}
