/*
 * Simulates a cape as a grid of cloth points and poses the model's cape bones from it. The top row
 * is fixed to the chest, and the rows below are moved by gravity and by a wind that depends on the
 * playing clip. Each update first places the top row and finds the body's directions, then
 * alternates between wind, a pull on the second row and corrections of the cloth's shape, and
 * finally turns the points into bone poses.
 */
import { type Object3D, type SkinnedMesh, Vector3 } from 'three';
import { CLOTH_COLUMNS, ClothGrid, GRAVITY } from '#client/units/cloth/cloth-grid';
import { type CapePhysicsRig, clothClipOf, STRIKING_CLIPS } from '#client/units/cloth/cloth-rig';

export const CAPE_ROWS = 6;

/** Models with a cape have these bones as children of the chest, rotated as `gridOrientation` defines. */
export function capeBoneName(index: number): string {
  return `Cape_r${Math.floor(index / CLOTH_COLUMNS)}_c${index % CLOTH_COLUMNS}`;
}

/** Null for a model without a cape. */
export function createCapeRig(model: Object3D): CapePhysicsRig | null {
  const names = Array.from({ length: CAPE_ROWS * CLOTH_COLUMNS }, (_, index) => capeBoneName(index));
  const [hips, neck, ...bones] = ['Hips', 'Neck', ...names].map((name) => model.getObjectByName(name));
  // One missing bone is enough to go without a cape. The chest is not searched by name: it is the
  // parent of the first cape bone.
  if (!hips || !neck || !bones.every((bone) => bone !== undefined)) return null;
  const rig = new CapeRig(model, { hips, neck, chest: bones[0]!.parent! }, bones);
  rig.update(0, 0, 'idle');
  return rig;
}

interface Weather {
  push: number;
  flutter: number;
  frequency: number;
  sway: number;
  damping: number;
  /** How strongly the second row is held at the shoulders. */
  hold: number;
}

/**
 * Multiplies push, flutter and sway, but not frequency or damping: a calm push is 1.05 * 1.25 =
 * 1.31.
 */
const IDLE_BREEZE = 1.25;
const CALM = weather([1.05, 0.72, 2.6, 0.38, 0.935], IDLE_BREEZE);
const PROUD = weather([3.2, 1.55, 4.5, 1.05, 0.94], IDLE_BREEZE);
const STRIKING = { ...weather([7.4, 2.9, 8, 2.4, 0.945]), hold: 0.18 };
/**
 * `update` compares with this very object to recognise a fallen hero, so a copy in the map would
 * keep the cape behind the back of someone lying down.
 */
const FALLEN = { ...weather([0.1, 0, 2.6, 0, 0.84]), hold: 0 };
const WEATHERS: ReadonlyMap<string, Weather> = new Map([
  ['death', FALLEN],
  ['dash', weather([22, 4.6, 12.2, 1.9, 0.92])],
  ['run', weather([14.5, 3.5, 9.4, 1.65, 0.93])],
  ['walk', weather([4.6, 1.6, 5.4, 0.85, 0.935])],
  ['victory', PROUD],
  ['taunt', PROUD],
  ...STRIKING_CLIPS.map((clip) => [clip, STRIKING] as const),
]);

function weather(row: readonly [number, number, number, number, number], idleBreeze = 1): Weather {
  const [push, flutter, frequency, sway, damping] = row;
  return {
    push: push * idleBreeze,
    flutter: flutter * idleBreeze,
    frequency,
    sway: sway * idleBreeze,
    damping,
    hold: 0.14,
  };
}

/** Height of the neck as a share of the hero's height. */
const NECK_SHARE = 0.82;
/** How strongly the wind moves each row. */
const ROW_REACH = Array.from(
  { length: CAPE_ROWS },
  (_, row) => 0.18 + 0.82 * (row / (CAPE_ROWS - 1)) ** 1.35,
);

/**
 * Shared by all capes and overwritten in every update, so no value may be kept from one update to
 * the next.
 */
const CHEST = new Vector3();
const HIPS = new Vector3();
const BEHIND_CHEST = new Vector3();
const BEHIND_HIPS = new Vector3();
const BACK = new Vector3();
const WIND = new Vector3();
const LATERAL = new Vector3();
const SCRATCH = new Vector3();

