/*
 * Draws small vector icons straight onto a canvas. Most outlines are point lists in units of the
 * radius, which `trace` scales and moves into place; `disc` and `outline` do the round parts and
 * the edges. `outline` strokes whatever path is current, so it has to run before the next shape
 * begins a new path. Colours, line widths and line caps stay changed on the context afterwards, so
 * callers must set their own before drawing on.
 */
import { TURN } from '#core/kernel/geometry';

/** Small icons beside floating texts and on status chips, each centred at (x, y) with the radius r. */

export type Context2D = CanvasRenderingContext2D;

/**
 * Offsets from the centre in multiples of the radius. As on the canvas, negative y points up.
 */
type Points = readonly (readonly [x: number, y: number])[];

function trace(ctx: Context2D, x: number, y: number, r: number, points: Points): void {
  ctx.beginPath();
  for (let k = 0; k < points.length; k += 1) {
    // The first `lineTo` of a new path only sets its starting point.
    ctx.lineTo(x + points[k]![0] * r, y + points[k]![1] * r);
  }
  ctx.closePath();
}

function disc(ctx: Context2D, x: number, y: number, r: number, fill: string): void {
  ctx.beginPath();
  ctx.arc(x, y, r, 0, TURN);
  ctx.fillStyle = fill;
  ctx.fill();
}

function outline(ctx: Context2D, color: string, width: number): void {
  ctx.strokeStyle = color;
  ctx.lineWidth = width;
  ctx.stroke();
}

/**
 * Sixteen corners around the centre: four long tips, four shorter ones, and eight notches at 0.38
 * between them. The first tip lies at -75.6 degrees, so the star leans slightly to the right
 * instead of standing upright.
 */
const STARBURST: Points = Array.from({ length: 16 }, (_, i) => {
  const angle = (TURN * i) / 16 - 0.42 * Math.PI;
  const reach = i % 4 === 0 ? 1.24 : i % 2 === 0 ? 0.92 : 0.38;
  return [reach * Math.cos(angle), reach * Math.sin(angle)] as const;
});

export function drawStarburstGlyph(
  ctx: Context2D,
  x: number,
  y: number,
  r: number,
  fill: string,
  centre: string,
): void {
  trace(ctx, x, y, r, STARBURST);
  ctx.fillStyle = fill;
  ctx.fill();
  // Has to precede `disc`, which replaces the star's path with its own.
  outline(ctx, 'rgba(26, 8, 4, 0.92)', 1.4);
  disc(ctx, x, y, 0.3 * r, centre);
}

export function drawExecuteSlashGlyph(ctx: Context2D, x: number, y: number, r: number): void {
  ctx.lineCap = 'round';
  ctx.beginPath();
  ctx.moveTo(x - 0.95 * r, y - 0.85 * r);
  ctx.lineTo(x + 0.95 * r, y + 0.85 * r);
  ctx.moveTo(x + 0.95 * r, y - 0.85 * r);
  ctx.lineTo(x - 0.95 * r, y + 0.85 * r);
  // The same path is stroked twice, wide and dark first, then narrow and bright, which leaves a
  // dark rim. With r = 10 the widths are 4.4 and 2.6, a rim of 0.9 on each side. The minimum
  // widths keep small icons readable.
  outline(ctx, '#3B0608', Math.max(3, 0.44 * r));
  outline(ctx, '#FF3B22', Math.max(1.8, 0.26 * r));
  disc(ctx, x, y, 0.32 * r, '#FFF6B2');
}

/** The burst behind a heavy hit; `progress` runs from 0 to 1. */
export function drawCritImpactVfx(
  ctx: Context2D,
  x: number,
  y: number,
  r: number,
  progress: number,
  ring: string,
  spoke: string,
): void {
  // Stays at 0 once `progress` passes 1, so a late call draws with no opacity instead of
  // brightening again through the square.
  const left = Math.max(0, 1 - progress);
  const alpha = ctx.globalAlpha;
  // Multiplies the caller's alpha, which is restored at the end, so a fading text fades its burst
  // too. Halfway through, the factor is 0.82 * 0.25 = 0.205.
  ctx.globalAlpha = alpha * 0.82 * left * left;
  ctx.beginPath();
  ctx.arc(x, y, r * (0.45 + 1.15 * progress), 0, TURN);
  outline(ctx, ring, Math.max(1.2, 2.6 * left));
  const inner = r * (0.35 + 0.55 * progress);
  // Grows faster than `inner`, so the spokes lengthen from 0.6 to 1.15 radii while they move
  // outwards.
  const outer = r * (0.95 + 1.1 * progress);
  ctx.lineCap = 'round';
  ctx.beginPath();
  for (let i = 0; i < 6; i += 1) {
    const angle = (TURN * i) / 6 + 0.32;
    ctx.moveTo(x + inner * Math.cos(angle), y + inner * Math.sin(angle));
    ctx.lineTo(x + outer * Math.cos(angle), y + outer * Math.sin(angle));
  }
  outline(ctx, spoke, Math.max(1.1, 2.1 * left));
  ctx.globalAlpha = alpha;
}

