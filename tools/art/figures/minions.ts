/*
 * Sculpts one coloured figure for each minion rank listed in `MINION_HEIGHTS`. The rank picks an
 * entry in `SCULPTORS`, which receives the sculptor, the height and one set of surfaces shared by
 * the ranks. Walking ranks start from a common body (soldier, robed caster or general) and then
 * add what tells them apart, while the beast and the cannon are built from scratch. Figures stand
 * on y = 0 and look along positive z. Whatever the right hand holds must use the same limb as the
 * right arm, or the two separate during an attack.
 */
import { BLACK_HAIR, BONE, matte, SKIN, STEEL, WOOD } from '#client/assets/fallback/figure-palette';
import type { FigureSculptor, Limb } from '#client/assets/fallback/figure-sculptor';
import type { Surface } from '#client/assets/fallback/figure-shape';
import { MINION_HEIGHTS, type MinionRank, type MinionSurfaces } from '#client/assets/fallback/minion-figures';
import {
  ball,
  blade,
  box,
  cloth,
  cone,
  crystal,
  cylinder,
  draped,
  hewn,
  ring,
  turned,
} from '#client/assets/fallback/solids';
import { dyes, type Shapes, sculpt } from './shapes';

/** Terracotta soldiers. Each type has a different outline. */
export function sculptMinions(): Shapes {
  const surfaces = dyes(['body', 'dark', 'metal', 'side'], ['glow']);
  // `Object.entries` widens the keys to plain strings; the cast restores the rank, so that it can
  // index `SCULPTORS`.
  const ranks = Object.entries(MINION_HEIGHTS) as [MinionRank, number][];
  return Object.fromEntries(
    ranks.map(([rank, height]) => [rank, sculpt(height, (s) => SCULPTORS[rank](s, height, surfaces))]),
  );
}

/** Not fully reflective: from above, a perfect mirror would show only the dark sky. */
const EDGE = { ...STEEL, metalness: 0.45 };

const STRAW = matte(0xc9a24e, 0.85);

/**
 * Values multiplied by `h` follow the height of the rank, and plain numbers do not. Changing a
 * height therefore moves belts, heads and shoulders, but leaves the size of faces, hats and
 * weapons as it is.
 */
type MinionSculptor = (s: FigureSculptor, h: number, surfaces: MinionSurfaces) => void;

/**
 * The `Record` type makes the compiler demand a sculptor for a newly added rank.
 */
