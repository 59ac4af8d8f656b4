/*
 * Draws round portrait buttons for the heroes that can be locked as targets, with health, range
 * and direction around each rim. The HUD supplies the orbs, and each is painted from its centre
 * outwards in layers, so the order of the calls decides what covers what. An aimed or locked orb
 * also gets a halo and a labelled plate; aiming wins when both apply.
 */
import type { HudFrame } from '#client/touch-hud/draw/hud-frame';
import type { HudPen } from '#client/touch-hud/draw/hud-pen';
import { drawCircularPortrait } from '#client/touch-hud/draw/round-pictures';
import type { AvatarLockOrb } from '#client/touch-hud/layout/avatar-lock-orbs';
import { TURN } from '#core/kernel/geometry';
import { monogramOf } from '#shared/text/text-lengths';

const YELLOW = '#FDE047';
const AIMED = {
  halo: 'rgba(250, 204, 21, 0.38)',
  rim: '#FEF08A',
  tag: '瞄准',
  plate: 'rgba(180, 83, 9, 0.96)',
};
const LOCKED = {
  halo: 'rgba(244, 63, 94, 0.34)',
  rim: '#FF5A4F',
  tag: '锁定',
  plate: 'rgba(159, 18, 57, 0.96)',
};
const IN_RANGE = { rim: 'rgba(253, 224, 71, 0.72)', pointer: '#FCA5A5' };
const OUT_OF_RANGE = { rim: 'rgba(248, 113, 113, 0.55)', pointer: '#E2E8F0' };

export function drawAvatarLockOrbs(frame: HudFrame): void {
  const { pen, hud } = frame;
  for (const orb of hud.getAvatarLockOrbs()) {
    // The orbs follow the action pad's opacity but stay slightly stronger; 0.5 becomes 0.56, and
    // 0.97 is held at 1.
    pen.at(orb.cx, orb.cy, Math.min(1, hud.layout.actionPadAnchor.opacity + 0.06));
    drawOrb(frame, orb);
  }
}

function drawOrb(frame: HudFrame, orb: AvatarLockOrb): void {
  const { pen, hud, nowMs } = frame;
  const { aimHovered, locked, hpRatio } = orb;
  const isTapped = hud.avatarTapPulse?.entityId === orb.entityId && nowMs < hud.avatarTapPulse.untilMs;
  // Only the first matching state enlarges the orb, so the factors never multiply: an aimed orb
  // that was also tapped grows by 12%, not by 21%.
  const r = pen.inDp(orb.visualR) * (aimHovered ? 1.12 : isTapped ? 1.08 : locked ? 1.04 : 1);
  const mark = aimHovered ? AIMED : locked ? LOCKED : undefined;
  const reach = orb.inAttackRange ? IN_RANGE : OUT_OF_RANGE;
  // The halo's radius swings between r + 2.2 and r + 4.6. The dark disc drawn next reaches r +
  // 2.4, so only the outer part glows.
  if (mark) pen.circle(0, 0, r + 3.4 + 1.2 * Math.sin(nowMs * 0.009)).fill(mark.halo);
  pen.circle(0, 0, r + 2.4).fill('rgba(8, 12, 22, 0.86)');
  drawCircularPortrait(frame, {
    heroId: orb.heroId,
    r: r - 1.4,
    label: monogramOf(orb.name, 2),
    ground: '#5C1420',
  });
  pen.circle(0, 0, r + 0.6).stroke('rgba(40, 16, 24, 0.9)', 2.4);
  if (hpRatio > 0.005)
    pen.dial(r + 0.6, hpRatio).stroke(mark ? YELLOW : hpRatio < 0.3 ? '#FB7185' : '#F43F5E', 2.5);
  pen.circle(0, 0, r - 1.1).stroke((mark ?? reach).rim, mark ? 1.5 : 1);
  pen.pointer(orb.screenDirRad, r + 2.3, r + 5.8, 0.28).fill(mark ? YELLOW : reach.pointer);
  if (mark) drawSights(pen, r, mark);
}

function drawSights(pen: HudPen, r: number, { tag, plate }: typeof LOCKED): void {
  for (let angle = 0; angle < TURN; angle += TURN / 4)
    pen
      .path()
      .toPolar(angle, r + 1.8)
      .toPolar(angle, r + 5)
      .stroke('#FEF08A', 1.5);
  pen
    .traceChamferRect(-12, r - 2.5, 24, 9.5, 3)
    .fill(plate)
    .stroke(YELLOW, 0.8);
  pen.font(6.5, 6.8).text(tag, 0, r + 2.4, '#FEF9C3');
}
