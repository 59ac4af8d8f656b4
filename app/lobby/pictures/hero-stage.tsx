import type { ComponentProps, CSSProperties } from 'react';
import { HeroShowcase3D } from '#app/collection/showcase/hero-showcase-3d.tsx';
import { accentOf } from '#app/collection/showcase/showcase-state';
import { heroCardImageUrl } from '#catalog/heroes/hero-art';
import { Picture } from '#ui/pictures/picture.tsx';
import { classNames } from '#ui/theme/class-names';
import styles from './hero-stage.module.css';

/** How much of the height above its feet the hero fills. */
const HERO_SHARE = 0.79;
/** Factors for heroes whose weapon extends far above their head, so that it stays in the picture. */
const TOWERING: ReadonlyMap<string, number> = new Map([['pk_jianxian', 0.78]]);
/**
 * The camera of the 3D view never aims lower than this share of the hero's height, wherever the feet should
 * be.
 */
const LOWEST_AIM = 0.42;

/** Shows a hero on a pedestal with a glow in the hero's colour, in 3D or, with `flat`, as a picture. */
export function HeroStage({
  flat,
  className,
  ...showcase
}: ComponentProps<typeof HeroShowcase3D> & { flat?: boolean }) {
  const { heroId, pedestalFootYRatio = 0.77 } = showcase;
  const heroShare = pedestalFootYRatio * HERO_SHARE * (TOWERING.get(heroId) ?? 1);
  const look = {
    '--accent': accentOf(showcase),
    '--foot': Math.max(pedestalFootYRatio, 0.5 + LOWEST_AIM * heroShare),
  };
  return (
    <div className={classNames(styles.stage, className)} style={look as CSSProperties}>
      <span className={styles.halo} />
      <span className={styles.dais} />
      {flat ? (
        <Picture key={heroId} src={heroCardImageUrl(heroId)} className={styles.figure} />
      ) : (
        <HeroShowcase3D
          variant="pedestal"
          hideBuiltInHud
          autoRotate={false}
          pedestalHeroFrac={heroShare}
          className={styles.showcase}
          {...showcase}
        />
      )}
    </div>
  );
}
