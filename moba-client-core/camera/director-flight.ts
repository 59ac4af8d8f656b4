/*
 * Flies the free camera toward the pose that a director sends for each frame. A frame is refused
 * while the user steers; otherwise the first pose and long cuts are taken over at once, and other
 * poses are approached with springs. The focus moves first, then distance and angles, then float
 * and shake, and `placeCamera` turns the result into a camera position. Spring velocities and the
 * current long flight are kept between frames, so they must be cleared whenever the camera jumps
 * or the user takes over.
 */
import type { BattleCamera } from '#client/camera/battle-camera';
import type { DirectorPose } from '#client/camera/camera-poses';
import { CAMERA_LIMITS, FREE_PRESET, PITCH_DEG } from '#client/camera/camera-presets';
import { placeCamera } from '#client/camera/camera-transform';
import { BoundedSpring, stepCriticallyDamped } from '#client/camera/critical-spring';
import { easeToward } from '#client/platform/easing';
import { MAP_EXTENT, wrapAngle, wrapAngleDelta } from '#client/platform/scene-coordinates';
import { clamp, clamp01, dist } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';

const CENTRE = MAP_EXTENT / 2;
/** For shorter distances the camera moves instead of cutting. */
const LEAST_CUT = 1800;
/**
 * Moves longer than `from` are curved and raised. The curve ends `arrived` before the goal, or when the goal
 * moves away by `strayed`.
 */
const LONG_MOVE = { from: 2000, to: 14500, arrived: 420, strayed: 900 };
/** Changes of distance larger than this are faster. */
const FAR_ZOOM_M = 15;

/** Moves the camera like a human operator would, with springs, speed limits and curves. */
export class DirectorFlight {
  private springVelX = 0;
  private springVelY = 0;
  /**
   * `snap` uses the same bounds as the springs, so a jump and a flight end within the same ranges.
   */
  private readonly springs = {
    distance: new BoundedSpring(CAMERA_LIMITS.free.nearestM, CAMERA_LIMITS.free.farthestM),
    pitch: new BoundedSpring(PITCH_DEG.lowest, PITCH_DEG.highest),
    yaw: new BoundedSpring(),
    fov: new BoundedSpring(25, 62),
    height: new BoundedSpring(-0.5, 3.2),
    roll: new BoundedSpring(-12, 12),
    aside: new BoundedSpring(-1.8, 1.8),
  };
  private readonly goal: Vec2 = { x: CENTRE, y: CENTRE };
  private readonly flightOrigin: Vec2 = { x: CENTRE, y: CENTRE };
  private readonly flightTarget: Vec2 = { x: CENTRE, y: CENTRE };
  /**
   * Zero means that no curved flight is under way.
   */
  private flightTotalDist = 0;
  /**
   * Kept by `reset`, so that a shake already played does not start again after a cut or after the
   * user has steered.
   */
  private lastBroadcastShakeId = 0;

  constructor(private readonly view: BattleCamera) {}

  /** The next pose starts without any velocity. */
  reset(): void {
    this.springVelX = this.springVelY = this.flightTotalDist = 0;
    for (const spring of Object.values(this.springs)) spring.velocity = 0;
  }

  /**
   * Returns false, with the view untouched, when the director may not steer.
   */
  drive(pose: DirectorPose, dtSec: number): boolean {
    const { view, goal } = this;
    if (view.mode !== 'free') return false;
    const { w, a, s, d, q, e } = view.freeKeys;
    if (view.minimapPeekActive || w || a || s || d || q || e) {
      this.reset();
      return false;
    }
    // The lower bound also keeps the divisions by `dt` in `fly` finite.
    const dt = clamp(dtSec, 0.001, 0.1);
    goal.x = view.clampFocusCoord(pose.focusX);
    goal.y = view.clampFocusCoord(pose.focusY);
    // Measured before `fly` bends the goal, so progress and speed depend on the real destination.
    const way = dist(goal.x, goal.y, view.focusCoreX, view.focusCoreY);
    if (view.hasInitialHeroSnap) {
      if (way > LEAST_CUT && pose.transitionHint === 'cut') this.snap(pose);
      else this.fly(pose, way, dt);
      this.turnAndZoom(pose, way, dt);
      this.floatAndShake(pose, dt);
    } else this.snap(pose);
    placeCamera(view);
    return true;
  }

