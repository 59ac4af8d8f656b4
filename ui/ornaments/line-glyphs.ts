/**
 * Path data in a 24 × 24 square. `line` is stroked, `wash` is stroked and lightly filled, `solid` is filled,
 * `dashed` is stroked with dashes.
 */
export interface LineGlyph {
  /**
   * Painted after `wash`, so these strokes lie on top of the tint. A glyph may leave out any of
   * the four parts, and `LineGlyphIcon` then adds no path for it.
   */
  line?: string;
  /**
   * The tint is the text colour at 18 percent opacity. A shape that should stay clear inside
   * belongs in `line` instead, as the disc of `ban` does.
   */
  wash?: string;
  solid?: string;
  /**
   * Dashes are 1.5 units long with gaps of 3.4. The ring of `mirror`, with radius 8.5, is about
   * 53.4 units round and so gets eleven dashes.
   */
  dashed?: string;
}

/**
 * A circle as path data, begun at its leftmost point: `ring(12, 12, 9)` gives "M3 12a9 9 0 1 0 18
 * 0a9 9 0 1 0 -18 0". It takes two half circles, because SVG leaves out an arc that ends where it
 * starts. The absolute "M" at the front lets rings be joined with `+`, as in `more` and `share`.
 */
const ring = (x: number, y: number, r: number) =>
  `M${x - r} ${y}a${r} ${r} 0 1 0 ${2 * r} 0a${r} ${r} 0 1 0 ${-2 * r} 0`;
/**
 * Reaches from 3 to 21 in both directions, which leaves 3 units of the square free for the width
 * of the stroke.
 */
const DISC = ring(12, 12, 9);
/**
 * Four strokes of 2 units that run inwards from the edge of `DISC`. The last ends at (5, 12), so
 * whatever is appended must begin with an absolute "M"; a relative "m" would be measured from
 * there.
 */
const TICKS = 'M12 3v2M21 12h-2M12 21v-2M3 12h2';
/**
 * Ends at x = 12, which keeps the right half free for the waves of `sound` and the cross of
 * `sound_off`.
 */
const SPEAKER = 'M4 9.5h3.5L12 5.5v13l-4.5-4H4z';
/**
 * A whole glyph rather than a single path, because `microphone_off` spreads it and then replaces
 * `line` with the same line plus a slash. A change here therefore alters both icons.
 */
const MICROPHONE = {
  wash: 'M9 6a3 3 0 0 1 6 0v5a3 3 0 0 1-6 0z',
  line: 'M5.5 11a6.5 6.5 0 0 0 13 0M12 17.5V21',
};

/**
 * `satisfies` checks every entry against `LineGlyph` but keeps the exact keys, from which
 * `LineGlyphName` is derived; a `Record<string, LineGlyph>` annotation would widen them to any
 * string. `LineGlyphIcon` looks names up as plain strings, so after a key is renamed, a caller
 * with the old name compiles and draws nothing. Dots are either tiny filled rings or strokes of
 * 0.1 units such as "v.1", whose visible size comes from the width and caps of the stroke.
 */
