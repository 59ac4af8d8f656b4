/*
 * Turns the planting plan of a map into instanced meshes and builds the plant material with its
 * fog, wind and leaf grain. growFlora walks the species table: it looks up the plantings of a
 * kind, makes one geometry and one material, splits the plantings into regions and fills one
 * InstancedMesh for each region. The fog uniforms and the wind clock come from the caller and are
 * handed on as objects. createFloraKeepers uses the same shapes and the same material builder, but
 * needs neither layout nor terrain.
 */
import {
  type BufferGeometry,
  type DataArrayTexture,
  DoubleSide,
  FrontSide,
  Group,
  InstancedMesh,
  Matrix4,
  MeshStandardMaterial,
  Quaternion,
  Vector3,
} from 'three';
import { type FloraPlan, type Planting, planFlora } from '#client/map/flora-placement';
import {
  lanternShape,
  lotusShape,
  mapleShape,
  peachShape,
  pineShape,
  rockShape,
  shrubShape,
  tuftShape,
} from '#client/map/flora-shapes';
import type { FogUniforms } from '#client/map/fog-of-war';
import { injectWorldFogShader } from '#client/map/materials/world-fog';
import { RIVER_SURFACE_M } from '#client/map/river-water';
import type { TerrainFields } from '#client/map/terrain-fields';
import { terrainElevationAtCore } from '#client/platform/terrain-height';
import type { MapLayout } from '#core/model/map-layout';

export interface FloraOptions {
  layout: MapLayout;
  fields: TerrainFields;
  fog: FogUniforms;
  /**
   * Goes into the plant materials as the uniform object itself, not as a number. To move the wind,
   * write to its value and keep the object.
   */
  windTime: { value: number };
  /** The tiling grounds: leaves take their grain from the meadow. */
  layers: DataArrayTexture;
  /** Subdivision of the crowns of trees. */
  detail: number;
  /** Share of the thinnable plants that grow. */
  density: number;
}

type PlantSite = Pick<FloraOptions, 'fog' | 'windTime' | 'layers'>;

interface Species {
  plantings: keyof FloraPlan;
  /** `detail` subdivides the crowns of trees. */
  shape(detail: number): BufferGeometry;
  /** Movement of the tip in the wind, in metres. */
  sway: number;
  /**
   * Chooses the double-sided material and the blade shader. A shape without this flag must carry a
   * `surface` attribute, because the solid shader reads its z as glow.
   */
  isBlades?: boolean;
  castsShadow?: boolean;
  useWallFog?: boolean;
}

const SPECIES: readonly Species[] = [
  { plantings: 'pines', shape: pineShape, sway: 0.05, castsShadow: true, useWallFog: true },
  { plantings: 'peaches', shape: peachShape, sway: 0.05, castsShadow: true, useWallFog: true },
  { plantings: 'maples', shape: mapleShape, sway: 0.05, castsShadow: true, useWallFog: true },
  { plantings: 'shrubs', shape: shrubShape, sway: 0.02, useWallFog: true },
  { plantings: 'rocks', shape: rockShape, sway: 0, useWallFog: true },
  { plantings: 'lotuses', shape: lotusShape, sway: 0 },
  { plantings: 'lanterns', shape: lanternShape, sway: 0, castsShadow: true, useWallFog: true },
  {
    plantings: 'tufts',
    // Ignores the detail argument: the number of blades is fixed here, so the setting for crowns
    // does not change grass.
    shape: () =>
      tuftShape({ blades: 7, height: 0.34, width: 0.028, spread: 0.2, root: 0x4c7038, tip: 0x9cc060 }),
    sway: 0.07,
    isBlades: true,
  },
  {
    plantings: 'flowers',
    shape: () =>
      tuftShape({
        blades: 8,
        height: 0.3,
        width: 0.024,
        spread: 0.26,
        root: 0x4c7038,
        tip: 0x8cb45a,
        flower: 0xfff0d8,
      }),
    sway: 0.05,
    isBlades: true,
  },
  {
    plantings: 'thickets',
    shape: () =>
      tuftShape({ blades: 12, height: 1.25, width: 0.075, spread: 0.34, root: 0x16382a, tip: 0x6a9c4c }),
    sway: 0.16,
    isBlades: true,
  },
];

