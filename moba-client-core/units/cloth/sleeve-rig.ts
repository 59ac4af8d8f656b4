/*
 * Builds a sleeve simulation on a skinned mesh and drives its bones in each update. Creation
 * measures the cloth, adds a grid of bones under the model, binds the mesh to an extended skeleton
 * and lets the cloth settle once. An update carries the top row along with the arm, applies
 * gravity and wind to the other particles, corrects their distances and writes the result to the
 * bones. It reads the arm's pose, so the clip must have written that before.
 */
import { Bone, Group, MathUtils, type Object3D, Skeleton, type SkinnedMesh, Vector3 } from 'three';
import { CLOTH_COLUMNS, ClothGrid, GRAVITY, gridOrientation } from '#client/units/cloth/cloth-grid';
import { type CapePhysicsRig, clothClipOf, STRIKING_CLIPS } from '#client/units/cloth/cloth-rig';
import { measureSleeve, reskinSleeve, SLEEVE_ROWS, type Sleeve } from '#client/units/cloth/sleeve-cut';

/** Strength of the push, strength of the flutter, frequency and damping. */
type Weather = readonly [number, number, number, number];

const CALM: Weather = [0.35, 0.32, 2.2, 0.9];
const FAST: Weather = [8.2, 2, 8.4, 0.91];
const STRIKING: Weather = [4.2, 1.65, 6.6, 0.92];
const WEATHERS: ReadonlyMap<string, Weather> = new Map<string, Weather>([
  ['death', [0, 0, 2.2, 0.82]],
  ['run', FAST],
  ['dash', FAST],
  ['walk', [2.8, 0.95, 4.6, 0.9]],
  ...STRIKING_CLIPS.map((clip) => [clip, STRIKING] as const),
]);

/**
 * Scratch vectors shared by all sleeves. An update sets the two directions before `hang` and
 * `blow` read them.
 */
const BACK = new Vector3();
const SIDE = new Vector3();
const SCRATCH = new Vector3();

/**
 * Makes the wide left sleeve hang and swing, which only a hero beyond our own roster wears. The model must have been
 * made with outstretched arms.
 */
export function createKasayaSleeveRig(model: Object3D): CapePhysicsRig | null {
  // Measuring, the anchors and the binding all read world matrices, including those of the model's
  // parents.
  model.updateWorldMatrix(true, false);
  model.updateMatrixWorld(true);
  const mesh = (model.getObjectsByProperty('isSkinnedMesh', true) as SkinnedMesh[]).find(
    ({ skeleton, geometry }) =>
      skeleton && geometry.hasAttribute('position') && geometry.hasAttribute('skinIndex'),
  );
  if (!mesh?.geometry.hasAttribute('skinWeight')) return null;
  const find = (pattern: RegExp) => mesh.skeleton.bones.find(({ name }) => pattern.test(name));
  const arm = find(/leftarm/i);
  const forearm = find(/leftforearm/i);
  const sleeve = arm && forearm && measureSleeve(model, mesh, { arm, forearm });
  if (!sleeve) return null;
  // If no spine bone is found either, both capsules start and end at the hips and act as spheres.
  const hips = find(/^hips$/i) ?? mesh.skeleton.bones[0]!;
  const chest = find(/spine0?2/i) ?? hips;
  const grid = new ClothGrid({
    restPoints: sleeve.restPoints,
    unit: sleeve.unit,
    capsules: [
      { boneA: chest, boneB: find(/^spine$/i) ?? hips, radiusNorm: 0.098 },
      { boneA: hips, boneB: chest, radiusNorm: 0.104 },
    ],
    jumpNorm: 0.8,
    speedNorm: 0.16,
    settling: { substeps: 16, damping: 0.85 },
  });
  const rig = new SleeveRig(model, mesh, sleeve, grid);
  // The grid has not been laid out yet, so this call places every particle and then runs the 16
  // settling substeps.
  rig.update(0, 0, 'idle');
  return rig;
}

class SleeveRig implements CapePhysicsRig {
  readonly capeVertexCount: number;
  readonly capeBoneCount: number;
  private readonly group = new Group();
  private readonly bones: Bone[];
  private readonly anchors;

  constructor(
    private readonly model: Object3D,
    private readonly mesh: SkinnedMesh,
    private readonly sleeve: Sleeve,
    private readonly grid: ClothGrid,
  ) {
    const { restPoints, arm, forearm, elbowX, unit } = sleeve;
    this.bones = restPoints.map((point, at) => {
      const bone = new Bone();
      bone.name = `KasayaSleeve_r${Math.floor(at / CLOTH_COLUMNS)}_c${at % CLOTH_COLUMNS}`;
      bone.position.copy(point);
      gridOrientation(restPoints, at, bone.quaternion);
      return bone;
    });
    this.group.name = 'CapePhysicsRig_tangseng';
    model.add(this.group.add(...this.bones));
    // `bind` inverts the world matrices of the new bones, so they must be up to date before it
    // runs.
    this.group.updateMatrixWorld(true);
    this.capeVertexCount = sleeve.vertices.length;
    this.capeBoneCount = this.bones.length;
    // Each top point is stored relative to both arm bones, with a blend around the elbow. With a
    // height of 2 and the elbow at x 0.5, the blend runs from 0.39 to 0.61, and a point at 0.48
    // follows the forearm by about 0.37.
    this.anchors = restPoints.slice(0, CLOTH_COLUMNS).map((point) => ({
      offsetA: arm.worldToLocal(model.localToWorld(point.clone())),
      offsetB: forearm.worldToLocal(model.localToWorld(point.clone())),
      weightB: MathUtils.smoothstep(point.x, elbowX - 0.055 * unit, elbowX + 0.055 * unit),
    }));
    this.bind();
  }

