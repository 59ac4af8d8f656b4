/*
 * Puts together a placeholder hero from two library shapes: a body on the root, and a weapon in a
 * group of its own at the hand. Shapes are modelled for a height of one, so body, weapon and hand
 * position are all multiplied by the profile's height. The profile also gives the colours, while
 * the side gives only the cloth that marks the team.
 */
import { Group } from 'three';
import { type FigureLibrary, figureMesh } from '#client/assets/fallback/figure-library';
import { type FigureSide, glowing, matte, metal, SIDE_CLOTH } from '#client/assets/fallback/figure-palette';
import type { SurfacesByName } from '#client/assets/fallback/packed-shape';
import {
  getHeroVisualProfile,
  type HeroVisualProfile,
  type WeaponKind,
} from '#client/assets/hero-visual-profiles';
import { ensureStandardSockets } from '#client/assets/model-sockets';

/** Position of the hand with the weapon, as shares of the hero's height. */
export const WEAPON_HAND = [0.242, 0.54, 0.099] as const;

/**
 * Kinds share shapes, so an axe or a claw is shown as a sword; the Record type makes a new weapon
 * kind fail to compile until it has an entry.
 */
const WEAPON_SHAPES: Readonly<Record<WeaponKind, string>> = {
  staff: 'polearm',
  spear: 'polearm',
  rake: 'polearm',
  bow: 'bow',
  orb: 'orb',
  pagoda: 'orb',
  fan: 'fan',
  blade: 'sword',
  axe: 'sword',
  claw: 'sword',
};

/** Replaces a hero until its model is loaded; sash and hem show the team's colour. */
export function buildHeroFallback(
  root: Group,
  look: { heroId: string; side: FigureSide },
  library: FigureLibrary,
): Group {
  const profile = getHeroVisualProfile(look.heroId);
  const { heightMeters: height, weaponKind } = profile;
  // Names both things that decide the surfaces. Without the side, two teams playing the same hero
  // would ask for different cloth under one name.
  const wearer = `${profile.id}:${look.side}`;
  const dress = () => heroSurfaces(profile, look.side);
  const body = figureMesh('fallback_body', library.get('heroes/body', wearer, dress));
  body.scale.setScalar(height);
  root.add(body);

  const weapon = new Group();
  weapon.name = 'fallback_weapon';
  // Turns shares into a position: at a height of 2 the hand is at [0.484, 1.08, 0.198].
  weapon.position.set(...WEAPON_HAND).multiplyScalar(height);
  const shape = library.get(`heroes/${WEAPON_SHAPES[weaponKind]}`, wearer, dress);
  const forged = figureMesh('fallback_weapon_blade', shape);
  forged.scale.setScalar(height);
  weapon.add(forged);
  root.add(weapon);
  ensureStandardSockets(root, height);
  return root;
}

function heroSurfaces({ primary, secondary, vfxColor }: HeroVisualProfile, side: FigureSide): SurfacesByName {
  return {
    body: { color: primary, roughness: 0.6, metalness: 0.1 },
    trim: metal(secondary, 0.32),
    glow: glowing(vfxColor, 1.1),
    side: matte(SIDE_CLOTH[side], 0.6),
    cape: matte(secondary, 0.68),
  };
}
