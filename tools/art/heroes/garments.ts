import { MathUtils, Vector3 } from 'three';
import { CAPE_ROWS, capeBoneName } from '#client/units/cloth/cape-rig';
import { CLOTH_COLUMNS, gridOrientation } from '#client/units/cloth/cloth-grid';
import type { Paint } from '../modelling/atlas';
import { scatter } from '../modelling/fabrics';
import type { Weights } from '../modelling/sculpt';
import {
  ball,
  block,
  cos,
  crystal,
  hoop,
  lathe,
  mirrored,
  plate,
  type Ring,
  range,
  sin,
  spline,
  strand,
  type Triple,
} from '../modelling/shapes';
import type { Figure } from './figure';

const { lerp } = MathUtils;

export interface WrapCut {
  /** Heights; a list is spread from the front to the back. */
  top: number | readonly number[];
  bottom: number | readonly number[];
  lift?: number;
  /** The layer stays open up to this angle on both sides of the front, in degrees. */
  gap?: number;
  rows?: number;
}

/**
 * A layer around the trunk, such as a shirt, a bodice, a cuirass or a belt. Its texture runs from front to
 * back, or from back to front if it is closed.
 */
export function addWrap(f: Figure, paint: Paint, { top, bottom, lift = 0, gap, rows = 10 }: WrapCut): void {
  const at = (u: number, v: number) => {
    const angle = gap === undefined ? 360 * u - 180 : lerp(gap, 360 - gap, u);
    const behind = Math.min(1, Math.abs(angle > 180 ? 360 - angle : angle) / 180);
    const y = lerp(spline([top].flat(), behind), spline([bottom].flat(), behind), v);
    return f.trunkAt(angle, y, v <= 0 || v >= 1 ? 0.5 * lift : lift);
  };
  f.onTrunk(() => f.add({ at, columns: 24, rows, uv: mirrored(2) }, paint));
}

export function addShirt(f: Figure, paint: Paint): void {
  addWrap(f, paint, { top: 1.535, bottom: 0.87, rows: 16 });
}

/** A strap on the trunk, through points given by angle and height. */
export function addStrap(
  f: Figure,
  paint: Paint,
  {
    line,
    width,
    lift = 0.008,
  }: { line: readonly (readonly [number, number])[]; width: number; lift?: number },
): void {
  const points = range(13).map((k) =>
    f.trunkAt(
      spline(
        line.map(([angle]) => angle),
        k / 12,
      ),
      spline(
        line.map(([, y]) => y),
        k / 12,
      ),
      lift,
    ),
  );
  const facing = ({ x, y, z }: Vector3) => new Vector3(0.6 * x, Math.max(0, y - 1.42), z);
  f.onTrunk(() =>
    f.add(strand(points, { widths: [width], flat: 0.22, facing, columns: 4, rows: 12 }), paint),
  );
}

/** Lapels that cross left over right. */
export function addLapels(f: Figure, paint: Paint, width = 0.022): void {
  addStrap(f, paint, {
    line: [
      [180, 1.53],
      [85, 1.52],
      [28, 1.46],
      [-4, 1.36],
      [-36, 1.25],
      [-62, 1.14],
    ],
    width,
    lift: 0.014,
  });
  addStrap(f, paint, {
    line: [
      [-180, 1.53],
      [-85, 1.52],
      [-28, 1.46],
      [4, 1.36],
    ],
    width,
  });
}

/** A collar around the neck, open at the front. */
export function addCollar(
  f: Figure,
  paint: Paint,
  { height, flare, lining = paint }: { height: number; flare: number; lining?: Paint },
): void {
  const gap = 26 + 320 * flare;
  const neck = f.neck + 0.02;
  const rings: Ring[] = [
    [1.51 + height, neck + flare, neck + flare, -0.02 - 0.3 * flare],
    [1.515 + 0.5 * height, neck + 0.01 + 0.4 * flare, neck + 0.01 + 0.4 * flare, -0.015],
    [1.495, neck + 0.04, neck + 0.022, -0.008],
  ];
  f.on('Spine2', () =>
    f.add(lathe(rings, { arc: [gap, 360 - gap], top: (u) => 0.5 * Math.abs(2 * u - 1) ** 3 }), paint, {
      lining,
    }),
  );
}

