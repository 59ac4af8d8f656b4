import { useAccount } from '#app/account/account-model';
import { apiClient } from '#app/account/api-client';
import { lobbyClient } from '#app/online/link/lobby-client';
import { addChatLine, useLobby } from '#app/shell/lobby-model';
import type { ChatMessage } from '#shared/lobby/lobby-messages';
import type { LobbyChatLine } from '#shared/lobby/lobby-records';
import { say } from '#ui/language/i18n';

/**
 * Sends a line through the lobby's socket, or through the account server if the socket is down. Rejects with
 * a message that can be shown.
 */
export async function sendChat(message: ChatMessage): Promise<void> {
  const { channel, text, toRoleId, kind, key } = message;
  if (!apiClient.loggedIn) throw new Error(say('请先登录天命账号后发言', 'Sign in to chat'));
  if (channel === 'party' && !useLobby.getState().party)
    throw new Error(say('当前不在队伍中，请先创建或加入队伍', 'Join a party first'));
  if (channel === 'private' && !toRoleId)
    throw new Error(say('请先选择一位道友进行私聊', 'Select a friend to whisper'));

  // Only the account server recognises a horn whose answer was lost, which must not be used up twice.
  if (channel === 'party' || (lobbyClient.isReady && kind !== 'horn')) {
    const senders = {
      world: lobbyClient.sendWorldChat,
      recruit: lobbyClient.sendRecruitChat,
      sect: lobbyClient.sendSectChat,
      party: lobbyClient.sendPartyChat,
      draft: lobbyClient.sendDraftChat,
      custom: lobbyClient.sendCustomChat,
    };
    return channel === 'private'
      ? lobbyClient.sendPrivateChat(toRoleId!, text, { kind, key })
      : senders[channel](text, { kind, key });
  }
  const { line } = await apiClient.sendSocialChat(useAccount.getState().regionId, message);
  if (!lobbyClient.isReady) addChatLine(line ?? ownLine(message));
}

/** For servers that accept a line without sending it back. */
export function ownLine({ channel, toRoleId, text, kind }: ChatMessage): LobbyChatLine {
  const at = Date.now();
  const { summonerName, avatarHeroId: fromAvatarHeroId } = useAccount.getState().profile;
  const from = {
    fromRoleId: useLobby.getState().roleId,
    fromName: summonerName || say('我', 'Me'),
    fromAvatarHeroId,
  };
  return { id: `local_${at}`, channel, ...from, toRoleId, text, at, kind };
}
