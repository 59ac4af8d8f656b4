/*
 * Paints the ground per pixel by stacking texture layers over a meadow, guided by two maps that
 * span the whole terrain. The drawing is registered with `giveSurface` and does not yet reach the
 * shader. A later `extendMaterial` call installs it after the fog or other extension, which must
 * also supply `vWorldPoint`. `TERRAIN_PARS` holds the helpers, and `TERRAIN_COLOR` uses them to
 * leave a colour, a roughness and a glow. The colour is applied at once, while two later edits
 * pick up the other two values.
 */
import { type DataArrayTexture, MeshStandardMaterial, type Texture } from 'three';
import type { StirUniforms } from '#client/map/interaction/stir-uniforms';
import { WATER_STIR_GLSL, waterStirUniforms } from '#client/map/materials/water-stir';
import { YARD_PATTERN_GLSL, yardUniforms } from '#client/map/materials/yard-pattern';
import { GROUND_LAYERS, type GroundLayer } from '#client/map/procedural/ground-layers';
import { RIVER_SURFACE_M } from '#client/platform/terrain-height';
import { giveSurface } from '#client/render/material-extension';
import type { MapLayout } from '#core/model/map-layout';

/**
 * In `splat`, red is road, green river bed, blue the one base and alpha the red base. In `detail`,
 * red is earth, green shade, blue carved stone and alpha the lightness of the grass. A very low
 * alpha in `detail` also makes roads vanish.
 */
export interface SplatTerrainMaps {
  /** Which ground layer is where, over the whole map. */
  splat: Texture;
  /** Bare earth, shade, carved stone and lightness of the grass, over the whole map. */
  detail: Texture;
  /** The ground layers, which repeat over the map. */
  layers: DataArrayTexture;
}

export interface SplatTerrainSite {
  layout: MapLayout;
  /**
   * The object itself becomes the uniform, so update its `value` and do not replace the object.
   */
  windTime: { value: number };
  stir: StirUniforms;
  /**
   * Length of ground that one repeat of a layer covers; it must not be zero. With 8, a point 16 m
   * from the origin samples at coordinate 2.
   */
  tileScaleMeters: number;
}

/**
 * The ground material of the battle map. Its texture coordinates span the whole map. Where two layers meet,
 * the higher parts of each remain visible, so that slabs show through the grass.
 */
export function createSplatFogTerrainMaterial(
  maps: SplatTerrainMaps,
  site: SplatTerrainSite,
): MeshStandardMaterial {
  // The shader multiplies this roughness by its own factor: polished base floor at 0.62 ends up
  // near 0.59.
  const material = new MeshStandardMaterial({ roughness: 0.95, metalness: 0 });
  // A texture must be set so that the library passes on the texture coordinates. The patch below replaces the
  // lookup itself.
  material.map = maps.splat;
  // This must happen before `extendMaterial` is called for the material, since that function looks
  // up the surface once, at the time of the call.
  giveSurface(material, {
    key: 'splat_terrain_v2',
    uniforms: {
      ...yardUniforms(site.layout),
      uDetail: { value: maps.detail },
      uLayers: { value: maps.layers },
      uTileScale: { value: 1 / site.tileScaleMeters },
      uWindTime: site.windTime,
      ...waterStirUniforms(site.stir),
    },
    fragment: [
      { anchor: '#include <map_pars_fragment>', code: TERRAIN_PARS },
      { anchor: '#include <map_fragment>', place: 'instead', code: TERRAIN_COLOR },
      { anchor: '#include <roughnessmap_fragment>', code: 'roughnessFactor *= groundRoughness;' },
      { anchor: '#include <emissivemap_fragment>', code: 'totalEmissiveRadiance += groundLight;' },
    ],
  });
  return material;
}

/**
 * GLSL needs a float literal here, so index 2 becomes `2.0`. The slices of the array texture must
 * follow the order of `GROUND_LAYERS`, or the ground shows the wrong layers.
 */
const layerIndex = (layer: GroundLayer) => GROUND_LAYERS.indexOf(layer).toFixed(1);

/**
 * Alpha carries the height of a layer. `layOver` compares heights and mixes them too, so the next
 * layer meets the blended height. With equal heights a share of 0.42 gives an edge of 0 and thus
 * an even mix; a higher layer wins earlier. `paintFloor` sets slabs to 0.62 and full joints to
 * 0.22, which lets grass stay in the joints. `sampleGround` takes explicit gradients because it is
 * called inside branches, where automatic ones are undefined.
 */
