import { type Camera, InstancedMesh, type Mesh, type Object3D, ShaderMaterial } from 'three';
import { compileLater } from '#client/render/shader-prewarm';

const LAYER = 1;

/**
 * A match that starts with a flight over the map need not wait for the shaders of small things such as flames,
 * steam, grass or fish. Call it once they are complete.
 */
export function keepFromFirstPicture(...things: readonly Object3D[]): void {
  for (const thing of things) {
    thing.traverse((part) => {
      part.layers.set(LAYER);
      // Other parts share their shader programs with larger objects.
      if (part instanceof InstancedMesh || (part as Mesh).material instanceof ShaderMaterial)
        compileLater(part);
    });
  }
}

export function showSmallThings(camera: Camera, areReady = true): void {
  if (areReady) camera.layers.enable(LAYER);
  else camera.layers.disable(LAYER);
}
