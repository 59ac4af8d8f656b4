import type { HeroTelling } from '#client/effects/heroes/telling/hero-telling';

/** A smith: molten rock and a rift in the ground. */
export const ORIK: HeroTelling = {
  skills: {
    Q: { figure: 'flame' },
    W: { figure: 'flame' },
    R: { figure: 'rift' },
  },
};
