/*
 * Moves foliage vertices in world space through a GLSL function `blow`, of which a program may
 * include just one. The two bush variants need `STIR_GLSL` before them: they describe a blade from
 * its seed, let `stirBlade` gather the pressure of units and trails, and turn that into an arc
 * with `bendBlade`. Bends add up over the sources, whereas the crush keeps the strongest one.
 * `bendBlade` divides by the length of the bend, so callers must first check that it is not zero.
 * `uWindTime`, `uWindStrength` and `hashPair` must be declared ahead of these strings.
 */
import { STIR_LIMITS } from '#client/map/interaction/stir-uniforms';

/**
 * How units press the blades around them. Each blade has a softness, a twist, a tendency to be pressed flat,
 * a phase in the wind and one more random number.
 */
export const STIR_GLSL = /* glsl */ `
uniform vec4 uUnitPos[${STIR_LIMITS.units}];
uniform vec4 uUnitVel[${STIR_LIMITS.units}];
uniform vec4 uBushTrailPos[${STIR_LIMITS.bushTrails}];
uniform vec4 uBushTrailDir[${STIR_LIMITS.bushTrails}];

struct Blade {
  float softness;
  float twist;
  float affinity;
  float phase;
  float mood;
};

struct Stir {
  vec2 bend;
  float crush;
  float sway;
};

Blade describeBlade(float seed, vec2 softness, float twist) {
  float mood = fract(19.37 * seed + 0.13);
  float affinity = smoothstep(0.15, 0.85, fract(7.13 * seed + 0.41));
  float phase = 6.28318 * fract(43.17 * seed);
  return Blade(mix(softness.x, softness.y, seed), twist * (mood - 0.5), affinity, phase, mood);
}

float ease(float x) {
  x = clamp(x, 0.0, 1.0);
  return x * x * (3.0 - 2.0 * x);
}

Stir stirBlade(vec3 W, Blade blade) {
  Stir stir = Stir(vec2(0.0), 0.0, 0.0);
  vec2 own = vec2(cos(blade.twist), sin(blade.twist));
  mat2 turn = mat2(own.x, -own.y, own.y, own.x);
  for (int k = 0; k < ${STIR_LIMITS.units}; k += 1) {
    vec4 unit = uUnitPos[k];
    vec4 travel = uUnitVel[k];
    if (travel.w <= 0.015) continue;
    vec2 d = W.xz - unit.xz;
    float r = max(0.55, unit.w);
    float reach = r + 1.85;
    if (dot(d, d) >= reach * reach) continue;
    float away = sqrt(max(0.0004, dot(d, d)));
    vec2 radial = away > 0.03 ? d / away : own;
    float crush = ease(1.0 - away / (1.48 * r)) * travel.w * mix(0.55, 1.25, blade.affinity);
    stir.crush = max(stir.crush, crush);
    float parting = ease(1.0 - away / reach) * travel.w;
    vec2 n = normalize(turn * radial + travel.xy * (0.28 + 0.45 * crush) + vec2(0.0001, 0.0));
    stir.bend += n * max(parting * mix(1.08, 0.78, blade.affinity) * blade.softness, 1.15 * crush);
    stir.sway += 0.085 * parting * travel.z;
  }
  for (int k = 0; k < ${STIR_LIMITS.bushTrails}; k += 1) {
    vec4 trail = uBushTrailPos[k];
    if (trail.w <= 0.012) continue;
    vec4 press = uBushTrailDir[k];
    vec2 d = W.xz - trail.xy;
    float r = max(0.55, trail.z);
    float reach = r + 1.65;
    if (dot(d, d) >= reach * reach) continue;
    float away = sqrt(max(0.0004, dot(d, d)));
    vec2 radial = away > 0.03 ? d / away : own;
    float lift = clamp(trail.w * mix(0.84, 1.16, blade.mood), 0.0, 1.0);
    float crush = ease(1.0 - away / (1.45 * r)) * press.z * mix(0.55, 1.28, blade.affinity);
    stir.crush = max(stir.crush, crush);
    float outer = clamp(1.0 - away / reach, 0.0, 1.0);
    float parting = ease(outer) * lift;
    vec2 n = normalize(turn * radial + press.xy * (0.34 + 0.48 * crush) + vec2(0.0001, 0.0));
    float settle = press.w * outer * (0.65 + 0.35 * sin(blade.phase + 2.1 * uWindTime));
    float pressed = max(parting * mix(0.95, 0.72, blade.affinity) * blade.softness, 1.08 * crush);
    stir.bend += n * max(0.0, pressed + settle);
  }
  stir.crush = clamp(stir.crush, 0.0, 1.0);
  return stir;
}

// Bends a blade along an arc, so that it keeps its length. Returns the movement to the side and downward.
vec3 bendBlade(Stir stir, Blade blade, vec3 W, float height, float flex, vec3 most) {
  float strength = length(stir.bend);
  float target = max(most.x * stir.crush, clamp(0.88 * strength, 0.0, most.y));
  float brush = sin(3.1 * uWindTime + blade.phase + 1.4 * W.x) * min(0.14, stir.sway);
  float angle = clamp((target + brush) * flex, 0.0, most.z);
  vec2 aside = stir.bend / strength * height * sin(angle);
  return vec3(aside.x, height * (1.0 - cos(angle)), aside.y);
}`;

/**
 * The seed mixes `uv.x` with the bush's origin, so vertices with the same `uv.x` move as one blade
 * while another bush gets other blades. Flex grows with local height: halfway up it is 0.5^1.45,
 * about 0.37, and at the foot it is 0, so the foot does not slide. The last vector limits the bend
 * in radians: a full crush asks for 1.24 at the tip, the brushing adds up to 0.14, and the sum is
 * cut at 1.36. Pressed blades feel less wind, down to 30 percent, and stay at least 0.03 above the
 * origin.
 */
