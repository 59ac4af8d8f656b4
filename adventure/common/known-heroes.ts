export {
  getHeroDef as getKnownHeroDef,
  resolveHeroId as resolveKnownHeroId,
} from '#shared/world/hero-lookup';
