/*
 * Builds fifteen enemy shapes out of simple solids and returns them by name. The add functions
 * here use fixed coordinates, with y up and the face towards +z, and make the two sides in one
 * loop over SIDES, where x mirrors positions and turns. All shapes share one set of surfaces, next
 * to a few fixed materials such as GOLD and BONE. Pieces that move carry a limb of kind stride,
 * strike or wing, with a joint and a share; pieces that belong together have to carry the same
 * one.
 */
import { BONE, GOLD, matte, STEEL } from '#client/assets/fallback/figure-palette';
import type { FigureSculptor, Triple } from '#client/assets/fallback/figure-sculptor';
import {
  ball,
  blade,
  boulder,
  box,
  cloth,
  cone,
  crystal,
  cylinder,
  draped,
  hewn,
  plate,
  ring,
  tube,
  turned,
} from '#client/assets/fallback/solids';
import { addCrowns } from '#client/map/procedural/flora-shapes';
import { range } from '../modelling/shapes';
import type { CreatureSurfaces } from './creatures';
import { dyes, type Shapes, sculpt } from './shapes';
import { addWarrior } from './warriors';

const { PI, sin, cos } = Math;
const SIDES = [-1, 1] as const;

/** The enemies that only adventures have. Like all creatures, they get their colours from the game. */
export function sculptBeasts(): Shapes {
  const surfaces: CreatureSurfaces = dyes(['hide', 'belly', 'dark'], ['glow', 'eye']);
  const make = (height: number, add: (s: FigureSculptor, surfaces: CreatureSurfaces) => void) =>
    sculpt(height, (s) => add(s, surfaces));
  // The parameter types are taken from addWarrior, so that a frame or weapon it does not accept
  // fails to compile.
  const warrior = (
    ...[frame, weapon]: [Parameters<typeof addWarrior>[2], Parameters<typeof addWarrior>[3]]
  ) => make(1.6, (s) => addWarrior(s, surfaces, frame, weapon));
  return {
    treant: make(2.2, addTreant),
    construct: make(1.7, addConstruct),
    eagle: make(1.4, addEagle),
    spirit: make(1.5, addSpirit),
    lion: make(1.3, addLion),
    overlord: make(1.8, (s) => addOverlord(s, surfaces, false)),
    valkyrie: make(1.8, (s) => addOverlord(s, surfaces, true)),
    fiendBlade: warrior('flesh', 'blade'),
    fiendBow: warrior('flesh', 'bow'),
    fiendAxe: warrior('flesh', 'axe'),
    bonesBlade: warrior('bones', 'blade'),
    bonesBow: warrior('bones', 'bow'),
    bonesAxe: warrior('bones', 'axe'),
    puppetBlade: warrior('wood', 'blade'),
    puppetBow: warrior('wood', 'bow'),
  };
}

/**
 * The joint of a stride, like that of a strike, is a height and a depth. Shares of opposite sign
 * make two limbs swing against each other. The constant type keeps the kind a literal instead of
 * any string.
 */
const stride = (joint: readonly [number, number], share: number) =>
  ({ kind: 'stride', joint, share }) as const;

/** The same as that of the peach trees around it. */
const BLOSSOM = { light: 0xffb8ce, dark: 0xc45a86, flatness: 0.75, leaf: [0.22, 0.08] } as const;

