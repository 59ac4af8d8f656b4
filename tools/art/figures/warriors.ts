/*
 * Assembles a two-legged figure from a body, limbs and a weapon, each chosen independently.
 * addWarrior looks up the body and the weapon in two tables of functions, and the limbs take their
 * surfaces and thickness from the same frame name as the body. The pieces fit together because
 * they use the same coordinates for hips, shoulders and hands, so moving one of these points means
 * changing it in several places. The figure faces +z, and details in pairs are mirrored by
 * multiplying x with -1 and 1. Limb settings tell which solids move with a stride or a strike, and
 * round which joint.
 */
import { BONE, GOLD, matte, STEEL, WOOD } from '#client/assets/fallback/figure-palette';
import type { FigureSculptor } from '#client/assets/fallback/figure-sculptor';
import type { Surface } from '#client/assets/fallback/figure-shape';
import {
  ball,
  blade,
  box,
  cone,
  cylinder,
  draped,
  hewn,
  plate,
  ring,
  tube,
  turned,
} from '#client/assets/fallback/solids';
import { range } from '../modelling/shapes';
import type { CreatureSurfaces } from './creatures';

/**
 * A new value needs an entry in BODIES and in the table inside addLimbs; the compiler reports a
 * missing one.
 */
type Frame = 'flesh' | 'bones' | 'wood';
type Weapon = 'blade' | 'bow' | 'axe';

const { PI } = Math;
const SIDES = [-1, 1] as const;
const EDGE = { ...STEEL, metalness: 0.45 };
const PALE_WOOD = matte(0xc49a62);
/**
 * The joint is the shoulder, given as y and z, where the arm's curve begins. The arm on the +x
 * side and the weapon it holds share this setting, so they swing round one point and the hand
 * keeps its grip.
 */
const STRIKE = { kind: 'strike', joint: [1.16, 0], share: 1 } as const;

/** An enemy on two legs: a horned fiend, a skeleton or a training puppet. */
export function addWarrior(
  s: FigureSculptor,
  surfaces: CreatureSurfaces,
  frame: Frame,
  weapon: Weapon,
): void {
  // Bulk and armour follow from the weapon alone, so a skeleton or a puppet with an axe gets them
  // too.
  const isHeavy = weapon === 'axe';
  s.within({ scale: isHeavy ? [1.18, 1.06, 1.18] : 1 }, () => {
    BODIES[frame](s, surfaces);
    addLimbs(s, surfaces, frame);
    if (isHeavy) addPlates(s, surfaces);
    WEAPONS[weapon](s, surfaces);
  });
}

function addLimbs(s: FigureSculptor, { hide, dark }: CreatureSurfaces, frame: Frame): void {
  const [flesh, joint, girth]: [Surface, Surface, number] = {
    flesh: [hide, dark, 0.1] as [Surface, Surface, number],
    bones: [BONE, BONE, 0.04] as [Surface, Surface, number],
    wood: [PALE_WOOD, WOOD, 0.065] as [Surface, Surface, number],
  }[frame];
  for (const x of SIDES) {
    const leg = [
      [x * 0.13, 0.72, 0],
      [x * 0.2, 0.4, 0.07],
      [x * 0.18, 0.07, -0.03],
    ] as const;
    // The joint is the hip, the first point of the leg. The sign of x gives the two legs opposite
    // shares, 0.7 and -0.7. Knee and foot are added inside the group so that they move with the
    // leg.
    s.within({ limb: { kind: 'stride', joint: [0.72, 0], share: -x * 0.7 } }, () => {
      s.add(
        tube(leg, girth, (t) => 1.25 - 0.5 * t, { along: 6, around: 7 }),
        flesh,
      );
      // The ball is thicker than the tube at the bend and scales with girth: 0.12 for flesh, 0.048
      // for bones and 0.078 for wood. The foot below has one size for all three.
      s.add(ball(1.2 * girth, 7, 5), joint, { at: [x * 0.2, 0.4, 0.08] });
      s.add(ball(0.1, 7, 5), joint, { at: [x * 0.18, 0.05, 0.06], scale: [0.9, 0.6, 1.6] });
    });
    const arm = [
      [x * 0.25, 1.16, 0],
      [x * 0.39, 0.94, 0.02],
      [x * 0.35, 0.8, 0.25],
    ] as const;
    // The free arm takes part in the stride with a smaller share than the legs, 0.3 against 0.7.
    s.within({ limb: x > 0 ? STRIKE : { kind: 'stride', joint: [1.16, 0], share: 0.3 } }, () => {
      s.add(
        tube(arm, 0.85 * girth, (t) => 1.15 - 0.35 * t, { along: 6, around: 7 }),
        flesh,
      );
      s.add(ball(1.05 * girth, 7, 5), joint, { at: [x * 0.39, 0.94, 0.02] });
      s.add(ball(0.07, 7, 5), joint, { at: [x * 0.35, 0.79, 0.27] });
    });
  }
}