const SCULPTORS: Readonly<Record<MinionRank, MinionSculptor>> = {
  melee: (s, h, surfaces) => {
    const { metal, body, dark } = surfaces;
    addSoldier(s, h, surfaces);
    // The group sits at the lower end of the right arm from `addSoldier` and swings around the
    // same shoulder joint. Its origin is the grip, so guard and blade need no position of their
    // own.
    s.within({ at: [0.29, 0.38 * h, 0.17], turn: [0.7, 0, -0.2], limb: weaponArm(h) }, () => {
      s.add(box(0.17, 0.04, 0.06), metal);
      s.add(blade(0.11, 0.52, 0.04), EDGE);
    });
    // The shield leans back, so that its front is visible from above.
    s.within({ at: [-0.25, 0.44 * h, 0.22], turn: [1.05, 0, 0.45] }, () => {
      s.add(cylinder(0.23, 0.23, 0.035, 8), metal);
      // Solids are centred on their origin: half the disc (0.0175) plus half the cone (0.035)
      // gives 0.0525, so at 0.052 the cone rests on the face of the disc. The shield is built
      // lying flat, and the turn of the group raises it.
      s.add(hewn(cone(0.195, 0.07, 8)), body, { at: [0, 0.052, 0] });
      s.add(crystal(0.06), dark, { at: [0, 0.08, 0] });
    });
  },
  ranged: (s, h, surfaces) => {
    addRobedCaster(s, h, surfaces);
    s.within({ limb: weaponArm(h) }, () => {
      // The staff is 0.95 long around a height of 0.52, so it ends at 0.995. The crystal at 1.08
      // with radius 0.11 reaches down to 0.97 and thus hides the tip. These heights do not depend
      // on `h`; move them together.
      s.add(cylinder(0.02, 0.025, 0.95, 5), WOOD, { at: [0.28, 0.52, 0.1] });
      s.add(crystal(0.11, 1), surfaces.glow, { at: [0.28, 1.08, 0.1] });
      s.add(ring(0.13, 0.016), surfaces.metal, { at: [0.28, 1.08, 0.1] });
    });
  },
  mage: (s, h, surfaces) => {
    addRobedCaster(s, h, surfaces);
    // Three thin charms float around the body, a third of a circle apart: for k = 1 the place is x
    // = 0.31, z = -0.18. Turning by the same angle makes the broad side face outwards. Without a
    // limb they do not follow the arm.
    for (let k = 0; k < 3; k += 1) {
      const angle = (k / 3) * Math.PI * 2;
      const at = [Math.sin(angle) * 0.36, 0.7 * h, Math.cos(angle) * 0.36] as const;
      s.add(box(0.11, 0.2, 0.015), surfaces.glow, { at, turn: [0, angle, 0] });
    }
  },
  healer: (s, h, surfaces) => {
    addRobedCaster(s, h, surfaces);
    const { glow, metal } = surfaces;
    for (let k = 0; k < 6; k += 1) {
      const angle = (k / 6) * Math.PI * 2;
      const at = [Math.sin(angle) * 0.1, 0.62 * h, 0.28 + Math.cos(angle) * 0.1] as const;
      // The two tilts are the cosine and sine of the petal's own angle, so the tips lean away from
      // the centre like an open flower. At k = 0 the petal is in front and tips forwards by 0.6
      // radians.
      s.add(cone(0.05, 0.17, 4), glow, { at, turn: [Math.cos(angle) * 0.6, 0, -Math.sin(angle) * 0.6] });
    }
    s.add(ring(0.27, 0.02), metal, { at: [0, 0.95 * h, -0.14] });
  },
  // Height is ignored here and the lengths are fixed, so a new value in `MINION_HEIGHTS` does not
  // resize this body.
  vanguard: (s, _height, { body, dark, metal, glow }) => {
    // A stone guardian beast that rolls forward behind its own head.
    s.add(ball(0.34), body, { at: [0, 0.42, 0], scale: [1, 0.92, 1.05] });
    s.add(ring(0.33, 0.045), metal, { at: [0, 0.34, 0], turn: [Math.PI / 2, 0, 0] });
    s.add(ball(0.22), body, { at: [0, 0.56, 0.28], scale: [1.1, 0.95, 0.9] });
    s.add(box(0.24, 0.1, 0.14), dark, { at: [0, 0.48, 0.46] });
    for (const x of [-1, 1]) {
      s.add(ball(0.04, 6, 5), glow, { at: [x * 0.1, 0.62, 0.47] });
      s.add(cone(0.05, 0.2, 5), metal, { at: [x * 0.16, 0.78, 0.24], turn: [-0.3, 0, -x * 0.5] });
      for (const z of [-0.2, 0.2]) {
        // The sign of `share` is the product of the left/right and front/back signs. Diagonal legs
        // therefore swing together and the other pair swings against them, as in a trot: front
        // right and back left both get 0.5. The joint is given as height and z, near the top of
        // the leg.
        const limb = { kind: 'stride', joint: [0.25, z], share: x * Math.sign(z) * 0.5 } as const;
        s.add(cylinder(0.085, 0.1, 0.24, 7), dark, { at: [x * 0.2, 0.12, z], limb });
      }
    }
    for (let k = 0; k < 5; k += 1) {
      // Five lumps form a mane from 0.15π to 0.85π (27 to 153 degrees). The third one, at 0.5π, is
      // exactly on top, which keeps the arc symmetric.
      const angle = Math.PI * (0.15 + 0.175 * k);
      const at = [Math.cos(angle) * 0.24, 0.56 + Math.sin(angle) * 0.24, 0.12] as const;
      s.add(ball(0.09, 6, 5), metal, { at });
    }
  },
  cannon: (s, _height, { body, dark, metal, glow, side }) => {
    // A dragon-mouthed mortar on a war cart.
    s.add(box(0.62, 0.14, 1.0), dark, { at: [0, 0.36, -0.05] });
    // Planks are 0.18 deep at a spacing of 0.2, which leaves dark gaps of 0.02. Their centres run
    // from -0.45 to 0.35, evenly around the middle of the chassis at -0.05.
    for (let k = 0; k < 5; k += 1) s.add(box(0.66, 0.05, 0.18), WOOD, { at: [0, 0.45, -0.45 + 0.2 * k] });
    for (const x of [-1, 1]) {
      s.add(box(0.1, 0.2, 1.1), body, { at: [x * 0.33, 0.52, -0.05] });
      s.add(cylinder(0.12, 0.24, 0.3, 4), body, { at: [x * 0.24, 0.66, 0.02], scale: [0.5, 1, 1] });
      for (const z of [-0.34, 0.28]) {
        s.add(crystal(0.075), metal, { at: [x * 0.33, 0.64, z * 1.6] });
        // A quarter turn around z lays the axis of the wheel along the axle.
        s.within({ at: [x * 0.45, 0.25, z], turn: [0, 0, Math.PI / 2] }, () => {
          s.add(cylinder(0.25, 0.25, 0.08, 10), dark);
          s.add(cylinder(0.17, 0.17, 0.1, 8), WOOD);
          // After that turn, local y points to negative x. The minus sign thus pushes the hub
          // outwards on both sides of the cart.
          s.add(crystal(0.09), metal, { at: [0, -x * 0.03, 0] });
        });
      }
    }
    // The barrel is modelled upright with its mouth at positive y. The turn lays it forwards but
    // keeps it raised by 0.4 radians, about 23 degrees. Negative local z then becomes the upper
    // side, which is where horns and eyes go.
    s.within({ at: [0, 0.8, 0.08], turn: [Math.PI / 2 - 0.4, 0, 0] }, () => {
      // Pairs of radius and position along the axis, from the closed rear end to the mouth.
      const barrel = [
        [0.01, -0.5],
        [0.17, -0.44],
        [0.22, -0.26],
        [0.15, 0.24],
        [0.16, 0.36],
      ] as const;
      s.add(turned(barrel, 10), { ...body, metalness: 0.4, roughness: 0.35 });
      // Each band must be wider than the barrel at its place, or it would vanish inside. At 0.04
      // the barrel measures about 0.18 between its neighbouring profile points, and the band 0.19.
      for (const [y, radius] of [
        [-0.26, 0.23],
        [0.04, 0.19],
      ] as const)
        s.add(cylinder(radius, radius, 0.06, 10), metal, { at: [0, y, 0] });
      s.add(hewn(cylinder(0.23, 0.16, 0.22, 6)), metal, { at: [0, 0.42, 0] });
      // The dragon's head ends at 0.42 + 0.11 = 0.53. A disc of 0.02 centred there stands out by
      // 0.01, so the glow is not buried in the metal.
      s.add(cylinder(0.13, 0.13, 0.02, 8), glow, { at: [0, 0.53, 0] });
      for (const x of [-1, 1]) {
        s.add(cone(0.045, 0.32, 4), BONE, { at: [x * 0.15, 0.26, -0.25], turn: [-2.4, 0, -x * 0.3] });
        s.add(crystal(0.045), glow, { at: [x * 0.1, 0.44, -0.17] });
      }
    });
    s.add(cylinder(0.02, 0.02, 0.9, 5), WOOD, { at: [0.3, 0.95, -0.46] });
    // Half the top width plus the offset, 0.21 + 0.08 = 0.29, brings the edge of the flag to the
    // pole at x = 0.3.
    s.add(cloth({ topWidth: 0.42, bottomWidth: 0.3, top: 1.38, bottom: 0.96, back: [0.48, 0.54] }), side, {
      at: [0.08, 0, 0],
    });
  },
  super: (s, h, surfaces) => {
    addGeneral(s, h, surfaces);
    const inHand = { at: [0.46, 0.42 * h, 0.2], turn: [0.5, 0, -0.1], limb: weaponArm(h) } as const;
    s.add(blade(0.2, 0.95, 0.06), EDGE, inHand);
    // Narrower but thicker than the steel blade (0.08 against 0.06), so the glow shows as a strip
    // on both faces. Both blades need the same placement.
    s.add(blade(0.07, 0.9, 0.08), surfaces.glow, inHand);
  },
  super_ranged: (s, h, surfaces) => {
    addGeneral(s, h, surfaces);
    const halo = { at: [0, 0.76 * h, -0.26], turn: [0, 0, 0.5] } as const;
    s.add(ring(0.3, 0.024), surfaces.metal, halo);
    s.within({ limb: weaponArm(h) }, () => {
      s.add(crystal(0.17, 1), surfaces.glow, { at: [0.46, 0.66 * h, 0.3] });
      s.add(ring(0.22, 0.02), surfaces.metal, { at: [0.46, 0.66 * h, 0.3], turn: [1.1, 0, 0] });
    });
  },
  warlord: (s, h, surfaces) => {
    addGeneral(s, h, surfaces);
    for (const x of [-1, 1]) {
      s.add(cylinder(0.016, 0.016, 0.9, 4), WOOD, {
        at: [x * 0.2, 0.95 * h, -0.24],
        turn: [-0.2, 0, -x * 0.3],
      });
      // The banners hang at 1.2 times the height, so this figure is taller than its `h`.
      s.add(box(0.3, 0.24, 0.015), surfaces.side, { at: [x * 0.44, 1.2 * h, -0.3], turn: [0, 0, -x * 0.3] });
    }
    s.within({ limb: weaponArm(h) }, () => {
      s.add(cylinder(0.025, 0.025, 1.5, 5), WOOD, { at: [0.4, 0.56 * h, 0.18], turn: [0.15, 0, 0] });
      // The blade shares the tilt of the shaft and starts at its upper end: 0.18 + 0.75 · sin 0.15
      // is about 0.29 in z. A different tilt or length of the shaft requires a new position here.
      s.add(blade(0.16, 0.4, 0.05), EDGE, { at: [0.4, 1.1 * h, 0.3], turn: [0.15, 0, 0] });
    });
  },
};