export const BUSH_BLADES_GLSL = /* glsl */ `
uniform float uBladeHeight;
vec3 blow(vec3 W, vec3 O) {
  float seed = hashPair(vec2(137.31 * uv.x + 0.37 * O.x, 0.41 * O.z + 59.17 * uv.x));
  Blade blade = describeBlade(seed, vec2(0.68, 1.28), 0.92);
  float height = max(0.0, position.y);
  float flex = pow(clamp(height / uBladeHeight, 0.0, 1.0), 1.45);
  float wave = 0.82 * uWindTime + 0.36 * W.x + 0.31 * W.z + 0.35 * blade.phase;
  vec2 breeze = uWindStrength * uBladeHeight / 1.35 * flex * blade.softness * vec2(
    0.075 * sin(wave) + 0.025 * sin(1.9 * wave + blade.phase),
    0.055 * cos(0.87 * wave + 0.7) + 0.020 * sin(1.65 * wave)
  );
  Stir stir = stirBlade(W, blade);
  float strength = length(stir.bend);
  if (strength > 0.001) {
    vec3 way = bendBlade(stir, blade, W, height, flex, vec3(1.24, 1.08, 1.36));
    W.xz += way.xz + breeze * (1.0 - clamp(0.5 * strength, 0.0, 0.7));
    W.y = max(O.y + 0.03, W.y - way.y - 0.16 * stir.crush * flex);
  } else {
    W.xz += breeze;
  }
  return W;
}`;

/**
 * With `HAS_BLADE_UV`, `uv1.x` is the share of the blade's height and `uv1.y` its seed. Without it
 * both are estimated from the world position, which presumes ground near y = 0: at y = 1.02 the
 * height above ground is 1.1 and the flex 0.5^1.5, about 0.35. Vertices in the same cell of 0.4 by
 * 0.4 then share a seed. Vertices with hardly any flex return early and skip the loops over units
 * and trails. A vertex sinks by at most 85 percent of its height. `O` is not needed but belongs to
 * the signature that the projection code calls.
 */
export const SCENE_BUSH_BLADES_GLSL = /* glsl */ `
vec3 blow(vec3 W, vec3 O) {
#ifdef HAS_BLADE_UV
  float share = clamp(uv1.x, 0.0, 1.0);
  float flex = pow(share, 1.4);
  float seed = uv1.y;
  float height = 1.45 * share;
#else
  float above = clamp(W.y + 0.08, 0.0, 2.4);
  float flex = pow(clamp(above / 2.2, 0.0, 1.0), 1.5);
  float seed = hashPair(floor(2.5 * W.xz));
  float height = min(1.45, above);
#endif
  if (flex <= 0.001) return W;
  Blade blade = describeBlade(seed, vec2(0.72, 1.26), 0.90);
  float wave = 1.02 * uWindTime + 0.30 * W.x + 0.26 * W.z + 0.35 * blade.phase;
  float gust = 0.78 + 0.22 * sin(0.38 * uWindTime + 0.08 * W.x - 0.07 * W.z);
  vec2 breeze = gust * uWindStrength * flex * blade.softness * vec2(
    0.090 * sin(wave) + 0.028 * sin(2.05 * wave + blade.phase),
    0.066 * cos(0.86 * wave + 0.65) + 0.022 * sin(1.72 * wave)
  );
  Stir stir = stirBlade(W, blade);
  float strength = length(stir.bend);
  if (strength > 0.001) {
    vec3 way = bendBlade(stir, blade, W, height, flex, vec3(1.22, 1.06, 1.34));
    W.xz += way.xz + breeze * (1.0 - clamp(0.5 * strength, 0.0, 0.7));
    W.y -= min(0.85 * height, way.y + 0.14 * stir.crush * flex);
  } else {
    W.xz += breeze;
  }
  return W;
}`;

/**
 * Needs no `STIR_GLSL`, because nothing here reads units or trails. Without `uv1`, flex rises from
 * 0 at world height 0.65 to 1 at 5.4, being 0.5 at 3.025, so trunks stand still near the ground.
 * The seed then comes from cells about 2.2 wide, which lets neighbouring leaves move together. The
 * gust factor stays between 0.6 and 1, so at a wind strength of 1 the sideways movement along x is
 * at most 0.162.
 */
export const CANOPY_SWAY_GLSL = /* glsl */ `
vec3 blow(vec3 W, vec3 O) {
#ifdef HAS_BLADE_UV
  float flex = pow(clamp(uv1.x, 0.0, 1.0), 1.35);
  float seed = uv1.y;
#else
  float flex = smoothstep(0.65, 5.4, W.y);
  float seed = hashPair(floor(0.45 * W.xz));
#endif
  if (flex <= 0.001) return W;
  float wave = 0.72 * uWindTime + 0.16 * W.x + 0.14 * W.z + 6.28318 * seed;
  float gust = 0.80 + 0.20 * sin(0.31 * uWindTime + 0.05 * W.x - 0.05 * W.z);
  return W + flex * gust * uWindStrength * vec3(
    0.13 * sin(wave) + 0.032 * sin(2.1 * wave + 3.1 * seed),
    0.022 * sin(1.35 * wave + 4.0 * seed),
    0.095 * cos(0.84 * wave + 0.5) + 0.024 * cos(1.85 * wave + 2.4 * seed)
  );
}`;
