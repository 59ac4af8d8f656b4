/*
 * Builds the CSS cursor value for a cursor kind from small pieces of SVG. Most kinds have a fixed
 * entry in a table, while the eight edge arrows share one upward arrow that is rotated on demand.
 * The finished picture is embedded as a data URL, followed by the hotspot and a built-in cursor
 * that the browser uses if it can't show the picture.
 */
import type { CursorKind } from '#app/battle/input/cursor-set';

/* Cursor pictures of 32 by 32 pixels. Light shapes with a dark outline are visible on any background. */

const GOLD = '#f2c14e';
const NAVY = '#0b1530';
const RED = '#ff5a4a';
const CYAN = '#6fe3ff';
const GREY = '#9aa3b0';

interface CursorStyle {
  body: string;
  /**
   * The pixel of the picture that marks the pointer's position, counted from the top left. For the
   * arrow it is the tip at 3, 2.
   */
  hotspot: readonly [number, number];
  fallback: string;
}

const CENTRE = [16, 16] as const;
const ARROW =
  `<path d="M3 2 25 13 15 16 11 27Z" fill="${GOLD}" stroke="${NAVY}" stroke-width="2" stroke-linejoin="round"/>` +
  '<path d="M7 6 18 12 13 14Z" fill="#fff4cf"/>';
const BLOCK_ARROW =
  `<path d="M16 3 27 15H21V28H11V15H5Z" fill="${GOLD}" stroke="${NAVY}" stroke-width="2" stroke-linejoin="round"/>` +
  '<path d="M16 8 21 14H18V24H14V14H11Z" fill="#fff4cf"/>';

/**
 * Edge kinds are excluded from the key type because they are drawn by rotation. Any other new kind
 * must get an entry or the code won't compile.
 */
const CURSOR_STYLES: Readonly<Record<Exclude<CursorKind, `edge_pan_${string}`>, CursorStyle>> = {
  default: { body: ARROW, hotspot: [3, 2], fallback: 'default' },
  champ_only: {
    body: `<circle cx="16" cy="16" r="13" fill="none" stroke="#ffb020" stroke-width="2" stroke-dasharray="4 3"/>${ARROW}<circle cx="26" cy="26" r="3" fill="${RED}"/>`,
    hotspot: [4, 3],
    fallback: 'pointer',
  },
  hover_enemy: {
    body: `${ring(RED, 10, 0.15)}<path d="M11 11 21 21M21 11 11 21" stroke="${RED}" stroke-width="2.5"/>${dot('#ffe6e0')}`,
    hotspot: CENTRE,
    fallback: 'crosshair',
  },
  hover_ally: {
    body: `${ring(CYAN, 10, 0.15)}<path d="M16 10V22M10 16H22" stroke="#7dffa8" stroke-width="2.5"/>${dot('#eafff2')}`,
    hotspot: CENTRE,
    fallback: 'pointer',
  },
  attack_move: { body: `${ring(RED, 8)}${ticks(RED)}${dot('#fff')}`, hotspot: CENTRE, fallback: 'crosshair' },
  attack_move_enemy: {
    body: `${ring(RED, 11, 0.2)}${ring('#ffd75a', 6)}${ticks('#ffd75a')}${dot('#fff')}`,
    hotspot: CENTRE,
    fallback: 'crosshair',
  },
  skill_aim: {
    body: `${ring(CYAN, 9)}${ticks('#c9f6ff')}${dot('#fff')}`,
    hotspot: CENTRE,
    fallback: 'crosshair',
  },
  ping: {
    body: `${ring('#ffd75a', 11, 0.2)}<path d="M16 9V18M16 21V23" stroke="#fff8dc" stroke-width="3" stroke-linecap="round"/>`,
    hotspot: CENTRE,
    fallback: 'crosshair',
  },
  pan_drag: {
    body: `<circle cx="16" cy="16" r="4" fill="${GOLD}" stroke="${NAVY}"/><path d="M16 2 20 8H12ZM16 30 20 24H12ZM2 16 8 12V20ZM30 16 24 12V20Z" fill="${GOLD}" stroke="${NAVY}"/>`,
    hotspot: CENTRE,
    fallback: 'grabbing',
  },
  disabled: {
    body: `${ring(GREY, 11)}<path d="M8 8 24 24" stroke="${RED}" stroke-width="3"/>`,
    hotspot: CENTRE,
    fallback: 'not-allowed',
  },
};

/**
 * The order of the list matters: it runs clockwise from the top, so 'e' at index 2 gives 90
 * degrees, the way SVG rotates.
 */
const EDGE_ANGLES: ReadonlyMap<string, number> = new Map(
  ['n', 'ne', 'e', 'se', 's', 'sw', 'w', 'nw'].map((direction, index) => [
    `edge_pan_${direction}`,
    index * 45,
  ]),
);

/** Returns the value for the CSS property `cursor`. */
export function pictureOf(kind: CursorKind): string {
  const angle = EDGE_ANGLES.get(kind);
  // The type assertion holds because the kinds left out of the table are exactly those with an
  // angle.
  const style =
    angle === undefined
      ? CURSOR_STYLES[kind as keyof typeof CURSOR_STYLES]
      : {
          body: `<g transform="rotate(${angle} 16 16)">${BLOCK_ARROW}</g>`,
          hotspot: CENTRE,
          fallback: 'move',
        };
  const picture = `<svg xmlns="http://www.w3.org/2000/svg" width="32" height="32">${style.body}</svg>`;
  const [x, y] = style.hotspot;
  // Encoding is required: a raw # in a colour would start a URL fragment, and the double quotes of
  // the markup would end the CSS string.
  return `url("data:image/svg+xml,${encodeURIComponent(picture)}") ${x} ${y}, ${style.fallback}`;
}

function ring(color: string, radius: number, fillOpacity = 0): string {
  // The dark circle lies below and is 4 wide, the coloured one 2, which leaves a dark rim of 1 on
  // both sides. The fill is painted twice, so an opacity of 0.15 looks like about 0.28.
  const circle = (stroke: string, width: number) =>
    `<circle cx="16" cy="16" r="${radius}" fill="${color}" fill-opacity="${fillOpacity}" stroke="${stroke}" stroke-width="${width}"/>`;
  return circle(NAVY, 4) + circle(color, 2);
}

function ticks(color: string): string {
  return `<path d="M16 1V6M16 26V31M1 16H6M26 16H31" stroke="${color}" stroke-width="2.5"/>`;
}

function dot(color: string): string {
  return `<circle cx="16" cy="16" r="2" fill="${color}"/>`;
}