/** The arm that attacks, with everything it holds. */
function weaponArm(h: number): Limb {
  // The joint is the shoulder, as height and z.
  return { kind: 'strike', joint: [0.58 * h, 0], share: 1 };
}

/** Boots, a lamellar coat and a crested helmet. */
function addSoldier(s: FigureSculptor, h: number, surfaces: MinionSurfaces): void {
  const { body, dark, metal } = surfaces;
  addLegs(s, h, dark);
  addArmour(s, h, 0.24, surfaces);
  for (const x of [-1, 1]) {
    // The right arm strikes; the left one swings at half share while walking, around a shoulder of
    // the same height.
    const limb = x > 0 ? weaponArm(h) : ({ kind: 'stride', joint: [0.58 * h, 0], share: 0.5 } as const);
    s.add(hewn(cone(0.13, 0.11, 5)), body, { at: [x * 0.24, 0.64 * h, 0], turn: [0, 0, -x * 0.5] });
    s.add(cylinder(0.05, 0.06, 0.26, 5), dark, { at: [x * 0.27, 0.48 * h, 0.07], turn: [-0.7, 0, 0], limb });
  }
  s.within({ at: [0, 0.79 * h, 0.01] }, () => {
    addFace(s);
    addHelmet(s, surfaces);
    s.add(cone(0.035, 0.14, 4), metal, { at: [0, 0.27, -0.07] });
  });
}

