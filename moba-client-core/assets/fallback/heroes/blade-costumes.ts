/*
 * Describes four sword and staff heroes as recipes of solids and surfaces. In each, dress first
 * calls the shared body helpers and then places ornaments by hand, while arm builds the weapon
 * round the hand at the origin. Sizes are shares of the hero's height, with the feet near y = 0,
 * the top of the hair near 1 and the face towards positive z. Loops over x = -1 and 1 mirror a
 * part by multiplying its sideways positions and turns.
 */
import { BLACK_HAIR, GOLD, matte, metal, STEEL } from '#client/assets/fallback/figure-palette';
import {
  addArms,
  addBelt,
  addCape,
  addCollar,
  addHead,
  addLegs,
  addLongHair,
  addPair,
  addPauldrons,
  addRobe,
  addTorso,
} from '#client/assets/fallback/hero-body';
import type { HeroCostume } from '#client/assets/fallback/heroes/hero-costume';
import {
  ball,
  blade,
  box,
  cone,
  crystal,
  cylinder,
  ring,
  tube,
  turned,
  twoSided,
} from '#client/assets/fallback/solids';

/** The sword master whose blade is taller than he is. */
export const JIANXIAN: HeroCostume = {
  cape: 0x4a0d10,
  // The glove shares its surface with the legs, and the cuffs share the look's trim with the
  // topknot's crown, so a change to either shows in several places.
  dress: (s, look) => {
    const black = matte(0x2a1a1e);
    addLegs(s, black, look.trim, 1.08);
    addTorso(s, look.body, 1.1);
    addRobe(s, look, { hem: 0.2, width: 0.16 });
    addBelt(s, look, 1.1);
    addArms(s, look, { sleeve: look.body, cuff: look.trim, glove: black, bulk: 1.2 });
    addPauldrons(s, look.body, look.trim, 1.3);
    addCollar(s, look.trim, 0.035);
    addCape(s, look);
    addHead(s, { hair: BLACK_HAIR });
    // A topknot in a golden crown.
    s.add(ball(0.046, 9, 7), BLACK_HAIR, { at: [0, 1.0, -0.035] });
    s.add(cylinder(0.034, 0.044, 0.045, 8), look.trim, { at: [0, 0.972, -0.03] });
    addPair(s, look.trim, [0.05, 1.0, -0.03], [0, 0, -1.1], 0.1);
    s.add(crystal(0.02), look.glow, { at: [0, 0.975, 0.012] });
    addLongHair(s, BLACK_HAIR, 0.62, 0.045);
  },
  arm: (s, { trim, glow }) => {
    const water = { color: 0x9cf0ff, roughness: 0.2, metalness: 0.1, glow: 0.9 };
    s.add(cylinder(0.017, 0.017, 0.24, 8), matte(0x3a1418), { at: [0, -0.05, 0] });
    s.add(ball(0.03, 8, 6), trim, { at: [0, -0.18, 0] });
    s.add(box(0.2, 0.035, 0.06), trim, { at: [0, 0.085, 0] });
    s.add(crystal(0.035), glow, { at: [0, 0.085, 0.02] });
    // Three blades start at the same height. Each later one is narrower and shorter but thicker
    // (0.04, 0.046, 0.056), so it shows as a raised band; with equal thickness the inner ones
    // would be buried or flicker.
    s.add(blade(0.135, 0.92, 0.04), metal(0xc9434a, 0.28), { at: [0, 0.1, 0] });
    s.add(blade(0.09, 0.88, 0.046), STEEL, { at: [0, 0.1, 0] });
    s.add(blade(0.022, 0.8, 0.056), water, { at: [0, 0.1, 0] });
  },
};

