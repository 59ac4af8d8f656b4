/*
 * Describes four spell casters as recipes of solids and surfaces. In each, dress calls the shared
 * body helpers and then adds hair, headwear and the pieces that float round or behind the hero,
 * and arm builds what is held, with the hand at the origin. Sizes are shares of the hero's height
 * and the face looks towards positive z. Floating pieces are spread by angle, and their unevenness
 * comes from sines of the index, so a costume comes out the same each time it is built.
 */
import { blend, glowing, matte, metal, WOOD } from '#client/assets/fallback/figure-palette';
import {
  addArms,
  addBelt,
  addCape,
  addCollar,
  addHead,
  addLegs,
  addLongHair,
  addPair,
  addRobe,
  addTorso,
} from '#client/assets/fallback/hero-body';
import type { HeroCostume } from '#client/assets/fallback/heroes/hero-costume';
import {
  ball,
  box,
  cone,
  crystal,
  cylinder,
  plate,
  ring,
  tube,
  turned,
} from '#client/assets/fallback/solids';

/** The keeper of the stele: its broken tablets circle round him and rewrite themselves. */
export const KAZAR: HeroCostume = {
  cape: 0x2a2358,
  dress: (s, look) => {
    const gold = metal(0xd3a350, 0.32);
    const beard = matte(0xe9e6ee, 0.7);
    addTorso(s, look.body, 1.05);
    addRobe(s, look, { hem: 0.03, width: 0.2, edge: gold });
    addBelt(s, { ...look, trim: gold }, 1.05);
    addArms(s, look, { sleeve: look.body, cuff: gold, isWide: true });
    addCollar(s, gold, 0.03, 0.1);
    addCape(s, look, { width: 0.5, hem: 0.06 });
    addHead(s, { hair: beard, skin: matte(0xcb9a72, 0.6) });
    // The turn is a little short of half a circle, so the tip points down and slightly forward,
    // clear of the chest.
    s.add(cone(0.062, 0.26, 9), beard, { at: [0, 0.68, 0.085], turn: [Math.PI - 0.22, 0, 0] });
    // A scholar's hat with two stiff wings.
    s.add(turned(HAT, 14), matte(0x211c3f, 0.5), { at: [0, 0.9, -0.008] });
    s.add(ring(0.102, 0.011), gold, { at: [0, 0.912, -0.005], turn: [Math.PI / 2, 0, 0] });
    for (const x of [-1, 1]) {
      // Both turns take the sign of x, so each wing bends back and rises towards its outer end.
      s.add(box(0.2, 0.032, 0.01), matte(0x211c3f, 0.5), {
        at: [x * 0.2, 0.945, -0.07],
        turn: [0, x * 0.15, x * 0.08],
      });
    }
    s.add(crystal(0.024), look.glow, { at: [0, 0.965, 0.085] });
    const stone = matte(0x8d8a9c, 0.8);
    for (let k = 0; k < 5; k += 1) {
      // The offset of 0.6 keeps the first tablet from standing dead ahead: it lands at x = 0.21, z
      // = 0.31. The rest follow at steps of 72 degrees.
      const angle = (k / 5) * Math.PI * 2 + 0.6;
      const at = [Math.sin(angle) * 0.37, 0.6 + 0.05 * Math.sin(k * 2.1), Math.cos(angle) * 0.37] as const;
      // Position and turn use the same angle, so the flat face of each tablet looks straight out
      // from the hero.
      s.within({ at, turn: [0, angle, 0.12 * Math.sin(k * 3)] }, () => {
        s.add(box(0.11, 0.2, 0.024), stone);
        // At 0.03 deep against the stone's 0.024, the bars stick out by 0.003 on both faces and
        // can be read from either side.
        for (const y of [-0.055, 0, 0.055]) s.add(box(0.068, 0.016, 0.03), look.glow, { at: [0, y, 0] });
      });
    }
  },
  arm: (s, { glow }) => {
    const gold = metal(0xd3a350, 0.32);
    s.add(cylinder(0.017, 0.017, 1.02, 8), WOOD, { at: [0, 0.03, 0] });
    s.add(cylinder(0.05, 0.028, 0.07, 8), gold, { at: [0, 0.53, 0] });
    const shard = [
      [-0.07, 0],
      [0.065, 0.02],
      [0.085, 0.19],
      [0.01, 0.25],
      [-0.06, 0.16],
    ] as const;
    // The outline starts at y = 0, so this position is the foot of the shard, just above the
    // collar at 0.53; its top is at 0.81.
    s.add(plate(shard, 0.05), matte(0x8d8a9c, 0.8), { at: [0, 0.56, 0] });
    for (const y of [0.62, 0.67, 0.72]) s.add(box(0.08, 0.018, 0.06), glow, { at: [0.005, y, 0] });
  },
};

