import {
  Bone,
  BufferAttribute,
  BufferGeometry,
  Group,
  Mesh,
  MeshStandardMaterial,
  type Object3D,
  Skeleton,
  SkinnedMesh,
  type Texture,
} from 'three';
import { FIGURE_ATTRIBUTES, FigureMaterial } from '#client/render/figure-material';
import { standInForFirstFrame } from '#client/render/shader-prewarm';
import { OutlineMaterial } from '#client/units/marks/unit-outline';

/**
 * Hidden stand-ins that have the figures' shader programs built before the first figure is, and keep them alive: for
 * a solid figure, which is drawn in a batch, for one that fades, and for an outline, which has another program
 * where it follows a hero's bones.
 */
export function createFigureKeepers(environment: Texture | null): Group {
  const geometry = new BufferGeometry();
  for (const [name, size] of FIGURE_ATTRIBUTES) {
    geometry.setAttribute(name, new BufferAttribute(new Float32Array(3 * size), size));
  }
  const fading = new FigureMaterial();
  fading.transparent = true;
  const group = new Group();
  group.name = 'FigureKeepers';
  group.visible = false;
  for (const material of [new FigureMaterial(), fading, new OutlineMaterial()]) {
    material.envMap = environment;
    const keeper = new Mesh(geometry, material);
    keeper.visible = false;
    keeper.castShadow = true;
    keeper.receiveShadow = true;
    group.add(keeper);
  }
  group.add(createSkinnedOutlineKeeper(geometry));
  standInForFirstFrame(group, group.children[0]!);
  return group;
}

/** A model that fades, in the fog or in death, needs other programs than a solid one: these are its faded twins. */
export function createFadingKeepers(model: Object3D): Mesh[] {
  const twins: Mesh[] = [];
  model.traverse((part) => {
    if (!(part instanceof Mesh && part.material instanceof MeshStandardMaterial)) return;
    if (part.material instanceof FigureMaterial) return;
    const { onBeforeCompile, customProgramCacheKey } = part.material;
    const twin = part.clone(false);
    twin.material = Object.assign(part.material.clone(), {
      onBeforeCompile,
      customProgramCacheKey,
      transparent: true,
    });
    twins.push(twin);
  });
  return twins;
}

function createSkinnedOutlineKeeper(figure: BufferGeometry): SkinnedMesh {
  const geometry = figure.clone();
  for (const name of ['skinIndex', 'skinWeight']) {
    geometry.setAttribute(name, new BufferAttribute(new Float32Array(3 * 4), 4));
  }
  const keeper = new SkinnedMesh(geometry, new OutlineMaterial());
  keeper.bind(new Skeleton([new Bone()]));
  keeper.visible = false;
  return keeper;
}
