import { type PackedGeometry, packGeometry } from '#client/map/procedural/packed-geometry';
import { createCloudBoatMesh } from '#client/scenery/sky-realm/cloud-boat';
import { buildDistantCelestialSanctuaries } from '#client/scenery/sky-realm/distant-islands';
import { buildNantianmenVista } from '#client/scenery/sky-realm/gate-vista';
import { buildFloatingIslandEdge } from '#client/scenery/sky-realm/island-edge';
import type { RealmPart, SculptingRules } from '#client/scenery/sky-realm/realm-parts';
import { createCloudPuffGeo } from '#client/scenery/sky-realm/shapes/cloud-puff';
import { createStylizedCraneGeo } from '#client/scenery/sky-realm/shapes/crane';
import { createFloatingPeakGeo } from '#client/scenery/sky-realm/shapes/floating-rock';
import { createLotusPetalRingGeo } from '#client/scenery/sky-realm/shapes/lotus-ring';
import { forgetShapes } from '#client/scenery/sky-realm/shapes/primitive-shapes';
import { paintStonePictures, type StonePictures } from '#client/scenery/sky-realm/surfaces/stone-pictures';

/** All solid shapes of the realm as plain data: they are made on another thread. */
export interface SculptedRealm {
  edge: RealmPart;
  /** The sanctuaries first, then the small peaks. */
  islands: RealmPart[];
  vista: RealmPart;
  blueBoat: RealmPart;
  redBoat: RealmPart;
  rock: PackedGeometry;
  crane: PackedGeometry;
  petal: PackedGeometry;
  cloud: PackedGeometry;
  stonePictures: StonePictures;
}

export function sculptSkyRealm(rules: SculptingRules): SculptedRealm {
  const realm = {
    edge: buildFloatingIslandEdge(rules),
    islands: buildDistantCelestialSanctuaries(rules),
    vista: buildNantianmenVista(rules),
    blueBoat: createCloudBoatMesh(false),
    redBoat: createCloudBoatMesh(true),
    rock: packGeometry(createFloatingPeakGeo(512.7, 2.8, 5.4, 0, false, rules.cliffStyle)),
    crane: packGeometry(createStylizedCraneGeo()),
    petal: packGeometry(createLotusPetalRingGeo(0, 1.2, 0.8, 1, 0.4, 0)),
    cloud: packGeometry(createCloudPuffGeo()),
    stonePictures: paintStonePictures(),
  };
  forgetShapes();
  return realm;
}
