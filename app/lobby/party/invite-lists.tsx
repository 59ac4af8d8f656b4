/*
 * Offers three lists for filling a party: friends, sect mates and other parties that recruit. One
 * list is mounted at a time, so what it keeps, such as a half-typed code, is gone after a change
 * of tab. Friends and sect mates share `Invitee`, which turns a presence into a call to invite or
 * to book. Lists are read from the API or the props, while invitations and joining go through the
 * callbacks of the room.
 */
import { type ReactNode, type SyntheticEvent, useCallback, useState } from 'react';
import { apiClient } from '#app/account/api-client';
import { useLobby } from '#app/shell/lobby-model';
import { useListAnswer } from '#app/shell/use-answer';
import { Button, IconButton } from '#ui/controls/button.tsx';
import { TextField } from '#ui/controls/fields.tsx';
import { Segmented } from '#ui/controls/segmented.tsx';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Badge } from '#ui/marks/badge.tsx';
import { Empty, List, Row } from '#ui/surfaces/list.tsx';
import { FriendRow, type ListedPlayer } from './friend-row.tsx';
import { localizeRealmNames } from './lobby-labels';
import styles from './party.module.css';
import type { PartyRoomProps } from './party-props';
import { isPlayerRoleId, onlineFirst, presenceStatusInfo } from './presence';

/**
 * Compared with the trimmed text, so three characters between spaces are refused, while four pass.
 */
const SHORTEST_CODE = 4;
/**
 * The keys must match the values of the tabs in `InviteLists`. Function declarations are hoisted,
 * which lets the table stand above them.
 */
const LISTS = { friends: Friends, sect: SectMates, parties: OtherParties };

export function InviteLists(room: PartyRoomProps) {
  const { say } = useI18n();
  const [shown, setShown] = useState<keyof typeof LISTS>('friends');
  // The capital letter matters: JSX would take a lower-case name for an HTML tag.
  const Shown = LISTS[shown];
  const options = [
    { value: 'friends', label: say('好友', 'Friends') },
    { value: 'sect', label: say('宗门', 'Sect') },
    { value: 'parties', label: say('找队伍', 'Parties') },
  ] as const;
  return (
    <>
      <Segmented label={say('名单', 'List')} options={options} value={shown} onChange={setShown} />
      <Shown {...room} />
    </>
  );
}

function Friends(room: PartyRoomProps) {
  const { say } = useI18n();
  // The same map reaches `onlineFirst` at each render for as long as the list is mounted. Created
  // in the render itself, it would be empty each time.
  const [places] = useState(() => new Map<string, number>());
  const empty = (
    <Empty
      glyph="people"
      title={say('尚无仙友', 'No friends yet')}
      hint={say(
        '道友在「邀请 · 找队伍」输入房号即可加入',
        'Others join with your code, under Invite · Parties',
      )}
    />
  );
  // `intimacy` is wrapped in `Boolean` because React would print a bare 0 beside the name.
  return (
    <List items={onlineFirst(room.friends, places)} keyOf={({ roleId }) => roleId} empty={empty}>
      {(friend) => (
        <Invitee
          room={room}
          friend={friend}
          bookable={say(' · 可预约', ' · can be booked')}
          tag={Boolean(friend.intimacy) && <Badge tone="cinnabar">♥{friend.intimacy}</Badge>}
        />
      )}
    </List>
  );
}

function SectMates(room: PartyRoomProps) {
  const { say, translate } = useI18n();
  const { regionId } = room;
  const [places] = useState(() => new Map<string, number>());
  const presences = useLobby((lobby) => lobby.presences);
  // The request keeps its identity between renders and changes with the region, so a repeated
  // render doesn't look like a new question.
  const { answer, failure } = useListAnswer(useCallback(() => apiClient.mySectStatus(regionId), [regionId]));
  const members = answer?.mySect?.members ?? [];
  // A live presence from the lobby replaces the status in the answer, which is as old as the
  // request. Mates without an entry in the map keep the answered one.
  const mates = members.map((mate) => ({ ...mate, status: presences.get(mate.roleId) ?? mate.status }));
  // A missing answer is passed on as it is, not as an empty array, so that waiting can't be taken
  // for having no sect.
  return (
    <List
      items={answer && onlineFirst(mates, places)}
      {...failure}
      keyOf={({ roleId }) => roleId}
      empty={<Empty glyph="flag" title={say('尚未加入宗门', "You haven't joined a sect")} />}
    >
      {(mate) => <Invitee room={room} friend={mate} tag={<Badge>{translate(mate.roleLabelZh)}</Badge>} />}
    </List>
  );
}