/** A broad belt with a clasp, under a sash in the team's colour. */
export function addBelt(f: Figure, belt: Paint, clasp: Paint, size = 1): void {
  addWrap(f, belt, { top: 1.19, bottom: [1.02, 1.05, 1.05], lift: 0.03, rows: 4 });
  addWrap(f, f.sash, { top: 1.135, bottom: 1.085, lift: 0.042, rows: 3 });
  f.onTrunk(() =>
    f.within({ at: f.trunkAt(0, 1.11, 0.042), scale: size }, () => {
      f.add(plate([0.012, 0.046, 0.054, 0.036, 0], 0.115, 0.022, 4), clasp);
      f.add(crystal(0.019, 0.026, 0.014), f.glow, { at: [0, 0.004, 0.022] });
    }),
  );
}

export interface SkirtCut {
  /** Height of the hem, and its distance from the hips in metres. */
  hem: number;
  flare: number;
  /** Layers that lie over others have a higher number. */
  layer?: number;
  arc?: readonly [number, number];
  pleats?: number;
  /** Lengths as shares of the full one, from the edge to the middle of the piece. */
  lengths?: readonly number[];
  lining?: Paint;
}

/** A skirt, a coat's tails, an apron or a plate that hangs from the belt. */
export function addSkirt(f: Figure, paint: Paint, cut: SkirtCut): void {
  const { hem, flare, layer = 0, arc = [0, 360], pleats = 0, lengths = [1], lining } = cut;
  const { hips, waist } = f.build;
  // Short columns are cut near the hem, so that the texture above keeps its proportions.
  const lateness = MathUtils.clamp(0.75 / (1 - Math.min(...lengths)), 1, 5);
  const columns = pleats > 0 ? 4 * pleats : 2 * Math.max(2, Math.round((arc[1] - arc[0]) / 36));
  const at = (u: number, v: number) => {
    const short = 1 - spline(lengths, MathUtils.clamp(1 - Math.abs(2 * u - 1), 0, 1));
    const y = lerp(1.09, hem, v - short * v ** lateness);
    const down = (1.09 - y) / (1.09 - hem);
    const swell = 1 - Math.exp((y - 1.09) / 0.07);
    const off =
      0.014 +
      0.011 * layer +
      flare * down +
      0.02 * down * (1.09 - hem) * (pleats > 0 ? cos(360 * pleats * u) : 0);
    const girth = lerp(0.6 * waist + 0.4 * hips, 1.1 * hips, swell);
    const angle = lerp(arc[0], arc[1], u);
    return new Vector3((girth + off) * sin(angle), y, (0.78 * girth + off) * cos(angle));
  };
  f.hem = Math.min(f.hem, hem);
  f.onSkirt(() => f.add({ at, columns, rows: hem < 0.6 ? 9 : 6, uv: mirrored(2) }, paint, { lining }));
}

/** The two loose ends of the sash, hanging from the belt. */
export function addSashEnds(f: Figure, angle: number, flare: number): void {
  for (const [turn, hem] of [
    [0, 0.42],
    [15, 0.55],
  ] as const) {
    addSkirt(f, f.sash, {
      hem,
      flare: flare * (1.09 - hem),
      layer: 4,
      arc: [angle + turn - 6.5, angle + turn + 6.5],
      lengths: [0.92, 1],
      lining: f.sash,
    });
  }
}

const ARM: readonly Ring[] = [
  [0.046, 0.004],
  [0.022, 0.044],
  [-0.045, 0.064],
  [-0.12, 0.05],
  [-0.19, 0.051, 0.059, 0.004],
  [-0.28, 0.038],
  [-0.36, 0.047],
  [-0.46, 0.034],
  [-0.56, 0.026],
];

/** The left arm, bare or in a tight sleeve. */
export function addArm(f: Figure, paint: Paint): void {
  f.onArm(() => f.add(lathe(ARM, { columns: 10, rows: 16 }), paint));
}

/** A sleeve that ends at `length` along the arm, where it hangs down by `drape`. */
export function addSleeve(
  f: Figure,
  paint: Paint,
  { length, drape, lining }: { length: number; drape: number; lining: Paint },
): void {
  const rings = range(5).map((k): Ring => {
    const hang = drape * (k / 4) ** 2;
    return [lerp(-0.04, -length, k / 4), 0.067 + 0.14 * hang, 0.067 + 0.6 * hang, -0.52 * hang];
  });
  const relief = (u: number, v: number) => 0.006 * v * cos(1440 * u);
  f.onArm(() =>
    f.add(lathe([[0.046, 0.004], [0.022, 0.05], ...rings], { columns: 16, rows: 9, relief }), paint, {
      lining,
    }),
  );
}