  private snap(pose: DirectorPose): void {
    const { view, springs, goal } = this;
    view.snapFocus(goal.x, goal.y);
    view.yawRad = wrapAngle(pose.yawRad);
    view.pitchDeg = springs.pitch.bound(pose.pitchDeg);
    // Both distances are set, so that no zoom toward an older target is left over.
    view.distanceM = view.targetDistanceM = springs.distance.bound(pose.distanceM);
    view.setFov(springs.fov.bound(pose.fovDeg ?? FREE_PRESET.fovDeg));
    view.focusHeightOffsetM = springs.height.bound(pose.focusHeightOffsetM ?? 0.3);
    view.rollDeg = 0;
    this.reset();
  }

  /** The spring works relative to the moving subject, so that a running hero stays in the middle. */
  private fly(pose: DirectorPose, way: number, dt: number): void {
    const { view, goal } = this;
    const { focusCoreX: x, focusCoreY: y } = view;
    const { smoothPosRate } = pose;
    this.bendGoal(clamp(pose.arcBendScale ?? 0, 0, 1.5), way);
    // The spring gets stiffer between 250 and 3850 units. With a base of 3.2 and 2050 units to go,
    // `hurry` is 0.5 and the rate 4.3.
    const hurry = clamp01((way - 250) / 3600);
    const base = clamp(smoothPosRate, 1.8, 4.4);
    const rate = hurry > 0 ? Math.min(4.85, Math.min(3.2, base) + 2.2 * hurry) : base;
    // The subject's velocity counts fully at the goal, half at 450 units and not at all from 900,
    // where catching up matters more.
    const pace = Math.max(0, 1 - way / 900);
    const vx = (pose.focusVelX ?? 0) * pace;
    const vy = (pose.focusVelY ?? 0) * pace;

    // The focus is first carried along with the subject, and the spring closes only the remaining
    // gap. If the focus already keeps up, that gap is zero and there is no lag.
    let step = stepCriticallyDamped(x + vx * dt - goal.x, 0, this.springVelX - vx, rate, dt);
    let dx = goal.x + step.value - x;
    this.springVelX = vx + step.velocity;
    // This call overwrites the shared result, so the values for x must have been read by now.
    step = stepCriticallyDamped(y + vy * dt - goal.y, 0, this.springVelY - vy, rate, dt);
    let dy = goal.y + step.value - y;
    this.springVelY = vy + step.velocity;

    const cruise = smoothPosRate >= 4.5 ? 2600 : smoothPosRate >= 3 ? 1950 : 1500;
    const limit = Math.min(20_000, cruise + 3 * Math.max(0, way - 500));
    // Both axes shrink by the same factor, which keeps the direction. The velocities are then
    // taken from the shortened step, so the spring does not store up speed that was never used.
    // Without movement the quotient is infinite and nothing is shortened.
    const allowed = (limit * dt) / Math.hypot(dx, dy);
    if (allowed < 1) {
      dx *= allowed;
      dy *= allowed;
      this.springVelX = dx / dt;
      this.springVelY = dy / dt;
    } else {
      const kept = Math.min(1, limit / Math.hypot(this.springVelX, this.springVelY));
      this.springVelX *= kept;
      this.springVelY *= kept;
    }
    view.moveFocus(x + dx, y + dy);
  }

  /** Curves a long flight toward the middle of the map. */
  private bendGoal(bend: number, way: number): void {
    const { view, goal, flightOrigin: from, flightTarget: to } = this;
    const isBent = bend > 0.01;
    // A goal that drifts a little keeps its curve; only a larger change starts a new one from the
    // present focus.
    const isStale =
      this.flightTotalDist < LONG_MOVE.from || dist(goal.x, goal.y, to.x, to.y) > LONG_MOVE.strayed;
    if (isBent && way > LONG_MOVE.from && isStale) {
      from.x = view.focusCoreX;
      from.y = view.focusCoreY;
      Object.assign(to, goal);
      this.flightTotalDist = way;
    }
    if (way < LONG_MOVE.arrived) this.flightTotalDist = 0;
    const total = this.flightTotalDist;
    if (!isBent || total <= LONG_MOVE.from) return;

    const progress = clamp01(1 - way / total);
    // The bend starts at zero, is strongest after about a third of the way (0.53) and is gone at
    // 87 percent, so the flight ends straight at its goal.
    const weight = Math.sin(progress * Math.PI) * Math.max(0, 1 - 1.15 * progress);
    // The unit vector to the left of the flight. The sign of `inward` tells whether the middle of
    // the map lies on that side.
    const normalX = (from.y - to.y) / total;
    const normalY = (to.x - from.x) / total;
    const inward = normalX * (CENTRE - (from.x + to.x) / 2) + normalY * (CENTRE - (from.y + to.y) / 2);
    const offset = (inward >= 0 ? 1 : -1) * Math.min(820, 0.095 * total) * bend * weight;
    goal.x = view.clampFocusCoord(goal.x + normalX * offset);
    goal.y = view.clampFocusCoord(goal.y + normalY * offset);
  }

