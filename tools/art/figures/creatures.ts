/*
 * Builds ten creature figures out of simple solids such as balls, cones, crystals and tubes bent
 * along a few points. One set of dyed surfaces is made once and handed to a builder per creature,
 * which adds its solids to the sculptor it is given; the dragon and the hydra have their builders
 * in the dragons module. In the builders here y points up, creatures face +z, and a side factor x
 * of -1 or 1 mirrors paired parts. Moving parts carry a limb with a joint and a signed share,
 * where equal signs move together and opposite signs move against each other.
 */
import { BONE, GOLD, matte } from '#client/assets/fallback/figure-palette';
import type { FigureSculptor, Placement } from '#client/assets/fallback/figure-sculptor';
import type { Surface } from '#client/assets/fallback/figure-shape';
import {
  ball,
  boulder,
  box,
  cone,
  crystal,
  cylinder,
  dome,
  hewn,
  ring,
  tube,
} from '#client/assets/fallback/solids';
import { addDragon, addHydra } from './dragons';
import { dyes, type Shapes, sculpt } from './shapes';

/** The surfaces that all parts of a creature share. */
export type CreatureSurfaces = Record<'hide' | 'belly' | 'dark' | 'glow' | 'eye', Surface>;

/**
 * The keys of the returned object name the finished figures. All of them draw on the same surfaces
 * object, so a builder that needs another colour spreads a surface into a new object instead of
 * changing the shared one.
 */
export function sculptMonsters(): Shapes {
  const surfaces = dyes(['hide', 'belly', 'dark'], ['glow', 'eye']);
  // Adapts a builder that takes the sculptor and the surfaces to the one-argument callback that
  // sculpt expects. The two giants call sculpt directly because their builder needs a third
  // argument.
  const make = (add: (s: FigureSculptor, surfaces: CreatureSurfaces) => void) =>
    sculpt(1, (s) => add(s, surfaces));
  return {
    dragon: make(addDragon),
    hydra: make(addHydra),
    siegeBeast: make(addSiegeBeast),
    flameApe: make(addFlameApe),
    bird: make(addBird),
    wolf: make(addWolf),
    toad: make(addToad),
    crab: make(addCrab),
    crystalGiant: sculpt(1, (s) => addStoneGiant(s, surfaces, surfaces.glow)),
    mossGiant: sculpt(1, (s) => addStoneGiant(s, surfaces, matte(0x5d7a48))),
  };
}

/** Floating boulders, held together by the light between them. */
function addStoneGiant(
  s: FigureSculptor,
  { hide, dark, glow, eye }: CreatureSurfaces,
  growth: Surface,
): void {
  // The second argument of boulder differs for each stone: 1 to 4 here, then 6 + x, 9 + x, 12 + x
  // and 15 + x in the loop, which give 5 and 7, 8 and 10, 11 and 13, 14 and 16. Keep new numbers
  // distinct so that no two stones are built from the same arguments.
  s.add(boulder(0.42, 1, 1), hide, { at: [0, 0.82, 0], scale: [1.2, 0.95, 0.95] });
  s.add(boulder(0.34, 2), dark, { at: [0, 0.52, 0], scale: [1, 0.8, 0.9] });
  s.add(boulder(0.21, 3), dark, { at: [0, 1.2, 0.18], scale: [1, 0.95, 1] });
  s.add(boulder(0.2, 4), hide, { at: [0, 1.33, 0.2], scale: [1.25, 0.45, 1.1] });
  // The chest crystal stays glow for both giants; growth replaces the surface only on the shoulder
  // and back crystals.
  s.add(crystal(0.12), glow, { at: [0, 0.82, 0.38], scale: [1, 1.4, 0.6] });
  for (const x of [-1, 1]) {
    s.add(ball(0.04, 6, 5), eye, { at: [x * 0.085, 1.22, 0.35] });
    s.add(boulder(0.27, 6 + x), hide, { at: [x * 0.54, 0.98, 0], scale: [1, 0.85, 1] });
    // For a stride the joint holds a height and a z. The arm has share x * 0.4 and the leg on the
    // same side -x * 0.45, so each arm swings against the leg below it.
    const arm = { kind: 'stride', joint: [0.95, 0], share: x * 0.4 } as const;
    s.add(boulder(0.17, 9 + x), dark, { at: [x * 0.62, 0.66, 0.06], scale: [0.9, 1.3, 0.9], limb: arm });
    s.add(boulder(0.25, 12 + x), hide, { at: [x * 0.64, 0.36, 0.12], limb: arm });
    const leg = { kind: 'stride', joint: [0.45, 0], share: -x * 0.45 } as const;
    s.add(boulder(0.21, 15 + x), dark, { at: [x * 0.24, 0.2, 0], scale: [1, 1.1, 1.15], limb: leg });
    s.add(crystal(0.16), growth, {
      at: [x * 0.5, 1.24, -0.06],
      scale: [0.6, 1.5, 0.6],
      turn: [0, 0, -x * 0.4],
    });
  }
  // Crystals along the back lean backwards by 0.5 and sideways by their own x, so the middle one,
  // at x 0, has no sideways lean while its neighbours spread apart.
  for (const [x, z, size] of [
    [0, -0.32, 0.24],
    [-0.22, -0.24, 0.17],
    [0.2, -0.28, 0.19],
  ] as const) {
    s.add(crystal(size), growth, { at: [x, 1.12, z], scale: [0.55, 1.6, 0.55], turn: [-0.5, 0, -x] });
  }
}

