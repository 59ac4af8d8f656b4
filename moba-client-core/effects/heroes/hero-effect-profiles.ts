/*
 * Turns compact rows of numbers into effect profiles that are looked up by hero id. The roster's
 * rows and the guests' rows are merged into one map when the module loads, and heroes without a
 * row get a profile derived from their general visual profile.
 */
import { getHeroVisualProfile } from '#client/assets/hero-visual-profiles';
import { GUEST_EFFECT_ROWS } from '#client/effects/heroes/guest-heroes/guest-effect-profiles';

/** Colours and shapes of a hero's slashes, rings, impacts and trails. */
export interface HeroVfxProfile {
  heroId: string;
  /**
   * Packed as 0xRRGGBB: 0xdc2626 is red 220, green 38 and blue 38.
   */
  color: number;
  secondaryColor: number;
  /** The kind of particles that the hero's effects use. */
  morphology: string;
  castBurstCount: number;
  ribbonWidth: number;
  groundRingRadiusM: number;
}

/**
 * The labels are not checked against the values, so two swapped numbers, such as the colours,
 * still compile.
 */
export type HeroEffectRow = readonly [
  heroId: string,
  color: number,
  secondaryColor: number,
  morphology: string,
  castBurstCount: number,
  ribbonWidth: number,
  groundRingRadiusM: number,
];

const ROSTER: readonly HeroEffectRow[] = [
  ['lyra', 0x8bdcfa, 0xe8c57a, 'frost', 24, 0.32, 3.25],
  ['vagner', 0xa996ed, 0xb5fcf8, 'thunder', 26, 0.4, 3.8],
  ['pk_jianxian', 0xdc2626, 0xfacc15, 'flame', 28, 0.46, 3.25],
  ['libai', 0x74e9dc, 0xf2eee4, 'ink', 28, 0.38, 3.2],
  ['aeria_frost_archer', 0x83ddff, 0xe3f3ff, 'frost', 24, 0.34, 3.4],
  ['valeria_hex_sheriff', 0x6df1ff, 0xdfb658, 'thunder', 24, 0.34, 3],
  ['agis', 0x70e8f3, 0xd4af37, 'gold', 26, 0.44, 4.2],
  ['orik', 0xff9c36, 0xb58148, 'flame', 28, 0.48, 3.6],
  ['kazar', 0x80e7ff, 0xbb9251, 'thunder', 28, 0.4, 3.8],
  ['vespera', 0xcd89fa, 0xcca467, 'bone', 26, 0.36, 3],
  ['kazim', 0xffc369, 0xb89159, 'gold', 28, 0.48, 4],
  ['wukong_jade', 0xffc24d, 0x34d399, 'gold', 28, 0.44, 3.8],
  ['lan_zephyr', 0x88e2dc, 0xbd9e6b, 'hurricane', 28, 0.38, 3.4],
];

/**
 * A later row replaces an earlier one with the same id, so a guest's row wins over the roster's.
 */
export const HERO_VFX_PROFILES: ReadonlyMap<string, HeroVfxProfile> = new Map(
  [...ROSTER, ...GUEST_EFFECT_ROWS].map((row) => [row[0], profileOf(row)]),
);

/**
 * A listed hero gets the same shared object on each call, so changing it would affect every later
 * caller. The fallback is built anew each time, and its `heroId` comes from the visual profile,
 * not from the argument.
 */
export function getHeroVfxProfile(heroId: string | undefined): HeroVfxProfile {
  const listed = HERO_VFX_PROFILES.get(heroId ?? '');
  if (listed) return listed;
  const { id, vfxColor, secondary, vfxStyle } = getHeroVisualProfile(heroId);
  return profileOf([id, vfxColor, secondary, vfxStyle, 16, 0.36, 3]);
}

function profileOf(row: HeroEffectRow): HeroVfxProfile {
  const [heroId, color, secondaryColor, morphology, castBurstCount, ribbonWidth, groundRingRadiusM] = row;
  return { heroId, color, secondaryColor, morphology, castBurstCount, ribbonWidth, groundRingRadiusM };
}
