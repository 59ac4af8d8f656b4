/*
 * Renders a chat line with its stickers drawn as small labelled marks. The line first passes
 * through readyLineText and is then split into text parts, which are shown as they are, and
 * stickers.
 */
import type { CSSProperties } from 'react';
import { parseChatStickers } from '#shared/chat/chat-stickers';
import { readyLineText } from '#shared/chat/ready-lines';
import { useI18n } from '#ui/language/use-i18n';
import styles from './chat-sticker-text.module.css';

export function ChatStickerText({ text }: { text: string }) {
  // Stickers are keyed by their place in the line, since the same one may occur twice. The Chinese
  // label is cut to its first two characters; the title gives it in full.
  const { say, translate } = useI18n();
  return (
    <span>
      {[...parseChatStickers(readyLineText(text)).entries()].map(([place, part]) =>
        part.kind === 'text' ? (
          part.value
        ) : (
          <span
            key={place}
            className={styles.sticker}
            title={translate(part.sticker.label)}
            style={{ '--accent': part.sticker.accent } as CSSProperties}
          >
            {part.sticker.glyph} {say(part.sticker.label.slice(0, 2), translate(part.sticker.label))}
          </span>
        ),
      )}
    </span>
  );
}