  update(dtSec: number, timeSec: number, clipName?: string): void {
    // The group has no parent after `dispose`, which makes later updates do nothing.
    if (!this.group.parent) return;
    const { grid, model, sleeve } = this;
    // Refreshes the forearm and its ancestors, whose world matrices may still be those of the last
    // frame.
    sleeve.forearm.updateWorldMatrix(true, false);
    BACK.set(0, 0, -1).transformDirection(model.matrixWorld);
    SIDE.set(1, 0, 0).transformDirection(model.matrixWorld);
    for (let column = 0; column < CLOTH_COLUMNS; column += 1) {
      const { offsetA, offsetB, weightB } = this.anchors[column]!;
      SCRATCH.copy(offsetB).applyMatrix4(sleeve.forearm.matrixWorld);
      grid.anchors[column]!.copy(offsetA).applyMatrix4(sleeve.arm.matrixWorld).lerp(SCRATCH, weightB);
    }
    grid.beginFrame(model, this.hang);
    const air = WEATHERS.get(clothClipOf(clipName)) ?? CALM;
    grid.divide(dtSec, air[3]);
    for (let step = 0; step < grid.substeps; step += 1) {
      this.blow(air, timeSec);
      // Correcting one distance disturbs its neighbours, so several passes are needed to bring
      // them all close.
      for (let pass = 0; pass < 4; pass += 1) grid.relax();
    }
    grid.pose(this.bones, model);
    this.group.updateMatrixWorld(true);
  }

  dispose(): void {
    if (!this.group.parent) return;
    this.group.removeFromParent();
    this.mesh.skeleton.dispose();
    this.mesh.geometry.dispose();
  }

  /**
   * At rest the new bones move the cloth exactly as the upper arm did, so it does not jump when the rig takes
   * over.
   */
  private bind(): void {
    const { mesh, sleeve } = this;
    const { bones, boneInverses } = mesh.skeleton;
    // A new bone's world matrix times its inverse below cancels out and leaves this arm matrix,
    // whatever the bone's own position.
    const armSkinning = sleeve.arm.matrixWorld.clone().multiply(boneInverses[bones.indexOf(sleeve.arm)]!);
    const inverses = this.bones.map(({ matrixWorld }) => matrixWorld.clone().invert().multiply(armSkinning));
    // Must run while the old skeleton is still bound, because its bone count gives the index of
    // the first new bone.
    mesh.geometry = reskinSleeve(mesh, sleeve);
    const kept = boneInverses.map((inverse) => inverse.clone());
    // Without the explicit bind matrix, three.js would recalculate the inverses and discard those
    // made above.
    mesh.bind(new Skeleton([...bones, ...this.bones], [...kept, ...inverses]), mesh.bindMatrix);
  }

  /**
   * An arrow function keeps `this` when the grid calls it, and needs no new closure per frame.
   */
  private readonly hang = (point: Vector3, index: number): void => {
    const { anchors, scale, size } = this.grid;
    const row = Math.floor(index / CLOTH_COLUMNS);
    const column = index % CLOTH_COLUMNS;
    point.copy(anchors[column]!).addScaledVector(SIDE, 0.015 * size * row);
    // Drops are in model units, hence the scale. A drop of 0.28 at scale 1 puts the rows 0.14 and
    // 0.28 below the anchor.
    point.y -= (this.sleeve.drops[column]! / 2) * scale * row;
  };

  private blow([push, flutter, frequency]: Weather, timeSec: number): void {
    const { grid } = this;
    // Row 0 is skipped because the anchors hold it.
    for (let row = 1; row < SLEEVE_ROWS; row += 1) {
      // Wind acts by half on the middle row and fully on the hem. At scale 1 in a run, the hem is
      // pushed back by 8.2 plus or minus at most 2.
      const reach = (row / 2) * grid.scale;
      for (let column = 0; column < CLOTH_COLUMNS; column += 1) {
        const phase = timeSec * frequency - 0.75 * column - 0.9 * row;
        const wave = 0.7 * Math.sin(phase) + 0.3 * Math.sin(1.6 * phase + 1.1);
        SCRATCH.set(0, GRAVITY * grid.scale, 0)
          .addScaledVector(BACK, (push + wave * flutter) * reach)
          .addScaledVector(SIDE, 0.25 * wave * reach);
        grid.accelerate(row * CLOTH_COLUMNS + column, SCRATCH);
      }
    }
  }
}
