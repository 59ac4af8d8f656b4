import type { FigureSculptor, Triple } from '#client/assets/fallback/figure-sculptor';
import type { HeroLook } from '#client/assets/fallback/hero-body';

/** How one hero is dressed and armed; lengths are shares of the hero's height. */
export interface HeroCostume {
  /** Colour of the cape; the trim's when absent. */
  cape?: number;
  /** For what is worn on the hand rather than held in it. */
  weaponLean?: Triple;
  dress(s: FigureSculptor, look: HeroLook): void;
  /** Round the hand at the origin, pointing up; the weapon leans forward by itself. */
  arm(s: FigureSculptor, look: HeroLook): void;
}