/**
 * Pairs of radius and height, from the brim up; the last radius is almost zero to close the top.
 * It stands below the costume that uses it, which works because it is read only when dress runs,
 * after the module has loaded.
 */
const HAT = [
  [0.104, 0],
  [0.1, 0.06],
  [0.07, 0.075],
  [0.074, 0.13],
  [0.004, 0.14],
] as const;

/** The weaver of fates: night-blue court dress before a disc of stars. */
export const LYRA: HeroCostume = {
  dress: (s, look) => {
    const gold = metal(0xf0c86e, 0.26);
    const hair = matte(0x2a2140, 0.45);
    addTorso(s, look.body, 0.88);
    addRobe(s, look, { hem: 0.02, width: 0.2, edge: gold });
    addBelt(s, { ...look, trim: gold }, 0.9);
    addArms(s, look, { sleeve: look.body, cuff: gold, isWide: true, bulk: 0.85 });
    addHead(s, { hair });
    addLongHair(s, hair, 0.4, 0.06);
    // Two rings of braided hair and a golden comb.
    for (const x of [-1, 1]) {
      s.add(ring(0.05, 0.022, Math.PI * 2, 16), hair, {
        at: [x * 0.075, 0.985, -0.03],
        turn: [0, x * 0.5, 0],
      });
      s.add(ball(0.016, 7, 6), look.glow, { at: [x * 0.075, 1.042, -0.03] });
    }
    addPair(s, gold, [0.03, 0.98, 0.03], [0, 0, -0.35], 0.1);
    s.add(crystal(0.024), look.glow, { at: [0, 0.965, 0.07] });
    // The full circle is spelled out so that the segment count can follow it; large rings get more
    // segments to stay round.
    s.add(ring(0.27, 0.0095, Math.PI * 2, 44), gold, { at: [0, 0.78, -0.155] });
    s.add(ring(0.215, 0.006, Math.PI * 2, 40), look.glow, { at: [0, 0.78, -0.155] });
    // Twelve marks as on a clock face, starting at the top. Every third one is a larger glowing
    // star at 0.3, just outside the gold ring, and the others sit on the ring at 0.27.
    for (let k = 0; k < 12; k += 1) {
      const angle = (k / 12) * Math.PI * 2;
      const isStar = k % 3 === 0;
      const reach = isStar ? 0.3 : 0.27;
      s.add(crystal(isStar ? 0.036 : 0.016), isStar ? look.glow : gold, {
        at: [Math.sin(angle) * reach, 0.78 + Math.cos(angle) * reach, -0.155],
        scale: [0.6, 1, 0.35],
        turn: [0, 0, -angle],
      });
    }
    // A long sash floats round her arms.
    for (const x of [-1, 1]) {
      const sash = [
        [x * 0.1, 0.66, -0.13],
        [x * 0.3, 0.62, -0.12],
        [x * 0.36, 0.44, 0],
        [x * 0.33, 0.22, -0.1],
        [x * 0.42, 0.08, -0.2],
      ] as const;
      // The factor falls from 1.2 to 0.8, so the sash narrows towards its free end.
      s.add(
        tube(sash, 0.022, (t) => 1.2 - 0.4 * t, { along: 18, around: 6 }),
        look.side,
        {
          limb: { kind: 'cloth', joint: [0.66, -0.1], share: 0.4 },
        },
      );
    }
  },
  arm: (s, { glow }) => {
    const gold = metal(0xf0c86e, 0.26);
    s.add(crystal(0.095, 1), glow, { at: [0, 0.17, 0.06] });
    s.add(ring(0.145, 0.008, Math.PI * 2, 30), gold, { at: [0, 0.17, 0.06], turn: [1.2, 0.3, 0] });
    s.add(ring(0.125, 0.006, Math.PI * 2, 30), gold, { at: [0, 0.17, 0.06], turn: [0.3, 1.1, 0] });
    for (const turn of [0.4, 2.5, 4.6]) {
      // The sparks follow the first ring: its radius of 0.145, tipped by 1.2 radians, gives about
      // 0.05 in height and 0.135 in depth. A new tilt for that ring needs new numbers here.
      s.add(crystal(0.022), glow, {
        at: [Math.sin(turn) * 0.145, 0.17 + Math.cos(turn) * 0.05, 0.06 + Math.cos(turn) * 0.135],
      });
    }
  },
};

