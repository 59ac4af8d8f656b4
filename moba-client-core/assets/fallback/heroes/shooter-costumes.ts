/*
 * Builds the bodies, clothes and weapons of two heroes out of simple solids. In both costumes,
 * `dress` starts with the shared body parts and then adds details at fixed places on a figure of
 * height 1, whereas `arm` works round a hand at the origin. Positive z is forward. Most surfaces
 * are created once per call and shared by several parts; the hero's `look` supplies the glow and
 * side colours, so these details follow the hero while the cloth stays fixed.
 */
import { blend, glowing, matte, metal } from '#client/assets/fallback/figure-palette';
import {
  addArms,
  addBelt,
  addCape,
  addCollar,
  addHead,
  addLegs,
  addLongHair,
  addPauldrons,
  addRobe,
  addTorso,
} from '#client/assets/fallback/hero-body';
import type { HeroCostume } from '#client/assets/fallback/heroes/hero-costume';
import { ball, box, cone, crystal, cylinder, ring, tube, turned } from '#client/assets/fallback/solids';

/** The frost huntress: a snow leopard's collar, a hood, and a bow of ice. */
export const AERIA: HeroCostume = {
  cape: 0x2f6f96,
  dress: (s, look) => {
    const fur = matte(0xd9e0e6, 0.95);
    const coat = matte(0x3f86b0, 0.65);
    const leather = matte(0x3a4a5c);
    const hair = matte(0xdfeaf6, 0.45);
    addLegs(s, leather, fur, 0.95);
    addTorso(s, coat, 0.92);
    addRobe(s, look, { hem: 0.26, width: 0.155, surface: coat, edge: fur });
    // The spread makes a changed copy, so the leather trim applies to the belt alone and `look`
    // keeps its own trim for the later calls.
    addBelt(s, { ...look, trim: leather }, 0.94);
    addArms(s, look, { sleeve: coat, cuff: fur, glove: leather, bulk: 0.95 });
    addCape(s, look, { width: 0.42, hem: 0.14 });
    // Places the fur collar as an oval, wider (0.125) than deep (0.095). The cosine lowers it in
    // front: the first ball, at angle 0, sits at 0.735 - 0.012 = 0.723, and those at the back are
    // higher.
    for (let k = 0; k < 13; k += 1) {
      const angle = (k / 13) * Math.PI * 2;
      const at = [Math.sin(angle) * 0.125, 0.735 - 0.012 * Math.cos(angle), Math.cos(angle) * 0.095] as const;
      s.add(ball(0.046, 8, 6), fur, { at });
      // Spots sit on the even balls, pushed outward by 22 % and raised so that they show on the
      // fur. As 13 is odd, balls 12 and 0 are neighbours and both have one.
      if (k % 2 === 0)
        s.add(ball(0.013, 6, 5), matte(0x6b7884), { at: [at[0] * 1.22, at[1] + 0.028, at[2] * 1.22] });
    }
    addHead(s, { hair });
    addLongHair(s, hair, 0.52, 0.05);
    const hood = [
      [0.118, 0.77],
      [0.128, 0.85],
      [0.112, 0.93],
      [0.06, 0.985],
      [0.004, 1.0],
    ] as const;
    s.add(turned(hood, 16), coat, { at: [0, 0.005, -0.036], turn: [-0.16, 0, 0], scale: [1, 1, 0.98] });
    // The arc covers 243 degrees. Turned back by 31.5, it runs from -31.5 to 211.5 degrees, which
    // centres it on the top and leaves the gap below the chin. A different arc needs a different
    // turn.
    s.add(ring(0.108, 0.02, Math.PI * 1.35, 20), fur, {
      at: [0, 0.868, 0.052],
      turn: [-0.35, 0, -Math.PI * 0.175],
    });
    s.add(crystal(0.024), look.glow, { at: [0, 0.972, 0.066], scale: [0.8, 1.3, 0.6] });
    // The quiver holds more than the one arrow that she needs.
    s.within({ at: [0.09, 0.6, -0.15], turn: [-0.15, 0, -0.45] }, () => {
      s.add(cylinder(0.046, 0.036, 0.32, 10), leather);
      s.add(ring(0.046, 0.009), look.side, { at: [0, 0.13, 0], turn: [Math.PI / 2, 0, 0] });
      for (const [x, z] of [
        [0, 0.02],
        [-0.02, -0.012],
        [0.02, -0.012],
      ] as const) {
        s.add(cone(0.017, 0.1, 4), look.glow, { at: [x, 0.22, z], turn: [Math.PI, 0, 0] });
      }
    });
  },
  arm: (s, { glow }) => {
    const ice = { color: 0x8fdcf8, roughness: 0.15, metalness: 0.1, glow: 0.22 };
    const grip = matte(0xe9f2f8, 0.5);
    // Half the height of the bow. The limb's ends and the string both use it, and both lie at z =
    // -0.1, so the string meets the tips.
    const half = 0.46;
    const limb = [
      [0, -half, -0.1],
      [0, -half * 0.72, 0.05],
      [0, -half * 0.3, 0.06],
      [0, 0, 0.02],
      [0, half * 0.3, 0.06],
      [0, half * 0.72, 0.05],
      [0, half, -0.1],
    ] as const;
    // Thickest at the grip and thinner toward the tips: the factor is 1.25 at t = 0.5 and 0.6 at
    // both ends.
    s.add(
      tube(limb, 0.023, (t) => 1.25 - 1.3 * Math.abs(t - 0.5), { along: 26, around: 7 }),
      ice,
    );
    s.add(cylinder(0.027, 0.027, 0.12, 8), grip, { at: [0, 0, 0.02] });
    for (const y of [-1, 1]) {
      s.add(crystal(0.045), glow, { at: [0, y * half * 0.66, 0.065], scale: [0.5, 1.6, 0.7] });
      s.add(crystal(0.03), glow, { at: [0, y * half * 0.36, 0.085], scale: [0.5, 1.3, 0.8] });
    }
    s.add(cylinder(0.0035, 0.0035, half * 2, 4), glow, { at: [0, 0, -0.1] });
    // The quarter turn about x lays the arrow along z. The shaft reaches from -0.12 to 0.28 and
    // the head starts at 0.27, so they overlap slightly and no gap shows.
    s.add(cylinder(0.007, 0.007, 0.4, 5), grip, { at: [0, 0, 0.08], turn: [Math.PI / 2, 0, 0] });
    s.add(cone(0.022, 0.08, 5), glow, { at: [0, 0, 0.31], turn: [Math.PI / 2, 0, 0] });
  },
};

