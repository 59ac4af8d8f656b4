/*
 * Simulates falling petals in a fixed pool, where petal k and instance k of the mesh belong
 * together. The two emitters take the next slot through `release` and fill in place, speed and
 * lifetime; `stepFallingPetals` then ages and moves the active ones and writes their matrices.
 * Emitting has to come before stepping within a frame. Variation comes from the clock, the slot
 * and the tree instead of random numbers, so equal calls give equal petals.
 */
import {
  Color,
  DoubleSide,
  DynamicDrawUsage,
  InstancedMesh,
  MeshBasicMaterial,
  Object3D,
  PlaneGeometry,
} from 'three';
import type { ScenePoint } from '#client/platform/scene-coordinates';
import { DRAW_ORDER } from '#client/scenery/draw-order';
import type { EcologyFlower } from '#client/scenery/ecology/spirit-flowers';
import { withoutPicking } from '#client/scenery/owned-resources';

/**
 * Speeds are in metres per second, rotations in radians, `age` and `life` in seconds.
 */
interface FallingPetal extends ScenePoint {
  active: boolean;
  vx: number;
  vy: number;
  vz: number;
  rotX: number;
  rotY: number;
  rotZ: number;
  age: number;
  life: number;
  scale: number;
}

/** The centre of a peach tree's crown, from which a petal falls every few seconds. */
export interface PeachCanopyAnchor extends ScenePoint {
  /**
   * On the clock passed as `elapsedSec`; moved forward with each petal.
   */
  nextEmitAt: number;
}

/**
 * The 73rd petal takes the slot of the first.
 */
const POOL_SIZE = 72;
const PEACH_PETAL_COLOR = new Color(0xffbfd8);
/**
 * Finished petals are parked at this height, in addition to being scaled to nothing.
 */
const NOWHERE_M = -25;

/** Petals that fall from flowers and trees. They are one mesh, whose instances are reused in turn. */
export class FallingPetals {
  readonly petalMesh = new InstancedMesh(createPetalGeometry(), createPetalMaterial(), POOL_SIZE);
  readonly petals: FallingPetal[] = Array.from({ length: POOL_SIZE }, restingPetal);
  private petalCursor = 0;
  private readonly petalDummy = new Object3D();
  /**
   * White for the initial colours, afterwards a scratch value that each flower petal overwrites.
   */
  private readonly color = new Color(0xffffff);

  constructor() {
    const { petalMesh: mesh, petalDummy: dummy } = this;
    mesh.name = 'flower_falling_petals';
    // The instances keep moving, and a bounding volume computed once would not follow them.
    mesh.frustumCulled = false;
    mesh.renderOrder = DRAW_ORDER.petals;
    mesh.instanceMatrix.setUsage(DynamicDrawUsage);
    withoutPicking(mesh);
    // Scale 0 collapses an instance to a point, so slots not yet used draw nothing.
    dummy.scale.setScalar(0);
    dummy.updateMatrix();
    for (let k = 0; k < POOL_SIZE; k += 1) {
      mesh.setMatrixAt(k, dummy.matrix);
      // Also creates `instanceColor`, so that it exists before the first drawing.
      mesh.setColorAt(k, this.color);
    }
  }

  emitFallingPetal({ worldX, worldY, worldZ, color }: EcologyFlower, elapsedSec: number): void {
    if (!this.petalMesh.visible) return;
    // Read before `release` moves the cursor on; the slot number varies speed, lifetime and size.
    const k = this.petalCursor;
    const angle = (7.3 * elapsedSec + 1.9 * k) % (2 * Math.PI);
    const [c, s] = [Math.cos(angle), Math.sin(angle)];
    const petal = this.release(this.color.set(color));
    petal.x = worldX + 0.28 * c;
    petal.y = worldY + 0.12;
    petal.z = worldZ + 0.28 * s;
    petal.vx = 0.42 * c + 0.18;
    // Sinks at 0.18, 0.24 or 0.30 m/s. Slot 2 falls at 0.30 for 2.6 s, which is about 0.78 m.
    petal.vy = -0.18 - 0.06 * (k % 3);
    petal.vz = 0.42 * s - 0.12;
    petal.rotX = angle;
    petal.rotY = 0.5 * angle;
    petal.life = 1.9 + 0.35 * (k % 4);
    petal.scale = 0.85 + 0.18 * (k % 3);
  }

