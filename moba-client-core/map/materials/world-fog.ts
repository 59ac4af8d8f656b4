import type { MeshStandardMaterial } from 'three';
import type { FogUniforms } from '#client/map/fog/fog-of-war';
import {
  DISPLAY_COLOR_GLSL,
  FOG_LOOKUP_GLSL,
  type FogLook,
  fogShadeGlsl,
  WORLD_FOG_LOOK,
} from '#client/map/fog/fog-shading';
import { extendMaterial } from '#client/map/materials/material-extension';
import type { ShaderEdit, ShaderPatch } from '#client/render/shader-patch';

export interface FogPatchOptions {
  /** Tall and sight-blocking things are lit beside visible ground. */
  useWallFog?: boolean;
  look?: FogLook;
}

/** Makes a lit material show the fog of war. */
export function injectWorldFogShader(
  material: MeshStandardMaterial,
  fog: FogUniforms,
  useWallFog = false,
): void {
  const { fragment, ...patch } = fogPatch(fog, { useWallFog });
  // Which fog it shows is a matter of uniforms: both kinds share their program.
  extendMaterial(material, {
    ...patch,
    fragment,
    vertex: WORLD_POINT,
    key: softKey('rift_arch_fow_v4', fog),
  });
}

/** The name of a program that looks at the fog softly or not, as its view does for all its life. */
export function softKey(name: string, { uFogSoft }: FogUniforms): string {
  return uFogSoft.value >= 0.5 ? `${name}_soft` : name;
}

/**
 * Shades what a material has drawn by the fog of war; the vertex stage must pass on `vWorldPoint`.
 */
export function fogPatch(
  fog: FogUniforms,
  { useWallFog = false, look = WORLD_FOG_LOOK }: FogPatchOptions,
): Required<Pick<ShaderPatch, 'uniforms' | 'fragment'>> {
  // As a branch its ten look-ups would burden the programs of weak devices too.
  const soft = fog.uFogSoft.value >= 0.5 ? '#define FOG_SOFT\n' : '';
  const lookUp = look.isHard ? '#define FOG_HARD\n' : soft;
  return {
    uniforms: {
      uFogPrev: useWallFog ? fog.uFogWallPrev : fog.uFogPrev,
      uFogCurr: useWallFog ? fog.uFogWallCurr : fog.uFogCurr,
      uFogAlpha: fog.uFogAlpha,
      uFogEnabled: fog.uFogEnabled,
      uFogSizeM: fog.uFogSizeM,
    },
    fragment: [
      {
        anchor: '#include <common>',
        code: `${lookUp}varying vec3 vWorldPoint;\n${DISPLAY_COLOR_GLSL}\n${FOG_LOOKUP_GLSL}\n${fogShadeGlsl(look)}`,
      },
      {
        anchor: '#include <dithering_fragment>',
        place: 'before',
        code: 'gl_FragColor.rgb = shadeByFog(gl_FragColor.rgb, vWorldPoint);',
      },
    ],
  };
}

/** Passes on where in the scene a fragment lies. */
export const WORLD_POINT: ShaderEdit[] = [
  { anchor: '#include <common>', code: 'varying vec3 vWorldPoint;' },
  {
    anchor: '#include <project_vertex>',
    code: /* glsl */ `
vec4 worldPoint = vec4(transformed, 1.0);
#ifdef USE_INSTANCING
worldPoint = instanceMatrix * worldPoint;
#endif
#ifdef USE_BATCHING
worldPoint = batchingMatrix * worldPoint;
#endif
vWorldPoint = (modelMatrix * worldPoint).xyz;`,
  },
];
