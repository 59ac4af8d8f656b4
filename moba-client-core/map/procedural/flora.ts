import {
  type DataArrayTexture,
  DoubleSide,
  FrontSide,
  Group,
  InstancedMesh,
  MeshStandardMaterial,
} from 'three';
import type { FogUniforms } from '#client/map/fog/fog-of-war';
import { injectWorldFogShader } from '#client/map/materials/world-fog';
import type { BakedStand } from '#client/map/procedural/flora-bake';
import { SPECIES, type Species } from '#client/map/procedural/flora-species';
import { unpackGeometry } from '#client/map/procedural/packed-geometry';

interface PlantSite {
  fog: FogUniforms;
  windTime: { value: number };
  /** The tiling grounds: leaves take their grain from the meadow. */
  layers: DataArrayTexture;
}

export function growFlora(stands: readonly BakedStand[], site: PlantSite): Group {
  const group = new Group();
  group.name = 'ProceduralFlora';
  for (const stand of stands) {
    const species = SPECIES[stand.species]!;
    const geometry = unpackGeometry(stand.shape);
    const material = createPlantMaterial(species, site);
    for (const matrices of stand.regions) {
      const mesh = new InstancedMesh(geometry, material, matrices.length / 16);
      mesh.instanceMatrix.set(matrices);
      mesh.name = `flora_${species.plantings}`;
      mesh.castShadow = species.castsShadow ?? false;
      mesh.receiveShadow = true;
      group.add(mesh);
    }
  }
  return group;
}

/** One plant of each shader program, made without a map. */
export function createFloraKeepers(site: PlantSite): InstancedMesh[] {
  const kinds = [
    SPECIES.find(({ plantings }) => plantings === 'rocks')!,
    SPECIES.find(({ isBlades }) => isBlades)!,
  ];
  return kinds.map((species) => new InstancedMesh(species.shape(1), createPlantMaterial(species, site), 1));
}

function createPlantMaterial(species: Species, options: PlantSite): MeshStandardMaterial {
  const material = new MeshStandardMaterial({
    vertexColors: true,
    roughness: 0.88,
    metalness: 0,
    side: species.isBlades ? DoubleSide : FrontSide,
  });
  injectWorldFogShader(material, options.fog, {
    useWallFog: species.useWallFog,
    extra: {
      key: `plant_${species.isBlades ? 'blades' : 'solid'}`,
      uniforms: {
        uWindTime: options.windTime,
        uSway: { value: species.sway },
        uLayers: { value: options.layers },
      },
      vertex: [
        { anchor: '#include <common>', code: 'uniform float uWindTime; uniform float uSway;' },
        { anchor: '#include <begin_vertex>', code: WIND },
        ...(species.isBlades
          ? []
          : [
              { anchor: '#include <common>', code: 'attribute vec3 surface; varying float vGlow;' },
              { anchor: '#include <begin_vertex>', code: 'vGlow = surface.z;' },
            ]),
      ],
      fragment: species.isBlades
        ? // Both faces of a blade are lit from above.
          [{ anchor: '#include <normal_fragment_begin>', code: 'normal = normalize(vNormal);' }]
        : [
            {
              anchor: '#include <map_pars_fragment>',
              code: 'uniform mediump sampler2DArray uLayers; varying float vGlow;',
            },
            { anchor: '#include <color_fragment>', code: LEAF_GRAIN },
            {
              anchor: '#include <emissivemap_fragment>',
              code: 'totalEmissiveRadiance += vColor.rgb * vGlow;',
            },
          ],
    },
  });
  return material;
}

const LEAF_GRAIN = /* glsl */ `
vec3 grain = texture(uLayers, vec3(vWorldPoint.xz * 0.31 + vWorldPoint.y * vec2(0.29, 0.17), 0.0)).rgb;
diffuseColor.rgb *= 0.72 + 1.9 * dot(grain, vec3(0.333));`;

const WIND = /* glsl */ `
#ifdef USE_INSTANCING
vec2 stand = vec2(instanceMatrix[3][0], instanceMatrix[3][2]);
float gust = sin(uWindTime * 1.3 + stand.x * 0.21 + stand.y * 0.17) + 0.5 * sin(uWindTime * 2.9 + stand.x * 0.9);
transformed.xz += vec2(0.8, 0.45) * gust * uSway * transformed.y * transformed.y;
#endif`;
