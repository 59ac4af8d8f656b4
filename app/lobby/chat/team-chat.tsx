/*
 * Puts a team's chat into one row: a button, the newest line and, once opened, a drawer with the
 * whole chat. Lines and sending come from the parent, so the same row serves different chats. Only
 * whether the drawer is open is kept here.
 */
import { useState } from 'react';
import { ChatStickerText } from '#app/online/chat/chat-sticker-text.tsx';
import type { ChatOptions } from '#shared/lobby/lobby-messages';
import type { LobbyChatLine } from '#shared/lobby/lobby-records';
import { IconButton } from '#ui/controls/button.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Drawer } from '#ui/layers/drawer.tsx';
import { classNames } from '#ui/theme/class-names';
import text from '#ui/theme/text.module.css';
import styles from './chat.module.css';
import { ChatEntry } from './chat-entry.tsx';
import { ChatLines } from './chat-lines.tsx';

interface TeamChatProps {
  lines: readonly LobbyChatLine[];
  /**
   * Passed to ChatEntry unchanged, so a returned promise and its failure reach the entry field.
   */
  onSend: (text: string, options?: ChatOptions) => unknown;
  /**
   * Ready-made texts that are offered to ChatEntry.
   */
  readyLines?: readonly string[];
  className?: string;
}

/** Shows the newest line of the party's or draft's chat; a press opens the whole chat. */
export function TeamChatButton({ lines, onSend, readyLines, className }: TeamChatProps) {
  const { say } = useI18n();
  const [isOpen, setIsOpen] = useState(false);
  // The lines must have the newest last. With none, only the button is shown.
  const last = lines.at(-1);
  const title = say('队伍聊天', 'Team chat');
  return (
    <div className={classNames(styles.lastLine, className)}>
      <IconButton glyph="lantern_chat" label={title} onClick={() => setIsOpen(true)} />
      {last && (
        <span className={text.oneLine}>
          {last.fromName + say('：', ': ')}
          <ChatStickerText text={last.text} />
        </span>
      )}
      {isOpen && (
        <Drawer title={title} side="left" className={styles.drawer} onClose={() => setIsOpen(false)}>
          <ChatLines lines={lines} />
          <ChatEntry onSend={onSend} readyLines={readyLines} />
        </Drawer>
      )}
    </div>
  );
}
