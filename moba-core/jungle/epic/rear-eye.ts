import { applyDamage } from '#core/combat/damage/apply-damage';
import { cos, sin } from '#core/kernel/deterministic-math';
import type { Unit } from '#core/model/unit';
import type { DamageCtx } from '#core/model/world-contexts';

/** Cosine of about 110 degrees: how far from the pioneer's facing counts as behind it. */
const BEHIND = -0.35;

/** Whether the hero stands behind the pioneer, where its weak spot can be hit. */
export function isStruckFromBehind(pioneer: Unit, hero: Unit): boolean {
  const dx = hero.x - pioneer.x;
  const dy = hero.y - pioneer.y;
  const distance = Math.sqrt(dx * dx + dy * dy);
  if (distance < 0.0001) return false;
  return (dx * cos(pioneer.facing) + dy * sin(pioneer.facing)) / distance < BEHIND;
}

let isHit = false;

/** Whether a weak-spot hit is being dealt right now; its damage must not trigger another one. */
export function isRearEyeHit(): boolean {
  return isHit;
}

export function hurtThroughRearEye(pioneer: Unit, hero: Unit, amount: number, damageCtx: DamageCtx): void {
  isHit = true;
  try {
    applyDamage(damageCtx, {
      source: hero,
      target: pioneer,
      amount,
      damageType: 'true',
      ignoresReduction: true,
      isProc: true,
      canCrit: false,
    });
  } finally {
    isHit = false;
  }
}
