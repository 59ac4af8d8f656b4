/*
 * Picks the enemy hero that a bot should fight. Candidates are first filtered by range and by
 * whether they can be targeted, then each is scored and the highest score wins. The score blends a
 * kill value, scaled by the situation factors, with plain nearness, in the proportion set by the
 * bot's focusPriorityAlpha. The winner is written to the bot's memory, where the habit factor
 * finds it at the next choice. The list of eligible enemies is shared by all calls, so it must not
 * be kept beyond one of them.
 */
import { botMemory } from '#core/bots/awareness/bot-memory';
import type { TacticalMap } from '#core/bots/awareness/team/tactical-map';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import { type FocusChoice, nearestForMarksman, rateSituation } from '#core/bots/fight/focus-factors';
import { isGoingHome } from '#core/bots/fight/trade';
import { getShieldTotal } from '#core/combat/heals-and-shields';
import type { BotArchetype } from '#core/heroes/profiles/bot-hero-profile';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import { dist, isWithin } from '#core/kernel/geometry';
import { hasCc, isTargetable } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';

/** General preference by the type of hero. */
export const ArchetypeFocusWeights: Readonly<Record<BotArchetype, number>> = {
  marksman: 1.45,
  mage: 1.35,
  assassin: 1.25,
  support: 1.1,
  fighter: 0.95,
  tank: 0.65,
};

/**
 * Keeps heroes with a short attack range from ignoring enemies a few steps away: a range of 125
 * gives 450, a range of 500 gives 650.
 */
const LEAST_ENGAGE_RADIUS = 450;
/** Enemies that can be attacked now; refilled for every choice. */
const eligible: Unit[] = [];

/** Chooses the enemy hero to fight within the range; the hero remembers it. */
export function selectCombatTarget(
  hero: Unit,
  candidates: readonly Unit[],
  maxRange: number,
  profile: BotDifficultyProfile,
  tactical: TacticalMap,
  allies: readonly Unit[],
  protectAllyIds?: ReadonlySet<number>,
): Unit | undefined {
  eligible.length = 0;
  for (let i = 0; i < candidates.length; i++) {
    const candidate = candidates[i]!;
    if (isTargetable(candidate) && isWithin(hero, candidate, maxRange)) eligible.push(candidate);
  }
  // Without an eligible enemy the remembered target stays as it was.
  if (eligible.length === 0) return undefined;

  const heroProfile = getBotHeroProfile(hero.heroId ?? '');
  const choice: FocusChoice = {
    hero,
    heroProfile,
    candidates,
    allies,
    protectAllyIds,
    tactical,
    profile,
    engageRadius: Math.max(LEAST_ENGAGE_RADIUS, hero.stats.range + 150),
    nearestForMarksman: nearestForMarksman(hero, heroProfile, eligible, profile),
  };
  let best = eligible[0]!;
  let bestScore = Number.NEGATIVE_INFINITY;
  for (let i = 0; i < eligible.length; i++) {
    const score = rateTarget(choice, eligible[i]!);
    // On equal scores the earlier candidate stays.
    if (score <= bestScore) continue;
    best = eligible[i]!;
    bestScore = score;
  }
  botMemory(hero)._lastFocusTargetId = best.id;
  return best;
}

const INVULNERABLE_FACTOR = 0.05;

/**
 * Skilled bots consider how quickly an enemy can be killed and how useful that is, weak ones only how near
 * it is.
 */
function rateTarget(choice: FocusChoice, enemy: Unit): number {
  const { hero, heroProfile, profile, engageRadius } = choice;
  const distance = dist(hero.x, hero.y, enemy.x, enemy.y);
  const { ad, as, ap } = hero.stats;
  const { mr, armor } = enemy.stats;
  // Negative resistance is treated as 0 and does not shorten the estimated kill.
  const resistance = Math.max(0, heroProfile.damageProfile === 'ap' ? mr : armor);
  const damageRate = Math.max(60, ad * as + 0.45 * ap);
  // Seconds needed to kill: 900 health and 100 shield at 50 resistance need 1500 damage, which
  // takes 5 seconds at a rate of 300. The lower bound keeps almost dead enemies from getting a
  // boundless score.
  const killSec = Math.max(0.75, ((enemy.hp + getShieldTotal(enemy)) * (1 + resistance / 100)) / damageRate);
  // Each 560 units beyond the engage radius add the whole kill time once more.
  const walk = 1 + Math.max(0, distance - engageRadius) / 560;
  const worth =
    ArchetypeFocusWeights[getBotHeroProfile(enemy.heroId ?? '').archetype] *
    rateSituation(choice, enemy, distance);
  const hurts = hasCc(enemy, 'invulnerable') ? INVULNERABLE_FACTOR : 1;
  // The cap keeps stacked situation factors from drowning out nearness completely.
  const killScore = Math.min(12, ((3.8 * worth) / (killSec * walk)) * hurts);

  const isEasyPrey = isGoingHome(enemy) && healthRatio(enemy) < 0.6;
  // At 500 units this is 2, or 3.1 for easy prey; at 125 units or less it reaches the cap of 8.
  const proximityScore = Math.min(8, (1000 / Math.max(125, distance)) * (isEasyPrey ? 1.55 : 1));
  const alpha = profile.focusPriorityAlpha;
  return alpha * killScore + (1 - alpha) * proximityScore;
}
