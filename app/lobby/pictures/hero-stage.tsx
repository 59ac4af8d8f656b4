import type { ComponentProps, CSSProperties } from 'react';
import { HeroShowcase3D } from '#app/collection/showcase/hero-showcase-3d.tsx';
import { accentOf } from '#app/collection/showcase/showcase-state';
import { heroCardImageUrl } from '#catalog/heroes/hero-art';
import { Picture } from '#ui/pictures/picture.tsx';
import { classNames } from '#ui/theme/class-names';
import styles from './hero-stage.module.css';

/** How much of the height above its feet the hero fills, without weapons. */
const HERO_SHARE = 0.74;
/**
 * Height with weapons, as a multiple of the height without. The 3D view chooses its distance by the former, but
 * aims by the latter.
 */
const REACH: ReadonlyMap<string, number> = new Map([
  ['pk_jianxian', 1.22],
  ['vagner', 1.22],
  ['valeria_hex_sheriff', 1.22],
  ['orik', 1.09],
  ['kazar', 1.22],
  ['vespera', 1.22],
]);
/** Most heroes crouch a little when they are ready to fight, and hold their weapons below their heads. */
const USUAL_REACH = 0.97;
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
  const heroShare = pedestalFootYRatio * HERO_SHARE;
  const foot = Math.max(pedestalFootYRatio, 0.5 + LOWEST_AIM * heroShare);
  const reach = REACH.get(heroId) ?? USUAL_REACH;
  const look = { '--accent': accentOf(showcase), '--foot': foot };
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
          className={styles.showcase}
          {...showcase}
          pedestalFootYRatio={0.5 + (foot - 0.5) * reach}
          pedestalHeroFrac={heroShare * reach}
        />
      )}
    </div>
  );
}
