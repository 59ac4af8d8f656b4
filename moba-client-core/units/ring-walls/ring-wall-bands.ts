import { Color } from 'three';
import { GroundBand } from '#client/render/ground-band';

const CURTAIN = { color: 0xf5c542, heightM: 1.6 };
const RIPPLE = { own: 0x38d8ff, hostile: 0xff7a6a, upM: 0.06, beyondM: { inner: 0.12, outer: 0.25 } };
const COLUMNS = 64;

/**
 * The parts of a ring wall that are visible from far away: a golden curtain, and a line on the ground in the
 * team's colour.
 */
export class RingWallBands {
  readonly uniforms = {
    uRadiusM: { value: 1 },
    uTime: { value: 0 },
    /** How far the curtain has risen, from 0 to 1. */
    uRisen: { value: 0 },
    uPresence: { value: 1 },
  };
  private readonly curtain: GroundBand;
  private readonly ripple: GroundBand;

  constructor(innerM: number, centreM: number, isHostile: boolean) {
    this.uniforms.uRadiusM.value = centreM;
    const inner = Math.max(0.2, innerM - RIPPLE.beyondM.inner) - centreM;
    const outer = RIPPLE.beyondM.outer;
    const color = (hex: number) => ({ uColor: { value: new Color(hex) } });
    this.curtain = new GroundBand({
      name: 'RingWallCurtain',
      columns: COLUMNS,
      rows: [
        [0, 0, 0],
        [0, CURTAIN.heightM, 1],
      ],
      uniforms: { ...this.uniforms, ...color(CURTAIN.color) },
      fragmentShader: CURTAIN_FRAGMENT,
    });
    this.ripple = new GroundBand({
      name: 'RingWallRipple',
      columns: COLUMNS,
      rows: [0, 0.5, 1].map((share) => [inner + (outer - inner) * share, RIPPLE.upM, share]),
      uniforms: { ...this.uniforms, ...color(isHostile ? RIPPLE.hostile : RIPPLE.own) },
      fragmentShader: RIPPLE_FRAGMENT,
    });
  }

  get meshes() {
    return [this.ripple.mesh, this.curtain.mesh];
  }

  /** The centre is in map units. */
  fit(x: number, y: number): void {
    for (const band of [this.curtain, this.ripple]) band.fit(x, y, this.uniforms.uRadiusM.value);
  }

  dispose(): void {
    this.curtain.dispose();
    this.ripple.dispose();
  }
}

const PARS = /* glsl */ `
uniform vec3 uColor;
uniform float uTime;
uniform float uRisen;
uniform float uPresence;
uniform float uRadiusM;
varying vec2 vStrip;
varying float vOutM;
varying float vNear;
`;

const END = /* glsl */ `
  #include <tonemapping_fragment>
  #include <colorspace_fragment>
}`;

/** Dense near the ground and thin above, so that no unit behind it is hidden. */
const CURTAIN_FRAGMENT = /* glsl */ `
${PARS}
void main() {
  float v = vStrip.y / max(uRisen, 0.01);
  if (v > 1.0) discard;
  float around = 6.2831853 * vStrip.x;
  float streaks = 0.5 + 0.5 * sin(around * 48.0 + 2.0 * sin(around * 7.0 + uTime) - 5.0 * v);
  float base = exp(-9.0 * v);
  float body = (0.3 + 0.34 * streaks) * (1.0 - v) * mix(1.0, 0.5, smoothstep(-0.2, 0.3, vNear));
  gl_FragColor = vec4(uColor * (0.9 + 0.8 * base), min(body + 0.75 * base, 0.9) * uPresence);
${END}`;

/**
 * A bright line marks the inner edge, which nobody can cross. The darker band behind it makes it visible on
 * grass and on pale stone.
 */
const RIPPLE_FRAGMENT = /* glsl */ `
${PARS}
void main() {
  float across = vStrip.y;
  float waves = 0.5 + 0.5 * sin(6.2831853 * 24.0 * vStrip.x - 1.6 * uTime);
  float line = 1.0 - smoothstep(0.08, 0.22, abs(across - 0.2));
  float alpha = 0.5 + 0.06 * sin(3.2 * uTime) + 0.14 * waves + 0.4 * line;
  gl_FragColor = vec4(uColor * (0.55 + 0.55 * line), min(alpha, 0.95) * uPresence * (1.0 - smoothstep(0.8, 1.0, across)));
${END}`;
