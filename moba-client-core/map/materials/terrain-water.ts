/*
 * Tints the ground texture, covers it with moving water and shades the result by the fog of war,
 * all through snippets added to one existing material. The colour snippet works out how far each
 * point lies offshore, then puts pebbles and grass on the ground and water over both. It leaves
 * `inWater` and `waterLight` behind for the roughness and emissive snippets, which run later in
 * the same main function. The fog snippet comes last, so it darkens the glints on the water as
 * well.
 */
import type { MeshStandardMaterial, Texture } from 'three';
import { WATER_STIR_GLSL, waterStirUniforms } from '#client/map/materials/water-stir';
import { fogPatch, softKey } from '#client/map/materials/world-fog';
import type { ScenerySite } from '#client/map/scenery/scenery-site';
import { SCENE_MAP_EXTENT_M } from '#client/platform/scene-coordinates';
import { extendMaterial, WORLD_POINT } from '#client/render/material-extension';

/**
 * A picture and its normal map count only as a pair: with one of them absent, that detail is left
 * out.
 */
export interface TerrainDetails {
  meadowTurf?: Texture;
  meadowTurfNormal?: Texture;
  shorePebbles?: Texture;
  shorePebblesNormal?: Texture;
  /** Over the whole map: 0.5 at the shore, more in the water. */
  shoreDistance?: Texture;
}

/**
 * The last two, like `windTime`, go into the material as uniform objects, so a new `value` reaches
 * the shader without another call.
 */
type TerrainSite = Pick<ScenerySite, 'fog' | 'windTime' | 'stir' | 's38InvRoot' | 'terrainDetailTier'>;

/**
 * For the ground of a complete map scene: adds detailed grass and pebbles if their textures exist, and the
 * water of the river.
 */
export function injectS38TerrainWaterAndFogShader(
  material: MeshStandardMaterial,
  { meadowTurf, meadowTurfNormal, shorePebbles, shorePebblesNormal, shoreDistance }: TerrainDetails,
  { fog, windTime, stir, s38InvRoot, terrainDetailTier }: TerrainSite,
): void {
  const hasTurf = !!meadowTurf && !!meadowTurfNormal;
  // Pebbles also need the shore texture, because their strip is measured from it. If one of the
  // three is absent, the water's edge comes from the ground height instead, even when
  // `shoreDistance` exists.
  const hasPebbles = !!shorePebbles && !!shorePebblesNormal && !!shoreDistance;
  const shade = fogPatch(fog, {});
  // A texture that exists anyway fills the samplers that have none of their own. The two flags
  // stay at 0 in that case, so the shader does not read it as grass, pebbles or shore.
  const nothing = fog.uFogCurr.value;
  // The fog snippet contains a define that depends on soft edges, so the key has to differ with
  // it, or two different sources would share one program.
  extendMaterial(material, {
    key: softKey(`s38_terrain_water_fog_v3_${hasTurf ? 'gd1' : 'gd0'}_${hasPebbles ? 'sp1' : 'sp0'}`, fog),
    uniforms: {
      ...shade.uniforms,
      ...waterStirUniforms(stir),
      uMapMeters: { value: SCENE_MAP_EXTENT_M },
      uInvS38RootMat: s38InvRoot,
      uWaterTime: windTime,
      uTerrainDetailTier: terrainDetailTier,
      uHasGrassDetail: { value: hasTurf ? 1 : 0 },
      uGrassDetailMap: { value: meadowTurf ?? nothing },
      uGrassNormalMap: { value: meadowTurfNormal ?? nothing },
      uHasShorePebbles: { value: hasPebbles ? 1 : 0 },
      uShorePebbleMap: { value: shorePebbles ?? nothing },
      uShorePebbleNormalMap: { value: shorePebblesNormal ?? nothing },
      uRiverShoreSdf: { value: shoreDistance ?? nothing },
    },
    vertex: WORLD_POINT,
    fragment: [
      ...shade.fragment,
      { anchor: '#include <map_pars_fragment>', code: TERRAIN_PARS },
      { anchor: '#include <color_fragment>', code: TERRAIN_COLOR },
      {
        anchor: '#include <roughnessmap_fragment>',
        code: 'roughnessFactor = mix(roughnessFactor, 0.12, inWater);',
      },
      { anchor: '#include <emissivemap_fragment>', code: 'totalEmissiveRadiance += waterLight;' },
    ],
  });
}

