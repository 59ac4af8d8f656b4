import type { HeroTelling } from '#client/effects/heroes/telling/hero-telling';

/** A bulwark of golden sand. */
export const KAZIM: HeroTelling = {
  skills: {
    Q: { figure: 'rift' },
    W: { figure: 'plates' },
    E: { figure: 'sun' },
    R: { figure: 'rift' },
  },
};
