import {
  AdditiveBlending,
  ConeGeometry,
  CylinderGeometry,
  IcosahedronGeometry,
  type Material,
  MeshBasicMaterial,
  NormalBlending,
  PlaneGeometry,
} from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { buildTurretCometTailGeometry } from '#client/effects/system/comet-trails';
import { shared } from '#client/effects/system/effect-pool';
import {
  createFlaredColumnGeometry,
  createProjectileBodyGeometry,
} from '#client/effects/toolkit/body-geometries';
import { createFlameCrownGeometry } from '#client/effects/toolkit/strip-geometries';

const QUARTER_TURN = Math.PI / 2;

/** Basic shapes that effects scale to their size. For the round ones, the scale is the radius in metres. */
export const SHAPES = {
  decalQuadGeo: shared(new PlaneGeometry(2, 2).rotateX(-QUARTER_TURN)),
  /** Two upright squares of one metre that cross each other, so that one of them is visible from any side. */
  crossedQuadsGeo: shared(
    mergeGeometries([
      new PlaneGeometry(1, 1).rotateX(-0.24 * Math.PI),
      new PlaneGeometry(1, 1).rotateY(QUARTER_TURN).rotateX(-0.18 * Math.PI),
    ]),
  ),
  /** One metre long, along z. */
  beamGeo: shared(new CylinderGeometry(0.17, 0.17, 1, 8, 1, true).rotateX(QUARTER_TURN)),
  domeGeo: shared(createFlameCrownGeometry(0.72, 1, 0.8)),
  pillarGeo: shared(createFlaredColumnGeometry(0.8, 1, 5, 28, 8)),
  /** These fly along +z. */
  projGeo: shared(createProjectileBodyGeometry(1, 5, 24, 24).translate(0, 0, -0.7)),
  spearGeo: shared(new ConeGeometry(0.11, 0.95, 8).rotateX(QUARTER_TURN)),
  turretCometTailGeo: shared(buildTurretCometTailGeometry()),
  projHaloGeo: shared(new IcosahedronGeometry(1, 2)),
} as const;

/** A single colour that covers the background. Added light would turn white on pale stone. */
export function createPaintMaterial(color: number, opacity: number): MeshBasicMaterial {
  return Object.assign(createGlowMaterial(color, opacity), { blending: NormalBlending });
}

/** For wide, flat marks, which slopes or bushes would otherwise partly hide. */
export function unhidden<Look extends Material>(material: Look): Look {
  material.depthTest = false;
  return material;
}

/** Added light of a single colour. */
export function createGlowMaterial(color: number, opacity: number): MeshBasicMaterial {
  const blending = AdditiveBlending;
  return new MeshBasicMaterial({
    color,
    opacity,
    blending,
    transparent: true,
    depthWrite: false,
    fog: false,
  });
}