/** The thunder constable: a lacquered hat, flying fish in gold thread, and a long gun. */
export const VALERIA: HeroCostume = {
  cape: 0x1f4a58,
  dress: (s, look) => {
    const coat = matte(0x2b5a68, 0.55);
    const gold = metal(0xe6bb58, 0.28);
    const black = matte(0x1c1b22, 0.35);
    const hair = matte(0x3a1f24, 0.45);
    addLegs(s, black, black, 0.97);
    addTorso(s, coat, 0.93);
    addRobe(s, look, { hem: 0.17, width: 0.175, surface: coat, edge: gold });
    addBelt(s, { ...look, trim: black }, 0.95);
    addArms(s, look, { sleeve: coat, cuff: gold, glove: black });
    addPauldrons(s, black, gold, 0.95);
    addCollar(s, look.side, 0.03);
    addCape(s, look, { width: 0.4, hem: 0.18 });
    // Multiplying by -1 and 1 mirrors the fish across the chest. Each one tapers from 1.2 to 0.5
    // of the radius as it rises.
    for (const x of [-1, 1]) {
      const fish = [
        [x * 0.02, 0.52, 0.1],
        [x * 0.075, 0.57, 0.108],
        [x * 0.04, 0.625, 0.115],
        [x * 0.09, 0.675, 0.092],
      ] as const;
      s.add(
        tube(fish, 0.011, (t) => 1.2 - 0.7 * t, { along: 12, around: 5 }),
        gold,
      );
    }
    addHead(s, { hair });
    addLongHair(s, hair, 0.56, 0.042);
    const hat = [
      [0.222, 0.928],
      [0.215, 0.94],
      [0.098, 0.95],
      [0.09, 1.02],
      [0.05, 1.055],
      [0.004, 1.06],
    ] as const;
    s.add(turned(hat, 24), black, { at: [0, -0.01, -0.01], turn: [-0.05, 0, 0] });
    // A ring stands upright by default, so a quarter turn lays it flat. The extra -0.05 repeats
    // the tilt of the hat and must change together with it.
    s.add(ring(0.22, 0.009, Math.PI * 2, 32), gold, {
      at: [0, 0.92, -0.01],
      turn: [Math.PI / 2 - 0.05, 0, 0],
    });
    s.add(ring(0.097, 0.012, Math.PI * 2, 22), look.side, {
      at: [0, 0.952, -0.01],
      turn: [Math.PI / 2 - 0.05, 0, 0],
    });
    s.add(crystal(0.026), look.glow, { at: [0, 0.99, 0.085], scale: [0.8, 1.2, 0.5] });
    for (const x of [-1, 1]) {
      // Five beads hang down each side from 0.9 to 0.78, with gold at both ends of the string.
      for (let k = 0; k < 5; k += 1) {
        s.add(ball(0.0095, 6, 5), k % 2 === 0 ? gold : look.glow, { at: [x * 0.112, 0.9 - k * 0.03, 0.03] });
      }
    }
  },
  arm: (s, { glow }) => {
    const brass = metal(0xe0b04c, 0.28);
    const steel = metal(0x4a5560, 0.35);
    const stock = matte(0x6a3a26, 0.5);
    // Carried upright like a lance: the barrel points up and forward.
    s.add(box(0.03, 0.2, 0.07), stock, { at: [0, -0.13, -0.02], turn: [0.16, 0, 0] });
    s.add(box(0.034, 0.24, 0.05), stock, { at: [0, 0.05, 0] });
    s.add(cylinder(0.017, 0.021, 0.78, 9), steel, { at: [0, 0.42, 0.012] });
    s.add(cylinder(0.029, 0.022, 0.07, 9), brass, { at: [0, 0.82, 0.012] });
    // The two middle bands, at 0.36 and 0.52, glow; the outer two are brass.
    for (const y of [0.2, 0.36, 0.52, 0.68]) {
      s.add(ring(0.024, 0.0065), y > 0.3 && y < 0.6 ? glow : brass, {
        at: [0, y, 0.012],
        turn: [Math.PI / 2, 0, 0],
      });
    }
    s.add(cylinder(0.017, 0.017, 0.2, 9), brass, { at: [0, 0.2, -0.042] });
    // Thinner than the brass tube around it but 0.006 longer, so the light shows only as a disc at
    // each end.
    s.add(cylinder(0.014, 0.014, 0.206, 9), glowing(blend(0x6df1ff, 0xffffff, 0.3), 1), {
      at: [0, 0.2, -0.042],
    });
    s.add(ball(0.017, 7, 6), glow, { at: [0, 0.87, 0.012] });
  },
};