/** The arcane smith: a mage's coat over an apron, and rings of runes that turn about him. */
export const VAGNER: HeroCostume = {
  cape: 0x46357e,
  dress: (s, look) => {
    const coat = matte(0x59439c, 0.6);
    const mint = { ...metal(0xa9f2ea, 0.35), glow: 0.15 };
    const leather = matte(0x8a5a38, 0.75);
    const hair = matte(0xe8e4f2, 0.5);
    addLegs(s, matte(0x2f2842), leather, 1.05);
    addTorso(s, coat, 1.12);
    addRobe(s, look, { hem: 0.12, width: 0.185, surface: coat, edge: mint });
    // The tilt brings the lower edge forward to about z = 0.157 and takes the upper one back to
    // 0.099, following the flare of the coat.
    s.add(box(0.17, 0.36, 0.018), leather, { at: [0, 0.4, 0.128], turn: [-0.16, 0, 0] });
    addBelt(s, { ...look, trim: leather }, 1.14);
    addArms(s, look, { sleeve: coat, cuff: leather, glove: leather, bulk: 1.18 });
    addCollar(s, coat, 0.035, 0.13);
    addCape(s, look, { width: 0.46, hem: 0.1, top: 0.74 });
    addHead(s, { hair });
    for (const [x, turn, size] of [
      [-0.05, 0.35, 0.15],
      [0, 0, 0.19],
      [0.05, -0.35, 0.15],
    ] as const) {
      // The outer spikes lean away from the middle because x and turn have opposite signs; all
      // three sweep back.
      s.add(cone(0.046, size, 7), hair, { at: [x, 0.965, -0.06], turn: [-1.0, 0, turn] });
    }
    // Goggles pushed up on the brow.
    for (const x of [-1, 1]) {
      s.add(cylinder(0.03, 0.034, 0.03, 10), metal(0xc9923f, 0.35), {
        at: [x * 0.038, 0.915, 0.088],
        turn: [Math.PI / 2 - 0.4, 0, 0],
      });
      // Narrower than the brass but longer and slightly further forward, so the lens shows in
      // front of its frame.
      s.add(cylinder(0.022, 0.022, 0.034, 10), look.glow, {
        at: [x * 0.038, 0.917, 0.09],
        turn: [Math.PI / 2 - 0.4, 0, 0],
      });
    }
    const runes = glowing(0xb9a2ff, 1.1);
    s.add(ring(0.33, 0.0085, Math.PI * 2, 44), runes, {
      at: [0, 0.5, 0],
      turn: [Math.PI / 2 + 0.16, 0.1, 0],
    });
    for (let k = 0; k < 10; k += 1) {
      const angle = (k / 10) * Math.PI * 2;
      // The sine term follows the ring's tilt of 0.16, which lowers its front by about 0.05. At a
      // fixed height the blocks would leave the ring in front and behind.
      const at = [Math.cos(angle) * 0.33, 0.5 - 0.055 * Math.sin(angle), Math.sin(angle) * 0.33] as const;
      s.add(box(0.024, 0.05, 0.024), k % 2 === 0 ? mint : runes, { at, turn: [0, -angle, 0] });
    }
    s.add(ring(0.06, 0.012), look.side, { at: [-0.235, 0.47, 0.045], turn: [Math.PI / 2 - 0.5, 0, 0] });
  },
  arm: (s, { glow }) => {
    const brass = metal(0xd9a44a, 0.3);
    s.add(ball(0.1, 16, 12), { ...glow, color: 0xa98cff }, { at: [0, 0.18, 0.06] });
    // Reaches z = 0.175 where the outer ball ends at 0.16, so the bright core breaks through at
    // the front instead of being hidden inside.
    s.add(ball(0.06, 12, 9), glowing(0xfff0c0, 1.3), { at: [0, 0.18, 0.115] });
    for (const [x, y] of [
      [1.4, 0],
      [0.5, 0.9],
      [0.2, 2.2],
    ] as const) {
      // Rings of one size with different turns cross each other and form a cage round the ball of
      // radius 0.1.
      s.add(ring(0.15, 0.01, Math.PI * 2, 30), brass, { at: [0, 0.18, 0.06], turn: [x, y, 0] });
    }
  },
};

