/*
 * Shows the members of the player's sect and the applications to it. The roster hands each member,
 * with the player's own role, to a row that combines the loaded record with live data from the
 * lobby and offers what the two roles permit. Applications are drawn from their own list, with two
 * answers for each. Nothing here keeps state: clicks go to the sect and party actions, and changes
 * return through the props and the lobby store.
 */
import layout from '#app/collection/prep/prep.module.css';
import { isPlayerRoleId, presenceStatusInfo } from '#app/lobby/party/presence';
import { inviteFriend } from '#app/lobby/party-actions';
import { useLobby } from '#app/shell/lobby-model';
import { openPanel } from '#app/shell/shell-model';
import type { OwnSect, SectApplication, SectMember } from '#shared/account-api/sects';
import type { SectRoleId } from '#shared/social/sect-roles';
import { allowedMemberActions, type SectMemberAction } from '#shared/social/sect-rules';
import type { TextPair } from '#shared/text/text-pair';
import { translate } from '#shared/text/translate';
import { Button, IconButton } from '#ui/controls/button.tsx';
import { onFirstClick } from '#ui/controls/steady-press';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Badge } from '#ui/marks/badge.tsx';
import type { LineGlyphName } from '#ui/ornaments/line-glyphs';
import { Empty, List, Row } from '#ui/surfaces/list.tsx';
import text from '#ui/theme/text.module.css';
import { sectText } from './preset-texts';
import { applySectMemberAction, reviewSectApplication } from './sect-actions';
import styles from './sects.module.css';

/**
 * The record type demands an entry for each action, so a new one in the rules does not compile
 * until it has a glyph and texts here. Both pairs are spread into say, Chinese first: name becomes
 * the button's label, word its short caption.
 */
const ACTIONS: Record<SectMemberAction, { glyph: LineGlyphName; name: TextPair; word: TextPair }> = {
  promote: { glyph: 'up', name: ['晋升职务', 'Promote'], word: ['晋升', 'Promote'] },
  demote: { glyph: 'down', name: ['降低职务', 'Demote'], word: ['降职', 'Demote'] },
  transfer_leader: { glyph: 'crown', name: ['禅让宗主', 'Transfer Leader'], word: ['禅让', 'Transfer'] },
  kick: { glyph: 'gate_exit', name: ['请离宗门', 'Kick'], word: ['请离', 'Kick'] },
};

/**
 * An empty announcement gives way to the motto. Only the motto passes through sectText; an
 * announcement is shown exactly as it was written.
 */
export function SectRoster({ sect, myRole }: { sect: OwnSect; myRole: SectRoleId | null }) {
  return (
    <>
      <p className={text.soft}>
        <b className={layout.toned}>{`${sect.nameZh} ${sect.memberCount}/${sect.maxMembers}`}</b>{' '}
        {sect.announcement || sectText(sect.mottoZh)}
      </p>
      <div className={layout.stack}>
        {sect.members.map((member) => (
          <SectMemberRow key={member.roleId} {...{ member, myRole }} />
        ))}
      </div>
    </>
  );
}

/**
 * Members whose id is not that of a player get a disabled face and neither an invitation nor role
 * actions. The player's own row is highlighted and has no invitation.
 */
function SectMemberRow({ member, myRole }: { member: SectMember; myRole: SectRoleId | null }) {
  const { say, zh } = useI18n();
  const { roleId, name, role, level, contribution, weeklyContribution } = member;
  const isMe = useLobby((lobby) => lobby.roleId === roleId);
  const isPlayer = isPlayerRoleId(roleId);
  // Presence from the lobby is fresher than the status that came with the roster, which serves
  // only when the lobby knows nothing of this member.
  const status = useLobby(({ presences }) => presences.get(roleId)) ?? member.status;
  const presence = presenceStatusInfo(status, zh);
  // The button holds only a picture, so its label supplies the member's name to screen readers.
  const picture = (
    <button
      type="button"
      className={styles.face}
      data-tone={presence.tone}
      aria-label={name}
      disabled={!isPlayer}
      onClick={() => openPanel('profile', roleId)}
    >
      <HeroAvatar heroId={member.avatarHeroId} size={38} />
    </button>
  );
  // The badge's tone follows the role id, its text the separate role label. Any role but disciple
  // is gold, including one added later.
  const title = (
    <>
      {name} <Badge tone={role === 'disciple' ? 'plain' : 'gold'}>{translate(member.roleLabelZh)}</Badge>{' '}
      {isMe && say('(我)', '(Me)')}
    </>
  );
  const detail = (
    <>
      <span className={layout.toned} data-tone={presence.tone}>
        {presence.label}
      </span>
      {` · Lv.${level} · ${say('累计贡献', 'Total')} ${contribution}`}
      <span className={layout.wide}>{` · ${say('本周', 'Wk')} ${weeklyContribution}`}</span>
    </>
  );
  // An invitation also depends on the presence, but the role actions do not: they appear for
  // members who are offline too. The rules receive the two roles and no ids.
  return (
    <Row highlighted={isMe} {...{ picture, title, detail }}>
      {isPlayer && !isMe && presence.canInvite && (
        <Button size="small" variant="gold" onClick={() => inviteFriend(roleId, name)}>
          {say('邀队', 'Invite')}
        </Button>
      )}
      {isPlayer &&
        allowedMemberActions(myRole, role).map((action) => {
          // Here name is the action's pair of texts and hides the member's name from the enclosing
          // function. Use member.name if a person's name is needed in this callback.
          const { glyph, name, word } = ACTIONS[action];
          return (
            <IconButton
              key={action}
              glyph={glyph}
              label={say(...name)}
              word={say(...word)}
              onClick={onFirstClick(() => applySectMemberAction(member, action))}
            />
          );
        })}
    </Row>
  );
}

/**
 * Both buttons make the same call, with false to refuse and true to admit. Nothing is removed from
 * the list here, so an answered application stays visible until the parent passes new data.
 */
export function Applications({ applications }: { applications: readonly SectApplication[] }) {
  const { say } = useI18n();
  return (
    <List
      items={applications}
      keyOf={({ id }) => id}
      className={layout.fill}
      empty={<Empty glyph="mail" title={say('暂无拜山帖', 'No applications')} />}
    >
      {({ id, name, level, avatarHeroId, message }) => (
        <Row
          picture={<HeroAvatar heroId={avatarHeroId} size={38} />}
          title={`${name} · Lv.${level}`}
          detail={message}
        >
          <Button size="small" onClick={onFirstClick(() => reviewSectApplication(id, false))}>
            {say('婉拒', 'Reject')}
          </Button>
          <Button size="small" variant="jade" onClick={onFirstClick(() => reviewSectApplication(id, true))}>
            {say('批准', 'Approve')}
          </Button>
        </Row>
      )}
    </List>
  );
}