/** A walking peach tree: `hide` is its bark. */
function addTreant(s: FigureSculptor, { hide, dark, glow }: CreatureSurfaces): void {
  const trunk = [
    [0, 0.3, 0],
    [0.05, 0.8, 0.02],
    [-0.04, 1.35, -0.04],
    [0, 1.75, 0],
  ] as const;
  // The factor falls from 1.2 at the foot to about 0.74 at the top, while the sine adds a swelling
  // and a waist to the trunk.
  s.add(
    tube(trunk, 0.36, (t) => 1.2 - 0.5 * t + 0.1 * sin(9 * t), { along: 10, around: 9 }),
    hide,
  );
  // A face of hollows under a heavy brow.
  s.add(boulder(0.2, 3), dark, { at: [0, 1.24, 0.28], scale: [1.7, 0.4, 0.7], turn: [0.3, 0, 0] });
  s.add(ball(0.13, 8, 6), dark, { at: [0, 0.84, 0.35], scale: [1.4, 0.75, 0.5] });
  for (const x of SIDES) {
    s.add(ball(0.06, 7, 5), glow, { at: [x * 0.14, 1.13, 0.35] });
    const limb = { kind: 'strike', joint: [1.3, 0], share: x > 0 ? 1 : 0.3 } as const;
    // Whatever is added inside shares the limb, so claws and blossoms move with the arm about the
    // shoulder at height 1.3. The arm at +x has the full share, the other 0.3.
    s.within({ limb }, () => {
      const arm = [
        [x * 0.2, 1.35, 0],
        [x * 0.72, 1.42, 0.08],
        [x * 0.96, 0.95, 0.2],
        [x * 0.9, 0.5, 0.34],
      ] as const;
      s.add(
        tube(arm, 0.15, (t) => 1.1 - 0.35 * t, { along: 9, around: 7 }),
        hide,
      );
      // Turned by almost half a circle, the cones point down and a little forwards; spread moves
      // and tilts the outer two apart.
      for (const spread of [-0.5, 0, 0.5])
        s.add(cone(0.055, 0.42, 5), dark, {
          at: [x * 0.9 + 0.14 * spread, 0.32, 0.4],
          turn: [PI - 0.3, 0, -0.8 * spread],
        });
      addCrowns(s, 1, BLOSSOM, [[[x * 0.84, 1.42, -0.02], 0.26]]);
    });
    // The share has the same sign for roots on a diagonal: 0.4 for front +x and back -x, -0.4 for
    // the other two, like the trot of an animal on four legs.
    for (const z of [-0.22, 0.24]) {
      const root = [
        [x * 0.16, 0.5, z * 0.5],
        [x * 0.42, 0.3, z * 1.4],
        [x * 0.62, 0.02, z * 2.4],
      ] as const;
      s.add(
        tube(root, 0.17, (t) => 1.1 - 0.75 * t, { along: 6, around: 6 }),
        hide,
        { limb: stride([0.5, 0], x * Math.sign(z) * 0.4) },
      );
    }
  }
  addCrowns(s, 1, BLOSSOM, [
    [[0, 2.12, 0], 0.56],
    [[-0.46, 1.92, 0.06], 0.42],
    [[0.48, 1.95, 0], 0.44],
    [[0.08, 1.96, 0.4], 0.4],
    [[-0.1, 1.94, -0.42], 0.42],
    [[0.25, 2.4, 0.1], 0.34],
  ]);
}

