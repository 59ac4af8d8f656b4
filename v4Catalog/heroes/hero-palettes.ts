import type { IconPalette } from '#catalog/icon-palette';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';

/** Colours of each hero's emblem and skill icons, keyed by hero id. */
export const HERO_PALETTES: ReadonlyMap<string, IconPalette> = new Map(
  [...HERO_DATA_TABLE.values()].map(({ id, primaryColor, secondaryColor, accentColor, skins }) => [
    id,
    {
      bgInner: primaryColor!,
      bgMid: skins![0]!.capeColor!,
      bgOuter: '#0a111c',
      rim: accentColor!,
      accent: accentColor!,
      bright: '#f8fafc',
      sub: secondaryColor!,
    },
  ]),
);
