/*
 * Builds hats, tools and loads from simple shapes and adds them, each with its paint, to the
 * figure passed in. Positions are relative to the frame that is open at the time of the call.
 * Headwear expects the caller to have opened the head's frame, and things held expect a fist as
 * the origin with +z pointing along them. The basket, the pack and the slung sword open their own
 * frame through onBack, so they are called without one.
 */
import type { Paint } from '../modelling/atlas';
import { fabric, leather, metal, plain, silk } from '../modelling/fabrics';
import { ball, block, crystal, hoop, lathe, range, strand, type Triple } from '../modelling/shapes';
import type { VillagerFigure } from './villager';

/* Hats, tools and loads that villagers of different trades wear and carry. */

const wood = plain(leather('#7a5432'));
const darkWood = plain(leather('#4a3020'));
const steel = plain(metal('#a8b0b8'));
const brass = plain(metal('#c89a48'));
const straw = fabric({
  of: leather('#d8b468'),
  trim: leather('#9c7838'),
  pattern: 'lattice',
  cm: [40, 30],
  borders: [1.5],
  size: 128,
});

/** A bun at the back of the head, with a pin. */
export function addBun(f: VillagerFigure, hair: Paint, pin: Paint): void {
  f.add(ball(0.056, 0.05, 0.05, 8), hair, { at: [0, 0.1, -0.12] });
  f.add(
    strand(
      [
        [-0.1, 0.13, -0.12],
        [0, 0.105, -0.13],
        [0.1, 0.08, -0.12],
      ],
      { widths: [0.006, 0.005, 0.01], columns: 4, rows: 3 },
    ),
    pin,
  );
}

/** A wide cone against sun and rain. */
export function addStrawHat(f: VillagerFigure): void {
  // Each pair is a height and a radius, from the tip down: the cone widens from almost nothing at
  // 0.26 to 0.31 at the brim. The lining makes it visible from below.
  f.add(
    lathe(
      [
        [0.26, 0.004],
        [0.2, 0.09],
        [0.11, 0.24],
        [0.075, 0.31],
      ],
      { columns: 18, rows: 5 },
    ),
    straw,
    { lining: straw },
  );
}

/** A round cap; with a greater height it is a scholar's hat. */
export function addCap(f: VillagerFigure, cloth: Paint, height = 0.07): void {
  // The height lifts only the upper two rings, while the rim stays at 0.055. The default of 0.07
  // puts the top at 0.145 + 0.07 = 0.215.
  f.add(
    lathe(
      [
        [0.145 + height, 0.004],
        [0.135 + height, 0.07],
        [0.1, 0.106],
        [0.055, 0.112],
      ],
      { columns: 14, rows: 5 },
    ),
    cloth,
    { at: [0, 0, -0.008], lining: cloth },
  );
}

/** A pointed iron helmet with a tuft of red hair. */
export function addHelmet(f: VillagerFigure): void {
  const iron = plain(metal('#8c8c90'));
  const shell = [
    [0.27, 0.004],
    [0.22, 0.018],
    [0.17, 0.06],
    [0.1, 0.108],
    [0.03, 0.122],
  ] as const;
  f.add(lathe(shell, { columns: 14, rows: 6 }), iron, { at: [0, 0, -0.008], lining: iron });
  const guard = [
    [0.05, 0.122],
    [-0.09, 0.14],
  ] as const;
  // The arc covers 298 - 62 = 236 degrees and leaves the face free. The guard starts at 0.05,
  // above the shell's lower edge at 0.03, so that no gap shows between them.
  f.add(lathe(guard, { arc: [62, 298], columns: 12, rows: 2 }), plain(leather('#5c2c24')), { lining: iron });
  f.add(ball(0.04, 0.05, 0.04, 8), plain(silk('#b8301e')), { at: [0, 0.3, -0.01] });
}

/** A staff as tall as a man, with knots in the wood. */
export function addWalkingStaff(f: VillagerFigure): void {
  const length = 1.75;
  // The fist is the origin, so 0.58 of the length is below it and 0.42 above: 1.015 and 0.735,
  // together 1.75. The small sideways offsets make the wood crooked.
  const line: Triple[] = [
    [0, 0, -0.58 * length],
    [0.012, 0.01, -0.2 * length],
    [-0.01, 0, 0.15 * length],
    [0.02, 0.015, 0.36 * length],
    [-0.03, 0.06, 0.42 * length],
  ];
  f.add(strand(line, { widths: [0.016, 0.019, 0.02, 0.026, 0.034], facing: [1, 0, 0], rows: 9 }), wood);
}

export function addHammer(f: VillagerFigure): void {
  // The handle runs through the fist and sticks out 0.14 behind it. The head is centred on the far
  // end, so both values of 0.5 must change together.
  f.add(rod(-0.14, 0.5, 0.016), wood);
  f.add(block(0.05, 0.11, 0.05), steel, { at: [0, 0, 0.5] });
}

/** A whisk of horsehair on a handle, as priests carry it. */
export function addWhisk(f: VillagerFigure): void {
  f.add(rod(-0.12, 0.3, 0.011), darkWood);
  // The hair begins at 0.28, inside the handle that ends at 0.3, then arches over and hangs to one
  // side.
  f.add(
    strand(
      [
        [0, 0, 0.28],
        [0, 0.04, 0.4],
        [0, 0.2, 0.36],
        [0, 0.46, 0.3],
      ],
      { widths: [0.02, 0.045, 0.05, 0.012], facing: [1, 0, 0], rows: 8 },
    ),
    plain(silk('#f4f0e6')),
  );
}

