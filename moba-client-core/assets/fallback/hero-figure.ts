import { type BufferGeometry, Group } from 'three';
import {
  blend,
  type FigureSide,
  glowing,
  matte,
  metal,
  SIDE_CLOTH,
  SKIN,
} from '#client/assets/fallback/figure-palette';
import {
  type FigureLibrary,
  FigureSculptor,
  figureMesh,
  type Placement,
  type Surface,
} from '#client/assets/fallback/figure-sculptor';
import { sculptWeapon } from '#client/assets/fallback/hero-weapons';
import {
  ball,
  box,
  cloth,
  cone,
  crystal,
  cylinder,
  dome,
  ring,
  tube,
  turned,
} from '#client/assets/fallback/solids';
import { getHeroVisualProfile, type HeroVisualProfile } from '#client/assets/hero-visual-profiles';
import { ensureStandardSockets } from '#client/assets/model-sockets';
import { fnv1a32 } from '#core/kernel/hashing';

/** A robed hero in its own colours, with a cape and collar in those of its side. */
export function buildHeroFallback(
  root: Group,
  look: { heroId: string; side: FigureSide },
  library: FigureLibrary,
): Group {
  const profile = getHeroVisualProfile(look.heroId);
  const surfaces = heroSurfaces(profile, look.side);
  const variety = fnv1a32(look.heroId);
  const height = profile.heightMeters;
  const key = `hero:${look.heroId}`;
  const body = library.get(`${key}:${look.side}`, () => sculptHero(height, surfaces, variety));
  root.add(figureMesh('fallback_body', body));

  const weapon = new Group();
  weapon.name = 'fallback_weapon';
  weapon.position.set(0.44, 0.54 * height, 0.18);
  const { trim, glow } = surfaces;
  const kind = profile.weaponKind;
  const forged = library.get(`${key}:weapon`, () => sculptWeapon({ kind, heroHeight: height, trim, glow }));
  weapon.add(figureMesh('fallback_weapon_blade', forged, { receive: false }));
  root.add(weapon);
  ensureStandardSockets(root, height);
  return root;
}

interface HeroSurfaces {
  body: Surface;
  trim: Surface;
  glow: Surface;
  side: Surface;
  hair: Surface;
}

const HAIR_COLORS = [0x1c1a22, 0x2b1d18, 0xe6e4ea, 0x5c2a1e, 0x24324e] as const;

function heroSurfaces(profile: HeroVisualProfile, side: FigureSide): HeroSurfaces {
  const variety = fnv1a32(`${profile.id}:hair`);
  return {
    body: { color: profile.primary, roughness: 0.62, metalness: 0.12 },
    trim: metal(profile.secondary, 0.34),
    glow: glowing(profile.vfxColor, 1.1),
    side: matte(SIDE_CLOTH[side], 0.65),
    hair: matte(HAIR_COLORS[variety % HAIR_COLORS.length] ?? HAIR_COLORS[0], 0.5),
  };
}

