import {
  AdditiveBlending,
  type BufferGeometry,
  CircleGeometry,
  type ColorRepresentation,
  CylinderGeometry,
  DoubleSide,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  OctahedronGeometry,
  PlaneGeometry,
  RingGeometry,
  SphereGeometry,
  Vector3,
} from 'three';
import { collectObjectResources } from '#client/render/object-resources';

export type Marker = Mesh<BufferGeometry, MeshBasicMaterial>;

/** What effects need to add objects to the scene. */
export interface VisualStage {
  readonly root: Object3D;
  groundY(x: number, z: number): number;
}

/** Shared by all markers, which scale them. */
export const UNIT_SHAPES = {
  sphere: new SphereGeometry(1, 14, 10),
  ring: layFlat(new RingGeometry(0.84, 1, 36)),
  disc: layFlat(new CircleGeometry(1, 36)),
  plane: layFlat(new PlaneGeometry(1, 1)),
  pillar: new CylinderGeometry(0.55, 0.95, 5.2, 20, 1, true),
  crystal: new OctahedronGeometry(0.52),
} as const;

const SHARED: ReadonlySet<BufferGeometry> = new Set(Object.values(UNIT_SHAPES));

export function layFlat(geometry: BufferGeometry, height = 0): BufferGeometry {
  return geometry.rotateX(-Math.PI / 2).translate(0, height, 0);
}

export function markerMaterial(color: ColorRepresentation, opacity: number): MeshBasicMaterial {
  // Otherwise, three.js draws transparent two-sided objects twice.
  return new MeshBasicMaterial({
    color,
    opacity,
    transparent: true,
    side: DoubleSide,
    forceSinglePass: true,
    depthWrite: false,
  });
}

export function glowMaterial(color: ColorRepresentation, opacity: number): MeshBasicMaterial {
  return Object.assign(markerMaterial(color, opacity), { blending: AdditiveBlending });
}

/** A ring of light at the height `y` above its parent. */
export function glowRing(color: ColorRepresentation, opacity: number, { y = 0, radius = 1 } = {}): Marker {
  const ring = new Mesh(UNIT_SHAPES.ring, glowMaterial(color, opacity));
  ring.position.y = y;
  ring.scale.setScalar(radius);
  return ring;
}

export function standOnGround(
  stage: VisualStage,
  object: Object3D,
  at: { x: number; z: number },
  lift = 0,
): void {
  object.position.set(at.x, stage.groundY(at.x, at.z) + lift, at.z);
}

const UP = new Vector3(0, 1, 0);
const SLOPE = new Vector3();

/** Tilts a flat mark with the ground below it. A slope would otherwise cover one half of the mark. */
export function lieOnSlope(
  stage: VisualStage,
  mark: Object3D,
  { x, z }: { x: number; z: number },
  reachM = 1,
): void {
  const east = stage.groundY(x + reachM, z) - stage.groundY(x - reachM, z);
  const south = stage.groundY(x, z + reachM) - stage.groundY(x, z - reachM);
  mark.quaternion.setFromUnitVectors(UP, SLOPE.set(-east, 2 * reachM, -south).normalize());
}

/** Removes an object from the scene and disposes everything that is not shared. */
export function discard(visual: Object3D): void {
  const { geometries, materials } = collectObjectResources(visual.removeFromParent());
  for (const material of materials) material.dispose();
  for (const geometry of geometries) if (!SHARED.has(geometry)) geometry.dispose();
}
