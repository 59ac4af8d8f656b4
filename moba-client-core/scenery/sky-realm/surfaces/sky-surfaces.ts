/*
 * Defines the shaders of the sky realm and turns them into material makers. The shader strings are
 * registered while the module loads: the dome and the sea of clouds with the sky family, the rest
 * with the family for pieces. Callers later pass the shared clock to a maker, and `uTime` drives
 * the motion. A custom vertex shader and its fragment shader must declare the same varyings; the
 * waterfall and the plume rely on the default card and its `vUv`.
 */
import type { IUniform, ShaderMaterial } from 'three';
import { REALM_PIECES, REALM_SKY } from '#client/scenery/sky-realm/surfaces/realm-shader';

/**
 * Adding time to v moves a pattern toward smaller v, so the water falls: the layers sink by 2.4 /
 * 5.2 = 0.46 and 3.8 / 9.5 = 0.4 card heights per second. `sides` and `ends` reach 0 at the
 * borders, which hides the card's outline.
 */
const WATERFALL = /* glsl */ `
void main() {
  float u = vUv.x;
  float v = vUv.y;
  float flowA = 5.2 * v + 2.4 * uTime;
  float flowB = 9.5 * v + 3.8 * uTime;
  float sA = 0.5 + 0.5 * sin(22.0 * u + 1.4 * sin(1.3 * flowA));
  float sB = 0.5 + 0.5 * sin(41.0 * u - 0.9 * flowB);
  float foam = smoothstep(0.28, 0.86, 0.62 * sA + 0.38 * sB);
  float lip = 0.72 * smoothstep(0.84, 0.99, v);
  float footMist = 0.60 * (1.0 - smoothstep(0.0, 0.24, v));
  float sides = smoothstep(0.0, 0.20, u) * (1.0 - smoothstep(0.80, 1.0, u));
  float ends = (1.0 - smoothstep(0.93, 1.0, v)) * smoothstep(0.0, 0.22, v);
  float alpha = sides * ends * (0.64 + 0.30 * foam + 0.25 * lip);
  if (alpha < 0.02) discard;
  vec3 water = mix(vec3(0.06, 0.49, 0.62), vec3(0.12, 0.72, 0.81), 0.45 + 0.55 * sA);
  paint(mix(water, vec3(0.84, 0.99, 0.99), clamp(0.76 * foam + lip + footMist, 0.0, 1.0)), min(alpha, 0.92));
}`;

/**
 * `swirl` shifts the radius by up to 0.14 in four turning lobes, so the outline is uneven. The
 * factor 4 of the angle must stay whole, or a seam would appear where `atan` jumps.
 */
const MIST_PLUME = /* glsl */ `
void main() {
  vec2 p = 2.0 * vUv - 1.0;
  float r = length(p);
  float swirl = 0.14 * sin(4.0 * atan(p.y, p.x) - 1.4 * uTime + 5.0 * r);
  float mask = 1.0 - smoothstep(0.12, 1.0, r + swirl);
  paint(mix(vec3(0.68, 0.95, 0.96), vec3(0.95, 0.99, 0.98), mask), 0.52 * mask);
}`;

/**
 * The phase comes from the seat's position, so clouds at different places can swell and bob at
 * different times. `vHeight` is taken before the bobbing, which keeps the shading steady. Normals
 * go through the plain matrix, which keeps their directions right only if all axes are scaled
 * equally.
 */
const CLOUD_VERTEX = /* glsl */ `
varying float vHeight;
varying vec3 vFacing;
varying vec3 vSeen;
void main() {
  mat4 place = seat();
  float phase = 0.05 * (place[3].x + place[3].z);
  place = modelMatrix * place;
  vec3 at = position;
  at.xz *= 1.0 + 0.035 * sin(0.42 * uTime + phase);
  vHeight = at.y;
  at.y += 0.32 * sin(0.32 * uTime + 1.7 * phase);
  vec4 world = place * vec4(at, 1.0);
  vFacing = mat3(place) * normal;
  vSeen = cameraPosition - world.xyz;
  gl_Position = projectionMatrix * viewMatrix * world;
}`;

