import type { HeroTelling } from '#client/effects/heroes/telling/hero-telling';

/** A swordsman of the wind. */
export const LAN_ZEPHYR: HeroTelling = {
  skills: {
    Q: { figure: 'wind' },
    E: { figure: 'wind' },
    R: { figure: 'staff' },
  },
};
