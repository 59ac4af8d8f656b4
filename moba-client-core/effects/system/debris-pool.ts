/*
 * Simulates flying fragments and draws them as instances of one mesh. A caller takes a piece,
 * fills in its motion, and every update then moves it, bounces it off its ground height and writes
 * its matrix into the piece's slot. The mesh is visible only while a piece lives, which lets idle
 * pools skip their update. The module's scratch objects are shared by all pools, so their contents
 * must be used before the next piece is computed.
 */
import {
  type BufferGeometry,
  Color,
  DynamicDrawUsage,
  InstancedMesh,
  type Material,
  Matrix4,
  Object3D,
  Vector3,
} from 'three';
import { type Lifetime, ordered } from '#client/effects/system/effect-pool';
import { compileLater } from '#client/render/shader-prewarm';

/** One flying fragment. In scene metres, seconds and radians. */
export class DebrisPiece implements Lifetime {
  readonly position = new Vector3();
  readonly velocity = new Vector3();
  readonly rotation = new Vector3();
  readonly spin = new Vector3();
  readonly scale = new Vector3();
  groundY = 0;
  age = 0;
  life = 0;
}

const GRAVITY = 17.5;
/**
 * Above this downward speed in metres per second a piece bounces. The other values are the shares
 * of vertical speed, level speed and spin that survive: landing at 5 sends it up at 1.4.
 */
const BOUNCE = { above: 0.72, up: 0.28, level: 0.52, spin: 0.48 };
const FRICTION = 8.5;
/** It shrinks during this last share of its lifetime. */
const SHRINKING = 0.26;
/**
 * Scaling to zero collapses an instance to a point, so dead slots can stay in the draw call
 * without showing.
 */
const HIDDEN = new Matrix4().makeScale(0, 0, 0);
const POSE = new Object3D();
const TINT = new Color();

/** All fragments of one material, drawn in one call. When all are in use, a new one replaces the oldest. */
export class DebrisPool {
  readonly mesh: InstancedMesh;
  private readonly items: DebrisPiece[];
  private readonly restHalfY: number;
  private cursor = 0;

  constructor(plan: {
    name: string;
    geometry: BufferGeometry;
    material: Material;
    count: number;
    restHalfY: number;
  }) {
    const mesh = ordered(new InstancedMesh(plan.geometry, plan.material, plan.count), 16);
    mesh.name = plan.name;
    mesh.instanceMatrix.setUsage(DynamicDrawUsage);
    mesh.castShadow = mesh.receiveShadow = true;
    // Culling is off because the pieces fly far from the mesh's own origin.
    mesh.frustumCulled = mesh.visible = false;
    compileLater(mesh);
    // The first setColorAt creates instanceColor, which take relies on being there.
    mesh.setColorAt(0, TINT);
    for (let slot = 0; slot < plan.count; slot += 1) mesh.setMatrixAt(slot, HIDDEN);
    this.mesh = mesh;
    this.restHalfY = plan.restHalfY;
    this.items = Array.from({ length: plan.count }, () => new DebrisPiece());
  }

  /** The caller must set every field except the age. */
  take(colorHex: number): DebrisPiece {
    const { mesh, cursor } = this;
    const piece = this.items[cursor]!;
    piece.age = 0;
    mesh.setColorAt(cursor, TINT.setHex(colorHex));
    mesh.instanceColor!.needsUpdate = mesh.visible = true;
    // Slots are used in a circle, so with three pieces the fourth take gets slot 0 again, whether
    // or not its piece is still alive.
    this.cursor = (cursor + 1) % this.items.length;
    return piece;
  }

  /** Allocates nothing. */
  update(dtSec: number): void {
    const { mesh, items } = this;
    if (!mesh.visible) return;
    // Lowered first and raised again by any living piece. The pass in which the last one dies
    // still hides its slot, and later updates return early.
    mesh.visible = false;
    for (let slot = 0; slot < items.length; slot += 1) {
      const piece = items[slot]!;
      piece.age += dtSec;
      const isAlive = piece.age < piece.life;
      mesh.setMatrixAt(slot, isAlive ? this.tumble(piece, dtSec) : HIDDEN);
      mesh.visible ||= isAlive;
    }
    mesh.instanceMatrix.needsUpdate = true;
  }

  clear(): void {
    // With a life of 0 no piece counts as alive, so the update that follows hides them all at
    // once.
    for (const piece of this.items) piece.life = 0;
    this.update(0);
  }

  private tumble(piece: DebrisPiece, dtSec: number): Matrix4 {
    const { position, velocity, rotation, spin, scale } = piece;
    velocity.y -= GRAVITY * dtSec;
    position.addScaledVector(velocity, dtSec);
    // The height at which the centre rests, from the scaled half height. The piece's rotation is
    // not taken into account.
    const restY = piece.groundY + this.restHalfY * scale.y;
    if (position.y <= restY) {
      const bounces = Math.abs(velocity.y) > BOUNCE.above;
      // Clamped because a long frame would otherwise reverse the motion: at 0.2 s, 1 - 8.5 * 0.2
      // is -0.7.
      const sliding = Math.max(0, 1 - FRICTION * dtSec);
      // Must be read before the velocity is scaled below, where setY then replaces the vertical
      // part.
      const rebound = bounces ? -BOUNCE.up * velocity.y : 0;
      position.y = restY;
      velocity.multiplyScalar(bounces ? BOUNCE.level : sliding).setY(rebound);
      spin.multiplyScalar(bounces ? BOUNCE.spin : sliding);
    }
    POSE.position.copy(position);
    POSE.rotation.setFromVector3(rotation.addScaledVector(spin, dtSec));
    // Full size until 74% of the life has passed, then linear: at 87% the factor is 0.13 / 0.26 =
    // 0.5. The floor of 0.01 keeps the matrix invertible. Only living pieces get here, so life is
    // above 0.
    POSE.scale
      .copy(scale)
      .multiplyScalar(Math.max(0.01, Math.min(1, (1 - piece.age / piece.life) / SHRINKING)));
    POSE.updateMatrix();
    return POSE.matrix;
  }
}
