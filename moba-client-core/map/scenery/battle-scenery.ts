import { createShrinkingRing } from '#client/map/boundaries/shrinking-ring';
import { EMPTY_SCENERY } from '#client/map/scenery/empty-scenery';
import type { SceneryFactories } from '#client/map/scenery/scenery-ports';
import { createSimpleBarrier } from '#client/stand-ins/simple-barrier';
import { createSimpleMapDresser } from '#client/stand-ins/simple-map-dresser';

/** Who makes each decoration of a battle's map. */
export const BATTLE_SCENERY: SceneryFactories = {
  ...EMPTY_SCENERY,
  createDresser: createSimpleMapDresser,
  createRoyaleRing: createShrinkingRing,
  createFountainBarrier: createSimpleBarrier,
};
