import type { TurretRecoloring } from '#client/assets/asset-manager';
import type { SceneryFactories } from '#client/map/scenery/scenery-ports';
import { createSimpleBarrier } from '#client/stand-ins/simple-barrier';
import { createSimpleMapDresser } from '#client/stand-ins/simple-map-dresser';
import { NO_UNIT_EXTRAS, type UnitExtras } from '#client/units/unit-extras';

/** The parts of a battle's presentation that other rooms own. */
export interface PresentationFactories {
  scenery: Partial<SceneryFactories>;
  unitExtras: UnitExtras;
  recolorTurret?: TurretRecoloring;
}

/** For every factory that a view is not given: nothing at all, or where a player could not do without, a stand-in. */
export const PLAIN_PRESENTATION: PresentationFactories = {
  scenery: { createDresser: createSimpleMapDresser, createFountainBarrier: createSimpleBarrier },
  unitExtras: NO_UNIT_EXTRAS,
};