/** A general of stone with gilded joints. */
function addConstruct(s: FigureSculptor, { hide, belly, dark, glow }: CreatureSurfaces): void {
  // Profiles for turned() list radius and height, here from the bottom up. The scale below
  // flattens the round chest to 0.74 of its depth.
  const cuirass = [
    [0.26, 0.76],
    [0.34, 0.92],
    [0.47, 1.2],
    [0.36, 1.36],
    [0.12, 1.42],
  ] as const;
  s.add(hewn(turned(cuirass, 8)), hide, { scale: [1, 1, 0.74] });
  for (const [y, size] of [
    [0.68, 0.36],
    [0.54, 0.43],
  ] as const)
    s.add(hewn(cylinder(0.8 * size, size, 0.2, 8)), y > 0.6 ? belly : dark, { at: [0, y, 0] });
  s.add(cylinder(0.3, 0.3, 0.08, 8), GOLD, { at: [0, 0.79, 0], scale: [1, 1, 0.85] });
  s.add(cylinder(0.17, 0.17, 0.08, 8), GOLD, { at: [0, 1.08, 0.26], turn: [PI / 2, 0, 0] });
  s.add(crystal(0.13), glow, { at: [0, 1.08, 0.3], scale: [1, 1, 0.6] });
  s.within({ at: [0, 1.52, 0.05] }, () => {
    s.add(hewn(ball(0.19, 8, 6)), dark, { scale: [1, 1.1, 1] });
    const helmet = [
      [0.27, -0.1],
      [0.23, 0.08],
      [0.15, 0.21],
      [0.03, 0.27],
    ] as const;
    s.add(hewn(turned(helmet, 8)), hide, { at: [0, 0.02, -0.03], turn: [-0.25, 0, 0] });
    for (const x of SIDES) {
      s.add(box(0.09, 0.035, 0.04), glow, { at: [x * 0.075, 0, 0.19], turn: [0, 0, x * 0.25] });
      s.add(blade(0.08, 0.3, 0.03), GOLD, { at: [x * 0.04, 0.12, 0.17], turn: [-0.2, 0, -x * 0.6] });
    }
    s.add(cone(0.05, 0.34, 6), belly, { at: [0, 0.42, -0.08], turn: [-0.3, 0, 0] });
  });
  for (const x of SIDES) {
    s.add(hewn(ball(0.25, 8, 6)), belly, { at: [x * 0.56, 1.28, 0], scale: [1, 0.85, 1.1] });
    s.add(ring(0.2, 0.035, 2 * PI, 12), GOLD, { at: [x * 0.6, 1.13, 0], turn: [PI / 2, 0, 0] });
    const limb = { kind: 'strike', joint: [1.2, 0], share: x > 0 ? 1 : 0.25 } as const;
    s.within({ limb }, () => {
      s.add(cylinder(0.1, 0.1, 0.34, 6), dark, { at: [x * 0.62, 0.98, 0.02] });
      s.add(hewn(box(0.32, 0.44, 0.34)), hide, { at: [x * 0.64, 0.68, 0.08] });
      s.add(box(0.34, 0.06, 0.36), GOLD, { at: [x * 0.64, 0.54, 0.08] });
      s.add(hewn(box(0.27, 0.2, 0.3)), belly, { at: [x * 0.64, 0.4, 0.1] });
    });
    // Shared by all three pieces of the leg, which would come apart in a step if their joints or
    // shares differed.
    const leg = stride([0.6, 0], -x * 0.5);
    s.add(cylinder(0.11, 0.11, 0.2, 6), dark, { at: [x * 0.2, 0.5, 0], limb: leg });
    s.add(hewn(box(0.28, 0.36, 0.32)), hide, { at: [x * 0.22, 0.28, 0], limb: leg });
    s.add(hewn(box(0.32, 0.14, 0.46)), belly, { at: [x * 0.22, 0.07, 0.05], limb: leg });
  }
}

