/*
 * Describes three heavy fighters as recipes of solids and surfaces: a machine built almost wholly
 * by hand, and two armoured men who start from the shared body helpers. dress makes the body and,
 * for the two men, the shield on the side away from the weapon; arm makes what the weapon hand
 * carries, with that hand at the origin. Sizes are shares of the hero's height. Parts that move
 * together are added inside one within call, so that they share a frame or a limb.
 */
import { blend, glowing, matte, metal, WOOD } from '#client/assets/fallback/figure-palette';
import type { FigureSculptor } from '#client/assets/fallback/figure-sculptor';
import {
  addArms,
  addBelt,
  addCape,
  addHead,
  addLegs,
  addPauldrons,
  addRobe,
  addTorso,
  type HeroLook,
  WEAPON_ARM,
} from '#client/assets/fallback/hero-body';
import type { HeroCostume } from '#client/assets/fallback/heroes/hero-costume';
import {
  ball,
  box,
  cone,
  crystal,
  cylinder,
  dome,
  plate,
  ring,
  tube,
  turned,
} from '#client/assets/fallback/solids';

/** The machine guardian: a bronze shell with light running through it, and fists like anvils. */
export const AGIS: HeroCostume = {
  weaponLean: [0, 0, 0],
  dress: (s, look) => {
    const shell = metal(0x3f9088, 0.4);
    const dark = metal(0x23383a, 0.55);
    const bronze = metal(0xd9a441, 0.32);
    const core = { ...look.glow, glow: 1.5 };
    for (const x of [-1, 1]) {
      // The share changes sign with x, so the two legs swing against each other about a joint at
      // hip height, 0.4. A leg part added outside this callback would not move with the leg.
      s.within({ limb: { kind: 'stride', joint: [0.4, 0], share: -x * 0.6 } }, () => {
        s.add(cylinder(0.07, 0.055, 0.2, 10), dark, { at: [x * 0.1, 0.31, 0] });
        s.add(ball(0.06, 10, 8), bronze, { at: [x * 0.105, 0.215, 0.015] });
        s.add(cylinder(0.06, 0.1, 0.17, 10), shell, { at: [x * 0.11, 0.1, 0] });
        s.add(box(0.15, 0.05, 0.23), bronze, { at: [x * 0.11, 0.025, 0.035] });
      });
    }
    const hull = [
      [0.1, 0.38],
      [0.15, 0.42],
      [0.17, 0.5],
      [0.235, 0.62],
      [0.225, 0.74],
      [0.13, 0.81],
    ] as const;
    // The profile gives radii from the hips up; the z scale flattens the widest 0.235 to a depth
    // of about 0.193.
    s.add(turned(hull, 16), shell, { scale: [1, 1, 0.82] });
    s.add(ring(0.165, 0.02), bronze, { at: [0, 0.47, 0], turn: [Math.PI / 2, 0, 0], scale: [1, 0.85, 1] });
    s.add(cylinder(0.072, 0.088, 0.05, 14), bronze, {
      at: [0, 0.64, 0.175],
      turn: [Math.PI / 2 - 0.12, 0, 0],
    });
    // Its centre lies about on the surface of the hull, so roughly the front half of the light
    // shows.
    s.add(ball(0.062, 12, 9), core, { at: [0, 0.645, 0.192], scale: [1, 1, 0.55] });
    s.add(box(0.1, 0.17, 0.016), look.side, { at: [0, 0.42, 0.15], turn: [0.08, 0, 0] });
    // The head sits low between the shoulders.
    s.add(dome(0.105, 0.55, 16), shell, { at: [0, 0.845, 0.05], scale: [1, 1.05, 1.05] });
    s.add(cylinder(0.1, 0.085, 0.07, 14), dark, { at: [0, 0.82, 0.05] });
    s.add(box(0.13, 0.024, 0.03), core, { at: [0, 0.85, 0.145] });
    s.add(box(0.02, 0.08, 0.15), bronze, { at: [0, 0.95, 0.03] });
    for (const x of [-1, 1]) {
      s.add(cylinder(0.035, 0.042, 0.2, 9), bronze, { at: [x * 0.1, 0.82, -0.17], turn: [-0.3, 0, 0] });
      s.add(cylinder(0.028, 0.028, 0.02, 9), core, { at: [x * 0.1, 0.92, -0.2], turn: [-0.3, 0, 0] });
      // The arm at positive x uses the weapon's limb so that it moves with the fist that arm
      // builds. The other one swings with a share of -0.4 against the 0.6 of the leg on its side,
      // as in walking.
      const limb = x > 0 ? WEAPON_ARM : ({ kind: 'stride', joint: [0.7, 0], share: -0.4 } as const);
      s.within({ limb }, () => {
        s.add(ball(0.125, 14, 10), shell, { at: [x * 0.275, 0.725, 0], scale: [1, 0.95, 1.05] });
        s.add(ring(0.118, 0.016), bronze, { at: [x * 0.283, 0.705, 0], turn: [Math.PI / 2, 0, 0] });
        s.add(box(0.09, 0.014, 0.12), look.side, { at: [x * 0.29, 0.843, 0], turn: [0, 0, -x * 0.25] });
        s.add(cylinder(0.055, 0.05, 0.16, 9), dark, {
          at: [x * 0.3, 0.59, 0.015],
          turn: [-0.15, 0, x * 0.1],
        });
        s.add(cylinder(0.1, 0.068, 0.2, 12), shell, {
          at: [x * 0.315, 0.44, 0.07],
          turn: [-0.45, 0, x * 0.06],
        });
        s.add(ring(0.096, 0.013), core, { at: [x * 0.315, 0.375, 0.1], turn: [Math.PI / 2 - 0.45, 0, 0] });
        // Only the free fist belongs to the body. The right one is made by arm, and adding it here
        // too would draw it twice.
        if (x < 0) addFist(s, look, [x * 0.318, 0.3, 0.135]);
      });
    }
  },
  // Hand and weapon are one: the right fist.
  arm: (s, look) => addFist(s, look, [0.318 - look.hand[0], 0.3 - look.hand[1], 0.135 - look.hand[2]]),
};

