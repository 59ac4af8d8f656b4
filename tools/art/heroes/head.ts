/*
 * Builds heads and hair for the figure from lathes and strands, in metres around the centre of the
 * head. The head comes first and yields the skin texture; hair, beard, ties and bands are then
 * laid over it. Nearly all hair is placed through one egg-shaped scalp function, slightly larger
 * than the skull, which turns angles and a lift into points. Short pieces follow the head rigidly,
 * whereas long hair, ponytails and ribbons get chains of bones that start at the head. Shapes made
 * within `both` are described for the left side, +x, and repeated on the right.
 */
import { MathUtils, Vector3 } from 'three';
import type { Paint } from '../modelling/atlas';
import { plain, scatter } from '../modelling/fabrics';
import { handOver } from '../modelling/sculpt';
import {
  ball,
  cos,
  lathe,
  mirrored,
  onRings,
  type Ring,
  range,
  sin,
  spline,
  strand,
  type Triple,
} from '../modelling/shapes';
import { complexion, FACE_VIEW, type Face, facePaint } from './face';
import type { Figure } from './figure';
import { addRibbon } from './garments';

/** Adds head, ears and neck. Returns the texture of the hero's bare skin. */
export function addHead(f: Figure, face: Face): Paint {
  const skin = plain(complexion(face));
  const { jaw } = face;
  // Rings run from crown to chin as height, half width, half depth and forward shift. The zero
  // radii close both ends. `jaw` widens only the rings below the centre: at -0.098 the half width
  // grows from 0.046 to 0.066 as `jaw` goes from 0 to 1.
  const rings: Ring[] = [
    [0.125, 0, 0, -0.008],
    [0.095, 0.064, 0.074, -0.007],
    [0.04, 0.087, 0.098, -0.004],
    [-0.005, 0.087, 0.095, -0.003],
    [-0.04, 0.082 + 0.003 * jaw, 0.091, 0.002],
    [-0.07, 0.068 + 0.012 * jaw, 0.08, 0.01],
    [-0.098, 0.046 + 0.02 * jaw, 0.061, 0.023],
    [-0.118, 0.022 + 0.02 * jaw, 0.036, 0.042],
    [-0.125, 0, 0, 0.056],
  ];
  const at = (u: number, v: number) => {
    // Most columns are used for the face.
    const t = 2 * u - 1;
    // The seam at u = 0 and 1 lies at the back and u = 0.5 faces forwards. At t = 0.5 the angle is
    // just 40 degrees, so the middle half of the columns covers 80 degrees of the face.
    const angle = 180 * (0.26 * t + 0.74 * t * t * t);
    const point = onRings(rings, angle, v);
    // The nose: it grows from just above the centre to about 0.047 below it, then ends abruptly by
    // 0.062. The exponential below keeps it narrow around x = 0.
    const ridge =
      MathUtils.smoothstep(-point.y, -0.005, 0.048) * (1 - MathUtils.smoothstep(-point.y, 0.046, 0.062));
    if (cos(angle) > 0)
      point.z += (0.014 + 0.007 * jaw) * ridge * Math.exp(-((point.x / (0.01 + 0.004 * jaw)) ** 2));
    return point;
  };
  // A narrow jaw makes the face shorter.
  const length = Math.min(1, 0.88 + 0.25 * jaw);
  // Only the half below the centre shrinks, so brow and crown stay put. `length` is 0.88 for a jaw
  // of 0 and reaches 1 at 0.48.
  const shortened = (u: number, v: number) => {
    const point = at(u, v);
    return point.setY(point.y < 0 ? point.y * length : point.y);
  };
  // The face is projected flat from the front. Beyond about 97 degrees x shrinks again and would
  // repeat the face on the back of the head, so those columns are pinned to the texture's edge.
  // Dividing y by `length` undoes the shortening, which keeps the painted features in step with
  // the shape.
  const uv = (u: number, _v: number, { x, y }: Vector3): [number, number] => [
    Math.abs(u - 0.5) > 0.385 ? Math.round(u) : 0.5 + (500 * x) / FACE_VIEW.halfWidth,
    MathUtils.clamp(0.5 - (500 * (y < 0 ? y / length : y)) / FACE_VIEW.halfHeight, 0, 1),
  ];
  f.onHead(() => {
    f.add({ at: shortened, uv, columns: 30, rows: 28 }, facePaint(face));
    f.both(() =>
      f.add(ball(0.008, 0.025, 0.015, 6), skin, { at: [0.088, -0.022, -0.008], turn: [-12, -25, -10] }),
    );
  });
  const girth = f.neck;
  // The neck is built in the hero's own coordinates, outside `onHead`, because its weights pass
  // from the chest to the head. Both ends are hidden: 1.49 lies below the trunk's top ring at
  // 1.535, and 1.65 lies inside the head, whose unshortened chin is at 1.556 for every head size.
  f.on(
    ({ y }) =>
      handOver(y, 'Spine2', [
        [1.555, 'Neck', 0.02],
        [1.6, 'Head', 0.025],
      ]),
    () =>
      f.add(
        lathe(
          [
            [1.65, girth],
            [1.56, 0.95 * girth],
            [1.49, girth],
          ],
          { columns: 12 },
        ),
        skin,
        { at: [0, 0, -0.008] },
      ),
  );
  return skin;
}

