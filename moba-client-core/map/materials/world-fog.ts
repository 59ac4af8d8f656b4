import type { MeshStandardMaterial, WebGLProgramParametersWithUniforms } from 'three';
import type { FogUniforms } from '#client/map/fog/fog-of-war';
import { DISPLAY_COLOR_GLSL, FOG_LOOKUP_GLSL, FOG_SHADE_GLSL } from '#client/map/fog/fog-shading';
import { patchShader, type ShaderPatch } from '#client/render/shader-patch';

export interface WorldFogOptions {
  /** Tall and sight-blocking things are lit beside visible ground. */
  useWallFog?: boolean;
  /** More code of the same material, with a name that tells its program apart. */
  extra?: ShaderPatch & { key: string };
}

/** Makes a lit material show the fog of war. A material carries one extension at a time. */
export function injectWorldFogShader(
  material: MeshStandardMaterial,
  fog: FogUniforms,
  options: WorldFogOptions = {},
): void {
  const { useWallFog = false, extra } = options;
  // Fixed for the life of a view; as a branch its ten look-ups would burden the programs of weak devices too.
  if (fog.uFogSoft.value >= 0.5) material.defines = { ...material.defines, FOG_SOFT: '' };
  material.onBeforeCompile = (shader: WebGLProgramParametersWithUniforms) => {
    patchShader(shader, worldFogPatch(fog, useWallFog));
    if (extra) patchShader(shader, extra);
  };
  // Which fog it shows is a matter of uniforms: both kinds share their program.
  const key = `world_fog_${extra?.key ?? ''}`;
  material.customProgramCacheKey = () => key;
  material.needsUpdate = true;
}

function worldFogPatch(fog: FogUniforms, useWallFog: boolean): ShaderPatch {
  return {
    uniforms: {
      uFogPrev: useWallFog ? fog.uFogWallPrev : fog.uFogPrev,
      uFogCurr: useWallFog ? fog.uFogWallCurr : fog.uFogCurr,
      uFogAlpha: fog.uFogAlpha,
      uFogEnabled: fog.uFogEnabled,
      uFogSizeM: fog.uFogSizeM,
    },
    vertex: [
      { anchor: '#include <common>', code: 'varying vec3 vWorldPoint;' },
      { anchor: '#include <project_vertex>', code: WORLD_POINT },
    ],
    fragment: [
      {
        anchor: '#include <common>',
        code: `varying vec3 vWorldPoint;\n${DISPLAY_COLOR_GLSL}\n${FOG_LOOKUP_GLSL}\n${FOG_SHADE_GLSL}`,
      },
      {
        anchor: '#include <dithering_fragment>',
        place: 'before',
        code: 'gl_FragColor.rgb = shadeByFog(gl_FragColor.rgb, vWorldPoint);',
      },
    ],
  };
}

const WORLD_POINT = /* glsl */ `
vec4 worldPoint = vec4(transformed, 1.0);
#ifdef USE_INSTANCING
worldPoint = instanceMatrix * worldPoint;
#endif
vWorldPoint = (modelMatrix * worldPoint).xyz;`;