/**
 * Serves both hands. For the right one, arm passes the wanted body position minus look.hand,
 * because its origin is the hand: with a hand at x = 0.242 it passes 0.076, which lands at 0.318
 * again, the mirror of the left fist. This holds only while weaponLean stays zero, since a lean
 * would swing the offset away from the forearm.
 */
function addFist(s: FigureSculptor, { glow }: HeroLook, at: readonly [number, number, number]): void {
  const bronze = metal(0xd9a441, 0.32);
  // The same tilt of -0.45 as the forearm, so fist and arm stay in line.
  s.within({ at, turn: [-0.45, 0, 0] }, () => {
    s.add(box(0.17, 0.14, 0.16), bronze);
    for (const x of [-0.057, 0, 0.057]) {
      s.add(box(0.048, 0.06, 0.185), metal(0xf0c469, 0.3), { at: [x, -0.05, 0.01] });
    }
    s.add(crystal(0.042), glow, { at: [0, 0, 0.085], scale: [1, 1, 0.5] });
  });
}

/** The desert bulwark: a tower shield set with golden sand, and a war hammer. */
export const KAZIM: HeroCostume = {
  cape: 0x7a4a24,
  dress: (s, look) => {
    const plateMail = metal(0xc99a55, 0.4);
    const leather = matte(0x5a3a24);
    const linen = matte(0xf0e0bd, 0.8);
    addLegs(s, leather, plateMail, 1.25);
    addTorso(s, plateMail, 1.3);
    addRobe(s, look, { hem: 0.2, width: 0.185, surface: linen, edge: plateMail });
    addBelt(s, look, 1.3);
    addArms(s, look, { sleeve: leather, cuff: plateMail, glove: leather, bulk: 1.45 });
    addPauldrons(s, plateMail, look.side, 1.55);
    addCape(s, look, { width: 0.52 });
    addHead(s, { hair: leather, skin: matte(0xa8724c, 0.6) });
    // A turban round a spiked helmet.
    for (const [y, radius, girth, turn] of [
      [0.905, 0.095, 0.032, 0.12],
      [0.94, 0.082, 0.032, -0.14],
      [0.965, 0.06, 0.026, 0.1],
    ] as const) {
      // Each ring is higher and smaller than the one before and tilts to the other side, which
      // makes the rolls look wound over each other.
      s.add(ring(radius, girth, Math.PI * 2, 18), linen, {
        at: [0, y, -0.006],
        turn: [Math.PI / 2 - 0.1, turn, 0],
      });
    }
    s.add(dome(0.062, 0.5, 12), plateMail, { at: [0, 0.97, 0] });
    s.add(cone(0.024, 0.15, 8), plateMail, { at: [0, 1.09, 0] });
    s.add(crystal(0.026), look.glow, { at: [0, 0.93, 0.118] });
    s.add(ball(0.07, 11, 8), matte(0x2a1a14), { at: [0, 0.775, 0.045], scale: [1, 0.95, 0.75] });
    addTowerShield(s, look, plateMail);
  },
  arm: (s, { glow }) => {
    const iron = metal(0xb98a4c, 0.35);
    s.add(cylinder(0.019, 0.019, 0.78, 8), WOOD, { at: [0, 0.11, 0] });
    // The shaft ends at 0.5, inside the head, which spans 0.38 to 0.54, so no gap shows between
    // them.
    s.add(box(0.15, 0.16, 0.3), iron, { at: [0, 0.46, 0] });
    for (const z of [-0.15, 0.15]) s.add(box(0.18, 0.19, 0.045), metal(0xd0a050, 0.35), { at: [0, 0.46, z] });
    // Slightly larger than the head, so the band shows on its sides; the end plates are larger
    // still and cover it there.
    s.add(box(0.155, 0.028, 0.31), glow, { at: [0, 0.46, 0] });
    s.add(ball(0.03, 8, 6), iron, { at: [0, -0.29, 0] });
  },
};

