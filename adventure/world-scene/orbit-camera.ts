import { MathUtils, type Object3D, PerspectiveCamera, Plane, Raycaster, Vector2, Vector3 } from 'three';
import { prefersReducedMotion } from '#client/viewport/device-kind';
import { isVirtualLandscapeActive, mapClientPointToElement } from '#client/viewport/virtual-landscape';
import { clamp } from '#core/kernel/geometry';

const OVER_SHOULDER = { distance: 11.5, pitch: 0.44 };
const WIDE = { distance: 21.5, pitch: 0.78 };
const FORCED_WIDE_M = 21;
/** How far players can tilt the camera, in radians above the horizon. At the lowest, the horizon is in the picture. */
export const LOWEST_PITCH = 0.36;
const HIGHEST_PITCH = 1.22;
const CHEST_HEIGHT_M = 1.65;
/** A pinch across the screen zooms through most of the range. */
const WHEEL_PER_PINCH = 4;
const SHAKE_FADE_SEC = 0.18;
/** Minimum distance between camera and ground, and how fast the camera moves out again behind a slope. */
const CLEARANCE_M = 0.9;
const MOVE_OUT_PER_SEC = 1.2;
const SIGHT_STEPS = 14;
/** Half the breadth of people and beasts, as a share of their height. */
const FIGURE_BREADTH = 0.35;
const GOAL = new Vector3();
const HEAD = new Vector3();
const [OUT, LENS] = [new Vector3(), new Vector3()];

export interface StandingFigure {
  readonly root: Object3D;
  readonly heightM: number;
}

/** A camera that circles the player. All fields can be changed from outside. */
export class WorldOrbitCamera {
  readonly camera: PerspectiveCamera;
  yaw = 0;
  /** Radians above the horizon. */
  pitch = 0.62;
  distance = 17.5;
  targetYaw = 0;
  targetPitch = 0.62;
  targetDistance = 17.5;
  readonly focusPos = new Vector3(0, 1.8, 0);
  isOverShoulder = false;
  shakeTimer = 0;
  shakeIntensity = 0;
  /** Returns the height of the ground. The camera moves closer if a slope would hide the player. */
  groundAt: (x: number, z: number) => number = () => Number.NEGATIVE_INFINITY;
  /** How much of the camera's distance is not blocked by the ground. */
  private openShare = 1;
  private readonly raycaster = new Raycaster();

  constructor(aspect = 16 / 9) {
    this.camera = new PerspectiveCamera(48, aspect, 0.4, 520);
    this.camera.position.set(0, 12, 16);
    this.camera.lookAt(0, 1.5, 0);
  }

  /** The player stands this many pixels to the left of the picture's middle. */
  resize(width: number, height: number, asidePx = 0): void {
    const unit = Math.max(1, height);
    const aspect = Math.max(0.2, width / unit);
    this.camera.setViewOffset(aspect, 1, asidePx / unit, 0, aspect, 1);
  }

  /** Rotates the camera by a drag in pixels. */
  orbitBy(dx: number, dy: number): void {
    this.targetYaw -= 0.0055 * dx;
    this.targetPitch = clamp(this.targetPitch + 0.0045 * dy, LOWEST_PITCH, HIGHEST_PITCH);
  }

  /** `spread` is how far two fingers have moved apart, in pixels. */
  pinchBy(spread: number): void {
    this.zoomBy(-WHEEL_PER_PINCH * spread);
  }

  zoomBy(delta: number): void {
    this.targetDistance = clamp(this.targetDistance + 0.015 * delta, 8.5, 34);
  }

  /** Returns whether the camera now looks over the hero's shoulder. */
  toggleViewPreset(): boolean {
    this.isOverShoulder = !this.isOverShoulder;
    const preset = this.isOverShoulder ? OVER_SHOULDER : WIDE;
    this.targetDistance = preset.distance;
    this.targetPitch = preset.pitch;
    return this.isOverShoulder;
  }

  addShake(intensity = 0.25, durationSec = SHAKE_FADE_SEC): void {
    if (prefersReducedMotion()) return;
    this.shakeIntensity = Math.max(this.shakeIntensity, Math.min(0.65, intensity));
    this.shakeTimer = Math.max(this.shakeTimer, durationSec);
  }

  getMoveBasis(): { forwardX: number; forwardZ: number; rightX: number; rightZ: number } {
    const [sin, cos] = [Math.sin(this.yaw), Math.cos(this.yaw)];
    return { forwardX: -sin, forwardZ: -cos, rightX: cos, rightZ: -sin };
  }