/**
 * The material is double-sided, so back faces are dropped here; otherwise the far side of a cloud
 * would add to its opacity. Where the surface is turned 60 degrees from the camera, the opacity is
 * 0.60 * 0.5^1.45, about 0.22.
 */
const CLOUD = /* glsl */ `
varying float vHeight;
varying vec3 vFacing;
varying vec3 vSeen;
void main() {
  if (!gl_FrontFacing) discard;
  vec3 n = normalize(vFacing);
  float sun = 0.5 + 0.5 * dot(n, normalize(vec3(-0.46, 0.52, 0.56)));
  float top = smoothstep(-2.0, 2.2, vHeight);
  float alpha = min(0.60, 0.60 * pow(clamp(abs(dot(n, normalize(vSeen))), 0.0, 1.0), 1.45));
  if (alpha < 0.03) discard;
  vec3 color = mix(vec3(0.70, 0.86, 0.89), vec3(0.91, 0.96, 0.95), clamp(0.65 * top + 0.35 * sun, 0.0, 1.0));
  paint(mix(color, vec3(1.00, 0.95, 0.85), 0.45 * smoothstep(0.60, 1.0, sun) * top), alpha);
}`;

/**
 * The lift grows with the distance from x = 0, which itself stays still, and both wings rise
 * together. A vertex at x = 1 moves up and down by 0.72. The phase from the seat keeps a flock
 * from flapping in step.
 */
const CRANE_VERTEX = /* glsl */ `
varying float vSpan;
void main() {
  vSpan = abs(position.x);
  vec4 at = vec4(position, 1.0);
  mat4 place = seat();
  float phase = 0.08 * (place[3].x + place[3].z);
  at.y += 0.72 * pow(vSpan, 1.25) * sin(5.2 * uTime + phase);
  gl_Position = projectionMatrix * modelViewMatrix * (place * at);
}`;

const CRANE = /* glsl */ `
varying float vSpan;
void main() {
  paint(mix(vec3(0.97, 0.98, 0.96), vec3(0.16, 0.34, 0.36), smoothstep(0.95, 1.45, vSpan)), 1.0);
}`;

/**
 * The position serves as the viewing direction, so the dome's geometry must be centred on its own
 * origin.
 */
const DOME_VERTEX = /* glsl */ `
varying vec3 vDirection;
void main() {
  vDirection = position;
  gl_Position = projectionMatrix * modelViewMatrix * vec4(position, 1.0);
}`;

/** Smooth noise that is interpolated between the points of a grid. */
const VALUE_NOISE = (a: string, b: string) => /* glsl */ `
float hash(vec2 q) {
  q = fract(q * vec2(${a}));
  q += dot(q, q + ${b});
  return fract(q.x * q.y);
}
float noise(vec2 p) {
  vec2 cell = floor(p);
  vec2 f = fract(p);
  vec2 w = f * f * (3.0 - 2.0 * f);
  return mix(
    mix(hash(cell), hash(cell + vec2(1.0, 0.0)), w.x),
    mix(hash(cell + vec2(0.0, 1.0)), hash(cell + vec2(1.0, 1.0)), w.x),
    w.y
  );
}`;

/**
 * Later layers cover earlier ones, so the ranges must stay in the order far, middle, near. `h` is
 * the sine of the elevation. The four octaves add up to at most 0.98, so the far range ends at
 * 0.115 * 0.98 - 0.012, about 0.10; the limit of 0.20 saves noise above it without cutting off
 * peaks.
 */
