/*
 * Chooses the enemy that a bot should gank, if there is one. It goes through the lanes, takes the
 * candidates that the gates allow, gives each a score in points and keeps the best. That score
 * must then reach a minimum that falls with the bot's skill and rises with the work it would leave
 * behind. The result also says whether the attack may go on under the turret.
 */
import { botMemory } from '#core/bots/awareness/bot-memory';
import { LANES, type LaneWaveState } from '#core/bots/awareness/lanes/lane-waves';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import { hasVisibleCampNear } from '#core/bots/jungle/jungle-camps';
import { gankRadius, isCrashing, listGankTargets } from '#core/bots/roam/gank-gates';
import type { BotActionContext } from '#core/bots/turn/bot-contexts';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import { clamp, dist } from '#core/kernel/geometry';
import type { LaneId } from '#core/model/basics';
import type { Unit } from '#core/model/unit';

export interface GankChoice {
  target: Unit;
  lane: LaneId;
  /** Whether the attack may continue under the enemy's turret. */
  isDive: boolean;
  score: number;
}

const FREE_RADIUS = 4800;
const FREE_OF_CAMPS = 2600;
const FREEDOM = 8;

/** The enemy most vulnerable to a surprise attack; undefined if none is worth leaving the current work. */
export function pickGankTarget(context: BotActionContext): GankChoice | undefined {
  const { world, hero, team, role, lane, tactical } = context;
  // Only a jungler can be free. It then looks 4800 far instead of 4300 and accepts a score 8
  // points lower.
  const isFree = role === 'jungle' && !hasVisibleCampNear(world, team, hero.x, hero.y, FREE_OF_CAMPS);
  const radius = isFree ? FREE_RADIUS : gankRadius(role);
  let best: GankChoice | undefined;
  for (const targetLane of LANES) {
    // The list is refilled by the next call, so each lane's targets have to be rated before the
    // next lane is asked for.
    for (const target of listGankTargets(world, hero, role, lane, tactical, targetLane, radius)) {
      const choice = rateTarget(context, target, targetLane);
      // On equal scores the target found first stays.
      if (!best || choice.score > best.score) best = choice;
    }
  }
  if (!best || isTiedToWave(context)) return undefined;
  return best.score >= leastScore(context) - (isFree ? FREEDOM : 0) ? best : undefined;
}

/** A laner does not leave a large enemy wave to its own turret. */
function isTiedToWave({ role, tactical }: BotActionContext): boolean {
  // The role doubles as the lane id below, which works only for these two roles.
  if (role !== 'mid' && role !== 'top') return false;
  const { enemyMinions, pushDepth } = tactical.getWave(role);
  return enemyMinions >= 4 && pushDepth <= 0.05;
}

/**
 * Each pair holds the extra points required and the radius in which a visible camp counts as work;
 * the first pair applies before 480 seconds.
 */
const FARMING = { discipline: 0.55, untilSec: 480, early: [16, 1750], later: [12, 1250] } as const;

function leastScore({ world, hero, team, role, tier }: BotActionContext): number {
  // Rounds to the nearest whole number: a skill of 0 requires 44 points, 0.6 requires 32 and 1
  // requires 24.
  const least = Math.floor(44 - 20 * tier.gankSkill + 0.5);
  if (role !== 'jungle') {
    return least + (getBotHeroProfile(hero.heroId ?? '').archetype === 'mage' ? 14 : 8);
  }
  const [extra, radius] = world.timeSec < FARMING.untilSec ? FARMING.early : FARMING.later;
  const isFarming =
    tier.economyDiscipline >= FARMING.discipline && hasVisibleCampNear(world, team, hero.x, hero.y, radius);
  return isFarming ? least + extra : least;
}

// ---------------------------------------------------------------- scores

const DIVE = { targetHealth: 0.65, health: 0.6 };

/**
 * Adds up the reasons for and against one target. The sum has no fixed bounds and can be negative;
 * it has meaning only beside other scores and leastScore.
 */
