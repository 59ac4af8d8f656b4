import type { HeroTelling } from '#client/effects/heroes/telling/hero-telling';

/** A mage of mirrors. */
export const VESPERA: HeroTelling = {
  skills: {
    W: { figure: 'mirror' },
    E: { figure: 'chain' },
    R: { figure: 'mirror' },
  },
};