/** A breastplate over a skirt of plates in two tiers. */
function addArmour(s: FigureSculptor, h: number, width: number, { body, dark, metal }: MinionSurfaces): void {
  // Widths scale with `width`, heights with `h`. The lower tier spans 0.17 to 0.31 of the height
  // and the upper one 0.28 to 0.42; belt and chest continue from there. Keep these overlaps,
  // otherwise gaps open between the plates.
  s.add(hewn(cylinder(0.9 * width, 1.12 * width, 0.14 * h, 8)), dark, { at: [0, 0.24 * h, 0] });
  s.add(hewn(cylinder(0.74 * width, 1.04 * width, 0.14 * h, 8)), body, { at: [0, 0.35 * h, 0] });
  s.add(cylinder(0.8 * width, 0.8 * width, 0.045 * h, 8), metal, { at: [0, 0.43 * h, 0] });
  const chest = [
    [0.72 * width, 0.44 * h],
    [0.95 * width, 0.59 * h],
    [0.35 * width, 0.69 * h],
  ] as const;
  s.add(turned(chest, 8), body, { scale: [1, 1, 0.88] });
}

/** Shaped around the origin, for a soldier of the common size. */
function addFace(s: FigureSculptor): void {
  s.add(ball(0.15, 8, 6), SKIN);
  // The eyes lie about 0.142 from the centre of the head, just below its surface at 0.15, so
  // half-sunk crystals remain visible.
  for (const x of [-1, 1]) s.add(crystal(0.028), BLACK_HAIR, { at: [x * 0.058, 0.02, 0.128] });
}

