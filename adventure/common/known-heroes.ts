export {
  getHeroDef as getKnownHeroDef,
  resolveHeroId as resolveKnownHeroId,
} from '#core/heroes/hero-lookup';
