import type { WorldState } from '#adventure/world/state/world-state';

const KEPT_CHAT_MESSAGES = 24;

/** A chat message of the world itself, which each player reads in his own language. */
export function announce(state: WorldState, { sender, text }: { sender: string; text: string }): void {
  const timestampMs = state.now();
  state.chatMessages = [
    ...state.chatMessages.slice(-KEPT_CHAT_MESSAGES),
    {
      id: state.nextId(`rot_${timestampMs}`),
      channel: 'world',
      region: state.player.region,
      sender,
      text,
      timestampMs,
      isSystem: true,
    },
  ];
}