export function addBracer(f: Figure, paint: Paint, flare = 0.012): void {
  const rings: Ring[] = [
    [-0.27, 0.052 + flare],
    [-0.37, 0.055],
    [-0.47, 0.042],
    [-0.555, 0.039],
  ];
  f.onArm(() =>
    f.add(
      lathe(rings, { arc: [-90, 270], columns: 10, rows: 4, top: (u) => 0.3 * Math.abs(2 * u - 1) ** 0.7 }),
      paint,
      { lining: paint },
    ),
  );
}

/** A relaxed hand, or one with straight fingers if the game will close them around a weapon. */
export function addHand(f: Figure, paint: Paint): void {
  const size = 0.35 + 0.7 * f.build.limbs;
  f.onHand(() =>
    f.within({ scale: [size, 0.45 + 0.55 * size, size] }, () => {
      f.add(
        lathe(
          [
            [0.005, 0.02, 0.026],
            [-0.04, 0.019, 0.038],
            [-0.085, 0.015, 0.041],
            [-0.104, 0.004, 0.034],
          ],
          { columns: 8, rows: 4 },
        ),
        paint,
      );
      for (const [k, length] of [0.168, 0.186, 0.192, 0.182].entries()) {
        const z = 0.02 * (k - 1.5);
        const curl = f.isHandGripping ? 0 : 0.05 - 0.011 * k;
        const finger: Triple[] = [
          [0, -0.085, z],
          [-0.002 - 0.2 * curl, -0.14, 1.08 * z],
          [-0.012 - curl, 0.4 * curl - length, 1.15 * z],
        ];
        f.add(
          strand(finger, { widths: [0.012, 0.0115, 0.011, 0.0105, 0.0095, 0.003], columns: 4, rows: 6 }),
          paint,
        );
      }
      const thumb: Triple[] = [
        [-0.004, -0.02, 0.018],
        [-0.012, -0.058, 0.05],
        [-0.02, -0.108, 0.06],
      ];
      f.add(
        strand(thumb, {
          widths: [0.017, 0.015, 0.012, 0.011, 0.003],
          facing: [1, 0, 0],
          columns: 4,
          rows: 4,
        }),
        paint,
      );
    }),
  );
}

/** `bag` is how wide they are above the knee. */
export function addTrousers(f: Figure, paint: Paint, bag = 0): void {
  const rings: Ring[] = [
    [1.03, 0.06],
    [0.92, 0.084, 0.092],
    [0.76, 0.076 + 0.6 * bag],
    [0.58, 0.055 + bag],
    [0.46, 0.053 + 0.7 * bag],
    [0.36, 0.046],
  ];
  const relief = (u: number, v: number) => 0.22 * bag * sin(180 * v) * cos(1080 * u + 200 * v);
  f.both(() => f.onLeg(() => f.add(lathe(rings, { rows: 8, relief }), paint)));
}

/** Boots that rise to a point in front of the knee, with upturned toes. */
export function addBoots(f: Figure, shaft: Paint, shoe: Paint, top = 0.56): void {
  const rings: Ring[] = [
    [top, 0.068, 0.074, 0.006],
    [0.39, 0.062, 0.068, -0.006],
    [0.24, 0.046, 0.05, -0.004],
    [0.14, 0.039, 0.045],
    [0.06, 0.044, 0.056],
  ];
  const sole: Triple[] = [
    [0, 0.045, -0.068],
    [0, 0.052, -0.03],
    [0, 0.046, 0.05],
    [0, 0.028, 0.12],
    [0, 0.036, 0.175],
    [0, 0.07, 0.205],
  ];
  const foot = strand(sole, {
    widths: [0, 0.046, 0.044, 0.036, 0.02, 0],
    facing: [0, 1, 0],
    columns: 8,
    rows: 10,
  });
  f.both(() =>
    f.onLeg(() => {
      f.add(lathe(rings, { columns: 10, rows: 6, top: (u) => 0.16 * Math.abs(2 * u - 1) ** 0.7 }), shaft);
      f.on('LeftFoot', () =>
        f.add({ ...foot, at: (u, v) => foot.at(u, v).max(new Vector3(-1, 0, -1)) }, shoe),
      );
    }),
  );
}

export function addKneeGuards(f: Figure, paint: Paint): void {
  f.both(() =>
    f.onLeg(() =>
      f.add(plate([0, 0.05, 0.06, 0.04, 0.004], 0.19, 0.04, 4), paint, {
        at: [0, 0.55, 0.062],
        lining: paint,
      }),
    ),
  );
}