const BODIES: Readonly<Record<Frame, (s: FigureSculptor, surfaces: CreatureSurfaces) => void>> = {
  flesh: (s, { hide, belly, dark, glow, eye }) => {
    const torso = [
      [0.15, 0.68],
      [0.17, 0.84],
      [0.27, 1.08],
      [0.22, 1.24],
      [0.08, 1.32],
    ] as const;
    s.add(turned(torso, 10), hide, { scale: [1, 1, 0.78] });
    s.add(
      draped(
        [
          [0.27, 0.42],
          [0.21, 0.6],
          [0.16, 0.8],
        ],
        { count: 5, depth: 0.16 },
      ),
      dark,
    );
    // The belt spans 0.75 to 0.81 and is wider than the skirt's upper edge at 0.8, which it
    // covers.
    s.add(cylinder(0.18, 0.19, 0.06, 9), GOLD, { at: [0, 0.78, 0] });
    for (const x of SIDES)
      s.add(cone(0.08, 0.26, 5), glow, { at: [x * 0.27, 1.32, -0.04], turn: [-0.3, 0, -x * 0.5] });
    // Coordinates in this group are relative to the middle of the head, so the horn tips at 0.36
    // end up at a height of 1.78.
    s.within({ at: [0, 1.42, 0.05] }, () => {
      s.add(ball(0.15, 10, 8), hide, { scale: [0.95, 1, 1.05] });
      s.add(hewn(box(0.17, 0.1, 0.12)), belly, { at: [0, -0.09, 0.1] });
      s.add(box(0.22, 0.035, 0.06), dark, { at: [0, 0.055, 0.14], turn: [0.2, 0, 0] });
      for (const x of SIDES) {
        s.add(ball(0.03, 6, 5), eye, { at: [x * 0.065, 0.015, 0.145] });
        s.add(cone(0.016, 0.07, 4), BONE, { at: [x * 0.05, -0.04, 0.165] });
        s.add(cone(0.045, 0.2, 4), hide, {
          at: [x * 0.18, 0.03, -0.01],
          turn: [0, 0, -x * 1.25],
          scale: [1, 1, 0.5],
        });
        const horn = [
          [x * 0.08, 0.1, 0.06],
          [x * 0.17, 0.22, 0.04],
          [x * 0.13, 0.36, 0.1],
        ] as const;
        // The factor ends at 0.15, so the horn narrows from 0.046 to 0.006 without reaching zero.
        s.add(
          tube(horn, 0.04, (t) => 1.15 - t, { along: 6, around: 5 }),
          BONE,
        );
      }
    });
  },
  bones: (s, { hide, dark, glow, eye }) => {
    s.add(cylinder(0.035, 0.045, 0.6, 6), BONE, { at: [0, 0.98, -0.06] });
    // The ribs widen and narrow again: for k from 0 to 3 the radii are 0.156, 0.178, 0.2 and
    // 0.178. A little more than a quarter turn lays each ring down with its front edge lower than
    // its back. The scale acts before the turn, so 0.75 along y flattens the chest from front to
    // back.
    for (const k of range(4))
      s.add(ring(0.2 - 0.022 * Math.abs(k - 2), 0.026, 2 * PI, 12), BONE, {
        at: [0, 0.94 + 0.085 * k, 0],
        turn: [PI / 2 + 0.15, 0, 0],
        scale: [1, 0.75, 1],
      });
    s.add(box(0.05, 0.3, 0.03), BONE, { at: [0, 1.07, 0.14] });
    s.add(box(0.5, 0.045, 0.05), BONE, { at: [0, 1.2, 0] });
    s.add(hewn(box(0.28, 0.1, 0.16)), BONE, { at: [0, 0.72, 0] });
    // What is left of a uniform.
    s.add(
      draped(
        [
          [0.25, 0.36],
          [0.2, 0.56],
          [0.17, 0.76],
        ],
        { count: 6, depth: 0.3 },
      ),
      hide,
    );
    s.add(
      plate(
        [
          [-0.2, 1.24],
          [0.06, 1.24],
          [0.12, 0.74],
          [-0.02, 0.8],
        ],
        0.03,
      ),
      hide,
      { at: [0, 0, 0.17] },
    );
    s.within({ at: [0, 1.44, 0.04] }, () => {
      s.add(ball(0.16, 11, 8), BONE, { at: [0, 0.03, 0], scale: [0.95, 0.95, 1.1] });
      s.add(hewn(box(0.16, 0.1, 0.13)), BONE, { at: [0, -0.11, 0.08] });
      s.add(box(0.12, 0.015, 0.02), dark, { at: [0, -0.09, 0.15] });
      for (const x of SIDES) {
        s.add(ball(0.048, 7, 5), dark, { at: [x * 0.065, 0.02, 0.135] });
        // The small ball reaches z 0.2, past the dark socket's front at 0.183, or it would be
        // swallowed. The two sides use different surfaces.
        s.add(ball(0.025, 6, 4), x > 0 ? eye : glow, { at: [x * 0.065, 0.02, 0.175] });
      }
      s.add(cylinder(0.12, 0.175, 0.09, 8), hide, { at: [0, 0.14, -0.01], turn: [-0.15, 0, 0] });
      s.add(cone(0.04, 0.3, 5), glow, { at: [0, 0.3, -0.03], turn: [-0.4, 0, 0] });
    });
  },
  wood: (s, { hide, dark, eye }) => {
    s.add(
      turned(
        [
          [0.13, 0.7],
          [0.2, 0.86],
          [0.24, 1.16],
          [0.1, 1.26],
        ],
        9,
      ),
      PALE_WOOD,
      { scale: [1, 1, 0.8] },
    );
    for (const y of [0.84, 1.0])
      s.add(cylinder(0.225, 0.215, 0.035, 9), matte(0xd8c49a), { at: [0, y, 0], scale: [1, 1, 0.82] });
    s.add(box(0.5, 0.08, 0.1), WOOD, { at: [0, 1.17, 0] });
    // Three discs make a target on the chest. Each smaller one sits 0.012 further forward, with
    // fronts at 0.215, 0.227 and 0.239, so the larger one does not cover it. Sizes and surfaces
    // are matched by index, so both lists need the same length.
    for (const [k, size] of [0.17, 0.115, 0.055].entries())
      s.add(cylinder(size, size, 0.03, 14), [matte(0xf0e4cc), hide, eye][k]!, {
        at: [0, 1.05, 0.2 + 0.012 * k],
        turn: [PI / 2, 0, 0],
      });
    s.add(cylinder(0.05, 0.05, 0.14, 7), WOOD, { at: [0, 1.28, 0] });
    s.add(ball(0.15, 11, 8), PALE_WOOD, { at: [0, 1.44, 0.01], scale: [0.92, 1.1, 0.95] });
    s.add(ball(0.06, 7, 5), WOOD, { at: [0, 1.62, -0.03] });
    s.add(cylinder(0.152, 0.152, 0.045, 10), hide, { at: [0, 1.49, 0.01] });
    for (const x of SIDES) s.add(box(0.055, 0.018, 0.02), dark, { at: [x * 0.06, 1.43, 0.145] });
  },
};

