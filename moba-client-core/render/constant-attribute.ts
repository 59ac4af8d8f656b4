import { type BufferGeometry, InstancedBufferAttribute } from 'three';

/** No draw call has more instances. */
const ALL_INSTANCES = 0x7fffffff;

/**
 * Gives all vertices the same value, unless the geometry has its own values. The library's
 * `defaultAttributeValues` must not be used for this: the graphics context keeps such a value for all objects
 * together, so whatever is drawn in between may change it.
 */
export function fillAttribute(geometry: BufferGeometry, name: string, value: readonly number[]): void {
  if (geometry.hasAttribute(name)) return;
  const single = new Float32Array(value);
  geometry.setAttribute(name, new InstancedBufferAttribute(single, value.length, false, ALL_INSTANCES));
}