/**
 * Degrees around the head from the face, degrees down from the crown, and distance from the hair in metres.
 */
export type ScalpPoint = readonly [round: number, down: number, lift?: number];

/**
 * Both formulas give 1 at 90 degrees, so they join without a step. At 150 degrees the girth is
 * still 0.775, where a sphere would have 0.5. A negative `down` gives NaN, as it raises a negative
 * sine to a fractional power.
 */
export function scalp([round, down, lift = 0]: ScalpPoint): Vector3 {
  // Below the temples, hair hangs straight down.
  const girth = down > 90 ? 1 - 0.45 * (1 - sin(down)) : sin(down) ** 0.9;
  return new Vector3(
    (0.098 + lift) * girth * sin(round),
    (0.138 + lift) * cos(down),
    (0.113 + lift) * girth * cos(round) - 0.008,
  );
}

/**
 * Dropping the downward part makes locks below the centre face sideways instead of towards the
 * ground.
 */
const outward = (point: Vector3) => point.clone().setY(Math.max(0, point.y));

/** This and everything below is shaped inside `onHead`. */
export function addLock(
  f: Figure,
  hair: Paint,
  line: readonly (ScalpPoint | Vector3)[],
  width: number,
): void {
  // Scalp points keep a lock close to the head; vectors let it leave the scalp and hang freely.
  const points = line.map((point) => (point instanceof Vector3 ? point : scalp(point)));
  const widths = [0.6 * width, 1.1 * width, 1.05 * width, 0.65 * width, 0];
  f.add(strand(points, { widths, flat: 0.42, facing: outward, columns: 4, rows: 8 }), hair);
}

/** The hair that lies close to the skull. */
export function addScalp(f: Figure, hair: Paint): void {
  // Degrees down from the crown at which the hair ends, spread from the forehead to the nape; 104
  // belongs to the side, at 90 degrees.
  const hairline = [58, 60, 66, 80, 104, 124, 136, 138, 138];
  const at = (u: number, v: number) => {
    const round = 360 * u - 180;
    // The minimum of 0.01 keeps the first row from collapsing into a single point. The negative
    // lift acts mostly on the last rows and turns the edge in towards the skin.
    return scalp([
      round,
      Math.max(0.01, v * spline(hairline, Math.min(1, Math.abs(round) / 180))),
      -0.012 * v ** 8,
    ]);
  };
  f.add({ at, columns: 24, rows: 7, uv: mirrored(6) }, hair);
}

/**
 * The keys are the choices for `fringe` in `HairCut`, so a new entry here becomes available there
 * by itself.
 */
const FRINGES = {
  /** Curtains from a parting in the middle. */
  parted(f: Figure, hair: Paint) {
    f.both(() => {
      addLock(
        f,
        hair,
        [
          [2, 30],
          [10, 48, 0.014],
          [32, 68, 0.012],
          [54, 96, 0.004],
        ],
        0.024,
      );
      addLock(
        f,
        hair,
        [
          [8, 18],
          [32, 40, 0.014],
          [56, 68, 0.014],
          [72, 104, 0.006],
        ],
        0.028,
      );
      addLock(
        f,
        hair,
        [
          [20, 8],
          [70, 32, 0.01],
          [92, 62, 0.012],
          [108, 100, 0.006],
        ],
        0.032,
      );
    });
  },
  /** Long bangs blown to one side. */
  swept(f: Figure, hair: Paint) {
    // The roots lie between 34 and 2 degrees on the left, while the tips fan out from 11 to -73
    // degrees. The two locks after the loop cover the left temple, and nothing here is mirrored.
    for (const [k, end] of [78, 84, 76, 88, 100].entries()) {
      const round = 24 - 21 * k;
      addLock(
        f,
        hair,
        [
          [34 - 8 * k, 22],
          [round + 10, 44, 0.018],
          [round, 64, 0.017],
          [round - 13, end, 0.002],
        ],
        0.026,
      );
    }
    addLock(
      f,
      hair,
      [
        [40, 22],
        [52, 48, 0.016],
        [60, 74, 0.012],
        [60, 104, 0.002],
      ],
      0.026,
    );
    addLock(
      f,
      hair,
      [
        [50, 14],
        [84, 42, 0.014],
        [92, 70, 0.014],
        [96, 100, 0.012],
      ],
      0.03,
    );
  },
};