function addPlates(s: FigureSculptor, { hide, dark, glow }: CreatureSurfaces): void {
  // This shell is wider than the flesh torso at the same heights, for example 0.25 against 0.17 at
  // 0.84, and so encloses it.
  s.add(
    hewn(
      turned(
        [
          [0.25, 0.84],
          [0.32, 1.1],
          [0.2, 1.26],
        ],
        8,
      ),
    ),
    dark,
    { scale: [1, 1, 0.86] },
  );
  s.add(ring(0.1, 0.025, 2 * PI, 12), GOLD, { at: [0, 1.06, 0.27] });
  s.add(ball(0.055, 7, 5), glow, { at: [0, 1.06, 0.27] });
  for (const x of SIDES) {
    s.add(hewn(cone(0.21, 0.24, 6)), hide, { at: [x * 0.34, 1.24, 0], turn: [0, 0, -x * 0.6] });
    s.add(hewn(cone(0.17, 0.2, 6)), dark, { at: [x * 0.4, 1.12, 0], turn: [0, 0, -x * 0.8] });
    // The shin guard repeats the leg's limb setting from addLimbs. With a different joint or share
    // it would slide off the leg in motion.
    s.add(hewn(cylinder(0.1, 0.12, 0.24, 6)), dark, {
      at: [x * 0.19, 0.24, 0.02],
      limb: { kind: 'stride', joint: [0.72, 0], share: -x * 0.7 },
    });
  }
}

