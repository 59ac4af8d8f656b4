import { bagItemOf } from '#client/touch-hud/input/hit-tests';
import { between } from '#client/touch-hud/layout/hud-screen';
import type { Box } from '#client/touch-hud/layout/layout-records';
import type { TouchHud } from '#client/touch-hud/touch-hud';
import type { Vec2 } from '#core/model/basics';
import type { HudBuffEntry } from '#shared/view/hud-buffs';

export const BUFFS = { most: 8, side: 22, step: 26 };
export const CHANNEL_HALF = 82;
const FINGER_HALF = 20;

/**
 * Where the row of buffs goes, and the upper middle of the badge and the bar. Buttons for items and for
 * learning skills are kept clear of them.
 */
export function placeSelfBar(hud: TouchHud, buffCount: number): { row: Box; middle: Vec2 } {
  const { circles, screen, utilRowAnchorY, actionPadAnchor: pad } = hud.layout;
  const { dp } = screen;
  const baseline = Math.min(screen.bottom - dp(102), utilRowAnchorY - dp(38 * pad.scale));
  const w = dp((buffCount - 1) * BUFFS.step + BUFFS.side);
  const middle = { x: screen.width / 2, y: baseline - dp(22) };
  let from = screen.left + dp(130);
  let to = screen.right - dp(12);
  let isLifted = buffCount > 0;
  for (const circle of circles) {
    const { cx, cy, visualR } = circle;
    const isShown = circle.kind === 'levelup' || (circle.kind === 'item' && bagItemOf(hud, circle));
    if (!isShown || Math.abs(cy - baseline) >= visualR + dp(BUFFS.side)) continue;
    if (pad.dirSign < 0) to = Math.min(to, cx - visualR - dp(4));
    else from = Math.max(from, cx + visualR + dp(4));
    isLifted ||= Math.abs(cx - middle.x) < visualR + dp(CHANNEL_HALF);
  }
  if (isLifted) middle.y -= dp(26);
  const x = between(pad.x + pad.dirSign * dp(245 * pad.scale) - w / 2, from, to - w);
  return { row: { x, y: baseline - dp(18), w, h: dp(BUFFS.side) }, middle };
}

/** The buff at a point of the screen. Between the icons and around them is room for a finger. */
export function buffAt(hud: TouchHud, { x, y }: Vec2): HudBuffEntry | undefined {
  const buffs = hud.lastHudState?.self?.buffs?.slice(0, BUFFS.most) ?? [];
  if (hud.sceneCapabilities.combatControlsOnly || buffs.length === 0) return undefined;
  const { row } = placeSelfBar(hud, buffs.length);
  const { dp } = hud.layout.screen;
  const isInRow = Math.abs(y - (row.y + row.h / 2)) <= dp(FINGER_HALF);
  return isInRow ? buffs[Math.floor((x - row.x + dp(2)) / dp(BUFFS.step))] : undefined;
}
