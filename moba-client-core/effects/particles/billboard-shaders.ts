/*
 * Builds the source of the two shaders that draw each particle as a quad facing the camera. The
 * vertex shader places and stretches the quad in view space and hands colours, parameters and a
 * seed to the fragment shader, which picks one shape by its number and turns its mask, core and
 * rim into colour and alpha. The order of the components in `aSizeRot` and `aParams` has to match
 * the code that fills these attributes. The numbers of the shapes matter too: those from `RING` on
 * are treated as icons, and `SNOWFLAKE` is the highest one accepted.
 */
import { BuffParticleShape } from '#client/effects/particles/buff-particle';
import { EFFECT_GLSL } from '#client/effects/toolkit/effect-material';

/**
 * The distance by which a particle is drawn nearer to the camera, limited to half of its own
 * distance. At 10 m its view position is scaled by 0.915, and below 1.7 m the limit of 0.5
 * applies. The camera is the origin of view space, so this scaling changes the depth but not the
 * place on the screen.
 */
const BODY_DEPTH_M = 0.85;
/**
 * Minimum size in metres per metre of distance. Otherwise the smallest particles would be less than a pixel
 * on a phone.
 */
const GROWTH = 0.005;

/**
 * Shared by both shaders, since their declarations must agree. `vParams` holds the share of the
 * lifetime, the alpha, the shape and the brightness of the core. `vSeed` is the rotation of the
 * particle, used a second time to make the noise and flicker of particles differ.
 */
const VARYINGS = /* glsl */ `
varying vec2 vUv;
varying vec3 vColorA;
varying vec3 vColorB;
varying vec4 vParams;
varying float vSeed;`;

/**
 * Slots with almost no size or alpha, such as hidden ones, put all corners at one point outside
 * the clip volume, so nothing is drawn. The growth with distance applies to small sizes only: 0.1
 * m seen from 20 m becomes 0.1 + 0.005 * 20 = 0.2 m, while sizes below 0.02 m or above 0.4 m stay
 * as they are, so a shrinking particle can still vanish. With a stretch, the quad points along its
 * velocity on the screen instead of its rotation: a speed of 2 with a stretch of 0.5 doubles its
 * length, and the limit is 4.6 times.
 */
export const BILLBOARD_VERTEX = /* glsl */ `
attribute vec3 aPos;
attribute vec3 aVel;
attribute vec3 aColorA;
attribute vec3 aColorB;
attribute vec4 aSizeRot;
attribute vec4 aParams;
${VARYINGS}
void main() {
  vUv = uv;
  vColorA = aColorA;
  vColorB = aColorB;
  vParams = aParams;
  vSeed = aSizeRot.y;
  if (aSizeRot.x <= 0.0005 || aParams.y <= 0.002) {
    gl_Position = vec4(2.0, 2.0, 2.0, 1.0);
    return;
  }
  vec4 seen = viewMatrix * vec4(aPos, 1.0);
  float small = smoothstep(0.02, 0.1, aSizeRot.x) * (1.0 - smoothstep(0.1, 0.4, aSizeRot.x));
  vec2 corner = position.xy * (aSizeRot.x + ${GROWTH} * length(seen.xyz) * small) * vec2(aSizeRot.w, 1.0);
  vec2 up = vec2(-sin(aSizeRot.y), cos(aSizeRot.y));
  if (aSizeRot.z > 0.01) {
    vec2 way = (mat3(viewMatrix) * aVel).xy;
    float speed = length(way);
    up = speed > 0.03 ? way / speed : vec2(0.0, 1.0);
    corner.y *= 1.0 + min(3.6, speed * aSizeRot.z);
  }
  seen.xy += corner.x * vec2(up.y, -up.x) + corner.y * up;
  // Moved toward the camera, it looks the same but is not hidden by the body in which it starts.
  seen.xyz *= max(0.5, 1.0 - ${BODY_DEPTH_M} / length(seen.xyz));
  gl_Position = projectionMatrix * seen;
}`;

/**
 * Each shape is drawn on a quad from -1 to 1. It can read the point `p` with its radius `r` and height `h` (0
 * to 1), `lived` and `noise`, and sets the outline `mask`, the bright `hot` core and optionally the dark
 * `rim`.
 */
