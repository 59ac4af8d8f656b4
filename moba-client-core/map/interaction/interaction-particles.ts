/*
 * Simulates leaves and water drops on the CPU and draws each kind as one instanced mesh. `emit`
 * takes slots from a ring and gives them a start position, velocity and lifetime; `step` then ages
 * them, lets the subclass move them and writes their matrices. A new particle first shows at the
 * next `step`, which also switches the mesh on and off. Variation comes from the time and the ring
 * position instead of random numbers.
 */
import {
  type BufferGeometry,
  Color,
  DoubleSide,
  DynamicDrawUsage,
  Euler,
  InstancedMesh,
  Matrix4,
  MeshBasicMaterial,
  PlaneGeometry,
  Quaternion,
  SphereGeometry,
  Vector3,
} from 'three';

const LEAVES = 56;
const LEAF_COLORS = [0x4d9a6a, 0x6db87c, 0x3a7d5c, 0x8ec990];
const SPLASHES = 48;
const TURN = Math.PI * 2;

interface Particle {
  position: Vector3;
  velocity: Vector3;
  rotation: Euler;
  spinX: number;
  spinY: number;
  /** Height of the ground or water, below which the particle is hidden. */
  floorY: number;
  age: number;
  /** 0 for an unused particle. */
  life: number;
  size: number;
}

/**
 * Scratch objects shared by both particle kinds. They hold a result only until the next particle
 * is moved, and `LEVEL` must stay unrotated.
 */
const PLACE = new Matrix4();
const ORIENTATION = new Quaternion();
const LEVEL = new Quaternion();
const SCALE = new Vector3();

/** A fixed number of particles in one draw call. New ones replace the oldest. */
abstract class ParticleRing {
  readonly mesh: InstancedMesh;
  /**
   * Index of the next slot to hand out, which is also the oldest one.
   */
  protected cursor = 0;
  /**
   * Entry k belongs to instance k of the mesh.
   */
  private readonly particles: readonly Particle[];

  constructor(name: string, geometry: BufferGeometry, material: MeshBasicMaterial, count: number) {
    this.mesh = new InstancedMesh(geometry, material, count);
    this.mesh.name = name;
    this.mesh.instanceMatrix.setUsage(DynamicDrawUsage);
    // A zero matrix shrinks an instance to nothing. Otherwise unused ones would sit at the origin
    // with the identity matrix.
    this.mesh.instanceMatrix.array.fill(0);
    // Particles appear wherever units go, so bounds computed once would go stale and hide them.
    this.mesh.frustumCulled = false;
    // Keeps the particles out of raycasts, so that they do not catch picking.
    this.mesh.raycast = () => {};
    this.mesh.visible = false;
    this.particles = Array.from({ length: count }, () => ({
      position: new Vector3(),
      velocity: new Vector3(),
      rotation: new Euler(),
      spinX: 0,
      spinY: 0,
      floorY: 0,
      age: 0,
      life: 0,
      size: 1,
    }));
  }

  /** Allocates nothing, and uploads nothing while no particle is active. */
  step(dtSec: number, timeSec: number): void {
    let moved = false;
    let alive = false;
    for (let k = 0; k < this.particles.length; k += 1) {
      const particle = this.particles[k]!;
      if (particle.life === 0) continue;
      moved = true;
      particle.age += dtSec;
      // An expired particle is not moved any more, and `move` can also end one early by returning
      // false.
      if (particle.age < particle.life && this.move(particle, dtSec, timeSec, k)) alive = true;
      else {
        // Writes one last matrix with scale 0 below; from the next step on the particle is
        // skipped.
        particle.life = 0;
        SCALE.setScalar(0);
      }
      this.mesh.setMatrixAt(k, PLACE.compose(particle.position, ORIENTATION, SCALE));
    }
    // Also true in the step where the last particle ends, so that its empty matrix is uploaded.
    if (moved) this.mesh.instanceMatrix.needsUpdate = true;
    this.mesh.visible = alive;
  }

  /**
   * Resets only the age. The caller must set the other values, above all `life`, because a
   * particle with a life of 0 is never stepped.
   */
  protected take(): Particle {
    const particle = this.particles[this.cursor]!;
    this.cursor = (this.cursor + 1) % this.particles.length;
    particle.age = 0;
    return particle;
  }

  /** Sets `SCALE` and `ORIENTATION`. Returns whether the particle stays alive. */
  protected abstract move(particle: Particle, dtSec: number, timeSec: number, index: number): boolean;
}

/** Leaves that fall where a unit runs through a bush. */
export class BushLeafParticles extends ParticleRing {
  constructor() {
    const material = new MeshBasicMaterial({
      side: DoubleSide,
      forceSinglePass: true,
      transparent: true,
      opacity: 0.92,
      depthWrite: false,
    });
    super('bush_rustle_leaves', buildLeaf(), material, LEAVES);
    this.mesh.renderOrder = 18;
    const color = new Color();
    // Colours belong to the instances and not to single leaves, so `emit` does not have to touch
    // them.
    for (let k = 0; k < LEAVES; k += 1)
      this.mesh.setColorAt(k, color.setHex(LEAF_COLORS[k % LEAF_COLORS.length]!));
  }