/** A bird of prey with wings as wide as a gate. */
function addEagle(s: FigureSculptor, { hide, belly, dark, glow, eye }: CreatureSurfaces): void {
  s.add(ball(0.3, 12, 9), hide, { at: [0, 0.78, -0.02], scale: [0.9, 0.92, 1.5] });
  s.add(ball(0.24, 10, 8), belly, { at: [0, 0.76, 0.2], scale: [0.9, 1, 1] });
  // A collar around the neck: angle 0 is at the top, as the cosine goes into the height, and the
  // cones lean outwards by the sine.
  for (const k of range(9)) {
    const angle = 2 * PI * (k / 9);
    s.add(cone(0.08, 0.3, 4), k % 2 ? belly : hide, {
      at: [0.15 * sin(angle), 1.0 + 0.12 * cos(angle), 0.34],
      turn: [-1.3, 0, -0.7 * sin(angle)],
    });
  }
  s.add(ball(0.19, 11, 8), belly, { at: [0, 1.13, 0.46], scale: [0.9, 0.9, 1.1] });
  const beak = [
    [0, 1.13, 0.6],
    [0, 1.13, 0.78],
    [0, 0.99, 0.84],
  ] as const;
  s.add(
    tube(beak, 0.085, (t) => 1.1 - t, { along: 6, around: 6 }),
    GOLD,
  );
  for (const [z, length] of [
    [0.36, 0.34],
    [0.26, 0.28],
  ] as const)
    s.add(cone(0.05, length, 4), glow, { at: [0, 1.34, z], turn: [-0.9, 0, 0] });
  for (const x of SIDES) {
    s.add(ball(0.035, 6, 5), eye, { at: [x * 0.12, 1.18, 0.59] });
    s.add(box(0.09, 0.03, 0.12), dark, { at: [x * 0.12, 1.225, 0.58], turn: [0.35, 0, -x * 0.3] });
    // Unlike the other kinds, the joint is an x and a height here. The share changes sign with the
    // side, so that the wings beat as mirror images.
    const wing = { kind: 'wing', joint: [x * 0.22, 0.95], share: x } as const;
    s.within({ limb: wing }, () => {
      const bone = [
        [x * 0.2, 0.94, 0.12],
        [x * 0.75, 1.2, 0.2],
        [x * 1.35, 1.14, 0.04],
      ] as const;
      s.add(
        tube(bone, 0.08, (t) => 1.25 - 1.05 * t, { along: 8, around: 7 }),
        hide,
      );
      // Here out runs from 0 near the body to 1 at the wing tip. The first long feather is placed
      // at x 0.34 and is 0.72 long, the last at 1.36 with a length of 1.02.
      for (const k of range(9)) {
        const out = k / 8;
        const at = [x * (0.34 + 1.02 * out), 1.02 + 0.16 * sin(PI * out), -0.24 - 0.1 * out] as const;
        // The square keeps the inner feathers nearly parallel and fans out the outer ones: 0.12
        // radians for the first, 0.4 in the middle and 1.22 at the tip.
        const spread = -x * (0.12 + 1.1 * out * out);
        // Feathers hang down behind the bone, so that they are seen from the front and from above.
        const feather = { turn: [-PI / 2 - 0.85, 0, spread], scale: [1, 1, 0.2] } as const;
        const length = 0.72 + 0.3 * out;
        s.add(cone(0.15, length, 4), k % 3 === 2 ? glow : dark, {
          at: [at[0], at[1] - 0.3 * length, at[2] + 0.14],
          ...feather,
        });
        // Short feathers cover the roots of the long ones: they sit higher and 0.16 further
        // forwards.
        s.add(cone(0.14, 0.5, 4), k % 2 ? hide : belly, {
          at: [at[0], at[1] - 0.04, at[2] + 0.3],
          ...feather,
        });
      }
    });
    const leg = stride([0.55, 0], x * 0.5);
    s.add(cone(0.11, 0.34, 6), hide, { at: [x * 0.15, 0.48, 0], turn: [PI, 0, 0], limb: leg });
    s.add(cylinder(0.035, 0.04, 0.3, 5), GOLD, { at: [x * 0.15, 0.2, 0.02], limb: leg });
    for (const spread of [-0.6, 0, 0.6])
      s.add(cone(0.03, 0.2, 4), GOLD, {
        at: [x * 0.15 + 0.08 * spread, 0.04, 0.1],
        turn: [PI / 2, 0, -spread],
        limb: leg,
      });
  }
  for (const k of range(5))
    s.add(cone(0.1, 0.6, 4), k % 2 ? glow : dark, {
      at: [0.1 * (k - 2), 0.76, -0.66],
      turn: [-PI / 2 - 0.1, 0, 0.24 * (k - 2)],
      scale: [1, 1, 0.25],
    });
}

