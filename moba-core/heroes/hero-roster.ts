import { buildHeroDefinition } from '#core/heroes/data/hero-adapters';
import { catalogHeroToHeroData } from '#core/heroes/guest-heroes/catalog-hero';
import { CATALOG_HEROES } from '#core/heroes/guest-heroes/guest-heroes';
import { HeroRegistry } from '#core/heroes/hero-registry';
import { HERO_KIT_BUILDERS } from '#core/heroes/kits/kit-list';
import type { HeroDefinition } from '#core/model/hero-definition';

/** The definitions of the built-in heroes, shared by every world of the process. */
export const DEFAULT_HERO_ROSTER: readonly HeroDefinition[] = HERO_KIT_BUILDERS.map((build) => build());

export const DEFAULT_HERO_ROSTER_IDS: readonly string[] = DEFAULT_HERO_ROSTER.map((def) => def.id);

/** The shared registry, used by screens and by worlds without their own. */
export const sharedHeroRegistry = registerAllHeroKits(new HeroRegistry());

export const CATALOG_HERO_DEFS: readonly HeroDefinition[] = CATALOG_HEROES.map((hero) => ({
  ...buildHeroDefinition(catalogHeroToHeroData(hero)),
  roles: [...hero.coreRoles],
}));

export function registerAllHeroKits(registry: HeroRegistry = sharedHeroRegistry): HeroRegistry {
  registry.registerMany(DEFAULT_HERO_ROSTER);
  return registry;
}

export function registerCatalogHeroes(registry: HeroRegistry = sharedHeroRegistry): HeroRegistry {
  registry.registerMany(CATALOG_HERO_DEFS);
  return registry;
}

/** A separate registry in which catalog heroes replace built-in heroes with the same id. */
export function createHeroRegistryWithCatalog(): HeroRegistry {
  return registerCatalogHeroes(registerAllHeroKits(new HeroRegistry()));
}
