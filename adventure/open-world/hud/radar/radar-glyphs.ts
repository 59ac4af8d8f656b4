/*
 * Draws the radar's blips as small vector symbols and the player as an arrow with a view cone. For
 * each blip the origin is moved to its position, a table picks the symbol by shape, and the symbol
 * is drawn around the origin. The helpers at the end share the canvas's current path: one that
 * fills leaves its path behind for the outline.
 */
import type { MinimapBlip } from '#adventure/open-world/hud/radar/radar-blips';

type Pen = CanvasRenderingContext2D;
/**
 * Corners in drawing units around the origin. As y grows downwards on a canvas, negative values
 * are above the centre.
 */
type Outline = readonly (readonly [x: number, y: number])[];
type Glyph = (pen: Pen, blip: MinimapBlip) => void;

const FULL_TURN = 2 * Math.PI;
/**
 * The angle is in radians, about 30 degrees to each side.
 */
const VIEW_CONE = { radius: 26, halfAngle: 0.52 };

const SHIELD: Outline = [
  [0, -5],
  [4.5, -2],
  [3.5, 3.5],
  [0, 5.5],
  [-3.5, 3.5],
  [-4.5, -2],
];
const DIAMOND: Outline = [
  [0, -4],
  [3.5, 0],
  [0, 4],
  [-3.5, 0],
];
const CROWN: Outline = [
  [-5, -3],
  [-2, 0],
  [0, -5],
  [2, 0],
  [5, -3],
  [4, 4],
  [-4, 4],
];
const LEAF: Outline = [
  [-3, 3],
  [-2, -2],
  [3, -3],
  [2, 2],
];
/**
 * Ten points, 36 degrees apart, alternate between radius 5 and 2.5, which makes five tips. The
 * first is at (0, -5), so the star stands upright.
 */
const STAR: Outline = Array.from({ length: 10 }, (_, point) => {
  const [angle, radius] = [(point * Math.PI) / 5, point % 2 === 0 ? 5 : 2.5];
  return [Math.sin(angle) * radius, -Math.cos(angle) * radius];
});
/**
 * Points to the right, which is angle 0 on a canvas, so it can be turned by the facing angle
 * directly.
 */
const ARROW: Outline = [
  [6.5, 0],
  [-4.5, -4],
  [-2.5, 0],
  [-4.5, 4],
];

/** Drawn around the origin. */
const GLYPHS: Partial<Record<MinimapBlip['shape'], Glyph>> = {
  danger_sector(pen, { radiusPx = 9 }) {
    // A small danger area is still drawn with a radius of 6, so that it can be seen.
    disc(pen, Math.max(6, radiusPx), 'rgba(255, 84, 28, 0.25)');
    edge(pen, '#ff541c', 1.6);
  },
  shield: (pen) => figure(pen, SHIELD, '#5df2f5', ['#082f49', 1.2]),
  exclamation(pen) {
    disc(pen, 5.2, '#facc15');
    edge(pen, '#422006', 1.1);
    write(pen, '!', 0, 0.5, '#422006');
  },
  diamond: (pen) => figure(pen, DIAMOND, '#fde047', ['#422006', 1]),
  gate(pen) {
    pen.strokeStyle = '#38bdf8';
    pen.lineWidth = 1.8;
    pen.strokeRect(-3.5, -4, 7, 7.5);
  },
  boss_crown: (pen) => figure(pen, CROWN, '#DFB658', ['#ffffff', 1.2]),
  leaf: (pen) => figure(pen, LEAF, '#34d399'),
  pillar_box(pen) {
    pen.fillStyle = '#98e0c8';
    pen.fillRect(-2.5, -2.5, 5, 5);
  },
  ally_dot: (pen) => disc(pen, 3.3, '#60a5fa'),
  elite_star: (pen) => figure(pen, STAR, '#fb923c'),
};

/** Draws the markers, then the player with the camera's field of view on top. */
export function drawRadarBlips(
  ctx2d: Pen,
  blips: readonly MinimapBlip[],
  playerPx: number,
  playerPy: number,
  playerFacing: number,
  cameraYaw: number,
  rotation = 0,
): void {
  ctx2d.textAlign = 'center';
  ctx2d.textBaseline = 'middle';
  // Set only once, because changing the font is slow.
  ctx2d.font = 'bold 8px system-ui, sans-serif';
  for (const blip of blips) {
    // Restoring undoes the shift. Without it, the positions of the blips would add up.
    ctx2d.save();
    ctx2d.translate(blip.px, blip.py);
    // A shape without a symbol becomes a small red dot.
    const glyph = GLYPHS[blip.shape];
    if (glyph) glyph(ctx2d, blip);
    else disc(ctx2d, 2.5, '#f43f5e');
    if (blip.count > 1) write(ctx2d, String(blip.count), 5, -5, '#ffffff');
    ctx2d.restore();
  }
  ctx2d.save();
  ctx2d.translate(playerPx, playerPy);
  // Yaw 0 gives minus a quarter turn, which is up on the canvas. The map's own rotation is added
  // so that the cone fits the ground.
  const ahead = Math.atan2(-Math.cos(cameraYaw), -Math.sin(cameraYaw)) + rotation;
  ctx2d.beginPath();
  ctx2d.moveTo(0, 0);
  ctx2d.arc(0, 0, VIEW_CONE.radius, ahead - VIEW_CONE.halfAngle, ahead + VIEW_CONE.halfAngle);
  ctx2d.closePath();
  ctx2d.fillStyle = 'rgba(103, 232, 249, 0.16)';
  ctx2d.fill();
  // Comes after the cone is filled, because the arrow follows the player's facing and not the
  // camera. Facing 0 points down, towards positive z.
  ctx2d.rotate(Math.atan2(Math.cos(playerFacing), Math.sin(playerFacing)) + rotation);
  figure(ctx2d, ARROW, '#67e8f9', ['#082f49', 1.4]);
  ctx2d.restore();
}

function figure(pen: Pen, outline: Outline, fill: string, line?: [color: string, width: number]): void {
  pen.beginPath();
  // On an empty path the first lineTo only sets the starting point, so no moveTo is needed.
  for (const [x, y] of outline) pen.lineTo(x, y);
  pen.closePath();
  pen.fillStyle = fill;
  pen.fill();
  if (line) edge(pen, ...line);
}

function disc(pen: Pen, radius: number, fill: string): void {
  pen.beginPath();
  pen.arc(0, 0, radius, 0, FULL_TURN);
  pen.fillStyle = fill;
  pen.fill();
}

/**
 * Strokes whatever path is current, so it must directly follow the shape it outlines.
 */
function edge(pen: Pen, color: string, width: number): void {
  pen.strokeStyle = color;
  pen.lineWidth = width;
  pen.stroke();
}

function write(pen: Pen, text: string, x: number, y: number, color: string): void {
  pen.fillStyle = color;
  pen.fillText(text, x, y);
}
