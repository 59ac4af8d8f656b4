import type { InstancedMesh } from 'three';

/** Nobody makes out grass and flowers from farther away. */
const SEEN_WITHIN_M = 72;
/** The choice is made anew after so many metres. */
const STRIDE_M = 7;

interface LowKind {
  mesh: InstancedMesh;
  /** Of all its instances, as the map placed them. */
  matrices: Float32Array;
}

/** Draws of the low scenery only what lies about the player. */
export class NearScenery {
  private readonly kinds: LowKind[] = [];
  private centreX = Infinity;
  private centreZ = 0;

  /** Whoever fades props knows instances by their numbers, which change here: `fading` is left alone. */
  constructor(props: readonly InstancedMesh[], fading: ReadonlySet<InstancedMesh>) {
    for (const mesh of props) {
      if (fading.has(mesh)) continue;
      mesh.frustumCulled = false;
      this.kinds.push({ mesh, matrices: Float32Array.from(mesh.instanceMatrix.array) });
    }
  }

  /** Every frame; allocates nothing. */
  update(x: number, z: number): void {
    if (Math.hypot(x - this.centreX, z - this.centreZ) < STRIDE_M) return;
    this.centreX = x;
    this.centreZ = z;
    for (const { mesh, matrices } of this.kinds) {
      const shown = mesh.instanceMatrix.array;
      let length = 0;
      for (let at = 0; at < matrices.length; at += 16) {
        const dx = matrices[at + 12]! - x;
        const dz = matrices[at + 14]! - z;
        if (dx * dx + dz * dz > SEEN_WITHIN_M * SEEN_WITHIN_M) continue;
        for (let k = 0; k < 16; k += 1) shown[length + k] = matrices[at + k]!;
        length += 16;
      }
      mesh.count = length / 16;
      mesh.instanceMatrix.needsUpdate = true;
    }
  }
}
