import { BufferAttribute, BufferGeometry, Mesh, type Texture } from 'three';
import { FIGURE_ATTRIBUTES, FigureMaterial } from '#client/render/figure-material';
import { standInForFirstFrame } from '#client/render/shader-prewarm';

/**
 * A hidden object that makes the renderer compile the shader program of a fading figure, which is drawn by
 * itself, early and keep it.
 */
export function createFigureKeeper(environment: Texture | null): Mesh {
  const geometry = new BufferGeometry();
  for (const [name, size] of FIGURE_ATTRIBUTES) {
    geometry.setAttribute(name, new BufferAttribute(new Float32Array(3 * size), size));
  }
  const keeper = new Mesh(geometry, new FigureMaterial());
  keeper.name = 'FigureKeeper';
  keeper.visible = false;
  keeper.material.envMap = environment;
  keeper.castShadow = true;
  keeper.receiveShadow = true;
  standInForFirstFrame(keeper);
  return keeper;
}
