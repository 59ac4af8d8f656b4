import {
  BufferAttribute,
  BufferGeometry,
  Color,
  Group,
  InstancedMesh,
  type Material,
  Mesh,
  MeshStandardMaterial,
} from 'three';
import { keepFromFirstPicture } from '#client/render/small-things';
import type { EcologySceneOptions } from '#client/scenery/ecology/ecology-options';
import { createFloraMaterial, dressFlora } from '#client/scenery/ecology/instanced-flora';
import { createFishMaterial, createFishShadowMaterial } from '#client/scenery/ecology/spirit-fish';

/**
 * Tiny hidden objects with the shader programs of all plants and animals. The programs are compiled behind
 * the loading screen, while the plants themselves are only created after the first frame.
 */
export function createEcologyKeepers(options: EcologySceneOptions): Group {
  const group = new Group();
  group.name = 'EcologyKeepers';
  group.visible = false;
  const scrap = createScrap(3);
  const addCrowd = (material: Material, isTinted = true) => {
    const mesh = new InstancedMesh(scrap, material, 1);
    if (isTinted) mesh.setColorAt(0, new Color(0xffffff));
    mesh.receiveShadow = true;
    group.add(mesh);
    return mesh;
  };
  const model = new MeshStandardMaterial({ vertexColors: true });
  for (const kind of ['peach', 'lotus'] as const) {
    const material = createFloraMaterial(model, kind);
    dressFlora(options, material, kind, true);
    addCrowd(material);
  }
  keepFromFirstPicture(addCrowd(createFishMaterial(options)), addCrowd(createFishShadowMaterial(), false));
  options.injectWorldFog(model);
  group.add(new Mesh(createScrap(4), model));
  return group;
}

/** One triangle with all attributes that plants have. Colours from model files have four channels. */
function createScrap(channels: number): BufferGeometry {
  const geometry = new BufferGeometry();
  for (const [name, size] of [
    ['position', 3],
    ['normal', 3],
    ['color', channels],
    ['uv', 2],
    ['uv1', 2],
    ['aFishSwim', 2],
  ] as const)
    geometry.setAttribute(name, new BufferAttribute(new Float32Array(3 * size), size));
  return geometry;
}
