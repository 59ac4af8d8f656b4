/*
 * Turns a standard material into the ground's by inserting shader code, so that three's own
 * lighting still applies. The vertex part passes on world position, steepness and map coordinates;
 * `groundColor` mixes the textures from them; the relief step then reads the colour just computed
 * to bend the normal. Textures and tints arrive as uniforms whose names are built here and must
 * match the GLSL declarations.
 */
import { Color, MeshStandardMaterial, type Texture } from 'three';
import type { TerrainTints } from '#adventure/world-scene/map/map-lighting';
import type { GroundKind } from '#adventure/world-scene/map/map-meta';
import { patchShader } from '#client/render/shader-patch';

/**
 * Blends ground textures by height, so that stones stand out of the grass at the transition. The splat
 * texture contains road (red), river bed (green), jade court (blue) and demon court (alpha); the rest is wild
 * ground. The light texture contains the shadows of objects; 0.5 means unchanged brightness.
 */
export function createTerrainSplatMaterial(
  { splat, light }: { splat: Texture; light: Texture },
  ground: Readonly<Record<GroundKind, Texture>>,
  tints: TerrainTints,
  tileSize: number,
): MeshStandardMaterial {
  // The keys become GLSL names: `grass` turns into `grassMap`, which `GROUND` declares. A new
  // ground kind needs its sampler there as well.
  const uniforms = {
    uSplat: { value: splat },
    uGroundLight: { value: light },
    uTileSize: { value: Math.max(1, tileSize) },
    ...Object.fromEntries(Object.entries(ground).map(([kind, value]) => [`${kind}Map`, { value }])),
    ...Object.fromEntries(TINTS.map((name) => [name, { value: new Color(tints[name]) }])),
  };
  const material = new MeshStandardMaterial({ roughness: 0.84, metalness: 0.04 });
  // Programs are shared by this key, so it has to differ from that of an unpatched standard
  // material.
  material.customProgramCacheKey = () => `mmo_terrain_splat_v2_${tileSize.toFixed(1)}`;
  material.onBeforeCompile = (shader) =>
    patchShader(shader, {
      uniforms,
      vertex: [
        { anchor: '#include <common>', code: VARYINGS },
        { anchor: '#include <begin_vertex>', code: PLACE },
      ],
      fragment: [
        { anchor: '#include <common>', code: VARYINGS + GROUND },
        {
          anchor: '#include <map_fragment>',
          code: 'vec3 ground = groundColor(); diffuseColor.rgb *= ground * 2.0 * texture2D(uGroundLight, vSplatUv).rgb;',
        },
        { anchor: '#include <normal_fragment_maps>', code: RELIEF },
      ],
    });
  return material;
}

/**
 * Used for both the uniforms and their declaration in `GROUND`, so the two lists agree.
 */
const TINTS = ['grassTint', 'roadTint', 'jadeTint', 'demonTint', 'cliffTint'] as const;

const VARYINGS = 'varying vec3 vPlace; varying float vFlatness; varying vec2 vSplatUv;';

/**
 * World metres make the tiling independent of the model's texture coordinates. `vFlatness` is 1 on
 * level ground and 0 on a vertical wall.
 */
const PLACE = /* glsl */ `
vPlace = (modelMatrix * vec4(transformed, 1.0)).xyz;
vFlatness = normalize(mat3(modelMatrix) * objectNormal).y;
vSplatUv = uv;`;

/**
 * A texture's score is its weight plus a share of its brightness, taken as height; what lies more
 * than 0.24 below the best drops out. Scores of 0.83 and 0.63 leave 0.24 and 0.04, a mix of 86 to
 * 14. Weights up to 0.002 score -1 and so stay out. Ground turns to cliff as `vFlatness` falls
 * from 0.84 to 0.56, with the rock partly projected from the side so that walls are not smeared.
 */
const GROUND = /* glsl */ `
uniform sampler2D uSplat, uGroundLight, grassMap, earthMap, roadMap, riverMap, jadeMap, demonMap, cliffMap;
uniform vec3 ${TINTS.join(', ')};
uniform float uTileSize;
const vec3 LUMA = vec3(0.30, 0.59, 0.11);

float scoreOf(float weight, float height, float gain) {
  return weight > 0.002 ? weight + height * gain : -1.0;
}

vec3 groundColor() {
  vec3 p = vPlace;
  vec2 t = vec2(p.x, -p.z) / uTileSize;
  vec4 w = texture2D(uSplat, vSplatUv);
  float wild = saturate(1.0 - (w.r + w.g + w.b + w.a));
  float wave = 0.5 * sin(0.09 * p.x + cos(0.08 * p.z)) + 0.5;
  float shoulder = smoothstep(0.04, 0.30, w.r) * (1.0 - smoothstep(0.35, 0.72, w.r)) * 0.55;
  float earthShare = clamp(0.42 * smoothstep(0.58, 0.86, wave) + shoulder, 0.0, 0.82);

  vec3 grass = texture2D(grassMap, t * 1.15).rgb * grassTint;
  vec3 earth = texture2D(earthMap, t * 1.05).rgb * mix(vec3(1.0), grassTint, 0.35);
  vec3 road = texture2D(roadMap, t * 1.25).rgb * roadTint;
  vec3 river = texture2D(riverMap, t * 1.25).rgb;
  vec3 jade = texture2D(jadeMap, t * 0.95).rgb * jadeTint;
  vec3 demon = texture2D(demonMap, t * 0.95).rgb * demonTint;
  vec3 face = texture2D(cliffMap, vec2((p.x + p.z) * 0.48, p.y * 0.68) / uTileSize).rgb;
  vec3 cliff = mix(texture2D(cliffMap, t * 0.65).rgb, face, 0.52) * cliffTint;

  vec3 a = vec3(
    scoreOf(wild * (1.0 - earthShare), dot(grass, vec3(0.25, 0.65, 0.10)) + 0.06, 0.36),
    scoreOf(wild * earthShare, dot(earth, LUMA) + 0.08, 0.38),
    scoreOf(w.r, 1.2 * dot(road, LUMA) + 0.14, 0.44));
  vec3 b = vec3(
    scoreOf(w.g, 1.1 * dot(river, LUMA) + 0.06, 0.38),
    scoreOf(w.b, dot(jade, LUMA) + 0.16, 0.42),
    scoreOf(w.a, 1.15 * dot(demon, LUMA) + 0.16, 0.42));
  vec3 top = max(a, b);
  float least = max(top.x, max(top.y, top.z)) - 0.24;
  a = max(a - least, 0.0);
  b = max(b - least, 0.0);
  vec3 blended = (grass * a.x + earth * a.y + road * a.z + river * b.x + jade * b.y + demon * b.z)
    / max(0.0001, dot(a + b, vec3(1.0)));
  blended *= 0.93 + 0.07 * sin(0.065 * p.x) * cos(0.065 * p.z);
  return mix(blended, cliff, 1.0 - smoothstep(0.56, 0.84, abs(vFlatness)));
}`;

/**
 * Takes the brightness of the blended ground as height and tilts the normal by its change between
 * neighbouring pixels, which needs no normal maps. Where the brightness is even, both derivatives
 * are 0 and the normal stays. `ground` is declared by the code at `map_fragment`, which has to run
 * earlier.
 */
const RELIEF = /* glsl */ `
float relief = dot(ground, vec3(0.299, 0.587, 0.114));
vec3 east = viewMatrix[0].xyz;
east = normalize(east - normal * dot(east, normal));
normal = normalize(normal + 4.5 * (cross(normal, east) * dFdy(relief) - east * dFdx(relief)));`;
