/*
 * Draws the veils beside the single lane. The vertex shader passes the plane's uv on, and the
 * fragment shader turns it into metres along the lane and a share of the height. In the thread
 * term, 0.5236 is about π / 6, so its sine repeats every 12 m, and the power of 14 keeps the line
 * thin.
 */
import { LIGHT_LAYER_GLSL } from '#client/map/fog/fog-shading';

/**
 * The positions are already bent along the terrain when the geometry is built, and the untouched
 * uv still gives 0 to 1 along and up.
 */
export const VEIL_VERTEX = /* glsl */ `
varying vec2 vAt;
void main() {
  vAt = uv;
  gl_Position = projectionMatrix * modelViewMatrix * vec4(position, 1.0);
}`;

/** Drifting cloud over a golden edge, with a thin golden thread every 12 m. */
export const VEIL_FRAGMENT = /* glsl */ `
uniform float uTime;
uniform float uOpacity;
uniform float uLengthM;
uniform float uIsNear;
varying vec2 vAt;
${LIGHT_LAYER_GLSL}

void main() {
  float v = vAt.y;
  float x = vAt.x * uLengthM;
  float cloud1 = 0.5 * sin(0.24 * x - 0.65 * uTime + sin(5.0 * v)) + 0.5;
  float cloud2 = 0.5 * cos(0.52 * x + 0.42 * uTime - 6.5 * v) + 0.5;
  float cloud = smoothstep(0.18, 0.88, 0.58 * cloud1 + 0.42 * cloud2);
  float thread = pow(0.5 + 0.5 * sin(0.5236 * x), 14.0);
  float shimmer = 0.72 + 0.28 * sin(2.4 * uTime + 0.35 * x);
  float baseEdge = exp(-16.0 * v);
  float lowerMist = 1.0 - smoothstep(0.0, 0.32, v);
  float topFade = 1.0 - smoothstep(0.36, 1.0, v);
  float endFade = smoothstep(0.0, 0.03, vAt.x) * (1.0 - smoothstep(0.97, 1.0, vAt.x));

  vec3 color = mix(vec3(0.22, 0.82, 0.92), vec3(0.84, 0.97, 0.99), 0.55 * cloud);
  color = mix(color, vec3(0.97, 0.82, 0.46), clamp(0.72 * thread + 0.62 * baseEdge, 0.0, 1.0));
  float alpha = (0.14 + 0.28 * cloud + 0.22 * thread + 0.24 * lowerMist) * topFade * uOpacity;
  alpha = clamp((alpha + 0.65 * baseEdge) * shimmer * endFade, 0.0, 0.78);
  // Units that walk along the near side are visible above its edge.
  alpha *= mix(1.0, 0.15 + 0.85 * exp(-12.0 * v), uIsNear);
  if (alpha < 0.01) discard;
  gl_FragColor = lightLayer(color, alpha);
}`;
