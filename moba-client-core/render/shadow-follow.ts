/*
 * Follows a focus point with the sun, its shadow camera and the fog, frame by frame. The viewing
 * distance first sets the fog density and the half extents of the shadow frustum. Those extents
 * then decide how far back the sun stands and how coarse the grid is to which the focus is
 * rounded. The result tells the caller whether the shadow map is out of date.
 */
import { type DirectionalLight, type FogExp2, Vector3 } from 'three';

export const DEFAULT_FOG_DENSITY = 0.0046;
const DEFAULT_SHADOW_HALF_WIDTH = 20;
const DEFAULT_SHADOW_HALF_HEIGHT = 16;
/** Offset of the sun from the point that it shines on. */
export const SUN_OFFSET = new Vector3(-22, 34, 24);

/** Two axes across the direction of the light and one along it. */
const ALONG_LIGHT = SUN_OFFSET.clone().normalize();
/**
 * Horizontal, since it is perpendicular to world up. Together the three axes are orthonormal, so a
 * point split into its dot products can be rebuilt by adding them up.
 */
const ACROSS_LIGHT = new Vector3(0, 1, 0).cross(ALONG_LIGHT).normalize();
const UP_LIGHT = ALONG_LIGHT.clone().cross(ACROSS_LIGHT).normalize();
const DEPTH_STEP_M = 2;
const LARGEST_HALF_EXTENT = 96;

/**
 * Keeps the sun's shadow camera over the point the player looks at. It widens with the camera's
 * distance and moves only in whole shadow texels, so that shadow edges don't crawl.
 */
export class ShadowFollow {
  halfWidth = DEFAULT_SHADOW_HALF_WIDTH;
  halfHeight = DEFAULT_SHADOW_HALF_HEIGHT;
  private readonly snapped = new Vector3();
  private lastX = Number.NaN;
  private lastZ = Number.NaN;

  constructor(
    private readonly sun: DirectionalLight,
    private readonly fog: FogExp2,
  ) {
    // Needed here because fitFrustum skips sizes that barely differ from the current ones, so the
    // defaults would otherwise never reach the camera.
    this.applyFrustum();
  }

  /** True when the shadow map has to be drawn again. */
  update(focus: { x: number; y: number; z: number }, viewDistance: number, mapSize: number): boolean {
    const distance = Number.isFinite(viewDistance) ? Math.max(1, viewDistance) : 19;
    this.thinFog(distance);
    // Must come before the stretch and the snapping, which both read the half extents set here.
    const isWidened = this.fitFrustum(distance);
    const stretch = Math.max(1, this.halfWidth / 24);
    this.snapFocus(focus, mapSize, stretch);
    this.sun.target.position.copy(this.snapped);
    // The sun backs away by the same ratio that lengthens the far plane: a half width of 65 gives
    // a stretch of about 2.71.
    this.sun.position.copy(this.snapped).addScaledVector(SUN_OFFSET, stretch);
    this.sun.target.updateMatrixWorld();
    this.sun.updateMatrixWorld();
    const moved = Math.hypot(this.snapped.x - this.lastX, this.snapped.z - this.lastZ);
    // On the first call the last position is NaN, so this comparison is false and a redraw is
    // requested. Later, small moves add up, because the last position is stored only once 2.2 is
    // reached.
    if (moved < 2.2) return isWidened;
    this.lastX = this.snapped.x;
    this.lastZ = this.snapped.z;
    return true;
  }

  /** Fog gets thinner in proportion to the camera's distance. */
  private thinFog(distance: number): void {
    const density =
      distance <= 55 ? DEFAULT_FOG_DENSITY : Math.max(0.00026, (DEFAULT_FOG_DENSITY * 55) / distance);
    if (Math.abs(density - this.fog.density) > 0.000001) this.fog.density = density;
  }

  private fitFrustum(distance: number): boolean {
    const isFar = distance > 30;
    const halfWidth = isFar
      ? Math.min(LARGEST_HALF_EXTENT, Math.max(DEFAULT_SHADOW_HALF_WIDTH, 0.65 * distance))
      : DEFAULT_SHADOW_HALF_WIDTH;
    const halfHeight = isFar
      ? Math.min(LARGEST_HALF_EXTENT, Math.max(DEFAULT_SHADOW_HALF_HEIGHT, 0.58 * distance))
      : DEFAULT_SHADOW_HALF_HEIGHT;
    const change = Math.max(Math.abs(halfWidth - this.halfWidth), Math.abs(halfHeight - this.halfHeight));
    // Small changes keep the old extents, so a slow zoom doesn't redraw the shadows in every
    // frame. At distance 100 the extents become 65 and 58.
    if (change <= 1) return false;
    this.halfWidth = halfWidth;
    this.halfHeight = halfHeight;
    this.applyFrustum();
    return true;
  }

  private applyFrustum(): void {
    const { camera } = this.sun.shadow;
    camera.left = -this.halfWidth;
    camera.right = this.halfWidth;
    camera.top = this.halfHeight;
    camera.bottom = -this.halfHeight;
    camera.near = 2;
    camera.far = Math.round(110 * Math.max(1, this.halfWidth / 24));
    camera.updateProjectionMatrix();
    const widening = this.halfWidth / DEFAULT_SHADOW_HALF_WIDTH;
    this.sun.shadow.normalBias = Math.min(0.12, 0.025 * widening);
  }

  private snapFocus(focus: { x: number; y: number; z: number }, mapSize: number, stretch: number): void {
    const snapped = this.snapped.set(finite(focus.x), finite(focus.y), finite(focus.z));
    if (mapSize <= 0) return;
    const { width, height } = this.sun.shadow.mapSize;
    // One texel is the frustum's width divided by the map's: 40 / 2048 is about 0.02. The argument
    // mapSize counts only if the light's own size is zero.
    const across = snapTo(snapped.dot(ACROSS_LIGHT), (2 * this.halfWidth) / (width || mapSize));
    const up = snapTo(snapped.dot(UP_LIGHT), (2 * this.halfHeight) / (height || mapSize));
    const along = snapTo(snapped.dot(ALONG_LIGHT), DEPTH_STEP_M * stretch);
    snapped
      .set(0, 0, 0)
      .addScaledVector(ACROSS_LIGHT, across)
      .addScaledVector(UP_LIGHT, up)
      .addScaledVector(ALONG_LIGHT, along);
  }
}

function finite(value: number): number {
  return Number.isFinite(value) ? value : 0;
}

function snapTo(value: number, step: number): number {
  return Math.round(value / step) * step;
}