class CapeRig implements CapePhysicsRig {
  readonly capeBoneCount: number;
  private readonly grid: ClothGrid;
  /** The cape's original shape, relative to the chest. */
  private readonly cut: Vector3[];
  private isDisposed = false;

  constructor(
    private readonly model: Object3D,
    private readonly body: Record<'hips' | 'chest' | 'neck', Object3D>,
    private readonly bones: readonly Object3D[],
  ) {
    const inModel = (node: Object3D) => model.worldToLocal(node.getWorldPosition(new Vector3()));
    this.capeBoneCount = bones.length;
    this.cut = bones.map(({ position }) => position.clone());
    // A cape has the size of its wearer, so its top edge gives the depth of the body.
    const unit = inModel(body.neck).y / NECK_SHARE;
    // Taken from the middle of the second row. The sign is dropped because the cape lies on the
    // negative z side.
    const depth = Math.abs(this.cut[CLOTH_COLUMNS + 2]!.z);
    // Radii are shares of `unit`: with a depth of 0.2 and a unit of 2 they are 0.1 for the torso
    // and 0.135 from the hips down to the model's origin.
    this.grid = new ClothGrid({
      restPoints: bones.map(inModel),
      unit,
      capsules: [
        { boneA: body.chest, boneB: body.hips, radiusNorm: depth / unit },
        { boneA: body.hips, boneB: model, radiusNorm: (depth + 0.07) / unit },
      ],
      jumpNorm: 0.9,
      speedNorm: 0.22,
      settling: { substeps: 20, damping: 0.88 },
    });
  }

  /**
   * Counts the vertices of the first skinned mesh whose first joint is a cape bone; their other
   * joints are ignored. Each read goes through all vertices. Without a skinned mesh the result is
   * 0.
   */
  get capeVertexCount(): number {
    const mesh = this.model.getObjectByProperty('isSkinnedMesh', true) as SkinnedMesh | undefined;
    const joints = mesh?.geometry.getAttribute('skinIndex');
    let count = 0;
    for (let at = 0; at < (joints?.count ?? 0); at += 1) {
      if (this.bones.includes(mesh!.skeleton.bones[joints!.getX(at)]!)) count += 1;
    }
    return count;
  }

  update(dtSec: number, timeSec: number, clipName?: string): void {
    if (this.isDisposed) return;
    const { grid, model, body } = this;
    const air = WEATHERS.get(clothClipOf(clipName)) ?? CALM;
    // Must come first: the anchors, the directions and the floor are all read from world matrices
    // of this frame.
    body.chest.updateWorldMatrix(true, false);
    this.findDirections();
    for (let column = 0; column < CLOTH_COLUMNS; column += 1) this.asCut(grid.anchors[column]!, column);
    grid.beginFrame(model, this.asCut);
    grid.divide(dtSec, air.damping);
    const floor = model.matrixWorld.elements[13]! + 0.045 * grid.size;
    for (let step = 0; step < grid.substeps; step += 1) {
      this.blow(air, timeSec);
      // Pulls the second row towards its cut shape in every substep, so the effect adds up: at
      // 0.14, five substeps alone would leave 0.86 ** 5 = 0.47 of a deviation.
      for (let at = CLOTH_COLUMNS; at < 2 * CLOTH_COLUMNS; at += 1) {
        this.asCut(SCRATCH, at);
        grid.points[at]!.lerp(SCRATCH, air.hold);
      }
      // Relaxing can draw points back into the body or the ground, so both steps alternate, and
      // clearing comes last.
      for (let pass = 0; pass < 5; pass += 1) {
        grid.relax();
        this.keepClear(air !== FALLEN, floor);
      }
    }
    grid.pose(this.bones, body.chest);
  }

  dispose(): void {
    this.isDisposed = true;
  }

  /**
   * An arrow function, because the grid receives it as a callback and it needs `this`.
   */
  private readonly asCut = (point: Vector3, index: number): void => {
    point.copy(this.cut[index]!).applyMatrix4(this.body.chest.matrixWorld);
  };

