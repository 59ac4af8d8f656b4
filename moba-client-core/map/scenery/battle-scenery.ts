/*
 * Fills the table of scenery factories for a battle by laying real makers over the empty set. The
 * spread comes first, so an entry named below it replaces the empty one, and a factory left out
 * would still yield a harmless empty piece. Nothing is built on import; a decoration comes into
 * being when its factory is called.
 */
import { createLaneBarrier } from '#client/map/boundaries/lane-barrier';
import { createShrinkingRing } from '#client/map/boundaries/shrinking-ring';
import { createMapDresser } from '#client/map/dressing/map-dresser';
import { createGroundInteraction } from '#client/map/interaction/ground-interaction';
import { createInstancedProps } from '#client/map/props/instanced-props';
import { EMPTY_SCENERY } from '#client/map/scenery/empty-scenery';
import type { SceneryFactories } from '#client/map/scenery/scenery-ports';
import { createEcology } from '#client/scenery/ecology/ecology-scene';
import { XianxiaHotSpringSteamFX } from '#client/scenery/palaces/hot-springs';
import { createBasePalaces } from '#client/scenery/palaces/palace-torches';
import { XianxiaSkyRealm } from '#client/scenery/sky-realm/sky-realm';

/** Who makes each decoration of a battle's map. */
export const BATTLE_SCENERY: SceneryFactories = {
  ...EMPTY_SCENERY,
  createDresser: createMapDresser,
  createProps: createInstancedProps,
  createGroundInteraction,
  createRoyaleRing: createShrinkingRing,
  createLaneBarrier,
  // Classes need `new`, so they are wrapped in a function, while plain factories are listed
  // directly.
  createSkyRealm: (site, files) => new XianxiaSkyRealm(site, files),
  createEcology,
  createBasePalaces,
  createHotSprings: ({ stir }) => new XianxiaHotSpringSteamFX(stir),
};