/** A being of cloud or of fire: no legs, and eyes in a mask. */
function addSpirit(s: FigureSculptor, { hide, belly, dark, glow, eye }: CreatureSurfaces): void {
  const tail = [
    [0.05, 0.1, -0.3],
    [-0.12, 0.25, -0.06],
    [0.06, 0.5, 0.02],
    [0, 0.95, 0],
  ] as const;
  // Thin at the ground, with a factor of 0.12, and wide at the chest with 1.07. A single stride
  // limb with its joint at height 0.9 moves the whole tail in place of legs.
  s.add(
    tube(tail, 0.33, (t) => 0.12 + 0.95 * t, { along: 12, around: 10 }),
    hide,
    { limb: stride([0.9, 0], 0.25) },
  );
  s.add(ball(0.31, 12, 9), hide, { at: [0, 1, 0], scale: [1.1, 0.95, 0.95] });
  s.add(ball(0.24, 12, 9), belly, { at: [0, 1.36, 0.04] });
  s.add(ball(0.17, 10, 7), dark, { at: [0, 1.34, 0.16], scale: [1, 1.05, 0.6] });
  // Puffs given as x, y, z and size; the index only alternates the two surfaces.
  for (const [k, [x, y, z, size]] of (
    [
      [0, 1.62, -0.02, 0.17],
      [-0.17, 1.54, -0.06, 0.15],
      [0.18, 1.52, -0.08, 0.14],
      [0.04, 1.82, -0.1, 0.1],
      [-0.3, 1.12, -0.12, 0.2],
      [0.32, 1.1, -0.12, 0.2],
      [0, 1.1, -0.3, 0.22],
    ] as const
  ).entries())
    s.add(ball(size, 9, 7), k % 2 ? belly : hide, { at: [x, y, z] });
  for (const x of SIDES) {
    s.add(ball(0.04, 7, 5), eye, { at: [x * 0.07, 1.37, 0.25], scale: [1, 1.5, 0.7] });
    const arm = [
      [x * 0.26, 1.06, 0.04],
      [x * 0.56, 0.98, 0.16],
      [x * 0.52, 1.12, 0.46],
    ] as const;
    const limb = { kind: 'strike', joint: [1.06, 0], share: x > 0 ? 1 : 0.4 } as const;
    s.add(
      tube(arm, 0.12, (t) => 1.1 - 0.5 * t, { along: 7, around: 8 }),
      belly,
      { limb },
    );
    // Hovers above the end of the arm and shares its limb, so that it follows the strike.
    s.add(crystal(0.12, 1), glow, { at: [x * 0.52, 1.24, 0.52], limb });
  }
  s.add(ring(0.62, 0.02, 2 * PI, 28), glow, { at: [0, 0.86, 0], turn: [PI / 2 - 0.2, 0.15, 0] });
}

/** A temple lion, with the tusks of an elephant. */
function addLion(s: FigureSculptor, { hide, belly, dark, eye }: CreatureSurfaces): void {
  const spine = [
    [0, 0.66, -0.62],
    [0, 0.7, -0.2],
    [0, 0.78, 0.26],
  ] as const;
  s.add(
    tube(spine, 0.34, (t) => 0.82 + 0.3 * t, { along: 8, around: 10 }),
    hide,
  );
  s.add(ball(0.36, 12, 9), hide, { at: [0, 0.8, 0.3] });
  // Curls of hair, longer towards the back.
  for (const [count, radius, z, size] of [
    [13, 0.3, 0.56, 0.11],
    [13, 0.38, 0.42, 0.13],
    [11, 0.34, 0.24, 0.14],
  ] as const)
    for (const k of range(count)) {
      // Adding 4 * z turns each row by its own number of steps: 2.24 for the first and 1.68 for
      // the second, so their 13 curls are offset by 0.56 of a step and fill each other's gaps.
      const angle = (2 * PI * (k + 4 * z)) / count;
      s.add(cone(size, 3.2 * size, 6), k % 2 ? belly : dark, {
        at: [radius * sin(angle), 1.02 + radius * cos(angle), z],
        turn: [-0.7, 0, -angle],
      });
    }
  s.add(ball(0.29, 12, 9), hide, { at: [0, 1.02, 0.64], scale: [1.05, 0.95, 0.9] });
  s.add(hewn(box(0.34, 0.2, 0.26)), belly, { at: [0, 0.94, 0.88] });
  s.add(ball(0.07, 7, 5), dark, { at: [0, 1.04, 1.0], scale: [1.3, 0.8, 0.7] });
  s.add(box(0.28, 0.05, 0.2), dark, { at: [0, 0.84, 0.9] });
  for (const x of SIDES) {
    s.add(ball(0.055, 7, 6), eye, { at: [x * 0.13, 1.13, 0.88] });
    s.add(ball(0.08, 7, 5), belly, { at: [x * 0.13, 1.22, 0.84], scale: [1.2, 0.6, 0.8] });
    const tusk = [
      [x * 0.15, 0.86, 0.9],
      [x * 0.28, 0.72, 1.14],
      [x * 0.22, 0.86, 1.38],
    ] as const;
    s.add(
      tube(tusk, 0.06, (t) => 1.15 - t, { along: 7, around: 6 }),
      BONE,
    );
    // The joint lies at each leg's own depth. Diagonal legs get the same sign, 0.6 for front +x
    // and back -x, and the paw repeats the limb to stay attached.
    for (const z of [-0.5, 0.32]) {
      const limb = stride([0.6, z], x * Math.sign(z) * 0.6);
      const leg = [
        [x * 0.22, 0.68, z],
        [x * 0.27, 0.36, z + 0.05],
        [x * 0.26, 0.1, z],
      ] as const;
      s.add(
        tube(leg, 0.13, (t) => 1.2 - 0.35 * t, { along: 5, around: 8 }),
        hide,
        { limb },
      );
      s.add(ball(0.15, 8, 6), belly, { at: [x * 0.26, 0.08, z + 0.07], scale: [1, 0.6, 1.25], limb });
    }
  }
  const tail = [
    [0, 0.72, -0.66],
    [0, 1, -0.92],
    [0, 1.3, -0.82],
  ] as const;
  s.add(tube(tail, 0.06, undefined, { along: 7, around: 6 }), hide);
  // The tuft winds upwards from the tip of the tail, by 2.5 radians and 0.07 in height per ball.
  for (const k of range(5))
    s.add(ball(0.11, 7, 5), k % 2 ? belly : dark, {
      at: [0.1 * sin(2.5 * k), 1.3 + 0.07 * k, -0.82 + 0.08 * cos(2.5 * k)],
    });
}

