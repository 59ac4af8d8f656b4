/** A word in brackets that is displayed as a small badge in chat. */
export interface ChatSticker {
  id: string;
  code: string;
  label: string;
  glyph: string;
  accent: string;
}

/**
 * Joining the parts in order, with each sticker's code in place of the sticker, gives back the
 * original text.
 */
export type ChatTextPart = { kind: 'text'; value: string } | { kind: 'sticker'; sticker: ChatSticker };

export const CHAT_STICKERS: readonly ChatSticker[] = [
  { id: 'salute', code: '[抱拳]', label: '抱拳行礼', glyph: '🙏', accent: '#f59e0b' },
  { id: 'strike', code: '[破敌]', label: '剑指破敌', glyph: '⚔️', accent: '#ef4444' },
  { id: 'elixir', code: '[灵丹]', label: '妙手回春', glyph: '🧪', accent: '#10b981' },
  { id: 'question', code: '[问号]', label: '疑惑问号', glyph: '❓', accent: '#eab308' },
  { id: 'steady', code: '[稳住]', label: '道心稳固', glyph: '🛡️', accent: '#3b82f6' },
  { id: 'praise', code: '[点赞]', label: '绝妙一击', glyph: '👍', accent: '#f97316' },
  { id: 'retreat', code: '[撤退]', label: '遁符速退', glyph: '💨', accent: '#06b6d4' },
  { id: 'amazed', code: '[惊叹]', label: '震惊全场', glyph: '⚡', accent: '#a855f7' },
  { id: 'laugh', code: '[大笑]', label: '笑傲苍穹', glyph: '😄', accent: '#f59e0b' },
  { id: 'sweat', code: '[流汗]', label: '险象环生', glyph: '😅', accent: '#64748b' },
  { id: 'rally', code: '[集合]', label: '剑阵集结', glyph: '🚩', accent: '#e11d48' },
  { id: 'victory', code: '[必胜]', label: '仙途必胜', glyph: '🏆', accent: '#d97706' },
];

/**
 * Matches 1 to 8 characters between brackets, without spaces or further brackets. In "[[点赞]" the
 * match therefore starts at the second bracket and the first one stays text. A sticker with a
 * longer code would never be found.
 */
const BRACKET_CODE = /\[[^[\]\s]{1,8}\]/g;

/** Bracketed words that are not stickers remain part of the text. */
export function parseChatStickers(text: string | null | undefined): ChatTextPart[] {
  if (!text) return [];
  const parts: ChatTextPart[] = [];
  // Everything before this position has already been put into parts.
  let from = 0;
  for (const { 0: code, index } of text.matchAll(BRACKET_CODE)) {
    const sticker = CHAT_STICKERS.find((known) => known.code === code);
    // Leaves the start position where it is, so that the unknown word becomes part of the next
    // piece of text.
    if (!sticker) continue;
    // Adjacent stickers, or one at the very start, would otherwise produce empty text parts.
    if (index > from) parts.push({ kind: 'text', value: text.slice(from, index) });
    parts.push({ kind: 'sticker', sticker });
    // For "别慌[稳住]" the code starts at 2 and has 4 characters, so this becomes 6, the length of the
    // text, and no trailing text is added.
    from = index + code.length;
  }
  if (from < text.length) parts.push({ kind: 'text', value: text.slice(from) });
  return parts;
}

/** For places that show only text: each sticker as its glyph, because the codes are Chinese words. */
export function withStickerGlyphs(text: string): string {
  return parseChatStickers(text)
    .map((part) => (part.kind === 'text' ? part.value : part.sticker.glyph))
    .join('');
}
