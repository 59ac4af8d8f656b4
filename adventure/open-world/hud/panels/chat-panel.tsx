/*
 * Shows the messages of one channel at a time and sends what the player types to that channel.
 * Messages come from the snapshot, and whether the player may speak comes from the socket state in
 * the store, so reading still works offline. The chosen channel and the unsent text live in the
 * component; switching channels keeps the text, which then goes to the new channel.
 */
import { type SubmitEvent, useLayoutEffect, useRef, useState } from 'react';
import { useStore } from 'zustand';
import { LONGEST_LINE, sayInWorld } from '#adventure/open-world/actions/chat';
import { ChatLine } from '#adventure/open-world/hud/chat-line.tsx';
import type { WorldPanelProps } from '#adventure/open-world/hud/panel-props';
import type { WorldChatChannel } from '#adventure/visit/world-messages';
import { isHeardIn } from '#adventure/world/catalog/chat-messages';
import type { TextPair } from '#shared/text/text-pair';
import { Button } from '#ui/controls/button.tsx';
import { TextField } from '#ui/controls/fields.tsx';
import { Segmented } from '#ui/controls/segmented.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Window } from '#ui/layers/window.tsx';
import { Empty } from '#ui/surfaces/list.tsx';
import styles from './chat-panel.module.css';

const CHANNEL_NAMES: Record<WorldChatChannel, TextPair> = {
  world: ['世界', 'World'],
  region: ['本区', 'Region'],
  nearby: ['附近', 'Nearby'],
  sect: ['宗门', 'Sect'],
};
/**
 * String keys keep the order in which they were written, so the order of `CHANNEL_NAMES` is also
 * the order of the choices.
 */
const CHANNELS = Object.keys(CHANNEL_NAMES) as WorldChatChannel[];

/** The chat of the open world. */
export function ChatPanel({ open, snapshot }: WorldPanelProps) {
  const { say } = useI18n();
  const [channel, setChannel] = useState<WorldChatChannel>('world');
  const [text, setText] = useState('');
  const isOnline = useStore(open.store, (state) => state.socket.mode === 'online');
  // A line must belong to the chosen channel and also be heard in the player's present region.
  const lines = snapshot.chatMessages.filter(
    (line) => line.channel === channel && isHeardIn(snapshot.region.id, line),
  );
  const list = useRef<HTMLDivElement>(null);
  // The id of the last line tells that something new has come even if the number of lines stays
  // the same. It is undefined for an empty list.
  const lastId = lines.at(-1)?.id;
  // biome-ignore lint/correctness/useExhaustiveDependencies: whenever a line has come.
  useLayoutEffect(() => {
    // Runs after the new line is in the DOM but before the browser paints, so the list doesn't
    // visibly jump to its end.
    list.current?.scrollTo(0, list.current.scrollHeight);
  }, [lastId]);
  const submit = (event: SubmitEvent) => {
    // Without this the browser would submit the form itself and reload the page.
    event.preventDefault();
    // The field is emptied only if `sayInWorld` reports success; otherwise the player keeps the
    // text and can try again.
    if (sayInWorld(open, channel, text)) setText('');
  };
  return (
    <Window
      title={say('九州传音', 'Chat')}
      tools={
        <Segmented
          label={say('频道', 'Channel')}
          value={channel}
          onChange={setChannel}
          options={CHANNELS.map((value) => ({
            value,
            label: say(...CHANNEL_NAMES[value]),
          }))}
        />
      }
      className={styles.chat}
      onClose={() => open.closePanel()}
    >
      <div ref={list} className={styles.lines}>
        {lines.length === 0 && (
          <Empty glyph="lantern_chat" title={say('此处尚无人声', 'Nobody has spoken here yet')} />
        )}
        {lines.map((line) => (
          <p key={line.id} data-system={line.isSystem}>
            <ChatLine line={line} />
          </p>
        ))}
      </div>
      <form onSubmit={submit}>
        <TextField
          hideLabel
          label={say('传音', 'Message')}
          maxLength={LONGEST_LINE}
          disabled={!isOnline}
          placeholder={
            isOnline
              ? say('说点什么…', 'Say something…')
              : say('联网后方可传音', 'You can speak once you are online')
          }
          value={text}
          onChange={setText}
        />
        <Button type="submit" variant="gold" glyph="send" disabled={!isOnline || !text.trim()}>
          {say('发送', 'Send')}
        </Button>
      </form>
    </Window>
  );
}