/**
 * Draws the shield upright round its own centre; place then moves, turns and enlarges it as a
 * whole, so its position can change without touching the parts.
 */
function addTowerShield(s: FigureSculptor, look: HeroLook, rim: HeroLook['trim']): void {
  const outline = [
    [-0.15, 0.3],
    [0, 0.35],
    [0.15, 0.3],
    [0.165, -0.16],
    [0, -0.32],
    [-0.165, -0.16],
  ] as const;
  // Shrinks the outline towards the centre and so leaves a border of rim: the corner at [0.15,
  // 0.3] becomes [0.123, 0.258]. The inner plate is also thicker, or the outer one would hide it.
  const inner = outline.map(([x, y]) => [x * 0.82, y * 0.86] as const);
  const place = { at: [-0.27, 0.47, 0.15], turn: [-0.08, -0.5, 0], scale: 1.12 } as const;
  s.within({ ...place, limb: { kind: 'stride', joint: [0.69, 0], share: -0.12 } }, () => {
    s.add(plate(outline, 0.045), rim);
    s.add(plate(inner, 0.07), look.side, { at: [0, 0, 0.004] });
    s.add(ball(0.075, 12, 8), rim, { at: [0, 0.03, 0.03], scale: [1, 1, 0.45] });
    s.add(crystal(0.04), look.glow, { at: [0, 0.03, 0.07], scale: [1, 1, 0.5] });
    // Deeper than the inner plate (0.085 against 0.07), so the bars lie across the team's colour.
    for (const y of [0.2, -0.15]) s.add(box(0.27, 0.028, 0.085), rim, { at: [0, y, 0.004] });
  });
}