export interface HairCut {
  fringe: keyof typeof FRINGES;
  /** Length of the strands in front of the ears, measured from the centre of the head. */
  sidelocks?: number;
}

export function addHair(f: Figure, hair: Paint, { fringe, sidelocks }: HairCut): void {
  addScalp(f, hair);
  FRINGES[fringe](f, hair);
  f.both(() => {
    // These locks end lower than the hairline of `addScalp`, so they cover its edge at the sides
    // and back.
    for (const round of [88, 112, 138, 166]) {
      addLock(
        f,
        hair,
        [
          [round, 8],
          [round, 48, 0.014],
          [round + 4, 92, 0.018],
          [round + 6, 105 + 0.2 * round, 0.012],
        ],
        0.03,
      );
    }
  });
  // Both a missing length and 0 mean no sidelocks.
  if (!sidelocks) return;
  const fall = [new Vector3(0.09, -0.5 * sidelocks, 0.052), new Vector3(0.075, -sidelocks, 0.085)];
  f.both(() => addLock(f, hair, [[62, 52], [68, 84, 0.008], ...fall], 0.016));
}

/** Spiky hair, blown backwards. */
export function addSpikes(
  f: Figure,
  hair: Paint,
  length: number,
  rings: readonly (readonly [down: number, from: number, count: number])[],
): void {
  for (const [down, from, count] of rings) {
    for (const k of range(count)) {
      // `from` keeps an arc free on both sides of the face, and each spike stands in the middle of
      // its slice. With `from` 40 and `count` 7, the spikes run from 60 to 300 degrees in steps of
      // 40.
      const round = from + ((360 - 2 * from) * (k + 0.5)) / count;
      const reach = length * (0.75 + 0.5 * scatter(k + down));
      // The lift grows evenly but the bend with the square of `share`, so a spike leaves the scalp
      // almost straight and has a quarter of its bend halfway along.
      const blown = (share: number) =>
        scalp([round, down, 0.65 * share * reach]).add(
          new Vector3(0, 0.25, -0.8).multiplyScalar(reach * share * share),
        );
      f.add(
        strand([scalp([round, down, -0.02]), blown(0.5), blown(1)], {
          widths: [0.036, 0.026, 0],
          flat: 0.7,
          facing: [0.1, 1, 0.3],
          columns: 4,
          rows: 4,
        }),
        hair,
      );
    }
  }
}

/** Hair that falls freely down the back. */
export function addLongHair(f: Figure, hair: Paint, length: number, spread = 0.13): void {
  const line: Triple[] = [
    [0, 0.02, -0.12],
    [0, -0.2, -0.16],
    [0, -length, -0.19],
  ];
  // The line only places the bones. `onChain` leaves the first stretch with the head, so the roots
  // stay on the scalp while the lengths sway.
  f.onChain({ name: 'Scarf_hair', parent: 'Head', line }, () => {
    for (const k of range(7)) {
      const across = k / 3 - 1;
      const round = 180 - 72 * across;
      // Outer strands are shorter and odd ones lose another tenth, which gives a ragged hem. Below
      // an `end` of about 0.22 the points of `fall` no longer descend in order and the strand
      // folds back.
      const end = length * (1 - 0.22 * across * across - 0.1 * (k % 2));
      const back = -0.175 + 0.04 * across * across;
      const fall = [
        new Vector3(0.8 * spread * across, -0.2, back + 0.02),
        new Vector3(spread * across, -0.35 * (end + 0.4), back - 0.01),
        new Vector3(0.8 * spread * across, -end, back - 0.02),
      ];
      const points = [scalp([round, 30]), scalp([round, 80, 0.008]), ...fall];
      f.add(
        strand(points, {
          widths: [0.02, 0.04, 0.04, 0.036, 0],
          flat: 0.45,
          facing: [across, 0, -1],
          columns: 4,
          rows: 10,
        }),
        hair,
      );
    }
  });
}

