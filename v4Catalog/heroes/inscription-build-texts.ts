import type { HeroPresetTexts } from '#catalog/heroes/hero-meta';
import { tabulateHeroes } from '#catalog/heroes/hero-metadata';
import { templatePresetTexts } from '#catalog/heroes/template-heroes';
import { HERO_TEMPLATES } from '#core/heroes/data/hero-templates';

/** The three recommended inscription builds of each hero, by hero id. */
export const HERO_INSCRIPTION_PRESET_TEXTS: ReadonlyMap<string, HeroPresetTexts> = new Map([
  ...tabulateHeroes((meta) => meta.inscriptions),
  ...HERO_TEMPLATES.map((template) => [template.id, templatePresetTexts(template)] as const),
]);