/** Plants the whole map. Each kind is instanced by regions, so that only those in sight are drawn. */
export function growFlora(options: FloraOptions): Group {
  const group = new Group();
  group.name = 'ProceduralFlora';
  const plan = planFlora(options.layout, options.fields, options.density);
  for (const species of SPECIES) {
    const plantings = plan[species.plantings];
    // Comes before the shape and the material are built, so a kind without plantings costs neither
    // and leaves no empty mesh.
    if (plantings.length === 0) continue;
    const geometry = species.shape(options.detail);
    // Plants have no use for the figures' limbs.
    geometry.deleteAttribute('limb');
    // Made once for each kind and shared by its regions, like the geometry, so a change made
    // through one mesh shows in the others.
    const material = createPlantMaterial(species, options);
    for (const region of splitIntoRegions(plantings)) {
      const mesh = plantRegion(geometry, material, region);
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

/**
 * In map units, 100 to the metre, so a region is a square of 30 m. Larger regions mean fewer draw
 * calls, but more plants drawn outside the view.
 */
const REGION_SIZE = 3000;

function splitIntoRegions(plantings: readonly Planting[]): Planting[][] {
  const regions = new Map<number, Planting[]>();
  for (const planting of plantings) {
    // Packs the region's column and row into one number: x 4500 and y 7200 give 1 * 100 + 2 = 102.
    // Keys stay distinct while the row is between 0 and 99.
    const key = Math.floor(planting.x / REGION_SIZE) * 100 + Math.floor(planting.y / REGION_SIZE);
    const region = regions.get(key);
    if (region) region.push(planting);
    else regions.set(key, [planting]);
  }
  return [...regions.values()];
}

function plantRegion(
  geometry: BufferGeometry,
  material: MeshStandardMaterial,
  plantings: readonly Planting[],
): InstancedMesh {
  const mesh = new InstancedMesh(geometry, material, plantings.length);
  const matrix = new Matrix4();
  const position = new Vector3();
  const rotation = new Quaternion();
  const scale = new Vector3();
  const up = new Vector3(0, 1, 0);
  for (const [index, { x, y, lift, turn, scale: size, floats }] of plantings.entries()) {
    // Floating plants rest 2 cm above the river surface whatever the ground below; others stand on
    // the terrain. The lift is added in both cases.
    const height = (floats ? RIVER_SURFACE_M + 0.02 : terrainElevationAtCore(x, y)) + lift;
    // From map units to metres, with the map's y running along negative z: (1200, 3400) becomes x
    // 12, z -34.
    position.set(x / 100, height, -y / 100);
    rotation.setFromAxisAngle(up, turn);
    scale.setScalar(size);
    // setMatrixAt copies the numbers into the instance buffer, so the same scratch objects can
    // serve every plant.
    mesh.setMatrixAt(index, matrix.compose(position, rotation, scale));
  }
  // Must follow the loop, since the sphere is computed from the instance matrices. Culling tests
  // it for the region as a whole, so plants moved later would need it computed again.
  mesh.computeBoundingSphere();
  return mesh;
}

function createPlantMaterial(species: Species, options: PlantSite): MeshStandardMaterial {
  const material = new MeshStandardMaterial({
    vertexColors: true,
    roughness: 0.88,
    metalness: 0,
    side: species.isBlades ? DoubleSide : FrontSide,
  });
  // The key tells only blades from solid plants, so the shader code may differ by isBlades alone.
  // Sway goes in as a uniform instead: rocks run the same wind code as trees and stand still
  // because theirs is 0.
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

/**
 * Adding height to the lookup keeps the grain from smearing into vertical streaks on steep sides.
 * The factor is about 1 for a grain of 0.15 (0.72 + 1.9 * 0.15), so darker grain dims the leaf and
 * lighter grain brightens it.
 */
const LEAF_GRAIN = /* glsl */ `
vec3 grain = texture(uLayers, vec3(vWorldPoint.xz * 0.31 + vWorldPoint.y * vec2(0.29, 0.17), 0.0)).rgb;
diffuseColor.rgb *= 0.72 + 1.9 * dot(grain, vec3(0.333));`;

/**
 * The plant's position shifts the phase, so neighbours do not swing in step. The push grows with
 * the square of the height, which holds the root at y = 0 in place. At height 1 with sway 0.16,
 * the gust's limit of 1.5 gives 0.8 * 1.5 * 0.16 = 0.19 along x, before the instance's own turn
 * and scale.
 */
const WIND = /* glsl */ `
#ifdef USE_INSTANCING
vec2 stand = vec2(instanceMatrix[3][0], instanceMatrix[3][2]);
float gust = sin(uWindTime * 1.3 + stand.x * 0.21 + stand.y * 0.17) + 0.5 * sin(uWindTime * 2.9 + stand.x * 0.9);
transformed.xz += vec2(0.8, 0.45) * gust * uSway * transformed.y * transformed.y;
#endif`;
