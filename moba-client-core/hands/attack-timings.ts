/*
 * Derives attack timing from the hero's own details and registered stats, with a fallback for
 * whatever is missing.
 */
import type { Striker } from '#client/hands/moment';
import { formOf } from '#client/targeting/skill-control-specs';
import { computeAttackTiming } from '#core/combat/auto-attacks';
import { sharedHeroRegistry } from '#core/heroes/hero-roster';
import { clamp } from '#core/kernel/geometry';

export const USUAL_ATTACK_SPEED = 0.85;

/** The hero's attack speed, the interval between his attacks and their windup, computed like in the match. */
export function computeLocalAaTimings({ hero, self }: Striker): {
  speed: number;
  periodSec: number;
  windupSec: number;
} {
  // Without details this is 0.85; a speed of 5 would become 3.5.
  const speed = clamp(self?.attackSpeed ?? USUAL_ATTACK_SPEED, 0.25, 3.5);
  const { baseStats, forms, defaultForm = '' } = sharedHeroRegistry.get(hero.heroId ?? '') ?? {};
  // The current form's windup comes before the hero's general one.
  const windupPct =
    forms?.[formOf(hero, self) ?? defaultForm]?.attackWindupPct ?? baseStats?.attackWindupPct ?? 0.2;
  // The floor keeps a tiny or zero base speed out of the calculation.
  const baseSpeed = Math.max(0.2, baseStats?.as ?? 0.65);
  return { speed, ...computeAttackTiming(speed, baseSpeed, windupPct, baseStats?.attackWindupMod ?? 1) };
}
