/*
 * Builds the shader material for water, a sea of clouds or magma. The chosen liquid supplies a
 * wave height and the body of the GLSL function `paint`, while noise, fog and the vertex shader
 * are shared. The vertex shader hands on the ground position, which selects the colour, and the
 * depth, which selects the fog. The time uniform is the caller's own object, so advancing its
 * value moves the surface without touching the material.
 */
import { Color, type ColorRepresentation, DoubleSide, ShaderMaterial } from 'three';
import type { SharedTime } from '#adventure/world-scene/map/map-meta';

interface Liquid {
  /**
   * The wave is a product of sine and cosine, so the surface moves at most this far up or down.
   */
  waveHeight: number;
  /** Shader code that returns the colour at `q` and time `t`. */
  paint: string;
}

export function createLiquidSurfaceMaterial(
  waterType: string,
  time: SharedTime,
  fogColor: ColorRepresentation,
  fogDensity: number,
): ShaderMaterial {
  const isMagma = waterType === 'magma';
  // Any type other than these two is painted as water.
  const liquid = isMagma ? MAGMA : waterType === 'cloud_sea' ? CLOUD_SEA : WATER;
  // GLSL needs functions declared before their use, hence noise, ripples, `paint` and then `main`.
  // Only water calls `ripples`. Magma is opaque and writes depth; the others are blended and do
  // not.
  return new ShaderMaterial({
    uniforms: {
      t: time,
      uWaveHeight: { value: liquid.waveHeight },
      uFogColor: { value: new Color(fogColor) },
      uFogDensity: { value: fogDensity },
    },
    vertexShader: VERTEX,
    fragmentShader: `${NOISE}${liquid === WATER ? RIPPLES : ''} vec4 paint(vec2 q) { ${liquid.paint} } ${FRAGMENT}`,
    side: DoubleSide,
    transparent: !isMagma,
    depthWrite: isMagma,
  });
}

/**
 * `paint` receives the ground position times 0.085; dividing by the same number gives `ripples`
 * world units again, so both numbers must change together.
 */
const WATER: Liquid = {
  waveHeight: 0.08,
  paint: /* glsl */ `
  float r = 0.6 * noise(2.2 * q + vec2(0.25, -0.18) * t) + 0.4 * noise(4.4 * q - vec2(0.32, 0.21) * t);
  vec3 color = mix(vec3(0.08, 0.32, 0.38), vec3(0.22, 0.64, 0.66), smoothstep(0.25, 0.85, r));
  color += vec3(0.85, 0.96, 1.0) * 0.42 * smoothstep(0.78, 0.96, r);
  return vec4(color + vec3(0.30, 0.36, 0.34) * ripples(q / 0.085), 0.82);`,
};

/**
 * Opacity follows brightness, from 0.72 in the gaps to 0.94 on the densest clouds.
 */
const CLOUD_SEA: Liquid = {
  waveHeight: 0.28,
  paint: /* glsl */ `
  float n = 0.65 * noise(1.1 * q + vec2(0.09, 0.04) * t) + 0.35 * noise(2.5 * q - vec2(0.14, -0.08) * t);
  float b = smoothstep(0.22, 0.82, n);
  vec3 color = mix(vec3(0.46, 0.66, 0.86), vec3(0.95, 0.97, 1.0), b);
  return vec4(color + vec3(0.18, 0.14, 0.05) * smoothstep(0.7, 0.95, b), 0.72 + 0.22 * b);`,
};

/**
 * The high power keeps the seams thin: noise of 0.5 gives full glow, while 0.4 gives 0.8 to the
 * 14th, about 0.04.
 */
const MAGMA: Liquid = {
  waveHeight: 0.06,
  paint: /* glsl */ `
  float m1 = noise(2.4 * q + vec2(0.14, -0.1) * t);
  float m2 = noise(5.2 * q - vec2(0.18, 0.16) * t);
  vec3 color = mix(vec3(0.16, 0.07, 0.09), vec3(1.25, 0.38, 0.08), smoothstep(0.42, 0.78, 0.55 * m1 + 0.45 * m2));
  color = mix(color, vec3(1.55, 0.92, 0.32), smoothstep(0.76, 0.94, 0.5 * (m1 + m2)));
  // Glowing seams between the plates of the crust.
  float seam = pow(1.0 - abs(2.0 * noise(5.0 * q + m1) - 1.0), 14.0);
  return vec4(color * (0.55 + 0.45 * m2) + vec3(1.1, 0.36, 0.06) * seam, 1.0);`,
};

const VERTEX = /* glsl */ `
uniform float t;
uniform float uWaveHeight;
varying vec2 vGround;
varying float vDepth;
void main() {
  vec3 p = position;
  p.y += sin(0.16 * p.x + 1.1 * t) * cos(0.14 * p.z - 0.9 * t) * uWaveHeight;
  vec4 place = modelMatrix * vec4(p, 1.0);
  vec4 seen = viewMatrix * place;
  vGround = place.xz;
  vDepth = -seen.z;
  gl_Position = projectionMatrix * seen;
}`;

/**
 * Declares `t` for the whole fragment shader, so it must stay first.
 */
const NOISE = /* glsl */ `
uniform float t;
float hash(vec2 i) { return fract(sin(dot(i, vec2(127.1, 311.7))) * 43758.5453); }
float noise(vec2 p) {
  vec2 i = floor(p);
  vec2 u = smoothstep(0.0, 1.0, fract(p));
  return mix(mix(hash(i), hash(i + vec2(1.0, 0.0)), u.x), mix(hash(i + vec2(0.0, 1.0)), hash(i + 1.0), u.x), u.y);
}`;

/** The pattern of light caused by waves, stretched along the current like on the river of the battle map. */
const RIPPLES = /* glsl */ `
float ripples(vec2 p) {
  p = 0.8 * vec2(p.x + 0.5 * t, 1.5 * p.y);
  p += 0.5 * vec2(sin(p.y * 1.3 + t), cos(p.x * 1.1 - 0.8 * t));
  float a = sin(p.x * 2.9 + t * 1.1) + sin(p.y * 3.1 - t * 0.9) + sin((p.x + p.y) * 2.3 + t * 0.7);
  float b = sin(p.x * 3.7 - t * 0.8) + sin(p.y * 2.3 + t * 1.2) + sin((p.x - p.y) * 2.9 - t);
  float net = (1.0 - min(1.0, 0.5 * abs(a))) * (0.4 + 0.6 * (1.0 - min(1.0, 0.4 * abs(b))));
  return net * net * net;
}`;

/**
 * Fog grows with the square of depth: density 0.02 at depth 50 gives 1 - exp(-1), about 0.63. The
 * limit of 0.92 leaves some of the liquid's colour visible at any distance.
 */
const FRAGMENT = /* glsl */ `
uniform vec3 uFogColor;
uniform float uFogDensity;
varying vec2 vGround;
varying float vDepth;
void main() {
  gl_FragColor = paint(vGround * 0.085);
  float fog = 1.0 - exp(-uFogDensity * uFogDensity * vDepth * vDepth);
  gl_FragColor.rgb = mix(gl_FragColor.rgb, uFogColor, clamp(fog, 0.0, 0.92));
  #include <tonemapping_fragment>
  #include <colorspace_fragment>
}`;
