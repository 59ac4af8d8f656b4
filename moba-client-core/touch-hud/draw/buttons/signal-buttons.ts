/*
 * Draws the small buttons for pings, quick chat, praise and folding the column, as well as the
 * ping that is being dragged. Both ways of showing a ping go through drawSignalGlyph, which takes
 * a path from SIGNS and strokes it in the colour from signalColor. Ping types without an entry
 * fall back to the rally sign and colour, so the two still match.
 */
import { GLOW_RADII, paintGoldGlow, paintSmallButton } from '#client/touch-hud/draw/buttons/button-art';
import { type HudFrame, pulse } from '#client/touch-hud/draw/hud-frame';
import type { HudPen } from '#client/touch-hud/draw/hud-pen';
import type { HudControlCircle } from '#client/touch-hud/layout/layout-records';
import { lengthInCharacters } from '#shared/text/text-lengths';
import { translate } from '#shared/text/translate';
import { PING_COLORS } from '#shared/view/ping-colors';
import { type PingTable, PingType } from '#shared/wire/wire-enums';

/** Pings without a button here mostly come from the desktop, and look as they do there. */
const COLORS: PingTable<string> = {
  ...PING_COLORS,
  [PingType.Attack]: '#4FA8FF',
  [PingType.Retreat]: '#F6F2E4',
  [PingType.Rally]: '#4ADE80',
};

/** A sword for attack, a shield for retreat, a flag for gathering; each other ping has its own sign, too. */
const SIGNS: PingTable<(pen: HudPen, r: number) => unknown> = {
  [PingType.Attack]: (pen, r) =>
    pen
      .from(-0.75 * r, 0.75 * r)
      .to(0.85 * r, -0.85 * r)
      .andFrom(-0.72 * r, 0.08 * r)
      .to(-0.08 * r, 0.72 * r),
  [PingType.Retreat]: (pen, r) =>
    pen
      .from(0, -r)
      .to(0.82 * r, -0.58 * r)
      .to(0.68 * r, 0.35 * r)
      .to(0, r)
      .to(-0.68 * r, 0.35 * r)
      .to(-0.82 * r, -0.58 * r)
      .close(),
  [PingType.Rally]: (pen, r) =>
    pen
      .from(-0.55 * r, r)
      .to(-0.55 * r, -r)
      .to(0.8 * r, -0.55 * r)
      .to(-0.55 * r, -0.1 * r)
      .fill(COLORS[PingType.Rally]),
  // A filled dot.
  [PingType.Normal]: (pen, r) => pen.circle(0, 0, 0.5 * r).fill(COLORS[PingType.Normal]),
  // An exclamation mark: the gap between 0.25 r and 0.8 r separates the stroke from its dot.
  [PingType.Danger]: (pen, r) =>
    pen
      .from(0, -r)
      .to(0, 0.25 * r)
      .andFrom(0, 0.8 * r)
      .to(0, r),
  // An angular question mark, with the same dot as the danger sign.
  [PingType.Missing]: (pen, r) =>
    pen
      .from(-0.55 * r, -0.6 * r)
      .to(-0.2 * r, -r)
      .to(0.3 * r, -r)
      .to(0.6 * r, -0.6 * r)
      .to(0, 0)
      .to(0, 0.3 * r)
      .andFrom(0, 0.8 * r)
      .to(0, r),
  // Two arrowheads, one behind the other, pointing right.
  [PingType.OnMyWay]: (pen, r) =>
    pen
      .from(-0.7 * r, -0.7 * r)
      .to(0, 0)
      .to(-0.7 * r, 0.7 * r)
      .andFrom(0.1 * r, -0.7 * r)
      .to(0.8 * r, 0)
      .to(0.1 * r, 0.7 * r),
  [PingType.Assist]: (pen, r) => pen.from(0, -r).to(0, r).andFrom(-r, 0).to(r, 0),
};
/** A dragged ping is drawn this far above the finger, which would otherwise hide it. */
const ABOVE_FINGER_DP = 26;

/** Draws a ping or switch button from the column at the edge of the screen, around the pen's origin. */
export function drawSignalButton(
  { pen, hud, nowMs }: HudFrame,
  { kind, slot, label, visualR }: HudControlCircle,
): void {
  const r = pen.inDp(visualR);
  if (kind === 'praise')
    pen
      .save()
      .fade(0.5 + 0.5 * pulse(nowMs, 900))
      .stamp(0, 0, GLOW_RADII * r, paintGoldGlow)
      .restore();
  // Stamped after the praise glow, so that the glow lies behind the plate.
  pen.stamp(0, 0, r, paintSmallButton);
  // For a ping circle, the slot holds the ping type.
  if (kind === 'ping') drawSignalGlyph(pen, slot!, r);
  else if (kind === 'signalCollapse') {
    // Negative y is up. Collapsed, the middle sits at 0.2 r below the ends at -0.2 r and the arrow
    // points down; otherwise it points up.
    const tip = hud.signalsCollapsed ? 0.2 * r : -0.2 * r;
    pen
      .from(-0.4 * r, -tip)
      .to(0, tip)
      .to(0.4 * r, -tip)
      .stroke('#FBEEC2', 1.5);
  } else {
    // Longer labels get smaller letters: a length of 2 gives 0.46 r. The minimum of 1 avoids a
    // division by zero for an empty label.
    const size = (0.92 * r) / Math.max(1, lengthInCharacters(translate(label)));
    pen.font(7, size).text(label, 0, 0.4, '#FBEEC2');
  }
}

export function drawDraggedSignal({ pen, hud }: HudFrame): void {
  if (!hud.pingDrag) return;
  const { x, y, pingType } = hud.pingDrag;
  // The ring marks the finger's position and is stroked before the shift, which applies to the
  // plate and its sign until the restore.
  pen.at(x, y).circle(0, 0, 4).stroke(signalColor(pingType), 1.4).save().shift(0, -ABOVE_FINGER_DP);
  drawSignalGlyph(pen.stamp(0, 0, 15, paintSmallButton), pingType, 15);
  pen.restore();
}

/**
 * The sign spans 0.56 of the size, leaving a margin on the plate. Size 15 gives a line of 2.1;
 * below size 10 the line stays at 1.4.
 */
export function drawSignalGlyph(pen: HudPen, pingType: number, size: number): void {
  const drawSign = SIGNS[pingType] ?? SIGNS[PingType.Rally];
  drawSign(pen, 0.56 * size);
  pen.stroke(signalColor(pingType), Math.max(1.4, 0.14 * size));
}

export function signalColor(pingType: number): string {
  return COLORS[pingType] ?? COLORS[PingType.Rally];
}
