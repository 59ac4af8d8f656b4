/*
 * Decides whether a bot dives, pokes or backs off when its target is near an enemy turret. A
 * survey of the site comes first, then the danger to the hero, then the target's position, and
 * last the worth of a dive. Commit and abort times in the bot's memory carry the result over to
 * later turns. Every answer that keeps the hero out includes an escape point, computed from the
 * turret list that the survey has just filled.
 */
import type { BotWorld } from '#core/bots/agent/bot-world';
import { botMemory } from '#core/bots/awareness/bot-memory';
import type { TacticalMap } from '#core/bots/awareness/team/tactical-map';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import { isGoingHome } from '#core/bots/fight/trade';
import { findTurretEscapePoint } from '#core/bots/movement/safe-points';
import { isDiveWorthIt, isTankStillToGo } from '#core/bots/turrets/dive-party';
import {
  type DiveSite,
  surveyDiveSite,
  TARGET_MARGIN,
  threateningTurrets,
} from '#core/bots/turrets/dive-site';
import { isInAttackRange } from '#core/combat/auto-attacks';
import { getShieldTotal } from '#core/combat/heals-and-shields';
import { dist, distSq } from '#core/kernel/geometry';
import { turretReach } from '#core/lanes/structures/turret-reach';
import { isTurretPokeWindow } from '#core/lanes/structures/turret-threat';
import type { AiTelemetry } from '#core/match-facts/ai-telemetry';
import type { PlayTeam, Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';

/** What to do about a target near an enemy turret. */
export interface TowerDiveDecision {
  decision: 'dive_commit' | 'abort' | 'no_tower' | 'poke_outside_tower' | 'step_out_reset_aggro';
  /** Absent with "no_tower". */
  turret?: Unit;
  /** A point outside the turret's range; present unless the hero dives. */
  escapePos?: Vec2;
}

const COMMIT_SEC = 1.4;
const NO_DIVE_SEC = 4;

export function evaluateTowerDive(
  world: BotWorld,
  hero: Unit,
  target: Unit,
  allies: readonly Unit[],
  profile: BotDifficultyProfile,
  tactical: TacticalMap,
  telemetry?: AiTelemetry,
): TowerDiveDecision {
  // Has to run before `stayOut`, which reads the `threateningTurrets` refilled by this call.
  const site = surveyDiveSite(world, hero, target, allies, profile, tactical);
  if (!site) return { decision: 'no_tower' };
  const now = world.timeSec;
  const memory = botMemory(hero);
  const { turret } = site;
  // Checked before the abort timer, so a hero still in danger extends its ban on diving.
  if ((site.isShotAt || site.isExposed) && mustStepOut(site)) {
    memory._diveAbortUntil = now + NO_DIVE_SEC;
    memory._diveCommitUntil = 0;
    countEscape(hero, now, telemetry);
    return stayOut(site, 'step_out_reset_aggro');
  }
  if (now < memory._diveAbortUntil) return stayOut(site, 'abort');
  const targetReach = turretReach(turret, target.radius) + TARGET_MARGIN;
  // The survey also reports a turret that only the hero is close to. Such a target can be fought
  // normally.
  if (distSq(target.x, target.y, turret.x, turret.y) > targetReach * targetReach) {
    return { decision: 'no_tower' };
  }
  if (canPoke(site) || isTankStillToGo(site)) return stayOut(site, 'poke_outside_tower');
  const isCalledBack = world.ai.isDiveSuppressedByHumanRetreat(hero.team as PlayTeam, now);
  if (isCalledBack) memory._diveCommitUntil = 0;
  // `isDiveWorthIt` may publish a team plan, so it is asked only after everything else has allowed
  // the dive.
  if (isCalledBack || !isDiveWorthIt(site, telemetry)) return stayOut(site, 'abort');
  memory._diveCommitUntil = now + COMMIT_SEC;
  return { decision: 'dive_commit', turret };
}

function stayOut(site: DiveSite, decision: TowerDiveDecision['decision']): TowerDiveDecision {
  const { world, hero, turret, tactical } = site;
  // The list is empty if only the target is near the turret and the hero is still well outside.
  const turrets = threateningTurrets.length > 0 ? threateningTurrets : [turret];
  const escapePos = findTurretEscapePoint(world, hero.team as PlayTeam, hero, turrets, tactical);
  return { decision, turret, escapePos };
}

const COUNT_SEC = 1.5;

function countEscape(hero: Unit, now: number, telemetry: AiTelemetry | undefined): void {
  const memory = botMemory(hero);
  // A hero stepping out over several turns counts as one escape per interval.
  if (now - memory._lastTurretEscStatAt <= COUNT_SEC) return;
  memory._lastTurretEscStatAt = now;
  telemetry?.incHero(hero.id, 'turretAggroEscapes');
}

// ---------------------------------------------------------------- under attack by the turret

const LEAST_HEALTH = 0.45;
const LEAST_SHOT = 100;

/** A hero attacked by a turret stays only for a nearly certain kill. */
function mustStepOut(site: DiveSite): boolean {
  const { hero, target, turret, threat, armorFactor } = site;
  const { consecutiveHeroId, consecutiveHeroHits = 1 } = turret.turretData ?? {};
  // Hits in a row on another hero say nothing about this one, so its count starts at 1.
  const hits = consecutiveHeroId === hero.id ? consecutiveHeroHits : 1;
  const nextShot = Math.max(LEAST_SHOT, threat.nextHeroShotDmg * armorFactor);
  // A next shot of 150 after armor requires more than 217.5 health and shield.
  const canTank = hero.hp + getShieldTotal(hero) > 1.45 * nextShot;
  const health = healthRatio(hero);
  if (!canTank || health < LEAST_HEALTH) return true;
  // From the second hit on, staying takes 72% health and no ally fit to take over the shots.
  if (hits >= 2 && (health < 0.72 || hasHealthyAllyInReach(site))) return true;

  const canFinish = target.hp <= 1.15 * hero.stats.ad && isInAttackRange(hero, target, 30);
  // Requires that the hero is not exposed; an exposed one stays only if `canFinish` holds.
  const isNearlyDead =
    healthRatio(target) <= 0.25 && hero.level >= 5 && health >= 0.52 && hits <= 1 && !site.isExposed;
  return !canFinish && !isNearlyDead;
}

/** Whether an ally could take the turret's shots instead. */
function hasHealthyAllyInReach({ hero, turret, allies }: DiveSite): boolean {
  return allies.some(
    (ally) =>
      ally !== hero &&
      ally.alive &&
      healthRatio(ally) >= 0.55 &&
      dist(ally.x, ally.y, turret.x, turret.y) <= turretReach(turret, ally.radius) + 80,
  );
}

// ---------------------------------------------------------------- attacking from outside

const OUTSIDE_MARGIN = 22;
const RANGED = 450;
const SKILL_REACH = 680;

/** Whether the target can be attacked without entering the turret's range. */
function canPoke({ hero, target, turret, threat, heroDistance, heroReach }: DiveSite): boolean {
  if (heroDistance <= heroReach + OUTSIDE_MARGIN) return false;
  const { range } = hero.stats;
  if (range >= RANGED && isInAttackRange(hero, target) && isTurretPokeWindow(threat)) return true;
  // A target going home may be poked without a poke window. With a reach of 800 and a range of
  // 550, it must be at least 120 from the turret's centre, so that it can be hit from the edge.
  return (
    isGoingHome(target) &&
    healthRatio(hero) >= 0.35 &&
    (range >= RANGED || hasReadySkill(hero)) &&
    dist(target.x, target.y, turret.x, turret.y) >= heroReach - Math.max(range, SKILL_REACH)
  );
}

function hasReadySkill({ skills }: Unit): boolean {
  if (!skills) return false;
  const { Q, W, E } = skills;
  // A skill counts as ready slightly early, but only if it has been learned.
  return [Q, W, E].some(({ rank, cooldownRemaining }) => rank > 0 && cooldownRemaining <= 0.1);
}
