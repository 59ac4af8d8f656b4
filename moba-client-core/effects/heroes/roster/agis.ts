import type { HeroTelling } from '#client/effects/heroes/telling/hero-telling';

/** A guardian machine: plates, and a claw on its chain. */
export const AGIS: HeroTelling = {
  skills: {
    Q: { figure: 'chain' },
    E: { figure: 'plates' },
  },
};
