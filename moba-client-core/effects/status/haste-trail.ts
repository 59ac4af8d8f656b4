/*
 * Draws ribbons that follow the path a hasted unit has taken. `follow` is called with the unit's
 * position and yaw; it first records a sample through `note` and then rewrites the vertices of all
 * ribbons from the history. Samples are kept in scene space but vertices are written relative to
 * the unit, so the group must stand at that same position and yaw. `restart` drops the path, after
 * a teleport or when the caller begins a new run.
 */
import { type BufferAttribute, DynamicDrawUsage } from 'three';
import { createPiece, disposePieces, type Part, several } from '#client/effects/status/part-rig';
import { createSurface, stripIndices } from '#client/effects/toolkit/strip-geometries';
import { createSilkRibbonMaterial } from '#client/effects/toolkit/strip-materials';
import type { ScenePoint } from '#client/platform/scene-coordinates';
import { TURN } from '#core/kernel/geometry';

const RIBBONS = [
  { side: -0.3, height: 1.16, halfWidth: 0.058 },
  { side: 0.3, height: 1.04, halfWidth: 0.058 },
  { side: -0.22, height: 0.64, halfWidth: 0.048 },
  { side: 0.22, height: 0.52, halfWidth: 0.048 },
] as const;
const POINTS = 16;
/**
 * A sample is taken only after this distance, so 16 of them cover at least 1.8 metres at any frame
 * rate.
 */
const SAMPLE_STEP_M = 0.12;
/** A longer movement within one frame is a teleport, which must not leave a trail. */
const LEAP_M = 2.5;
/** Narrow at the unit, widest at the next point, and thin at the end. */
const TAPER = several(POINTS, (k) => (1 - (0.9 * k) / (POINTS - 1)) ** 0.85 * Math.min(1, 0.55 * k + 0.35));

/** Four upright ribbons along the path of a hasted unit, drawn in one call. */
export class HasteTrail implements Part {
  private readonly silk = createSilkRibbonMaterial(0x0284c7, 0xf0f9ff, 0x0c4a6e, 0.88);
  readonly group = createPiece(createRibbonsGeometry(), this.silk, { order: 32 });
  private readonly vertices = this.group.geometry.getAttribute('position') as BufferAttribute;
  /** Positions in the scene, newest first. Only the first `count` belong to the current run. */
  private readonly history = several(POINTS, () => ({ x: 0, y: 0, z: 0, yaw: 0 }));
  private count = 0;

  constructor() {
    this.group.name = 'haste';
    // The vertices change every frame without new bounds, so culling by the old bounds could hide
    // a visible trail.
    this.group.frustumCulled = false;
    this.vertices.setUsage(DynamicDrawUsage);
  }

  /** Allocates nothing. */
  follow(at: Readonly<ScenePoint>, yaw: number, timeSec: number): void {
    this.silk.uniforms.uTime.value = 2.8 * timeSec;
    this.note(at, yaw);
    const cos = Math.cos(yaw);
    const sin = Math.sin(yaw);
    let vertex = 0;
    for (const { side, height, halfWidth } of RIBBONS) {
      for (let k = 0; k < POINTS; k += 1) {
        const along = k / (POINTS - 1);
        let x: number = side;
        let y: number = height;
        // Until two samples exist, the ribbons lie straight behind the unit, from -0.18 to -2.33.
        let z = -0.18 - 2.15 * along;
        if (this.count >= 2) {
          // Points beyond the known path take its oldest sample. With 5 samples, points 4 to 15
          // share one place, so the trail grows out of it.
          const sample = this.history[Math.min(this.count - 1, k)]!;
          // The sideways offset uses the yaw at the time of the sample, so ribbons stay parallel
          // to the path through a turn.
          const dx = sample.x + side * Math.cos(sample.yaw) - at.x;
          const dz = sample.z - side * Math.sin(sample.yaw) - at.z;
          // Undoes the unit's rotation. At a yaw of a quarter turn, a sample at dx = -1, dz = 0
          // becomes x = 0, z = -1, which is straight behind.
          x = dx * cos - dz * sin;
          y += sample.y - at.y + 0.045 * Math.sin(TURN * along - 6.5 * timeSec);
          z = dx * sin + dz * cos;
        }
        const half = halfWidth * TAPER[k]!;
        this.vertices.setXYZ(vertex, x, y - half, z).setXYZ(vertex + 1, x, y + half, z);
        vertex += 2;
      }
    }
    this.vertices.needsUpdate = true;
  }

  restart(): void {
    // The old records stay in place and are overwritten later; only `count` says which are valid.
    this.count = 0;
  }

  dispose(): void {
    disposePieces(this.group);
  }

  private note({ x, y, z }: Readonly<ScenePoint>, yaw: number): void {
    const newest = this.history[0]!;
    const stepSquared = (x - newest.x) ** 2 + (z - newest.z) ** 2;
    if (stepSquared > LEAP_M ** 2) this.restart();
    // The first sample of a run is taken even if the unit has not moved.
    if (this.count > 0 && stepSquared < SAMPLE_STEP_M ** 2) return;
    // Reuses the oldest record as the newest. It must be taken out before copyWithin shifts the
    // others, which overwrites its slot; otherwise slots 0 and 1 would hold the same object.
    const sample = this.history[POINTS - 1]!;
    this.history.copyWithin(1, 0)[0] = sample;
    sample.x = x;
    sample.y = y;
    sample.z = z;
    sample.yaw = yaw;
    this.count = Math.min(POINTS, this.count + 1);
  }
}

/**
 * Reserves two vertices of three numbers per point, 384 numbers in all. The indices of ribbon k
 * start at vertex 32 * k, which must match the order in which `follow` writes.
 */
function createRibbonsGeometry() {
  const uvs = several(POINTS, (k) => [k / (POINTS - 1), 0, k / (POINTS - 1), 1]).flat();
  return createSurface(
    new Array(RIBBONS.length * POINTS * 6).fill(0),
    RIBBONS.flatMap(() => uvs),
    RIBBONS.flatMap((_, k) => stripIndices(POINTS - 1, 2 * POINTS * k)),
  );
}
