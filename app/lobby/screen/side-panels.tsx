/*
 * Contains the drawers that slide over the lobby, friends and the menu, and the table from which
 * both layouts pick one by name. The layout owns the open state: a drawer asks to be closed
 * through `onClose` and reaches everything else through the lobby's props. Entries that lead
 * elsewhere close the drawer first and act afterwards, whereas inviting a friend leaves it open
 * for further invitations.
 */
import { type ReactNode, useState } from 'react';
import { FriendRow } from '#app/lobby/party/friend-row.tsx';
import { onlineFirst, presenceStatusInfo } from '#app/lobby/party/presence';
import type { ControlMode } from '#app/settings/client-settings';
import { isTouchDevice } from '#client/viewport/device-kind';
import type { TextPair } from '#shared/text/text-pair';
import { Button, IconButton } from '#ui/controls/button.tsx';
import { setLocale } from '#ui/language/i18n';
import { useI18n } from '#ui/language/use-i18n';
import { Drawer } from '#ui/layers/drawer.tsx';
import { CountBadge } from '#ui/marks/badge.tsx';
import { Empty, List } from '#ui/surfaces/list.tsx';
import type { Tone } from '#ui/theme/tone';
import styles from './lobby.module.css';
import type { LobbyProps } from './lobby-props';
import type { SidePanel } from './player-bar.tsx';

interface SidePanelProps {
  lobby: LobbyProps;
  layout: ControlMode;
  onClose: () => void;
}

/**
 * The layouts render the values as components, so each drawer has its own hooks and loses its
 * state when it is closed.
 */
export const SIDE_PANELS: Record<SidePanel, (props: SidePanelProps) => ReactNode> = {
  friends: Friends,
  menu: Menu,
};

interface StatusLook {
  pc: TextPair;
  /**
   * Just the Chinese wording, which is shorter for matches on a phone. The English one is taken
   * from `pc` in both layouts.
   */
  mobile: string;
  tone: Tone;
  /** Where the desktop's colour differs. */
  pcTone?: Tone;
}

const PLAYING: StatusLook = { pc: ['演武对局', 'In Match'], mobile: '游戏中', tone: 'gold' };
const GATHERING: StatusLook = { pc: ['组队中', 'In Party'], mobile: '组队中', tone: 'azure', pcTone: 'cyan' };
const OFFLINE: StatusLook = { pc: ['离线', 'Offline'], mobile: '离线', tone: 'plain' };
/**
 * A status that isn't listed here, including one that the client doesn't know, is shown as
 * offline.
 */
const STATUS_LOOKS: ReadonlyMap<string, StatusLook> = new Map([
  ['online', { pc: ['在线空闲', 'Online'], mobile: '在线空闲', tone: 'jade' }],
  ['in_match', PLAYING],
  ['in_draft', PLAYING],
  ['in_party', GATHERING],
  ['in_queue', GATHERING],
]);

function Friends({ lobby, layout, onClose }: SidePanelProps) {
  const { say } = useI18n();
  const { friends, onlineFriendCount, onInspectPlayer, onInviteFriend, onOpenModal } = lobby;
  // Created once per opened drawer and handed to `onlineFirst` in every render. State serves as a
  // holder here, without a setter, since changes to the map don't have to cause a render.
  const [places] = useState(() => new Map<string, number>());
  const manage = () => {
    onClose();
    onOpenModal('social');
  };
  return (
    <Drawer title={`${say('仙友', 'Friends')} ${onlineFriendCount}/${friends.length}`} onClose={onClose}>
      <List
        items={onlineFirst(friends, places)}
        keyOf={({ roleId }) => roleId}
        className={styles.filling}
        empty={
          <Empty
            glyph="people"
            title={say('尚无仙友', 'No friends yet')}
            hint={say('结交道友，一同开黑', 'Add some, and play together')}
          />
        }
      >
        {(friend) => {
          const look = STATUS_LOOKS.get(friend.status) ?? OFFLINE;
          const { pc, mobile } = look;
          const invite = () => onInviteFriend(friend.roleId, friend.remark || friend.name);
          const isPc = layout === 'pc';
          // A friend in a party is cyan on a desktop and azure on a phone. One in a match has no
          // `pcTone` and is gold on both.
          const tone = (isPc && look.pcTone) || look.tone;
          const status = say(isPc ? pc[0] : mobile, pc[1]);
          // Either false or the label, so it can take the place of the invitation's wording below.
          // Booking and inviting call the same `invite`; the difference is in the text alone.
          const booking =
            presenceStatusInfo(friend.status).canReserve && say('预约下局一起开黑', 'Reserve Next Match');
          const title = booking || say(isPc ? '邀请组队' : '点击邀请组队开黑', 'Invite');
          const onName = { title, press: invite };
          return (
            <FriendRow {...{ friend, tone, status, onName }} square={!isPc} onInspect={onInspectPlayer}>
              <IconButton glyph="plus" label={booking || say('邀请组队', 'Invite')} onClick={invite} />
            </FriendRow>
          );
        }}
      </List>
      <Button glyph="people" onClick={manage}>
        {say('好友与仙缘', 'All friends')}
        <CountBadge count={lobby.socialBadgeCount} inline />
      </Button>
    </Drawer>
  );
}

/**
 * Looks at the control mode and not at the layout, because the two can differ: in a small window,
 * a player with mouse and keys sees the phone layout but must still be offered the touch controls.
 */
function Menu({ lobby, onClose }: SidePanelProps) {
  const { say, zh } = useI18n();
  const isPc = lobby.effectiveControlMode === 'pc';
  // `as const` keeps each entry a tuple of glyph, label and action. The glyph is also the React
  // key, so no two entries may share one.
  const entries = [
    ['settings', say('设置', 'Settings'), () => lobby.onOpenModal('settings')],
    ['key', say('自定义房间', 'Custom rooms'), () => lobby.onOpenModal('rooms')],
    ['tribunal', say('天衡司', 'Tribunal'), () => lobby.onOpenModal('tribunal')],
    // On touch screens, where a slip of the finger would leave the player without buttons, it's in the settings.
    ...(isTouchDevice()
      ? []
      : [
          [
            isPc ? 'phone' : 'desktop',
            isPc ? say('改用触屏操作', 'Touch controls') : say('改用键鼠操作', 'Mouse and keys'),
            lobby.onToggleControlMode,
          ] as const,
        ]),
    ['globe', say('English', '中文'), () => setLocale(zh ? 'en-US' : 'zh-CN')],
    ['gate_exit', say('返回山门', 'Back to the gate'), lobby.onBackToGate],
  ] as const;
  return (
    <Drawer title={say('更多', 'More')} onClose={onClose}>
      {entries.map(([glyph, label, act]) => (
        <Button
          key={glyph}
          glyph={glyph}
          onClick={() => {
            // Closes first, since the action may open a panel, change the layout or leave the
            // lobby.
            onClose();
            act();
          }}
        >
          {label}
        </Button>
      ))}
    </Drawer>
  );
}