/** A helmet that leaves the face free, with a neck guard and a long tassel. */
function addHelmet(s: FigureSculptor, { body, dark, metal }: MinionSurfaces): void {
  // Tilting backwards lifts the front rim off the eyes and lowers the neck guard.
  s.within({ at: [0, 0.055, -0.015], turn: [-0.32, 0, 0] }, () => {
    const bowl = [
      [0.17, 0],
      [0.15, 0.09],
      [0.08, 0.16],
      [0.01, 0.19],
    ] as const;
    s.add(hewn(turned(bowl, 8)), body);
    s.add(cylinder(0.175, 0.19, 0.04, 8), metal);
    s.add(cylinder(0.15, 0.2, 0.12, 8), dark, { at: [0, -0.06, -0.05], scale: [1, 1, 0.8] });
    s.add(cone(0.055, 0.28, 5), BONE, { at: [0, 0.19, -0.14], turn: [-1.5, 0, 0] });
  });
}

/** A long robe, wide sleeves and a ribbed hat. */
function addRobedCaster(s: FigureSculptor, h: number, { body, dark, metal, side }: MinionSurfaces): void {
  const robe = [
    [0.27, 0.05],
    [0.21, 0.28 * h],
    [0.15, 0.48 * h],
    [0.18, 0.6 * h],
    [0.07, 0.68 * h],
  ] as const;
  s.add(draped(robe, { count: 5, depth: 0.08 }), body);
  s.add(cylinder(0.27, 0.3, 0.06, 10), dark, { at: [0, 0.04, 0] });
  s.add(cylinder(0.165, 0.18, 0.05, 8), metal, { at: [0, 0.45 * h, 0] });
  s.add(box(0.11, 0.36 * h, 0.02), STRAW, { at: [0, 0.25 * h, 0.235], turn: [-0.3, 0, 0] });
  for (const x of [-1, 1]) {
    const arm = { at: [x * 0.23, 0.5 * h, 0.08], turn: [-0.7, 0, x * 0.4] } as const;
    // The right sleeve gets the striking limb even for casters that hold nothing; the left one
    // gets none.
    s.within({ ...arm, limb: x > 0 ? weaponArm(h) : undefined }, () => {
      s.add(cylinder(0.04, 0.11, 0.28, 6), body);
      s.add(cylinder(0.115, 0.125, 0.05, 6), dark, { at: [0, -0.15, 0] });
    });
  }
  s.within({ at: [0, 0.79 * h, 0.01] }, () => {
    addFace(s);
    s.within({ at: [0, 0.08, -0.03], turn: [-0.36, 0, 0] }, () => {
      s.add(cylinder(0.25, 0.27, 0.02, 10), STRAW);
      // Half the cone's height is 0.085, so its base lies at 0.01, exactly on top of the brim.
      s.add(hewn(cone(0.225, 0.17, 10)), side, { at: [0, 0.095, 0] });
      s.add(crystal(0.045), metal, { at: [0, 0.19, 0] });
    });
  });
}