/** A broad-armed ape with a burning mane. */
function addFlameApe(s: FigureSculptor, { hide, belly, dark, glow, eye }: CreatureSurfaces): void {
  s.add(ball(0.42, 14, 10), hide, { at: [0, 0.8, -0.06], scale: [1.15, 1, 0.9] });
  // The belly ball reaches z 0.15 + 0.3 * 0.75 = 0.375, while the body behind it ends at -0.06 +
  // 0.42 * 0.9 = 0.318. That difference is what makes the lighter belly show at the front.
  s.add(ball(0.3, 12, 9), belly, { at: [0, 0.7, 0.15], scale: [1, 1.05, 0.75] });
  s.add(ball(0.22, 12, 9), hide, { at: [0, 1.14, 0.2] });
  s.add(ball(0.13, 10, 7), belly, { at: [0, 1.08, 0.36], scale: [1.15, 0.85, 0.75] });
  s.add(box(0.3, 0.05, 0.08), dark, { at: [0, 1.225, 0.365], turn: [0.2, 0, 0] });
  for (const x of [-1, 1]) {
    s.add(ball(0.04, 7, 6), eye, { at: [x * 0.085, 1.175, 0.395] });
    s.add(cone(0.025, 0.11, 5), BONE, { at: [x * 0.06, 1.06, 0.47], turn: [0.1, 0, 0] });
    const horn = [
      [x * 0.16, 1.26, 0.16],
      [x * 0.3, 1.38, 0.16],
      [x * 0.3, 1.54, 0.26],
    ] as const;
    // The function scales the tube's radius along its path, from 1.15 at the root to 0.15 at the
    // tip, so the horn ends narrow but not at zero.
    s.add(
      tube(horn, 0.055, (t) => 1.15 - t, { along: 7, around: 6 }),
      BONE,
    );
    // Shoulder, arm, fist and flames share one limb, so they turn about the same joint and stay
    // attached while the ape walks.
    s.within({ limb: { kind: 'stride', joint: [0.98, 0], share: x * 0.4 } }, () => {
      s.add(ball(0.235, 11, 8), hide, { at: [x * 0.47, 0.98, 0] });
      const arm = [
        [x * 0.5, 0.92, 0],
        [x * 0.68, 0.66, 0.04],
        [x * 0.64, 0.34, 0.2],
      ] as const;
      // The arm thickens downwards, from 0.9 to 1.25 times 0.15. It ends at a radius of 0.1875,
      // which nearly equals the 0.19 of the fist and hides the seam.
      s.add(
        tube(arm, 0.15, (t) => 0.9 + 0.35 * t, { along: 7, around: 10 }),
        hide,
      );
      s.add(ball(0.19, 10, 8), dark, { at: [x * 0.63, 0.24, 0.24], scale: [1, 0.85, 1.15] });
      for (const [y, z] of [
        [0.62, -0.1],
        [0.46, -0.02],
      ] as const) {
        s.add(cone(0.07, 0.28, 5), glow, { at: [x * 0.8, y, z], turn: [-0.7, 0, -x * 0.9] });
      }
    });
    const leg = { kind: 'stride', joint: [0.5, 0], share: -x * 0.45 } as const;
    s.add(cylinder(0.17, 0.15, 0.4, 9), dark, { at: [x * 0.22, 0.24, -0.06], limb: leg });
    s.add(ball(0.15, 9, 7), dark, { at: [x * 0.23, 0.07, 0.03], scale: [1, 0.5, 1.4], limb: leg });
  }
  // Thirteen flames fan from angle -1.7 to 1.7 around the head. The factor back is 1 in the middle
  // and 0.25 at both ends: at k = 6 the flame sits at y 1.32 and is 0.6 long, at k = 0 it sits at
  // y 1.14 and is 0.42 long.
  for (let k = 0; k < 13; k += 1) {
    const angle = ((k - 6) / 6) * 1.7;
    const back = 1 - Math.abs(k - 6) / 8;
    const at = [Math.sin(angle) * 0.3, 1.08 + 0.24 * back, -0.08 - 0.14 * back] as const;
    const flame = { at, turn: [-0.75, 0, -Math.sin(angle) * 0.8] } as const;
    // Odd flames copy glow and replace its colour alone. With an odd number of flames, both ends
    // and the middle keep the plain glow.
    s.add(cone(0.1, 0.36 + 0.24 * back, 5), k % 2 === 0 ? glow : { ...glow, color: 0xffd25a }, flame);
  }
  for (const [y, size] of [
    [1.02, 0.42],
    [0.82, 0.36],
    [0.62, 0.28],
  ] as const) {
    s.add(cone(0.1, size, 5), glow, { at: [0, y, -0.44], turn: [-1.25, 0, 0] });
  }
}