const DOME = /* glsl */ `
varying vec3 vDirection;
${VALUE_NOISE('127.1, 311.7', '34.53')}
float ridge(vec2 p) { return 1.0 - abs(2.0 * noise(p) - 1.0); }
// The noise is read along a circle, so that the mountains have no seam.
float profile(float angle, float freq, float seed) {
  vec2 dir = vec2(cos(angle), sin(angle));
  vec2 offset = vec2(1.37, 2.13) * seed;
  float sum = 0.0;
  float amp = 0.54;
  for (int octave = 0; octave < 4; octave += 1) {
    sum += amp * ridge(dir * freq + offset);
    freq *= 2.02;
    amp *= 0.48;
  }
  return sum;
}

const vec3 MIST = vec3(0.90, 0.96, 0.95);
const vec3 DEEP = vec3(0.75, 0.88, 0.90);

vec3 airAt(float h, float az) {
  if (h < 0.0) {
    float depth = clamp(-3.2 * h, 0.0, 1.0);
    float band = 0.5 + 0.5 * sin(7.0 * az + 0.03 * uTime);
    return mix(MIST, DEEP, depth) + vec3(0.05, 0.04, 0.02) * band * (1.0 - 0.65 * depth);
  }
  vec3 low = mix(vec3(0.96, 0.93, 0.84), vec3(0.48, 0.78, 0.88), smoothstep(0.0, 0.28, h));
  return mix(low, vec3(0.19, 0.48, 0.72), smoothstep(0.24, 0.86, h));
}

void main() {
  vec3 d = normalize(vDirection);
  float h = d.y;
  float az = atan(d.z, d.x);
  vec3 color = airAt(h, az);

  vec3 sunDir = normalize(vec3(-0.46, 0.34, 0.58));
  float s = max(dot(d, sunDir), 0.0);
  color += vec3(1.00, 0.90, 0.68) * pow(s, 10.0) * 0.19 + vec3(1.00, 0.96, 0.84) * pow(s, 130.0) * 0.52;
  float rayAngle = atan(d.y - sunDir.y, dot(d.xz, normalize(vec2(-sunDir.z, sunDir.x))));
  float rays = pow(0.5 + 0.5 * sin(9.0 * rayAngle + 0.05 * uTime), 3.0);
  color += vec3(0.98, 0.91, 0.72) * rays * pow(s, 5.0) * 0.10;

  float g = max(dot(d, normalize(vec3(-0.22, 0.08, -0.97))), 0.0);
  float bandN = smoothstep(-0.08, 0.05, h) * (1.0 - smoothstep(0.05, 0.42, h));
  color = mix(color, vec3(1.00, 0.80, 0.44), pow(g, 3.2) * bandN * 0.68);
  color = mix(color, vec3(1.00, 0.92, 0.64), pow(g, 16.0) * bandN * 0.62);

  if (h > 0.015) {
    vec2 p = d.xz / (h + 0.20);
    float c1 = sin(1.9 * p.x + 0.035 * uTime) * cos(1.6 * p.y - 0.028 * uTime);
    float c2 = 0.52 * sin(4.2 * p.x - 3.1 * p.y + 0.055 * uTime);
    float c3 = 0.25 * cos(7.4 * p.x + 5.8 * p.y - 0.04 * uTime);
    float wisp = smoothstep(0.26, 0.92, 0.45 * (c1 + c2 + c3) + 0.52)
      * smoothstep(0.015, 0.20, h) * (1.0 - smoothstep(0.26, 0.86, h));
    color = mix(color, mix(vec3(0.95, 0.98, 0.97), vec3(1.0, 0.95, 0.84), 0.65 * s * s * s), 0.44 * wisp);
  }

  if (h > -0.06 && h < 0.20) {
    float base = smoothstep(-0.04, 0.045, h);
    float far = 0.115 * profile(az, 3.2, 4.1) - 0.012;
    float middle = 0.088 * profile(az + 0.4, 4.8, 13.7) - 0.020;
    float near = 0.064 * profile(az - 0.7, 6.5, 29.3) - 0.026;
    if (h < far) color = mix(MIST, vec3(0.66, 0.84, 0.85), 0.68 * base);
    if (h < middle) color = mix(MIST, vec3(0.49, 0.74, 0.76), 0.78 * base);
    if (h < near) color = mix(MIST, vec3(0.36, 0.65, 0.66), 0.84 * base);
  }
  float veil = 14.0 * (h + 0.01);
  paint(mix(color, MIST, 0.56 * exp(-veil * veil)), 1.0);
}`;

interface CloudSeaLook {
  /**
   * Drift of the noise coordinates per second along x, and 0.52 times that along z.
   */
  speed: number;
  /** Units of the noise per metre. */
  scale: number;
  opacity: number;
  /**
   * Handed on as the uniform object itself, so a new value set by its owner reaches the material.
   */
  tint: IUniform;
  /**
   * Puts the centre of the fade at half this value along x and minus half along z: 150 gives (75,
   * -75).
   */
  mapMeters: number;
}