/** The empress of mirrors: velvet, fox ears and splinters that each show another her. */
export const VESPERA: HeroCostume = {
  dress: (s, look) => {
    const velvet = matte(0x7a3aa0, 0.55);
    const gold = metal(0xe0b36a, 0.28);
    const hair = matte(0xf0e6fa, 0.42);
    const mirror = { color: 0xe9dcff, roughness: 0.06, metalness: 0.95, glow: 0.22 };
    addTorso(s, velvet, 0.88);
    addRobe(s, look, { hem: 0.02, width: 0.215, surface: velvet, edge: mirror });
    addBelt(s, { ...look, trim: gold }, 0.9);
    addArms(s, look, { sleeve: velvet, cuff: gold, isWide: true, bulk: 0.85 });
    addCollar(s, mirror, 0.03, 0.125);
    addHead(s, { hair });
    addLongHair(s, hair, 0.24, 0.075);
    for (const x of [-1, 1]) {
      s.add(cone(0.04, 0.13, 5), hair, { at: [x * 0.07, 1.0, -0.02], turn: [-0.1, 0, -x * 0.3] });
      // The smaller cone sits 0.024 further forward with the same sideways lean, so it shows as
      // the inside of the ear.
      s.add(cone(0.022, 0.09, 5), matte(0xd78ad9), {
        at: [x * 0.069, 0.995, 0.004],
        turn: [-0.05, 0, -x * 0.3],
      });
    }
    for (const [x, size] of [
      [-0.045, 0.08],
      [0, 0.13],
      [0.045, 0.08],
    ] as const) {
      s.add(crystal(size * 0.5), x === 0 ? look.glow : gold, { at: [x, 0.97, 0.07], scale: [0.4, 1, 0.3] });
    }
    for (let k = 0; k < 9; k += 1) {
      const angle = (k / 9) * Math.PI * 2 + 0.3;
      // The reach stays between 0.305 and 0.375 and the height between 0.42 and 0.7, so the
      // splinters look scattered without touching the body's middle.
      const reach = 0.34 + 0.035 * Math.sin(k * 2.7);
      const at = [Math.sin(angle) * reach, 0.56 + 0.14 * Math.sin(k * 1.9), Math.cos(angle) * reach] as const;
      // Indexes 0, 3 and 6 take the team's colour. The thin z scale makes flat splinters, and the
      // angle turns them outwards.
      s.add(crystal(0.075), k % 3 === 0 ? look.side : mirror, {
        at,
        scale: [0.62, 1.25, 0.14],
        turn: [0.2 * Math.sin(k), angle, 0.4 * Math.sin(k * 2)],
      });
    }
    const tail = [
      [0, 0.42, -0.09],
      [-0.05, 0.3, -0.28],
      [-0.14, 0.36, -0.44],
      [-0.16, 0.54, -0.47],
    ] as const;
    const limb = { kind: 'cloth', joint: [0.42, -0.09], share: 0.5 } as const;
    // The factor is 0.6 at both ends and 1.65 halfway, so the radius goes from 0.033 to about 0.09
    // and back. The last bracket moves the thickest part a little towards the tip, as in a fox's
    // brush.
    s.add(
      tube(tail, 0.055, (t) => 0.6 + 1.5 * Math.sin(Math.PI * t) * (0.4 + 0.6 * t), { along: 16, around: 9 }),
      { ...hair, under: blend(0xf0e6fa, 0x9c5ac0, 0.6) },
      { limb },
    );
  },
  arm: (s, { glow }) => {
    const gold = metal(0xe0b36a, 0.28);
    s.add(cylinder(0.014, 0.014, 0.98, 8), gold, { at: [0, 0.02, 0] });
    s.add(ring(0.1, 0.017, Math.PI * 2, 26), gold, { at: [0, 0.62, 0] });
    // The quarter turn makes the flat side face forward, and the radius of 0.092 fills the frame
    // of 0.1. The copy lowers the glow for the glass alone.
    s.add(
      cylinder(0.092, 0.092, 0.014, 24),
      { ...glow, glow: 0.7 },
      { at: [0, 0.62, 0], turn: [Math.PI / 2, 0, 0] },
    );
    // The rays stand at 0.15 from the mirror's centre, outside the frame, and the negative turn
    // points each one outwards.
    for (const turn of [-0.9, 0, 0.9]) {
      s.add(cone(0.02, 0.1, 5), gold, {
        at: [Math.sin(turn) * 0.15, 0.62 + Math.cos(turn) * 0.15, 0],
        turn: [0, 0, -turn],
      });
    }
  },
};
