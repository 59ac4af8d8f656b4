import type { HudPen } from '#client/touch-hud/draw/hud-pen';
import type { HudPictures } from '#client/touch-hud/draw/hud-pictures';
import type { TouchHud } from '#client/touch-hud/touch-hud';
import type { TouchHudSnapshot } from '#client/touch-hud/touch-hud-snapshot';
import type { ModeRules } from '#core/model/map-layout';

/** Everything that the steps of drawing one frame share. */
export interface HudFrame {
  pen: HudPen;
  pictures: HudPictures;
  hud: TouchHud;
  snapshot: TouchHudSnapshot;
  rules: ModeRules;
  nowMs: number;
}

/**
 * Moves the origin to the horizontal centre of the screen, `belowDp` under the safe area's top edge, but no
 * higher than `heightShare` of the screen's height.
 */
export function atTopCenter({ pen, hud }: HudFrame, belowDp: number, heightShare = 0): HudPen {
  const { width, height, top, dp } = hud.layout.screen;
  return pen.at(width / 2, Math.max(top + dp(belowDp), heightShare * height));
}

/** Rises from 0 to 1 and falls back in each period. */
export function pulse(nowMs: number, periodMs: number): number {
  return 0.5 - 0.5 * Math.cos((2 * Math.PI * nowMs) / periodMs);
}
