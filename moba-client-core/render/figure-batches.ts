import {
  BufferGeometry,
  type Camera,
  DynamicDrawUsage,
  Frustum,
  Group,
  InstancedInterleavedBuffer,
  InstancedMesh,
  InterleavedBufferAttribute,
  Matrix4,
  type Mesh,
  type Object3D,
  Sphere,
  type Sprite,
  type Texture,
} from 'three';
import { EmblemLayers, EmblemMaterial } from '#client/render/emblem-layers';
import { FigureMaterial } from '#client/render/figure-material';

/** Floats for each figure: matrix, gait, tint and flash. */
const STRIDE = 28;
const GAIT_AT = 16;
const TINT_AT = 20;
const FLASH_AT = 24;
/** Figures this far outside the view may still cast a shadow into it, in metres. */
const SHADOW_REACH_M = 7;
const DRAWN_BY_BATCH = 0;
const DRAWN_ITSELF = 1;

/**
 * Draws all figures of the same shape, and all emblems with the same picture, in a single call. Their owners
 * move, hide, tint or fade them like ordinary objects, and each frame the visible ones are collected here.
 * Fading figures are left to the renderer, which sorts transparent objects.
 */
export class FigureBatches {
  readonly group = new Group();
  private readonly material = new FigureMaterial();
  private readonly emblems = new EmblemLayers(this.group);
  private readonly casting = new Map<BufferGeometry, FigureBatch>();
  private readonly shadowless = new Map<BufferGeometry, FigureBatch>();
  private readonly frustum = new Frustum();
  private readonly viewMatrix = new Matrix4();
  private readonly sphere = new Sphere();
  private environment: Texture | null = null;

  constructor() {
    this.group.name = 'FigureBatches';
  }

  /** The world matrices of scene and camera must be up to date. Allocates nothing. */
  gather(scene: Object3D, camera: Camera, environment: Texture | null): void {
    this.environment = environment;
    this.material.envMap = environment;
    this.viewMatrix.multiplyMatrices(camera.projectionMatrix, camera.matrixWorldInverse);
    this.frustum.setFromProjectionMatrix(this.viewMatrix);
    for (const batch of this.casting.values()) batch.count = 0;
    for (const batch of this.shadowless.values()) batch.count = 0;
    this.emblems.begin();
    for (const child of scene.children) if (child !== this.group) this.visit(child);
    this.emblems.end();
    for (const batch of this.casting.values()) batch.upload();
    for (const batch of this.shadowless.values()) batch.upload();
  }

  dispose(): void {
    for (const batch of [...this.casting.values(), ...this.shadowless.values()]) batch.dispose();
    this.casting.clear();
    this.shadowless.clear();
    this.emblems.dispose();
    this.material.dispose();
    this.group.removeFromParent();
  }

  private visit(object: Object3D): void {
    if (!object.visible) return;
    const mesh = object as Mesh;
    const isSingle = mesh.isMesh && !(object as InstancedMesh).isInstancedMesh;
    if (isSingle && mesh.material instanceof FigureMaterial) this.take(mesh, mesh.material);
    const sprite = object as Sprite;
    if (sprite.isSprite && sprite.material instanceof EmblemMaterial)
      this.emblems.take(sprite, sprite.material);
    const { children } = object;
    for (let k = 0; k < children.length; k += 1) this.visit(children[k]!);
  }

  private take(mesh: Mesh, material: FigureMaterial): void {
    // Set for figures in a batch too, because any of them may start to fade.
    material.envMap = this.environment;
    mesh.layers.mask = DRAWN_BY_BATCH;
    const { geometry, matrixWorld } = mesh;
    // A shape is empty until it has loaded. Drawing it would need shader programs of its own.
    if (!geometry.hasAttribute('position')) return;
    if (material.transparent || !material.visible) {
      mesh.layers.mask = DRAWN_ITSELF;
      return;
    }
    if (!geometry.boundingSphere) geometry.computeBoundingSphere();
    this.sphere.copy(geometry.boundingSphere!).applyMatrix4(matrixWorld);
    if (mesh.castShadow) this.sphere.radius += SHADOW_REACH_M;
    const isInSight = !mesh.frustumCulled || this.frustum.intersectsSphere(this.sphere);
    if (isInSight) this.batchOf(mesh).add(matrixWorld, material);
  }

