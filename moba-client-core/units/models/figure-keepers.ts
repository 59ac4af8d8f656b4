import {
  Bone,
  BufferAttribute,
  BufferGeometry,
  Group,
  Mesh,
  Skeleton,
  SkinnedMesh,
  type Texture,
} from 'three';
import { FIGURE_ATTRIBUTES, FigureMaterial } from '#client/render/figure-material';
import { standInForFirstFrame } from '#client/render/shader-prewarm';
import { OutlineMaterial } from '#client/units/marks/unit-outline';

/**
 * Hidden stand-ins that have the figures' shader programs built before the first figure is, and keep them alive: for
 * one that is drawn by itself while it fades, and for an outline, which has another program where it follows a hero's
 * bones.
 */
export function createFigureKeepers(environment: Texture | null): Group {
  const geometry = new BufferGeometry();
  for (const [name, size] of FIGURE_ATTRIBUTES) {
    geometry.setAttribute(name, new BufferAttribute(new Float32Array(3 * size), size));
  }
  const group = new Group();
  group.name = 'FigureKeepers';
  group.visible = false;
  for (const material of [new FigureMaterial(), new OutlineMaterial()]) {
    material.envMap = environment;
    const keeper = new Mesh(geometry, material);
    keeper.visible = false;
    keeper.castShadow = true;
    keeper.receiveShadow = true;
    group.add(keeper);
  }
  group.add(createSkinnedOutlineKeeper(geometry, environment));
  standInForFirstFrame(group, group.children[0]!);
  return group;
}

function createSkinnedOutlineKeeper(figure: BufferGeometry, environment: Texture | null): SkinnedMesh {
  const geometry = figure.clone();
  for (const name of ['skinIndex', 'skinWeight']) {
    geometry.setAttribute(name, new BufferAttribute(new Float32Array(3 * 4), 4));
  }
  const material = Object.assign(new OutlineMaterial(), { envMap: environment });
  const keeper = new SkinnedMesh(geometry, material);
  keeper.bind(new Skeleton([new Bone()]));
  keeper.visible = false;
  return keeper;
}
