import {
  DynamicDrawUsage,
  InstancedBufferGeometry,
  InstancedInterleavedBuffer,
  InterleavedBufferAttribute,
  Mesh,
  type Object3D,
  type ShaderMaterial,
} from 'three';
import { CROWD_INPUTS, CROWD_UNIFORMS } from '#client/effects/toolkit/effect-material';

const STRIDE = 4 * CROWD_INPUTS.length;
/** The first inputs hold the rows of the matrix. */
const LOOK_AT = 12;

/** Draws all effects of one kind in a single call. Their meshes hold their values, but are not in the scene. */
export class EffectCrowd {
  readonly mesh: Mesh<InstancedBufferGeometry, ShaderMaterial>;
  private readonly buffer: InstancedInterleavedBuffer;

  /** `sample` is one of these effects, and is used up. */
  constructor(sample: Mesh, most: number) {
    const geometry = new InstancedBufferGeometry();
    for (const [name, attribute] of Object.entries(sample.geometry.attributes))
      geometry.setAttribute(name, attribute);
    geometry.setIndex(sample.geometry.index);
    this.buffer = new InstancedInterleavedBuffer(new Float32Array(STRIDE * most), STRIDE);
    this.buffer.setUsage(DynamicDrawUsage);
    for (const [k, name] of CROWD_INPUTS.entries())
      geometry.setAttribute(name, new InterleavedBufferAttribute(this.buffer, 4, 4 * k));
    const material = sample.material as ShaderMaterial;
    material.uniforms.uDrawing!.value = material.userData.crowdDrawing;
    this.mesh = new Mesh(geometry, material);
    this.mesh.renderOrder = sample.renderOrder;
    this.mesh.frustumCulled = false;
    this.mesh.visible = false;
  }

  /** Called every frame; allocates nothing. */
  show(effects: readonly { root: Object3D }[]): void {
    const { mesh, buffer } = this;
    mesh.geometry.instanceCount = effects.length;
    mesh.visible = effects.length > 0;
    if (!mesh.visible) return;
    const values = buffer.array;
    for (let k = 0; k < effects.length; k += 1) {
      const { matrix, material } = effects[k]!.root as Mesh;
      effects[k]!.root.updateMatrix();
      for (let n = 0; n < LOOK_AT; n += 1)
        values[STRIDE * k + n] = matrix.elements[4 * (n % 4) + Math.floor(n / 4)]!;
      for (let n = 0; n < CROWD_UNIFORMS.length; n += 1) {
        const value = (material as ShaderMaterial).uniforms[CROWD_UNIFORMS[n]!]?.value ?? 0;
        // Colours alternate with numbers.
        const at = STRIDE * k + LOOK_AT + 2 * n + (n % 2);
        if (typeof value === 'number') values[at] = value;
        else value.toArray(values, at);
      }
    }
    buffer.clearUpdateRanges();
    buffer.addUpdateRange(0, STRIDE * effects.length);
    buffer.needsUpdate = true;
  }
}
