import { getHeroVisualProfile } from '#client/assets/hero-visual-profiles';

/** What colours and shapes a hero's slashes, rings, impacts and trails. */
export interface HeroVfxProfile {
  heroId: string;
  color: number;
  secondaryColor: number;
  morphology: string;
  castBurstCount: number;
  ribbonWidth: number;
  groundRingRadiusM: number;
}

export function getHeroVfxProfile(heroId: string | undefined): HeroVfxProfile {
  const { id, vfxColor, secondary, vfxStyle } = getHeroVisualProfile(heroId);
  return {
    heroId: id,
    color: vfxColor,
    secondaryColor: secondary,
    morphology: vfxStyle,
    castBurstCount: 16,
    ribbonWidth: 0.36,
    groundRingRadiusM: 3,
  };
}