/** The exiled immortal: white silk, wide sleeves, wine and a slender sword. */
export const LIBAI: HeroCostume = {
  cape: 0x2f8f86,
  dress: (s, look) => {
    const silk = matte(0xf6f4ea, 0.6);
    const jade = matte(0x3aa596, 0.5);
    addTorso(s, silk, 0.95);
    // The hem at 0.03 almost touches the ground, and no legs are added under it.
    addRobe(s, look, { hem: 0.03, width: 0.185, surface: silk, edge: jade });
    // The copy changes the trim for the belt alone; look stays as it was for the calls that
    // follow.
    addBelt(s, { ...look, trim: jade }, 0.97);
    addArms(s, look, { sleeve: silk, cuff: jade, isWide: true });
    for (const x of [-1, 1]) {
      // The opposite tilts bring the upper ends together near x = 0 and spread the lower ends to
      // about 0.09, like an upside-down V.
      s.add(box(0.028, 0.3, 0.014), jade, { at: [x * 0.045, 0.6, 0.104], turn: [-0.14, 0, x * 0.3] });
    }
    addHead(s, { hair: BLACK_HAIR });
    addLongHair(s, BLACK_HAIR, 0.36, 0.072);
    s.add(ball(0.04, 9, 7), BLACK_HAIR, { at: [0, 0.985, -0.03] });
    s.add(cylinder(0.007, 0.007, 0.2, 6), jade, { at: [0, 0.985, -0.03], turn: [0, 0, Math.PI / 2 + 0.12] });
    // Ribbons of the hair tie.
    for (const x of [-1, 1]) {
      const ribbon = [
        [x * 0.02, 0.97, -0.06],
        [x * 0.09, 0.86, -0.15],
        [x * 0.13, 0.66, -0.2],
      ] as const;
      // The joint repeats the height and depth of the ribbon's first point, where it is tied to
      // the hair. Move the two together, or the cloth will hang from the wrong place.
      s.add(
        tube(ribbon, 0.016, (t) => 1 - 0.4 * t, { along: 8, around: 5 }),
        look.side,
        { limb: { kind: 'cloth', joint: [0.97, -0.06], share: 0.9 } },
      );
    }
    const gourd = [
      [0.002, 0.09],
      [0.035, 0.075],
      [0.028, 0.045],
      [0.05, 0.015],
      [0.036, -0.03],
      [0.002, -0.04],
    ] as const;
    // The outline is written from top to bottom, while the other turned profiles here run upwards,
    // so it is reversed. The spread makes a copy first, since reverse works in place and the
    // outline is readonly.
    s.add(turned([...gourd].reverse(), 12), metal(0xc8843a, 0.4), { at: [-0.14, 0.39, 0.07] });
    // The gourd's waist is 0.045 above its origin, so at y = 0.435, and has a radius of 0.028; a
    // ring of 0.03 at 0.437 fits round it.
    s.add(ring(0.03, 0.008), look.side, { at: [-0.14, 0.437, 0.07], turn: [Math.PI / 2, 0, 0] });
  },
  arm: (s, { glow }) => {
    const jade = matte(0x3aa596, 0.4);
    s.add(cylinder(0.012, 0.013, 0.13, 8), jade, { at: [0, -0.02, 0] });
    s.add(box(0.085, 0.018, 0.03), GOLD, { at: [0, 0.05, 0] });
    s.add(blade(0.042, 0.62, 0.016), STEEL, { at: [0, 0.055, 0] });
    s.add(blade(0.012, 0.58, 0.022), glow, { at: [0, 0.055, 0] });
    const tassel = [
      [0, -0.09, 0],
      [0.02, -0.17, -0.03],
      [0.01, -0.26, -0.02],
    ] as const;
    // The factor grows from 0.7 at the knot to 1.7 at the end, so the tassel flares from about
    // 0.008 to 0.02.
    s.add(
      tube(tassel, 0.012, (t) => 0.7 + t, { along: 6, around: 5 }),
      matte(0x74e9dc),
    );
  },
};

/** The wind swordsman: a short tunic, a straw hat on the back and a scarf that never hangs still. */
export const LAN_ZEPHYR: HeroCostume = {
  dress: (s, look) => {
    const linen = matte(0xe6dcc2, 0.8);
    const wind = { ...matte(0x7fe3da, 0.55), glow: 0.12 };
    addLegs(s, matte(0x243244), matte(0x5a4634), 0.98);
    addTorso(s, look.body, 0.98);
    addRobe(s, look, { hem: 0.3, width: 0.14, edge: linen });
    addBelt(s, { ...look, trim: linen });
    addArms(s, look, { sleeve: look.body, cuff: linen });
    addHead(s, { hair: BLACK_HAIR });
    const tail = [
      [0, 0.95, -0.07],
      [0.03, 0.94, -0.17],
      [0.05, 0.82, -0.25],
      [0.08, 0.7, -0.27],
    ] as const;
    // Kept as a constant because the scarf reuses its kind and share and replaces only the joint.
    const sway = { kind: 'cloth', joint: [0.93, -0.06], share: 0.9 } as const;
    s.add(
      tube(tail, 0.04, (t) => 1.15 - 0.85 * t, { along: 9, around: 8 }),
      BLACK_HAIR,
      { limb: sway },
    );
    // The hat hangs on its cord between the shoulders.
    const brim = [
      [0.215, 0],
      [0.15, 0.028],
      [0.06, 0.075],
      [0.004, 0.09],
    ] as const;
    // Hat parts are placed in the hat's own upright frame, brim at y = 0. The turn of about -0.85
    // radians then points the crown backwards and up, so the hat can be moved as a whole here.
    s.within({ at: [0, 0.69, -0.15], turn: [-Math.PI / 2 + 0.72, 0, 0] }, () => {
      // The profile is an open shell, so its inside would not be drawn from below the brim without
      // the second face.
      s.add(twoSided(turned(brim, 20)), matte(0xd9b768, 0.85));
      s.add(ring(0.212, 0.009), look.trim, { turn: [Math.PI / 2, 0, 0] });
      s.add(ring(0.11, 0.006), matte(0xa8803e), { at: [0, 0.045, 0], turn: [Math.PI / 2, 0, 0] });
    });
    s.add(ring(0.072, 0.03), look.side, { at: [0, 0.742, 0], turn: [Math.PI / 2 - 0.12, 0, 0] });
    for (const [x, length] of [
      [-0.05, 0.42],
      [0.03, 0.33],
    ] as const) {
      // The length sets how far the end trails: 0.42 puts the last point at z = -0.62, and 0.33
      // puts it at -0.53. The longer end has the team's colour.
      const scarf = [
        [x, 0.745, -0.07],
        [x - 0.06, 0.72, -0.2],
        [x - 0.16, 0.7 - 0.1 * length, -0.2 - 0.45 * length],
        [x - 0.2, 0.64, -0.2 - length],
      ] as const;
      const strip = tube(scarf, 0.034, (t) => 1 - 0.35 * t, { along: 12, around: 6 });
      s.add(strip, x < 0 ? look.side : wind, { scale: [1, 1, 1], limb: { ...sway, joint: [0.74, -0.07] } });
    }
  },
  arm: (s, { trim, glow }) => {
    s.add(cylinder(0.013, 0.014, 0.17, 8), matte(0x22384c), { at: [0, -0.03, 0] });
    s.add(cylinder(0.04, 0.04, 0.012, 10), trim, { at: [0, 0.06, 0], scale: [1, 1, 0.7] });
    // Steel and glow need the same position and turn, or the strip would drift out of the middle
    // of the blade.
    s.add(blade(0.038, 0.74, 0.014), STEEL, { at: [0, 0.065, 0], turn: [0.03, 0, 0] });
    s.add(blade(0.01, 0.7, 0.02), glow, { at: [0, 0.065, 0], turn: [0.03, 0, 0] });
  },
};

