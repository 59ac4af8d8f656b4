import { HERO_TEMPLATES } from '#core/heroes/guest-heroes/guest-heroes';
import { buildTemplateHeroKit } from '#core/heroes/guest-heroes/template-kit';
import { buildHookedHeroDef, HOOKED_ROSTER_IDS } from '#core/heroes/kits/hooked-roster';
import { getJianxianHeroDef } from '#core/heroes/kits/jianxian';
import { buildLyraHeroDef } from '#core/heroes/kits/lyra';
import { buildVagnerHeroDef } from '#core/heroes/kits/vagner';
import type { HeroDefinition } from '#core/model/hero-definition';

/** The built-in heroes' kits, in the order in which screens list the heroes. */
export const HERO_KIT_BUILDERS: readonly (() => HeroDefinition)[] = [
  getJianxianHeroDef,
  buildVagnerHeroDef,
  buildLyraHeroDef,
  ...HOOKED_ROSTER_IDS.map((heroId) => () => buildHookedHeroDef(heroId)),
  ...HERO_TEMPLATES.map((template) => () => buildTemplateHeroKit(template)),
];