/** A lord of fiends in a robe, with horns and claws; or a winged maiden in armour. */
function addOverlord(s: FigureSculptor, surfaces: CreatureSurfaces, isWinged: boolean): void {
  // Both figures share the robe, belt, cloth, sleeves and circlet; isWinged swaps details of head
  // and hands, adds a spear and wings, and ends the method early.
  const { hide, belly, dark, glow, eye } = surfaces;
  const robe = [
    [0.5, 0.02],
    [0.36, 0.4],
    [0.2, 0.86],
    [0.28, 1.14],
    [0.1, 1.32],
  ] as const;
  s.add(draped(robe, { count: 8, depth: 0.12 }), hide);
  s.add(cylinder(0.22, 0.24, 0.09, 10), GOLD, { at: [0, 0.86, 0] });
  s.add(
    plate(
      [
        [-0.11, 0.84],
        [0.11, 0.84],
        [0.15, 0.12],
        [0, 0.02],
        [-0.15, 0.12],
      ],
      0.03,
    ),
    belly,
    {
      at: [0, 0, 0.3],
      turn: [-0.2, 0, 0],
    },
  );
  s.add(crystal(0.09), glow, { at: [0, 1.12, 0.27], scale: [1, 1.4, 0.6] });
  s.add(cloth({ topWidth: 0.8, bottomWidth: 1.3, top: 1.3, bottom: 0.1, back: [0.2, 0.62] }), dark);
  s.within({ at: [0, 1.48, 0.03] }, () => {
    // The maiden's face has a fixed colour, not one of the shared surfaces.
    s.add(ball(0.16, 11, 8), isWinged ? matte(0xe8c4a8) : belly, { scale: [0.95, 1.1, 1] });
    if (isWinged) s.add(ball(0.18, 10, 8), dark, { at: [0, 0.05, -0.06] });
    else s.add(hewn(box(0.16, 0.1, 0.14)), belly, { at: [0, -0.13, 0.07] });
    s.add(ring(0.165, 0.03, 2 * PI, 14), GOLD, { at: [0, 0.07, 0], turn: [PI / 2 - 0.15, 0, 0] });
    for (const x of SIDES) {
      s.add(ball(0.028, 6, 5), eye, { at: [x * 0.06, 0.01, 0.15] });
      // The maiden's ornament sweeps back, with z falling to -0.12; the fiend's horns bend out to
      // x 0.4, then inwards and forwards.
      const horn: Triple[] = isWinged
        ? [
            [x * 0.14, 0.08, 0.04],
            [x * 0.24, 0.22, -0.02],
            [x * 0.22, 0.42, -0.12],
          ]
        : [
            [x * 0.12, 0.1, 0],
            [x * 0.36, 0.24, 0.02],
            [x * 0.4, 0.52, 0.1],
            [x * 0.24, 0.68, 0.16],
          ];
      s.add(
        tube(horn, 0.065, (t) => 1.1 - t, { along: 9, around: 6 }),
        isWinged ? GOLD : dark,
      );
    }
  });
  for (const x of SIDES) {
    // Three spikes step outwards and down from the shoulder, each thinner and tilted further than
    // the last: 0.7, 0.95 and 1.2 radians.
    for (const k of range(3))
      s.add(hewn(cone(0.2 - 0.03 * k, 0.24, 5)), k % 2 ? GOLD : dark, {
        at: [x * (0.3 + 0.09 * k), 1.26 - 0.06 * k, 0],
        turn: [0, 0, -x * (0.7 + 0.25 * k)],
      });
    const limb = { kind: 'strike', joint: [1.2, 0], share: x > 0 ? 1 : 0.3 } as const;
    s.within({ limb }, () => {
      const sleeve = [
        [x * 0.28, 1.2, 0],
        [x * 0.54, 0.98, 0.1],
        [x * 0.54, 0.84, 0.34],
      ] as const;
      s.add(
        tube(sleeve, 0.1, (t) => 0.9 + 0.7 * t, { along: 7, around: 9 }),
        hide,
      );
      for (const spread of [-1, 0, 1])
        s.add(cone(0.03, 0.24, 5), isWinged ? GOLD : BONE, {
          at: [x * 0.54 + 0.06 * spread, 0.8, 0.52],
          turn: [PI / 2 + 0.3, 0, -0.3 * spread],
        });
      // One hand holds the spear, and it is added inside the limb so that it swings with the arm.
      if (x > 0 && isWinged) {
        s.add(cylinder(0.022, 0.022, 1.7, 6), GOLD, { at: [0.54, 0.95, 0.44], turn: [0.2, 0, 0] });
        // Set at the upper end of the shaft: half its length, 0.85, turned by 0.2 gives y 0.95 +
        // 0.83 = 1.78 and z 0.44 + 0.17 = 0.61. Whoever moves or turns the shaft has to move the
        // blade too.
        s.add(blade(0.16, 0.5, 0.05), STEEL, { at: [0.54, 1.76, 0.61], turn: [0.2, 0, 0] });
      }
    });
    // Eight feathers from x 0.42 and height 1.62 out to 1.19 and down to 0.71, shortening from
    // 0.95 to 0.6. They turn about one joint, with about a third of the eagle's share.
    if (isWinged)
      for (const k of range(8))
        s.add(cone(0.12, 0.95 - 0.05 * k, 4), k % 2 ? belly : glow, {
          at: [x * (0.42 + 0.11 * k), 1.62 - 0.13 * k, -0.3],
          turn: [0.1, 0, -x * (0.5 + 0.2 * k)],
          scale: [1, 1, 0.2],
          limb: { kind: 'wing', joint: [x * 0.15, 1.25], share: x * 0.35 },
        });
  }
  // Returns before the splinters, which belong to the lord of fiends alone.
  if (isWinged) {
    s.add(ring(0.34, 0.025, 2 * PI, 24), glow, { at: [0, 1.62, -0.16] });
    return;
  }
  // Splinters of the rift circle behind him.
  for (const k of range(9)) {
    // Steps of 36 degrees around a centre at height 1.25: k = 4 is at the top, k = 0 at -54 and k
    // = 8 at 234 degrees, which leaves a gap of 72 degrees at the bottom.
    const angle = PI * (0.5 + (k - 4) * 0.2);
    // The crystals are stretched along y, so the turn by angle - PI / 2 points them away from the
    // centre.
    s.add(crystal(0.1 + 0.03 * (k % 2)), k % 2 ? glow : dark, {
      at: [0.78 * cos(angle), 1.25 + 0.78 * sin(angle), -0.36],
      scale: [0.6, 2, 0.5],
      turn: [0, 0, angle - PI / 2],
    });
  }
}
