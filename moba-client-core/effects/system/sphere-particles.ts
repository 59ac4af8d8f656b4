import { Color, DynamicDrawUsage, IcosahedronGeometry, InstancedMesh, Matrix4, Object3D } from 'three';
import { ordered } from '#client/effects/system/effect-pool';
import type { EffectStage } from '#client/effects/system/effect-stage';
import { createGlowMaterial } from '#client/effects/system/shared-shapes';
import { type QualityName, RENDER_QUALITY_PRESETS } from '#client/render/quality-presets';
import { lerp } from '#core/kernel/geometry';

/** In scene metres and seconds. Sizes are multiples of a sphere of 16 cm. */
export interface SphereParticleSpec {
  x: number;
  y: number;
  z: number;
  vx: number;
  vy: number;
  vz: number;
  gravity?: number;
  life?: number;
  sizeStart?: number;
  sizeEnd?: number;
  color: number;
}

type SphereParticle = Required<SphereParticleSpec> & { age: number };

const USUAL = { gravity: -3.2, life: 0.55, sizeStart: 1, sizeEnd: 0.08 };
const LOWEST_M = -1.25;
const HIDDEN = new Matrix4().makeScale(0, 0, 0);
const POSE = new Object3D();
const TINT = new Color();

/** Glowing beads, drawn in one call. When all are in use, a new one replaces the oldest. */
export class SphereParticles {
  private readonly geometry = new IcosahedronGeometry(0.16, 1);
  private readonly material = createGlowMaterial(0xffffff, 0.92);
  private readonly particles: (SphereParticle | undefined)[] = [];
  private mesh: InstancedMesh;
  private maxParticles: number;
  private cursor = 0;

  constructor(
    private readonly stage: Pick<EffectStage, 'root' | 'isWithinBillboardRange'>,
    quality: QualityName,
  ) {
    this.maxParticles = RENDER_QUALITY_PRESETS[quality].maxParticles;
    this.mesh = this.createMesh();
  }

  /** A larger pool starts empty. A smaller one keeps as many beads as fit. */
  setQuality(quality: QualityName): void {
    this.maxParticles = RENDER_QUALITY_PRESETS[quality].maxParticles;
    this.particles.splice(this.maxParticles);
    if (this.cursor >= this.maxParticles) this.cursor = 0;
    if (this.maxParticles <= this.mesh.instanceMatrix.count) return;
    this.mesh.removeFromParent().dispose();
    this.mesh = this.createMesh();
    this.clear();
  }

  spawnParticle(spec: SphereParticleSpec): void {
    if (!this.stage.isWithinBillboardRange(spec.x, spec.z)) return;
    this.particles[this.cursor] = { ...USUAL, ...spec, age: 0 };
    this.mesh.setColorAt(this.cursor, TINT.setHex(spec.color));
    this.mesh.instanceColor!.needsUpdate = true;
    this.cursor = (this.cursor + 1) % this.maxParticles;
  }

  /** Allocates nothing, and uploads only the data up to the last active bead. */
  update(dtSec: number): void {
    const { particles, mesh } = this;
    let used = 0;
    for (let slot = 0; slot < particles.length; slot += 1) {
      const bead = particles[slot];
      if (bead && fly(bead, dtSec)) {
        mesh.setMatrixAt(slot, POSE.matrix);
        used = slot + 1;
      } else {
        particles[slot] = undefined;
        mesh.setMatrixAt(slot, HIDDEN);
      }
    }
    particles.length = mesh.count = used;
    mesh.visible = used > 0;
    if (used === 0) {
      this.cursor = 0;
      return;
    }
    mesh.instanceMatrix.clearUpdateRanges();
    mesh.instanceMatrix.addUpdateRange(0, 16 * used);
    mesh.instanceMatrix.needsUpdate = true;
  }

  clear(): void {
    this.particles.length = 0;
    this.update(0);
  }

  dispose(): void {
    this.mesh.dispose();
  }

  private createMesh(): InstancedMesh {
    const mesh = ordered(new InstancedMesh(this.geometry, this.material, this.maxParticles), 22);
    mesh.instanceMatrix.setUsage(DynamicDrawUsage);
    // Instance colours need another shader program, so they are set from the start.
    mesh.setColorAt(0, TINT);
    mesh.frustumCulled = mesh.visible = false;
    this.stage.root.add(mesh);
    return mesh;
  }
}

/** Writes the bead's matrix to `POSE`. Returns false at the end of its lifetime. */
function fly(bead: SphereParticle, dtSec: number): boolean {
  bead.age += dtSec;
  if (bead.age >= bead.life) return false;
  bead.vy += bead.gravity * dtSec;
  bead.x += bead.vx * dtSec;
  bead.y = Math.max(LOWEST_M, bead.y + bead.vy * dtSec);
  bead.z += bead.vz * dtSec;
  POSE.position.set(bead.x, bead.y, bead.z);
  POSE.rotation.set(4 * bead.age, 5 * bead.age, 0);
  POSE.scale.setScalar(Math.max(0.01, lerp(bead.sizeStart, bead.sizeEnd, bead.age / bead.life)));
  POSE.updateMatrix();
  return true;
}
