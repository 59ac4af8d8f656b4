/*
 * Scatters the sparks of several fires in one instanced mesh. Each fire gets 16 consecutive
 * instances at its heart, and their lifetime, path and drift go into per-instance attributes that
 * the ember shader reads. The values come from a hash of fire, spark and phase, so equal sources
 * give equal sparks.
 */
import { InstancedBufferAttribute, InstancedMesh, type Material, Matrix4, OctahedronGeometry } from 'three';
import type { ScenePoint } from '#client/platform/scene-coordinates';
import type { TorchAnchor } from '#client/scenery/palaces/torch-anchors';

export interface EmberSource extends Pick<TorchAnchor, 'isOpenBrazier' | 'phase'> {
  /** The centre of the fire, relative to the mesh. */
  heart: ScenePoint;
  /** Its index among all fires. */
  index: number;
}

const SPARKS = 16;
/** Maximum height of the sparks above their fire. */
const FLIGHT_M = 5;

/** The sparks of several fires. After they are created, only their shader moves them. */
export function buildEmbers(sources: readonly EmberSource[], material: Material): InstancedMesh {
  const geometry = new OctahedronGeometry(0.088);
  const count = sources.length * SPARKS;
  const mesh = new InstancedMesh(geometry, material, count);
  const life = new Float32Array(count * 4);
  const path = new Float32Array(count * 4);
  const drift = new Float32Array(count * 2);
  const place = new Matrix4();
  for (let i = 0; i < count; i += 1) {
    // Instance 35 is spark 3 of source 2, since 35 / 16 rounds down to 2.
    const { heart, isOpenBrazier, phase, index } = sources[Math.floor(i / SPARKS)]!;
    const n = i % SPARKS;
    const seed = 31.7 * index + 13.3 * n + 7.1 * phase;
    const a = draw(12.9898 * seed);
    const b = draw(78.233 * (seed + 1.7));
    const c = draw(39.425 * (seed + 3.1));
    const swirl = (c > 0.5 ? 1 : -1) * (1.8 + 2.4 * a);
    const size = (isOpenBrazier ? 0.92 : 0.65) * (0.65 + 0.65 * a);
    // Seconds per flight (1.15 to 2.4), starting point within it, first angle, and the spark's
    // number among all fires.
    life.set([1.15 + 1.25 * a, b, 2 * Math.PI * c, index * SPARKS + n], i * 4);
    path.set([(isOpenBrazier ? 1.45 : 0.95) + 0.85 * b, swirl, 0.12 + 0.28 * a, size], i * 4);
    drift.set([0.32 * (b - 0.5), 0.32 * (c - 0.5)], i * 2);
    mesh.setMatrixAt(i, place.makeTranslation(heart.x, heart.y, heart.z));
  }
  geometry.setAttribute('aLife', new InstancedBufferAttribute(life, 4));
  geometry.setAttribute('aPath', new InstancedBufferAttribute(path, 4));
  geometry.setAttribute('aDrift', new InstancedBufferAttribute(drift, 2));
  // Needs the matrices set above. They only hold the hearts, so the radius must grow for the climb
  // that the shader adds, or sparks would be culled together with their fire.
  mesh.computeBoundingSphere();
  mesh.boundingSphere!.radius += FLIGHT_M;
  return mesh;
}

function draw(angle: number): number {
  const value = 43758.5453 * Math.sin(angle);
  return value - Math.floor(value);
}
