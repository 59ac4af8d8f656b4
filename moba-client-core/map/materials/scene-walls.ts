/*
 * Adds light to finished wall and statue shading instead of changing the surface colour. Both
 * injectors build a fog patch with their own look, then hand `addLight` a GLSL snippet and the
 * uniforms it reads. `addLight` wraps the snippet with the shared vectors and places it just
 * before the library writes out the colour. Choices between statues or shrines travel as uniforms
 * and also appear in the program key.
 */
import type { MeshStandardMaterial } from 'three';
import type { FogLook } from '#client/map/fog/fog-shading';
import { WORLD_NORMAL } from '#client/map/materials/backdrop';
import { fogPatch } from '#client/map/materials/world-fog';
import type { ScenerySite } from '#client/map/scenery/scenery-site';
import { SCENE_MAP_EXTENT_M } from '#client/platform/scene-coordinates';
import { extendMaterial, WORLD_POINT } from '#client/render/material-extension';
import type { ShaderEdit } from '#client/render/shader-patch';

/** Extra light on the statues and walls of complete map scenes. */

const SANCTUARY_FOG: FogLook = {
  grey: 0.4,
  light: 0.55,
  tint: [0.0084, 0.014, 0.0196],
  seen: [0.42, 0.92],
  isHard: true,
};
/**
 * The values equal those of `CANOPY_FOG` in the foliage code, so jungle walls and trees get the
 * same fog look. Changing just one of them makes the two differ under fog.
 */
const JUNGLE_FOG: FogLook = {
  grey: 0.45,
  light: 0.48,
  tint: [0.009, 0.015, 0.021],
  seen: [0.45, 0.95],
  isHard: true,
};

/** The two sanctuary statues, one golden and one of jade, and the walls around them. */
export function injectSanctuaryDeityShader(
  material: MeshStandardMaterial,
  { isRulai, isWall = false }: { isRulai: boolean; isWall?: boolean },
  { fog }: Pick<ScenerySite, 'fog'>,
): void {
  // This is set on the material itself, not in the shader, so it affects every mesh that shares
  // the material.
  material.envMapIntensity = 1.15;
  const shade = fogPatch(fog, { useWallFog: true, look: SANCTUARY_FOG });
  // A wall takes the warm colours whichever statue it belongs to, but keeps that statue's light
  // direction and strengths. With `isRulai` false and `isWall` true, `uIsRulai` is 0 and
  // `uWarmImperial` is 1.
  extendMaterial(material, {
    key: `s38_sanctuary_deity_v1_${isRulai ? 'rulai' : 'guanyin'}${isWall ? '_wall' : ''}`,
    uniforms: {
      ...shade.uniforms,
      uIsRulai: { value: isRulai ? 1 : 0 },
      uWarmImperial: { value: isRulai || isWall ? 1 : 0 },
    },
    vertex: [...WORLD_POINT, ...WORLD_NORMAL],
    fragment: [
      ...shade.fragment,
      ...addLight('uniform float uIsRulai; uniform float uWarmImperial;', SANCTUARY_LIGHT),
    ],
  });
}

/** Jungle walls: cool colours on the blue half of the map, warm ones on the red half. */
export function injectS38JungleWallShader(
  material: MeshStandardMaterial,
  meshName: string,
  { fog, s38InvRoot }: Pick<ScenerySite, 'fog' | 's38InvRoot'>,
): void {
  const name = meshName.toLowerCase();
  // The match ignores case and accepts the text anywhere in the name: `W_Blue_Core_03` gives 1.
  // Blue is tested first, and a name with neither text gives 0, which adds no shrine accent.
  const shrineKind = name.includes('w_blue_core') ? 1 : name.includes('w_red_core') ? 2 : 0;
  const shade = fogPatch(fog, { useWallFog: true, look: JUNGLE_FOG });
  extendMaterial(material, {
    key: `s38_jungle_wall_pbr_v1_sk${shrineKind}`,
    uniforms: {
      ...shade.uniforms,
      uInvS38RootMat: s38InvRoot,
      uMapMeters: { value: SCENE_MAP_EXTENT_M },
      uShrineKind: { value: shrineKind },
    },
    vertex: [...WORLD_POINT, ...WORLD_NORMAL],
    fragment: [
      ...shade.fragment,
      ...addLight(
        'uniform mat4 uInvS38RootMat; uniform float uMapMeters; uniform float uShrineKind;',
        JUNGLE_LIGHT,
      ),
    ],
  });
}

/**
 * `code` may add to `outgoingLight`. N is the normal, L and V are the directions to the sun and the camera,
 * and D is the colour.
 */
