/*
 * Spends Flash to finish a weak enemy that stands slightly too far away. Basic refusals run first,
 * then the reasons to save Flash, then a random draw, and only then are up to three landing points
 * tried. The attack order follows the accepted cast in the same call.
 */
import type { BotSeat } from '#core/bots/agent/bot-seat';
import type { BotWorld } from '#core/bots/agent/bot-world';
import { countWithin } from '#core/bots/awareness/enemies/heroes-around';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import { issueAttackUnitIfNeeded } from '#core/bots/fight/attack-order';
import { isPrizedTarget } from '#core/bots/fight/hero-kinds';
import { isAtBorder } from '#core/bots/movement/safe-points';
import { findPitCamp } from '#core/bots/objectives/objective-timers';
import { castFlash, FLASH_RANGE } from '#core/bots/spells/flash';
import { flashSlot } from '#core/bots/spells/loadout-slots';
import { isPointUnderUnsafeEnemyTurret } from '#core/bots/turrets/turret-cover';
import { hasSmite } from '#core/content/items/shop';
import { atan2, cos, sin } from '#core/kernel/deterministic-math';
import { dist, distSq, isWithin } from '#core/kernel/geometry';
import { canFlash } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

const LEAST_SKILL = 0.35;
const LEAST_HEALTH = 0.36;
const TURNS = [0, 0.38, -0.38];

/**
 * Uses Flash to reach an enemy that is nearly dead and just out of range, and attacks it; returns whether
 * it was used.
 */
export function tryOffensiveKillFlash(
  world: BotWorld,
  seat: BotSeat,
  hero: Unit,
  tier: BotDifficultyProfile,
  takeover: boolean,
  target: Unit,
  allies: readonly Unit[],
  visibleEnemies: readonly Unit[],
): boolean {
  const { teamfightSkill } = tier;
  if (!hero.spells || hero.team === 'neutral' || !canFlash(hero)) return false;
  if (teamfightSkill < LEAST_SKILL && !takeover) return false;
  const slot = flashSlot(hero);
  if (slot < 0 || healthRatio(hero) < LEAST_HEALTH) return false;
  const reach = hero.stats.range + hero.radius + target.radius;
  const distance = dist(hero.x, hero.y, target.x, target.y);
  // Flash is meant for the gap: with a reach of 250 the target must be more than 315 and at most
  // 630 away.
  if (distance <= reach + 65 || distance > reach + 380 || !isNearlyDead(hero, target)) return false;
  if (isNeededAtObjective(world, hero, tier, target)) return false;
  if (isOutnumbered(hero, target, allies, visibleEnemies)) return false;
  // Skill 0.5 gives 0.2 + 0.39 = 59%; takeover bots have a flat 50%.
  const chance = takeover ? 0.5 : Math.min(0.95, 0.2 + 0.78 * teamfightSkill);
  if (world.rng.ai.next() >= chance) return false;

  const towards = atan2(target.y - hero.y, target.x - hero.x);
  // With 100 ad the target may have at most 135 hp for the hero to land under an enemy turret, and
  // takeover bots do not get this exception.
  const mayRiskTurret = !takeover && target.hp <= 1.35 * hero.stats.ad && healthRatio(hero) >= 0.58;
  // Straight ahead first, then about 22 degrees to either side, in case the direct point is at the
  // border, out of reach or under a turret.
  for (const turn of TURNS) {
    const x = hero.x + FLASH_RANGE * cos(towards + turn);
    const y = hero.y + FLASH_RANGE * sin(towards + turn);
    if (isAtBorder(world, { x, y })) continue;
    if (dist(x, y, target.x, target.y) > reach + 15) continue;
    if (!mayRiskTurret && isPointUnderUnsafeEnemyTurret(world, seat.team, x, y, hero.radius)) continue;
    if (!castFlash(world, hero, slot, { x, y })) continue;
    issueAttackUnitIfNeeded(world, hero, target.id);
    return true;
  }
  return false;
}

function isNearlyDead({ stats, level }: Unit, target: Unit): boolean {
  // With 100 ad at level 10 the limit is max(245, 350) = 350 hp. The target must also be at 28%
  // health or less, which keeps out heroes with a small but full health pool.
  return target.hp <= Math.max(1.9 * stats.ad + 55, 130 + 22 * level) && healthRatio(target) <= 0.28;
}

const OBJECTIVES_FROM_SEC = 255;
const OBJECTIVE_SEC = 45;
const OBJECTIVE_RADIUS_SQ = 2200 * 2200;

/** Whether Flash should be saved for a distant epic monster. */
function isNeededAtObjective(
  world: World,
  hero: Unit,
  { objectiveSetupSkill }: BotDifficultyProfile,
  target: Unit,
): boolean {
  const { timeSec, map } = world;
  if (objectiveSetupSkill < 0.5 || timeSec < OBJECTIVES_FROM_SEC) return false;
  if (hasSmite(target) || isPrizedTarget(target)) return false;
  return map.pits.some(({ id, center }) => {
    const camp = findPitCamp(world, id);
    // An unknown camp or respawn time gives a wait of 0, which is not due; a living camp is due
    // regardless.
    const wait = (camp?.respawnAt ?? timeSec) - timeSec;
    const isDue = camp?.alive || (wait > 0 && wait <= OBJECTIVE_SEC);
    return isDue && distSq(hero.x, hero.y, center.x, center.y) > OBJECTIVE_RADIUS_SQ;
  });
}

function isOutnumbered(
  hero: Unit,
  target: Unit,
  allies: readonly Unit[],
  visibleEnemies: readonly Unit[],
): boolean {
  // Starts at 1 for the hero itself. Alone against two enemies around the target, 2 > 1 refuses;
  // with one ally there it is even and allowed.
  let friends = 1;
  for (const ally of allies) if (ally !== hero && ally.alive && isWithin(ally, target, 1100)) friends++;
  return countWithin(visibleEnemies, target, 950) > friends;
}
