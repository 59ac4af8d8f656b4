import type { HudControlCircle } from '#client/touch-hud/layout/layout-records';
import { MIN_TOUCH_HIT_RADIUS_DP, TOUCH_LAYOUT_DP } from '#client/touch-hud/layout/touch-layout-dp';
import type { HudControlPlacement } from '#shared/hud/hud-layout-profile';
import type { SafeInsets } from '#shared/hud/hud-scene-config';

/** At least this much of a button that the player has moved stays inside the safe area. */
const KEPT_INSIDE_DP = 16;

/** Size of a dp and edges of the safe area for one screen. */
export class HudScreen {
  readonly dpScale: number;
  readonly left: number;
  readonly right: number;
  readonly top: number;
  readonly bottom: number;

  constructor(
    readonly width: number,
    readonly height: number,
    insets: SafeInsets,
  ) {
    this.dpScale = Math.min(height / TOUCH_LAYOUT_DP.refHeightDp, width / TOUCH_LAYOUT_DP.refMinWidthDp);
    this.left = insets.left;
    this.right = width - insets.right;
    this.top = insets.top;
    this.bottom = height - insets.bottom;
  }

  readonly dp = (size: number): number => size * this.dpScale;

  xAt(percent: number): number {
    return (percent / 100) * this.width;
  }

  yAt(percent: number): number {
    return (percent / 100) * this.height;
  }

  /** The left edge for something of width `w`, kept inside the safe area with the given margins. */
  fitX(x: number, w: number, leftDp: number, rightDp = leftDp): number {
    return between(x, this.left + this.dp(leftDp), this.right - w - this.dp(rightDp));
  }

  /** The top edge for something of height `h`, kept inside the safe area in the same way. */
  fitY(y: number, h: number, topDp: number, bottomDp = topDp): number {
    return between(y, this.top + this.dp(topDp), this.bottom - h - this.dp(bottomDp));
  }

  /** Raises a touch radius to what a thumb can hit. */
  hitRadius(radius: number): number {
    return Math.max(this.dp(MIN_TOUCH_HIT_RADIUS_DP), radius);
  }

  /** Raises the side of a touch box to what a thumb can hit. */
  hitSide(side: number): number {
    return 2 * this.hitRadius(side / 2);
  }

  /** Applies the position and size that the player has chosen for a button. */
  place<Button extends Pick<HudControlCircle, 'cx' | 'cy' | 'visualR' | 'hitR' | 'opacity'>>(
    button: Button,
    placement: HudControlPlacement | undefined,
  ): Button {
    if (!placement) return button;
    const visualR = button.visualR * placement.scale;
    const inside = Math.min(visualR, this.dp(KEPT_INSIDE_DP));
    return {
      ...button,
      cx: between(this.xAt(placement.xPct), this.left + inside, this.right - inside),
      cy: between(this.yAt(placement.yPct), this.top + inside, this.bottom - inside),
      visualR,
      hitR: this.hitRadius(button.hitR * placement.scale),
      opacity: placement.opacity,
    };
  }
}

/** If the screen is too small for both limits, the lower one counts. */
export function between(value: number, low: number, high: number): number {
  return Math.max(low, Math.min(high, value));
}

/** Whether a control is still at the position that a preset gave it, in percent. */
export function isAt(percent: number, home: number, slack = 0.5): boolean {
  return Math.abs(percent - home) <= slack;
}
