/*
 * Paints relief onto plain wall materials by replacing their diffuse colour in the fragment
 * shader; no geometry or normals change. The wall style decides which textures count. Those
 * present become preprocessor switches and samplers, and the same switches form the cache key, so
 * programs that differ in source do not share a key. Heights and the gilding strength stay
 * uniforms and need no new program. The result goes to `extendMaterial`, which replaces an earlier
 * extension of the material but keeps a surface registered before the call.
 */
import type { MeshStandardMaterial, Texture } from 'three';
import { WORLD_NORMAL } from '#client/map/materials/backdrop';
import { fogPatch, softKey } from '#client/map/materials/world-fog';
import type { ScenerySite } from '#client/map/scenery/scenery-site';
import { SCENE_MAP_EXTENT_M } from '#client/platform/scene-coordinates';
import { extendMaterial, WORLD_POINT } from '#client/render/material-extension';
import type { ShaderEdit } from '#client/render/shader-patch';

export interface CarvedWallOptions {
  wallStyle: 'cliff' | 'base_palace' | 'mid_parapet';
  /**
   * The shader divides by this, so it must not be zero. It also sets the width of a panel: a wall
   * 4 m high gets a new panel every 4 m along its length.
   */
  wallHeightM: number;
  /**
   * Height of the foot in world space, not in the scene's own space. With a base of 1 and a height
   * of 4, a point at y = 3 lies halfway up.
   */
  wallBaseY: number;
  isSanctuaryWall?: boolean;
  jadeWallMap?: Texture;
  jadeWallNorm?: Texture;
  danxiaWallMap?: Texture;
  danxiaWallNorm?: Texture;
  parapetMap?: Texture;
  parapetNorm?: Texture;
}

/**
 * Walls of a complete map scene, with carvings between their foot and their top: layers of rock, a parapet,
 * or panels of palace stone (jade on the blue half of the map, red sandstone on the other).
 */
export function injectS38WallXianxiaShader(
  material: MeshStandardMaterial,
  cliffNormalMap: Texture | undefined,
  options: CarvedWallOptions,
  { fog, s38InvRoot }: Pick<ScenerySite, 'fog' | 's38InvRoot'>,
): void {
  const { wallStyle, wallHeightM, wallBaseY, isSanctuaryWall = false } = options;
  const shade = fogPatch(fog, { useWallFog: true });
  const pictures = picturesOf(options, cliffNormalMap);
  // Binds only the textures that the style uses, because weak devices have just sixteen texture units and the
  // lit material needs most of them.
  const bound = Object.entries(pictures).filter((entry): entry is [string, Texture] => !!entry[1]);
  // Only `STYLE_CLIFF` is tested in the GLSL; the other two styles share its `#else` branch and
  // differ by their textures. A cliff with a normal map yields `STYLE_CLIFF` and
  // `HAS_CliffNormal`.
  const defines = [`STYLE_${wallStyle.toUpperCase()}`, ...bound.map(([name]) => `HAS_${name}`)];
  const pars = [
    ...defines.map((name) => `#define ${name}`),
    ...bound.map(([name]) => `uniform sampler2D u${name};`),
    CARVING_PARS,
  ].join('\n');
  extendMaterial(material, {
    key: softKey(`s38_wall_xianxia_${defines.join('_')}`, fog),
    uniforms: {
      ...shade.uniforms,
      ...Object.fromEntries(bound.map(([name, value]) => [`u${name}`, { value }])),
      uInvS38RootMat: s38InvRoot,
      uMapMeters: { value: SCENE_MAP_EXTENT_M },
      uWallHeight: { value: wallHeightM },
      uWallBase: { value: wallBaseY },
      uGilt: { value: isSanctuaryWall ? 1 : 0.6 },
    },
    vertex: [...WORLD_POINT, ...WORLD_NORMAL],
    fragment: [...shade.fragment, ...carve(pars)],
  });
}

/**
 * Each name is also part of the GLSL: `BluePanel` becomes the switch `HAS_BluePanel` and the
 * sampler `uBluePanel`. Renaming one here means renaming both in `CARVING_PARS`.
 */
type Picture = 'CliffNormal' | 'BluePanel' | 'BlueNormal' | 'RedPanel' | 'RedNormal';

/**
 * Entries may be undefined, and the caller drops those. A parapet has no red pictures, so its
 * stone is the same on both halves of the map. A palace wall without a red panel likewise keeps
 * the first stone everywhere.
 */
