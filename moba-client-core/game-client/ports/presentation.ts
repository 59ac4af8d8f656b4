import type { TurretRecoloring } from '#client/assets/asset-manager';
import { BATTLE_SCENERY } from '#client/map/scenery/battle-scenery';
import type { SceneryFactories } from '#client/map/scenery/scenery-ports';

/** The parts of a battle's presentation that other rooms own. */
export interface PresentationFactories {
  scenery: Partial<SceneryFactories>;
  recolorTurret?: TurretRecoloring;
}

/** For every factory that a view is not given. */
export const PLAIN_PRESENTATION: PresentationFactories = {
  scenery: BATTLE_SCENERY,
};
