/*
 * Draws the parts of the radar that are not markers: the coloured ground, the circle of a duel and
 * the frame with its letters. All sizes are in drawing units on a square of RADAR_PX, with the
 * centre at 82. The ground comes first, because its clipping area also cuts off whatever is drawn
 * after it. The frame belongs outside that area, after the caller has restored the canvas.
 */
import { RADAR_PX } from '#adventure/open-world/hud/radar/radar-blips';
import { type MinimapView, minimapRotationRad, worldToMinimapPx } from '#shared/world/minimap-projection';
import { say } from '#ui/language/i18n';

type Pen = CanvasRenderingContext2D;

const MIDDLE = RADAR_PX / 2;
/**
 * 80 units. The frame's line is 2.4 wide and so reaches 81.2, which still fits on the canvas.
 */
const RIM = MIDDLE - 2;
/** Distance of the letters for the four directions from the middle. */
const LETTERS = MIDDLE - 10;
/**
 * 70 units, so the cross ends just before the centres of the letters at 72.
 */
const CROSS = MIDDLE - 12;
const FULL_TURN = 2 * Math.PI;

/** Colours in the middle and at the edge, by the region's liquid. */
const GROUNDS = new Map([
  ['magma', ['#4a1a17', '#160706']],
  ['cloud_sea', ['#1b4257', '#07131d']],
]);
const PLAIN_GROUND = ['#1c4a43', '#061513'];
const FAINT = 'rgba(190, 235, 225, 0.13)';
const GOLD = ['rgba(230, 195, 119, 0.9)', 'rgba(251, 238, 194, 0.28)'] as const;

/**
 * Centre and radius are in world metres, the same unit as the view's half size.
 */
export interface DuelCircle {
  centerX: number;
  centerZ: number;
  radius: number;
}

/**
 * Draws everything below the markers. Leaves a clipping area set, so the caller must save and restore the
 * canvas state.
 */
export function drawRadarGround(pen: Pen, waterType: string): void {
  pen.beginPath();
  pen.arc(MIDDLE, MIDDLE, RIM, 0, FULL_TURN);
  // Must come before the filling, which is a square and is cut to a disc only by this.
  pen.clip();
  const ground = pen.createRadialGradient(MIDDLE, MIDDLE, 6, MIDDLE, MIDDLE, MIDDLE);
  // The index of a colour is its position in the gradient, 0 or 1. A third colour would get
  // position 2, which the canvas rejects with an error.
  for (const [stop, color] of (GROUNDS.get(waterType) ?? PLAIN_GROUND).entries())
    ground.addColorStop(stop, color);
  pen.fillStyle = ground;
  pen.fillRect(0, 0, RADAR_PX, RADAR_PX);
  // Drawn before the rings and the cross so that these lie on top. It changes the line width and
  // colour, so both are set again afterwards.
  if (waterType !== 'magma') drawWaters(pen);
  pen.lineWidth = 1;
  pen.strokeStyle = FAINT;
  ring(pen, MIDDLE, MIDDLE, 0.24 * RADAR_PX);
  ring(pen, MIDDLE, MIDDLE, 0.42 * RADAR_PX);
  pen.beginPath();
  pen.moveTo(MIDDLE, MIDDLE - CROSS);
  pen.lineTo(MIDDLE, MIDDLE + CROSS);
  pen.moveTo(MIDDLE - CROSS, MIDDLE);
  pen.lineTo(MIDDLE + CROSS, MIDDLE);
  pen.stroke();
}

/**
 * Mere decoration in fixed places: it does not depend on the view and does not turn or move with
 * the map.
 */
function drawWaters(pen: Pen): void {
  const S = RADAR_PX;
  pen.strokeStyle = 'rgba(108, 196, 245, 0.13)';
  pen.lineWidth = 10;
  pen.lineCap = 'round';
  pen.beginPath();
  pen.moveTo(0.12 * S, 0.78 * S);
  pen.bezierCurveTo(0.36 * S, 0.62 * S, 0.56 * S, 0.42 * S, 0.88 * S, 0.22 * S);
  pen.stroke();
  pen.lineWidth = 1.2;
  pen.beginPath();
  pen.ellipse(0.34 * S, 0.32 * S, 0.16 * S, 0.11 * S, -0.35, 0, FULL_TURN);
  pen.stroke();
  pen.beginPath();
  pen.ellipse(0.68 * S, 0.68 * S, 0.18 * S, 0.12 * S, 0.4, 0, FULL_TURN);
  pen.stroke();
}

export function drawDuelRing(pen: Pen, duel: DuelCircle, view: MinimapView): void {
  const { px, py } = worldToMinimapPx(duel.centerX, duel.centerZ, view);
  pen.strokeStyle = 'rgba(250, 204, 21, 0.85)';
  pen.lineWidth = 1.5;
  // The map's full width is twice the half size. A radius of 15 m with a half size of 60 m gives
  // 15 / 120 * 164 = 20.5 units.
  ring(pen, px, py, (duel.radius / (2 * view.halfSizeM)) * RADAR_PX);
}

/** The frame with marks for the four directions. If the map rotates, only north is marked. */
export function drawRadarRim(pen: Pen, view: MinimapView): void {
  pen.strokeStyle = GOLD[0];
  pen.lineWidth = 2.4;
  ring(pen, MIDDLE, MIDDLE, RIM);
  pen.strokeStyle = GOLD[1];
  pen.lineWidth = 1;
  ring(pen, MIDDLE, MIDDLE, RIM - 3.5);
  const north = minimapRotationRad(view);
  pen.font = 'bold 9px system-ui, sans-serif';
  pen.textAlign = 'center';
  pen.textBaseline = 'middle';
  pen.fillStyle = '#fbeec2';
  // The angle runs clockwise from the top. At 0 the letter is at (82, 10), at a quarter turn at
  // (154, 82).
  pen.fillText(say('北', 'N'), MIDDLE + LETTERS * Math.sin(north), MIDDLE - LETTERS * Math.cos(north));
  if (!view.northUp) return;
  pen.fillStyle = 'rgba(188, 203, 198, 0.75)';
  pen.fillText(say('南', 'S'), MIDDLE, MIDDLE + LETTERS);
  pen.fillText(say('西', 'W'), MIDDLE - LETTERS, MIDDLE);
  pen.fillText(say('东', 'E'), MIDDLE + LETTERS, MIDDLE);
}

/**
 * Starts a new path each time, otherwise the stroke would repeat the shapes drawn before.
 */
function ring(pen: Pen, x: number, y: number, radius: number): void {
  pen.beginPath();
  pen.arc(x, y, radius, 0, FULL_TURN);
  pen.stroke();
}
