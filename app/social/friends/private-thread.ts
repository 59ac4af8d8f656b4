/*
 * Loads, merges and sends the private messages between the player and one partner. Sending prefers
 * the lobby socket and falls back to an API request when the socket is not ready. Just the
 * fallback adds the line to the lobby chat itself.
 */
import { apiClient } from '#app/account/api-client';
import { getSelectedRegionId } from '#app/account/region-choice';
import { inOrder } from '#app/lobby/chat/chat-history';
import { ownLine } from '#app/lobby/chat/send-chat';
import { lobbyClient } from '#app/online/link/lobby-client';
import { addChatLine } from '#app/shell/lobby-model';
import type { ChatOptions } from '#shared/lobby/lobby-messages';
import type { LobbyChatLine } from '#shared/lobby/lobby-records';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';

/**
 * Fewer lines are loaded than shown, which leaves room for live ones: next to 45 loaded lines, 35
 * others fit before the oldest drop out.
 */
const LOADED_LINES = 45;
const SHOWN_LINES = 80;

export async function loadThread(partnerId: string): Promise<LobbyChatLine[]> {
  return (await apiClient.socialChatHistory(getSelectedRegionId(), 'private', partnerId, LOADED_LINES))
    .messages;
}

/** Returns the messages between two players without duplicates, oldest first. */
export function threadOf(
  lines: readonly LobbyChatLine[],
  myRoleId: string,
  partnerId: string,
): LobbyChatLine[] {
  // A line without `toRoleId` counts as sent to this player. With me = A and partner = B, B→A and
  // A→B pass, while B→C is dropped.
  const thread = lines.filter(({ channel, fromRoleId, toRoleId = myRoleId }) => {
    const isTheirs = fromRoleId === partnerId ? toRoleId === myRoleId : toRoleId === partnerId;
    return channel === 'private' && isTheirs;
  });
  // The cut comes after sorting because a negative slice keeps the end of the list, which is where
  // the newest lines are.
  return inOrder(thread).slice(-SHOWN_LINES);
}

/**
 * The message appears after the server has accepted it: the socket sends it back, and other requests contain
 * it in their reply.
 */
export async function whisper(partnerId: string, text: string, options?: ChatOptions): Promise<void> {
  if (lobbyClient.isReady) return lobbyClient.sendPrivateChat(partnerId, text, options);
  const { line, delivered } = await apiClient.sendPrivateChat(
    getSelectedRegionId(),
    partnerId,
    text,
    options?.key,
  );
  // The server's own record of the line is preferred. Without one, the line is built from what was
  // sent, so the message still appears.
  addChatLine(line ?? ownLine({ channel: 'private', toRoleId: partnerId, text, ...options }));
  if (!delivered) showToast(say('对方暂未在线，已转为离线传音留言', 'Stored as offline message'));
}
