import { between } from '#client/touch-hud/layout/hud-screen';
import type { Box } from '#client/touch-hud/layout/layout-records';
import type { TouchHud } from '#client/touch-hud/touch-hud';
import type { Vec2 } from '#core/model/basics';
import type { HudBuffEntry } from '#shared/view/hud-buffs';

export const BUFFS = { most: 8, side: 22, step: 26 };
export const CHANNEL_HALF = 82;
const FINGER_HALF = 20;

/** Where the row of buffs goes, and the upper middle of the badge and the bar. */
export function placeSelfBar({ layout }: TouchHud, buffCount: number): { row: Box; middle: Vec2 } {
  const { screen, utilRowAnchorY, actionPadAnchor: pad } = layout;
  const { dp } = screen;
  const baseline = Math.min(screen.bottom - dp(102), utilRowAnchorY - dp(38 * pad.scale));
  const w = dp((buffCount - 1) * BUFFS.step + BUFFS.side);
  const centered = pad.x + pad.dirSign * dp(245 * pad.scale) - w / 2;
  const x = between(centered, screen.left + dp(130), screen.right - dp(12) - w);
  return {
    row: { x, y: baseline - dp(18), w, h: dp(BUFFS.side) },
    middle: { x: screen.width / 2, y: baseline - dp(buffCount > 0 ? 48 : 22) },
  };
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
