/*
 * Builds small models out of simple solids and returns them keyed by name. Five shapes are written
 * out by hand, and the rest come from a table of functions whose keys become the names unchanged.
 * Through sculpt, each function receives a fresh sculptor and adds solids with a surface and a
 * placement, so the functions share no state and their order does not matter. Surfaces made by
 * dyes are left for the game to fill in, while the others have fixed colours.
 */
import { GOLD, glowing, matte, metal } from '#client/assets/fallback/figure-palette';
import type { FigureSculptor } from '#client/assets/fallback/figure-sculptor';
import type { Surface } from '#client/assets/fallback/figure-shape';
import { ball, boulder, cloth, cone, crystal, cylinder, ring, turned } from '#client/assets/fallback/solids';
import { dyes, type Shapes, sculpt } from './shapes';

/** Wards, banners, a sheep, and other things with an asset id of their own. */
export function sculptSmallThings(): Shapes {
  const { cloth: banner, stone, light } = dyes(['stone'], ['cloth', 'light']);
  // SPIRIT_PROPS is a constant further down, so this function must not run before the module has
  // loaded. These entries are spread last into the result, so a key such as flag would replace the
  // shape above it.
  const props = Object.entries(SPIRIT_PROPS).map(([assetId, add]) => [assetId, sculpt(0, add)]);
  return {
    wardStake: sculpt(0.8, addStake),
    wardLight: sculpt(0, (s) => s.add(crystal(0.22), light, { scale: [0.8, 1.2, 0.8] })),
    flag: sculpt(1.2, (s) => addFlag(s, banner)),
    sheep: sculpt(0.6, addSheep),
    gem: sculpt(0, (s) => {
      s.add(boulder(0.45), stone, { at: [0, 0.55, 0] });
      // A ring is made upright in the x-y plane. The quarter turn about x lays it flat round the
      // stone, whose centre it shares.
      s.add(ring(0.5, 0.03), GOLD, { at: [0, 0.55, 0], turn: [Math.PI / 2, 0, 0] });
    }),
    ...Object.fromEntries(props),
  };
}

function addStake(s: FigureSculptor): void {
  s.add(cylinder(0.05, 0.13, 0.62, 6), matte(0x5c5346), { at: [0, 0.31, 0] });
  s.add(cylinder(0.2, 0.24, 0.08, 8), matte(0x8b8a80), { at: [0, 0.04, 0] });
  for (let k = 0; k < 3; k += 1) {
    // Three prongs stand 120 degrees apart. The signs of the turn make them lean outwards: at
    // angle 0 the prong is at z 0.13, and a positive turn about x moves its point towards +z.
    const angle = (k / 3) * Math.PI * 2;
    const at = [Math.sin(angle) * 0.13, 0.72, Math.cos(angle) * 0.13] as const;
    s.add(cone(0.035, 0.32, 4), GOLD, { at, turn: [Math.cos(angle) * 0.35, 0, -Math.sin(angle) * 0.35] });
  }
}

function addFlag(s: FigureSculptor, surface: Surface): void {
  s.add(cylinder(0.05, 0.06, 2.4, 8), metal(0xd4a64a), { at: [0, 1.2, 0] });
  s.add(cone(0.09, 0.26, 6), metal(0xd4a64a), { at: [0, 2.5, 0] });
  const banner = cloth({ topWidth: 1.1, bottomWidth: 0.9, top: 2.28, bottom: 1.12, back: [0, 0.12] });
  s.add(banner, surface, { at: [0.58, 0, 0.1] });
  s.add(cylinder(0.03, 0.03, 1.2, 6), GOLD, { at: [0.55, 2.3, 0], turn: [0, 0, Math.PI / 2] });
}

function addSheep(s: FigureSculptor): void {
  const wool = matte(0xf4efe6, 0.88);
  const dark = matte(0x3d3531);
  s.add(ball(0.42, 12, 8), wool, { at: [0, 0.45, 0], scale: [0.9, 0.82, 1.25] });
  for (let k = 0; k < 9; k += 1) {
    // Steps of 2.4 radians, about 137.5 degrees, scatter the nine tufts without two landing on the
    // same spot, while their heights cycle through 0.62, 0.65 and 0.68.
    const angle = k * 2.4;
    const at = [Math.sin(angle) * 0.26, 0.62 + 0.03 * (k % 3), Math.cos(angle) * 0.38] as const;
    s.add(ball(0.16, 7, 5), wool, { at });
  }
  s.add(ball(0.2), dark, { at: [0, 0.6, 0.54], scale: [0.85, 0.95, 1.1] });
  s.add(ball(0.15, 8, 6), wool, { at: [0, 0.76, 0.48] });
  for (const x of [-1, 1]) {
    s.add(cone(0.05, 0.2, 5), dark, { at: [x * 0.22, 0.64, 0.48], turn: [0, 0, -x * 1.8] });
    s.add(ball(0.03, 6, 5), glowing(0xffffff, 0.4), { at: [x * 0.09, 0.66, 0.72] });
    for (const z of [-0.22, 0.22]) {
      // The joint holds y and z of the leg's upper end, 0.16 + 0.32 / 2 = 0.32. Diagonally
      // opposite legs get the same share: 0.7 for x 1 with z 0.22 and for x -1 with z -0.22, and
      // -0.7 for the other two.
      const limb = { kind: 'stride', joint: [0.32, z], share: x * Math.sign(z) * 0.7 } as const;
      s.add(cylinder(0.055, 0.045, 0.32, 6), dark, { at: [x * 0.2, 0.16, z], limb });
    }
  }
}

