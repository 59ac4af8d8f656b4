export {
  getHeroDef as getKnownHeroDef,
  resolveHeroId as resolveKnownHeroId,
} from '#shared/world/hero-lookup';

/** The heroes of a player's companions, in the order in which they join. */
export const stageAllyHeroes: readonly string[] = ['pk_jianxian', 'vagner', 'lyra'];
