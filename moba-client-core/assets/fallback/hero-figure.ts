import { Group } from 'three';
import { type FigureSide, glowing, matte, metal, SIDE_CLOTH } from '#client/assets/fallback/figure-palette';
import { type FigureLibrary, FigureSculptor, figureMesh } from '#client/assets/fallback/figure-sculptor';
import { type HeroLook, WEAPON_ARM } from '#client/assets/fallback/hero-body';
import { dressPlainly, PLAIN_WEAPONS } from '#client/assets/fallback/plain-costume';
import { getHeroVisualProfile, type HeroVisualProfile } from '#client/assets/hero-visual-profiles';
import { ensureStandardSockets } from '#client/assets/model-sockets';

/** Where the weapon's hand is, in metres; the height is a share of the hero's. */
const HAND = { x: 0.44, height: 0.54, z: 0.18 };
/** Weapons lean forward and outward, clear of the head when seen from above. */
const WEAPON_LEAN = [0.22, 0, -0.26] as const;

/** Replaces a hero until its model is loaded; sash and hem show the team's colour. */
export function buildHeroFallback(
  root: Group,
  look: { heroId: string; side: FigureSide },
  library: FigureLibrary,
): Group {
  const profile = getHeroVisualProfile(look.heroId);
  const height = profile.heightMeters;
  const worn = heroLook(profile, look.side);
  const key = `hero:${profile.id}:${look.side}`;
  const body = library.get(key, () => {
    const sculptor = new FigureSculptor();
    sculptor.within({ scale: height }, () => dressPlainly(sculptor, worn));
    return sculptor.build(height);
  });
  root.add(figureMesh('fallback_body', body));

  const weapon = new Group();
  weapon.name = 'fallback_weapon';
  weapon.position.set(HAND.x, HAND.height * height, HAND.z);
  const forged = library.get(`${key}:weapon`, () => {
    const sculptor = new FigureSculptor();
    // The weapon swings about the shoulder, together with the arm that holds it.
    const [shoulderY, shoulderZ] = WEAPON_ARM.joint;
    const joint = [shoulderY - worn.hand[1], shoulderZ - worn.hand[2]] as const;
    sculptor.within({ scale: height }, () =>
      sculptor.within({ turn: WEAPON_LEAN, limb: { ...WEAPON_ARM, joint } }, () =>
        PLAIN_WEAPONS[profile.weaponKind](sculptor, worn),
      ),
    );
    return sculptor.build();
  });
  weapon.add(figureMesh('fallback_weapon_blade', forged));
  root.add(weapon);
  ensureStandardSockets(root, height);
  return root;
}

function heroLook(profile: HeroVisualProfile, side: FigureSide): HeroLook {
  const { primary, secondary, vfxColor, heightMeters } = profile;
  return {
    body: { color: primary, roughness: 0.6, metalness: 0.1 },
    trim: metal(secondary, 0.32),
    glow: glowing(vfxColor, 1.1),
    side: matte(SIDE_CLOTH[side], 0.6),
    cape: matte(secondary, 0.68),
    hand: [HAND.x / heightMeters, HAND.height, HAND.z / heightMeters],
  };
}