function rateTarget(context: BotActionContext, target: Unit, lane: LaneId): GankChoice {
  const { world, hero, role, tactical } = context;
  const now = world.timeSec;
  const wave = tactical.getWave(lane);
  const health = healthRatio(target);
  const progress = tactical.computeLaneProgress(world, lane, target.x, target.y);
  const distance = dist(hero.x, hero.y, target.x, target.y);
  const hasFlash = !tactical.isEnemyFlashOnCd(target.id, now);
  const help = countHelp(context, target);
  const isSieged = isCrashing(wave);
  const isDive =
    isSieged && help.hasCompany && health < DIVE.targetHealth && healthRatio(hero) >= DIVE.health;

  // The first term grows as progress falls: nothing from 0.18 up, all 42 points from -0.32 down.
  // At progress -0.07 and half health the two terms give 21 + 17 = 38.
  let score = 42 * clamp((0.18 - progress) / 0.5, 0, 1) + 34 * (1 - health) + help.score;
  if (!hasFlash) score += 20;
  // Comes on top of the 20 above, so returning to the same victim while its flash is down is worth
  // 38 points to a jungler.
  if (!hasFlash && role === 'jungle' && botMemory(hero)._lastGankedHeroId === target.id) score += 18;
  if (isDive) score += 24;
  else if (isSieged) score += 14;
  score += counterGankBonus(context, lane, wave);
  score -= 22 * Math.max(0, tactical.sampleDanger(target.x, target.y) - 0.85);
  // At a low level, a big enemy wave hurts in the fight: five minions cost 9 points, six cost
  // 13.5.
  if (hero.level <= 4 && wave.enemyMinions >= 5) score -= 4.5 * (wave.enemyMinions - 3);
  // Free up to 2800, then one point per 140: a target 4200 away loses 10.
  score -= Math.max(0, (distance - 2800) / 140);
  return { target, lane, isDive, score };
}

const COMPANY = { health: 0.3, range: 1700 };
const CONTROL_RANGE = 1600;
const PERSON_RANGE = 1900;
const BATTLE = { health: 0.82, range: 1250, hitSec: 3.5 };

/** Score for allies near the target. */
function countHelp({ world, hero, allies, humanAllyIds }: BotActionContext, { x, y }: Unit) {
  let hasCompany = false;
  let hasControl = false;
  let hasPerson = false;
  let isFighting = false;
  for (const ally of allies) {
    if (ally === hero || !ally.alive) continue;
    const distance = dist(ally.x, ally.y, x, y);
    const health = healthRatio(ally);
    const isHit = world.timeSec - ally.lastHeroDamageTakenAt <= BATTLE.hitSec;
    // The flags only ever switch on, so a second ally of the same kind adds nothing. The score
    // thus ranges from -8 with nobody near to 64, and hasCompany is also a condition for a dive.
    hasCompany ||= distance <= COMPANY.range && health > COMPANY.health;
    hasControl ||= distance <= CONTROL_RANGE && getBotHeroProfile(ally.heroId ?? '').hasHardCc;
    hasPerson ||= distance <= PERSON_RANGE && humanAllyIds.has(ally.id);
    isFighting ||= distance <= BATTLE.range && (isHit || health < BATTLE.health);
  }
  const score = (hasCompany ? 12 : -8) + (hasControl ? 14 : 0) + (hasPerson ? 18 : 0) + (isFighting ? 20 : 0);
  return { hasCompany, score };
}

const COUNTER = { gankSkill: 0.45, push: 0.08, seenSec: 14, risk: 0.45 };

/** Score for lanes that the enemy jungler is about to attack, so that the fight becomes two against two. */
function counterGankBonus(
  { world, tier, tactical }: BotActionContext,
  lane: LaneId,
  { pushDepth }: LaneWaveState,
): number {
  // Needs a lane that is pushed forward at least a little, as well as a skilled bot.
  if (tier.gankSkill < COUNTER.gankSkill || pushDepth < COUNTER.push) return 0;
  const { enemyJunglerSighting: sighting, fogBelief } = tactical.blackboard;
  // A fresh sighting in this lane outweighs the estimate from the fog, and the two are not added.
  // A sighting that is too old or in another lane leaves the decision to the estimate.
  if (sighting?.side === lane && world.timeSec - sighting.seenAt <= COUNTER.seenSec) return 26;
  return fogBelief.laneGankRisk[lane] >= COUNTER.risk ? 20 : 0;
}
