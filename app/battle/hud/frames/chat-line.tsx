/*
 * Draws the chat messages and, while a channel is set in the battle store, the field for typing.
 * The store's chatChannel decides both whether the field is open and where a message goes. Unsent
 * text lives in ChatLine, one draft per channel, because ChatField is unmounted on closing and
 * would lose it. ChatField reports each change upwards and closes itself by setting the channel to
 * null.
 */
import { type KeyboardEvent, useState } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { type BattleState, useBattle } from '#app/battle/battle-model';
import { chatLineText, chatSender, sendPlayerChat } from '#app/battle/session/battle-chat';
import type { BattleSession } from '#app/battle/session/battle-session';
import { ChatStickerText } from '#app/online/chat/chat-sticker-text.tsx';
import { isForInputMethod, letGoBeforeLeaving } from '#ui/controls/input-method';
import { useI18n } from '#ui/language/use-i18n';
import styles from './messages.module.css';

const SHOWN_LINES = { open: 8, shut: 4 };
const FADE_AFTER_SEC = 10;
const LONGEST_LINE = 120;

/** The latest messages, and the input line after pressing Enter. */
export function ChatLine({ session }: { session: BattleSession }) {
  const { say } = useI18n();
  const channel = useBattle((battle) => battle.chatChannel);
  // The selector builds a new array at every call. The shallow comparison keeps the former array
  // while its messages are the same, so unrelated store changes cause no new render.
  const lines = useBattle(useShallow(shownLines));
  // A click on the ground closes the field. What was meant for the team must not turn up before the enemy.
  const [unsent, setUnsent] = useState({ team: '', all: '' });
  return (
    <div className={styles.chat} data-open={channel !== null}>
      <ol aria-live="polite">
        {lines.map(({ id, sender, text, channel }) => (
          <li key={id} data-tone={channel === 'team' ? 'jade' : 'gold'}>
            <b>
              {chatSender({ sender, channel })}
              {say('：', ': ')}
            </b>
            <ChatStickerText text={chatLineText({ text, channel })} />
          </li>
        ))}
      </ol>
      {channel && <ChatField {...{ session, channel, unsent }} onType={setUnsent} />}
    </div>
  );
}

interface ChatFieldProps {
  session: BattleSession;
  channel: 'team' | 'all';
  unsent: Readonly<Record<'team' | 'all', string>>;
  onType(unsent: ChatFieldProps['unsent']): void;
}

function ChatField({ session, channel, unsent, onType }: ChatFieldProps) {
  const { say } = useI18n();
  const typed = unsent[channel];
  const close = () => useBattle.setState({ chatChannel: null });
  const switchChannel = () => {
    const other = channel === 'all' ? 'team' : 'all';
    // The text moves along with the player: "help" typed for the team becomes the draft for all,
    // replacing what was there, and the team draft is emptied.
    onType({ ...unsent, [channel]: '', [other]: typed });
    useBattle.setState({ chatChannel: other });
  };
  const press = (event: KeyboardEvent): void => {
    const { key } = event;
    // Keys that belong to an input method, such as Enter to accept a word, must neither send nor
    // close.
    if (isForInputMethod(event.nativeEvent) || !['Enter', 'Escape', 'Tab'].includes(key)) return;
    event.preventDefault();
    event.stopPropagation();
    // A message that could not be sent leaves the field open with its text. Enter on blank text
    // sends nothing and goes on to close the field.
    if (key === 'Enter' && typed.trim() && !sendPlayerChat(session, channel, typed.trim())) return;
    if (key === 'Tab') {
      switchChannel();
      return;
    }
    // Reached after a sent message, a blank Enter or Escape, all of which empty this channel's
    // draft. Losing the focus closes the field too, but keeps the draft.
    onType({ ...unsent, [channel]: '' });
    close();
  };
  return (
    <div className={styles.field} data-tone={channel === 'team' ? 'jade' : 'gold'}>
      <button type="button" title={say('切换频道 [Tab]', 'Switch channel [Tab]')} onClick={switchChannel}>
        {channel === 'team' ? say('队伍', 'Team') : say('全部', 'All')}
      </button>
      <input
        ref={takeFocus}
        aria-label={say('聊天', 'Chat')}
        placeholder={say('回车发送', 'Enter sends')}
        maxLength={LONGEST_LINE}
        value={typed}
        onChange={(event) => onType({ ...unsent, [channel]: event.target.value })}
        onKeyDown={press}
        // The field keeps the focus while its player looks into another window.
        onBlur={({ target }) => target !== document.activeElement && close()}
      />
    </div>
  );
}

/**
 * Used as a ref, so React calls it when the input appears and runs the returned function when it
 * goes. It stands outside the component to stay the same function; a new one per render would take
 * the focus again each time.
 */
function takeFocus(field: HTMLInputElement | null): () => void {
  field?.focus();
  return letGoBeforeLeaving(field);
}

/**
 * The open field shows the last eight messages whatever their age. When shut, the last four are
 * taken first and the old ones dropped after that: at match time 100, a message from second 90
 * stays and one from 89 goes.
 */
function shownLines({ chatLines, chatChannel, hud }: BattleState) {
  if (chatChannel) return chatLines.slice(-SHOWN_LINES.open);
  return chatLines
    .slice(-SHOWN_LINES.shut)
    .filter(({ timeSec }) => (hud?.matchTimeSec ?? 0) - timeSec <= FADE_AFTER_SEC);
}
