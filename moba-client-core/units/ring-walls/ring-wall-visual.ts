import { Euler, Group, InstancedMesh, Matrix4, Mesh, Quaternion, Vector3 } from 'three';
import {
  buildRipple,
  createRingWallMaterials,
  type RingWallMaterials,
  type RingWallShapes,
} from '#client/units/ring-walls/ring-wall-parts';
import { clamp } from '#core/kernel/geometry';

const HALBERDS = 16;
const LEAN = -0.14;
const DROP = { fromM: 6, sec: 0.1, spreadSec: 0.15 };
const RISE_AWAY_M = 1.2;
export const DISSOLVE_SEC = 0.4;

interface RingWallSize {
  innerM: number;
  centreM: number;
}

const PLACE = new Matrix4();
const POINT = new Vector3();
const TURN = new Quaternion();
const WHOLE = new Vector3(1, 1, 1);
const NOTHING = new Vector3(0, 0, 0);

/**
 * One arena that a skill has raised: halberds fall from the sky in turn, a curtain rises between them, and dust sweeps
 * out from the centre. It dissolves when told to.
 */
export class RingWallVisual {
  readonly group = new Group();
  expiresAt = 0;
  private ageSec = 0;
  /** Seconds into the dissolve; null while it stands. */
  private dissolveSec: number | null = null;
  private halberdsRest = false;
  private readonly leans: readonly Quaternion[];
  private readonly materials: RingWallMaterials;
  private readonly halberds: readonly [shafts: InstancedMesh, blades: InstancedMesh];
  private readonly curtain: Mesh;
  private readonly ripple: Mesh;
  private readonly shockRing: Mesh;
  private readonly dust: Mesh;

  constructor(
    id: number,
    shapes: RingWallShapes,
    private readonly size: RingWallSize,
    isHostile: boolean,
  ) {
    const { innerM, centreM } = size;
    this.group.name = `yangjian_arena_${id}`;
    this.materials = createRingWallMaterials(isHostile);
    const { shaft, blades, curtain, ripple, shockRing, dust } = this.materials;
    this.leans = Array.from({ length: HALBERDS }, (_, k) =>
      new Quaternion().setFromEuler(new Euler(0, -angleOf(k), LEAN)),
    );
    this.halberds = [
      new InstancedMesh(shapes.shaft, shaft, HALBERDS),
      new InstancedMesh(shapes.blades, blades, HALBERDS),
    ];
    this.halberds[0].castShadow = true;
    this.curtain = new Mesh(shapes.curtain, curtain);
    this.ripple = new Mesh(buildRipple(Math.max(0.2, innerM - 0.12), centreM + 0.25), ripple);
    this.shockRing = new Mesh(shapes.shockRing, shockRing);
    this.dust = new Mesh(shapes.dust, dust);
    this.ripple.position.y = 0.06;
    this.shockRing.position.y = 0.08;
    this.dust.position.y = 0.05;
    for (const mesh of this.halberds) mesh.frustumCulled = false;
    this.group.add(...this.halberds, this.curtain, this.ripple, this.shockRing, this.dust);
    this.animate(0);
  }

  /** A second call does not start the dissolve anew. */
  dissolve(): void {
    this.dissolveSec ??= 0;
    this.halberdsRest = false;
  }

  /** False once it is gone. Allocates nothing. */
  animate(dtSec: number): boolean {
    this.ageSec += dtSec;
    if (this.dissolveSec !== null) this.dissolveSec += dtSec;
    const gone = Math.min(1, (this.dissolveSec ?? 0) / DISSOLVE_SEC);
    const presence = 1 - gone;
    if (!this.halberdsRest) this.placeHalberds(gone);

    const { ageSec, materials, size } = this;
    materials.shaft.opacity = presence;
    materials.blades.opacity = presence;
    const risen = clamp((ageSec - 0.1) / 0.2, 0.01, 1);
    this.curtain.scale.set(size.centreM, risen, size.centreM);
    materials.curtain.opacity = 0.16 * presence;

    const swept = Math.min(1, ageSec / 0.45);
    this.shockRing.visible = swept < 1;
    this.shockRing.scale.setScalar(0.4 + (size.innerM - 0.4) * (1 - (1 - swept) ** 2));
    materials.shockRing.opacity = 0.85 * (1 - swept);
    const settled = Math.min(1, ageSec / 0.5);
    this.dust.visible = settled < 1;
    this.dust.scale.setScalar(0.6 + 0.8 * size.innerM * settled);
    materials.dust.opacity = 0.38 * (1 - settled);

    materials.ripple.opacity = (0.18 + 0.06 * Math.sin(3.2 * ageSec)) * presence;
    this.ripple.rotation.y += 0.25 * dtSec;
    return gone < 1;
  }

  dispose(): void {
    this.group.removeFromParent();
    this.ripple.geometry.dispose();
    for (const mesh of this.halberds) mesh.dispose();
    for (const material of Object.values(this.materials)) material.dispose();
  }

  private placeHalberds(gone: number): void {
    const { centreM } = this.size;
    const isDissolving = this.dissolveSec !== null;
    let falling = 0;
    for (let k = 0; k < HALBERDS; k += 1) {
      const fallen = (this.ageSec - (k * DROP.spreadSec) / HALBERDS) / DROP.sec;
      if (fallen < 1) falling += 1;
      const height = isDissolving ? gone * RISE_AWAY_M : DROP.fromM * (1 - clamp(fallen, 0, 1));
      const angle = angleOf(k);
      POINT.set(Math.cos(angle) * centreM, height, Math.sin(angle) * centreM);
      PLACE.compose(POINT, this.leans[k] ?? TURN, fallen > 0 ? WHOLE : NOTHING);
      for (const mesh of this.halberds) mesh.setMatrixAt(k, PLACE);
    }
    for (const mesh of this.halberds) mesh.instanceMatrix.needsUpdate = true;
    this.halberdsRest = falling === 0 && !isDissolving;
  }
}

function angleOf(k: number): number {
  return (k / HALBERDS) * Math.PI * 2;
}