/** A mountain wolf with a mane of ice. */
function addWolf(s: FigureSculptor, surfaces: CreatureSurfaces): void {
  const { hide, belly, dark, glow, eye } = surfaces;
  const spine = [
    [0, 0.62, -0.6],
    [0, 0.66, -0.25],
    [0, 0.72, 0.15],
    [0, 0.9, 0.46],
  ] as const;
  // The spine runs from rump to neck. Its girth is 0.72 at the rump, swells to 1.27 near t = 0.63
  // for the chest and falls to about 1.05 at the neck.
  s.add(
    tube(spine, 0.27, (t) => 0.72 + 0.55 * Math.sin(t * 2.5), { along: 14, around: 10 }),
    hide,
  );
  s.add(ball(0.235, 12, 9), hide, { at: [0, 1.02, 0.58], scale: [1, 0.9, 1.05] });
  // A cone points up until it is turned. A quarter turn about x aims it at +z, and the extra 0.1
  // dips the muzzle slightly; its tip ends near z 1.07, where the nose is placed.
  s.add(cone(0.125, 0.38, 7), belly, { at: [0, 0.95, 0.88], turn: [Math.PI / 2 + 0.1, 0, 0] });
  s.add(ball(0.048, 7, 6), dark, { at: [0, 0.97, 1.07] });
  for (const x of [-1, 1]) {
    s.add(cone(0.08, 0.26, 5), dark, {
      at: [x * 0.14, 1.28, 0.5],
      turn: [-0.2, 0, -x * 0.25],
      scale: [1, 1, 0.6],
    });
    s.add(ball(0.036, 7, 6), eye, { at: [x * 0.115, 1.07, 0.76] });
    s.add(cone(0.09, 0.3, 5), belly, { at: [x * 0.2, 0.92, 0.56], turn: [0.5, 0, x * 2.1] });
  }
  addWolfLegs(s, surfaces);
  s.add(ball(0.25, 10, 7), belly, { at: [0, 0.72, 0.42], scale: [0.95, 1.15, 0.9] });
  const tail = [
    [0, 0.68, -0.62],
    [0, 0.78, -0.92],
    [0.05, 1.02, -1.14],
  ] as const;
  // The sine begins at 0.15 and ends at 0.97 of a half turn, so the tail is bushy in the middle
  // and thin, but never zero, at its ends: girth about 0.57 at the root, 1.25 at its widest and
  // 0.12 at the tip.
  s.add(
    tube(tail, 0.13, (t) => 1.25 * Math.sin(Math.PI * (0.15 + 0.82 * t)), { along: 8, around: 8 }),
    hide,
  );
  // The ruff opens around the neck, with the longest hair along the back.
  for (let k = 0; k < 11; k += 1) {
    // The angle runs from -2.1 to 2.1, short of a full circle, which leaves a gap at the throat.
    // The middle hair at k = 5 stands on top at y 1.1, the outer ones at about y 0.77.
    const angle = ((k - 5) / 5) * 2.1;
    const at = [Math.sin(angle) * 0.22, 0.88 + Math.cos(angle) * 0.22, 0.32] as const;
    const turn = [-1.1, 0, -Math.sin(angle) * 0.9] as const;
    s.add(cone(0.085, 0.34, 5), k % 2 === 0 ? belly : hide, { at, turn });
  }
  // Each crystal is 0.17 further back and 0.035 lower than the one before, following the slope of
  // the back.
  for (let k = 0; k < 5; k += 1) {
    s.add(crystal(0.11), glow, {
      at: [0, 1.02 - 0.035 * k, 0.14 - 0.17 * k],
      scale: [0.45, 1.5, 0.7],
      turn: [-0.6, 0, 0],
    });
  }
}

