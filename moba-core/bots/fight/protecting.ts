import type { CombatPositioningAdvice, CombatPositioningInput } from '#core/bots/fight/fight-positioning';
import { isCarry } from '#core/bots/fight/hero-kinds';
import { isInAttackRange } from '#core/combat/auto-attacks';
import { dist, distSq, normalize } from '#core/kernel/geometry';
import type { Unit } from '#core/model/unit';

/** Where those stand who protect their carries. */

const LEAST_SKILL = 0.3;
const THERE = 90;

// ---------------------------------------------------------------- between a carry and its attacker

const CARRY_RADIUS_SQ = 1000 * 1000;
const ATTACKER_RADIUS_SQ = 480 * 480;

/** Cuts off an attacker that the hero does not reach yet. */
export function planPeel(
  { hero, role, tier, heroProfile }: CombatPositioningInput,
  attacker: Unit,
  allies: readonly Unit[],
): CombatPositioningAdvice | undefined {
  if (tier.teamfightSkill < LEAST_SKILL || (!heroProfile.isPeeler && role !== 'support')) return undefined;
  if (isInAttackRange(hero, attacker)) return undefined;
  const carry = findCarry(hero, attacker, allies);
  if (!carry || distSq(hero.x, hero.y, carry.x, carry.y) > CARRY_RADIUS_SQ) return undefined;
  if (distSq(carry.x, carry.y, attacker.x, attacker.y) > ATTACKER_RADIUS_SQ) return undefined;
  const x = (carry.x + attacker.x) / 2;
  const y = (carry.y + attacker.y) / 2;
  return isThere(hero, x, y) ? undefined : { action: 'peel', x, y };
}

// ---------------------------------------------------------------- before the carries

/** How far a carry comes along with its front. */
const LEASH = 900;
const AHEAD = 350;

/** In a fight of teams a tank does not run so far ahead that its carries stand alone. */
export function planFrontline(
  { hero, tier, heroProfile }: CombatPositioningInput,
  target: Unit,
  allies: readonly Unit[],
  visibleEnemies: readonly Unit[],
): CombatPositioningAdvice | undefined {
  if (heroProfile.archetype !== 'tank' || tier.teamfightSkill < LEAST_SKILL) return undefined;
  if (visibleEnemies.length < 2 || isInAttackRange(hero, target)) return undefined;
  const carry = findCarry(hero, hero, allies);
  if (!carry || distSq(carry.x, carry.y, hero.x, hero.y) > 4 * LEASH * LEASH) return undefined;
  if (dist(carry.x, carry.y, target.x, target.y) <= LEASH + hero.stats.range) return undefined;
  const towards = normalize(target.x - carry.x, target.y - carry.y);
  const x = carry.x + towards.x * AHEAD;
  const y = carry.y + towards.y * AHEAD;
  return isThere(hero, x, y) ? undefined : { action: 'frontline', x, y };
}

/** The living carry of the team that is nearest to a unit. */
function findCarry(hero: Unit, near: Unit, allies: readonly Unit[]): Unit | undefined {
  let carry: Unit | undefined;
  let leastSq = Number.POSITIVE_INFINITY;
  for (const ally of allies) {
    const distanceSq = distSq(ally.x, ally.y, near.x, near.y);
    if (ally === hero || !ally.alive || distanceSq >= leastSq || !isCarry(ally)) continue;
    carry = ally;
    leastSq = distanceSq;
  }
  return carry;
}

function isThere(hero: Unit, x: number, y: number): boolean {
  return distSq(hero.x, hero.y, x, y) <= THERE * THERE;
}
