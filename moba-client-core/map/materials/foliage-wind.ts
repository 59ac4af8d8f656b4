import { DoubleSide, type MeshStandardMaterial } from 'three';
import type { FogLook } from '#client/map/fog/fog-shading';
import {
  BUSH_BLADES_GLSL,
  CANOPY_SWAY_GLSL,
  SCENE_BUSH_BLADES_GLSL,
  STIR_GLSL,
} from '#client/map/materials/foliage-shaders';
import { extendMaterial, hasOwnSurface } from '#client/map/materials/material-extension';
import { fogPatch } from '#client/map/materials/world-fog';
import type { ScenerySite } from '#client/map/scenery/scenery-site';
import type { ShaderPatch } from '#client/render/shader-patch';

type FoliageSite = Pick<ScenerySite, 'fog' | 'windTime' | 'stir'>;

/** Blades of this height bend fully at their tips. */
const BUSH_HEIGHT_M = 1.35;
/** The amplitudes of the shaders are those of this wind. */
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
 * Bushes of single blades, instanced or not, that sway, part round whoever walks through them and stay pressed for a
 * while. The first texture coordinate tells the blades apart, and they stand on their own origin.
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

/** The same for the bushes of a map file: the second texture coordinates hold height and number of a blade. */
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
      // Thin blades are lit alike on both faces, and the sun shines through them a little.
      { anchor: '#include <normal_fragment_begin>', code: 'normal = normalize(vNormal);' },
      {
        anchor: '#include <emissivemap_fragment>',
        code: 'totalEmissiveRadiance += 0.14 * diffuseColor.rgb;',
      },
    ],
  });
}

/** Trees, leaves and flowers, which sway and stand in nobody's way. */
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
  /** Defines `vec3 blow(vec3 point, vec3 origin)`, both in the scene. */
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

/** The library declares the second coordinates only for materials whose maps use them. */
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
