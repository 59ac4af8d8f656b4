/*
 * Paints status icons onto a canvas pen: a crest, an eye, two chevrons, a snowflake and a bubble.
 * Each exported function builds one whole icon from back to front, usually with a glow or dark
 * outlines first and highlights last. Shapes are SVG path strings in canvas coordinates, except
 * the eye's rays and the snowflake's arm, which are written around 0 0 and put in place by
 * `turned`. Where a function moves or clips the pen itself, it saves the state first and restores
 * it afterwards.
 */
import {
  between,
  disc,
  halo,
  linear,
  MIDDLE,
  type Pen,
  paint,
  radial,
  turned,
  vertical,
  write,
} from '#client/effects/toolkit/painted/brush';
import { isTranslated } from '#shared/text/translate';

const CREST = 'M128 34 150 58 196 48 210 74 202 136 Q194 186 128 220 Q62 186 54 136 L46 74 60 48 106 58Z';
/** A mountain stands for "unstoppable", for players who cannot read the Chinese character. */
const MOUNTAIN = 'M98 160 122 108 133 126 141 114 160 160Z';
const CREST_PLATE = 'M128 74 174 108 164 152 128 188 92 152 82 108Z';

export function drawUnstoppableBadge(pen: Pen): void {
  halo(pen, between(18, 114, 130), {
    0: 'rgba(254, 240, 138, 0.50)',
    0.55: 'rgba(245, 158, 11, 0.20)',
    1: 'rgba(245, 158, 11, 0)',
  });
  // The gradient covers about the height of the crest, whose path runs from y 34 to 220, so nearly
  // the whole colour range shows.
  const gold = vertical(pen, [36, 218], { 0: '#FFFBEB', 0.28: '#FDE047', 0.68: '#F59E0B', 1: '#B45309' });
  paint(pen, CREST, { join: 'miter', outline: [14, '#5C2D0C'], fill: gold, line: [4, '#FEF9C3'] });
  paint(pen, CREST_PLATE, { join: 'miter', fill: 'rgba(120, 53, 15, 0.78)', line: [3.5, '#FEF08A'] });
  // The language is read while painting, so a finished picture does not follow a later change. A
  // caller that keeps pictures has to keep one for each case.
  if (isTranslated()) {
    paint(pen, MOUNTAIN, { join: 'miter', outline: [7, '#451A03'], fill: '#FFFBEB' });
    return;
  }
  const font = '900 72px "Microsoft YaHei", "PingFang SC", "Noto Sans SC", sans-serif';
  write(pen, '霸', { y: 134, font, outline: [7, '#451A03'], fill: '#FFFBEB' });
}

/**
 * Shared by the halo, rays, lids and iris. The pupil and its two reflections have fixed
 * coordinates, so they must be moved by hand if this changes.
 */
const EYE_Y = 136;
const EYE_RAYS = [
  { lean: -0.56, tip: 102, base: 62 },
  { lean: 0, tip: 112, base: 58 },
  { lean: 0.56, tip: 102, base: 62 },
];

export function drawVisionEye(pen: Pen): void {
  halo(pen, between(18, 118, EYE_Y), {
    0: 'rgba(56, 232, 255, 0.44)',
    0.52: 'rgba(250, 204, 21, 0.24)',
    1: 'rgba(250, 204, 21, 0)',
  });
  pen.save();
  // The rays are written around 0 0, and this shift makes them fan out from the eye's centre
  // instead of the picture's. It must be undone before the lids, whose paths already contain
  // `EYE_Y`.
  pen.translate(0, EYE_Y - MIDDLE);
  for (const { lean, tip, base } of EYE_RAYS) {
    turned(pen, lean, () => {
      const fill = linear(pen, [0, -tip, 0, -base], { 0: '#FFFBEB', 0.5: '#FDE047', 1: '#D97706' });
      paint(pen, `M0 ${-tip} 10 ${-base} -10 ${-base}Z`, { outline: [8, '#451A03'], fill });
    });
  }
  pen.restore();
  const lid = vertical(pen, [70, 202], { 0: '#FFFBEB', 0.35: '#FDE047', 0.75: '#F59E0B', 1: '#92400E' });
  const white = radial(
    pen,
    [
      [128, 128, 8],
      [128, EYE_Y, 86],
    ],
    { 0: '#FFFFFF', 0.6: '#E0F7FF', 1: '#7DD3FC' },
  );
  // The strokes get narrower from dark to gold, so a dark border remains outside. The white then
  // covers the inner part of the gold stroke, and the thin pale line comes after the iris so that
  // it stays unbroken.
  paint(pen, almond(96, 72), { line: [18, '#3B1A06'] });
  paint(pen, almond(94, 70), { line: [11, lid] });
  paint(pen, almond(84, 58), { fill: white });
  drawIris(pen);
  paint(pen, almond(84, 58), { line: [3, '#FEF9C3'] });
}

