/*
 * Holds the shapes, colours, picture paths and level limits that the badges and the level
 * medallion share, so that drawn and painted versions match.
 */
import type { InscriptionColor } from '#core/model/inscriptions';

/** The level of a page with 30 inscriptions of level 5. Full pages are drawn in gold. */
export const FULL_PAGE_LEVEL = 150;
/**
 * The badge compares with this for equality to choose its gold look, and uses it when no level is
 * given.
 */
export const TOP_LEVEL = 5;

/**
 * Levels outside 1 to 5 have no numeral: the lookup gives undefined, and React then draws an empty
 * label.
 */
export const TIER_NUMERALS: Readonly<Record<number, string>> = { 1: 'I', 2: 'II', 3: 'III', 4: 'IV', 5: 'V' };

/** A hexagon standing on its corner, in a square of 32 units. */
export const HEXAGON = 'M16 1.2l12.8 7.4v14.8L16 30.8 3.2 23.4V8.6z';

export const INSCRIPTION_PICTURES = {
  socket: '/assets/ui/inscriptions/slot_socket_empty.webp',
  medallion: '/assets/ui/inscriptions/medallion_lv150.webp',
  dust: '/assets/ui/inscriptions/dust_crystal.webp',
  altar: '/assets/ui/inscriptions/wheel_altar.webp',
};

/**
 * `outer` is the frame, `top`, `mid` and `bot` are the gradient from above to below, `rim` is the
 * thin inner line, and `glyph` colours the symbol.
 */
type BadgePalette = Record<'outer' | 'top' | 'mid' | 'bot' | 'glyph' | 'rim' | 'glow', string>;

export const INSCRIPTION_BADGE_PALETTE: Readonly<Record<InscriptionColor, BadgePalette>> = {
  red: {
    outer: '#fb7185',
    top: '#9f1239',
    mid: '#6b0f26',
    bot: '#360714',
    glyph: '#ffe4e6',
    rim: '#fda4af',
    glow: 'rgba(244, 63, 94, 0.55)',
  },
  blue: {
    outer: '#38bdf8',
    top: '#0369a1',
    mid: '#0c3b68',
    bot: '#061b36',
    glyph: '#e0f2fe',
    rim: '#7dd3fc',
    glow: 'rgba(56, 189, 248, 0.55)',
  },
  green: {
    outer: '#34d399',
    top: '#047857',
    mid: '#064e3b',
    bot: '#03281f',
    glyph: '#d1fae5',
    rim: '#6ee7b7',
    glow: 'rgba(52, 211, 153, 0.55)',
  },
};