/**
 * Builds four legs from two sides and two z positions. Each leg bends through four points, and its
 * tube and paw share a limb whose joint has the leg's own z, so it swings from its own hip.
 */
function addWolfLegs(s: FigureSculptor, { hide, dark }: CreatureSurfaces): void {
  for (const x of [-1, 1]) {
    // The second number shifts the lower joint backwards: 0.04 for a front leg, 0.14 for a hind
    // leg, which gives the hind legs their stronger bend. The sign of z also picks the stride: x =
    // 1 in front and x = -1 behind both get 0.7, the other two -0.7.
    for (const [z, knee] of [
      [0.3, -0.04],
      [-0.46, -0.14],
    ] as const) {
      const leg = [
        [x * 0.17, 0.68, z],
        [x * 0.22, 0.44, z + 0.04],
        [x * 0.21, 0.24, z + knee],
        [x * 0.21, 0.04, z],
      ] as const;
      // Diagonally opposite legs move together.
      s.within({ limb: { kind: 'stride', joint: [0.6, z], share: x * Math.sign(z) * 0.7 } }, () => {
        // The squared term gathers the thickness at the top: 2.7 times the radius at the hip,
        // about 1.4 halfway down and 1 at the paw.
        s.add(
          tube(leg, 0.06, (t) => 1 + 1.7 * (1 - t) * (1 - t), { along: 6, around: 7 }),
          hide,
        );
        s.add(ball(0.085, 7, 5), dark, { at: [x * 0.21, 0.05, z + 0.04], scale: [1, 0.7, 1.4] });
      });
    }
  }
}

