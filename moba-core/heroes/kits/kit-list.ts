import type { HeroDefinition } from '#core/model/hero-definition';

/** The built-in heroes' kits, in the order in which screens list the heroes. */
export const HERO_KIT_BUILDERS: readonly (() => HeroDefinition)[] = [];