  private turnAndZoom(pose: DirectorPose, way: number, dt: number): void {
    const { view, springs } = this;
    const crane = clamp(pose.craneLiftScale ?? 1, 0, 2.2);
    // Depends on the way still to go: zero up to 2000 units, full at 8250 and zero again from
    // 14500. The camera has therefore come down before it arrives.
    const lift = Math.sin(clamp01((way - LONG_MOVE.from) / (LONG_MOVE.to - LONG_MOVE.from)) * Math.PI);
    const rate = clamp(pose.smoothAngleRate, 1.3, 3);

    const distance = springs.distance.bound(pose.distanceM + 2.4 * lift * crane);
    // A change of 40 m has an excess of 25, which raises the default limit from 3.6 to 73.6 m per
    // second.
    const excess = Math.max(0, Math.abs(distance - view.targetDistanceM) - FAR_ZOOM_M);
    const zoomRate = excess > 0 ? Math.min(3.8, rate + 1.5) : rate;
    const zoomLimit = Math.min(320, clamp(pose.maxDistRateM ?? 3.6, 1.5, 12) + 2.8 * excess);
    view.targetDistanceM = springs.distance.step(view.targetDistanceM, distance, zoomRate, dt, zoomLimit);

    const pitch = pose.pitchDeg + (pose.transitionHint === 'arc' ? 5.2 * lift * Math.min(1.5, crane) : 0);
    view.pitchDeg = springs.pitch.step(
      view.pitchDeg,
      pitch,
      rate,
      dt,
      clamp(pose.maxPitchRateDeg ?? 10, 6, 34),
    );
    // The goal is expressed as the shorter turn from the present angle. From 3 to -3 it is about
    // 3.28, and the result is wrapped afterwards.
    const yaw = view.yawRad + wrapAngleDelta(view.yawRad, pose.yawRad);
    const yawLimit = clamp(pose.maxYawRateRad ?? 0.42, 0.2, 1.8);
    view.yawRad = wrapAngle(springs.yaw.step(view.yawRad, yaw, rate, dt, yawLimit));

    view.fovDeg = springs.fov.step(view.fovDeg, pose.fovDeg ?? FREE_PRESET.fovDeg, rate, dt, 24);
    if (Math.abs(view.fovDeg - view.camera.fov) > 0.015) view.setFov(view.fovDeg);
    // Values missing from the pose return smoothly to zero.
    const { focusHeightOffsetM = 0, rollDeg = 0, screenOffsetRightM = 0 } = pose;
    view.focusHeightOffsetM = springs.height.step(view.focusHeightOffsetM, focusHeightOffsetM, rate, dt);
    view.rollDeg = springs.roll.step(view.rollDeg, rollDeg, 0.85 * rate, dt, 14);
    view.screenOffsetRightM = springs.aside.step(
      view.screenOffsetRightM,
      screenOffsetRightM,
      0.85 * rate,
      dt,
    );
  }

  private floatAndShake({ steadicamFloatAmpM = 0, broadcastShake: shake }: DirectorPose, dt: number): void {
    const { view } = this;
    view.steadicamAmpM = easeToward(view.steadicamAmpM, clamp(steadicamFloatAmpM, 0, 0.16), 3, dt);
    if (view.steadicamAmpM > 0.001) view.steadicamPhase += dt;
    if (
      !shake ||
      !view.shake.isEnabled ||
      shake.id === this.lastBroadcastShakeId ||
      shake.intensityM <= 0.005
    )
      return;
    // Remembered only once the shake really starts, so an id that arrives while shakes are
    // disabled can still play later.
    this.lastBroadcastShakeId = shake.id;
    // Without this, `placeCamera` ignores shakes in free mode.
    view.freeShakeAllowed = true;
    view.shake.add(Math.min(0.24, shake.intensityM), Math.min(0.35, shake.durationSec));
  }
}
