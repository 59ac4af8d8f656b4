import { CatmullRomCurve3, MathUtils, type Vector3 } from 'three';
import { SIDE_CLOTH_MATERIAL } from '#client/units/skins/hero-skin-material';
import { fabric, lacquer, plain, silk } from '../modelling/fabrics';
import { handOver, type Rigging, Sculpt } from '../modelling/sculpt';
import { cos, onRings, type Ring, range, sin, type Triple, vector } from '../modelling/shapes';

/**
 * Half widths in metres, and factors for limbs, hands and head. All heroes have their joints at the same
 * heights, so they can share poses.
 */
export interface Build {
  shoulders: number;
  chest: number;
  waist: number;
  hips: number;
  limbs: number;
  head: number;
  bust?: number;
}

export const LITHE: Build = {
  shoulders: 0.195,
  chest: 0.165,
  waist: 0.118,
  hips: 0.145,
  limbs: 1,
  head: 1.13,
};
export const GRACEFUL: Build = {
  shoulders: 0.16,
  chest: 0.13,
  waist: 0.088,
  hips: 0.148,
  limbs: 0.84,
  head: 1.14,
  bust: 0.036,
};
export const STRONG: Build = {
  shoulders: 0.23,
  chest: 0.2,
  waist: 0.135,
  hips: 0.158,
  limbs: 1.2,
  head: 1.12,
};
export const MASSIVE: Build = {
  shoulders: 0.3,
  chest: 0.265,
  waist: 0.21,
  hips: 0.205,
  limbs: 1.6,
  head: 1.14,
};

/** Heights and lengths of a hero of the common size, in metres. */
export const BODY = {
  height: 1.85,
  hips: 1.02,
  shoulder: 1.45,
  thigh: 0.98,
  knee: 0.55,
  ankle: 0.09,
  upperArm: 0.29,
  forearm: 0.26,
  /** Angle between the arms and the body at rest, in degrees. */
  armSpread: 42,
} as const;

export const SKIRT_BONES = 8;
export const GLOW_MATERIAL = 'glow';

/** A hero under construction: its skeleton, and the frames and bone weights for its parts. */
export class Figure extends Sculpt {
  readonly glow = plain(lacquer('#fff'), GLOW_MATERIAL);
  /** Coloured by team in a battle. */
  readonly sash = fabric({
    of: silk('#e4e4e4'),
    cm: [6, 50],
    trim: silk('#fff'),
    fade: '#9a9aa4',
    pattern: 'lattice',
    borders: [4, 0.8],
    folds: 1,
    size: 128,
    material: SIDE_CLOTH_MATERIAL,
  });
  /** Height of the longest skirt's hem; the legs push the skirt aside. */
  hem: number = BODY.hips;
  private readonly trunk: Ring[];

  constructor(
    readonly build: Build,
    private readonly gripsWithLeft: boolean,
  ) {
    super();
    const { shoulders, chest, waist, hips } = build;
    this.trunk = [
      [1.535, this.neck + 0.007, this.neck + 0.007, -0.008],
      [1.495, 0.64 * shoulders, Math.max(0.45 * chest, this.neck + 0.022), -0.008],
      [1.445, 0.98 * shoulders, 0.58 * chest, -0.005],
      [1.35, chest, 0.72 * chest, 0.008],
      [1.25, 0.5 * (chest + waist), 0.37 * (chest + waist), 0.008],
      [1.14, waist, 0.8 * waist, 0.008],
      [1.05, 0.5 * (waist + hips), 0.38 * (waist + hips), 0.002],
      [0.96, hips, 0.74 * hips, -0.004],
      [0.87, 0.6 * hips, 0.4 * hips, 0],
    ];
    this.raiseSkeleton();
  }

  /** Radius of the neck. */
  get neck(): number {
    return 0.012 + 0.034 * this.build.limbs;
  }

  /** Whether the game will close this hand around a weapon. */
  get isHandGripping(): boolean {
    return this.isMirrored || this.gripsWithLeft;
  }

  /** A point on the skin of the trunk, at an angle from the front and a height. */
  trunkAt(angle: number, y: number, lift = 0): Vector3 {
    const { trunk } = this;
    const k = MathUtils.clamp(
      trunk.findLastIndex(([height]) => height >= y),
      0,
      trunk.length - 2,
    );
    const down = (k + MathUtils.inverseLerp(trunk[k]![0], trunk[k + 1]![0], y)) / (trunk.length - 1);
    const point = onRings(trunk, angle, down, lift);
    const bust = Math.exp(-(((y - 1.335) / 0.055) ** 2) - ((Math.abs(point.x) - 0.052) / 0.062) ** 2);
    if (cos(angle) > 0) point.z += (this.build.bust ?? 0) * bust * Math.sqrt(cos(angle));
    point.y += lift * MathUtils.smoothstep(y, 1.42, 1.5);
    return point;
  }

  onTrunk(shape: () => void): void {
    this.on(
      ({ y }) =>
        handOver(y, 'Hips', [
          [1.12, 'Spine', 0.07],
          [1.27, 'Spine2', 0.08],
        ]),
      shape,
    );
  }

  /**
   * The left arm hangs from the origin along -y, with its outer side at +x. It has the thickness of a slim
   * hero's arm.
   */
  onArm(shape: () => void): void {
    const rigging: Rigging = ({ y }) =>
      handOver(-y, 'Spine2', [
        [-0.035, 'LeftArm', 0.05],
        [BODY.upperArm, 'LeftForeArm', 0.05],
      ]);
    const { limbs } = this.build;
    this.atShoulder(() => this.on(rigging, () => this.within({ scale: [limbs, 1, limbs] }, shape)));
  }

