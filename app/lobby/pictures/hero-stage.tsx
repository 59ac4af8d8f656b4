import type { ComponentProps, CSSProperties } from 'react';
import { HeroShowcase3D } from '#app/collection/showcase/hero-showcase-3d.tsx';
import { accentOf } from '#app/collection/showcase/showcase-state';
import { heroCardImageUrl } from '#catalog/heroes/hero-art';
import { Picture } from '#ui/pictures/picture.tsx';
import { classNames } from '#ui/theme/class-names';
import styles from './hero-stage.module.css';

/** Of the room above its feet. */
const HERO_SHARE = 0.79;
/** Heroes whose weapon towers over them stand smaller, so that it stays in the picture. */
const TOWERING: ReadonlyMap<string, number> = new Map([['pk_jianxian', 0.78]]);
/** The showcase aims its camera no lower than this share of the hero, whatever place is asked for the feet. */
const LOWEST_AIM = 0.42;

/** A hero in a halo of its own colour, on a dais: alive, or `flat` as its picture. */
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
