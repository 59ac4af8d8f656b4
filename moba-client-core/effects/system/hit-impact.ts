/*
 * Shows a short flash and a particle burst where a hit lands. Outside the billboard range nothing
 * is shown, not even the flash. Flashes are pooled, so the spawn function sets size, place,
 * colours and the critical flag for each hit, and the pose function then drives only growth and
 * progress.
 */
import { type BufferGeometry, Mesh } from 'three';
import { type EffectKind, ordered } from '#client/effects/system/effect-pool';
import { type EffectStage, groundPoint } from '#client/effects/system/effect-stage';
import { recolor } from '#client/effects/system/pooled-shapes';
import { SHAPES } from '#client/effects/system/shared-shapes';
import { createImpactStarburstMaterial } from '#client/effects/toolkit/disc-materials';

const PLAIN = { sideM: 0.82, lifeSec: 0.22 };
const CRITICAL = { sideM: 1.38, lifeSec: 0.3, physicalHex: 0xef4444, magicHex: 0x8b5cf6 };

export function spawnHitImpact(
  stage: EffectStage,
  coreX: number,
  coreY: number,
  colorHex: number,
  isCrit = false,
  isMagic = false,
): void {
  const { x, y, z } = groundPoint(coreX, coreY);
  const particles = stage.particlesNear(x, z);
  if (!particles) return;
  const { sideM, lifeSec } = isCrit ? CRITICAL : PLAIN;
  const critHex = isMagic ? CRITICAL.magicHex : CRITICAL.physicalHex;
  const flash = stage.take(HIT_FLASH, lifeSec);
  const { material } = flash.root;
  flash.sideM = sideM;
  flash.root.position.set(x, y + 1.04, z);
  // A critical hit replaces the caller's colour on the flash, but the particles below still
  // receive colorHex.
  recolor(material, isCrit ? critHex : colorHex, 0.96, 0.24);
  material.uniforms.uCore.value.setHex(isMagic ? 0xe0f2fe : 0xfffef0);
  // Plain hits have to write this too, because a reused flash may still carry the 1 of an earlier
  // critical hit.
  material.uniforms.uIsCrit.value = Number(isCrit);
  if (isCrit) particles.emitCritImpactBurst(x, y, z, colorHex, isMagic);
  else particles.emitHitImpactBurst(x, y, z, colorHex);
}

interface HitFlash {
  root: Mesh<BufferGeometry, ReturnType<typeof createImpactStarburstMaterial>>;
  sideM: number;
}

export const HIT_FLASH: EffectKind<HitFlash> = {
  spares: 16,
  most: 96,
  isCrowd: true,
  create() {
    const material = createImpactStarburstMaterial({ primaryHex: 0xffffff });
    // It starts inside the body of the unit that is hit, which would otherwise hide it.
    material.depthTest = false;
    return { root: ordered(new Mesh(SHAPES.crossedQuadsGeo, material), 35), sideM: 1 };
  },
  pose({ root, sideM }, t) {
    // Grows fast and then holds: the sine reaches 1 at t = 1 / 2.8, about 0.36. A plain flash goes
    // from a scale of 0.56 to 0.95.
    root.scale.setScalar(sideM * (0.68 + 0.48 * Math.sin((Math.min(1, 2.8 * t) * Math.PI) / 2)));
    root.material.uniforms.uProgress.value = t;
  },
};