/** The forge master: a furnace door for a shield, its rim still red, and a beard like embers. */
export const ORIK: HeroCostume = {
  cape: 0x4a2a22,
  dress: (s, look) => {
    const leather = matte(0x6d4330, 0.75);
    const iron = metal(0x5b5a62, 0.5);
    const skin = matte(0xd09468, 0.6);
    const beard = matte(0xd9642a, 0.75);
    addLegs(s, matte(0x3a2c2a), iron, 1.3);
    addTorso(s, skin, 1.38);
    addBelt(s, { ...look, trim: iron }, 1.36);
    addRobe(s, look, { hem: 0.18, width: 0.18, surface: leather, edge: iron });
    // Leans back at the top to follow the chest; the two straps below carry on from it towards the
    // shoulders.
    s.add(box(0.2, 0.27, 0.02), leather, { at: [0, 0.58, 0.142], turn: [-0.1, 0, 0] });
    for (const x of [-1, 1]) {
      s.add(box(0.035, 0.22, 0.016), leather, { at: [x * 0.1, 0.69, 0.09], turn: [-0.6, 0, x * 0.2] });
    }
    addArms(s, look, { sleeve: skin, cuff: leather, glove: leather, bulk: 1.6 });
    // Only the shoulder on the weapon's side is armoured; the other stands behind the shield.
    s.add(dome(0.09, 0.5, 12), iron, { at: [0.225, 0.7, 0], turn: [0, 0, -0.4], scale: [1.1, 0.8, 1.15] });
    s.add(ring(0.092, 0.012), look.side, {
      at: [0.222, 0.705, 0],
      turn: [Math.PI / 2, -0.4, 0],
      scale: [1.1, 1.1, 1],
    });
    addHead(s, { hair: beard, skin, isBald: true });
    s.add(ball(0.085, 12, 9), beard, { at: [0, 0.765, 0.05], scale: [1.05, 1.25, 0.8] });
    s.add(cone(0.065, 0.17, 9), beard, { at: [0, 0.67, 0.085], turn: [Math.PI - 0.2, 0, 0] });
    for (const x of [-1, 1]) {
      s.add(cone(0.026, 0.12, 6), beard, { at: [x * 0.055, 0.79, 0.105], turn: [0.3, 0, x * 1.9] });
    }
    s.add(ring(0.098, 0.012), leather, { at: [0, 0.9, 0], turn: [Math.PI / 2 - 0.1, 0, 0] });
    addFurnaceDoor(s, look, iron);
  },
  arm: (s, { glow }) => {
    const iron = metal(0x6d6c76, 0.45);
    s.add(cylinder(0.02, 0.02, 0.62, 8), WOOD, { at: [0, 0.08, 0] });
    s.add(cylinder(0.082, 0.082, 0.24, 10), iron, { at: [0, 0.37, 0], turn: [Math.PI / 2, 0, 0] });
    for (const z of [-0.12, 0.12]) {
      // Wider than the head by 0.006, so the glowing bands show round both striking ends. The copy
      // sets their glow to 1 whatever the look brings.
      s.add(
        cylinder(0.088, 0.088, 0.04, 10),
        { ...glow, glow: 1 },
        { at: [0, 0.37, z], turn: [Math.PI / 2, 0, 0] },
      );
    }
  },
};

/**
 * Builds a round door in its own frame, facing positive z, and lets place put it in front of the
 * free arm. The limb has the same joint and share as the tower shield, so both shields move alike.
 */
function addFurnaceDoor(s: FigureSculptor, look: HeroLook, iron: HeroLook['trim']): void {
  const ember = glowing(0xff7a24, 1.25);
  const place = { at: [-0.29, 0.47, 0.16], turn: [0, -0.45, 0] } as const;
  s.within({ ...place, limb: { kind: 'stride', joint: [0.69, 0], share: -0.12 } }, () => {
    // The quarter turn lays the disc flat to the front. With a thickness of 0.05 its face is at z
    // = 0.025, the depth at which the details below are set.
    s.add(cylinder(0.245, 0.245, 0.05, 24), iron, { turn: [Math.PI / 2, 0, 0] });
    s.add(ring(0.24, 0.02, Math.PI * 2, 32), ember);
    s.add(ring(0.17, 0.015, Math.PI * 2, 28), look.side, { at: [0, 0, 0.026] });
    for (const x of [-0.08, 0, 0.08]) s.add(box(0.034, 0.2, 0.02), ember, { at: [x, 0, 0.025] });
    // Reaches z = 0.049, in front of the glowing bars that end at 0.035, so it crosses over them
    // like a latch.
    s.add(box(0.3, 0.03, 0.03), metal(blend(0x5b5a62, 0xffffff, 0.15), 0.4), { at: [0, 0, 0.034] });
    for (let k = 0; k < 8; k += 1) {
      const angle = (k / 8) * Math.PI * 2;
      // Eight rivets, 45 degrees apart, at 0.205: between the team's ring at 0.17 and the glowing
      // rim at 0.24.
      s.add(ball(0.016, 6, 5), look.trim, { at: [Math.cos(angle) * 0.205, Math.sin(angle) * 0.205, 0.026] });
    }
    // The grip lies behind the door, whose back is at z = -0.025: it starts at -0.03, bows out to
    // -0.08 and returns.
    s.add(
      tube(
        [
          [-0.05, 0.1, -0.03],
          [0, 0.1, -0.08],
          [0.05, 0.1, -0.03],
        ],
        0.012,
      ),
      iron,
    );
  });
}
