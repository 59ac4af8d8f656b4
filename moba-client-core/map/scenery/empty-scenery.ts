import { Group } from 'three';
import type { SceneryFactories } from '#client/map/scenery/scenery-ports';

export const EMPTY_SCENERY: SceneryFactories = {
  createDresser: (site) => ({
    dressScene: () => ({ ground: [], walls: [], hasMedallion: false }),
    dressTerrain: () => ({ ground: [], hasWater: false, hasSceneContent: false }),
    // Fog is still applied here, so a plant without sway does not stand out clear in the fog of
    // war.
    injectTreeCanopySwayShader: (material, _, useWallFog) => site.injectWorldFog(material, useWallFog),
    enhanceExternalPreviewRoot: done,
  }),
  createProps: () => ({ loadInstancedPropsFromMeta: done, buildProceduralFallbackProps: nothing }),
  createSkyRealm: () => ({
    ...emptyPiece(),
    loadTextures: done,
    setQuality: nothing,
    setS38IslandMode: nothing,
    setSpectateFreeView: nothing,
    setPerimeterVisible: nothing,
    complete: nothing,
  }),
  createEcology: () => ({ ...emptyPiece(), load: done, setQuality: nothing, setUnitPositions: nothing }),
  createBasePalaces: () => ({ ...emptyPiece(), loadTextures: done }),
  createHotSprings: () => ({ ...emptyPiece(), enhanceLoadedMapRoot: nothing }),
  createGroundInteraction: () => ({
    ...emptyPiece(),
    setUnitPositions: nothing,
    pushWaterRippleStamp: nothing,
  }),
  createRoyaleRing: () => ({ ...emptyPiece(), setZone: nothing }),
  createLaneBarrier: emptyPiece,
};

/**
 * Makes a new group on each call, because a three.js object can have only one parent.
 */
function emptyPiece() {
  return { group: new Group(), update: nothing, dispose: nothing };
}

function nothing(): void {}

async function done(): Promise<void> {}
