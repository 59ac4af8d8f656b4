/*
 * Builds and animates one ring: sixteen instanced halberds, the bands, a shock ring and dust, all
 * under one group. The owner places it with `moveTo`, which samples the terrain, and then calls
 * `animate` in each frame. What is shown follows from the age of the wall, while `dissolve` starts
 * a second clock that fades it out. Once `animate` returns false, the owner has to call `dispose`.
 */
import { Euler, Group, InstancedMesh, Matrix4, Mesh, Quaternion, Vector3 } from 'three';
import { coreToScene } from '#client/platform/scene-coordinates';
import { terrainElevationAtCore } from '#client/platform/terrain-height';
import { RingWallBands } from '#client/units/ring-walls/ring-wall-bands';
import {
  createRingWallMaterials,
  type RingWallMaterials,
  type RingWallShapes,
} from '#client/units/ring-walls/ring-wall-parts';
import { clamp } from '#core/kernel/geometry';

const HALBERDS = 16;
/**
 * Radians, about 8 degrees. Combined with the turn by `-angleOf(k)`, the negative sign tips the
 * upper end away from the centre.
 */
const LEAN = -0.14;
/**
 * The last halberd, k = 15, starts at 15 * 0.15 / 16 = 0.14 s and lands at 0.24 s.
 */
const DROP = { fromM: 6, sec: 0.1, spreadSec: 0.15 };
const RISE_AWAY_M = 1.2;
const DISSOLVE_SEC = 0.4;

export interface RingWallSize {
  innerM: number;
  centreM: number;
}

/**
 * Scratch objects shared by all walls and overwritten for each halberd, so nothing may keep a
 * reference to them.
 */
const PLACE = new Matrix4();
const POINT = new Vector3();
const WHOLE = new Vector3(1, 1, 1);
const NOTHING = new Vector3(0, 0, 0);

/**
 * One arena that a skill has created: halberds fall from the sky one after the other, a curtain rises between
 * them, and dust spreads from the centre. It disappears when `dissolve` is called.
 */
export class RingWallVisual {
  readonly group = new Group();
  /** In the time of the unit visuals. */
  expiresAt = 0;
  /**
   * Not reset by `moveTo`, so a wall that moves does not replay its fall.
   */
  private ageSec = 0;
  /** Seconds since it began to dissolve, or null. */
  private dissolveSec: number | null = null;
  private halberdsRest = false;
  /**
   * Ground height under each halberd. Absolute, because the group itself stays at height 0.
   */
  private readonly footing = new Float32Array(HALBERDS);
  private readonly leans = Array.from({ length: HALBERDS }, (_, k) =>
    new Quaternion().setFromEuler(new Euler(0, -angleOf(k), LEAN)),
  );
  /**
   * Separate for each wall, because opacity follows its age. The shapes are shared and belong to
   * the caller, so `dispose` leaves them alone.
   */
  private readonly materials: RingWallMaterials = createRingWallMaterials();
  private readonly halberds: readonly InstancedMesh[];
  private readonly bands: RingWallBands;
  private readonly shockRing: Mesh;
  private readonly dust: Mesh;

  constructor(
    id: number,
    shapes: RingWallShapes,
    private readonly size: RingWallSize,
    isHostile: boolean,
  ) {
    this.group.name = `yangjian_arena_${id}`;
    const { shaft, blades, shockRing, dust } = this.materials;
    const shafts = new InstancedMesh(shapes.shaft, shaft, HALBERDS);
    shafts.castShadow = true;
    this.halberds = [shafts, new InstancedMesh(shapes.blades, blades, HALBERDS)];
    // The culling bounds don't follow rewritten instance matrices, so halberds could vanish while
    // still in view.
    for (const mesh of this.halberds) mesh.frustumCulled = false;
    this.bands = new RingWallBands(size.innerM, size.centreM, isHostile);
    this.shockRing = new Mesh(shapes.shockRing, shockRing);
    this.dust = new Mesh(shapes.dust, dust);
    this.group.add(...this.halberds, ...this.bands.meshes, this.shockRing, this.dust);
    // At age 0 no halberd has started, so all get scale zero and none shows before the first
    // frame.
    this.animate(0);
  }