function sculptHero(h: number, surfaces: HeroSurfaces, variety: number): BufferGeometry {
  const { body, trim, glow, side } = surfaces;
  const s = new FigureSculptor();
  const dark = matte(blend(body.color, 0x14161c, 0.65));
  for (const [x, share] of [
    [-0.12, 0.6],
    [0.12, -0.6],
  ] as const) {
    const limb = { kind: 'stride', joint: [0.42 * h, 0], share } as const;
    s.add(cylinder(0.075, 0.09, 0.3 * h, 7), dark, { at: [x, 0.16 * h, 0], limb });
    s.add(box(0.13, 0.08, 0.26), dark, { at: [x, 0.04, 0.05], limb });
  }

  const skirt = [
    [0.36, 0.1 * h],
    [0.31, 0.2 * h],
    [0.25, 0.34 * h],
    [0.21, 0.46 * h],
  ] as const;
  s.add(turned(skirt), body, { scale: [1, 1, 0.9] });
  s.add(ring(0.355, 0.028), trim, { at: [0, 0.1 * h, 0], turn: [Math.PI / 2, 0, 0], scale: [1, 0.9, 1] });
  s.add(box(0.17, 0.32 * h, 0.03), side, { at: [0, 0.28 * h, 0.275], turn: [-0.2, 0, 0] });
  const belt = [
    [0.2, 0.43 * h],
    [0.245, 0.44 * h],
    [0.245, 0.48 * h],
    [0.2, 0.49 * h],
  ] as const;
  s.add(turned(belt), trim, { scale: [1, 1, 0.85] });

  const torso = [
    [0.2, 0.47 * h],
    [0.24, 0.55 * h],
    [0.31, 0.66 * h],
    [0.27, 0.72 * h],
    [0.1, 0.77 * h],
  ] as const;
  s.add(turned(torso), body, { scale: [1, 1, 0.72] });
  s.add(crystal(0.075), glow, { at: [0, 0.62 * h, 0.225], scale: [1, 1.3, 0.6] });
  for (const x of [-1, 1]) {
    s.add(box(0.06, 0.24 * h, 0.03), trim, { at: [x * 0.09, 0.61 * h, 0.2], turn: [-0.12, 0, x * 0.38] });
    s.add(ball(0.18), trim, { at: [x * 0.34, 0.71 * h, 0], scale: [1.15, 0.75, 1] });
    s.add(ball(0.13), body, { at: [x * 0.42, 0.665 * h, 0], scale: [1, 0.7, 1.1] });
    s.add(cone(0.05, 0.16, 5), trim, { at: [x * 0.47, 0.76 * h, 0], turn: [0, 0, -x * 0.7] });
  }
  addArms(s, h, surfaces);
  s.add(ring(0.2, 0.05), side, { at: [0, 0.745 * h, 0], turn: [Math.PI / 2, 0, 0] });
  // The cape is the hero's own; only its hem shows the side.
  const capeColor = matte(blend(trim.color, body.color, 0.25), 0.7);
  const flutter = { kind: 'stride', joint: [0.74 * h, -0.2], share: 0.12 } as const;
  const cut = {
    topWidth: 0.62,
    bottomWidth: 0.98,
    top: 0.745 * h,
    bottom: 0.1 * h,
    back: [0.2, 0.5],
  } as const;
  const cape = cloth({ ...cut, part: [0, 0.74] });
  const hem = cloth({ ...cut, part: [0.74, 1] });
  s.add(cape, capeColor, { limb: flutter });
  s.add(hem, side, { limb: flutter });
  s.add(crystal(0.13), glow, { at: [0, 0.6 * h, -0.235], scale: [1, 1.5, 0.3], limb: flutter });

  s.add(ball(0.185, 12, 10), SKIN, { at: [0, 0.845 * h, 0.01], scale: [0.95, 1.08, 1] });
  s.add(dome(0.205, 0.55), surfaces.hair, { at: [0, 0.86 * h, -0.015], turn: [-0.35, 0, 0] });
  s.add(ball(0.15, 8, 6), surfaces.hair, { at: [0, 0.81 * h, -0.11], scale: [1.15, 1.3, 0.7] });
  s.add(ring(0.185, 0.026), trim, { at: [0, 0.885 * h, 0], turn: [Math.PI / 2 - 0.2, 0, 0] });
  HEADGEAR[variety % HEADGEAR.length]?.(s, h, surfaces);
  return s.build(h);
}

function addArms(s: FigureSculptor, h: number, { body, trim }: HeroSurfaces): void {
  const swing = { kind: 'stride', joint: [0.68 * h, 0], share: -0.45 } as const;
  const left: Placement = { at: [-0.43, 0.56 * h, 0.03], turn: [-0.15, 0, -0.2], limb: swing };
  const right: Placement = { at: [0.42, 0.58 * h, 0.09], turn: [-0.55, 0, 0.1] };
  for (const place of [left, right]) {
    const { limb } = place;
    s.within({ at: place.at, turn: place.turn }, () => {
      s.add(cylinder(0.075, 0.135, 0.27 * h, 9), body, { limb });
      s.add(ring(0.13, 0.022), trim, { at: [0, -0.13 * h, 0], turn: [Math.PI / 2, 0, 0], limb });
      s.add(ball(0.065, 7, 6), SKIN, { at: [0, -0.16 * h, 0], limb });
    });
  }
}

