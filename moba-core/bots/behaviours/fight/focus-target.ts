/*
 * Rates hero archetypes as targets and picks an enemy to fight in one pass over the candidates,
 * where distance alone decides among the living and selectable.
 */
import type { TacticalMap } from '#core/bots/awareness/tactical-map';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import type { BotArchetype } from '#core/heroes/profiles/bot-hero-profile';
import { dist } from '#core/kernel/geometry';
import type { Unit } from '#core/model/unit';

/** Whom to kill first, all else being equal. */
export const ArchetypeFocusWeights: Readonly<Record<BotArchetype, number>> = {
  marksman: 1.45,
  mage: 1.35,
  assassin: 1.25,
  support: 1.1,
  fighter: 0.95,
  tank: 0.65,
};

/** The enemy hero to fight among those within the range. The hero remembers it. */
export function selectCombatTarget(
  hero: Unit,
  candidates: readonly Unit[],
  maxRange: number,
  _profile: BotDifficultyProfile,
  _tactical: TacticalMap,
  _allies: readonly Unit[],
  _protectAllyIds?: ReadonlySet<number>,
): Unit | undefined {
  let nearest: Unit | undefined;
  // Starting at the range limit lets one comparison serve as both range check and search: with 900
  // and enemies at 700 and 500, the bound shrinks to 700, then 500.
  let nearestDistance = maxRange;
  for (const candidate of candidates) {
    const distance = dist(hero.x, hero.y, candidate.x, candidate.y);
    // An enemy exactly at the limit still counts, and of two equally near the later wins.
    if (!candidate.alive || !candidate.selectable || distance > nearestDistance) continue;
    nearest = candidate;
    nearestDistance = distance;
  }
  return nearest;
}
