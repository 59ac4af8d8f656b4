import { BufferAttribute, BufferGeometry, Group, Mesh, type Texture } from 'three';
import { FIGURE_ATTRIBUTES, FigureMaterial } from '#client/render/figure-material';
import { standInForFirstFrame } from '#client/render/shader-prewarm';
import { createShell, OutlineMaterial } from '#client/units/marks/unit-outline';

/**
 * Hidden objects that make the renderer compile the shader programs of figures early, and keep them: for a
 * fading figure that is drawn by itself, and for an outline.
 */
export function createFigureKeepers(environment: Texture | null): Group {
  const geometry = new BufferGeometry();
  for (const [name, size] of FIGURE_ATTRIBUTES) {
    geometry.setAttribute(name, new BufferAttribute(new Float32Array(3 * size), size));
  }
  const figure = new Mesh(geometry, new FigureMaterial());
  const outline = createShell(figure, new OutlineMaterial());
  const group = new Group();
  group.name = 'FigureKeepers';
  group.visible = false;
  for (const keeper of [figure, outline]) {
    keeper.material.envMap = environment;
    keeper.visible = false;
    keeper.castShadow = true;
    keeper.receiveShadow = true;
    group.add(keeper);
  }
  standInForFirstFrame(group, figure);
  return group;
}
