import { healthRatio } from '#core/bots/awareness/unit-ratios';
import type { CombatPositioningAdvice, CombatPositioningInput } from '#core/bots/fight/fight-positioning';
import { getKitSkillRecord, isSkillReady } from '#core/bots/skills/skills';
import { dist, normalize } from '#core/kernel/geometry';
import { SKILL_KEYS, type SkillKey } from '#core/model/basics';
import type { Unit } from '#core/model/unit';

const LEAST_HEALTH = 0.5;
/** Nobody comes closer to an enemy who is better off by more than this. */
const HANDICAP = 0.15;
const ULTIMATE_HEALTH = 0.62;
const FARTHEST_STEP = 280;
/** How far inside the edge of the skill its target should stand. */
const INSET = 25;

/** A ranged hero whose skill strikes around itself has to come nearer for it. */
export function planStepIn(
  { world, hero }: CombatPositioningInput,
  target: Unit,
): CombatPositioningAdvice | undefined {
  const health = healthRatio(hero);
  const targetHealth = healthRatio(target);
  if (health < LEAST_HEALTH || health < targetHealth - HANDICAP) return undefined;
  const distance = dist(hero.x, hero.y, target.x, target.y);
  for (const slot of SKILL_KEYS) {
    if (slot === 'R' && targetHealth > ULTIMATE_HEALTH) continue;
    const step = distance - strikeRadius(hero, slot) + INSET;
    if (step <= INSET || step > FARTHEST_STEP || !isSkillReady(world, hero, slot)) continue;
    const { x, y } = normalize(target.x - hero.x, target.y - hero.y);
    return { action: 'frontline', x: hero.x + x * step, y: hero.y + y * step };
  }
  return undefined;
}

/** Infinite for skills that do not harm those around the hero. */
function strikeRadius(hero: Unit, slot: SkillKey): number {
  const { shape, radius } = hero.skills?.[slot].def.indicator ?? {};
  const kitSkill = getKitSkillRecord(hero, slot);
  const harms = kitSkill?.behavior === 'aoe_self' || kitSkill?.behavior === 'blink_strike';
  return shape === 'selfAoe' && harms && radius !== undefined ? radius : Number.POSITIVE_INFINITY;
}