const FLAME: Points = [
  [0, -1.25],
  [0.72, -0.1],
  [0.62, 0.65],
  [0, 1.05],
  [-0.62, 0.65],
  [-0.72, -0.1],
];
/**
 * Lies wholly within `FLAME` and is painted after it, so the outer colour remains as a border.
 */
const FLAME_CORE: Points = [
  [0, -0.55],
  [0.34, 0.35],
  [0, 0.72],
  [-0.34, 0.35],
];

export function drawFlameGlyph(
  ctx: Context2D,
  x: number,
  y: number,
  r: number,
  outer: string,
  inner: string,
): void {
  trace(ctx, x, y, r, FLAME);
  ctx.fillStyle = outer;
  ctx.fill();
  trace(ctx, x, y, r, FLAME_CORE);
  ctx.fillStyle = inner;
  ctx.fill();
}

export function drawCoinGlyph(ctx: Context2D, x: number, y: number, r: number): void {
  disc(ctx, x, y, 0.88 * r, '#FFD84A');
  // Strokes the circle that `disc` left as the current path.
  outline(ctx, '#523104', 1.25);
  ctx.fillStyle = '#9A5B06';
  ctx.fillRect(x - 0.28 * r, y - 0.28 * r, 0.56 * r, 0.56 * r);
}

export function drawDropGlyph(ctx: Context2D, x: number, y: number, r: number, color: string): void {
  ctx.beginPath();
  ctx.moveTo(x, y - 1.15 * r);
  ctx.lineTo(x + 0.72 * r, y + 0.25 * r);
  // Runs clockwise through the bottom from the right side to the left. The canvas joins the line
  // before it to the start of the arc, and closing the path draws the left edge back up to the
  // tip.
  ctx.arc(x, y + 0.35 * r, 0.68 * r, 0, Math.PI);
  ctx.closePath();
  ctx.fillStyle = color;
  ctx.fill();
  outline(ctx, 'rgba(8, 12, 18, 0.8)', 1);
}

const SHIELD: Points = [
  [0, -1.05],
  [0.85, -0.62],
  [0.74, 0.28],
  [0, 1.08],
  [-0.74, 0.28],
  [-0.85, -0.62],
];

export function drawShieldGlyph(ctx: Context2D, x: number, y: number, r: number, color: string): void {
  trace(ctx, x, y, r, SHIELD);
  ctx.fillStyle = color;
  ctx.fill();
  outline(ctx, 'rgba(10, 12, 18, 0.88)', 1.2);
}

/**
 * Taller than wide, unlike `SQUARE_ON_A_CORNER`, whose diagonals are equal.
 */
const DIAMOND: Points = [
  [0, -1.15],
  [0.82, 0],
  [0, 1.15],
  [-0.82, 0],
];

const SQUARE_ON_A_CORNER: Points = [
  [0, -1],
  [1, 0],
  [0, 1],
  [-1, 0],
];

/** Only builds the path; the caller fills or strokes it. */
export function traceDiamond(ctx: Context2D, x: number, y: number, r: number): void {
  trace(ctx, x, y, r, SQUARE_ON_A_CORNER);
}

export function drawDiamondGlyph(ctx: Context2D, x: number, y: number, r: number, color: string): void {
  trace(ctx, x, y, r, DIAMOND);
  ctx.fillStyle = color;
  ctx.fill();
  outline(ctx, 'rgba(10, 12, 18, 0.92)', 1.3);
}

export function drawCrossGlyph(ctx: Context2D, x: number, y: number, r: number, color: string): void {
  const thick = Math.max(1.8, 0.42 * r);
  ctx.fillStyle = color;
  ctx.fillRect(x - thick / 2, y - r, thick, 2 * r);
  // The bars overlap in the middle, so a translucent colour comes out stronger there.
  ctx.fillRect(x - r, y - thick / 2, 2 * r, thick);
}

export function drawSnowflakeGlyph(ctx: Context2D, x: number, y: number, r: number, color: string): void {
  ctx.beginPath();
  // Three lines through the centre, 60 degrees apart, make six arms.
  for (let i = 0; i < 3; i += 1) {
    const dx = r * Math.cos((i * Math.PI) / 3);
    const dy = r * Math.sin((i * Math.PI) / 3);
    ctx.moveTo(x - dx, y - dy);
    ctx.lineTo(x + dx, y + dy);
  }
  outline(ctx, color, 1.3);
}
