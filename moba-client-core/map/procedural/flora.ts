import {
  BufferAttribute,
  BufferGeometry,
  type DataArrayTexture,
  DoubleSide,
  FrontSide,
  InstancedMesh,
  MeshStandardMaterial,
} from 'three';
import type { BakedStand } from '#client/map/procedural/flora-bake';
import { SPECIES, type Species } from '#client/map/procedural/flora-species';
import { giveSurface, type MaterialExtension } from '#client/render/material-extension';
import { unpackGeometry } from '#client/render/packed-geometry';
import { VisibleInstances } from '#client/render/visible-instances';
import { DRAW_ORDER } from '#client/scenery/draw-order';

/** `layers` holds the ground textures. Leaves use the one of the meadow as their fine structure. */
export function createFlora(stands: readonly BakedStand[], layers: DataArrayTexture): VisibleInstances[] {
  return stands.map(({ species: index, shape, simpleShapeFrom, places }) => {
    const species = SPECIES[index]!;
    const material = createPlantMaterial(species, layers);
    // A matrix takes 16 floats, so 48 floats in `places` give 3 instances.
    const mesh = plantMesh(species, unpackGeometry(shape), material, places.length / 16);
    mesh.instanceMatrix.set(places);
    return new VisibleInstances(mesh, simpleShapeFrom);
  });
}

/** One plant for each shader program, which can be created without a map. */
export function createFloraKeepers(layers: DataArrayTexture): InstancedMesh[] {
  // Rocks have no blade height and so stand for the leaf variant; the first species with one
  // stands for the blades.
  const kinds = [
    SPECIES.find(({ plantings }) => plantings === 'rocks')!,
    SPECIES.find(({ bladeHeightM }) => bladeHeightM)!,
  ];
  return kinds.map((species) =>
    plantMesh(species, speckOf(species), createPlantMaterial(species, layers), 1),
  );
}

/** Has the same attributes as the plants of its kind, because the choice of the program depends on them. */
function speckOf({ bladeHeightM }: Species): BufferGeometry {
  const speck = new BufferGeometry();
  const itemSizes = {
    position: 3,
    normal: 3,
    color: 3,
    ...(bladeHeightM ? { uv: 2 } : { surface: 3, uv1: 2 }),
  };
  // Three vertices each, all zero, form a triangle without area: `position` gets 9 floats and `uv`
  // 6.
  for (const [name, itemSize] of Object.entries(itemSizes))
    speck.setAttribute(name, new BufferAttribute(new Float32Array(3 * itemSize), itemSize));
  return speck;
}

function plantMesh(
  { meshName, castsShadow = false, bladeHeightM }: Species,
  geometry: BufferGeometry,
  material: MeshStandardMaterial,
  count: number,
): InstancedMesh {
  const mesh = new InstancedMesh(geometry, material, count);
  mesh.name = meshName;
  mesh.castShadow = castsShadow;
  mesh.receiveShadow = true;
  if (!bladeHeightM) mesh.renderOrder = DRAW_ORDER.tall;
  mesh.userData.bladeHeightM = bladeHeightM;
  return mesh;
}

function createPlantMaterial({ bladeHeightM }: Species, layers: DataArrayTexture): MeshStandardMaterial {
  const isBlades = bladeHeightM !== undefined;
  const material = new MeshStandardMaterial({
    vertexColors: true,
    roughness: 0.88,
    metalness: 0,
    side: isBlades ? DoubleSide : FrontSide,
  });
  // The spread makes a new object for each material, so the texture never ends up in the shared
  // `LEAVES` constant.
  giveSurface(material, isBlades ? BLADES : { ...LEAVES, uniforms: { uLayers: { value: layers } } });
  return material;
}

/**
 * For double-sided materials three.js flips the normal on back faces; assigning `vNormal` again
 * undoes that.
 */
const BLADES: MaterialExtension = {
  key: 'plant_blades',
  // Both sides of a blade are lit from above.
  fragment: [{ anchor: '#include <normal_fragment_begin>', code: 'normal = normalize(vNormal);' }],
};

/**
 * Sampled by world position, so neighbouring plants differ. Height shifts the coordinates too, or
 * upright faces would show vertical streaks. A mean grain of 0.15 gives a factor of about 1, and
 * darker grain goes down to 0.72.
 */
const LEAF_GRAIN = /* glsl */ `
vec3 grain = texture(uLayers, vec3(vWorldPoint.xz * 0.31 + vWorldPoint.y * vec2(0.29, 0.17), 0.0)).rgb;
diffuseColor.rgb *= 0.72 + 1.9 * dot(grain, vec3(0.333));`;

/**
 * The third component of `surface` scales a glow in the vertex colour; at 0 nothing is added.
 */
const LEAVES: MaterialExtension = {
  key: 'plant_leaves',
  vertex: [
    { anchor: '#include <common>', code: 'attribute vec3 surface; varying float vGlow;' },
    { anchor: '#include <begin_vertex>', code: 'vGlow = surface.z;' },
  ],
  fragment: [
    {
      anchor: '#include <map_pars_fragment>',
      code: 'uniform mediump sampler2DArray uLayers; varying float vGlow;',
    },
    { anchor: '#include <color_fragment>', code: LEAF_GRAIN },
    { anchor: '#include <emissivemap_fragment>', code: 'totalEmissiveRadiance += vColor.rgb * vGlow;' },
  ],
};