/**
 * Goes outside the main function, since GLSL allows no functions within one. In `grainOf`, a
 * mid-grey picture (0.5) with a level normal (0.5, 0.5) gives 2 * 0.5 * 1 = 1, which leaves the
 * ground colour as it was.
 */
const TERRAIN_PARS = /* glsl */ `
uniform float uMapMeters;
uniform mat4 uInvS38RootMat;
uniform float uWaterTime;
uniform float uTerrainDetailTier;
uniform float uHasGrassDetail;
uniform sampler2D uGrassDetailMap;
uniform sampler2D uGrassNormalMap;
uniform float uHasShorePebbles;
uniform sampler2D uShorePebbleMap;
uniform sampler2D uShorePebbleNormalMap;
uniform sampler2D uRiverShoreSdf;
${WATER_STIR_GLSL}

// The structure of a texture as a factor around 1, lit by the map's sun.
vec3 grainOf(sampler2D picture, sampler2D normals, vec2 uv) {
  vec2 lean = texture2D(normals, uv).xy - 0.5;
  return 2.0 * texture2D(picture, uv).rgb * (1.0 + 1.1 * dot(lean, vec2(-0.67, 0.74)));
}`;

/**
 * Runs inside the main function. A shore value of 0.75 means 16 * 0.25 = 4 m offshore; without
 * that texture, a height of -0.7 gives -6 * -0.5 = 3 m. At 4 m, `deep` is about 0.96 and the water
 * hides about 93% of the ground. `inWater` and `waterLight` must stay outside the if blocks,
 * because later snippets read them.
 */
const TERRAIN_COLOR = /* glsl */ `
vec3 scenePoint = (uInvS38RootMat * vec4(vWorldPoint, 1.0)).xyz;
vec2 tile = scenePoint.xz * vec2(1.0, -1.0);
// Distance from the shore in metres, positive in the water. Without a shore texture, it is derived from the river bed.
float offshore = -6.0 * (scenePoint.y + 0.2);
if (uHasShorePebbles > 0.5) {
  offshore = 16.0 * (texture2D(uRiverShoreSdf, clamp(tile / uMapMeters, 0.0, 1.0)).r - 0.5);
  float pebbles = smoothstep(-2.2, -0.3, offshore) * (0.35 + 0.3 * uTerrainDetailTier);
  if (pebbles > 0.01) {
    diffuseColor.rgb *= mix(vec3(1.0), grainOf(uShorePebbleMap, uShorePebbleNormalMap, tile * 0.42), min(pebbles, 0.9));
  }
}
if (uHasGrassDetail > 0.5) {
  float green = smoothstep(0.0, 0.08, diffuseColor.g - max(diffuseColor.r, diffuseColor.b));
  float turf = green * (0.3 + 0.25 * uTerrainDetailTier);
  if (turf > 0.01) {
    diffuseColor.rgb *= mix(vec3(1.0), grainOf(uGrassDetailMap, uGrassNormalMap, tile * 0.3), turf);
  }
}
float inWater = smoothstep(0.0, 0.5, offshore);
vec3 waterLight = vec3(0.0);
if (inWater > 0.0) {
  float deep = smoothstep(0.4, 4.5, offshore);
  vec2 flow = tile * 0.8 + vec2(0.5, -0.5) * uWaterTime;
  float waves = sin(flow.x * 1.7 + 0.8 * sin(flow.y * 1.3)) * cos(flow.y * 1.9 - 0.7 * uWaterTime);
  vec3 water = mix(vec3(0.05, 0.22, 0.22), vec3(0.012, 0.085, 0.12), deep) * (1.0 + 0.22 * waves);
  diffuseColor.rgb = mix(diffuseColor.rgb, water, inWater * mix(0.62, 0.94, deep));
  float seam = smoothstep(0.22, 0.0, abs(offshore - 0.3 - 0.1 * waves));
  waterLight = vec3(0.42, 0.52, 0.50) * (0.5 * seam + inWater * stirWater(vWorldPoint.xz));
}`;