/** A tall commander in armour, with a halo that is visible from far away. */
function addGeneral(s: FigureSculptor, h: number, surfaces: MinionSurfaces): void {
  const { body, dark, metal, glow, side } = surfaces;
  addLegs(s, h, dark, 1.6);
  addArmour(s, h, 0.37, surfaces);
  s.add(crystal(0.1), glow, { at: [0, 0.56 * h, 0.29], scale: [1, 1.3, 0.6] });
  for (const x of [-1, 1]) {
    // The shoulder plates have no limb and stay in place while the right arm below them strikes.
    s.within({ at: [x * 0.4, 0.66 * h, 0], turn: [0, 0, -x * 0.45] }, () => {
      s.add(hewn(cylinder(0.17, 0.24, 0.1, 6)), dark, { at: [x * 0.03, -0.09, 0] });
      s.add(cylinder(0.2, 0.215, 0.035, 6), metal, { at: [0, -0.02, 0] });
      s.add(hewn(cylinder(0.08, 0.185, 0.1, 6)), body, { at: [0, 0.045, 0] });
      s.add(cone(0.05, 0.18, 4), metal, { at: [0, 0.17, 0] });
    });
    s.within({ limb: x > 0 ? weaponArm(h) : undefined }, () => {
      s.add(cylinder(0.09, 0.11, 0.36, 6), body, {
        at: [x * 0.45, 0.52 * h, 0.07],
        turn: [-0.45, 0, x * 0.1],
      });
      s.add(ball(0.11, 6, 4), dark, { at: [x * 0.46, 0.42 * h, 0.18] });
    });
  }
  s.add(cloth({ topWidth: 0.7, bottomWidth: 1, top: 0.68 * h, bottom: 0.1 * h, back: [0.26, 0.56] }), side);
  // Helmet parts are made for the common head size, so the whole group is enlarged. A dark ball
  // replaces the face, and the glowing bars below serve as eyes.
  s.within({ at: [0, 0.79 * h, 0.03], scale: 1.25 }, () => {
    s.add(ball(0.15, 8, 6), dark);
    addHelmet(s, surfaces);
    for (const x of [-1, 1]) {
      s.add(box(0.06, 0.03, 0.03), glow, { at: [x * 0.06, 0.025, 0.13], turn: [0, x * 0.4, x * 0.3] });
      s.add(blade(0.07, 0.28, 0.025), metal, { at: [x * 0.03, 0.11, 0.15], turn: [-0.2, 0, -x * 0.6] });
    }
  });
  s.add(ring(0.42, 0.022, Math.PI * 2, 24), glow, { at: [0, 0.8 * h, -0.3] });
  for (let k = 0; k < 8; k += 1) {
    const angle = (k / 8) * Math.PI * 2;
    // The rays are 0.14 long and centred at 0.49, so they start right at the halo's radius of 0.42
    // and end at 0.56. Turning by the negative angle points them outwards.
    const at = [Math.sin(angle) * 0.49, 0.8 * h + Math.cos(angle) * 0.49, -0.3] as const;
    s.add(cone(0.03, 0.14, 4), metal, { at, turn: [0, 0, -angle] });
  }
}

function addLegs(s: FigureSculptor, h: number, dark: Surface, girth = 1): void {
  for (const x of [-1, 1]) {
    // Opposite signs make the legs alternate. The hip joint at 0.34 of the height is hidden behind
    // the armour skirt, whose lower edge is at 0.17.
    const limb = { kind: 'stride', joint: [0.34 * h, 0], share: x * 0.7 } as const;
    // The centre is at half the leg's length, which puts the foot on the ground. `girth` also
    // widens the stance, so thick legs do not merge.
    const at = [x * 0.1 * girth, 0.13 * h, 0] as const;
    s.add(cylinder(0.065 * girth, 0.08 * girth, 0.26 * h, 7), dark, { at, limb });
  }
}
