/*
 * Creates the shapes of the whole realm in one synchronous call. The large objects come from their
 * own builders as finished parts, while the objects that appear many times start as bare
 * geometries and pass through `memberOf`. The shape cache is released once the last builder is
 * done.
 */
import type { BufferGeometry } from 'three';
import { packGeometry } from '#client/render/packed-geometry';
import { createCloudBoatMesh } from '#client/scenery/sky-realm/cloud-boat';
import { buildDistantCelestialSanctuaries } from '#client/scenery/sky-realm/distant-islands';
import { buildNantianmenVista } from '#client/scenery/sky-realm/gate-vista';
import { buildFloatingIslandEdge } from '#client/scenery/sky-realm/island-edge';
import {
  isColoured,
  type RealmLook,
  type RealmPart,
  type SculptingRules,
} from '#client/scenery/sky-realm/realm-parts';
import { createCloudPuffGeo } from '#client/scenery/sky-realm/shapes/cloud-puff';
import { createStylizedCraneGeo } from '#client/scenery/sky-realm/shapes/crane';
import { createFloatingPeakGeo } from '#client/scenery/sky-realm/shapes/floating-rock';
import { createLotusPetalRingGeo } from '#client/scenery/sky-realm/shapes/lotus-ring';
import { PieceList } from '#client/scenery/sky-realm/shapes/piece-list';
import { forgetShapes } from '#client/scenery/sky-realm/shapes/primitive-shapes';
import { paintStonePictures, type StonePictures } from '#client/scenery/sky-realm/surfaces/stone-pictures';

/** All solid shapes of the realm as plain data, because they are created in a worker. */
export interface SculptedRealm {
  edge: RealmPart;
  /** First the sanctuaries, then the small peaks. */
  islands: RealmPart[];
  vista: RealmPart;
  /**
   * Both boats come from the same builder, and a flag selects the red one.
   */
  blueBoat: RealmPart;
  redBoat: RealmPart;
  /** One instance of each object that appears many times. */
  rock: RealmPart;
  crane: RealmPart;
  petal: RealmPart;
  cloud: RealmPart;
  stonePictures: StonePictures;
}

export function sculptSkyRealm(rules: SculptingRules): SculptedRealm {
  // The builders run one after the other, so a shape that one of them has remembered is still
  // there for the next.
  const realm = {
    edge: buildFloatingIslandEdge(rules),
    islands: buildDistantCelestialSanctuaries(rules),
    vista: buildNantianmenVista(rules),
    blueBoat: createCloudBoatMesh(false),
    redBoat: createCloudBoatMesh(true),
    rock: memberOf('cliffRockMat', createFloatingPeakGeo(512.7, 2.8, 5.4, 0, false, rules.cliffStyle)),
    crane: memberOf('craneMat', createStylizedCraneGeo()),
    petal: memberOf('spiritGoldMat', createLotusPetalRingGeo(0, 1.2, 0.8, 1, 0.4, 0)),
    cloud: memberOf('volumetricCloudMat', createCloudPuffGeo()),
    stonePictures: paintStonePictures(),
  };
  // Has to stay after the last builder. Called earlier, it would make later builders create the
  // common shapes again.
  forgetShapes();
  return realm;
}

/**
 * Wraps a geometry as a part without a position, so the instances can be placed freely. The look
 * decides whether the list keeps vertex colours.
 */
function memberOf(look: RealmLook, shape: BufferGeometry): RealmPart {
  const list = new PieceList(isColoured(look));
  list.add(shape);
  return { look, shape: packGeometry(list.build()) };
}