const TERRAIN_PARS = /* glsl */ `
uniform sampler2D uDetail;
uniform mediump sampler2DArray uLayers;
uniform float uTileScale;
uniform float uWindTime;
const float RIVER_SURFACE = ${RIVER_SURFACE_M.toFixed(2)};
${YARD_PATTERN_GLSL}
${WATER_STIR_GLSL}

vec4 sampleGround(float layer, vec2 uv, vec2 dx, vec2 dy) {
  return textureGrad(uLayers, vec3(uv, layer), dx, dy);
}

// Blends a ground layer over the previous ones: first its high parts, then all of it.
void layOver(inout vec4 ground, float share, vec4 over, float softness) {
  float edge = share * 1.5 - 0.63 + (over.a - ground.a) * 0.75;
  ground = mix(ground, over, smoothstep(-softness, softness, edge));
}

struct Stones {
  vec3 slab;
  vec3 joint;
  vec3 inlay;
  vec3 gilt;
};

vec4 paintFloor(Floor f, Stones stones, vec4 marble) {
  vec3 color = stones.slab * (1.0 + 0.13 * f.tone);
  color = mix(color, stones.inlay, f.inlay);
  color = mix(color, stones.joint, 0.75 * f.joint);
  color = mix(color, stones.gilt, f.gilt);
  return vec4(color * marble.rgb * 1.25, 0.62 - 0.4 * f.joint);
}

// Light patterns that the waves project onto the river bed.
float caustics(vec2 p, float t) {
  // The pattern is stretched along the river.
  p = vec2(p.x + p.y, (p.x - p.y) * 0.6 + 0.5 * t) * 0.9;
  p += 0.5 * vec2(sin(p.y * 1.3 + t), cos(p.x * 1.1 - 0.8 * t));
  float a = sin(p.x * 2.9 + t * 1.1) + sin(p.y * 3.1 - t * 0.9) + sin((p.x + p.y) * 2.3 + t * 0.7);
  float b = sin(p.x * 3.7 - t * 0.8) + sin(p.y * 2.3 + t * 1.2) + sin((p.x - p.y) * 2.9 - t);
  float net = (1.0 - min(1.0, 0.5 * abs(a))) * (0.4 + 0.6 * (1.0 - min(1.0, 0.4 * abs(b))));
  return net * net * net;
}`;

/**
 * The order matters, as each layer covers the earlier ones: earth, river bed, road, base floor,
 * altar, then shade and water. Gradients are taken before any branch, and the 0.02 limits spare
 * texture reads that would hardly show. The red base mirrors its point through `uFarCorner`, so
 * both bases use one floor pattern. Where a road meets a base, the edge sharpens around 0.42: a
 * base share of 0.5 becomes 1, and 0.4 becomes 0.18. Depth is positive under water, but wetness
 * starts above it, at -0.16. `groundRoughness` and `groundLight` stay outside the branches because
 * later edits read them.
 */
