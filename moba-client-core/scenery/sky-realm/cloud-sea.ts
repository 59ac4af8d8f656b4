/*
 * Builds the sky around the realm's centre: one large sphere as a dome and three flat sheets of
 * cloud below the battlefield. The sheets share a single plane and differ only in height and
 * material; dome and sheets read the same time uniform, so no method here runs per frame.
 * Geometries and materials go to `owned`, which the caller passes in. After construction only
 * `setIslandMode` moves anything.
 */
import { Color, type IUniform, Mesh, PlaneGeometry, SphereGeometry } from 'three';
import { SCENE_MAP_EXTENT_M } from '#client/platform/scene-coordinates';
import { DRAW_ORDER } from '#client/scenery/draw-order';
import { type OwnedResources, withoutPicking } from '#client/scenery/owned-resources';
import { SKY_REALM_CENTER } from '#client/scenery/sky-realm/realm-places';
import {
  createCloudSeaMaterial,
  createSkyDomeMaterial,
} from '#client/scenery/sky-realm/surfaces/sky-surfaces';

export function createSkyDome(time: IUniform<number>, owned: OwnedResources): Mesh {
  const shape = owned.track(new SphereGeometry(760, 40, 24));
  const dome = new Mesh(shape, owned.track(createSkyDomeMaterial(time)));
  dome.name = 'XianxiaSkyDome';
  dome.renderOrder = DRAW_ORDER.skyDome;
  return centred(dome, 0);
}

/** In metres. The sea of clouds is higher on terrains without rock below them. */
interface CloudLayer {
  islandHeight: number;
  fallbackHeight: number;
  speed: number;
  scale: number;
  opacity: number;
  tint: number;
}

/**
 * Each row's index ties it to the mesh in `CloudSea.layers`, so the order here is also the order
 * of the sheets.
 */
const LAYERS: readonly CloudLayer[] = [
  { islandHeight: -14.5, fallbackHeight: -6.5, speed: 0.028, scale: 0.021, opacity: 0.82, tint: 0xf2faf8 },
  { islandHeight: -25.5, fallbackHeight: -18, speed: 0.017, scale: 0.013, opacity: 0.9, tint: 0xe2f3f0 },
  { islandHeight: -41, fallbackHeight: -32, speed: 0.01, scale: 0.0085, opacity: 0.96, tint: 0xd0e9ea },
];

export class CloudSea {
  /** From the highest to the lowest. */
  readonly layers: readonly Mesh[];

  constructor(time: IUniform<number>, owned: OwnedResources) {
    // The quarter turn is baked into the vertices, so the sheets need a position but no rotation.
    const sheet = owned.track(new PlaneGeometry(1080, 1080).rotateX(-Math.PI / 2));
    this.layers = LAYERS.map(({ speed, scale, opacity, tint, islandHeight }, index) => {
      const look = { speed, scale, opacity, mapMeters: SCENE_MAP_EXTENT_M };
      // With three's colour management on, `new Color(hex)` yields linear values. Converting back
      // hands the material the numbers as written: 0xf2 arrives as about 0.95.
      const colour = { value: new Color(tint).convertLinearToSRGB() };
      const layer = new Mesh(sheet, owned.track(createCloudSeaMaterial(time, { ...look, tint: colour })));
      layer.name = `XianxiaCloudLayer_${index}`;
      layer.renderOrder = DRAW_ORDER.cloudSea;
      return centred(layer, islandHeight);
    });
  }

  setIslandMode(isIsland: boolean): void {
    for (const [index, layer] of this.layers.entries()) {
      const { islandHeight, fallbackHeight } = LAYERS[index]!;
      centred(layer, isIsland ? islandHeight : fallbackHeight);
    }
  }
}

/**
 * Automatic matrix updates are off afterwards, so a new position counts only once `updateMatrix`
 * has run. That is why `setIslandMode` comes back here instead of setting `position.y`.
 */
function centred(mesh: Mesh, height: number): Mesh {
  mesh.position.set(SKY_REALM_CENTER.x, height, SKY_REALM_CENTER.z);
  mesh.updateMatrix();
  mesh.matrixAutoUpdate = false;
  return withoutPicking(mesh);
}
