/*
 * Looks up the values of a hero, or of the form it is in, and hands them to the timing function of
 * the combat core, so that the formula exists once.
 */
import { formOf } from '#client/touch-hud/targeting/skill-control-specs';
import { computeAttackTiming } from '#core/combat/auto-attacks';
import { sharedHeroRegistry } from '#core/heroes/hero-roster';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import type { SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';

/**
 * The interval between the hero's attacks and their windup at this attack speed, computed like in the match.
 */
export function computeLocalAaTimings(
  hero: InterpolatedUnit,
  detail: SelfHeroHudDetail | undefined,
  attackSpeed: number,
): { periodSec: number; windupSec: number } {
  const { baseStats, forms, defaultForm = '' } = sharedHeroRegistry.get(hero.heroId ?? '') ?? {};
  // The form's windup wins over the hero's. A hero that the registry does not know ends at 0.2.
  const windupPct =
    forms?.[formOf(hero, detail) ?? defaultForm]?.attackWindupPct ?? baseStats?.attackWindupPct ?? 0.2;
  return computeAttackTiming(
    attackSpeed,
    Math.max(0.2, baseStats?.as ?? 0.65),
    windupPct,
    baseStats?.attackWindupMod ?? 1,
  );
}