const WEAPONS: Readonly<Record<Weapon, (s: FigureSculptor, surfaces: CreatureSurfaces) => void>> = {
  blade: (s, { glow }) => {
    // The group's origin lies at the hand, within 0.01 of the ball that ends the arm, and y runs
    // along the weapon. The turn about x tips it forward.
    s.within({ at: [0.35, 0.8, 0.28], turn: [0.75, 0, -0.12], limb: STRIKE }, () => {
      s.add(cylinder(0.025, 0.025, 0.22, 5), WOOD, { at: [0, -0.05, 0] });
      s.add(box(0.18, 0.035, 0.06), GOLD, { at: [0, 0.06, 0] });
      s.add(blade(0.13, 0.72, 0.04), EDGE, { at: [0, 0.07, 0] });
      // Narrower but thicker than the steel (0.05 against 0.04), this blade shows as a glowing
      // line on both faces.
      s.add(blade(0.04, 0.62, 0.05), glow, { at: [0, 0.08, 0] });
    });
  },
  bow: (s, { dark, glow }) => {
    const stave = [
      [0, -0.62, -0.16],
      [0, -0.36, 0.06],
      [0, 0, 0],
      [0, 0.36, 0.06],
      [0, 0.62, -0.16],
    ] as const;
    s.within({ at: [-0.35, 0.86, 0.36], turn: [0, 0, 0.2] }, () => {
      // The sine makes the stave thickest at the grip, about 0.06, and thin at both ends, 0.0175.
      s.add(
        tube(stave, 0.035, (t) => 0.5 + 1.2 * Math.sin(PI * t), { along: 14, around: 6 }),
        dark,
      );
      // The string joins the stave's ends: they lie at z -0.16 and y -0.62 and 0.62, hence the
      // length of 1.24.
      s.add(cylinder(0.008, 0.008, 1.24, 4), BONE, { at: [0, 0, -0.16] });
      s.add(cylinder(0.013, 0.013, 0.62, 4), WOOD, { at: [0, 0.02, 0.06], turn: [PI / 2, 0, 0] });
      s.add(cone(0.045, 0.14, 4), glow, { at: [0, 0.02, 0.42], turn: [PI / 2, 0, 0] });
    });
    s.within({ at: [0.1, 1.08, -0.25], turn: [0.15, 0, -0.45] }, () => {
      s.add(cylinder(0.09, 0.07, 0.5, 8), dark);
      for (const k of range(4))
        s.add(cone(0.03, 0.16, 4), glow, { at: [0.05 * Math.sin(1.6 * k), 0.34, 0.05 * Math.cos(1.6 * k)] });
    });
  },
  axe: (s, { dark, glow }) => {
    s.within({ at: [0.35, 0.8, 0.28], turn: [0.3, 0, -0.08], limb: STRIKE }, () => {
      s.add(cylinder(0.028, 0.032, 1.5, 6), WOOD, { at: [0, 0.2, 0] });
      // The outline is drawn in x and y, and the turn about y points its +x side forward. The
      // cutting edge therefore faces +z, and the dark spike below, drawn with negative x, points
      // back.
      s.add(
        plate(
          [
            [0.02, 0.14],
            [0.34, 0.26],
            [0.4, 0],
            [0.34, -0.26],
            [0.02, -0.14],
          ],
          0.05,
        ),
        EDGE,
        { at: [0, 0.76, 0], turn: [0, -PI / 2, 0] },
      );
      s.add(
        plate(
          [
            [-0.02, 0.1],
            [-0.24, 0.04],
            [-0.02, -0.1],
          ],
          0.05,
        ),
        dark,
        { at: [0, 0.76, 0], turn: [0, -PI / 2, 0] },
      );
      s.add(cone(0.05, 0.22, 5), glow, { at: [0, 1.04, 0] });
    });
  },
};
