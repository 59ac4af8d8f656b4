import { type DataArrayTexture, MeshStandardMaterial, type Texture } from 'three';
import type { FogUniforms } from '#client/map/fog-of-war';
import { GROUND_LAYERS, type GroundLayer } from '#client/map/ground-textures';
import { injectWorldFogShader } from '#client/map/materials/world-fog';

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

vec4 sampleGround(float layer, vec2 uv, vec2 dx, vec2 dy) {
  return textureGrad(uLayers, vec3(uv, layer), dx, dy);
}

// Lays a ground over what lies there already: first its high parts, then all of it.
void layOver(inout vec4 ground, float share, float layer, vec2 uv, vec2 dx, vec2 dy) {
  if (share < 0.02) return;
  vec4 over = sampleGround(layer, uv, dx, dy);
  float edge = share * 1.5 - 0.75 + (over.a - ground.a) * 0.75;
  ground = mix(ground, over, smoothstep(-0.14, 0.14, edge + 0.12));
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
layOver(ground, traits.r * (1.0 - splat.r), ${layerIndex('earth')}, groundUv, groundDx, groundDy);
layOver(ground, splat.g, ${layerIndex('riverbed')}, groundUv, groundDx, groundDy);
layOver(ground, splat.r * 0.94, ${layerIndex('road')}, groundUv, groundDx, groundDy);
layOver(ground, splat.b, ${layerIndex('jade')}, groundUv, groundDx, groundDy);
layOver(ground, splat.a, ${layerIndex('cinnabar')}, groundUv, groundDx, groundDy);
layOver(ground, traits.b, ${layerIndex('road')}, groundUv * 1.6, groundDx * 1.6, groundDy * 1.6);

ground.rgb *= 1.0 - 0.5 * traits.g;
diffuseColor.rgb *= ground.rgb;
float groundRoughness = mix(1.0, 0.55, splat.g);`;