/** One layer of the sea of clouds. It fades out toward its edge. */
export function createCloudSeaMaterial(time: IUniform<number>, look: CloudSeaLook): ShaderMaterial {
  return makeCloudSea(time, {
    uSpeed: { value: look.speed },
    uScale: { value: look.scale },
    uOpacity: { value: look.opacity },
    uTint: look.tint,
    uMapMeters: { value: look.mapMeters },
  });
}

/**
 * The noise is read at the place in the world, so moving the mesh does not drag the pattern along.
 */
const SEA_VERTEX = /* glsl */ `
varying vec2 vPlace;
void main() {
  vec4 world = modelMatrix * vec4(position, 1.0);
  vPlace = world.xz;
  gl_Position = projectionMatrix * viewMatrix * world;
}`;

/**
 * The first noise shifts the coordinates of the second, and their drifts have opposite signs, so
 * the billows change shape instead of just sliding. The layer starts to fade 320 metres from the
 * centre and is gone at 520, where fragments are dropped before the costly noise.
 */
const SEA = /* glsl */ `
uniform float uSpeed;
uniform float uScale;
uniform float uOpacity;
uniform vec3 uTint;
uniform float uMapMeters;
varying vec2 vPlace;
${VALUE_NOISE('123.34, 456.21', '45.32')}
float fbm(vec2 p) {
  float sum = 0.0;
  float amp = 0.5;
  for (int octave = 0; octave < 4; octave += 1) {
    sum += amp * noise(p);
    p = p * 2.03 + vec2(17.1, 31.7);
    amp *= 0.5;
  }
  return sum;
}
void main() {
  float away = distance(vPlace, vec2(0.5, -0.5) * uMapMeters);
  float far = 1.0 - smoothstep(320.0, 520.0, away);
  if (far <= 0.0) discard;
  vec2 at = vPlace * uScale;
  vec2 drift = uTime * uSpeed * vec2(1.0, 0.52);
  float cA = fbm(at + drift);
  float cB = fbm(1.85 * at - 0.72 * drift + vec2(1.4, -1.1) * cA);
  float billow = smoothstep(0.22, 0.80, 0.55 * cA + 0.45 * cB);
  vec3 light = mix(uTint, vec3(1.0, 0.97, 0.90), 0.55 * billow);
  vec3 color = mix(vec3(0.68, 0.84, 0.88), light, smoothstep(0.18, 0.85, billow));
  paint(color, clamp((0.36 + 0.64 * billow) * far * uOpacity, 0.0, 0.92));
}`;

/** Falling water. The texture coordinate v runs from the bottom to the top. */
export const createWaterfallMaterial = REALM_PIECES.add({ name: 'realm-waterfall', fragment: WATERFALL });
/** The mist at the bottom of a waterfall. */
export const createMistPlumeMaterial = REALM_PIECES.add({ name: 'realm-mist-plume', fragment: MIST_PLUME });
/** Clouds that are densest where their surface faces the camera. */
export const createVolumetricCloudMaterial = REALM_PIECES.add({
  name: 'realm-cloud',
  vertex: CLOUD_VERTEX,
  fragment: CLOUD,
});
/** The vertex shader moves the wings of the cranes. */
export const createCraneMaterial = REALM_PIECES.add({
  name: 'realm-crane',
  vertex: CRANE_VERTEX,
  fragment: CRANE,
  isOpaque: true,
});

const makeDome = REALM_SKY.add({
  name: 'realm-sky-dome',
  vertex: DOME_VERTEX,
  fragment: DOME,
  isOpaque: true,
});
const makeCloudSea = REALM_SKY.add({ name: 'realm-cloud-sea', vertex: SEA_VERTEX, fragment: SEA });

/** The sky as seen from inside: a sun, bands of clouds and three ranges of mountains. */
export function createSkyDomeMaterial(time: IUniform<number>): ShaderMaterial {
  // Opaque materials of the family write depth. The dome must not, or it could hide objects drawn
  // after it that lie farther away than its geometry.
  return Object.assign(makeDome(time), { depthWrite: false });
}
