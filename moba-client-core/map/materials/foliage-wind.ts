import { DoubleSide, type MeshStandardMaterial } from 'three';
import type { FogLook } from '#client/map/fog/fog-shading';
import {
  BUSH_BLADES_GLSL,
  CANOPY_SWAY_GLSL,
  SCENE_BUSH_BLADES_GLSL,
  STIR_GLSL,
} from '#client/map/materials/foliage-shaders';
import { fogPatch } from '#client/map/materials/world-fog';
import type { ScenerySite } from '#client/map/scenery/scenery-site';
import { extendMaterial, hasOwnSurface } from '#client/render/material-extension';
import type { ShaderPatch } from '#client/render/shader-patch';

type FoliageSite = Pick<ScenerySite, 'fog' | 'windTime' | 'stir'>;

/** Blades of this height bend fully at their tips. */
const BUSH_HEIGHT_M = 1.35;
/** The amplitudes in the shaders are defined for this wind strength. */
const windStrength = { value: 1 };

const BUSH_FOG: FogLook = {
  grey: 0.42,
  light: 0.5,
  tint: [0.008, 0.016, 0.0192],
  seen: [0.45, 0.95],
  isHard: true,
};
const CANOPY_FOG: FogLook = {
  grey: 0.45,
  light: 0.48,
  tint: [0.009, 0.015, 0.021],
  seen: [0.45, 0.95],
  isHard: true,
};

/**
 * For bushes that consist of blades, instanced or not. They sway, part around units that walk through them
 * and stay pressed for a while. The first texture coordinates identify the blade, and each bush has its foot
 * at its origin.
 */
export function injectBushWindShader(
  material: MeshStandardMaterial,
  site: FoliageSite,
  bladeHeightM = BUSH_HEIGHT_M,
): void {
  extendFoliage(material, site, {
    uniforms: { uBladeHeight: { value: bladeHeightM } },
    key: 'rift_bush_wind_v4',
    vertex: `${STIR_GLSL}\n${BUSH_BLADES_GLSL}`,
    fog: BUSH_FOG,
  });
}

/**
 * The same for bushes of a map file, whose second texture coordinates hold the height and number of a blade.
 */
export function injectSceneBushWindShader(
  material: MeshStandardMaterial,
  hasUv1: boolean,
  site: FoliageSite,
): void {
  extendFoliage(material, site, {
    key: `rift_s38_scene_bush_v2_${hasUv1 ? 'uv1' : 'nouv1'}`,
    vertex: `${uv1Glsl(hasUv1)}\n${STIR_GLSL}\n${SCENE_BUSH_BLADES_GLSL}`,
    fog: BUSH_FOG,
    fragment: [
      // Thin blades get the same light on both sides, and a little sunlight shines through them.
      { anchor: '#include <normal_fragment_begin>', code: 'normal = normalize(vNormal);' },
      {
        anchor: '#include <emissivemap_fragment>',
        code: 'totalEmissiveRadiance += 0.14 * diffuseColor.rgb;',
      },
    ],
  });
}

/** For trees, leaves and flowers, which sway but do not react to units. */
export function injectTreeCanopySwayShader(
  material: MeshStandardMaterial,
  { hasUv1, useWallFog = false }: { hasUv1: boolean; useWallFog?: boolean },
  site: FoliageSite,
): void {
  extendFoliage(material, site, {
    key: `rift_s38_tree_sway_v2_${hasUv1 ? 'uv1' : 'nouv1'}`,
    vertex: `${uv1Glsl(hasUv1)}\n${CANOPY_SWAY_GLSL}`,
    fog: CANOPY_FOG,
    useWallFog,
  });
}

interface Foliage {
  key: string;
  /** Must define `vec3 blow(vec3 point, vec3 origin)`, with both points in the scene's space. */
  vertex: string;
  fog: FogLook;
  useWallFog?: boolean;
  uniforms?: ShaderPatch['uniforms'];
  fragment?: ShaderPatch['fragment'];
}

function extendFoliage(material: MeshStandardMaterial, site: FoliageSite, foliage: Foliage): void {
  const { stir, windTime, fog } = site;
  if (!hasOwnSurface(material)) material.side = DoubleSide;
  const shade = fogPatch(fog, { useWallFog: foliage.useWallFog, look: foliage.fog });
  extendMaterial(material, {
    key: foliage.key,
    uniforms: {
      ...shade.uniforms,
      ...foliage.uniforms,
      uWindTime: windTime,
      uWindStrength: windStrength,
      uUnitPos: stir.unitPositionsUniform,
      uUnitVel: stir.unitVelocitiesUniform,
      uBushTrailPos: stir.bushTrailPosUniform,
      uBushTrailDir: stir.bushTrailDirUniform,
    },
    vertex: [
      { anchor: '#include <common>', code: `${WIND_PARS}\n${foliage.vertex}` },
      { anchor: '#include <project_vertex>', place: 'instead', code: PROJECT_BLOWN },
    ],
    fragment: [...shade.fragment, ...(foliage.fragment ?? [])],
  });
}

/** The library declares the second texture coordinates only for materials whose textures use them. */
function uv1Glsl(hasUv1: boolean): string {
  return hasUv1 ? '#define HAS_BLADE_UV\n#ifndef USE_UV1\nattribute vec2 uv1;\n#endif' : '';
}

const WIND_PARS = /* glsl */ `
varying vec3 vWorldPoint;
uniform float uWindTime;
uniform float uWindStrength;

float hashPair(vec2 p) {
  return fract(sin(dot(p, vec2(127.1, 311.7))) * 43758.5453);
}`;

const PROJECT_BLOWN = /* glsl */ `
mat4 stand = modelMatrix;
#ifdef USE_INSTANCING
stand = modelMatrix * instanceMatrix;
#endif
vWorldPoint = blow((stand * vec4(transformed, 1.0)).xyz, stand[3].xyz);
vec4 mvPosition = viewMatrix * vec4(vWorldPoint, 1.0);
gl_Position = projectionMatrix * mvPosition;`;
