import type { MeshStandardMaterial } from 'three';
import type { FogUniforms } from '#client/map/fog/fog-of-war';
import { FOG_LOOKUP_GLSL, type FogLook, fogShadeGlsl, WORLD_FOG_LOOK } from '#client/map/fog/fog-shading';
import { DISPLAY_COLOR_GLSL } from '#client/render/display-color';
import { extendMaterial, WORLD_POINT } from '#client/render/material-extension';
import type { ShaderPatch } from '#client/render/shader-patch';

export interface FogPatchOptions {
  /** For tall objects and those that block sight, which are lit when they stand next to visible ground. */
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
  // The kind of fog is chosen by uniforms, so both kinds share a program.
  extendMaterial(material, {
    ...patch,
    fragment,
    vertex: WORLD_POINT,
    key: softKey('rift_arch_fow_v4', fog),
  });
}

/** Programs with and without soft fog edges need different names. A view never changes between the two. */
export function softKey(name: string, { uFogSoft }: FogUniforms): string {
  return uFogSoft.value >= 0.5 ? `${name}_soft` : name;
}

/** Darkens the result of a material by the fog of war. The vertex shader must provide `vWorldPoint`. */
export function fogPatch(
  fog: FogUniforms,
  { useWallFog = false, look = WORLD_FOG_LOOK }: FogPatchOptions,
): Required<Pick<ShaderPatch, 'uniforms' | 'fragment'>> {
  // Decided when compiling. With a branch in the shader, the ten lookups would also slow down weak devices.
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
