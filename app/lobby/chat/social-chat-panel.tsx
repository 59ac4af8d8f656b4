/*
 * Joins loaded history with lines heard live and shows those of one channel in a drawer. The open
 * channel and the whisper partner live in the lobby's chatDrawer, so tabs, partner choice and
 * player card all change them through openChatDrawer. From there they decide which history is
 * loaded, which lines pass the filter and where sendChat sends a new line. Only the inspected line
 * is state of the panel itself.
 */
import { useCallback, useEffect, useState } from 'react';
import { useAccount } from '#app/account/account-model';
import { refreshBag, useBag } from '#app/collection/bag/bag-model';
import { joinPartyByCode } from '#app/lobby/party-actions';
import { closeChatDrawer, openChatDrawer, useLobby } from '#app/shell/lobby-model';
import { useAnswer, useListAnswer } from '#app/shell/use-answer';
import type { LobbyChatLine } from '#shared/lobby/lobby-records';
import { Select } from '#ui/controls/fields.tsx';
import { Tabs } from '#ui/controls/tabs.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Drawer } from '#ui/layers/drawer.tsx';
import styles from './chat.module.css';
import { ChatEntry } from './chat-entry.tsx';
import { inOrder, loadChatHistory } from './chat-history';
import { ChatLines } from './chat-lines.tsx';
import { PlayerCard } from './player-card.tsx';
import { sendChat } from './send-chat';

/**
 * Each entry holds the channel's value, then its Chinese and its English label, in the order of
 * the tabs.
 */
const CHANNELS = [
  ['world', '全服', 'World'],
  ['recruit', '招募', 'Recruit'],
  ['sect', '宗门', 'Sect'],
  ['party', '队伍', 'Party'],
  ['private', '私聊', 'Private'],
  ['system', '系统', 'System'],
] as const;

/** The chat of the lobby. Shows one channel at a time. */
export function SocialChatPanel() {
  const { say } = useI18n();
  const { channel, partnerId } = useLobby((lobby) => lobby.chatDrawer);
  const unread = useLobby((lobby) => lobby.unreadChat);
  // Party lines have a list of their own. All other channels share worldChat and are separated by
  // the filter below.
  const heard = useLobby((lobby) => (channel === 'party' ? lobby.partyChat : lobby.worldChat));
  // Counts as zero while the bag is not loaded or holds no horn.
  const horns =
    useBag(({ bagItems }) => bagItems?.find(({ itemId }) => itemId === 'speaker_horn'))?.quantity ?? 0;
  useEffect(() => void refreshBag(), []);
  // When a match begins, nobody reads the channel any more.
  useEffect(() => closeChatDrawer, []);
  const [inspected, setInspected] = useState<LobbyChatLine>();
  // An empty partner becomes undefined, which means whispers with everybody. Outside the private
  // channel a remembered partner is ignored.
  const toRoleId = (channel === 'private' && partnerId) || undefined;
  // The loader stays the same function until channel or partner changes, so a render caused by a
  // new line does not hand the hook a different one.
  const { answer: history, failure } = useListAnswer(
    useCallback(() => loadChatHistory(channel, toRoleId), [channel, toRoleId]),
  );
  // Loaded lines go first, because inOrder keeps the first of two equal ones. With partner r7, a
  // whisper passes if r7 wrote it or received it.
  const lines = inOrder([...(history ?? []), ...heard]).filter(
    (line) =>
      // News of the game is spread in other channels, and collected in its own.
      (channel === 'system' ? [line.channel, line.kind].includes(channel) : line.channel === channel) &&
      (!toRoleId || [line.fromRoleId, line.toRoleId].includes(toRoleId)),
  );
  // The card is closed as well, since it would otherwise stay open over the conversation it led
  // to.
  const whisperTo = (roleId: string) => {
    setInspected(undefined);
    openChatDrawer('private', roleId);
  };
  // Returns the promise of joining, so that whoever calls it can wait for the end.
  const join = (code: string) => {
    closeChatDrawer();
    return joinPartyByCode(code);
  };
  return (
    <Drawer title={say('传音', 'Chat')} side="left" className={styles.drawer} onClose={closeChatDrawer}>
      <Tabs
        label={say('频道', 'Channel')}
        className={styles.channels}
        options={CHANNELS.map(([value, zh, en]) => ({
          value,
          label: say(zh, en),
          badge: Boolean(unread[value]),
        }))}
        value={channel}
        // While others than the partner have written, the private channel opens with everybody's lines.
        onChange={(value) => openChatDrawer(value, unread.private ? '' : partnerId)}
      />
      {channel === 'private' && (
        <PartnerChoice heard={heard} value={partnerId} onChange={(id) => openChatDrawer(channel, id)} />
      )}
      <ChatLines
        {...failure}
        isLoading={history === undefined}
        lines={lines}
        onInspect={setInspected}
        onJoinByCode={join}
      />
      {channel !== 'system' && (
        <ChatEntry
          horns={channel === 'world' || channel === 'recruit' ? horns : undefined}
          onSend={async (text, options) => {
            // If sending fails, the error goes on to ChatEntry and the bag is not refreshed. After
            // a horn was sent, the refresh brings the new count.
            await sendChat({ channel, text, toRoleId, ...options });
            if (options?.kind === 'horn') await refreshBag();
          }}
        />
      )}
      {inspected && (
        <PlayerCard sender={inspected} onWhisper={whisperTo} onClose={() => setInspected(undefined)} />
      )}
    </Drawer>
  );
}

/**
 * Kept outside the component, so that each render passes useAnswer the same function.
 */
const loadWhispers = () => loadChatHistory('private');

/** Lets the player choose a partner among friends and players who have written to them. */
function PartnerChoice({
  heard,
  ...choice
}: {
  heard: LobbyChatLine[];
  value: string;
  onChange: (roleId: string) => void;
}) {
  const { say } = useI18n();
  const friends = useAccount((account) => account.friends);
  const myRoleId = useLobby((lobby) => lobby.roleId);
  const label = say('选择道友', 'Choose a friend');
  const whispers = useAnswer(loadWhispers) ?? [];
  // A Map keeps the place of a key when its value is replaced, so the empty choice stays first and
  // nobody is listed twice.
  const names = new Map([['', label]]);
  // The chosen partner's name is taken from any channel, since a whisper may begin from a line in
  // the world channel. Other strangers are listed only if they have whispered.
  for (const { fromRoleId, fromName, channel } of [...whispers, ...heard])
    if (fromRoleId === choice.value || (channel === 'private' && fromRoleId !== myRoleId))
      names.set(fromRoleId, fromName);
  // Friends come last so that their names win: if r7 was heard as "Lin" and has the remark
  // "Brother", the option reads "Brother".
  for (const { roleId, name, remark } of friends) names.set(roleId, remark || name);
  return (
    <Select
      label={label}
      hideLabel
      options={[...names].map(([value, name]) => ({ value, label: name }))}
      {...choice}
    />
  );
}