const SHAPES: Readonly<Record<keyof typeof BuffParticleShape, string>> = {
  ORB: /* glsl */ `
    float inner = exp(-18.0 * r * r);
    mask = 0.92 * exp(-5.2 * r * r) * fall(0.2, 1.0, r) + 0.55 * inner;
    hot = 1.18 * inner;`,
  SPARK: /* glsl */ `
    float width = mix(0.24, 0.72, unit(h / 0.7)) * sqrt(unit((1.0 - h) / 0.3)) + 0.001;
    float head = bell(p.x, 0.24) * bell(h - 0.65, 0.11);
    float ends = rise(0.0, 0.33, h) * fall(0.75, 1.0, h);
    mask = fall(0.85, 1.3, abs(p.x) / width) * ends + head;
    hot = 1.1 * head + 0.62 * bell(p.x, 0.12) * ends;`,
  FLAME: /* glsl */ `
    float x = p.x + 0.2 * h * sin(5.2 * h - 9.0 * uTime + vSeed) + 0.16 * (noise.r - 0.5);
    float width = mix(0.76, 0.08, h) * (0.55 + 0.45 * rise(0.0, 0.25, h));
    mask = fall(0.7, 1.25, abs(x) / width) * rise(0.0, 0.22, h) * fall(0.82, 1.0, h + 0.25 * max(0.0, noise.r - 0.45));
    hot = 1.18 * bell(x, 0.24) * bell(h - 0.28, 0.17) * mix(0.75, 1.0, noise.b);`,
  MIST: /* glsl */ `
    float edge = 0.8 + 0.34 * (noise.r - 0.5) + 0.07 * sin(3.0 * atan(p.y, p.x) + vSeed);
    mask = 0.72 * fall(0.25, 1.1, r / edge) * fall(0.85, 1.0, r);
    hot = 0.48 * bell(r, 0.42);`,
  STAR: /* glsl */ `
    vec2 slant = 0.7071068 * vec2(p.x + p.y, p.x - p.y);
    float rays = max(ray(p), ray(p.yx));
    float centre = bell(r, 0.17);
    mask = (rays + 0.44 * max(ray(1.3 * slant), ray(1.3 * slant.yx)) + centre + 0.34 * bell(r, 0.52)) * fall(0.8, 1.0, r);
    hot = 1.18 * centre + 0.62 * bell(min(abs(p.x), abs(p.y)), 0.05);`,
  SHARD: /* glsl */ `
    float outward = abs(p.x) / 0.65 + abs(p.y) / 1.06;
    mask = fall(0.8, 0.97, outward);
    hot = 0.9 * bell(p.x, 0.07) * fall(0.4, 1.0, outward) + 0.65 * bell(outward, 0.3);`,
  DROPLET: /* glsl */ `
    mask = fall(0.16, 0.68, r) + 0.65 * bell(r, 0.9) * fall(0.65, 1.0, r);
    hot = 1.15 * bell(length(p - vec2(-0.17, 0.2)), 0.12) + 0.78 * bell(r, 0.2);`,
  LIGHTNING: /* glsl */ `
    float jag = mod(floor(28.0 * uTime), 64.0) + vSeed;
    float off = p.x - 0.3 * sin(9.0 * h + 2.4 * jag) - 0.17 * sin(23.0 * h - 4.1 * jag);
    float line = bell(off, 0.085);
    mask = (line + 0.95 * bell(off, 0.36)) * rise(0.0, 0.14, h) * fall(0.86, 1.0, h);
    hot = 1.28 * line;`,
  RING: /* glsl */ `
    float off = r - mix(0.28, 0.88, easeOut(lived, 2.2));
    mask = 1.2 * bell(off, 0.085) * fall(0.94, 1.0, r);
    hot = 1.1 * bell(off, 0.035);`,
  SLASH_MARK: /* glsl */ `
    float bow = 1.0 - p.x * p.x;
    float off = (p.y - 0.2 * bow + 0.1) / (0.22 * bow + 0.001);
    mask = fall(0.7, 1.1, abs(off));
    hot = 1.2 * bell(off, 0.28) * bow;`,
  PLUS_CROSS: /* glsl */ `
    vec2 arm = vec2(max(abs(p.x), abs(p.y)), min(abs(p.x), abs(p.y)));
    float outside = max(arm.x - 0.56, arm.y - 0.16);
    mask = fall(0.0, 0.05, outside) + 0.4 * fall(0.0, 0.38, outside) * fall(0.7, 1.0, r);
    hot = 0.95 * bell(r, 0.36);`,
  CHEVRON: /* glsl */ `
    float off = p.y - 0.16 + 0.88 * abs(p.x);
    mask = fall(0.14, 0.28, abs(off)) * fall(0.55, 0.9, abs(p.x));
    hot = 1.15 * bell(off, 0.07);`,
  SNOWFLAKE: /* glsl */ `
    // One half of one arm, along x.
    float turn = abs(mod(atan(p.y, p.x) + TURN / 12.0, TURN / 6.0) - TURN / 12.0);
    vec2 q = r * vec2(cos(turn), sin(turn));
    vec2 fork = vec2(0.5, 0.8660254);
    float branches = min(apart(q - vec2(0.33, 0.0), 0.32 * fork), apart(q - vec2(0.53, 0.0), 0.2 * fork));
    float off = min(min(apart(q, vec2(0.86, 0.0)), branches + 0.012), abs(dot(q, fork.yx) - 0.17) + 0.012);
    float strokes = fall(0.04, 0.07, off);
    rim = fall(0.07, 0.125, off) * (1.0 - strokes);
    mask = strokes + 0.8 * rim + 0.3 * bell(r, 0.35);
    hot = bell(off, 0.035) + 0.6 * bell(r, 0.16);`,
};

