/*
 * Finds the colours, height and weapon shape with which a hero is drawn. A lookup tries the
 * individually chosen looks, then the profiles derived earlier, and only then derives one from the
 * hero's data, filling gaps with the defaults of the hero's role. Derived profiles are kept in a
 * map that belongs to the module, so callers share the same objects.
 */
import type { HeroData } from '#core/heroes/data/hero-data';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';

export type WeaponKind =
  'staff' | 'spear' | 'axe' | 'bow' | 'blade' | 'orb' | 'fan' | 'pagoda' | 'rake' | 'claw';

/** The colours and shapes of a hero's placeholder figure and effects. Must not be changed at runtime. */
export interface HeroVisualProfile {
  readonly id: string;
  readonly primary: number;
  /** For trim and armour. */
  readonly secondary: number;
  readonly vfxColor: number;
  /** Name of an effect style, such as "flame" or "frost". */
  readonly vfxStyle: string;
  readonly heightMeters: number;
  readonly weaponKind: WeaponKind;
}

/**
 * The effect colour is left out because it falls back to the hero's own primary colour, not to one
 * of the role.
 */
type RoleVisuals = Pick<HeroVisualProfile, 'primary' | 'secondary' | 'vfxStyle' | 'weaponKind'>;

const FIRST_HERO: HeroVisualProfile = {
  id: 'pk_jianxian',
  primary: 0xa3231f,
  secondary: 0xf2bd3a,
  vfxColor: 0xff5a3a,
  vfxStyle: 'gold',
  heightMeters: 1.88,
  weaponKind: 'blade',
};

/** Heroes with individually chosen looks. */
export const HERO_VISUAL_PROFILES: ReadonlyMap<string, HeroVisualProfile> = new Map([
  [FIRST_HERO.id, FIRST_HERO],
]);

const DEFAULT_ROLE_VISUALS: RoleVisuals = {
  primary: 0xa8452f,
  secondary: 0xd8ab55,
  vfxStyle: 'flame',
  weaponKind: 'blade',
};

/** By the hero data's Chinese role name. */
export const ROLE_VISUAL_DEFAULTS: ReadonlyMap<string, RoleVisuals> = new Map([
  ['战士', DEFAULT_ROLE_VISUALS],
  ['坦克', { primary: 0x4f6b5a, secondary: 0xc79b4a, vfxStyle: 'gold', weaponKind: 'axe' }],
  ['刺客', { primary: 0x3b3550, secondary: 0xb23a48, vfxStyle: 'ink', weaponKind: 'claw' }],
  ['法师', { primary: 0x3f5fa8, secondary: 0xe0c27a, vfxStyle: 'thunder', weaponKind: 'orb' }],
  ['射手', { primary: 0x2f8f6b, secondary: 0xe3cf9a, vfxStyle: 'hurricane', weaponKind: 'bow' }],
  ['辅助', { primary: 0xd9e6dc, secondary: 0x58a08c, vfxStyle: 'frost', weaponKind: 'fan' }],
]);

/** The first test that matches decides. */
const WEAPON_WORDS: readonly (readonly [WeaponKind, RegExp])[] = [
  ['staff', /staff|pole|rod/],
  ['spear', /spear|lance|halberd/],
  ['axe', /axe|hammer|mace/],
  ['bow', /bow|arrow/],
  ['blade', /sword|blade|saber|dagger/],
  ['orb', /orb|pearl|mirror|lute|scroll|brush/],
  ['fan', /fan/],
  ['pagoda', /pagoda|tower/],
  ['rake', /rake/],
  ['claw', /claw|fist/],
];

const STANDARD_HEIGHT_M = 1.82;

/**
 * Only ids with hero data are stored, so unknown ids cannot make the map grow. A later change to a
 * hero's data does not reach a profile that is already here.
 */
const derivedProfiles = new Map<string, HeroVisualProfile>();

/** The look of a hero. An unknown or missing id gets that of the first hero. */
export function getHeroVisualProfile(heroId?: string | null): HeroVisualProfile {
  if (!heroId) return FIRST_HERO;
  const known = HERO_VISUAL_PROFILES.get(heroId) ?? derivedProfiles.get(heroId);
  if (known) return known;
  const data = HERO_DATA_TABLE.get(heroId);
  if (!data) return FIRST_HERO;
  const profile = deriveProfile(heroId, data);
  derivedProfiles.set(heroId, profile);
  return profile;
}

export function deriveWeaponKind(style: string | null | undefined, fallback: WeaponKind): WeaponKind {
  const text = (style ?? '').toLowerCase();
  // Words match anywhere in the text: "Crossbow" becomes "crossbow" and gives "bow". The patterns
  // have no global flag, because with it test() would remember its position between calls.
  return WEAPON_WORDS.find(([, words]) => words.test(text))?.[0] ?? fallback;
}

/** Accepts colours such as "#abc" and "#aabbcc". */
export function parseProfileColor(text: string | null | undefined, fallback: number): number {
  const digits = /^\s*#([0-9a-f]{3}|[0-9a-f]{6})\s*$/i.exec(text ?? '')?.[1];
  // Black passes this check, since "000" is a text that is not empty.
  if (!digits) return fallback;
  // Short forms have each digit doubled: "0a8" becomes "00aa88", which is 0x00aa88.
  return Number.parseInt(digits.length === 3 ? digits.replace(/./g, '$&$&') : digits, 16);
}

function deriveProfile(id: string, data: HeroData): HeroVisualProfile {
  const role = ROLE_VISUAL_DEFAULTS.get(data.role) ?? DEFAULT_ROLE_VISUALS;
  const primary = parseProfileColor(data.primaryColor, role.primary);
  // A body scale of 1.5 gives 2.73, which is limited to 2.6 below; one of 0.7 gives 1.27 and is
  // raised to 1.3.
  const height = Number((STANDARD_HEIGHT_M * (data.bodyScale ?? 1)).toFixed(2));
  // An empty accent colour gives way to that of the Q skill. An accent text that is present but
  // not a hex colour goes straight to the primary colour, because the choice between the texts is
  // made before parsing.
  return {
    id,
    primary,
    secondary: parseProfileColor(data.secondaryColor, role.secondary),
    vfxColor: parseProfileColor(data.accentColor || data.skills?.Q?.color, primary),
    vfxStyle: role.vfxStyle,
    heightMeters: Math.min(2.6, Math.max(1.3, height)),
    weaponKind: deriveWeaponKind(data.weaponStyle, role.weaponKind),
  };
}