function picturesOf(options: CarvedWallOptions, cliffNormal?: Texture): Partial<Record<Picture, Texture>> {
  if (options.wallStyle === 'cliff') return { CliffNormal: cliffNormal };
  if (options.wallStyle === 'mid_parapet') {
    return { BluePanel: options.parapetMap, BlueNormal: options.parapetNorm };
  }
  const { jadeWallMap, jadeWallNorm, danxiaWallMap, danxiaWallNorm } = options;
  return {
    BluePanel: jadeWallMap,
    BlueNormal: jadeWallNorm,
    RedPanel: danxiaWallMap,
    RedNormal: danxiaWallNorm,
  };
}

function carve(pars: string): ShaderEdit[] {
  // The colour is changed before lighting, so the carvings are lit and shaded like the rest of the
  // wall. `vWorldPoint` is used but not declared here; another edit has to declare it ahead of
  // this code.
  return [
    { anchor: '#include <map_pars_fragment>', code: `varying vec3 vWorldNormal;\n${pars}` },
    { anchor: '#include <color_fragment>', code: 'diffuseColor.rgb = carveWall(diffuseColor.rgb);' },
  ];
}

/**
 * `carveWall` works out how far up and along the wall a point lies, builds the stone, then fades
 * back to the original colour outside the carved band. The length runs along scene z where the
 * normal points mostly along x, otherwise along scene x. `litRelief` turns a normal map into
 * brightness: a flat (0.5, 0.5) gives 1.0, while (0.5, 1.0) gives about 1.39. Cliffs get seven
 * wavy layers over their height. Elsewhere the red stone starts where scene x - z reaches the
 * map's extent.
 */
const CARVING_PARS = /* glsl */ `
uniform mat4 uInvS38RootMat;
uniform float uMapMeters;
uniform float uWallHeight;
uniform float uWallBase;
uniform float uGilt;

float litRelief(vec2 normal) {
  return 1.0 + 0.9 * dot(normal - 0.5, vec2(-0.5, 0.86));
}

vec3 carveWall(vec3 color) {
  vec3 scenePoint = (uInvS38RootMat * vec4(vWorldPoint, 1.0)).xyz;
  vec3 N = normalize(vWorldNormal);
  float up = (vWorldPoint.y - uWallBase) / uWallHeight;
  float along = abs(N.x) > abs(N.z) ? scenePoint.z : scenePoint.x;
  // There are no carvings on horizontal faces, below the foot or above the top.
  float carved = (1.0 - smoothstep(0.55, 0.8, abs(N.y))) * smoothstep(-0.02, 0.02, up) * (1.0 - smoothstep(1.0, 1.06, up));
#ifdef STYLE_CLIFF
  float layer = up * 7.0 + 0.5 * sin(along * 0.7) + 0.25 * sin(along * 1.9);
  float ledge = smoothstep(0.0, 0.14, fract(layer)) * (1.0 - 0.35 * smoothstep(0.6, 1.0, fract(layer)));
  vec3 stone = color * mix(0.72, 1.08, ledge) * mix(0.8, 1.08, clamp(up, 0.0, 1.0));
#ifdef HAS_CliffNormal
  stone *= litRelief(texture2D(uCliffNormal, vec2(along, vWorldPoint.y) * 0.24).xy);
#endif
#else
  vec2 uv = vec2(along / uWallHeight, clamp(up, 0.0, 1.0));
  vec3 stone = color;
#ifdef HAS_BluePanel
  stone = texture2D(uBluePanel, uv).rgb;
#endif
#ifdef HAS_BlueNormal
  stone *= litRelief(texture2D(uBlueNormal, uv).xy);
#endif
  float redHalf = step(uMapMeters, scenePoint.x - scenePoint.z);
#ifdef HAS_RedPanel
  vec3 red = texture2D(uRedPanel, uv).rgb;
#ifdef HAS_RedNormal
  red *= litRelief(texture2D(uRedNormal, uv).xy);
#endif
  stone = mix(stone, red, redHalf);
#endif
  // Panels between the base and a gilded cornice.
  float panel = abs(fract(uv.x) - 0.5);
  float frame = max(smoothstep(0.46, 0.485, panel), max(smoothstep(0.1, 0.07, uv.y), smoothstep(0.88, 0.91, uv.y)));
  vec3 trim = mix(stone * 0.7, vec3(0.62, 0.40, 0.12), uGilt * smoothstep(0.88, 0.91, uv.y));
  stone = mix(stone, trim, frame);
#endif
  return mix(color, stone, carved);
}`;