/** A fire crane whose wings are always spread. */
function addBird(s: FigureSculptor, { hide, belly, dark, glow, eye }: CreatureSurfaces): void {
  s.add(ball(0.26), hide, { at: [0, 0.78, 0], scale: [0.85, 0.9, 1.35] });
  s.add(ball(0.19), belly, { at: [0, 0.72, 0.1], scale: [0.9, 0.85, 1.2] });
  const neck = [
    [0, 0.88, 0.26],
    [0, 1.1, 0.42],
    [0, 1.28, 0.42],
  ] as const;
  s.add(
    tube(neck, 0.1, (t) => 1.1 - 0.4 * t, { along: 6, around: 6 }),
    hide,
  );
  s.add(ball(0.12, 8, 6), hide, { at: [0, 1.32, 0.45] });
  s.add(cone(0.045, 0.26, 5), glow, { at: [0, 1.31, 0.66], turn: [Math.PI / 2, 0, 0] });
  for (const x of [-1, 1]) {
    s.add(ball(0.025, 6, 5), eye, { at: [x * 0.07, 1.36, 0.54] });
    const leg = { kind: 'stride', joint: [0.6, 0], share: x * 0.6 } as const;
    s.add(cylinder(0.03, 0.03, 0.56, 5), dark, { at: [x * 0.11, 0.28, 0], limb: leg });
    // Unlike a stride, the wing's joint holds an x and a height. Both the x and the share change
    // sign with the side, so the wings mirror each other.
    const wing = { kind: 'wing', joint: [x * 0.18, 0.9], share: x } as const;
    // From the body outwards the feathers move from x 0.36 to 0.88 and shorten from 0.62 to 0.46.
    // Their spacing of 0.13 is smaller than their width of 0.24, so they overlap into a closed
    // wing.
    for (let k = 0; k < 5; k += 1) {
      const at = [x * (0.36 + 0.13 * k), 0.96 + 0.03 * k, -0.04 - 0.07 * k] as const;
      const feather = {
        at,
        turn: [-Math.PI / 2 + 0.1, 0, x * (0.25 + 0.16 * k)],
        scale: [1, 1, 0.25],
      } as const;
      s.add(cone(0.12, 0.62 - 0.04 * k, 4), k % 2 === 0 ? hide : glow, { ...feather, limb: wing });
    }
  }
  // One number drives both place and angle: x = 0.1 puts a tail feather at 0.16 and turns it by
  // 0.2, while 0 keeps the middle one straight.
  for (const [x, surface] of [
    [-0.1, glow],
    [0, hide],
    [0.1, glow],
  ] as const) {
    s.add(cone(0.06, 0.8, 4), surface, { at: [x * 1.6, 0.84, -0.66], turn: [-Math.PI / 2 - 0.25, 0, x * 2] });
  }
  s.add(cone(0.05, 0.24, 4), glow, { at: [0, 1.46, 0.38], turn: [-0.6, 0, 0] });
}

/** A golden toad on its treasure, with a coin between its lips. */
function addToad(s: FigureSculptor, { hide, belly, dark, glow, eye }: CreatureSurfaces): void {
  s.add(ball(0.52, 14, 9), hide, { at: [0, 0.5, -0.14], turn: [-0.45, 0, 0], scale: [1.1, 0.82, 1.2] });
  s.add(ball(0.42, 12, 7), belly, { at: [0, 0.52, 0.3], scale: [1.12, 0.75, 0.95] });
  s.within({ at: [0, 0.7, 0.36], turn: [-0.2, 0, 0] }, () => {
    // Positions in this callback are relative to the tilted frame, so dome, mouth and coin open
    // upwards as one piece. To change how wide the mouth gapes, turn the frame and not the single
    // parts.
    s.add(dome(0.44, 0.5, 14), hide, { scale: [1.14, 0.62, 0.98] });
    s.add(cylinder(0.42, 0.4, 0.06, 14), matte(0x6a1a16), { at: [0, -0.02, 0], scale: [1.14, 1, 0.98] });
    // The coin's centre at z 0.48 lies beyond the lip, which ends at 0.44 * 0.98, about 0.43, so
    // the coin sticks out of the mouth.
    s.add(ring(0.11, 0.05, Math.PI * 2, 12), GOLD, {
      at: [0, -0.02, 0.48],
      turn: [Math.PI / 2 + 0.4, 0, 0],
      scale: [1, 1, 0.5],
    });
  });
  for (const x of [-1, 1]) {
    s.add(ball(0.14, 8, 6), hide, { at: [x * 0.27, 0.95, 0.4] });
    // The toad's own eye colour goes into a copy, because the other creatures share the eye
    // surface.
    s.add(ball(0.095, 8, 6), { ...eye, color: 0xe0301c }, { at: [x * 0.29, 0.98, 0.47] });
    s.within({ limb: { kind: 'stride', joint: [0.5, 0.3], share: x * 0.35 } }, () => {
      const foreleg = [
        [x * 0.4, 0.52, 0.26],
        [x * 0.58, 0.3, 0.34],
        [x * 0.48, 0.05, 0.5],
      ] as const;
      s.add(
        tube(foreleg, 0.11, (t) => 1.2 - 0.55 * t, { along: 5, around: 7 }),
        hide,
      );
      // The toes are added inside the limb's callback so that they follow the leg. The hind legs
      // below use the opposite sign of share, which pairs each foreleg with the hind leg
      // diagonally across.
      addToes(s, dark, { at: [x * 0.48, 0.04, 0.5], turn: [0, -x * 0.2, 0] });
    });
    s.within({ limb: { kind: 'stride', joint: [0.35, -0.4], share: -x * 0.3 } }, () => {
      s.add(ball(0.24, 9, 6), hide, {
        at: [x * 0.6, 0.26, -0.3],
        turn: [-0.4, x * 0.5, 0],
        scale: [0.85, 1, 1.5],
      });
      addToes(s, dark, { at: [x * 0.62, 0.06, -0.26], turn: [0, x * 0.8, 0], scale: 1.25 });
    });
  }
  // Jade warts in three rows along the back.
  for (const [y, z] of [
    [0.97, 0.06],
    [0.94, -0.18],
    [0.82, -0.42],
    [0.62, -0.62],
  ] as const) {
    s.add(crystal(0.09), glow, { at: [0, y, z] });
    for (const x of [-1, 1]) s.add(ball(0.065, 6, 4), dark, { at: [x * 0.27, y - 0.07, z + 0.02] });
  }
}

