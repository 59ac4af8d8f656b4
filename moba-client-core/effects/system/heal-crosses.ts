/*
 * Shows healing as crosses that rise and circle around a point or a unit, together with a particle
 * burst. The functions for a heal and for a regeneration pulse lay out the crosses and hand a spec
 * for each to spawnHealCross, which stores it on a pooled sprite. From then on the pose function
 * derives position, size and opacity from that spec and the sprite's age.
 */
import { Sprite } from 'three';
import type { BuffParticleSystem } from '#client/effects/particles/buff-particle-system';
import { type EffectKind, ordered } from '#client/effects/system/effect-pool';
import { type EffectStage, groundPoint } from '#client/effects/system/effect-stage';
import { getEffectTextures } from '#client/effects/system/effect-textures';
import { spawnSoftFootGlow } from '#client/effects/system/pooled-shapes';
import { EmblemMaterial } from '#client/render/emblem-layers';
import { clamp, lerp, TURN } from '#core/kernel/geometry';

const CROSS_SIZES = [0.36, 0.26, 0.32, 0.22, 0.28];

export function spawnHealEffect(
  stage: EffectStage,
  coreX: number,
  coreY: number,
  radiusScale = 1,
  anchorUnitId = 0,
): void {
  const { x, y, z } = groundPoint(coreX, coreY);
  // The radius scale is limited twice: spread widens the orbits, while scale, with a narrower
  // range, governs sizes and height steps. A radiusScale of 2 gives spread 1.8 and scale 1.18.
  const spread = clamp(radiusScale, 0.6, 1.8);
  const scale = clamp(spread, 0.85, 1.18);
  // Different start angles, so that crosses of simultaneous heals do not overlap.
  const firstAngle = 1.7 * stage.elapsedSec + 0.005 * coreX;
  spawnSoftFootGlow(stage, x, z, y, 0x10b981, 0xdcfce7, 1.08 * spread, 0.48, 0.36);
  for (const [i, size] of CROSS_SIZES.entries()) {
    // The remainders by 2 and 3 give neighbours different orbits, speeds and lives, so the crosses
    // do not move as one rigid ring. With both scales at 1, cross 4 starts 1.4 m above the ground,
    // circles at 0.58 m and lives 0.82 s.
    spawnHealCross(stage, {
      anchorUnitId,
      x,
      y: y + 0.52 + 0.22 * i * scale,
      z,
      orbitR: (0.44 + 0.14 * (i % 3)) * spread,
      orbitAngle: firstAngle + (TURN * i) / CROSS_SIZES.length + 0.22 * (i % 2),
      orbitSpeed: 0.25,
      vy: 1.05 + 0.2 * (i % 3),
      life: 0.72 + 0.1 * (i % 3),
      sizeStart: 0.86 * size * scale,
      sizeEnd: 1.08 * size * scale,
    });
  }
  stage.particlesNear(x, z)?.emitHealBurst(x, y, z, 'burst', spread, anchorUnitId);
}

export function spawnHealRegenPulse(
  stage: EffectStage,
  coreX: number,
  coreY: number,
  strong = false,
  options: { radiusScale?: number; subtle?: boolean; anchorUnitId?: number } = {},
): void {
  const { radiusScale = 1, subtle = false, anchorUnitId = 0 } = options;
  const { x, y, z } = groundPoint(coreX, coreY);
  const spread = clamp(radiusScale, 0.6, 1.8);
  const scale = clamp(spread, 0.84, 1.16);
  const count = strong ? 3 : 1;
  const firstAngle = 2.1 * stage.elapsedSec + 0.013 * coreX + 0.017 * coreY + 0.35;
  for (let i = 0; i < count; i += 1) {
    spawnHealCross(stage, {
      anchorUnitId,
      x,
      y: y + 0.48 + 0.28 * i * scale,
      z,
      orbitR: (0.42 + 0.16 * (i % 2)) * spread,
      orbitAngle: firstAngle + (TURN * i) / count,
      orbitSpeed: 0.22,
      vy: 1.12 + 0.16 * i,
      life: 0.68 + 0.08 * i,
      sizeStart: (strong ? 0.24 : 0.18) * scale,
      sizeEnd: (strong ? 0.3 : 0.24) * scale,
    });
  }
  // Matters only for a weak pulse, since strong takes precedence over subtle.
  const quiet = subtle ? 'subtle' : 'regen';
  stage.particlesNear(x, z)?.emitHealBurst(x, y, z, strong ? 'regen_strong' : quiet, spread, anchorUnitId);
}

/**
 * A cross that rises from a point of the scene, or around a unit that it follows. In metres, seconds and
 * radians.
 */
export interface HealCrossSpec {
  anchorUnitId?: number;
  x: number;
  y: number;
  z: number;
  orbitR: number;
  orbitAngle: number;
  orbitSpeed: number;
  vy: number;
  life: number;
  sizeStart: number;
  sizeEnd: number;
}

export function spawnHealCross(stage: EffectStage, spec: HealCrossSpec): void {
  const cross = stage.take(HEAL_CROSS, spec.life);
  // A copy, because the pose function writes the unit's position into it and must not change the
  // caller's object.
  cross.path = { ...spec };
  cross.anchors = stage.billboards;
}

const OPACITY = 0.92;
const FADES_IN = 0.16;

export const HEAL_CROSS: EffectKind<{ root: Sprite; path?: HealCrossSpec; anchors?: BuffParticleSystem }> = {
  spares: 24,
  most: 24,
  create() {
    const map = getEffectTextures().healCrossTex;
    return { root: ordered(new Sprite(new EmblemMaterial(map, false)), 38) };
  },
  pose({ root, path, anchors, age }, t) {
    if (!path) return;
    // Without an anchor the path stands in for it. As x and z are written back, a cross whose unit
    // can no longer be found goes on rising from the last known place instead of jumping back to
    // its start. The unit's height is not followed.
    const anchor = anchors?.getUnitAnchor(path.anchorUnitId ?? 0) ?? path;
    path.x = anchor.x;
    path.z = anchor.z;
    const angle = path.orbitAngle + path.orbitSpeed * age;
    // The sine peaks at t = 0.69, where the size equals sizeEnd, and then falls back to about 77 %
    // of the way from sizeStart.
    const size = lerp(path.sizeStart, path.sizeEnd, Math.sin(0.72 * Math.PI * t));
    root.position.set(
      path.x + Math.cos(angle) * path.orbitR,
      path.y + path.vy * age,
      path.z + Math.sin(angle) * path.orbitR,
    );
    root.scale.set(size, size, 1);
    // Both branches give 1 at t = 0.16, so the opacity has no jump where fading in turns into
    // fading out.
    root.material.opacity = OPACITY * (t < FADES_IN ? t / FADES_IN : ((1 - t) / (1 - FADES_IN)) ** 1.35);
  },
};
