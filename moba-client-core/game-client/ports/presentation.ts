import type { Scene } from 'three';
import type { TurretRecoloring } from '#client/assets/asset-manager';
import type { GameClient } from '#client/game-client/game-client';
import { type ActionPrediction, NO_PREDICTION } from '#client/game-client/ports/action-prediction';
import type { GroundIndicators } from '#client/game-client/ports/ground-indicators';
import { NO_WORLD_WATCH, type WorldWatch } from '#client/game-client/ports/world-watch';
import type { SceneryFactories } from '#client/map/scenery/scenery-ports';
import { createSimpleBarrier } from '#client/stand-ins/simple-barrier';
import { SimpleIndicators } from '#client/stand-ins/simple-indicators';
import { createSimpleMapDresser } from '#client/stand-ins/simple-map-dresser';
import { NO_UNIT_EXTRAS, type UnitExtras } from '#client/units/unit-extras';

/**
 * The parts of a battle's presentation that other rooms own. A factory that is given the view may keep it, and finds
 * its scene, camera and session ready.
 */
export interface PresentationFactories {
  createIndicators(scene: Scene): GroundIndicators;
  createPrediction(client: GameClient): ActionPrediction;
  createWorldWatch(client: GameClient): WorldWatch;
  scenery: Partial<SceneryFactories>;
  unitExtras: UnitExtras;
  recolorTurret?: TurretRecoloring;
}

/** For every factory that a view is not given: nothing at all, or where a player could not do without, a stand-in. */
export const PLAIN_PRESENTATION: PresentationFactories = {
  createIndicators: (scene) => new SimpleIndicators(scene),
  createPrediction: () => NO_PREDICTION,
  createWorldWatch: () => NO_WORLD_WATCH,
  scenery: { createDresser: createSimpleMapDresser, createFountainBarrier: createSimpleBarrier },
  unitExtras: NO_UNIT_EXTRAS,
};
