import { type DataArrayTexture, MeshStandardMaterial, type Texture } from 'three';
import type { FogUniforms } from '#client/map/fog-of-war';
import { GROUND_LAYERS, type GroundLayer } from '#client/map/ground-textures';
import { injectWorldFogShader } from '#client/map/materials/world-fog';
import { RIVER_SURFACE_M } from '#client/map/river-water';

export interface SplatTerrainMaps {
  /** Kinds of ground over the whole map. */
  splat: Texture;
  /** Earth, shade, carved stone and lushness over the whole map. */
  detail: Texture;
  /** The tiling grounds. */
  layers: DataArrayTexture;
}

/**
 * The lit ground of the battle map. Its vertices' texture coordinates run over the whole map. Where
 * two grounds meet, the higher parts of either show, so that slabs break up into the grass.
 */
export function createSplatFogTerrainMaterial(
  maps: SplatTerrainMaps,
  fog: FogUniforms,
  tileScaleMeters: number,
): MeshStandardMaterial {
  const material = new MeshStandardMaterial({ roughness: 0.95, metalness: 0 });
  // Makes the library pass on the texture coordinates; the patch below replaces the lookup itself.
  material.map = maps.splat;
  injectWorldFogShader(material, fog, {
    extra: {
      key: 'splat_terrain_v1',
      uniforms: {
        uDetail: { value: maps.detail },
        uLayers: { value: maps.layers },
        uTileScale: { value: 1 / tileScaleMeters },
      },
      fragment: [
        { anchor: '#include <map_pars_fragment>', code: TERRAIN_PARS },
        { anchor: '#include <map_fragment>', place: 'instead', code: TERRAIN_COLOR },
        { anchor: '#include <roughnessmap_fragment>', code: 'roughnessFactor *= groundRoughness;' },
      ],
    },
  });
  return material;
}

const layerIndex = (layer: GroundLayer) => GROUND_LAYERS.indexOf(layer).toFixed(1);

const TERRAIN_PARS = /* glsl */ `
uniform sampler2D uDetail;
uniform mediump sampler2DArray uLayers;
uniform float uTileScale;
const float RIVER_SURFACE = ${RIVER_SURFACE_M.toFixed(2)};

vec4 sampleGround(float layer, vec2 uv, vec2 dx, vec2 dy) {
  return textureGrad(uLayers, vec3(uv, layer), dx, dy);
}

// Lays a ground over what lies there already: first its high parts, then all of it.
void layOver(inout vec4 ground, float share, float layer, vec2 uv, vec2 dx, vec2 dy, float softness) {
  if (share < 0.02) return;
  vec4 over = sampleGround(layer, uv, dx, dy);
  float edge = share * 1.5 - 0.63 + (over.a - ground.a) * 0.75;
  ground = mix(ground, over, smoothstep(-softness, softness, edge));
}`;

const TERRAIN_COLOR = /* glsl */ `
vec4 splat = texture2D(map, vMapUv);
vec4 traits = texture2D(uDetail, vMapUv);
vec2 groundUv = vWorldPoint.xz * vec2(1.0, -1.0) * uTileScale;
vec2 groundDx = dFdx(groundUv);
vec2 groundDy = dFdy(groundUv);

vec4 ground = sampleGround(${layerIndex('meadow')}, groundUv, groundDx, groundDy);
// Large patches of sunny and of deep green hide the repeating tile.
ground.rgb *= mix(vec3(0.78, 0.92, 0.84), vec3(1.26, 1.12, 0.86), smoothstep(0.3, 0.72, traits.a));
float inBase = max(splat.b, splat.a);
layOver(ground, traits.r * (1.0 - splat.r), ${layerIndex('earth')}, groundUv, groundDx, groundDy, 0.34);
layOver(ground, splat.g, ${layerIndex('riverbed')}, groundUv, groundDx, groundDy, 0.3);
layOver(ground, splat.r * 0.94, ${layerIndex('road')}, groundUv, groundDx, groundDy, 0.12);
layOver(ground, splat.b, ${layerIndex('jade')}, groundUv, groundDx, groundDy, 0.12);
layOver(ground, splat.a, ${layerIndex('cinnabar')}, groundUv, groundDx, groundDy, 0.12);
layOver(ground, traits.b, ${layerIndex('road')}, groundUv * 1.6, groundDx * 1.6, groundDy * 1.6, 0.12);

// Within a base the lanes are marked by inlaid bands instead of paving.
float band = 1.0 - smoothstep(0.045, 0.07, abs(splat.r - 0.5));
vec3 bandColor = mix(vec3(0.08, 0.30, 0.26), vec3(0.42, 0.08, 0.04), step(splat.b, splat.a));
ground.rgb = mix(ground.rgb, bandColor, 0.7 * band * smoothstep(0.7, 0.9, inBase));

ground.rgb *= 1.0 - 0.5 * traits.g;
// Wet stones darken towards the depth of the river.
float depth = RIVER_SURFACE - vWorldPoint.y;
ground.rgb *= mix(vec3(1.0), vec3(0.30, 0.46, 0.46), smoothstep(-0.10, 0.26, depth));
diffuseColor.rgb *= ground.rgb;
float groundRoughness = mix(1.0, 0.6, smoothstep(-0.12, 0.05, depth));`;
