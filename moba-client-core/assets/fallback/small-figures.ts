import type { Group } from 'three';
import { type FigureSide, GOLD, glowing, matte, metal } from '#client/assets/fallback/figure-palette';
import { type FigureLibrary, FigureSculptor, figureMesh } from '#client/assets/fallback/figure-sculptor';
import { ball, boulder, cloth, cone, crystal, cylinder, ring, turned } from '#client/assets/fallback/solids';
import { ensureStandardSockets } from '#client/assets/model-sockets';

const WARD_COLORS: ReadonlyMap<string, number> = new Map([
  ['control', 0xd946ef],
  ['farsight', 0x38bdf8],
]);

/** A stake with a watchful light; control wards are magenta on either side. */
export function buildWardFallback(
  root: Group,
  look: { wardType: string; side: FigureSide },
  library: FigureLibrary,
): Group {
  const sideColor = look.side === 'blue' ? 0x6ee7b7 : 0xfbbf24;
  const color = WARD_COLORS.get(look.wardType) ?? sideColor;
  const stake = library.get('ward:stake', () => {
    const s = new FigureSculptor();
    s.add(cylinder(0.05, 0.13, 0.62, 6), matte(0x5c5346), { at: [0, 0.31, 0] });
    s.add(cylinder(0.2, 0.24, 0.08, 8), matte(0x8b8a80), { at: [0, 0.04, 0] });
    for (let k = 0; k < 3; k += 1) {
      const angle = (k / 3) * Math.PI * 2;
      const at = [Math.sin(angle) * 0.13, 0.72, Math.cos(angle) * 0.13] as const;
      s.add(cone(0.035, 0.32, 4), GOLD, { at, turn: [Math.cos(angle) * 0.35, 0, -Math.sin(angle) * 0.35] });
    }
    return s.build(0.8);
  });
  root.add(figureMesh('ward_stake', stake));
  const light = library.get(`ward:${color}`, () =>
    new FigureSculptor().add(crystal(0.22), glowing(color, 1.4), { scale: [0.8, 1.2, 0.8] }).build(),
  );
  const orb = figureMesh('ward_orb', light, { cast: false, receive: false });
  orb.position.y = 0.82;
  root.add(orb);
  ensureStandardSockets(root, 1.1);
  return root;
}

/** A war banner in the colours of its side. */
export function buildFlagFallback(root: Group, side: FigureSide, library: FigureLibrary): Group {
  const isBlue = side === 'blue';
  const geometry = library.get(`flag:${isBlue}`, () => {
    const s = new FigureSculptor();
    s.add(cylinder(0.05, 0.06, 2.4, 8), metal(0xd4a64a), { at: [0, 1.2, 0] });
    s.add(cone(0.09, 0.26, 6), metal(0xd4a64a), { at: [0, 2.5, 0] });
    const banner = cloth({ topWidth: 1.1, bottomWidth: 0.9, top: 2.28, bottom: 1.12, back: [0, 0.12] });
    s.add(banner, { ...matte(isBlue ? 0x38bdf8 : 0xe0483a), glow: 0.25 }, { at: [0.58, 0, 0.1] });
    s.add(cylinder(0.03, 0.03, 1.2, 6), GOLD, { at: [0.55, 2.3, 0], turn: [0, 0, Math.PI / 2] });
    return s.build(1.2);
  });
  root.add(figureMesh('flag', geometry));
  ensureStandardSockets(root, 2.5);
  return root;
}

export function buildSheepFallback(root: Group, library: FigureLibrary): Group {
  const geometry = library.get('sheep', () => {
    const wool = matte(0xf4efe6, 0.88);
    const dark = matte(0x3d3531);
    const s = new FigureSculptor();
    s.add(ball(0.42, 12, 8), wool, { at: [0, 0.45, 0], scale: [0.9, 0.82, 1.25] });
    for (let k = 0; k < 9; k += 1) {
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
        const limb = { kind: 'stride', joint: [0.32, z], share: x * Math.sign(z) * 0.7 } as const;
        s.add(cylinder(0.055, 0.045, 0.32, 6), dark, { at: [x * 0.2, 0.16, z], limb });
      }
    }
    return s.build(0.6);
  });
  root.add(figureMesh('fallback_body', geometry));
  ensureStandardSockets(root, 0.95);
  return root;
}

