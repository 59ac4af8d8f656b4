import { templatePresetTexts } from '#catalog/heroes/guest-heroes/template-heroes';
import type { HeroPresetTexts } from '#catalog/heroes/hero-meta';
import { tabulateHeroes } from '#catalog/heroes/hero-metadata';
import { HERO_TEMPLATES } from '#core/heroes/guest-heroes/guest-heroes';

/** The three recommended inscription builds of each hero, keyed by hero id. */
export const HERO_INSCRIPTION_PRESET_TEXTS: ReadonlyMap<string, HeroPresetTexts> = new Map([
  ...tabulateHeroes((meta) => meta.inscriptions),
  ...HERO_TEMPLATES.map((template) => [template.id, templatePresetTexts(template)] as const),
]);
