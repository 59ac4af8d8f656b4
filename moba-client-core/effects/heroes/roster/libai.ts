import type { HeroTelling } from '#client/effects/heroes/telling/hero-telling';

/** A poet with a sword: ink and lotus. */
export const LIBAI: HeroTelling = {
  skills: {
    Q: { figure: 'ink' },
    W: { figure: 'ink' },
    E: { figure: 'ink' },
    R: { figure: 'lotus' },
  },
};