/** The Great Sage: jade armour, golden fur and two pheasant plumes. */
export const WUKONG: HeroCostume = {
  cape: 0xb3281e,
  dress: (s, look) => {
    const fur = matte(0xd99a45, 0.9);
    const face = matte(0xf6cfa0, 0.7);
    const jade = { color: 0x3fa585, roughness: 0.35, metalness: 0.25 };
    const gold = metal(0xffc850, 0.25);
    addLegs(s, matte(0xa8281e), gold, 1.02);
    addTorso(s, jade, 1.02);
    addRobe(s, look, { hem: 0.27, width: 0.15, surface: matte(0xb3281e), edge: gold });
    addBelt(s, { ...look, trim: gold }, 1.04);
    addArms(s, look, { sleeve: fur, cuff: gold, glove: fur, bulk: 1.1 });
    addPauldrons(s, jade, gold, 1.2);
    addCape(s, look, { width: 0.42, hem: 0.16 });
    addHead(s, { hair: fur, skin: face });
    for (const x of [-1, 1]) {
      s.add(ball(0.045, 9, 7), fur, { at: [x * 0.085, 0.81, 0.02], scale: [0.8, 1.2, 0.9] });
      s.add(ball(0.034, 9, 7), face, { at: [x * 0.115, 0.86, -0.005], scale: [0.5, 1.1, 1] });
      // The plumes sweep up and far back over the head.
      const plume = [
        [x * 0.035, 0.98, 0.02],
        [x * 0.1, 1.2, -0.01],
        [x * 0.17, 1.3, -0.2],
        [x * 0.21, 1.2, -0.42],
        [x * 0.2, 1.05, -0.55],
      ] as const;
      // The joint is the height and depth of the plume's first point, just as for any hanging
      // cloth here; the small ball added afterwards covers that root.
      const limb = { kind: 'cloth', joint: [0.98, 0.02], share: 0.35 } as const;
      s.add(
        tube(plume, 0.02, (t) => 1.1 - 0.7 * t, { along: 18, around: 6 }),
        { ...matte(0xd8402c, 0.5), under: 0xffc850 },
        { limb },
      );
      s.add(ball(0.022, 7, 6), look.side, { at: plume[0] });
    }
    s.add(ring(0.1, 0.0135), gold, { at: [0, 0.905, 0], turn: [Math.PI / 2 - 0.14, 0, 0] });
    s.add(cone(0.026, 0.09, 6), gold, { at: [0, 0.945, 0.092], turn: [0.1, 0, 0] });
    const tail = [
      [0, 0.44, -0.09],
      [0.06, 0.34, -0.22],
      [0.16, 0.44, -0.3],
      [0.18, 0.58, -0.25],
    ] as const;
    // Undefined leaves the thickness to the default and only makes room for the detail settings.
    // Unlike the plumes, the tail gets no limb of its own.
    s.add(tube(tail, 0.019, undefined, { along: 12, around: 6 }), fur);
  },
  arm: (s, { glow }) => {
    const gold = metal(0xffc850, 0.22);
    s.add(cylinder(0.02, 0.02, 1.18, 10), metal(0x9c2a20, 0.35), { at: [0, 0.05, 0] });
    for (const y of [-0.53, 0.63]) {
      s.add(cylinder(0.032, 0.032, 0.2, 12), gold, { at: [0, y, 0] });
      // Taking away the sign moves each ring towards the hand: the cap at 0.63 gets its ring at
      // 0.54 and the one at -0.53 at -0.44, just inside the caps' inner ends.
      s.add(ring(0.033, 0.007), glow, { at: [0, y - Math.sign(y) * 0.09, 0], turn: [Math.PI / 2, 0, 0] });
    }
  },
};