function addLight(uniforms: string, code: string): ShaderEdit[] {
  // The light must be added before `opaque_fragment`, because that chunk copies `outgoingLight`
  // into the output; a later addition would be lost. The braces keep N, L, V and D from clashing
  // with names in the library's chunks. L is a constant, so moving a light in the scene does not
  // change it.
  return [
    { anchor: '#include <common>', code: `varying vec3 vWorldNormal;\n${uniforms}` },
    {
      anchor: '#include <opaque_fragment>',
      place: 'before',
      code: /* glsl */ `{
  vec3 N = normalize(vWorldNormal);
  vec3 L = normalize(vec3(-22.0, 34.0, 24.0));
  vec3 V = normalize(cameraPosition - vWorldPoint);
  vec3 D = diffuseColor.rgb;
  ${code}
}`,
    },
  ];
}

/**
 * Four parts are added: a fill light, a bounce on the side away from the sun, a glow at the rim
 * and a sharp glint. The glow is not multiplied by D, so dark stone shows it too, and it grows
 * from 0.22 to 0.48 with height. Gold is recognised by colour after a gamma curve, with negatives
 * cut off because `pow` is undefined for them. A D of (0.6, 0.4, 0.1) counts fully as gold and
 * takes the glint at 0.64 instead of 0.16.
 */
const SANCTUARY_LIGHT = /* glsl */ `
  float fromRim = pow(1.0 - max(dot(N, V), 0.0), 2.6);
  vec3 fill = mix(normalize(vec3(0.72, 0.58, -0.72)), normalize(vec3(-0.72, 0.58, 0.72)), uIsRulai);
  vec3 fillColor = mix(vec3(0.68, 0.84, 0.80), vec3(0.60, 0.48, 0.28), uWarmImperial);
  outgoingLight += D * fillColor * max(dot(N, fill), 0.0) * mix(0.62, 0.24, uIsRulai);
  vec3 bounceColor = mix(vec3(0.34, 0.54, 0.50), vec3(0.48, 0.38, 0.22), uWarmImperial);
  outgoingLight += D * bounceColor * (1.0 - max(dot(N, L), 0.0)) * mix(0.56, 0.40, uIsRulai);
  vec3 auraColor = mix(vec3(0.42, 0.92, 0.86), vec3(1.00, 0.78, 0.32), uWarmImperial);
  outgoingLight += auraColor * fromRim * (0.22 + 0.26 * smoothstep(2.5, 13.5, vWorldPoint.y));
  float glint = pow(max(dot(N, normalize(mix(fill, L, uIsRulai) + V)), 0.0), 38.0);
  vec3 S = pow(max(D, vec3(0.0)), vec3(0.454545));
  float gold = smoothstep(0.08, 0.28, S.r - S.b) * smoothstep(0.35, 0.65, dot(S, vec3(0.299, 0.587, 0.114)));
  vec3 gilt = mix(vec3(0.86, 1.00, 0.96), vec3(1.0, 0.88, 0.50), max(gold, 0.65 * uWarmImperial));
  outgoingLight += gilt * glint * (0.16 + 0.48 * gold);`;

/**
 * The colours change over gradually where scene x - z is within 6 of the map's extent, and are
 * mixed equally right on that line. Shrine accents touch only stone that already has the matching
 * hue: a D of (0.6, 0.2, 0.1) passes both red tests fully. The kind is compared at 0.5 and 1.5,
 * halfway between its whole values, so float rounding cannot pick the wrong branch.
 */
const JUNGLE_LIGHT = /* glsl */ `
  vec3 scenePoint = (uInvS38RootMat * vec4(vWorldPoint, 1.0)).xyz;
  float redHalf = smoothstep(-6.0, 6.0, scenePoint.x - scenePoint.z - uMapMeters);
  float shadowSide = (1.0 - max(dot(N, L), 0.0)) * (1.0 - smoothstep(0.65, 0.94, N.y));
  vec3 sky = mix(vec3(0.07, 0.22, 0.21), vec3(0.15, 0.19, 0.14), redHalf);
  outgoingLight += (0.58 * D + vec3(0.03, 0.05, 0.04)) * sky * shadowSide;
  float bevel = smoothstep(0.45, 0.90, N.y);
  float rim = pow(1.0 - max(dot(N, V), 0.0), 2.8) * (0.30 + 0.70 * max(N.y, 0.0));
  outgoingLight += mix(vec3(0.11, 0.36, 0.33), vec3(0.26, 0.28, 0.17), redHalf) * (0.065 * bevel + 0.085 * rim);
  if (uShrineKind > 1.5) {
    float red = smoothstep(0.18, 0.46, D.r - D.b) * smoothstep(0.22, 0.55, D.r);
    outgoingLight += vec3(0.54, 0.22, 0.06) * red * 0.24;
  } else if (uShrineKind > 0.5) {
    float blue = smoothstep(0.14, 0.42, D.b - D.r) * smoothstep(0.16, 0.48, D.g);
    outgoingLight += vec3(0.10, 0.48, 0.58) * blue * 0.32;
  }`;
