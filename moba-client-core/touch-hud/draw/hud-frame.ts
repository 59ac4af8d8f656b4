import type { HudPen } from '#client/touch-hud/draw/hud-pen';
import type { HudPictures } from '#client/touch-hud/draw/hud-pictures';
import type { TouchHud } from '#client/touch-hud/touch-hud';
import type { TouchHudSnapshot } from '#client/touch-hud/touch-hud-snapshot';
import type { ModeRules } from '#core/model/map-layout';

const TOP_GAP_DP = 4;

/** Everything that the steps of drawing one frame share. */
export interface HudFrame {
  pen: HudPen;
  pictures: HudPictures;
  hud: TouchHud;
  snapshot: TouchHudSnapshot;
  rules: ModeRules;
  nowMs: number;
  /** In the middle of the screen, everything above this height is taken by banners. */
  takenTop: number;
}

export interface TopPlace {
  belowDp: number;
  heightShare?: number;
  /** For a banner around the origin: everything placed later in the frame stays below the banner. */
  halfHeightDp?: number;
}

/**
 * Moves the origin to the horizontal centre of the screen, `belowDp` under the safe area's top edge, but no
 * higher than `heightShare` of the screen's height, and below what is there already.
 */
export function atTopCenter(
  frame: HudFrame,
  { belowDp, heightShare = 0, halfHeightDp = 0 }: TopPlace,
): HudPen {
  const { width, height, top, dp } = frame.hud.layout.screen;
  const free = frame.takenTop > 0 ? frame.takenTop + dp(TOP_GAP_DP + halfHeightDp) : 0;
  const y = Math.max(top + dp(belowDp), heightShare * height, free);
  if (halfHeightDp > 0) frame.takenTop = y + dp(halfHeightDp);
  return frame.pen.at(width / 2, y);
}

/** Rises from 0 to 1 and falls back in each period. */
export function pulse(nowMs: number, periodMs: number): number {
  return 0.5 - 0.5 * Math.cos((2 * Math.PI * nowMs) / periodMs);
}