  private findDirections(): void {
    const { chest, hips } = this.body;
    CHEST.setFromMatrixPosition(chest.matrixWorld);
    HIPS.setFromMatrixPosition(hips.matrixWorld);
    BEHIND_CHEST.set(0, 0, -1).transformDirection(chest.matrixWorld);
    BEHIND_HIPS.set(0, 0, -1).transformDirection(hips.matrixWorld);
    // If the hips point too steeply up or down, the model's back is used, and failing that a fixed
    // direction, so `BACK` always stays horizontal with length 1.
    if (!level(BACK.copy(BEHIND_HIPS))) {
      if (!level(BACK.set(0, 0, -1).transformDirection(this.model.matrixWorld))) BACK.set(0, 0, -1);
    }
    if (!level(WIND.lerpVectors(BEHIND_HIPS, BEHIND_CHEST, 0.4))) WIND.copy(BACK);
    LATERAL.set(-WIND.z, 0, WIND.x);
  }

  private blow({ push, flutter, frequency, sway }: Weather, timeSec: number): void {
    const { grid } = this;
    // Two waves of unrelated frequency keep the wind from repeating noticeably. The factor stays
    // between 0.54 and 1.1.
    const gust = 0.82 + 0.18 * Math.sin(1.15 * timeSec) + 0.1 * Math.sin(2.35 * timeSec + 0.7);
    for (let row = 1; row < CAPE_ROWS; row += 1) {
      const reach = ROW_REACH[row]! * grid.scale;
      for (let column = 0; column < CLOTH_COLUMNS; column += 1) {
        const across = (column - 2) / 2;
        // The phase lags further behind with each row, so waves run down the cape. `across` is 0
        // in column 2 and shifts the phase sideways.
        const phase = timeSec * frequency - 0.95 * row + 1.45 * across;
        const flap = 0.66 * Math.sin(phase) + 0.34 * Math.sin(1.71 * phase + 1.3);
        const swing = sway * Math.sin(0.64 * frequency * timeSec - 0.72 * row + 1.1 * across);
        // Pushes the columns apart from the middle, more so further down: at `across` 1 it is 0.14
        // in the second row and 0.29 in the last.
        const spread = 0.35 * across * (0.28 + (0.55 * row) / (CAPE_ROWS - 1));
        SCRATCH.set(0, GRAVITY * grid.scale, 0)
          .addScaledVector(WIND, (push * gust + flap * flutter) * reach)
          .addScaledVector(LATERAL, (swing + spread) * reach);
        grid.accelerate(row * CLOTH_COLUMNS + column, SCRATCH);
      }
    }
  }

  /** Keeps the cape above the ground, and behind a hero who stands. */
  private keepClear(isUpright: boolean, floor: number): void {
    const { points, size } = this.grid;
    for (let at = CLOTH_COLUMNS; at < points.length; at += 1) {
      const point = points[at]!;
      if (isUpright) {
        const isTop = at < 2 * CLOTH_COLUMNS;
        const normal = isTop ? BEHIND_CHEST : BACK;
        // The second row is measured from the chest, the others from the hips. With a size of 2
        // the least distances are 0.09, then 0.129 for the third row and 0.116 below it. A
        // second-row point only 0.05 behind the chest is moved by 0.04.
        const least = size * (isTop ? 0.045 : 0.068 * (at < 3 * CLOTH_COLUMNS ? 0.95 : 0.85));
        const short = least - SCRATCH.subVectors(point, isTop ? CHEST : HIPS).dot(normal);
        if (short > 0) point.addScaledVector(normal, short);
      }
      // Checked after the push, which can lead downwards when the chest is tilted.
      if (point.y < floor) point.y = floor;
    }
  }
}

/** Makes a direction horizontal, unless it is too steep for that. */
function level(direction: Vector3): boolean {
  // A direction of length 1 fails when its horizontal part is at most about 0.14 long, roughly 82
  // degrees of slope. It is then left flattened but not normalized, so callers have to replace it.
  direction.y = 0;
  if (direction.lengthSq() <= 0.02) return false;
  direction.normalize();
  return true;
}
