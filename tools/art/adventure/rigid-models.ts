import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';
import type { BufferGeometry } from 'three';
import {
  type Model,
  type ModelClip,
  type ModelMaterial,
  type ModelPart,
  writeGlb,
} from '../files/glb-writer';
import { range } from '../modelling/shapes';

/**
 * Turns a geometry into a part of a model file and adds default colours and texture coordinates where they
 * are missing.
 */
export function partOf(geometry: BufferGeometry, material: ModelMaterial): ModelPart {
  const { position, normal, color, uv, uv1 } = geometry.attributes;
  const vertices = range(position!.count);
  return {
    material,
    positions: [...position!.array],
    normals: [...normal!.array],
    uvs: uv ? [...uv.array] : vertices.flatMap(() => [0, 0]),
    uv1s: uv1 && [...uv1.array],
    colors: vertices.flatMap((k) => [
      ...range(3).map((channel) => Math.min(1, color?.getComponent(k, channel) ?? 1)),
      1,
    ]),
    indices: geometry.index ? [...geometry.index.array] : vertices,
    joints: [],
    weights: [],
  };
}

/** For models without bones, whose clips move whole parts. */
export function writeRigidGlb(
  name: string,
  parts: ModelPart[],
  clips: ModelClip[] = [],
  textures?: Model['textures'],
): Promise<Uint8Array> {
  return writeGlb({ name, parts, textures, isSplit: true, joints: [], clips, sockets: [] });
}

/** `url` is the address at which the game requests the file. */
export function publishFile(url: string, content: Uint8Array | string): void {
  mkdirSync(dirname(`public${url}`), { recursive: true });
  writeFileSync(`public${url}`, content);
}