/** Spirit props, traps and summoned things that are told by their asset id alone. */
export function buildSpiritPropFallback(root: Group, assetId: string, library: FigureLibrary): boolean {
  const prop = SPIRIT_PROPS.get(assetId);
  if (!prop) return false;
  const geometry = library.get(assetId, () => {
    const s = new FigureSculptor();
    prop.sculpt(s);
    return s.build();
  });
  root.add(figureMesh('fallback_body', geometry, { cast: false, receive: false }));
  ensureStandardSockets(root, prop.height);
  return true;
}

/** A gem in the colour of its side, for whatever has no figure of its own. */
export function buildGenericFallback(
  root: Group,
  look: { side: FigureSide; scale: number },
  library: FigureLibrary,
): Group {
  const color = { blue: 0x3f88d6, red: 0xc23838, neutral: 0x7a8a7e }[look.side];
  const geometry = library.get(`generic:${look.side}`, () => {
    const s = new FigureSculptor();
    s.add(boulder(0.45), { color, roughness: 0.45, metalness: 0.35 }, { at: [0, 0.55, 0] });
    s.add(ring(0.5, 0.03), GOLD, { at: [0, 0.55, 0], turn: [Math.PI / 2, 0, 0] });
    return s.build();
  });
  const mesh = figureMesh('fallback_body', geometry);
  mesh.scale.setScalar(look.scale);
  root.add(mesh);
  ensureStandardSockets(root, 1.1 * look.scale);
  return root;
}

interface SpiritProp {
  height: number;
  sculpt(sculptor: FigureSculptor): void;
}

const SPIRIT_PROPS: ReadonlyMap<string, SpiritProp> = new Map<string, SpiritProp>([
  [
    'prop_spirit_fruit_plant',
    {
      height: 1.25,
      sculpt: (s) => {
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
    },
  ],
  [
    'prop_spirit_fruit_orb',
    {
      height: 0.7,
      sculpt: (s) => {
        s.add(ball(0.24, 12, 9), glowing(0xa6f772, 0.9), { at: [0, 0.36, 0], scale: [1, 1.18, 1] });
        s.add(cone(0.09, 0.2, 4), matte(0x3f8a55), { at: [0.05, 0.68, 0], turn: [0, 0, -0.7] });
      },
    },
  ],
  [
    'prop_spirit_crystal',
    {
      height: 1.45,
      sculpt: (s) => {
        s.add(crystal(0.32), glowing(0xffd166, 0.8), { at: [0, 0.82, 0], scale: [0.75, 1.65, 0.75] });
        s.add(ring(0.27, 0.04), metal(0xb88b4a, 0.38), { at: [0, 0.82, 0], turn: [Math.PI / 2, 0, 0] });
        s.add(cylinder(0.3, 0.42, 0.16, 6), matte(0x8b8a80), { at: [0, 0.08, 0] });
      },
    },
  ],
  [
    'summon_qinglian_origin',
    {
      height: 0.9,
      sculpt: (s) => {
        for (let k = 0; k < 12; k += 1) {
          const angle = (k / 12) * Math.PI * 2;
          const lean = k % 2 === 0 ? 1.05 : 0.6;
          s.within({ turn: [0, angle, 0] }, () => {
            const place = { at: [0, 0.3, k % 2 === 0 ? 0.36 : 0.2], turn: [lean, 0, 0] } as const;
            s.add(cone(0.15, 0.55, 5), glowing(0x6fd8ff, 0.55), { ...place, scale: [1, 1, 0.4] });
          });
        }
        s.add(ball(0.13, 8, 6), glowing(0xfff0a8, 1), { at: [0, 0.42, 0] });
      },
    },
  ],
  [
    'summon_shenji_trap',
    {
      height: 0.6,
      sculpt: (s) => {
        const plateShape = [
          [0.5, 0],
          [0.46, 0.09],
          [0.2, 0.13],
          [0.01, 0.14],
        ] as const;
        s.add(turned(plateShape, 8), metal(0x8a7242, 0.45));
        s.add(crystal(0.12), glowing(0xff8a3c, 1.2), { at: [0, 0.2, 0] });
        for (let k = 0; k < 8; k += 1) {
          const angle = (k / 8) * Math.PI * 2;
          const at = [Math.sin(angle) * 0.48, 0.14, Math.cos(angle) * 0.48] as const;
          s.add(cone(0.05, 0.24, 4), metal(0xc9ccd2), {
            at,
            turn: [-Math.cos(angle) * 0.5, 0, Math.sin(angle) * 0.5],
          });
        }
      },
    },
  ],
]);