const TERRAIN_COLOR = /* glsl */ `
vec4 splat = texture2D(map, vMapUv);
vec4 traits = texture2D(uDetail, vMapUv);
vec2 mapPoint = vWorldPoint.xz * vec2(1.0, -1.0);
vec2 groundUv = mapPoint * uTileScale;
vec2 groundDx = dFdx(groundUv);
vec2 groundDy = dFdy(groundUv);
float pixel = 0.5 * (length(dFdx(mapPoint)) + length(dFdy(mapPoint)));

vec4 ground = sampleGround(${layerIndex('meadow')}, groundUv, groundDx, groundDy);
// Large lighter and darker patches hide the repetition of the texture.
ground.rgb *= mix(vec3(0.62, 0.92, 0.86), vec3(1.32, 1.16, 0.80), smoothstep(0.3, 0.72, traits.a));
if (traits.r > 0.02) {
  vec4 earth = sampleGround(${layerIndex('earth')}, groundUv, groundDx, groundDy);
  layOver(ground, traits.r * (1.0 - splat.r), earth, 0.34);
}
if (splat.g > 0.02) {
  layOver(ground, splat.g, sampleGround(${layerIndex('riverbed')}, groundUv, groundDx, groundDy), 0.3);
}
// Roads end at the river's banks and at bushes.
float paved = splat.r * smoothstep(0.03, 0.17, vWorldPoint.y - RIVER_SURFACE) * min(1.0, 12.0 * traits.a);
if (paved > 0.02) {
  vec4 road = sampleGround(${layerIndex('road')}, groundUv, groundDx, groundDy);
  road.rgb *= mix(vec3(0.86, 0.93, 0.9), vec3(1.08, 1.02, 0.94), smoothstep(0.35, 0.65, traits.a));
  layOver(ground, paved * 0.94, road, 0.14);
}
float groundRoughness = 1.0;
float inBase = max(splat.b, splat.a);
if (inBase > 0.02) {
  bool isRed = splat.a > splat.b;
  vec4 marble = sampleGround(isRed ? ${layerIndex('redMarble')} : ${layerIndex('marble')}, groundUv, groundDx, groundDy);
  Floor yard = baseFloor(isRed ? uFarCorner - mapPoint : mapPoint, pixel);
  Stones stones =
    Stones(vec3(0.255, 0.290, 0.245), vec3(0.060, 0.100, 0.088), vec3(0.016, 0.165, 0.135), vec3(0.66, 0.40, 0.10));
  if (isRed) {
    stones =
      Stones(vec3(0.150, 0.112, 0.125), vec3(0.040, 0.026, 0.034), vec3(0.36, 0.045, 0.028), vec3(0.66, 0.34, 0.09));
  }
  vec4 slabs = paintFloor(yard, stones, marble);
  // Grass grows between the slabs, and roads end at their edge.
  float atRoad = min(1.0, 3.0 * paved);
  slabs.a = mix(slabs.a, ground.a, atRoad);
  layOver(ground, mix(inBase, clamp(0.42 + 12.0 * (inBase - 0.42), 0.0, 1.0), atRoad), slabs, 0.1);
  groundRoughness = mix(1.0, 0.62, inBase);
}
if (traits.b > 0.02) {
  vec4 marble = sampleGround(${layerIndex('marble')}, groundUv, groundDx, groundDy);
  vec3 altar = distance(mapPoint, uAltars[0].xy) < distance(mapPoint, uAltars[1].xy) ? uAltars[0] : uAltars[1];
  Floor rings = altarFloor(mapPoint - altar.xy, altar.z, pixel);
  Stones stones =
    Stones(vec3(0.30, 0.31, 0.27), vec3(0.07, 0.085, 0.06), vec3(0.10, 0.22, 0.19), vec3(0.46, 0.34, 0.14));
  layOver(ground, traits.b, paintFloor(rings, stones, marble), 0.16);
}

ground.rgb *= 1.0 - 0.55 * traits.g;
// The river bed gets greener with depth, with a bright line at the edge of the water.
float depth = RIVER_SURFACE - vWorldPoint.y;
vec3 groundLight = vec3(0.0);
if (depth > -0.2) {
  float under = smoothstep(-0.02, 0.24, depth);
  ground.rgb *= mix(vec3(1.0), vec3(0.62, 0.68, 0.6), smoothstep(-0.16, -0.02, depth));
  ground.rgb *= mix(vec3(1.0), vec3(0.20, 0.74, 0.76), under);
  // Light that the water scatters also reaches the shade.
  groundLight = under * (vec3(0.045, 0.042, 0.026) + vec3(0.09, 0.22, 0.20) * caustics(mapPoint, uWindTime));
  float lap = depth - 0.012 - 0.022 * sin(uWindTime * 0.9 + mapPoint.x * 0.55 + 1.4 * sin(mapPoint.y * 0.4));
  float seam = smoothstep(0.035, 0.0, abs(lap)) + 0.45 * smoothstep(0.02, 0.0, abs(lap - 0.075));
  groundLight += vec3(0.42, 0.52, 0.50) * seam * (0.45 + 0.55 * ground.a);
  if (depth > 0.0) groundLight += vec3(0.5, 0.62, 0.6) * stirWater(vWorldPoint.xz);
  groundRoughness = mix(groundRoughness, 0.5, smoothstep(-0.14, 0.02, depth));
}
diffuseColor.rgb *= ground.rgb;`;