export const LINE_GLYPHS = {
  salute: {
    wash: 'm12 2.5 2.2 4.6 5 .7-3.6 3.5.9 5-4.5-2.4-4.5 2.4.9-5L4.8 7.8l5-.7z',
    solid: ring(12, 10, 0.3),
    line: 'M5 19q7 4.5 14 0',
  },
  scroll: {
    wash: 'M6 5h12v14H6z',
    line: 'M6 7h12M6 17h12M9.5 10.5h5M9.5 13.5h5',
    solid: 'M4 3.5h1v17H4zM19 3.5h1v17h-1z',
  },
  mirror: {
    wash: ring(12, 10.5, 5.5),
    dashed: ring(12, 10.5, 8.5),
    solid: 'm11 9 2.5 1.5L11 12z',
    line: 'M12 19v2.5M8.5 21.5h7',
  },
  replay: { line: 'M4.5 8.5A8.3 8.3 0 1 1 3.8 13M4 4v4.8h4.8', wash: 'm10.5 9 5 3-5 3z' },
  compass: { wash: DISC, line: `${TICKS}M15.5 8.5l-1.8 5.2-5.2 1.8 1.8-5.2z`, solid: ring(12, 12, 0.1) },
  spirit_stone: { wash: DISC, line: `${TICKS}M9.5 9.5h5v5h-5z` },
  immortal_jade: {
    wash: 'M7 4h10l4.5 5.5L12 21 2.5 9.5z',
    line: 'M2.5 9.5h19M10 4 8.5 9.5 12 21l3.5-11.5L14 4',
  },
  tribunal: {
    line: 'M12 3v17.5M8 20.5h8M5 6.5h14M2.5 13.5l3-7 3 7M15.5 13.5l3-7 3 7',
    wash: 'M2.5 13.5h6a3 3 0 0 1-6 0zM15.5 13.5h6a3 3 0 0 1-6 0z',
  },
  sword_clash: { line: 'M4 4l16 16M20 4 4 20M4 7V4h3M20 7V4h-3M14 19l5-5M10 19l-5-5' },
  gate_exit: { line: 'M14 8.5A5 5 0 0 0 4 9v11h10v-3M10 13h11M18 10l3 3-3 3' },
  lantern_chat: {
    wash: 'M6 4.5h12a3 3 0 0 1 3 3V14a3 3 0 0 1-3 3h-7l-4.5 3.5V17H6a3 3 0 0 1-3-3V7.5a3 3 0 0 1 3-3z',
    line: 'M8 9h8M8 12.5h5',
  },
  lotus_play: { solid: 'm8 5 11 7-11 7z' },
  lotus_pause: { solid: 'M7 5h2.5v14H7zM14.5 5H17v14h-2.5z' },

  close: { line: 'M6 6l12 12M18 6 6 18' },
  check: { line: 'm5 12.5 4.5 4.5L19 7.5' },
  back: { line: 'm14.5 5-7 7 7 7' },
  forward: { line: 'm9.5 5 7 7-7 7' },
  up: { line: 'm5 15 7-7 7 7' },
  down: { line: 'm5 9 7 7 7-7' },
  plus: { line: 'M12 5v14M5 12h14' },
  minus: { line: 'M5 12h14' },
  more: { solid: ring(5, 12, 0.8) + ring(12, 12, 0.8) + ring(19, 12, 0.8) },
  menu: { line: 'M4 6.5h16M4 12h16M4 17.5h16' },
  search: { wash: ring(10.5, 10.5, 6.5), line: 'm15.5 15.5 5 5' },
  refresh: { line: 'M19.5 8.5A8.3 8.3 0 1 0 20.2 13M20 4v4.8h-4.8' },
  swap: { line: 'M4 8h15M15.5 4.5 19 8l-3.5 3.5M20 16H5M8.5 12.5 5 16l3.5 3.5' },
  settings: {
    wash: 'M10 3h4l.6 2.7 1.6.9 2.6-.8 2 3.4-2 1.9v1.8l2 1.9-2 3.4-2.6-.8-1.6.9L14 21h-4l-.6-2.7-1.6-.9-2.6.8-2-3.4 2-1.9v-1.8l-2-1.9 2-3.4 2.6.8 1.6-.9z',
    line: ring(12, 12, 2.7),
  },
  info: { wash: DISC, line: 'M12 11v5.5M12 7.7v.1' },
  help: { wash: DISC, line: 'M9.3 9.5a2.7 2.7 0 1 1 4 2.4q-1.3.7-1.3 1.9M12 16.8v.1' },
  warning: { wash: 'M12 3.5 21.5 20h-19z', line: 'M12 10v4.5M12 17.2v.1' },
  ban: { line: `${DISC}M5.7 5.7l12.6 12.6` },
  lock: { wash: 'M5.5 10.5h13v10h-13z', line: 'M8 10.5v-3a4 4 0 0 1 8 0v3M12 14.5v2' },
  key: { wash: ring(8, 16, 4), line: 'm11 13 9-9M16.5 7.5l3 3' },
  eye: { wash: 'M2.5 12q9.5-13 19 0-9.5 13-19 0z', line: ring(12, 12, 2.7) },
  person: { wash: `${ring(12, 8, 4)}M4.5 20.5a7.5 6 0 0 1 15 0z` },
  people: {
    wash: `${ring(9, 8.5, 3.5)}M2.5 20a6.5 5.5 0 0 1 13 0z`,
    line: 'M15.5 5.2a3.5 3.5 0 0 1 0 6.6M18 15q3.5 1.5 3.5 5',
  },
  mail: { wash: 'M3 5.5h18v13H3z', line: 'm3 6.5 9 7 9-7' },
  bell: { wash: 'M4.5 17.5Q6.5 15 6.5 10a5.5 5.5 0 0 1 11 0q0 5 2 7.5z', line: 'M10 20.5h4M12 2.5v2' },
  send: { wash: 'M21 3 14.5 21l-4-7.5-7.5-4z', line: 'M21 3 10.5 13.5' },
  smile: { wash: DISC, line: 'M8 14q4 4 8 0M9 9.5v.5M15 9.5v.5' },
  star: { wash: 'm12 3 2.8 5.8 6.2.9-4.5 4.4 1.1 6.3-5.6-3-5.6 3 1.1-6.3L3 9.7l6.2-.9z' },
  heart: { wash: 'M12 20C-3 10.5 6.5.5 12 7.5 17.5.5 27 10.5 12 20z' },
  crown: { wash: 'M5 18.5 3 7.5l5 4 4-6.5 4 6.5 5-4-2 11z' },
  shield: { wash: 'M12 3l7.5 2.5V12q0 6-7.5 9-7.5-3-7.5-9V5.5z' },
  flag: { wash: 'M5.5 4.5H19l-3 4 3 4H5.5z', line: 'M5.5 3v18' },
  gift: { wash: 'M5 12h14v8.5H5z', line: 'M3.5 8h17v4h-17zM12 8v12.5M12 8C5 8 8.5 0 12 8c3.5-8 7 0 0 0' },
  clock: { wash: DISC, line: 'M12 7v5l3.5 2' },
  map: { wash: 'm3.5 6.5 5.5-2.5 6 2.5 5.5-2.5v13.5L15 20l-6-2.5L3.5 20z', line: 'M9 4v13.5M15 6.5V20' },
  globe: { wash: DISC, line: 'M3 12h18M12 3q-8 9 0 18 8-9 0-18' },
  signal: { line: 'M5 19v-3M9.7 19v-6.5M14.3 19V9M19 19V5' },
  edit: { wash: 'm4 20 1-4.5L16.5 4 20 7.5 8.5 19z', line: 'm14 6.5 3.5 3.5' },
  copy: { wash: 'M8.5 8.5H20V20H8.5z', line: 'M4 15.5V4h11.5' },
  trash: { wash: 'm6 7 1 13.5h10L18 7z', line: 'M4 7h16M9.5 7V4h5v3M10 11v5.5M14 11v5.5' },
  download: { line: 'M12 3.5V15M7.5 10.5 12 15l4.5-4.5M4 16v4h16v-4' },
  upload: { line: 'M12 15V3.5M7.5 8 12 3.5 16.5 8M4 16v4h16v-4' },
  share: {
    wash: ring(6, 12, 2.5) + ring(18, 5.5, 2.5) + ring(18, 18.5, 2.5),
    line: 'm8.3 10.8 7.4-4.1M8.3 13.2l7.4 4.1',
  },
  fullscreen: { line: 'M4 9V4h5M15 4h5v5M20 15v5h-5M9 20H4v-5' },
  camera: { wash: 'M3 6.5h12.5v11H3z', line: 'm15.5 10.5 5.5-3v9l-5.5-3' },
  phone: { wash: 'M7 2.5h10v19H7z', line: 'M11 18.5h2' },
  qr: {
    wash: 'M4 4h6v6H4zM14 4h6v6h-6zM4 14h6v6H4z',
    line: 'M14 14h2.5v2.5M20 14v2.5M14 20h2.5M20 20v.1',
  },
  desktop: { wash: 'M3 4.5h18V16H3z', line: 'M12 16v4M8 20h8' },
  sound: { wash: SPEAKER, line: 'M15.5 9q2 3 0 6M18.5 6.5q4 5.5 0 11' },
  sound_off: { wash: SPEAKER, line: 'm16 9.5 5 5M21 9.5l-5 5' },
  horn: {
    wash: 'M6.5 9.5 17 4.5v15l-10.5-5z',
    line: 'M6.5 9.5H3v5h3.5M8 15l1.5 5H12l-1-4M20 9.5q1.5 2.5 0 5',
  },
  microphone: MICROPHONE,
  microphone_off: { ...MICROPHONE, line: `${MICROPHONE.line}M4 3.5l16 17` },
} satisfies Record<string, LineGlyph>;

/**
 * Grows with the table, so a new glyph needs no second list. It serves callers that want the
 * compiler to check a name.
 */
export type LineGlyphName = keyof typeof LINE_GLYPHS;
