/*
 * Checks how chat text is split into text and stickers, including empty input, repeated stickers,
 * unknown words, inner spaces and stray brackets.
 */
import { expect, it } from 'vitest';
import { parseChatStickers } from '#shared/chat/chat-stickers';

it.each([
  ['', []],
  ['别慌[稳住]', ['别慌', '<steady>']],
  ['[抱拳][抱拳]!', ['<salute>', '<salute>', '!']],
  ['[你好] [抱 拳][[点赞]', ['[你好] [抱 拳][', '<praise>']],
])('finds the stickers of "%s"', (text, expected) => {
  const parts = parseChatStickers(text).map((part) =>
    part.kind === 'text' ? part.value : `<${part.sticker.id}>`,
  );
  expect(parts).toEqual(expected);
});
