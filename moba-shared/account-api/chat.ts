import type { ChatMessage } from '../lobby/lobby-messages';
import type { LobbyChatLine } from '../lobby/lobby-records';
import { get, post, repeatable, settledOnce } from './operation';

export const CHAT_OPERATIONS = {
  /** For horns, and for players without an open lobby socket. */
  sendSocialChat: settledOnce(
    post('/chat', (regionId: string, message: ChatMessage) => ({
      regionId,
      ...message,
    })).answers<{ line?: LobbyChatLine }>(),
  ),
  /** The latest lines, oldest first. */
  socialChatHistory: get(
    '/chat',
    (regionId: string, channel: string, peerRoleId: string | undefined, limit: number) => ({
      regionId,
      channel,
      peerRoleId,
      limit,
    }),
  ).answers<{ messages: LobbyChatLine[] }>(),
  /** The player has read what this one has written to him, up to a line sent at that time. */
  readWhispers: repeatable(
    post('/chat/read', (regionId: string, peerRoleId: string, until: number) => ({
      regionId,
      peerRoleId,
      until,
    })).answers(),
  ),
};
