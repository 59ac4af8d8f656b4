import { type BufferGeometry, Mesh } from 'three';
import type { IndicatorMaterial } from '#client/indicators/indicator-materials';
import { terrainElevationAtCore } from '#client/platform/terrain-height';

export const INDICATOR_GROUND_LIFT_M = 0.1;
const CONFORM_SAMPLE_STEP = 35;
/**
 * Fitting a decal to the ground takes five height look-ups per vertex, so it is skipped for changes smaller
 * than these.
 */
const REFIT = { place: 2, groundM: 0.005, angle: 0.005, lengthM: 0.02 };

/** A flat mesh that bends to follow the ground wherever it is laid. */
export class GroundDecal extends Mesh<BufferGeometry, IndicatorMaterial> {
  /** Added to the height at which all decals float above the ground. */
  extraLiftM = 0;
  private readonly fitted = { x: NaN, y: NaN, groundM: NaN, angle: NaN, lengthM: NaN };

  constructor(geometry: BufferGeometry, material: IndicatorMaterial, renderOrder: number) {
    super(geometry, material);
    this.renderOrder = renderOrder;
    this.frustumCulled = false;
  }

  /**
   * Lays it at a point of the map, with its +x along the angle and stretched to the length. Allocates
   * nothing.
   */
  lay(x: number, y: number, angle = 0, lengthM = 1): void {
    const { fitted } = this;
    const groundM = terrainElevationAtCore(x, y);
    this.position.set(x / 100, groundM + INDICATOR_GROUND_LIFT_M + this.extraLiftM, -y / 100);
    this.rotation.y = angle;
    this.scale.set(lengthM, 1, 1);
    const stillFits =
      Math.abs(x - fitted.x) <= REFIT.place &&
      Math.abs(y - fitted.y) <= REFIT.place &&
      Math.abs(groundM - fitted.groundM) <= REFIT.groundM &&
      Math.abs(angle - fitted.angle) <= REFIT.angle &&
      Math.abs(lengthM - fitted.lengthM) <= REFIT.lengthM;
    if (stillFits) return;
    fitted.x = x;
    fitted.y = y;
    fitted.groundM = groundM;
    fitted.angle = angle;
    fitted.lengthM = lengthM;
    this.conformGeometryToTerrain();
  }

  private conformGeometryToTerrain(): void {
    const { x, y, groundM, angle, lengthM } = this.fitted;
    const position = this.geometry.getAttribute('position');
    const cos = 100 * Math.cos(angle);
    const sin = 100 * Math.sin(angle);
    for (let vertex = 0; vertex < position.count; vertex++) {
      const ahead = position.getX(vertex) * lengthM;
      const right = position.getZ(vertex);
      const heightM = sampleConformedElevationM(x + ahead * cos + right * sin, y + ahead * sin - right * cos);
      position.setY(vertex, heightM - groundM);
    }
    position.needsUpdate = true;
  }
}

/** The highest ground around a point, so that small bumps don't poke through the decal. */
function sampleConformedElevationM(x: number, y: number): number {
  return Math.max(
    terrainElevationAtCore(x, y),
    terrainElevationAtCore(x + CONFORM_SAMPLE_STEP, y),
    terrainElevationAtCore(x - CONFORM_SAMPLE_STEP, y),
    terrainElevationAtCore(x, y + CONFORM_SAMPLE_STEP),
    terrainElevationAtCore(x, y - CONFORM_SAMPLE_STEP),
  );
}