interface InviteeProps {
  room: PartyRoomProps;
  friend: ListedPlayer;
  tag: ReactNode;
  /** Added to the status of busy friends. */
  bookable?: string;
}

function Invitee({ room, friend, tag, bookable = '' }: InviteeProps) {
  const { say, zh } = useI18n();
  const { roleId } = friend;
  const { label, tone, canInvite, canReserve } = presenceStatusInfo(friend.status, zh);
  // Matched by role id, as friends and members are separate records. Someone already in the party
  // stays listed, with a disabled button.
  const isMember = room.party.members.some((member) => member.roleId === roleId);
  const isAskable = canReserve || canInvite;
  // If neither is allowed, `ask` points to the booking, but `isAskable` then keeps the button
  // disabled.
  const ask = canInvite ? room.onInviteFriend : room.onReserveFriend;
  return (
    <FriendRow
      {...{ friend, tone, tag }}
      status={canReserve ? label + bookable : label}
      onInspect={room.onInspectPlayer}
    >
      <Button
        size="small"
        disabled={isMember || !isAskable || !isPlayerRoleId(roleId)}
        onClick={() => ask(roleId, friend.remark || friend.name)}
      >
        {isMember ? say('在队', 'Here') : canReserve ? say('预约', 'Book') : say('邀请', 'Invite')}
      </Button>
    </FriendRow>
  );
}

function OtherParties({ party, regionId, onJoinByCode, onToast }: PartyRoomProps) {
  const { say } = useI18n();
  const [typed, setTyped] = useState('');
  const { modeId } = party;
  // The question depends on the mode too, so a party that changes its mode is shown the parties of
  // the new one.
  const { answer, failure } = useListAnswer(
    useCallback(() => apiClient.recommendedParties(regionId, modeId), [regionId, modeId]),
  );
  // `preventDefault` stops the browser from submitting the form and loading a page. The Enter key
  // and the arrow button both end up here.
  const join = (event: SyntheticEvent) => {
    event.preventDefault();
    if (typed.trim().length < SHORTEST_CODE)
      return onToast(say('请输入 4–6 位房间号', 'A code has 4 to 6 characters'));
    // The answer isn't awaited. The field is emptied at once, whatever comes of the request.
    onJoinByCode(typed.trim());
    setTyped('');
  };
  const label = say('输入房间号', 'Room code');
  // The player's own party is filtered out by id and by code. Defaults fill gaps in a record:
  // without `memberCount` and `maxSize`, it reads 1/5 when the own party has five places.
  return (
    <>
      <form className={styles.line} onSubmit={join}>
        <TextField
          label={label}
          hideLabel
          placeholder={label}
          className={styles.filling}
          value={typed}
          onChange={setTyped}
        />
        <IconButton type="submit" glyph="forward" label={say('加入', 'Join')} />
      </form>
      <List
        items={answer?.parties.filter(
          ({ partyId, code }) => partyId !== party.partyId && code !== party.code,
        )}
        {...failure}
        keyOf={({ partyId }) => partyId}
        empty={<Empty glyph="search" title={say('暂无招募中的队伍', 'No parties are recruiting')} />}
      >
        {({ leader, title = '', memberCount = 1, maxSize = party.maxSize, code }) => (
          <Row
            picture={<HeroAvatar heroId={leader?.avatarHeroId} size={32} />}
            title={localizeRealmNames(title) || leader?.name || code}
            detail={`${leader?.name ?? code} · ${memberCount}/${maxSize}`}
          >
            <Button size="small" onClick={() => onJoinByCode(code)}>
              {say('加入', 'Join')}
            </Button>
          </Row>
        )}
      </List>
    </>
  );
}