function drawIris(pen: Pen): void {
  pen.save();
  // The iris is higher than the opening: it reaches from y 94 to 178, but this outline only from
  // 108 to 164. Without the clip it would cover the lids. A clip can only be removed by restoring
  // the saved state.
  pen.clip(new Path2D(almond(82, 56)));
  const iris = { 0: '#FEF08A', 0.42: '#38E8FF', 0.78: '#0284C7', 1: '#0F172A' };
  paint(pen, disc(42, MIDDLE, EYE_Y), {
    fill: radial(pen, between(8, 42, EYE_Y), iris),
    line: [4.5, '#F59E0B'],
  });
  paint(pen, 'M128 108 Q142 136 128 164 Q114 136 128 108Z', { fill: '#0B1324', line: [2.5, '#FDE047'] });
  paint(pen, disc(8.5, 115, 123), { fill: '#FFFFFF' });
  paint(pen, disc(4.5, 140, 146), { fill: 'rgba(254, 240, 138, 0.92)' });
  pen.restore();
}

/**
 * `height` is the distance of the curve's control points, and a quadratic curve reaches half of
 * that. A height of 58 therefore rises 29 above `EYE_Y`, to y 107. The width is reached in full.
 */
function almond(width: number, height: number): string {
  const left = `${MIDDLE - width} ${EYE_Y}`;
  return `M${left} Q${MIDDLE} ${EYE_Y - height} ${MIDDLE + width} ${EYE_Y} Q${MIDDLE} ${EYE_Y + height} ${left}Z`;
}

export function drawExhaustChevrons(pen: Pen): void {
  drawChevron(pen, 84, 0.92);
  drawChevron(pen, 158, 1.04);
}

function drawChevron(pen: Pen, y: number, scale: number): void {
  const [span, rise, thickness] = [78 * scale, 44 * scale, 24 * scale];
  // Three points from one end over the low tip to the other end. A negative `reach` swaps the
  // ends, so the lower edge runs backwards and closes the band without crossing it. For y 84 and
  // scale 0.92 the upper edge has its ends near y 43.5 and its tip near 102.2.
  const edge = (reach: number, drop: number) =>
    `${MIDDLE - reach} ${y - rise + drop} ${MIDDLE} ${y + 0.45 * rise + drop} ${MIDDLE + reach} ${y - rise + drop}`;
  const fill = vertical(pen, [y - rise, y + rise], { 0: '#F59E0B', 0.55: '#B45309', 1: '#78350F' });
  paint(pen, `M${edge(span, 0)} ${edge(-span, thickness)}Z`, { outline: [12, '#451A03'], fill });
  paint(pen, `M${edge(0.78 * span, 0.42 * thickness)}`, { line: [4, '#FDE68A'] });
}

const SNOWFLAKE_ARM = 'M0 0V-90 M-24 -64 0 -44 24 -64 M-15 -82 0 -68 15 -82';
const SNOWFLAKE_STROKES = [
  [20, '#0C4A6E'],
  [10, '#38BDF8'],
  [4.5, '#F0F9FF'],
] as const;

export function drawSnowflake(pen: Pen): void {
  // All six arms get one stroke before the next, narrower one starts. With the loops swapped, the
  // dark stroke of a later arm would cover the bright centre of the earlier ones.
  for (const line of SNOWFLAKE_STROKES) {
    for (let arm = 0; arm < 6; arm += 1)
      turned(pen, (arm * Math.PI) / 3, () => paint(pen, SNOWFLAKE_ARM, { line }));
  }
}

export function drawAcidBubble(pen: Pen): void {
  halo(pen, between(32.4, 114), {
    0: 'rgba(132, 204, 22, 0.36)',
    0.55: 'rgba(22, 163, 74, 0.18)',
    1: 'rgba(22, 163, 74, 0)',
  });
  const acid = {
    0: 'rgba(236, 252, 203, 0.78)',
    0.45: 'rgba(132, 204, 22, 0.56)',
    0.82: 'rgba(22, 163, 74, 0.76)',
    1: 'rgba(21, 128, 61, 0.90)',
  };
  // The inner circle lies up and to the left of the bubble's centre, which moves the pale part
  // towards the white reflection and makes the disc look round.
  const fill = radial(
    pen,
    [
      [112, 110, 6],
      [128, 128, 72],
    ],
    acid,
  );
  paint(pen, disc(72), { fill, line: [6, 'rgba(21, 128, 61, 0.88)'] });
  paint(pen, disc(15, 106, 104), { fill: 'rgba(247, 254, 231, 0.82)' });
}