type Hatter = (s: FigureSculptor, h: number, surfaces: HeroSurfaces) => void;

/** What tells heroes apart from above: each id keeps one of these for good. */
const HEADGEAR: readonly Hatter[] = [
  // A topknot in a jewelled holder.
  (s, h, { hair, trim, glow }) => {
    s.add(ball(0.085, 8, 6), hair, { at: [0, 0.975 * h, -0.05] });
    s.add(cylinder(0.05, 0.075, 0.07, 8), trim, { at: [0, 0.945 * h, -0.045] });
    s.add(cone(0.04, 0.16, 5), glow, { at: [0, h, 0.05], turn: [0.3, 0, 0] });
    s.add(cylinder(0.012, 0.012, 0.36, 4), trim, { at: [0, 0.965 * h, -0.05], turn: [0, 0, Math.PI / 2] });
  },
  // A crown of five points.
  (s, h, { trim, glow }) => {
    for (let k = 0; k < 5; k += 1) {
      const angle = (k - 2) * 0.62;
      const at = [Math.sin(angle) * 0.18, 0.95 * h, Math.cos(angle) * 0.18] as const;
      s.add(cone(0.045, k === 2 ? 0.28 : 0.18, 4), k === 2 ? glow : trim, { at });
    }
  },
  // Horns that sweep back.
  (s, h, { trim, glow }) => {
    for (const x of [-1, 1]) {
      const horn = [
        [x * 0.13, 0.92 * h, 0.06],
        [x * 0.26, 0.99 * h, 0.02],
        [x * 0.3, 1.08 * h, -0.12],
      ] as const;
      s.add(
        tube(horn, 0.045, (t) => 1.1 - t, { along: 6, around: 5 }),
        trim,
      );
    }
    s.add(crystal(0.05), glow, { at: [0, 0.91 * h, 0.18] });
  },
  // A traveller's wide straw hat.
  (s, h, { trim, side }) => {
    const brim = [
      [0.44, 0.88 * h],
      [0.3, 0.92 * h],
      [0.12, 0.99 * h],
      [0.01, 1.03 * h],
    ] as const;
    s.add(turned(brim, 12), matte(0xc9a864, 0.85));
    s.add(ring(0.43, 0.018), side, { at: [0, 0.882 * h, 0], turn: [Math.PI / 2, 0, 0] });
    s.add(ball(0.035, 6, 5), trim, { at: [0, 1.035 * h, 0] });
  },
  // Long hair under a hairpin of two wings.
  (s, h, { hair, trim, glow }) => {
    const fall = [
      [0, 0.93 * h, -0.12],
      [0, 0.78 * h, -0.26],
      [0, 0.55 * h, -0.34],
    ] as const;
    s.add(
      tube(fall, 0.12, (t) => 1 - 0.6 * t, { along: 7, around: 7 }),
      hair,
    );
    for (const x of [-1, 1]) {
      s.add(cone(0.04, 0.3, 4), trim, { at: [x * 0.18, 0.98 * h, -0.06], turn: [-0.2, 0, -x * 0.9] });
    }
    s.add(crystal(0.055), glow, { at: [0, 0.97 * h, 0.02] });
  },
  // A general's helmet with a plume.
  (s, h, { trim, side }) => {
    s.add(dome(0.215, 0.6), trim, { at: [0, 0.865 * h, 0] });
    s.add(cone(0.05, 0.2, 6), trim, { at: [0, 1.0 * h, 0] });
    const plume = [
      [0, 1.02 * h, 0],
      [0, 1.1 * h, -0.14],
      [0, 1.02 * h, -0.32],
      [0, 0.88 * h, -0.4],
    ] as const;
    s.add(
      tube(plume, 0.07, (t) => 1.1 - 0.7 * t, { along: 7, around: 6 }),
      side,
    );
  },
];