/**
 * Becomes one chain of `if` and `else if`. Each shape has its own block, so names such as `off`
 * and `width` can be declared in several of them. The type of `SHAPES` demands an entry for each
 * new shape, but a number above `SNOWFLAKE` would still be drawn as a snowflake until the limit in
 * the fragment shader is raised.
 */
const CHOICE_OF_SHAPE = (Object.keys(SHAPES) as (keyof typeof SHAPES)[])
  .map((name) => `if (shape == ${BuffParticleShape[name]}) {${SHAPES[name]}\n  }`)
  .join(' else ');

/**
 * The shape arrives as a float, so 0.5 is added before it is cut to an integer. Shapes numbered
 * below `RING` are eaten away by noise from 0.42 of their lifetime on: at 0.71 half of the way is
 * done, and the threshold is 0.375. Squaring the core turns 0.5 into 0.25 but leaves 1 as it is.
 * The last argument of `paint` falls from 0.92 to 0.54 of the alpha as the core gets brighter.
 * Pixels with an alpha below 0.006 are dropped.
 */
export const BILLBOARD_FRAGMENT = /* glsl */ `
uniform float uTime;
uniform sampler2D uNoiseTex;
${VARYINGS}
${EFFECT_GLSL}
float ray(vec2 p) {
  float left = unit(1.0 - abs(p.x));
  return fall(0.5, 1.0, abs(p.y) / (0.03 + 0.34 * left * left)) * rise(0.0, 0.2, left);
}
// Distance from a line between the origin and its end.
float apart(vec2 p, vec2 end) { return length(p - end * unit(dot(p, end) / dot(end, end))); }
void main() {
  vec2 p = 2.0 * vUv - 1.0;
  float r = length(p);
  float h = unit(vUv.y);
  float lived = unit(vParams.x);
  int shape = min(int(vParams.z + 0.5), ${BuffParticleShape.SNOWFLAKE});
  vec4 noise = texture2D(uNoiseTex, 1.45 * p + vec2(0.17 * vSeed, -0.65 * lived));
  float mask = 0.0;
  float hot = 0.0;
  float rim = 0.0;
  ${CHOICE_OF_SHAPE}
  mask = unit(mask);
  // Even a little of the pale core would make the colour whitish, so it is squared to keep the body saturated.
  hot = unit(hot) * unit(hot);
  // Icons keep their outline until they disappear.
  if (shape < ${BuffParticleShape.RING}) mask *= erode(0.5 * noise.a + 0.6 * mask, 0.75 * unit((lived - 0.42) / 0.58));
  float alpha = mask * vParams.y;
  if (alpha < 0.006) discard;
  float boost = (1.04 + 0.18 * clamp(vParams.w, 0.0, 0.85)) * (1.0 - 0.16 * lived);
  vec3 color = mix(mix(vColorA, boost * vColorB, hot), 0.42 * vColorA, 0.44 * rim);
  paint(color, alpha, min(0.96, alpha * mix(0.92, 0.54, hot)));
}`;
