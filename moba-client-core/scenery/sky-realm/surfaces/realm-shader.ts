import { DoubleSide, type IUniform, NoBlending, NormalBlending, ShaderMaterial } from 'three';
import { DISPLAY_COLOR_GLSL } from '#client/map/fog/fog-shading';
import { ShaderFamily } from '#client/render/shader-family';

interface RealmDrawing {
  name: string;
  /** A whole vertex stage; a flat card that hands on `vUv` when absent. `seat()` is the shape's place in the realm. */
  vertex?: string;
  /** Ends with a call of `paint`. Sees `vUv` on a flat card, and `uTime` always. */
  fragment: string;
  isOpaque?: boolean;
}

/** `time` is the realm's one clock, in seconds, shared by all that moves in it. */
export type RealmMaker = (time: IUniform<number>, uniforms?: Record<string, IUniform>) => ShaderMaterial;

/** Materials that paint themselves, without lights and haze, and share one shader program. */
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
        // The library would build another program for what it blends normally without being transparent.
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
  // Light that is too bright for the screen keeps its hue.
  color *= min(1.0, 0.9 / max(color.r, max(color.g, color.b)));
  gl_FragColor = vec4(displayToOutput(color), alpha);
}`;

/** What fills the picture behind everything. */
export const REALM_SKY = new RealmFamily();
/** What hangs in it, many pieces in a draw. */
export const REALM_PIECES = new RealmFamily();
