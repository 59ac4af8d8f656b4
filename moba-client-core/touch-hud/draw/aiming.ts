/*
 * Draws the aiming wheel of a held skill button and the zone where the cast can be cancelled. The
 * wheel turns the finger's offset from its starting point into a direction, and the wheel's ratio
 * into the knob's distance from the centre. Colours show whether the aim is free, locked on a
 * target or about to be cancelled, and a plate above the wheel tells of the target.
 */
import type { HudFrame } from '#client/touch-hud/draw/hud-frame';
import { TOP_ANGLE } from '#client/touch-hud/draw/hud-pen';
import type { ActiveWheelState } from '#client/touch-hud/input/skill-wheel';
import { beginningOf } from '#shared/text/text-lengths';

const WHEEL_R = 50;
const KNOB_R = 14;
const FREE = { rim: 'rgba(125, 211, 252, 0.72)', line: '#7DD3FC', knob: 'rgba(56, 189, 248, 0.85)' };
const SNAPPED = { ...FREE, line: '#FDE047', knob: 'rgba(245, 158, 11, 0.88)' };
const CANCELLING = { rim: 'rgba(248, 113, 113, 0.85)', line: '#FCA5A5', knob: 'rgba(239, 68, 68, 0.88)' };

/** Drawn around the pressed button, but moved so that it lies completely on the screen. */
export function drawActiveSkillWheel(frame: HudFrame, wheel: ActiveWheelState): void {
  const { pen, hud } = frame;
  const { screen } = hud.layout;
  const { inCancelZone, snappedTargetId } = wheel;
  // Cancelling outranks a locked target, so the wheel turns red even while a target is still
  // snapped.
  const { rim, line, knob } = inCancelZone ? CANCELLING : snappedTargetId === null ? FREE : SNAPPED;
  const dx = wheel.currX - wheel.downX;
  const dy = wheel.currY - wheel.downY;
  // Without a drag there is no direction, and `atan2(0, 0)` would point to the right. The knob's
  // direction is then up.
  const angle = Math.hypot(dx, dy) < 0.001 ? TOP_ANGLE : Math.atan2(dy, dx);
  // In the cancel zone the knob sits on the rim, whatever the ratio is.
  const reach = (inCancelZone ? 1 : wheel.ratio) * WHEEL_R;
  const x = Math.cos(angle) * reach;
  const y = Math.sin(angle) * reach;
  // Room for a knob on the rim and 4 more: 50 + 14 + 4 = 68.
  const margin = WHEEL_R + KNOB_R + 4;
  pen.at(screen.fitX(wheel.originX, 0, margin), screen.fitY(wheel.originY, 0, margin));
  pen.circle(0, 0, WHEEL_R).fill('rgba(6, 20, 34, 0.5)').stroke(rim, 1.6);
  pen.from(0, 0).to(x, y).stroke(line, 2);
  pen.circle(x, y, KNOB_R).fill(knob).stroke('#FFFFFF', 1.5);
  if (!inCancelZone && (hud.aimHoveredAvatarId ?? snappedTargetId) !== null) drawTargetPlate(frame);
}

function drawTargetPlate({ pen, hud, snapshot }: HudFrame): void {
  // Without a hovered portrait, or if its unit is not in the snapshot, nothing is found and the
  // plate shows the general text for a locked target.
  const hovered = snapshot.units.find(({ id }) => id === hud.aimHoveredAvatarId);
  const w = hovered ? 68 : 48;
  // The plate spans from -66 to -52, just above the rim. A knob pushed fully up reaches -64, so
  // the plate is drawn after it and covers it.
  const top = -WHEEL_R - 16;
  pen.traceChamferRect(-w / 2, top, w, 14, 4);
  pen.fill(hovered ? 'rgba(159, 18, 57, 0.92)' : 'rgba(146, 64, 14, 0.92)').stroke('#FDE047', 1);
  pen.font(8, 8.5).text(hovered ? `锁敌 · ${beginningOf(hovered.name, 4)}` : '已锁定', 0, top + 7, '#FEF08A');
}

export function drawCancelZone({ pen, hud }: HudFrame, isInside: boolean): void {
  const { cx, cy, r: idleR } = hud.layout.cancelZone;
  const r = pen.inDp(idleR) + (isInside ? 2.5 : 0);
  const ink = isInside ? '#FFFFFF' : '#FECACA';
  pen.at(cx, cy).circle(0, 0, r);
  if (isInside) pen.fill('rgba(220, 38, 38, 0.90)').stroke('#FCA5A5', 2);
  else pen.fill('rgba(24, 10, 16, 0.66)').stroke('rgba(248, 113, 113, 0.82)', 1.4);
  pen.cross(0, 0, 0.38 * r).stroke(ink, 2.1);
  pen.font(9, 9.5).outlinedText('取消施法', 0, r + 8, ink);
}