export function addSpear(f: VillagerFigure): void {
  f.add(rod(-1.05, 1.05, 0.017), darkWood);
  // The turn lays the long side of the point along the shaft. The red tuft sits just below it.
  f.add(crystal(0.05, 0.2, 0.016), steel, { at: [0, 0, 1.2], turn: [90, 0, 0] });
  f.add(ball(0.05, 0.05, 0.07, 7), plain(silk('#b8301e')), { at: [0, 0, 0.98] });
}

/** An astronomical instrument of nested rings. */
export function addArmillary(f: VillagerFigure): void {
  f.within({ at: [-0.06, 0, 0.2] }, () => {
    for (const turn of [
      [0, 0, 0],
      [0, 90, 0],
      [66, 20, 0],
    ] as const)
      f.add(hoop(0.15, 0.008, 16), brass, { turn });
    f.add(ball(0.045, 0.045, 0.045, 8), plain(metal('#7cb4e8')));
  });
}

export function addLedger(f: VillagerFigure): void {
  f.add(block(0.03, 0.11, 0.15), plain(silk('#8c2c24')), { at: [-0.03, -0.02, 0.06] });
  // The pages are thinner than the cover but reach a little further along z, so they show at the
  // end of the book.
  f.add(block(0.022, 0.1, 0.155), plain(silk('#ece2c8')), { at: [-0.03, -0.015, 0.065] });
}

/** A gourd of two bulbs with a cord around its waist. */
export function addGourd(f: VillagerFigure): void {
  f.add(
    lathe(
      [
        [0.14, 0.008],
        [0.11, 0.02],
        [0.07, 0.045],
        [0.03, 0.03],
        [-0.03, 0.07],
        [-0.09, 0.055],
        [-0.11, 0.004],
      ],
      { columns: 10, rows: 9 },
    ),
    plain(leather('#c8923c')),
    { at: [0, 0, 0.06], turn: [90, 0, 0] },
  );
}

/**
 * Fastens a load to the upper spine, so that it follows the body when that bends. The origin lies
 * just off the back at a height of 1.3, and negative z leads away from the body.
 */
const onBack = (f: VillagerFigure, shape: () => void) =>
  f.on('Spine2', () => f.within({ at: f.trunkAt(180, 1.3, 0.04) }, shape));

/** A basket of herbs on two straps. */
export function addBasket(f: VillagerFigure): void {
  onBack(f, () => {
    f.add(
      lathe(
        [
          [0.16, 0.17, 0.13],
          [-0.05, 0.15, 0.115],
          [-0.24, 0.12, 0.1],
          [-0.25, 0.004],
        ],
        { columns: 12, rows: 5 },
      ),
      straw,
      { at: [0, 0, -0.12], lining: straw },
    );
    // Steps of 2.4 radians, about 137.5 degrees, scatter the stems around the basket without
    // visible rows. Those with k = 0, 3 and 6 are pink, the other six green.
    for (const k of range(9)) {
      const [x, z] = [0.11 * Math.sin(2.4 * k), 0.08 * Math.cos(2.4 * k) - 0.12];
      f.add(
        strand(
          [
            [x, 0.02, z],
            [1.3 * x, 0.2, z],
            [1.9 * x, 0.3 + 0.02 * (k % 3), 1.4 * z + 0.05],
          ],
          { widths: [0.01, 0.036, 0], flat: 0.2, columns: 4, rows: 4 },
        ),
        plain(silk(k % 3 ? '#5c9440' : '#c878a0')),
      );
    }
  });
}

/** A pedlar's goods under a rolled mat. */
export function addPack(f: VillagerFigure): void {
  onBack(f, () => {
    f.add(block(0.19, 0.24, 0.12), plain(leather('#8a6440')), { at: [0, -0.04, -0.13] });
    f.add(block(0.15, 0.09, 0.03), plain(leather('#a87c4c')), { at: [0, -0.1, -0.26] });
    // One roll lies above the pack and one below. The tiny radius at both ends closes the roll,
    // and the turn lays it across the back.
    for (const [y, color] of [
      [0.15, '#b04c34'],
      [-0.3, '#4c7c7c'],
    ] as const)
      f.add(
        lathe(
          [
            [0.27, 0.004],
            [0.265, 0.06],
            [-0.265, 0.06],
            [-0.27, 0.004],
          ],
          { columns: 10, rows: 6 },
        ),
        plain(silk(color)),
        { at: [0, y, -0.12], turn: [0, 0, 90] },
      );
  });
}

/** A sword in its sheath, carried across the back. */
export function addSlungSword(f: VillagerFigure): void {
  onBack(f, () =>
    f.within({ at: [0, -0.05, -0.05], turn: [0, 0, 38] }, () => {
      // The sword is built upright and tilted as a whole by the frame around it. Its parts follow
      // one another along y: sheath up to 0.36, guard at 0.37, grip up to 0.6, pommel at 0.61. A
      // change to one length moves the parts above it.
      const upright = (from: number, to: number): Triple[] => [
        [0, from, 0],
        [0, to, 0],
      ];
      f.add(
        strand(upright(-0.6, 0.36), { widths: [0.026, 0.032], flat: 0.5, columns: 6, rows: 3 }),
        plain(leather('#24404c')),
      );
      f.add(block(0.075, 0.014, 0.024), brass, { at: [0, 0.37, 0] });
      f.add(strand(upright(0.37, 0.6), { widths: [0.015], columns: 6, rows: 2 }), darkWood);
      f.add(ball(0.022, 0.022, 0.022, 6), brass, { at: [0, 0.61, 0] });
    }),
  );
}

/** A rod along z. */
const rod = (from: number, to: number, radius: number) =>
  strand(
    [
      [0, 0, from],
      [0, 0, to],
    ],
    { widths: [radius], facing: [0, 1, 0], rows: 2 },
  );
