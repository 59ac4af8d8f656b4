import type { HudPen } from '#client/touch-hud/draw/hud-pen';
import type { HudPictures } from '#client/touch-hud/draw/hud-pictures';
import type { TouchHud } from '#client/touch-hud/touch-hud';
import type { TouchHudSnapshot } from '#client/touch-hud/touch-hud-snapshot';
import type { ModeRules } from '#core/model/map-layout';

/** What every step of one frame's drawing works with. */
export interface HudFrame {
  pen: HudPen;
  pictures: HudPictures;
  hud: TouchHud;
  snapshot: TouchHudSnapshot;
  rules: ModeRules;
  nowMs: number;
}

/** Puts the origin on the screen's middle line, so many dp below the safe top but not above that share of the height. */
export function atTopCenter({ pen, hud }: HudFrame, belowDp: number, heightShare = 0): HudPen {
  const { width, height, top, dp } = hud.layout.screen;
  return pen.at(width / 2, Math.max(top + dp(belowDp), heightShare * height));
}

/** 0 to 1 and back. */
export function pulse(nowMs: number, periodMs: number): number {
  return 0.5 - 0.5 * Math.cos((2 * Math.PI * nowMs) / periodMs);
}
