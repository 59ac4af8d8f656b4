import type { HeroTelling } from '#client/effects/heroes/telling/hero-telling';

/** A master of steles: runes and thunder. */
export const KAZAR: HeroTelling = {
  skills: {
    Q: { figure: 'thunder' },
    W: { figure: 'chain' },
    R: { figure: 'runes' },
  },
};