  /** Only the first `count` trees are visible and lose petals. */
  emitCanopyPetals(trees: readonly PeachCanopyAnchor[], count: number, elapsedSec: number): void {
    if (!this.petalMesh.visible) return;
    for (let e = 0; e < count; e += 1) {
      // `count` must not be greater than the number of trees.
      const tree = trees[e]!;
      if (tree.nextEmitAt > elapsedSec) continue;
      // Counted from now and not from the missed time, so a late tree sheds one petal and does not
      // catch up. The pause is 2.8 to 4.6 s, depending on the tree.
      tree.nextEmitAt = elapsedSec + 2.8 + 0.45 * (e % 5);
      const k = this.petalCursor;
      const angle = (3.1 * elapsedSec + 2.17 * e) % (2 * Math.PI);
      const petal = this.release(PEACH_PETAL_COLOR);
      petal.x = tree.x + 1.15 * Math.cos(angle);
      petal.y = tree.y + 0.4 * Math.sin(angle);
      petal.z = tree.z + 1.15 * Math.sin(angle);
      petal.vx = 0.32 * Math.cos(angle) + 0.24;
      petal.vy = -0.34 - 0.06 * (k % 3);
      petal.vz = 0.32 * Math.sin(angle) - 0.14;
      petal.rotX = angle;
      petal.rotY = 0.7 * angle;
      petal.life = 3.2 + 0.4 * (k % 4);
      petal.scale = 1.05 + 0.18 * (k % 3);
    }
  }

  /** Called every frame; allocates nothing. */
  stepFallingPetals(step: number, elapsedSec: number): void {
    const { petalMesh: mesh, petalDummy: dummy } = this;
    let hasMoved = false;
    for (let i = 0; i < POOL_SIZE; i += 1) {
      const petal = this.petals[i]!;
      // Resting slots already have a matrix of scale 0 and need no further work.
      if (!petal.active) continue;
      hasMoved = true;
      petal.age += step;
      // The collapsed matrix is written once, in the step in which the petal ends.
      if (petal.age >= petal.life) {
        petal.active = false;
        dummy.position.set(0, NOWHERE_M, 0);
        dummy.scale.setScalar(0);
      } else {
        // The slot number shifts the phase of the sway, so neighbouring petals do not swing in
        // step.
        petal.x += (petal.vx + 0.35 * Math.sin(2.8 * elapsedSec + i)) * step;
        petal.y = Math.max(0.05, petal.y + petal.vy * step);
        petal.z += (petal.vz + 0.35 * Math.cos(2.4 * elapsedSec + i)) * step;
        petal.rotX += 2.2 * step;
        petal.rotY += 1.8 * step;
        dummy.position.set(petal.x, petal.y, petal.z);
        dummy.rotation.set(petal.rotX, petal.rotY, petal.rotZ);
        dummy.scale.setScalar(petal.scale * sizeAt(petal.age / petal.life));
      }
      dummy.updateMatrix();
      mesh.setMatrixAt(i, dummy.matrix);
    }
    // With no active petal nothing is sent to the graphics card.
    if (hasMoved) mesh.instanceMatrix.needsUpdate = true;
  }

  /** Reuses the next instance, even if its last petal is still falling. */
  private release(color: Color): FallingPetal {
    const k = this.petalCursor;
    this.petalCursor = (k + 1) % POOL_SIZE;
    this.petalMesh.setColorAt(k, color);
    this.petalMesh.instanceColor!.needsUpdate = true;
    const petal = this.petals[k]!;
    // Position, speed, `rotX`, `rotY`, lifetime and scale still hold the values of the slot's last
    // petal. The caller has to set them all before the next step.
    petal.active = true;
    petal.age = 0;
    petal.rotZ = k;
    return petal;
  }
}

/** A petal reaches its full size at once and shrinks during the second half of its fall. */
function sizeAt(share: number): number {
  // Grows during the first 12 percent of its life: a share of 0.06 gives half the size.
  if (share < 0.12) return share / 0.12;
  // Full size up to 0.55, then evenly down: 0.775 gives one half and 1 gives zero.
  return share < 0.55 ? 1 : Math.max(0, 1 - (share - 0.55) / 0.45);
}

/**
 * Called once per slot, as each needs an object of its own that is changed in place.
 */
function restingPetal(): FallingPetal {
  const still = { vx: 0, vy: 0, vz: 0, rotX: 0, rotY: 0, rotZ: 0 };
  return { active: false, x: 0, y: -20, z: 0, ...still, age: 0, life: 1, scale: 1 };
}

/** Curved like a bowl, and narrow at one end. */
function createPetalGeometry(): PlaneGeometry {
  const geometry = new PlaneGeometry(0.18, 0.13, 2, 1);
  const position = geometry.getAttribute('position');
  for (let i = 0; i < position.count; i += 1) {
    const x = position.getX(i);
    // The columns stand at x = -0.09, 0 and 0.09, so the middle is raised to 0.008 and both ends
    // to about 0.0015.
    position.setZ(i, 0.8 * (0.01 - x * x));
    // Applies to the column at 0.09 only, whose half width shrinks from 0.065 to 0.026.
    if (x > 0.06) position.setY(i, 0.4 * position.getY(i));
  }
  geometry.computeVertexNormals();
  return geometry;
}

function createPetalMaterial(): MeshBasicMaterial {
  // A single pass spares the second draw that three.js makes for transparent double-sided
  // materials. Without depth writing, overlapping petals do not cut holes into each other.
  const look = { side: DoubleSide, forceSinglePass: true, transparent: true, depthWrite: false };
  return new MeshBasicMaterial({ ...look, opacity: 0.9 });
}