  /** In map units. */
  moveTo(x: number, y: number): void {
    const { position } = this.group;
    const place = coreToScene(x, y);
    if (position.x === place.x && position.z === place.z) return;
    position.set(place.x, 0, place.z);
    this.bands.fit(x, y);
    const ground = terrainElevationAtCore(x, y);
    this.shockRing.position.y = ground + 0.08;
    this.dust.position.y = ground + 0.05;
    const reach = 100 * this.size.centreM;
    for (let k = 0; k < HALBERDS; k += 1) {
      const angle = angleOf(k);
      // Map y runs against scene z, hence the minus here and the plus in `placeHalberds`. With
      // equal signs, halberds would take the ground height of the mirrored spot.
      this.footing[k] = terrainElevationAtCore(x + reach * Math.cos(angle), y - reach * Math.sin(angle));
    }
    // Halberds that have landed must be placed once more, on the new ground.
    this.halberdsRest = false;
  }

  /** Further calls have no effect. */
  dissolve(): void {
    // `RingWalls.update` calls this in every frame after the end, so a running clock must not
    // return to 0.
    this.dissolveSec ??= 0;
    this.halberdsRest = false;
  }

  /** Returns false when the wall is gone. Allocates nothing. */
  animate(dtSec: number): boolean {
    this.ageSec += dtSec;
    if (this.dissolveSec !== null) this.dissolveSec += dtSec;
    const gone = Math.min(1, (this.dissolveSec ?? 0) / DISSOLVE_SEC);
    if (!this.halberdsRest) this.placeHalberds(gone);

    const { ageSec, materials, size } = this;
    const { uTime, uRisen, uPresence } = this.bands.uniforms;
    materials.shaft.opacity = 1 - gone;
    materials.blades.opacity = 1 - gone;
    uPresence.value = 1 - gone;
    // Starts at 0.1 s and is complete at 0.3 s; at 0.2 s it is 0.5. It never reaches zero.
    uRisen.value = clamp((ageSec - 0.1) / 0.2, 0.01, 1);
    uTime.value = ageSec;

    // Fast at first, then slowing: at 0.225 s half the time has passed, but 1 - 0.5² = 75% of the
    // way to `innerM` is covered.
    const swept = Math.min(1, ageSec / 0.45);
    this.shockRing.visible = swept < 1;
    this.shockRing.scale.setScalar(0.4 + (size.innerM - 0.4) * (1 - (1 - swept) ** 2));
    materials.shockRing.opacity = 0.85 * (1 - swept);
    const settled = Math.min(1, ageSec / 0.5);
    this.dust.visible = settled < 1;
    this.dust.scale.setScalar(0.6 + 0.8 * size.innerM * settled);
    materials.dust.opacity = 0.38 * (1 - settled);
    return gone < 1;
  }

  dispose(): void {
    this.group.removeFromParent();
    this.bands.dispose();
    for (const mesh of this.halberds) mesh.dispose();
    for (const material of Object.values(this.materials)) material.dispose();
  }

  private placeHalberds(gone: number): void {
    const { centreM } = this.size;
    const isDissolving = this.dissolveSec !== null;
    let falling = 0;
    for (let k = 0; k < HALBERDS; k += 1) {
      // Below 0 it still waits and is hidden by zero scale, from 1 on it stands. At 0.1 s, k = 8
      // (start 0.075 s) has 0.25, so it hangs 6 * 0.75 = 4.5 m up.
      const fallen = (this.ageSec - (k * DROP.spreadSec) / HALBERDS) / DROP.sec;
      if (fallen < 1) falling += 1;
      const height = isDissolving ? gone * RISE_AWAY_M : DROP.fromM * (1 - clamp(fallen, 0, 1));
      const angle = angleOf(k);
      POINT.set(Math.cos(angle) * centreM, this.footing[k]! + height, Math.sin(angle) * centreM);
      PLACE.compose(POINT, this.leans[k]!, fallen > 0 ? WHOLE : NOTHING);
      for (const mesh of this.halberds) mesh.setMatrixAt(k, PLACE);
    }
    for (const mesh of this.halberds) mesh.instanceMatrix.needsUpdate = true;
    this.halberdsRest = falling === 0 && !isDissolving;
  }
}

function angleOf(k: number): number {
  return (k / HALBERDS) * Math.PI * 2;
}
