import type { OpenWorld } from '#adventure/open-world/open-world';
import type { WorldChatChannel } from '#adventure/visit/world-messages';

export const LONGEST_LINE = 200;

/** Returns true if the message was sent. The server distributes it to everyone, including the sender. */
export function sayInWorld(open: OpenWorld, channel: WorldChatChannel, text: string): boolean {
  const line = text.trim().slice(0, LONGEST_LINE);
  if (!line) return false;
  const isSent = open.socket.getStatus().mode === 'online' && open.socket.sendChat(channel, line);
  if (!isSent) open.notice('联网后方可传音', 'You can speak once you are online');
  return isSent;
}