  /** Converts a direction on the screen, where y points down, to a unit vector on the ground. */
  inputToWorldDir(inputX: number, inputY: number): { x: number; z: number } {
    if (Math.abs(inputX) < 0.001 && Math.abs(inputY) < 0.001) return { x: 0, z: 0 };
    const { forwardX, forwardZ, rightX, rightZ } = this.getMoveBasis();
    const length = Math.hypot(inputX, inputY);
    return {
      x: (rightX * inputX - forwardX * inputY) / length,
      z: (rightZ * inputX - forwardZ * inputY) / length,
    };
  }

  /** Returns the point under the pointer, on the meshes or otherwise at the height `groundY`. */
  raycastGround(
    clientX: number,
    clientY: number,
    canvas: HTMLElement,
    meshes: Object3D[] = [],
    groundY = 0,
  ): Vector3 | null {
    const box = canvas.getBoundingClientRect();
    const isTurned = isVirtualLandscapeActive();
    const width = canvas.clientWidth || (isTurned ? box.height : box.width);
    const height = canvas.clientHeight || (isTurned ? box.width : box.height);
    if (width <= 0 || height <= 0) return null;
    const { x, y } = mapClientPointToElement(canvas, clientX, clientY);
    this.raycaster.setFromCamera(new Vector2((2 * x) / width - 1, 1 - (2 * y) / height), this.camera);
    const [hit] = this.raycaster.intersectObjects(meshes, false);
    return (
      hit?.point ??
      this.raycaster.ray.intersectPlane(new Plane(new Vector3(0, 1, 0), -groundY), new Vector3())
    );
  }

  /**
   * Whose figure the last `raycastGround` pointed at, of several the one in whose middle it did. The ground there may
   * lie far behind a tall one.
   */
  findPointed<One>(
    ones: readonly One[],
    figureOf: (one: One) => StandingFigure | undefined,
  ): One | undefined {
    let pointed: One | undefined;
    let least = 1;
    for (const one of ones) {
      const figure = figureOf(one);
      const miss = figure ? this.missOf(figure) : 1;
      if (miss >= least) continue;
      pointed = one;
      least = miss;
    }
    return pointed;
  }

  /** 0 in the middle of the figure, 1 at its rim, and more beside it. */
  private missOf({ root, heightM }: StandingFigure): number {
    HEAD.copy(root.position).setY(root.position.y + heightM);
    const reach = FIGURE_BREADTH * heightM;
    return this.raycaster.ray.distanceSqToSegment(root.position, HEAD) / (reach * reach);
  }

  /** Called in every frame with the player's position. */
  update(focusX: number, focusY: number, focusZ: number, dtSec: number, forceWide = false): void {
    const share = Math.min(1, 12 * dtSec);
    this.yaw += (this.targetYaw - this.yaw) * share;
    this.pitch += (this.targetPitch - this.pitch) * share;
    this.distance += (Math.max(this.targetDistance, forceWide ? FORCED_WIDE_M : 0) - this.distance) * share;
    const focus = this.focusPos.lerp(
      GOAL.set(focusX, focusY + CHEST_HEIGHT_M, focusZ),
      Math.min(1, 14 * dtSec),
    );

    this.shakeTimer = Math.max(0, this.shakeTimer - dtSec);
    if (this.shakeTimer === 0) this.shakeIntensity = 0;
    const spread = 2 * this.shakeIntensity * Math.min(1, this.shakeTimer / SHAKE_FADE_SEC);
    const level = Math.cos(this.pitch);
    OUT.set(Math.sin(this.yaw) * level, Math.sin(this.pitch), Math.cos(this.yaw) * level);
    OUT.multiplyScalar(this.distance);
    this.openShare = Math.min(this.seekOpenShare(), this.openShare + MOVE_OUT_PER_SEC * dtSec);
    const { position } = this.camera;
    position.copy(focus).addScaledVector(OUT, this.openShare);
    position.x += MathUtils.randFloatSpread(spread);
    position.y += MathUtils.randFloatSpread(spread);
    this.camera.lookAt(focus);
    this.camera.updateMatrixWorld();
  }

  /** Searches from the player outwards. Allocates nothing. */
  private seekOpenShare(): number {
    for (let step = 1; step <= SIGHT_STEPS; step += 1) {
      if (this.depthAt(step / SIGHT_STEPS) < 0) continue;
      const [before, at] = [this.depthAt((step - 1) / SIGHT_STEPS), this.depthAt(step / SIGHT_STEPS)];
      return (step - 1 + clamp(before / (before - at), 0, 1)) / SIGHT_STEPS;
    }
    return 1;
  }

  /** How far the camera would be below its minimum height at this share of its distance. */
  private depthAt(share: number): number {
    const { x, y, z } = LENS.copy(this.focusPos).addScaledVector(OUT, share);
    return this.groundAt(x, z) + CLEARANCE_M * share - y;
  }
}
