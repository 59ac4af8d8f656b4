import {
  Color,
  DoubleSide,
  DynamicDrawUsage,
  InstancedBufferAttribute,
  InstancedBufferGeometry,
  Mesh,
  PlaneGeometry,
  ShaderMaterial,
} from 'three';
import { BILLBOARD_FRAGMENT, BILLBOARD_VERTEX } from '#client/effects/particles/billboard-shaders';
import type { BuffParticle, BuffParticleEmitSpec } from '#client/effects/particles/buff-particle';
import { getSharedVfxTextures } from '#client/effects/toolkit/data-textures';
import { premultipliedBlendOptions } from '#client/render/premultiplied-blend';

/** Drawn over effects on the ground and on units, and under floating icons. */
const RENDER_ORDER = 36;
const SMALLEST_M = 0.002;
/** Times of fading in and out, as shares of the lifetime. */
const FADE = { inUntil: 0.09, outFrom: 0.58 };
/** How a new particle is drawn before its first step. */
const NEWBORN = { lifeShare: 0.08, strength: 0.78 };

const COLOR = new Color();

/** Draws all particles in one call, with one quad per slot of the pool. Only `resize` allocates. */
export class BillboardMesh {
  readonly mesh: Mesh<InstancedBufferGeometry, ShaderMaterial>;
  private readonly time = { value: 0 };
  private columns = createColumns(0);
  private hasNewColors = false;

  constructor() {
    const material = new ShaderMaterial({
      name: 'BuffParticles',
      uniforms: { uTime: this.time, uNoiseTex: { value: getSharedVfxTextures().noiseTex } },
      vertexShader: BILLBOARD_VERTEX,
      fragmentShader: BILLBOARD_FRAGMENT,
      ...premultipliedBlendOptions(),
      side: DoubleSide,
    });
    const quad = new PlaneGeometry(1, 1);
    const geometry = new InstancedBufferGeometry()
      .setIndex(quad.index)
      .setAttribute('position', quad.getAttribute('position'))
      .setAttribute('uv', quad.getAttribute('uv'));
    this.mesh = new Mesh(geometry, material);
    this.mesh.name = 'BuffParticleSystemMesh';
    this.mesh.frustumCulled = false;
    this.mesh.renderOrder = RENDER_ORDER;
  }

  /** Removes all particles. */
  resize(capacity: number): void {
    const { geometry } = this.mesh;
    // The library only releases the buffers that a geometry has at the time of its disposal.
    geometry.dispose();
    this.columns = createColumns(capacity);
    for (const [name, column] of Object.entries(this.columns)) geometry.setAttribute(name, column.attribute);
    geometry.instanceCount = 0;
  }

  /** Writes the values that do not change during a particle's life. */
  dress(slot: number, spec: BuffParticleEmitSpec): void {
    const { aColorA, aColorB, aSizeRot, aParams } = this.columns;
    COLOR.setHex(spec.colorA).toArray(aColorA.values, 3 * slot);
    COLOR.setHex(spec.colorB).toArray(aColorB.values, 3 * slot);
    aSizeRot.values[4 * slot + 2] = spec.stretch ?? 0;
    aSizeRot.values[4 * slot + 3] = spec.aspect ?? 1;
    aParams.values[4 * slot + 2] = spec.shape;
    aParams.values[4 * slot + 3] = spec.addMix ?? 0.55;
    this.hasNewColors = true;
  }

  show(slot: number, particle: BuffParticle): void {
    const { aPos, aVel, aSizeRot, aParams } = this.columns;
    const lived = particle.age / particle.life;
    let strength = 1;
    if (lived < FADE.inUntil) strength = lived / FADE.inUntil;
    else if (lived > FADE.outFrom) strength = ((1 - lived) / (1 - FADE.outFrom)) ** 1.35;
    const size = particle.sizeStart + (particle.sizeEnd - particle.sizeStart) * lived;
    aPos.values[3 * slot] = particle.x;
    aPos.values[3 * slot + 1] = particle.y;
    aPos.values[3 * slot + 2] = particle.z;
    aVel.values[3 * slot] = particle.vx;
    aVel.values[3 * slot + 1] = particle.vy;
    aVel.values[3 * slot + 2] = particle.vz;
    aSizeRot.values[4 * slot] = Math.max(SMALLEST_M, size);
    aSizeRot.values[4 * slot + 1] = particle.rot;
    aParams.values[4 * slot] = lived;
    aParams.values[4 * slot + 1] = particle.opacity * strength;
  }

  /** With its real age of 0 it would still be invisible. */
  showNewborn(slot: number, particle: BuffParticle): void {
    const { values } = this.columns.aParams;
    this.show(slot, particle);
    values[4 * slot] = NEWBORN.lifeShare;
    values[4 * slot + 1] = NEWBORN.strength * particle.opacity;
  }

  hide(slot: number): void {
    this.columns.aSizeRot.values[4 * slot] = 0;
    this.columns.aParams.values[4 * slot + 1] = 0;
  }

  /** Draws and uploads only the first `count` slots. */
  upload(count: number, timeSec: number): void {
    const { aPos, aVel, aColorA, aColorB, aSizeRot, aParams } = this.columns;
    this.mesh.geometry.instanceCount = count;
    this.time.value = timeSec;
    if (count === 0) return;
    aPos.upload(count);
    aVel.upload(count);
    aSizeRot.upload(count);
    aParams.upload(count);
    if (!this.hasNewColors) return;
    aColorA.upload(count);
    aColorB.upload(count);
    this.hasNewColors = false;
  }

  dispose(): void {
    this.mesh.removeFromParent();
    this.mesh.geometry.dispose();
    this.mesh.material.dispose();
  }
}

function createColumns(capacity: number) {
  return {
    aPos: new Column(capacity, 3),
    aVel: new Column(capacity, 3),
    aColorA: new Column(capacity, 3),
    aColorB: new Column(capacity, 3),
    /** Size, rotation, stretch, aspect ratio. */
    aSizeRot: new Column(capacity, 4),
    /** Share of the lifetime, alpha, shape, brightness of the core. */
    aParams: new Column(capacity, 4),
  };
}

class Column {
  readonly values: Float32Array;
  readonly attribute: InstancedBufferAttribute;
  private readonly range = { start: 0, count: 0 };

  constructor(capacity: number, width: number) {
    this.values = new Float32Array(capacity * width);
    this.attribute = new InstancedBufferAttribute(this.values, width).setUsage(DynamicDrawUsage);
  }

  /**
   * Uses a single range that is replaced each time. Added ranges would accumulate while no frame is drawn.
   */
  upload(slots: number): void {
    this.range.count = slots * this.attribute.itemSize;
    this.attribute.updateRanges[0] = this.range;
    this.attribute.needsUpdate = true;
  }
}
