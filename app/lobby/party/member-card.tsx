/*
 * Draws the places of a party: a card with portrait, rank and marks for a member, and a plain card
 * for a free place. The leader's tools lie beside the member's card, not inside it, so pressing
 * them doesn't open the profile as well. Who may do what is decided from the room's props at each
 * render, and actions go back through its callbacks. The panel keys cards by place, not by person,
 * so a mounted card can pass from one member to another.
 */
import { useViewport } from '#app/shell/viewport-model';
import { getUiHero } from '#catalog/heroes/hero-catalog';
import { wishesIn } from '#shared/lanes/lane-wishes';
import type { PartyMember } from '#shared/lobby/lobby-records';
import { Button } from '#ui/controls/button.tsx';
import { Card } from '#ui/controls/card.tsx';
import { ASLEEP_MS, useRecentChange } from '#ui/controls/use-recent-change';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { LaneIcon } from '#ui/icons/icons.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { useStrayClickGuard } from '#ui/layers/use-stray-click-guard';
import { Badge } from '#ui/marks/badge.tsx';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import { Picture } from '#ui/pictures/picture.tsx';
import { RankEmblem } from '#ui/rank/rank-emblem.tsx';
import { rankLabel } from '#ui/rank/rank-label';
import text from '#ui/theme/text.module.css';
import { BondIcon } from './friend-row.tsx';
import styles from './party.module.css';
import type { PartyRoomProps } from './party-props';
import { isAbsent } from './party-rules';
import { presenceStatusInfo } from './presence';

export function MemberCard({ room, member }: { room: PartyRoomProps; member: PartyMember }) {
  const { say, zh } = useI18n();
  // For the player's own card, the panel passes a `ready` that may be ahead of the server's state.
  const { roleId, name, avatarHeroId, ready, lanes, rank, sectName } = member;
  // Shown for absent members alone. For the others, the badge tells whether they are ready.
  const { label, tone } = presenceStatusInfo(member.status, zh);
  const { leaderRoleId } = room.party;
  // The player's own card is highlighted and gets no tools, so leaders can neither remove
  // themselves nor hand the lead to themselves.
  const isMe = roleId === room.myRoleId;
  // When a member leaves, the next one's card moves under the pointer of whoever presses again on a slow line.
  const guard = useStrayClickGuard(useRecentChange(roleId, ASLEEP_MS));
  // Absence outranks readiness: an absent member shows the presence label even if `ready` is true.
  // A leader who is present gets the crown and no badge, since leaders start the search instead of
  // declaring themselves ready. The tools vanish during a search, so membership can't be changed
  // from here then. `guard` sits in the capture phase, where it sees a click before the buttons do
  // and can still stop it.
  return (
    <div className={styles.member} data-absent={isAbsent(member)}>
      <Card
        selected={isMe}
        tone="azure"
        title={say(`查看 ${name} 仙友名片`, `View ${name}'s profile`)}
        onClick={() => room.onInspectPlayer(roleId)}
      >
        <span className={styles.marks}>
          {roleId === leaderRoleId && <LineGlyphIcon name="crown" size={22} />}
          {isAbsent(member) ? (
            <Badge tone={tone}>{label}</Badge>
          ) : (
            roleId !== leaderRoleId && (
              <Badge tone={ready ? 'jade' : 'plain'}>
                {ready ? `✓ ${say('就绪', 'Ready')}` : say('待准备', 'Not ready')}
              </Badge>
            )
          )}
          {wishesIn(room.party.modeId, lanes).map((lane) => (
            <LaneIcon key={lane} lane={lane} />
          ))}
        </span>
        <span className={styles.portrait}>
          <Picture
            src={getUiHero(avatarHeroId).portraitUrl}
            className={styles.art}
            fallback={<HeroAvatar heroId={avatarHeroId} size={64} className={styles.avatar} />}
          />
          <BondIcon relationType={member.relationType} />
        </span>
        <span className={styles.about}>
          <strong className={text.oneLine}>{name}</strong>
          {sectName && <small className={text.oneLine}>[{sectName}]</small>}
          <small>
            <RankEmblem rank={rank} size={22} /> {rankLabel(rank, { compact: true })}
          </small>
        </span>
      </Card>
      {leaderRoleId === room.myRoleId && !isMe && !room.isQueuing && (
        <div className={styles.leaderTools} onClickCapture={guard}>
          <Button size="small" onClick={() => room.onTransferLeader(roleId)}>
            {say('移交队长', 'Make leader')}
          </Button>
          <Button size="small" onClick={() => room.onKickMember(roleId)}>
            {say('请离房间', 'Remove')}
          </Button>
        </div>
      )}
    </div>
  );
}

/**
 * What a press does is up to the caller. The panel opens the invitations and copies the code.
 */
export function EmptySlot({ onClick }: { onClick: () => unknown }) {
  const { say } = useI18n();
  // Selects a yes or no instead of the whole viewport, as nothing else there matters to the card.
  const isPc = useViewport((viewport) => viewport.controlMode === 'pc');
  return (
    <Card
      className={styles.empty}
      title={say('点击复制房号或从右侧邀请好友', 'Copy the code, or invite a friend')}
      onClick={onClick}
    >
      <span>{isPc ? '+' : '?'}</span>
      <small>{say('邀请道友', 'Invite')}</small>
    </Card>
  );
}
