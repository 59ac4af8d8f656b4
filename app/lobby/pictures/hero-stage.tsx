import type { CSSProperties } from 'react';
import { heroCardImageUrl } from '#catalog/heroes/hero-art';
import { getUiHero } from '#catalog/heroes/hero-catalog';
import { getSkinTintPreset } from '#client/units/skins/skin-tint-presets';
import { Picture } from '#ui/pictures/picture.tsx';
import { classNames } from '#ui/theme/class-names';
import styles from './hero-stage.module.css';

interface HeroStageProps {
  heroId: string;
  skinId: string;
  /** Where the feet stand, as a share of the height from the top. */
  pedestalFootYRatio?: number;
  className?: string;
}

/** A hero in a halo of its own colour, on a dais. */
export function HeroStage({ heroId, skinId, pedestalFootYRatio = 0.77, className }: HeroStageProps) {
  const { tintStrength, auraHex } = getSkinTintPreset(skinId);
  const { accentColor, nameZh } = getUiHero(heroId);
  const look = { '--accent': tintStrength > 0 ? auraHex : accentColor, '--foot': pedestalFootYRatio };
  return (
    <div className={classNames(styles.stage, className)} style={look as CSSProperties}>
      <span className={styles.halo} />
      <span className={styles.dais} />
      <Picture key={heroId} src={heroCardImageUrl(heroId)} alt={nameZh} className={styles.figure} />
    </div>
  );
}
