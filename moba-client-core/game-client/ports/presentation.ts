import { BATTLE_SCENERY } from '#client/map/scenery/battle-scenery';
import type { SceneryFactories } from '#client/map/scenery/scenery-ports';

/** The parts of a battle's presentation that other rooms own. */
export interface PresentationFactories {
  scenery: Partial<SceneryFactories>;
}

/** For every factory that a view is not given. */
export const PLAIN_PRESENTATION: PresentationFactories = {
  scenery: BATTLE_SCENERY,
};
