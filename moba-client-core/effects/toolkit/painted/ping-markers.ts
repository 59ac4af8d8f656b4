/*
 * Paints a ping marker onto a canvas pen as a glow, a plate in two layers and a white symbol. A
 * table holds the colours of each kind, together with a function that returns the plate's outline
 * as SVG path text and one that draws the symbol. Most symbols are made while the module loads, as
 * closures that wait for the pen and the dark colour. Later layers cover earlier ones, so the
 * drawing order matters.
 */
import {
  between,
  disc,
  halo,
  MIDDLE,
  type Pen,
  paint,
  polar,
  star,
  vertical,
  write,
} from '#client/effects/toolkit/painted/brush';

interface Marker {
  deep: string;
  mid: string;
  bright: string;
  rim: string;
  /** Red, green and blue of the glow, and its strength halfway to the edge. */
  glow: readonly [rgb: string, alpha: number];
  plate(radius: number): string;
  symbol(pen: Pen, deep: string): void;
}

/**
 * Must stand above the table, which reads it for a `rim` while the module loads. The plate and
 * symbol functions can stand below because function declarations are hoisted.
 */
const WHITE = '#FFFFFF';

const MARKERS = {
  danger: {
    deep: '#5C0B12',
    mid: '#DC2626',
    bright: '#FF8A80',
    rim: '#FDE047',
    glow: ['239, 68, 68', 0.42],
    plate: rhombus,
    symbol: solid(`M117 86 139 86 135 138 121 138Z ${disc(10.5, 128, 159)}`),
  },
  missing: {
    deep: '#5C3404',
    mid: '#D97706',
    bright: '#FDE047',
    rim: '#FFFBEB',
    glow: ['245, 158, 11', 0.42],
    plate: rhombus,
    symbol: questionMark,
  },
  omw: {
    deep: '#064E3B',
    mid: '#059669',
    bright: '#6EE7B7',
    rim: '#E6FFF5',
    glow: ['16, 185, 129', 0.4],
    plate: octagon,
    symbol: chevrons(-1),
  },
  retreat: {
    deep: '#6C2506',
    mid: '#EA580C',
    bright: '#FDBA74',
    rim: '#FFF7ED',
    glow: ['249, 115, 22', 0.4],
    plate: octagon,
    symbol: chevrons(1),
  },
  rally: {
    deep: '#593A04',
    mid: '#CA8A04',
    bright: '#FEF08A',
    rim: WHITE,
    glow: ['234, 179, 8', 0.42],
    plate: octagon,
    symbol: solid(star(4, 44, 16)),
  },
  assist: {
    deep: '#074366',
    mid: '#0284C7',
    bright: '#7DD3FC',
    rim: '#F0F9FF',
    glow: ['14, 165, 233', 0.4],
    plate: octagon,
    symbol: solid('M117 92H139V117H164V139H139V164H117V139H92V117H117Z'),
  },
} satisfies Record<string, Marker>;

export function drawPingMarker(pen: Pen, kind: keyof typeof MARKERS): void {
  const { deep, mid, bright, rim, glow, plate, symbol } = MARKERS[kind];
  const [rgb, alpha] = glow;
  // For `danger` the middle stop becomes rgba(239, 68, 68, 0.42). The edge keeps the same red,
  // green and blue at alpha 0, so the glow fades out without a change of hue.
  halo(pen, between(18, 114), { 0: bright, 0.52: `rgba(${rgb}, ${alpha})`, 1: `rgba(${rgb}, 0)` });
  // The larger plate must come first: the smaller one then covers its middle and leaves a dark
  // border with the rim line.
  paint(pen, plate(78), { join: 'miter', fill: deep, line: [5, rim] });
  paint(pen, plate(67), { fill: vertical(pen, [62, 194], { 0: bright, 0.42: mid, 1: deep }) });
  symbol(pen, deep);
}

function rhombus(radius: number): string {
  // Slightly narrower than high: radius 78 reaches 78 up and down but 68.64 to each side. The path
  // starts at the top corner and uses relative steps.
  const width = 0.88 * radius;
  return `M${MIDDLE} ${MIDDLE - radius} l${width} ${radius} ${-width} ${radius} ${-width} ${-radius}Z`;
}

function octagon(radius: number): string {
  // The half step puts the corners at 22.5, 67.5, 112.5 degrees and so on, instead of starting
  // with a corner at 0.
  return `M${Array.from({ length: 8 }, (_, k) => polar(((k + 0.5) * Math.PI) / 4, radius)).join(' ')}Z`;
}

function solid(shape: string): Marker['symbol'] {
  return (pen, deep) => paint(pen, shape, { outline: [6, deep], fill: WHITE });
}

/** 1 points down, -1 points up. */
function chevrons(down: number): Marker['symbol'] {
  // With `down` = 1 the first chevron has its ends at y 98 and its tip at 128; with -1 the ends
  // are at 126 and the tip at 96. The second lies 32 lower in both cases.
  const shape = [112, 144]
    .map((y) => `M96 ${y - 14 * down} 128 ${y + 16 * down} 160 ${y - 14 * down}`)
    .join(' ');
  return (pen, deep) => paint(pen, shape, { outline: [17, deep], line: [10, WHITE] });
}

function questionMark(pen: Pen, deep: string): void {
  write(pen, '?', {
    y: 133,
    font: '900 94px "Segoe UI", system-ui, sans-serif',
    outline: [6, deep],
    fill: WHITE,
  });
}
