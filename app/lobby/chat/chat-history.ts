import { apiClient } from '#app/account/api-client';
import { orNothing } from '#app/account/api-error';
import { getSelectedRegionId } from '#app/account/region-choice';
import { useLobby } from '#app/shell/lobby-model';
import type { LobbyChatChannel, LobbyChatLine } from '#shared/lobby/lobby-records';

const LOADED_LINES = 50;

/** What was said before the player came. Recruiting cards are left out, because their parties may be gone. */
export async function loadChatHistory(
  channel: LobbyChatChannel,
  partnerId?: string,
): Promise<LobbyChatLine[]> {
  const isKept = ['world', 'sect', 'private'].includes(channel);
  if (!isKept || !apiClient.loggedIn) return [];
  return (await apiClient.socialChatHistory(getSelectedRegionId(), channel, partnerId, LOADED_LINES))
    .messages;
}

/** Adds what the realm and the sect said while the line was lost. The server sends all other lines again by itself. */
export async function catchUpOnChat(since: number): Promise<void> {
  const { roleId } = useLobby.getState();
  const channels = [loadChatHistory('world'), loadChatHistory('sect')];
  const lines = (await Promise.all(channels.map(orNothing))).flatMap((lines) => lines ?? []);
  const missed = lines.filter(({ at }) => at >= since);
  if (roleId === useLobby.getState().roleId)
    useLobby.setState(({ worldChat }) => ({ worldChat: inOrder([...worldChat, ...missed]) }));
}

/** Otherwise, what is read here would be marked again on the player's other device, and at his next visit. */
export function tellReadWhispers(): void {
  useLobby.subscribe((now, before) => {
    // With a new connection or role, the marks are set anew.
    if (now.line !== before.line || now.roleId !== before.roleId) return;
    const read = before.unreadWhisperers.filter((writer) => !now.unreadWhisperers.includes(writer));
    for (const writer of new Set(read)) {
      const isTheirs = (line: LobbyChatLine) => line.channel === 'private' && line.fromRoleId === writer;
      // Where much is said, the line is no longer kept here, but has been read in the history.
      const until = now.worldChat.findLast(isTheirs)?.at ?? Date.now() + now.dateOffsetMs;
      apiClient.readWhispers(getSelectedRegionId(), writer, until).catch(() => {});
    }
  });
}

/** Lines that were both loaded and heard are shown once. The oldest come first. */
export function inOrder(lines: readonly LobbyChatLine[]): LobbyChatLine[] {
  const known = new Map<string, LobbyChatLine>();
  for (const line of lines) {
    const { id, fromRoleId, at, text } = line;
    const key = id ? `id:${id}` : `${fromRoleId}:${at}:${text}`;
    if (!known.has(key)) known.set(key, line);
  }
  return [...known.values()].sort((one, other) => one.at - other.at);
}
