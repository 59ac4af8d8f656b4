/** The shapes of particles, as numbers in their geometry. */
export const SPRITE = { orb: 0, star: 1, petal: 2 };

/** What differs between the particles of different decorations. */
export interface SpriteLook {
  orbEdge: number;
  starSharpness: number;
  starHalo: number;
  starEdge: number;
  petalTaper: number;
  /** How much of a particle's brightness twinkles. */
  twinkleShare: number;
  /** The position in the colour mix where the dark colour ends. */
  bodyMid: number;
  moteCore: number;
  sparkleGain: number;
}

/**
 * A fragment shader for particles shaped like spheres, four-pointed stars or petals. The vertex shader
 * provides `vSprite` (alpha, shape, colour mix, angle) and `vTwinkle`. `uSparklePass` is 1 for sparkles and 0
 * for other particles.
 */
export function spriteFragment(look: SpriteLook): string {
  const at = (value: number) => value.toFixed(3);
  return /* glsl */ `
varying vec4 vSprite;
varying float vTwinkle;
void main() {
  vec2 p = 2.0 * gl_PointCoord - 1.0;
  float rho = length(p);
  if (vSprite.x <= 0.01 || rho > 1.0) discard;
  float mask, core;
  if (vSprite.y < 0.5) {
    mask = exp(-3.8 * rho * rho) * (1.0 - ramp(${at(look.orbEdge)}, 1.0, rho));
    core = exp(-14.0 * rho * rho);
  } else if (vSprite.y < 1.5) {
    vec2 q = abs(turned(p, 0.5 * vSprite.w));
    float spikes = max(exp(-${at(look.starSharpness)} * q.y - 2.4 * q.x), exp(-${at(look.starSharpness)} * q.x - 2.4 * q.y));
    mask = unit(spikes + 0.55 * exp(-${at(look.starHalo)} * rho * rho)) * (1.0 - ramp(${at(look.starEdge)}, 1.0, rho));
    core = exp(-16.0 * rho * rho);
  } else {
    float width = length(vec2(1.85 * p.x, p.y));
    mask = ramp(1.0, ${at(look.petalTaper)}, width) * ramp(-1.0, 0.35, p.y) * exp(-2.2 * abs(p.x));
    core = 0.85 * exp(-8.0 * width * width);
  }
  float alpha = mask * vSprite.x * (${at(1 - look.twinkleShare)} + ${at(look.twinkleShare)} * vTwinkle);
  if (alpha < 0.015) discard;
  vec3 body = mix(uColDeep, uColMid, ramp(0.0, ${at(look.bodyMid)}, vSprite.z));
  body = mix(body, uColGold, ramp(0.55, 0.96, vSprite.z));
  vec3 color = mix(body, uColBright, unit(core * mix(${at(look.moteCore)}, 0.92, uSparklePass)));
  color *= mix(1.0, 0.95 + ${at(look.sparkleGain)} * vTwinkle, uSparklePass);
  shine(color, unit(alpha));
}`;
}
