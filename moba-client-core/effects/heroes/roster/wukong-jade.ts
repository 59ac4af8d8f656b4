import type { HeroTelling } from '#client/effects/heroes/telling/hero-telling';

/** The monkey king, with his staff and his clouds. */
export const WUKONG_JADE: HeroTelling = {
  skills: {
    W: { figure: 'wind' },
    E: { figure: 'sun' },
    R: { figure: 'staff' },
  },
};