  private batchOf(mesh: Mesh): FigureBatch {
    const batches = mesh.castShadow ? this.casting : this.shadowless;
    const known = batches.get(mesh.geometry);
    if (known) return known;
    const batch = new FigureBatch(mesh.geometry, this.material, mesh.castShadow);
    batches.set(mesh.geometry, batch);
    this.group.add(batch.mesh);
    // The geometry belongs to the figure's owner, so the batch is released together with it.
    const release = () => {
      batch.source.removeEventListener('dispose', release);
      batches.delete(batch.source);
      batch.dispose();
    };
    batch.source.addEventListener('dispose', release);
    return batch;
  }
}

class FigureBatch {
  readonly mesh: InstancedMesh;
  count = 0;
  private buffer = createBuffer(4);

  constructor(
    readonly source: BufferGeometry,
    material: FigureMaterial,
    castShadow: boolean,
  ) {
    // Shares the figure's vertices and adds the attributes that differ between instances.
    const geometry = new BufferGeometry();
    for (const [name, attribute] of Object.entries(source.attributes)) geometry.setAttribute(name, attribute);
    geometry.setIndex(source.index);
    this.mesh = new InstancedMesh(geometry, material, 0);
    this.mesh.castShadow = castShadow;
    this.mesh.receiveShadow = true;
    this.mesh.frustumCulled = false;
    this.mesh.matrixAutoUpdate = false;
    this.bindBuffer();
  }

  add(matrix: Matrix4, { gait, color, emissive, emissiveIntensity }: FigureMaterial): void {
    if ((this.count + 1) * STRIDE > this.buffer.array.length) this.grow();
    const values = this.buffer.array;
    const at = this.count * STRIDE;
    matrix.toArray(values as unknown as number[], at);
    gait.value.toArray(values as unknown as number[], at + GAIT_AT);
    values[at + TINT_AT] = color.r;
    values[at + TINT_AT + 1] = color.g;
    values[at + TINT_AT + 2] = color.b;
    values[at + FLASH_AT] = emissive.r * emissiveIntensity;
    values[at + FLASH_AT + 1] = emissive.g * emissiveIntensity;
    values[at + FLASH_AT + 2] = emissive.b * emissiveIntensity;
    this.count += 1;
  }

  upload(): void {
    this.mesh.count = this.count;
    this.mesh.visible = this.count > 0;
    if (this.count === 0) return;
    this.buffer.clearUpdateRanges();
    this.buffer.addUpdateRange(0, this.count * STRIDE);
    this.buffer.needsUpdate = true;
  }

  dispose(): void {
    this.mesh.removeFromParent();
    this.releaseBuffer();
    this.mesh.geometry.dispose();
  }

  private grow(): void {
    const larger = createBuffer((this.buffer.array.length / STRIDE) * 2);
    larger.array.set(this.buffer.array);
    this.releaseBuffer();
    this.buffer = larger;
    this.bindBuffer();
  }

  /**
   * The mesh's own `dispose` does not release interleaved buffers. The renderer does, on the event that is
   * dispatched here.
   */
  private releaseBuffer(): void {
    this.mesh.dispatchEvent({ type: 'dispose' } as never);
  }

  private bindBuffer(): void {
    const { mesh, buffer } = this;
    const view = (size: number, at: number) => new InterleavedBufferAttribute(buffer, size, at);
    mesh.instanceMatrix = view(16, 0) as never;
    mesh.geometry.setAttribute('figureGait', view(4, GAIT_AT));
    // The library's instance colours would need another shader program for the shadows.
    mesh.geometry.setAttribute('figureTint', view(3, TINT_AT));
    mesh.geometry.setAttribute('figureFlash', view(3, FLASH_AT));
  }
}

function createBuffer(figures: number): InstancedInterleavedBuffer {
  const buffer = new InstancedInterleavedBuffer(new Float32Array(figures * STRIDE), STRIDE, 1);
  buffer.setUsage(DynamicDrawUsage);
  return buffer;
}