  emit(x: number, y: number, z: number, vx: number, vz: number, timeSec: number): void {
    const leaf = this.take();
    // `take` has already moved the cursor on, so this is the index after the leaf's own. It only
    // serves to vary the values below.
    const k = this.cursor;
    const offset = 11.7 * timeSec + 2.13 * k;
    const angle = offset % TURN;
    const outX = Math.cos(angle);
    const outZ = Math.sin(angle);
    leaf.position.set(x + 0.55 * outX, y + 0.52 + 0.36 * Math.abs(Math.sin(offset)), z + 0.55 * outZ);
    leaf.velocity.set(
      0.12 * vx + 0.48 * outX,
      0.68 + 0.36 * Math.abs(Math.cos(1.7 * offset)),
      0.12 * vz + 0.48 * outZ,
    );
    leaf.rotation.set(angle, 0.5 * offset, 0.4 * angle);
    leaf.spinX = 1.9 + 0.55 * (k % 3);
    leaf.spinY = 1.6 + 0.45 * (k % 4);
    leaf.floorY = y;
    leaf.life = 1.55 + 0.16 * (k % 5);
    leaf.size = 0.78 + 0.18 * (k % 3);
  }

  protected move(leaf: Particle, dtSec: number, timeSec: number, index: number): boolean {
    const { position, velocity, rotation } = leaf;
    // The limit of 0 keeps a very long frame from reversing the movement: from two thirds of a
    // second the factor would be negative.
    const drag = Math.max(0, 1 - 1.5 * dtSec);
    velocity.x *= drag;
    velocity.z *= drag;
    // Leaves sink at 0.42 metres per second at most, as if carried by the air.
    velocity.y = Math.max(-0.42, velocity.y - 0.78 * dtSec);
    position.x += (velocity.x + 0.32 * Math.sin(2.4 * timeSec + index)) * dtSec;
    position.y = Math.max(leaf.floorY + 0.04, position.y + velocity.y * dtSec);
    position.z += (velocity.z + 0.32 * Math.cos(2.1 * timeSec + index)) * dtSec;
    rotation.x += leaf.spinX * dtSec;
    rotation.y += leaf.spinY * dtSec;
    ORIENTATION.setFromEuler(rotation);
    const share = leaf.age / leaf.life;
    // Grows over the first 18 percent of the life, then shrinks to nothing. At a share of 0.59 the
    // factor is 1 - 0.41 / 0.82 = 0.5.
    SCALE.setScalar(leaf.size * (share < 0.18 ? share / 0.18 : 1 - (share - 0.18) / 0.82));
    // A leaf that reaches the ground stays there, so only its age ends it.
    return true;
  }
}

/** Drops that splash up where a unit runs through the river. */
export class WaterSplashParticles extends ParticleRing {
  constructor() {
    const material = new MeshBasicMaterial({
      color: 0xdffcff,
      transparent: true,
      opacity: 0.78,
      depthWrite: false,
    });
    super('river_water_splashes', new SphereGeometry(0.068, 6, 5), material, SPLASHES);
    this.mesh.renderOrder = 19;
  }

  emit(
    x: number,
    waterY: number,
    z: number,
    vx: number,
    vz: number,
    speedNorm: number,
    timeSec: number,
  ): void {
    const count = speedNorm > 0.7 ? 3 : 2;
    for (let j = 0; j < count; j += 1) {
      const drop = this.take();
      const k = this.cursor;
      const offset = 17.3 * timeSec + 2.41 * k + 1.9 * j;
      const angle = offset % TURN;
      const outX = Math.cos(angle);
      const outZ = Math.sin(angle);
      // The second drop of a burst flies out faster: at a `speedNorm` of 1 it gets 1.55, the
      // others 1.1.
      const spread = 0.65 + 0.45 * (j % 2) + 0.45 * speedNorm;
      drop.floorY = waterY;
      drop.position.set(x + 0.24 * outX, waterY + 0.06, z + 0.24 * outZ);
      drop.velocity.set(
        0.16 * vx + spread * outX,
        1.45 + 0.95 * Math.abs(Math.sin(1.3 * offset)) + 0.45 * speedNorm,
        0.16 * vz + spread * outZ,
      );
      drop.life = 0.36 + 0.06 * (k % 4);
      drop.size = 0.72 + 0.24 * (k % 3);
    }
  }

  protected move(drop: Particle, dtSec: number): boolean {
    drop.velocity.y -= 6.8 * dtSec;
    drop.position.addScaledVector(drop.velocity, dtSec);
    // A drop shrinks to 35 percent of its size by the end of its life.
    const size = drop.size * (1 - (0.65 * drop.age) / drop.life);
    SCALE.set(size, 1.15 * size, size);
    // The shared orientation may still hold the rotation of a leaf, so it is reset for each drop.
    ORIENTATION.copy(LEVEL);
    // Ends the drop once it falls back below the surface, if its life has not run out before.
    return drop.position.y >= drop.floorY;
  }
}

/** Pointed at both ends and slightly curled. */
function buildLeaf(): BufferGeometry {
  const leaf = new PlaneGeometry(0.24, 0.12, 2, 1);
  const corners = leaf.getAttribute('position');
  for (let k = 0; k < corners.count; k += 1) {
    const x = corners.getX(k);
    // The plane has corners at x = -0.12, 0 and 0.12. The outer ones are squeezed to 15 percent,
    // so the half width falls from 0.06 to 0.009.
    const y = corners.getY(k) * (Math.abs(x) > 0.08 ? 0.15 : 1);
    // Lifts the middle by 0.6 * 0.015 = 0.009 and the ends by almost nothing, which gives the
    // curl.
    corners.setXYZ(k, x, y, 0.6 * (0.015 - x * x));
  }
  leaf.computeVertexNormals();
  return leaf;
}
