import {
  DataTexture,
  DoubleSide,
  MeshStandardMaterial,
  RepeatWrapping,
  SRGBColorSpace,
  type Texture,
  Vector2,
} from 'three';
import type { FogLook } from '#client/map/fog/fog-shading';
import { fogPatch, softKey } from '#client/map/materials/world-fog';
import type { ScenerySite } from '#client/map/scenery/scenery-site';
import { DISPLAY_COLOR_GLSL } from '#client/render/display-color';
import { extendMaterial, WORLD_POINT } from '#client/render/material-extension';
import type { ShaderEdit } from '#client/render/shader-patch';

/** For the rock of map files with plain meshes, and for the land outside the playable area. */

const CLIFF_FOG: FogLook = { grey: 0.55, light: 0.42, tint: [0.0099, 0.01836, 0.02538], seen: [0.5, 1] };

/**
 * A material for cliffs. Its texture is projected from three sides, because these meshes have no usable
 * texture coordinates.
 */
export function createCliffFogMaterial(
  map: Texture | null,
  normalMap: Texture | null,
  { fog }: Pick<ScenerySite, 'fog'>,
): MeshStandardMaterial {
  const material = new MeshStandardMaterial({
    map,
    normalMap,
    vertexColors: true,
    roughness: 0.82,
    metalness: 0.04,
  });
  material.normalScale = new Vector2(1.15, 1.15);
  const shade = fogPatch(fog, { useWallFog: true, look: CLIFF_FOG });
  extendMaterial(material, {
    key: softKey('rift_cliff_triplanar_fow_v2', fog),
    uniforms: shade.uniforms,
    vertex: [...WORLD_POINT, ...WORLD_NORMAL],
    fragment: [...shade.fragment, ...projectFromThreeSides(0.22)],
  });
  return material;
}

/** A material for distant mountains, which the fog of war does not darken. */
export function createOuterMountainMaterial(
  map: Texture | null,
  normalMap: Texture | null,
): MeshStandardMaterial {
  const material = new MeshStandardMaterial({
    map,
    normalMap,
    vertexColors: true,
    roughness: 0.84,
    metalness: 0.03,
    emissive: 0x283c4c,
    emissiveIntensity: 0.34,
    side: DoubleSide,
  });
  material.normalScale = new Vector2(1.1, 1.1);
  extendMaterial(material, {
    key: 'rift_outer_mountain_triplanar_v1',
    vertex: [...WORLD_POINT, ...WORLD_NORMAL],
    fragment: [
      { anchor: '#include <common>', code: 'varying vec3 vWorldPoint;' },
      ...projectFromThreeSides(0.14),
    ],
  });
  return material;
}

/** Lets the distant land of a complete scene fade into the sea of clouds. */
export function injectBackdropCloudFadeShader(
  material: MeshStandardMaterial,
  { s38InvRoot }: Pick<ScenerySite, 's38InvRoot'>,
): void {
  extendMaterial(material, {
    key: 's38_backdrop_cloud_fade_v3',
    uniforms: { uInvS38RootMat: s38InvRoot },
    vertex: WORLD_POINT,
    fragment: [
      {
        anchor: '#include <common>',
        code: `varying vec3 vWorldPoint; uniform mat4 uInvS38RootMat;\n${DISPLAY_COLOR_GLSL}`,
      },
      { anchor: '#include <dithering_fragment>', place: 'before', code: CLOUD_FADE },
    ],
  });
}

/** A rock texture for files without one. */
export function makeSolidNoiseTexture(colorA: number, colorB: number): DataTexture {
  const texels = new Uint8Array(NOISE_SIDE * NOISE_SIDE * 4).fill(255);
  const [a, b] = [colorA, colorB].map((color) => [color >> 16, (color >> 8) & 255, color & 255]);
  for (let texel = 0; texel < NOISE_SIDE * NOISE_SIDE; texel += 1) {
    const x = texel % NOISE_SIDE;
    const y = (texel - x) / NOISE_SIDE;
    const wave = Math.sin(12.9898 * x + 78.233 * y) * 43758.5453;
    const share = wave - Math.floor(wave);
    for (let k = 0; k < 3; k += 1) texels[texel * 4 + k] = Math.round(a![k]! * (1 - share) + b![k]! * share);
  }
  const texture = new DataTexture(texels, NOISE_SIDE, NOISE_SIDE);
  texture.colorSpace = SRGBColorSpace;
  texture.wrapS = RepeatWrapping;
  texture.wrapT = RepeatWrapping;
  texture.needsUpdate = true;
  return texture;
}

const NOISE_SIDE = 64;

/** Passes the direction of the surface in the scene to the fragment shader. */
export const WORLD_NORMAL: ShaderEdit[] = [
  { anchor: '#include <common>', code: 'varying vec3 vWorldNormal;' },
  { anchor: '#include <beginnormal_vertex>', code: 'vWorldNormal = mat3(modelMatrix) * objectNormal;' },
];

function projectFromThreeSides(tilesPerMeter: number): ShaderEdit[] {
  return [
    { anchor: '#include <common>', code: 'varying vec3 vWorldNormal;' },
    {
      anchor: '#include <map_fragment>',
      place: 'instead',
      code: /* glsl */ `
#ifdef USE_MAP
vec3 facing = pow(abs(normalize(vWorldNormal)), vec3(4.0));
facing /= max(facing.x + facing.y + facing.z, 0.0001);
vec3 tile = vWorldPoint * ${tilesPerMeter.toFixed(2)};
diffuseColor.rgb *= facing.x * texture2D(map, tile.zy).rgb
  + facing.y * texture2D(map, tile.xz * vec2(1.0, -1.0)).rgb + facing.z * texture2D(map, tile.xy).rgb;
#endif`,
    },
  ];
}

/** The scene has a gap where the western waterfalls are. */
const CLOUD_FADE = /* glsl */ `
vec3 scenePoint = (uInvS38RootMat * vec4(vWorldPoint, 1.0)).xyz;
if (scenePoint.x < -8.5 && scenePoint.z > -90.0 && scenePoint.z < -70.0 && scenePoint.y > 0.8) discard;
float cloud = smoothstep(11.0, 34.0, -vWorldPoint.y);
gl_FragColor.rgb = displayToOutput(mix(outputToDisplay(gl_FragColor.rgb), vec3(0.84, 0.94, 0.94), 0.88 * cloud));`;