/**
 * Sets three toes on an arc of radius 0.11 around the foot. Each is turned by the same angle that
 * places it, so its long axis points away from the centre: a spread of 0.6 gives x 0.062 and z
 * 0.091.
 */
function addToes(s: FigureSculptor, surface: Surface, foot: Placement): void {
  s.within(foot, () => {
    for (const spread of [-0.6, 0, 0.6]) {
      const at = [Math.sin(spread) * 0.11, 0, Math.cos(spread) * 0.11] as const;
      s.add(ball(0.05, 6, 4), surface, { at, turn: [0, spread, 0], scale: [1, 0.8, 2.6] });
    }
  });
}

/**
 * The shell and six legs are mirrored by x like the other creatures, but the claw arms get no
 * limb, so they take no part in the stride.
 */
function addCrab(s: FigureSculptor, { hide, belly, dark, glow, eye }: CreatureSurfaces): void {
  s.add(dome(0.5, 0.5, 14), hide, { at: [0, 0.34, 0], scale: [1.25, 0.75, 0.95] });
  // The underside fits just inside the shell, 0.6 against 0.625 in width and 0.468 against 0.475
  // in depth. Its top at y 0.35 rises slightly above the shell's edge at 0.34, which closes the
  // gap.
  s.add(cylinder(0.6, 0.42, 0.14, 14), belly, { at: [0, 0.28, 0], scale: [1, 1, 0.78] });
  for (const [x, z] of [
    [0, 0],
    [-0.28, 0.05],
    [0.28, 0.05],
  ] as const) {
    s.add(crystal(0.11), glow, { at: [x, 0.7 - Math.abs(x) * 0.3, z - 0.05], scale: [1, 1.2, 1] });
  }
  for (const x of [-1, 1]) {
    s.add(cylinder(0.018, 0.018, 0.2, 4), dark, { at: [x * 0.14, 0.62, 0.36] });
    s.add(ball(0.05, 6, 5), eye, { at: [x * 0.14, 0.73, 0.36] });
    for (let k = 0; k < 3; k += 1) {
      const z = -0.26 + 0.24 * k;
      // The sign flips with both side and row, so neighbouring legs step in turn. With x = 1, rows
      // 0 and 2 move together with row 1 of the other side, leaving three legs for each half of
      // the step.
      const leg = { kind: 'stride', joint: [0.3, z], share: (k % 2 === 0 ? x : -x) * 0.5 } as const;
      // The growing factors on z splay the legs: the rear foot lands at -0.351 instead of -0.26,
      // the front one at 0.297 instead of 0.22.
      const bend = [
        [x * 0.46, 0.3, z],
        [x * 0.78, 0.44, z * 1.2],
        [x * 0.98, 0.02, z * 1.35],
      ] as const;
      s.add(
        tube(bend, 0.06, (t) => 1.1 - 0.7 * t, { along: 6, around: 5 }),
        dark,
        { limb: leg },
      );
    }
    const arm = [
      [x * 0.44, 0.34, 0.3],
      [x * 0.72, 0.42, 0.5],
      [x * 0.56, 0.4, 0.78],
    ] as const;
    s.add(tube(arm, 0.075, undefined, { along: 6, around: 6 }), hide);
    s.add(ball(0.17, 8, 6), hide, { at: [x * 0.5, 0.42, 0.9], scale: [0.8, 0.7, 1.2] });
    // The spread both separates the two pincers and turns them; on the side x = 1 they sit at x
    // 0.425 and 0.575.
    for (const spread of [-0.3, 0.3]) {
      s.add(cone(0.065, 0.26, 5), belly, {
        at: [x * 0.5 + spread * 0.25, 0.42, 1.12],
        turn: [1.57, 0, spread],
      });
    }
  }
}

