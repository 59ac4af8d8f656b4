/*
 * Splits a text into plain parts and stickers and renders them in their order.
 */
import type { CSSProperties } from 'react';
import { parseChatStickers } from '#shared/chat/chat-stickers';
import styles from './chat.module.css';

/**
 * A part's place is its key, because one sticker may occur twice. Only the first two characters of
 * its label are shown, and the title holds it whole.
 */
export function ChatStickerText({ text, className }: { text: string; className?: string }) {
  return (
    <span className={className}>
      {[...parseChatStickers(text).entries()].map(([place, part]) =>
        part.kind === 'text' ? (
          part.value
        ) : (
          <span
            key={place}
            className={styles.sticker}
            title={part.sticker.label}
            style={{ '--accent': part.sticker.accent } as CSSProperties}
          >
            {part.sticker.glyph} {part.sticker.label.slice(0, 2)}
          </span>
        ),
      )}
    </span>
  );
}
