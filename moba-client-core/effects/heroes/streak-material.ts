import { Color, type ShaderMaterial } from 'three';
import { createEffectMaterial, STRIP_LIGHTS } from '#client/effects/toolkit/effect-material';

/** A flat stroke with a bright line in the middle. The texture coordinate u runs across it, v along it. */
export function createHeroStreakMaterial(primaryHex: number, coreHex: number, opacity = 0.62) {
  return createEffectMaterial({
    name: 'HeroStreak',
    uniforms: { uPrimary: new Color(primaryHex), uCore: new Color(coreHex), uOpacity: opacity },
    drawing: STREAK,
  });
}

export function setOpacityUniform({ uniforms }: ShaderMaterial, value: number): void {
  if (uniforms.uOpacity) uniforms.uOpacity.value = Math.max(0, value);
}

const STREAK = STRIP_LIGHTS.add(/* glsl */ `
void main() {
  float off = abs(2.0 * vUv.x - 1.0);
  float body = fall(0.2, 1.0, off);
  float line = bell(off, 0.18);
  float alpha = min(0.9, (0.62 * body + 0.72 * line) * rise(0.0, 0.2, vUv.y) * fall(0.74, 1.0, vUv.y) * uOpacity);
  if (alpha < 0.012) discard;
  vec3 color = mix(uPrimary * mix(0.22, 1.0, body), 1.12 * uCore, 0.82 * line);
  paint(color, alpha, min(0.95, alpha * mix(0.92, 0.64, line)));
}`);