const SPIRIT_PROPS: Readonly<Record<string, (s: FigureSculptor) => void>> = {
  prop_spirit_fruit_plant: (s) => {
    s.add(cylinder(0.07, 0.2, 0.78, 7), matte(0x24563f), { at: [0, 0.39, 0] });
    for (let k = 0; k < 5; k += 1) {
      const angle = (k / 5) * Math.PI * 2;
      const out = (radius: number, y: number) =>
        [Math.cos(angle) * radius, y, Math.sin(angle) * radius] as const;
      s.add(ball(0.18, 8, 6), glowing(0x9ef06c, 0.75), { at: out(0.52, 0.72) });
      const leaf = {
        at: out(0.34, 0.84),
        turn: [Math.sin(angle) * 1.2, 0, -Math.cos(angle) * 1.2],
      } as const;
      s.add(cone(0.16, 0.62, 4), matte(0x3f8a55), { ...leaf, scale: [1, 1, 0.5] });
    }
    s.add(cone(0.1, 0.3, 6), glowing(0xf7b7d2, 0.4), { at: [0, 0.92, 0] });
  },
  prop_spirit_fruit_orb: (s) => {
    s.add(ball(0.24, 12, 9), glowing(0xa6f772, 0.9), { at: [0, 0.36, 0], scale: [1, 1.18, 1] });
    s.add(cone(0.09, 0.2, 4), matte(0x3f8a55), { at: [0.05, 0.68, 0], turn: [0, 0, -0.7] });
  },
  prop_spirit_crystal: (s) => {
    s.add(crystal(0.32), glowing(0xffd166, 0.8), { at: [0, 0.82, 0], scale: [0.75, 1.65, 0.75] });
    s.add(ring(0.27, 0.04), metal(0xb88b4a, 0.38), { at: [0, 0.82, 0], turn: [Math.PI / 2, 0, 0] });
    s.add(cylinder(0.3, 0.42, 0.16, 6), matte(0x8b8a80), { at: [0, 0.08, 0] });
  },
  summon_qinglian_origin: (s) => {
    for (let k = 0; k < 12; k += 1) {
      const angle = (k / 12) * Math.PI * 2;
      // Even petals form the outer, flatter row and odd ones the steeper inner row. Each is
      // modelled leaning towards +z, and the surrounding turn about y carries position and lean
      // round together.
      const lean = k % 2 === 0 ? 1.05 : 0.6;
      s.within({ turn: [0, angle, 0] }, () => {
        const place = { at: [0, 0.3, k % 2 === 0 ? 0.36 : 0.2], turn: [lean, 0, 0] } as const;
        s.add(cone(0.15, 0.55, 5), glowing(0x6fd8ff, 0.55), { ...place, scale: [1, 1, 0.4] });
      });
    }
    s.add(ball(0.13, 8, 6), glowing(0xfff0a8, 1), { at: [0, 0.42, 0] });
  },
  summon_shenji_trap: (s) => {
    const plateShape = [
      [0.5, 0],
      [0.46, 0.09],
      [0.2, 0.13],
      [0.01, 0.14],
    ] as const;
    s.add(turned(plateShape, 8), metal(0x8a7242, 0.45));
    s.add(crystal(0.12), glowing(0xff8a3c, 1.2), { at: [0, 0.2, 0] });
    // The signs of the turn are the reverse of those in addStake, so these teeth lean inwards over
    // the plate.
    for (let k = 0; k < 8; k += 1) {
      const angle = (k / 8) * Math.PI * 2;
      const at = [Math.sin(angle) * 0.48, 0.14, Math.cos(angle) * 0.48] as const;
      s.add(cone(0.05, 0.24, 4), metal(0xc9ccd2), {
        at,
        turn: [-Math.cos(angle) * 0.5, 0, Math.sin(angle) * 0.5],
      });
    }
  },
};
