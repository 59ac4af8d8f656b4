import { type Camera, InstancedMesh, type Mesh, type Object3D, ShaderMaterial } from 'three';
import { compileLater } from '#client/render/shader-prewarm';

const LAYER = 1;

/**
 * Hides small things such as flames, steam, grass or fish when they are far away. Call it once they are
 * complete. Matches that start with a flight over the map then need not wait for their shaders.
 */
export function hideFromAfar(...things: readonly Object3D[]): void {
  for (const thing of things) {
    thing.traverse((part) => {
      part.layers.set(LAYER);
      // Other parts share their shader programs with larger objects.
      if (part instanceof InstancedMesh || (part as Mesh).material instanceof ShaderMaterial)
        compileLater(part);
    });
  }
}

export function showSmallThings(camera: Camera, isNear = true): void {
  if (isNear) camera.layers.enable(LAYER);
  else camera.layers.disable(LAYER);
}