export interface PauldronCut {
  size: number;
  lames: number;
  /** Texture of the rim and of the horns that rise from it. */
  trim: Paint;
  horns?: number;
}

/** Overlapping plates on the left shoulder. */
export function addPauldron(f: Figure, paint: Paint, { size, lames, trim, horns = 0 }: PauldronCut): void {
  const place = { at: [f.build.shoulders + 0.012, 1.462, 0], turn: [0, 0, 14], scale: size } as const;
  f.on(
    () => ({ LeftArm: 0.6, Spine2: 0.4 }),
    () =>
      f.within(place, () => {
        const dome: Ring[] = [
          [0.085, 0.002],
          [0.07, 0.052, 0.056],
          [0.025, 0.088, 0.092],
          [-0.025, 0.104, 0.1],
        ];
        f.add(lathe(dome, { arc: [-90, 270], rows: 5 }), paint, { lining: trim });
        for (const k of range(lames)) {
          const rings: Ring[] = [
            [0.01, 0.084],
            [-0.03, 0.097],
            [-0.068, 0.112, 0.1],
          ];
          const lame = lathe(rings, {
            arc: [-15, 195],
            columns: 8,
            rows: 2,
            hem: (u) => 1 - 0.3 * Math.abs(2 * u - 1),
          });
          f.add(lame, paint, {
            at: [0.014 * (k + 1), -0.018 - 0.042 * k, 0],
            scale: 1 - 0.07 * k,
            turn: [0, 0, 8],
            lining: trim,
          });
        }
        for (const k of range(horns)) {
          const z = 0.05 * (k - (horns - 1) / 2);
          const sweep: Triple[] = [
            [0.02, 0.07, z],
            [0.09, 0.055, 1.1 * z],
            [0.145, 0.07, 1.3 * z],
            [0.175, 0.125 - Math.abs(z), 1.4 * z],
          ];
          f.add(strand(sweep, { widths: [0.012, 0.026, 0.016, 0], flat: 0.6, columns: 4, rows: 6 }), trim);
        }
        f.add(ball(0.028, 0.028, 0.012, 8), trim, { at: [0.012, 0.022, 0.09] });
        f.add(crystal(0.015, 0.019, 0.012), f.glow, { at: [0.012, 0.022, 0.101] });
      }),
  );
}

/** A short cape over the shoulders, with a pointed hem. */
export function addMantle(f: Figure, paint: Paint, lining: Paint, reach = 0.08): void {
  const { shoulders, chest, bust = 0 } = f.build;
  const rings: Ring[] = [
    [1.545, 0.36 * chest, 0.38 * chest, -0.012],
    [1.53, 0.68 * shoulders, 0.6 * chest, -0.008],
    [1.505, shoulders + 0.5 * reach, 0.76 * chest + 0.3 * bust],
    [1.44, shoulders + 0.95 * reach, 0.84 * chest + 0.8 * bust, 0.006],
    [1.36, shoulders + 1.15 * reach, 0.86 * chest + bust, 0.008],
  ];
  const at = (u: number, v: number) => {
    const point = lathe(rings, { hem: (w) => 1 - 0.22 * Math.abs(sin(1440 * w)) }).at(u, v);
    // The points over the shoulders curve upwards.
    return point.setY(point.y + 0.09 * v ** 3 * sin(360 * u) ** 4);
  };
  f.on('Spine2', () => f.add({ at, columns: 32, rows: 5, uv: mirrored(16) }, paint, { lining }));
}

/** A ruff of fur round the neck. */
export function addFurCollar(f: Figure, fur: Paint, size: number): void {
  f.on('Spine2', () => {
    for (const k of range(26)) {
      const angle = 24 + (312 * k) / 25;
      const root = f.trunkAt(angle, k % 2 === 0 ? 1.515 : 1.485, 0.012);
      const out = new Vector3(sin(angle), 0, cos(angle)).multiplyScalar(size * (0.85 + 0.4 * scatter(k)));
      const tuft = [
        root,
        root
          .clone()
          .addScaledVector(out, 0.5)
          .setY(root.y + 0.02),
        root
          .clone()
          .add(out)
          .setY(root.y - (k % 2 === 0 ? 0 : 0.05)),
      ];
      f.add(
        strand(tuft, { widths: [0.025, 0.38 * size, 0], flat: 0.8, facing: [0, 1, 0], columns: 4, rows: 4 }),
        fur,
      );
    }
  });
}

