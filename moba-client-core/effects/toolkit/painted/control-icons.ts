/*
 * Paints symbols for sprites on a canvas of 256 by 256 pixels. Each function starts with a
 * translucent glow over the whole canvas, then adds the main shape with its dark outline, and
 * finally highlights, so later layers cover earlier ones. Nothing is cleared first: the pen needs
 * an empty canvas and an unchanged transformation. Shapes use canvas pixels around 128, 128,
 * except the sword, whose origin is its own centre.
 */
import {
  between,
  disc,
  halo,
  linear,
  type Pen,
  paint,
  polar,
  radial,
  star,
  turned,
  vertical,
} from '#client/effects/toolkit/painted/brush';

export function drawStunStar(pen: Pen): void {
  halo(pen, between(18, 114), {
    0: 'rgba(250, 204, 21, 0.55)',
    0.55: 'rgba(217, 119, 6, 0.22)',
    1: 'rgba(146, 64, 14, 0)',
  });
  const gold = { 0: '#FFFBEB', 0.32: '#FDE047', 0.75: '#F59E0B', 1: '#B45309' };
  // The outline is centred on the path and the fill hides its inner half, so 7 of the 14 pixels
  // show. The gradient starts at the upper left of the middle, as if lit from there.
  paint(pen, star(5, 90, 40), {
    outline: [14, '#78350F'],
    fill: radial(
      pen,
      [
        [116, 110, 6],
        [128, 128, 90],
      ],
      gold,
    ),
  });
  // Lightens one half of each arm, which makes the star look folded. The radii 90 and 40 must
  // match the star above: the first facet runs from the centre to the tip at 128, 38 and on to the
  // inner corner at about 151.5, 95.6.
  for (let arm = 0; arm < 5; arm += 1) {
    const angle = (arm * 2 * Math.PI) / 5 - Math.PI / 2;
    const facet = `M128 128 ${polar(angle, 90)} ${polar(angle + Math.PI / 5, 40)}Z`;
    paint(pen, facet, { fill: 'rgba(255, 251, 235, 0.34)' });
  }
  const glow = {
    0: 'rgba(255, 255, 255, 0.96)',
    0.5: 'rgba(254, 240, 138, 0.45)',
    1: 'rgba(254, 240, 138, 0)',
  };
  paint(pen, disc(34), { fill: radial(pen, between(2, 34), glow) });
}

/**
 * The points mirror each other at x = 128, for example 148 24 and 108 24. Move them in pairs.
 */
const MASK = `M128 54 148 24 156 56 198 30 186 82 212 98 184 136 194 174 164 168 160 218 140 188 128 232
  116 188 96 218 92 168 62 174 72 136 44 98 70 82 58 30 100 56 108 24Z`;
const MASK_EYES = 'M120 129 70 103 82 132 104 134Z M136 129 186 103 174 132 152 134Z';
const MASK_MOUTH = 'M100 152 114 144 128 152 142 144 156 152 146 192 136 178 128 200 120 178 110 192Z';

export function drawFearMask(pen: Pen): void {
  halo(pen, between(18, 114, 126), {
    0: 'rgba(124, 58, 237, 0.42)',
    0.55: 'rgba(88, 28, 135, 0.20)',
    1: 'rgba(88, 28, 135, 0)',
  });
  // `paint` rounds corners by default, which would blunt the spikes.
  const join = 'miter';
  const fill = vertical(pen, [28, 232], { 0: '#3B0764', 0.45: '#17072B', 1: '#090314' });
  paint(pen, MASK, { join, outline: [10, '#C084FC'], fill, line: [3.5, '#E9D5FF'] });
  paint(pen, 'M74 96 128 120 182 96', { join, line: [5, '#7E22CE'] });
  // `paint` doesn't touch shadows, so this glow applies to whatever is drawn until the blur is 0
  // again. Without that reset the mouth would glow as well.
  pen.shadowColor = '#E879F9';
  pen.shadowBlur = 10;
  paint(pen, MASK_EYES, { join, fill: '#FDE047', line: [2.5, '#FFFFFF'] });
  pen.shadowBlur = 0;
  paint(pen, MASK_MOUTH, { join, fill: '#04010A', line: [3.5, '#D8B4FE'] });
}

/**
 * Points up from the origin, so it belongs inside `turned`.
 */
const SWORD =
  'M0 -110 13 -72 11 34 34 34 34 49 9 49 10 86 17 96 0 106 -17 96 -10 86 -9 49 -34 49 -34 34 -11 34 -13 -72Z';

