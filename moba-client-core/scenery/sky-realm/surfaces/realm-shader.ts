import { DoubleSide, type IUniform, NoBlending, NormalBlending, ShaderMaterial } from 'three';
import { DISPLAY_COLOR_GLSL } from '#client/render/display-color';
import { ShaderFamily } from '#client/render/shader-family';

interface RealmDrawing {
  name: string;
  /**
   * A complete vertex shader. By default it is that of a flat card, which passes on `vUv`. `seat()` returns
   * the shape's position in the realm.
   */
  vertex?: string;
  /** Must end with a call of `paint`. `uTime` is always available, `vUv` on flat cards. */
  fragment: string;
  isOpaque?: boolean;
}

/** `time` is the clock that everything in the realm shares, in seconds. */
export type RealmMaker = (time: IUniform<number>, uniforms?: Record<string, IUniform>) => ShaderMaterial;

/** Materials without lights and fog that compute their own colours and share one shader program. */
class RealmFamily {
  private readonly family = new ShaderFamily({ vertex: SEAT, fragment: PAINT });

  add({ name, vertex = CARD_VERTEX, fragment, isOpaque = false }: RealmDrawing): RealmMaker {
    const uv = vertex === CARD_VERTEX ? 'varying vec2 vUv;\n' : '';
    const drawing = this.family.add({ vertex, fragment: uv + fragment });
    return (time, uniforms) =>
      new ShaderMaterial({
        name,
        uniforms: { ...uniforms, uTime: time, uDrawing: { value: drawing } },
        ...this.family.getShaders(),
        transparent: !isOpaque,
        // The library would compile another program for opaque materials with normal blending.
        blending: isOpaque ? NoBlending : NormalBlending,
        depthWrite: isOpaque,
        side: DoubleSide,
        fog: false,
        extensions: { clipCullDistance: false, multiDraw: true },
      });
  }
}

const CARD_VERTEX = /* glsl */ `
varying vec2 vUv;
void main() {
  vUv = uv;
  gl_Position = projectionMatrix * modelViewMatrix * (seat() * vec4(position, 1.0));
}`;

const SEAT = /* glsl */ `
uniform float uTime;
#include <batching_pars_vertex>
mat4 seat() {
#ifdef USE_BATCHING
  return getBatchingMatrix(getIndirectIndex(gl_DrawID));
#else
  return mat4(1.0);
#endif
}`;

const PAINT = /* glsl */ `
uniform float uTime;
${DISPLAY_COLOR_GLSL}
void paint(vec3 color, float alpha) {
  color = min(color, 1.0);
#ifndef TONE_MAPPING
  // Post-processing cannot show the brightest colours, so they become darker without losing their hue.
  color *= min(1.0, 0.9 / max(color.r, max(color.g, color.b)));
#endif
  gl_FragColor = vec4(displayToOutput(color), alpha);
}`;

/** For the sky, which fills the picture behind everything. */
export const REALM_SKY = new RealmFamily();
/** For objects in the sky, many of which are drawn in one call. */
export const REALM_PIECES = new RealmFamily();
