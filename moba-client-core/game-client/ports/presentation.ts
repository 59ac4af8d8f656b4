import type { TurretRecoloring } from '#client/assets/asset-manager';
import { BATTLE_SCENERY } from '#client/map/scenery/battle-scenery';
import type { SceneryFactories } from '#client/map/scenery/scenery-ports';
import { NO_UNIT_EXTRAS, type UnitExtras } from '#client/units/unit-extras';

/** The parts of a battle's presentation that other rooms own. */
export interface PresentationFactories {
  scenery: Partial<SceneryFactories>;
  unitExtras: UnitExtras;
  recolorTurret?: TurretRecoloring;
}

/** For every factory that a view is not given. */
export const PLAIN_PRESENTATION: PresentationFactories = {
  scenery: BATTLE_SCENERY,
  unitExtras: NO_UNIT_EXTRAS,
};