export function drawTauntBlades(pen: Pen): void {
  halo(pen, between(18, 116), {
    0: 'rgba(239, 68, 68, 0.50)',
    0.55: 'rgba(185, 28, 28, 0.20)',
    1: 'rgba(185, 28, 28, 0)',
  });
  paint(pen, star(4, 86, 48), { join: 'miter', fill: 'rgba(69, 10, 10, 0.88)', line: [6, '#DC2626'] });
  // About 42 degrees to either side. The second blade lies over the first where they cross.
  for (const angle of [-0.74, 0.74]) {
    turned(pen, angle, () => {
      const steel = linear(pen, [0, -110, 0, 34], { 0: '#FFFBEB', 0.35: '#FCA5A5', 1: '#EF4444' });
      // The outline of the whole sword comes first, and the parts then cover its inner half. A
      // bright and a dark half give the blade its ridge.
      paint(pen, SWORD, { join: 'miter', outline: [10, '#450A0A'] });
      paint(pen, 'M0 -110 -13 -72 -11 34 0 34Z', { fill: steel });
      paint(pen, 'M0 -110 13 -72 11 34 0 34Z', { fill: '#B91C1C' });
      // The pommel needs an explicit centre, because the default of `disc` is the middle of an
      // unmoved canvas.
      paint(pen, `M-33 34H33V49H-33Z ${disc(11, 0, 94)}`, { fill: '#FACC15' });
      paint(pen, 'M-8 49H8V86H-8Z', { fill: '#78350F' });
    });
  }
  const glint = { 0: '#FFFFFF', 0.48: 'rgba(254, 240, 138, 0.78)', 1: 'rgba(239, 68, 68, 0)' };
  paint(pen, disc(17), { fill: radial(pen, between(1, 17), glint) });
}

const HEART = `M128 206 C114 192 42 146 42 98 C42 62 70 42 98 42 C114 42 124 52 128 66
  C132 52 142 42 158 42 C186 42 214 62 214 98 C214 146 142 192 128 206Z`;

export function drawTauntHeart(pen: Pen): void {
  const glow = { 0: 'rgba(251, 113, 133, 0.56)', 0.52: 'rgba(225, 29, 72, 0.24)', 1: 'rgba(225, 29, 72, 0)' };
  halo(
    pen,
    [
      [128, 128, 18],
      [128, 132, 114],
    ],
    glow,
  );
  const crimson = { 0: '#FFF1F2', 0.24: '#FB7185', 0.68: '#E11D48', 1: '#9F1239' };
  const fill = radial(
    pen,
    [
      [104, 86, 12],
      [128, 128, 110],
    ],
    crimson,
  );
  paint(pen, HEART, { outline: [14, '#881337'], fill, line: [4, 'rgba(255, 228, 230, 0.78)'] });
  // `paint` works with separate `Path2D` objects, so this ellipse has to start a path of its own
  // on the pen.
  pen.beginPath();
  pen.ellipse(86, 84, 18, 11, -0.55, 0, 2 * Math.PI);
  pen.fillStyle = 'rgba(255, 255, 255, 0.82)';
  pen.fill();
  paint(pen, disc(6.5, 69, 104), { fill: 'rgba(255, 241, 242, 0.72)' });
}

const EXCLAMATION = 'M128 54 150 65 142 146 128 158 114 146 106 65Z M128 168 146 186 128 204 110 186Z';
/**
 * The bar ends on the circle: 88 * cos(45°) is about 62.22, and 128 - 62.22 gives 65.78.
 */
const PROHIBITION = `${disc(88)} M65.7752 65.7752 190.2248 190.2248`;
/**
 * The arc spans 0.74π, less than half a turn, hence the 0 for the large-arc flag. Its radius is
 * 2.2 less than that of the ring, which puts the gloss inside the red line.
 */
const PROHIBITION_GLOSS = `M${polar(0.88 * Math.PI, 85.8)} A85.8 85.8 0 0 1 ${polar(1.62 * Math.PI, 85.8)}
  M75.7752 71.7752 180.2248 176.2248`;

export function drawSilence(pen: Pen): void {
  halo(pen, between(16, 118), {
    0: 'rgba(186, 230, 253, 0.48)',
    0.54: 'rgba(239, 68, 68, 0.22)',
    1: 'rgba(239, 68, 68, 0)',
  });
  const ice = vertical(pen, [54, 204], { 0: '#FFFFFF', 0.32: '#BAE6FD', 0.72: '#38BDF8', 1: '#0284C7' });
  paint(pen, EXCLAMATION, { join: 'miter', outline: [12, '#0F172A'], fill: ice });
  paint(pen, 'M128 60 113 69 119 143 128 151Z', { fill: 'rgba(255, 255, 255, 0.72)' });
  paint(pen, 'M128 173 117 186 128 198Z', { fill: 'rgba(255, 255, 255, 0.78)' });
  const red = linear(pen, [40, 40, 216, 216], {
    0: '#FB7185',
    0.32: '#EF4444',
    0.72: '#DC2626',
    1: '#991B1B',
  });
  // Has no fill, so the exclamation mark stays visible within the ring.
  paint(pen, PROHIBITION, { outline: [24, '#450A0A'], line: [14, red] });
  paint(pen, PROHIBITION_GLOSS, { line: [3.2, 'rgba(255, 228, 230, 0.82)'] });
}