/** Hangs from the shoulders on bones that the game's cloth simulation moves. */
export function addCape(
  f: Figure,
  paint: Paint,
  { hem, width, lining }: { hem: number; width: number; lining: Paint },
): void {
  const { shoulders, chest } = f.build;
  const drape = (u: number, v: number) => {
    const across = 1 - 2 * u;
    const back = spline(
      [
        0.64 * chest + 0.05,
        0.72 * chest + 0.07,
        0.72 * chest + 0.095,
        0.72 * chest + 0.12,
        0.72 * chest + 0.14,
        0.72 * chest + 0.17,
      ],
      v,
    );
    return new Vector3(
      across * lerp(0.8 * shoulders, width, v ** 0.7),
      lerp(1.535 - 0.03 * across * across, hem, v),
      -back * (1 - 0.34 * across * across),
    );
  };
  const last = { row: CAPE_ROWS - 1, column: CLOTH_COLUMNS - 1 };
  const joints = range(CAPE_ROWS * CLOTH_COLUMNS).map((k) =>
    f.joint(
      capeBoneName(k),
      'Spine2',
      drape((k % CLOTH_COLUMNS) / last.column, Math.floor(k / CLOTH_COLUMNS) / last.row),
    ),
  );
  for (const [k, joint] of joints.entries())
    gridOrientation(
      joints.map(({ position }) => position),
      k,
      joint.rotation,
    );
  const rigging = (_: Vector3, u: number, v: number): Weights => {
    const share = (k: number) =>
      Math.max(0, 1 - Math.abs(u * last.column - (k % CLOTH_COLUMNS))) *
      Math.max(0, 1 - Math.abs(v * last.row - Math.floor(k / CLOTH_COLUMNS)));
    return Object.fromEntries(joints.map(({ name }, k) => [name, share(k)]));
  };
  const at = (u: number, v: number) =>
    drape(u, v).add(
      new Vector3(
        0,
        0.035 * v ** 4 * Math.abs(sin(720 * u)),
        -0.022 * Math.sqrt(Math.abs(v)) * cos(1440 * u),
      ),
    );
  f.on(rigging, () => f.add({ at, columns: 16, rows: 10, uv: mirrored(2) }, paint, { lining }));
}

/** A ribbon that flutters on its own bones. */
export function addRibbon(
  f: Figure,
  paint: Paint,
  ribbon: { name: string; parent: string; line: readonly Triple[]; width: number; facing?: Triple },
): void {
  const { name, width, facing = [0.5, 0.2, -1] } = ribbon;
  f.onChain({ ...ribbon, name: `Scarf_${name}` }, () =>
    f.add(
      strand(ribbon.line, {
        widths: [0.5 * width, width, width, 1.1 * width, 1.25 * width, 1.3 * width],
        flat: 0.08,
        facing,
        columns: 4,
        rows: 14,
      }),
      paint,
    ),
  );
}

/** A ring of jade on a cord from the belt, with a tassel under it. */
export function addPendant(f: Figure, jade: Paint, angle: number, flare: number): void {
  const reach = f.build.hips * (1.1 - 0.24 * cos(angle) ** 2) + 0.075;
  f.onSkirt(() =>
    f.within({ at: [reach * sin(angle), 0.88, reach * cos(angle)], turn: [-60 * flare, angle, 0] }, () => {
      f.add(
        strand(
          [
            [0, 0.2, -0.045],
            [0, 0.12, -0.005],
            [0, 0.03, 0],
          ],
          { widths: [0.004], columns: 3, rows: 4 },
        ),
        f.sash,
      );
      f.add(hoop(0.03, 0.012, 12), jade);
      f.add(
        lathe(
          [
            [-0.04, 0.004],
            [-0.06, 0.012],
            [-0.2, 0.019],
            [-0.205, 0],
          ],
          { columns: 6, rows: 3 },
        ),
        f.sash,
        { at: [0, 0, 0.004] },
      );
    }),
  );
}

export function addPouch(f: Figure, paint: Paint, angle: number): void {
  f.on('Hips', () =>
    f.add(block(0.045, 0.052, 0.028), paint, { at: f.trunkAt(angle, 1.02, 0.075), turn: [-10, angle, 0] }),
  );
}

/** Shapes something that is strapped to the left fist and faces +z. */
export function asShield(f: Figure, shape: () => void): void {
  f.onHand(() => f.within({ at: [0, -0.2, 0], turn: [90, 0, 0] }, shape));
}