/** A siege tortoise with gilded plates on its back, and a battering ram as its head. */
function addSiegeBeast(s: FigureSculptor, { hide, belly, dark, glow, eye }: CreatureSurfaces): void {
  s.add(cylinder(0.66, 0.54, 0.22, 16), dark, { at: [0, 0.44, -0.12], scale: [1, 1, 1.25] });
  // The plates overlap towards the tail.
  for (let k = 0; k < 5; k += 1) {
    // The sine covers 0.2 to 0.8 of a half turn, so the middle plate is the largest: size 0.7 at k
    // = 2 and about 0.59 at both ends.
    const share = k / 4;
    const size = 0.44 + 0.26 * Math.sin(Math.PI * (0.2 + 0.6 * share));
    const at = [0, 0.5, 0.46 - 0.32 * k] as const;
    s.add(dome(size, 0.5, 16), hide, { at, turn: [-0.24, 0, 0], scale: [1, 0.95, 0.62] });
    // A half ring with the plate's own size gilds its edge. Its height factor of 0.96 slightly
    // exceeds the plate's 0.95, which keeps the gold outside the shell.
    s.add(ring(size, 0.032, Math.PI, 20), GOLD, {
      at: [0, 0.5, at[2] + 0.05],
      turn: [-0.14, 0, 0],
      scale: [1, 0.96, 1],
    });
    // The height repeats the plate's factor of 0.95 so that the crystal sits on its crown, at y
    // 1.165 for the largest plate. Change both factors together.
    s.add(crystal(0.15), glow, {
      at: [0, 0.5 + size * 0.95, at[2] - 0.06],
      scale: [0.6, 1.5, 0.8],
      turn: [-0.5, 0, 0],
    });
  }
  s.add(ball(0.32, 14, 10), dark, { at: [0, 0.6, 0.82], scale: [1.1, 0.9, 0.95] });
  // The quarter turn brings the cylinder's narrow end, radius 0.13, to the front.
  s.add(hewn(cylinder(0.13, 0.27, 0.26, 6)), GOLD, { at: [0, 0.62, 1.1], turn: [Math.PI / 2 + 0.12, 0, 0] });
  s.add(crystal(0.13), glow, { at: [0, 0.9, 0.98], turn: [0.7, 0, 0], scale: [0.8, 1.6, 0.8] });
  for (const x of [-1, 1]) {
    s.add(ball(0.055, 8, 6), eye, { at: [x * 0.27, 0.72, 0.98] });
    const horn = [
      [x * 0.24, 0.82, 0.9],
      [x * 0.56, 0.92, 0.86],
      [x * 0.62, 0.74, 1.18],
      [x * 0.46, 0.66, 1.42],
    ] as const;
    s.add(
      tube(horn, 0.105, (t) => 1.15 - 0.9 * t, { along: 12, around: 8 }),
      BONE,
    );
    for (const z of [-0.55, 0.42]) {
      // The gold band below reuses this limb; with a different one it would drift off the leg
      // during a step.
      const leg = { kind: 'stride', joint: [0.42, z], share: x * Math.sign(z) * 0.4 } as const;
      s.add(cylinder(0.18, 0.21, 0.42, 9), belly, { at: [x * 0.52, 0.21, z], limb: leg });
      s.add(ring(0.2, 0.03), GOLD, { at: [x * 0.52, 0.12, z], turn: [Math.PI / 2, 0, 0], limb: leg });
    }
  }
}
