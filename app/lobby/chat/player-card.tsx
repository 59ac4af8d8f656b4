/*
 * Shows a small window about the sender of a chat line, with buttons to open the profile, whisper
 * or ask for friendship. Name, avatar and sect come from the line itself, so nothing has to be
 * loaded first. The account's friends and the lobby's role id decide which buttons work and
 * whether a presence badge appears.
 */
import { useAccount } from '#app/account/account-model';
import { presenceStatusInfo } from '#app/lobby/party/presence';
import { useLobby } from '#app/shell/lobby-model';
import { openPanel } from '#app/shell/shell-model';
import type { LobbyChatLine } from '#shared/lobby/lobby-records';
import { Button } from '#ui/controls/button.tsx';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { say } from '#ui/language/i18n';
import { useI18n } from '#ui/language/use-i18n';
import { Window } from '#ui/layers/window.tsx';
import { Badge } from '#ui/marks/badge.tsx';
import text from '#ui/theme/text.module.css';
import styles from './chat.module.css';
import { requestFriendship } from './friend-request';

interface PlayerCardProps {
  /**
   * The card shows the sender as this line recorded them, even if a friend entry has newer data.
   */
  sender: LobbyChatLine;
  onWhisper: (roleId: string) => void;
  onClose: () => void;
}

export function PlayerCard({ sender, onWhisper, onClose }: PlayerCardProps) {
  const { zh } = useI18n();
  const { fromRoleId: roleId, fromName: name, fromAvatarHeroId, sectName } = sender;
  // Undefined for anyone who is not a friend. The gold button is then enabled, unless the card is
  // the player's own.
  const friend = useAccount((account) => account.friends.find((known) => known.roleId === roleId));
  // On their own card, players can open the profile, but neither whisper to themselves nor
  // befriend themselves.
  const isMe = useLobby((lobby) => lobby.roleId === roleId);
  // Status is known only from the friend entry, so strangers get no badge.
  const presence = friend && presenceStatusInfo(friend.status, zh);
  const buttons = (
    <>
      <Button size="small" onClick={() => openPanel('profile', roleId)}>
        {say('主页', 'Profile')}
      </Button>
      <Button size="small" disabled={isMe} onClick={() => onWhisper(roleId)}>
        {say('私聊', 'Whisper')}
      </Button>
      <Button
        size="small"
        variant="gold"
        disabled={isMe || Boolean(friend)}
        onClick={() => requestFriendship(roleId, name)}
      >
        {friend ? say('已是道友', 'Friends') : say('结交', 'Add friend')}
      </Button>
    </>
  );
  return (
    <Window
      title={say('仙友名片', 'Player')}
      size="small"
      footer={buttons}
      className={styles.card}
      onClose={onClose}
    >
      <HeroAvatar heroId={fromAvatarHeroId} size={72} frame="gold" />
      <strong>{name}</strong>
      <p className={text.faint}>{`${sectName ? `[${sectName}] · ` : ''}ID ${roleId}`}</p>
      {presence && <Badge tone={presence.tone}>{presence.label}</Badge>}
    </Window>
  );
}
