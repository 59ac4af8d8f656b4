import { BufferAttribute, BufferGeometry, Group, Mesh, type Texture } from 'three';
import { FIGURE_ATTRIBUTES, FigureMaterial } from '#client/render/figure-material';
import { standInForFirstFrame } from '#client/render/shader-prewarm';

/**
 * A hidden object that makes the renderer compile the shader program of a fading figure, which is drawn by
 * itself, early and keep it.
 */
export function createFigureKeepers(environment: Texture | null): Group {
  const geometry = new BufferGeometry();
  for (const [name, size] of FIGURE_ATTRIBUTES) {
    geometry.setAttribute(name, new BufferAttribute(new Float32Array(3 * size), size));
  }
  const figure = new Mesh(geometry, new FigureMaterial());
  const group = new Group();
  group.name = 'FigureKeepers';
  group.visible = false;
  figure.material.envMap = environment;
  figure.visible = false;
  figure.castShadow = true;
  figure.receiveShadow = true;
  group.add(figure);
  standInForFirstFrame(group, figure);
  return group;
}
