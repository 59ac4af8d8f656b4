import {
  AddEquation,
  CustomBlending,
  OneFactor,
  OneMinusSrcAlphaFactor,
  type ShaderMaterialParameters,
} from 'three';

/**
 * Colours are already multiplied by their alpha, so that one material can both cover the background and add
 * light.
 */
export function premultipliedBlendOptions() {
  return {
    transparent: true,
    depthWrite: false,
    blending: CustomBlending,
    blendEquation: AddEquation,
    blendSrc: OneFactor,
    blendDst: OneMinusSrcAlphaFactor,
  } satisfies ShaderMaterialParameters;
}