/** A tail of hair tied high on the head. */
export function addPonytail(f: Figure, hair: Paint, tie: Paint, length: number): void {
  const line: Triple[] = [
    [0, 0.11, -0.07],
    [0, 0.19, -0.14],
    [0, 0.12, -0.23],
    [0, -0.4 * length, -0.245],
    [0, -length, -0.25],
  ];
  f.add(
    lathe(
      [
        [0.03, 0.034],
        [0, 0.027],
        [-0.03, 0.036],
      ],
      { columns: 8 },
    ),
    tie,
    { at: [0, 0.138, -0.088], turn: [-36, 0, 0] },
  );
  f.onChain({ name: 'Scarf_tail', parent: 'Head', line }, () => {
    for (const k of range(5)) {
      // All five strands share one root and spread around the line, 72 degrees apart and wider
      // with each point. Tips end up to 0.2 higher than -`length`; if `length` is under a third of
      // a metre, the last tip rises above the point before it.
      const points = line.map(
        ([, y, z], n): Triple => [
          0.016 * n * sin(72 * k),
          y + (n === 4 ? 0.05 * k : 0),
          z + 0.012 * n * cos(72 * k),
        ],
      );
      f.add(
        strand(points, {
          widths: [0.016, 0.032, 0.036, 0.028, 0],
          flat: 0.7,
          facing: [1, 0, 0],
          columns: 6,
          rows: 14,
        }),
        hair,
      );
    }
  });
}

/** A knot on the crown, in a holder with a pin through it. */
export function addTopknot(f: Figure, hair: Paint, holder: Paint): void {
  f.add(ball(0.036, 0.042, 0.04, 8), hair, { at: [0, 0.172, -0.03] });
  f.add(
    lathe(
      [
        [0.075, 0.03],
        [0.03, 0.042],
        [0, 0.036],
        [-0.015, 0.046],
      ],
      { columns: 8, top: (u) => 0.5 * Math.abs(2 * u - 1) ** 0.6 },
    ),
    holder,
    { at: [0, 0.145, -0.028], lining: holder },
  );
  // The middle point is the centre of the knot, so the pin must move with it.
  f.add(
    strand(
      [
        [-0.11, 0.165, -0.03],
        [0, 0.172, -0.03],
        [0.12, 0.18, -0.03],
      ],
      { widths: [0.001, 0.005, 0.005, 0.009], columns: 4, rows: 4 },
    ),
    holder,
  );
}

export function addBeard(f: Figure, hair: Paint, length: number, fullness: number): void {
  for (const k of range(7)) {
    const across = k / 3 - 1;
    const root = new Vector3(
      0.08 * sin(80 * across),
      -0.098 + 0.075 * across * across,
      0.012 + 0.066 * cos(80 * across),
    );
    // The beard tapers to the middle: with a length of 0.2 the central strand ends 0.3 below the
    // head's centre and the outermost ones 0.2.
    const end = 0.1 + length * (1 - 0.5 * Math.abs(across));
    const belly = new Vector3(
      fullness * 0.095 * across,
      0.5 * (root.y - end),
      0.115 - 0.05 * across * across,
    );
    const tip = new Vector3(fullness * 0.05 * across, -end, 0.125 + 0.12 * length * fullness);
    const width = 0.02 + 0.016 * fullness;
    f.add(
      strand([root, belly, tip], {
        widths: [0.4 * width, width, 0.8 * width, 0],
        flat: 0.65,
        facing: [across, 0, 1],
        columns: 4,
      }),
      hair,
    );
  }
  const droop = Math.min(0.1, 0.4 * length);
  const moustache: Triple[] = [
    [0.002, -0.064, 0.098],
    [0.026, -0.07, 0.1],
    [0.046, -0.09, 0.104],
    [0.052, -0.09 - droop, 0.125],
  ];
  f.both(() =>
    f.add(
      strand(moustache, { widths: [0.004, 0.008 + 0.005 * fullness, 0.009, 0], flat: 0.7, columns: 4 }),
      hair,
    ),
  );
}

/** Two ribbons in the team's colour, tied at the back of the head. */
export function addHairRibbons(f: Figure, knot: Triple, length: number): void {
  const [x, y, z] = knot;
  const line: Triple[] = [
    knot,
    [x + 0.07, y - 0.05, z - 0.1],
    [x + 0.14, y - 0.45 * length, z - 0.16],
    [x + 0.22, y - length, z - 0.2],
  ];
  f.both(() => addRibbon(f, f.sash, { name: 'L_tie', parent: 'Head', width: 0.02, line }));
}

/** A band around the forehead. */
export function addCirclet(f: Figure, paint: Paint, width: number, down = 68): void {
  // The first and last points coincide at the back, which closes the band. It sits 10 degrees
  // lower there than at the forehead.
  const line = range(13).map((k) => scalp([30 * k - 180, down + 5 * (1 - cos(30 * k - 180)), 0.006]));
  f.add(strand(line, { widths: [width], flat: 0.4, facing: outward, columns: 4, rows: 20 }), paint);
}
