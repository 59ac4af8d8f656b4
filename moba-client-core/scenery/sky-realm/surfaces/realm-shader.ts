import { DoubleSide, type IUniform, ShaderMaterial, type Side } from 'three';
import { DISPLAY_COLOR_GLSL } from '#client/map/fog/fog-shading';

interface RealmShader {
  name: string;
  /** Seconds; the realm's one clock, shared by all that moves in it. */
  time: IUniform<number>;
  uniforms?: Record<string, IUniform>;
  /** A whole vertex stage; a flat card that hands on `vUv` when absent. `seat()` is the shape's place in the realm. */
  vertex?: string;
  /** Ends with a call of `paint`. Sees `vUv` on a flat card, and `uTime` always. */
  fragment: string;
  side?: Side;
  isOpaque?: boolean;
}

/** A material that paints itself, without lights and haze. */
export function createRealmMaterial(shader: RealmShader): ShaderMaterial {
  const {
    name,
    time,
    uniforms,
    vertex = CARD_VERTEX,
    fragment,
    side = DoubleSide,
    isOpaque = false,
  } = shader;
  return new ShaderMaterial({
    name,
    uniforms: { uTime: time, ...uniforms },
    vertexShader: ['uniform float uTime;', SEAT, vertex].join('\n'),
    fragmentShader: [
      'uniform float uTime;',
      vertex === CARD_VERTEX ? 'varying vec2 vUv;' : '',
      DISPLAY_COLOR_GLSL,
      PAINT,
      fragment,
    ].join('\n'),
    transparent: !isOpaque,
    depthWrite: isOpaque,
    side,
    fog: false,
    extensions: { clipCullDistance: false, multiDraw: true },
  });
}

const CARD_VERTEX = /* glsl */ `
varying vec2 vUv;
void main() {
  vUv = uv;
  gl_Position = projectionMatrix * modelViewMatrix * (seat() * vec4(position, 1.0));
}`;

const SEAT = /* glsl */ `
#include <batching_pars_vertex>
mat4 seat() {
#ifdef USE_BATCHING
  return getBatchingMatrix(getIndirectIndex(gl_DrawID));
#else
  return mat4(1.0);
#endif
}`;

const PAINT = /* glsl */ `
void paint(vec3 color, float alpha) {
  // Light that is too bright for the screen keeps its hue.
  color *= min(1.0, 0.9 / max(color.r, max(color.g, color.b)));
  gl_FragColor = vec4(displayToOutput(color), alpha);
}`;