  /** The left wrist is at the origin; the fingers point down, the thumb forwards. */
  onHand(shape: () => void): void {
    this.atShoulder(() =>
      this.within({ at: [0, -BODY.upperArm - BODY.forearm, 0] }, () => this.on('LeftHand', shape)),
    );
  }

  /** The left foot stands on the origin. */
  onLeg(shape: () => void): void {
    const rigging: Rigging = ({ y }) =>
      handOver(y, 'LeftFoot', [
        [0.125, 'LeftLeg', 0.035],
        [BODY.knee, 'LeftUpLeg', 0.055],
        [BODY.thigh, 'Hips', 0.07],
      ]);
    const girth = 0.2 + 0.8 * this.build.limbs;
    this.within({ at: [this.legX, 0, 0], scale: [girth, 1, girth] }, () => this.on(rigging, shape));
  }

  /** The origin is the centre of the head. */
  onHead(shape: () => void): void {
    const { head } = this.build;
    this.within({ at: [0, 1.556 + 0.125 * head, 0.012], scale: head }, () => this.on('Head', shape));
  }

  /**
   * Whatever hangs from the belt follows the two nearest chains of the skirt, each with a joint at the knees.
   */
  onSkirt(shape: () => void): void {
    this.on(({ x, y, z }) => {
      const turn = MathUtils.euclideanModulo(Math.atan2(x, z) / (2 * Math.PI), 1) * SKIRT_BONES;
      const bone = Math.floor(turn);
      const free = 1 - MathUtils.smoothstep(y, 0.94, 1.08);
      const low = 1 - MathUtils.smoothstep(y, BODY.knee - 0.17, BODY.knee + 0.05);
      const shares = [1 - (turn - bone), turn - bone].flatMap((share, k) => [
        [`Skirt${(bone + k) % SKIRT_BONES}`, free * share * (1 - low)],
        [`Hem${(bone + k) % SKIRT_BONES}`, free * share * low],
      ]);
      return { Hips: 1 - free, ...Object.fromEntries(shares) };
    }, shape);
  }

  /**
   * Creates three bones along a line, which the game lets sway. Each vertex follows the nearest part of the
   * line.
   */
  onChain(
    chain: { name: `${'Plume' | 'Scarf'}_${string}`; parent: string; line: readonly Triple[] },
    shape: () => void,
  ): void {
    const { name, parent, line } = chain;
    const marks = new CatmullRomCurve3(line.map(vector)).getSpacedPoints(24);
    const bones = range(3).map((k) => `${name}_${k + 1}`);
    for (const [k, bone] of bones.entries())
      this.joint(bone, bones[k - 1] ?? parent, marks[2 + 7 * k]!, marks[9 + 7 * k]);
    this.on((point) => {
      const distances = marks.map((mark) => mark.distanceTo(point));
      return handOver(
        distances.indexOf(Math.min(...distances)),
        parent,
        bones.map((bone, k) => [2.5 + 7 * k, bone, 2.5 + k]),
      );
    }, shape);
  }

  /** Parts that float around a hero have a bone of their own. */
  afloat(name: string, centre: Triple, shape: () => void): void {
    const bone = `Plume_${name}_1`;
    this.joint(bone, 'Spine2', centre);
    this.within({ at: centre }, () => this.on(bone, shape));
  }

  private get legX(): number {
    return 0.56 * this.build.hips;
  }

  private atShoulder(shape: () => void): void {
    this.within({ at: [this.build.shoulders, BODY.shoulder, 0], turn: [0, 0, BODY.armSpread] }, shape);
  }

  private raiseSkeleton(): void {
    const wrist = -BODY.upperArm - BODY.forearm;
    this.joint('Hips', null, [0, BODY.hips, 0]);
    this.joint('Spine', 'Hips', [0, 1.12, 0]);
    this.joint('Spine2', 'Spine', [0, 1.27, 0]);
    this.joint('Neck', 'Spine2', [0, 1.51, -0.01]);
    this.joint('Head', 'Neck', [0, 1.6, 0]);
    this.both(() => {
      this.atShoulder(() => {
        this.joint('LeftArm', 'Spine2', [0, 0, 0]);
        this.joint('LeftForeArm', 'LeftArm', [0, -BODY.upperArm, 0]);
        this.joint('LeftHand', 'LeftForeArm', [0, wrist, 0], [0, wrist - 1, 0]);
      });
      this.joint('LeftUpLeg', 'Hips', [this.legX, BODY.thigh, 0]);
      this.joint('LeftLeg', 'LeftUpLeg', [this.legX, BODY.knee, 0]);
      this.joint('LeftFoot', 'LeftLeg', [this.legX, BODY.ankle, 0]);
    });
    for (const k of range(SKIRT_BONES)) {
      const angle = (360 * k) / SKIRT_BONES;
      const out = (reach: number, y: number): Triple => [reach * sin(angle), y, 0.77 * reach * cos(angle)];
      this.joint(`Skirt${k}`, 'Hips', out(0.85 * this.build.hips, BODY.hips));
      this.joint(`Hem${k}`, `Skirt${k}`, out(this.build.hips + 0.12, BODY.knee));
    }
  }
}
