import type { Gesture } from '#client/touch-hud/input/gesture';
import { LONGEST_TAP_MS } from '#client/touch-hud/input/view-gestures';
import { between } from '#client/touch-hud/layout/hud-screen';
import type { TouchHud } from '#client/touch-hud/touch-hud';
import { distanceBetween, pointBetween, rotated } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import { isOnRightSide } from '#shared/hud/hud-layout-profile';
import type { JoystickMode } from '#shared/hud/hud-scene-config';

export interface HudJoystickState {
  /** Whether a finger holds it. */
  active: boolean;
  originX: number;
  originY: number;
  knobX: number;
  knobY: number;
  /** A unit vector on the map, or 0, 0 within the dead zone. */
  dirX: number;
  dirY: number;
  /** 0 at the dead zone, 1 at the rim. */
  magnitude: number;
}

/** How far the knob moves, in dp at the joystick's normal size. */
export const JOYSTICK_TRAVEL_DP = 60;
const DEAD_ZONE_DP = 8;
const EDGE_DP = 8;
/** If the player has moved the joystick, a thumb can also grab it from this far away. */
const GRAB_RADIUS_DP = 104;

/** Steers the hero. One finger holds it at a time. */
export class Joystick implements HudJoystickState {
  mode: JoystickMode = 'floating';
  follows = false;
  dirX = 0;
  dirY = 0;
  magnitude = 0;
  private grip: { origin: Vec2; knob: Vec2; hasSteered: boolean } | null = null;

  constructor(private readonly hud: TouchHud) {}

  get active(): boolean {
    return this.grip !== null;
  }

  get originX(): number {
    return (this.grip?.origin ?? this.home).x;
  }

  get originY(): number {
    return (this.grip?.origin ?? this.home).y;
  }

  get knobX(): number {
    return (this.grip?.knob ?? this.home).x;
  }

  get knobY(): number {
    return (this.grip?.knob ?? this.home).y;
  }

  /** The lower part of the screen on the joystick's side, where any touch starts the joystick. */
  isInCorner({ x, y }: Vec2): boolean {
    const { width, height } = this.hud;
    return y >= 0.4 * height && (this.isRight ? x >= 0.58 * width : x <= 0.42 * width);
  }

  wouldTake(point: Vec2): boolean {
    const { width, height, layout, layoutProfile } = this.hud;
    const { visible, scale } = layoutProfile.widgets.joystick;
    if (this.active || !visible) return false;
    const { dp } = layout.screen;
    if (this.isInCorner(point) && Math.min(point.x, width - point.x, height - point.y) >= dp(EDGE_DP))
      return true;
    return layout.joystickCustomPos && distanceBetween(point, this.home) <= dp(GRAB_RADIUS_DP * scale);
  }

  /** A thumb that was already pushed while the hero was dead steers at once, from where it was put down. */
  take(thumb: Vec2 & { nowMs?: number }, { x, y }: Vec2 = thumb): Gesture {
    const origin = this.mode === 'fixed' ? this.home : { x, y };
    this.grip = { origin, knob: origin, hasSteered: false };
    this.updateJoystickPointer(thumb);
    const { nowMs = -Infinity } = thumb;
    return {
      move: (toX, toY) => this.updateJoystickPointer({ x: toX, y: toY }),
      end: (release) => this.release(release !== undefined && release.nowMs - nowMs <= LONGEST_TAP_MS),
    };
  }

  private updateJoystickPointer(thumb: Vec2): void {
    const { grip, hud } = this;
    if (!grip) return;
    const { dp } = hud.layout.screen;
    const travel = dp(JOYSTICK_TRAVEL_DP * hud.layoutProfile.widgets.joystick.scale);
    const deadZone = dp(DEAD_ZONE_DP);
    if (this.mode === 'floating' && this.follows && distanceBetween(thumb, grip.origin) > travel) {
      grip.origin = this.clampJoystickBase(toward(thumb, grip.origin, travel));
    }
    const pull = distanceBetween(thumb, grip.origin);
    grip.knob = pull > travel ? toward(grip.origin, thumb, travel) : thumb;
    if (pull < deadZone) {
      this.rest(this.dirX !== 0 || this.dirY !== 0);
      return;
    }
    const direction = screenVecToWorldDir(thumb.x - grip.origin.x, thumb.y - grip.origin.y, hud.cameraYawRad);
    grip.hasSteered = true;
    this.dirX = direction.x;
    this.dirY = direction.y;
    this.magnitude = Math.min(1, (pull - deadZone) / Math.max(1, travel - deadZone));
    hud.callbacks.onMoveAnalog?.(direction.x, direction.y);
  }

  private release(isQuick: boolean): void {
    const hasSteered = this.grip?.hasSteered ?? false;
    this.grip = null;
    this.rest(hasSteered);
    if (isQuick && !hasSteered) this.hud.callbacks.onTapStick?.();
  }

  private rest(wasMoving: boolean): void {
    this.dirX = 0;
    this.dirY = 0;
    this.magnitude = 0;
    if (wasMoving) this.hud.callbacks.onMoveStop?.();
  }

  /** A base that follows the thumb stays in the lower part of its own side of the screen. */
  private clampJoystickBase({ x, y }: Vec2): Vec2 {
    const { dp, width, height, left, right, top, bottom } = this.hud.layout.screen;
    return {
      x: this.isRight
        ? Math.min(right - dp(16), Math.max(0.56 * width + dp(12), x))
        : between(x, left + dp(16), 0.44 * width - dp(12)),
      y: between(y, Math.max(top + dp(80), 0.38 * height), bottom - dp(16)),
    };
  }

  private get home(): Vec2 {
    return this.hud.layout.joystickDefaultCenter;
  }

  private get isRight(): boolean {
    return isOnRightSide(this.hud.layoutProfile.widgets.joystick);
  }
}

/** Converts a drag on the screen to a unit vector on the map, or 0, 0 without a drag. */
export function screenVecToWorldDir(dx: number, dy: number, cameraYawRad: number): Vec2 {
  const length = Math.hypot(dx, dy);
  return length < 0.0001 ? { x: 0, y: 0 } : rotated({ x: dx / length, y: -dy / length }, cameraYawRad);
}

function toward(from: Vec2, to: Vec2, length: number): Vec2 {
  return pointBetween(from, to, length / distanceBetween(from, to));
}
