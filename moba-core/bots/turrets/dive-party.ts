/*
 * Estimates whether a group can kill a target under a turret and survive it, and coordinates the
 * entry through a plan on the team's blackboard. The deciding hero gathers a party, tests damage
 * and endurance, and writes the plan if it has company. Other heroes read that plan on their own
 * turns to see whether they should let the tank go first.
 */
import { liveNote } from '#core/bots/awareness/team/team-notes';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import { estimateAttackDamageWindow } from '#core/bots/fight/damage-window';
import { isGoingHome } from '#core/bots/fight/trade';
import { type DiveSite, turretDamageFactor } from '#core/bots/turrets/dive-site';
import { getShieldTotal } from '#core/combat/heals-and-shields';
import { dist, distSq } from '#core/kernel/geometry';
import type { AiTelemetry } from '#core/match-facts/ai-telemetry';
import type { Unit } from '#core/model/unit';

/** Who takes part in a dive, who takes the turret's shots, and whether the kill is worth it. */

const PLAN_SEC = 6;
/**
 * Waiting ends long before the plan itself expires, so a hesitant tank cannot hold up the others.
 */
const TANK_FIRST_SEC = 1.2;
const PATIENT_SKILL = 0.65;
const TANK_RADIUS = 260;

/** Whether the team's plan lets another hero enter first. Weak bots do not wait. */
export function isTankStillToGo({ world, hero, turret, profile, tactical, heroReach }: DiveSite): boolean {
  const plan = liveNote(tactical.blackboard.divePlan, world.timeSec);
  if (!plan || plan.turretId !== turret.id || plan.primaryTankId === hero.id) return false;
  if (profile.diveSkill < PATIENT_SKILL || world.timeSec - plan.createdAt >= TANK_FIRST_SEC) return false;
  // Once the turret shoots at the tank, the others may enter.
  if (turret.turretData?.currentTargetId === plan.primaryTankId) return false;
  const tank = world.getUnit(plan.primaryTankId);
  if (!tank?.alive || healthRatio(tank) <= 0.55) return false;
  // A tank too far away is not waited for. The asking hero's own reach serves as the measure here.
  return dist(tank.x, tank.y, turret.x, turret.y) <= heroReach + TANK_RADIUS;
}

interface DiveParty {
  members: Unit[];
  /** The hero who can take the most turret shots. */
  tank: Unit;
  /** Number of shots that the tank survives. */
  endurance: number;
  damage: number;
}

const WEAK_DIVER = 0.4;

/** If several heroes dive, also stores the plan for the others. */
export function isDiveWorthIt(site: DiveSite, telemetry: AiTelemetry | undefined): boolean {
  const { hero, target, profile, hasCover } = site;
  const party = gatherParty(site);
  // Weak divers skip the checks below and never announce a plan.
  if (profile.diveSkill < WEAK_DIVER) {
    return healthRatio(target) < 0.18 && healthRatio(hero) > 0.72 && hasCover && party.endurance >= 3.2;
  }
  if (!canKill(site, party) || !canEndure(site, party)) return false;
  if (party.members.length >= 2) announceDive(site, party, telemetry);
  return true;
}

const PARTY_RADIUS_SQ = 820 * 820;
const ALLY_SHARE = 0.78;
/**
 * Reused to avoid an allocation per estimate; its content is valid only until the next call.
 */
const justTarget: Unit[] = [];

function gatherParty({
  world,
  hero,
  target,
  allies,
  profile,
  tactical,
  turret,
  threat,
}: DiveSite): DiveParty {
  justTarget[0] = target;
  const members = [hero];
  let tank = hero;
  let damage = estimateAttackDamageWindow(world, hero, target, allies, justTarget, profile, tactical);
  for (const ally of allies) {
    // `allies` may contain the hero, who is already counted. The radius is measured from the
    // target, not the turret.
    if (ally === hero || !ally.alive || distSq(ally.x, ally.y, target.x, target.y) > PARTY_RADIUS_SQ)
      continue;
    members.push(ally);
    damage +=
      ALLY_SHARE * estimateAttackDamageWindow(world, ally, target, allies, justTarget, profile, tactical);
    if (rateTank(ally) > rateTank(tank)) tank = ally;
  }
  const shot = Math.max(threat.nextHeroShotDmg, 1.4 * turret.stats.ad) * turretDamageFactor(turret, tank);
  // A turret with 200 attack damage gives at least 280 per shot; a tank with 100 armor and no
  // penetration against it takes 140, so 700 health lasts 5 shots. The floor of 125 keeps high
  // armor from promising endless endurance.
  const endurance = (tank.hp + getShieldTotal(tank)) / Math.max(125, shot);
  return { members, tank, endurance, damage };
}

function rateTank(hero: Unit): number {
  return hero.hp + getShieldTotal(hero) + 4 * hero.stats.armor;
}

function canKill({ world, hero, target, profile, tactical, hasCover }: DiveSite, party: DiveParty): boolean {
  const { diveSkill } = profile;
  const targetHealth = healthRatio(target);
  const isRecalling = isGoingHome(target);
  let killLine = isRecalling ? 0.3 : 0.25;
  // Replaces the solo limit instead of adding to it. With the bonus below, a party may dive at up
  // to 54% health.
  if (party.members.length >= 2) killLine = 0.46;
  if (diveSkill >= 0.55 && tactical.isEnemyFlashOnCd(target.id, world.timeSec)) killLine += 0.08;
  if (targetHealth > killLine || (!hasCover && targetHealth > 0.15)) return false;
  // Below level 5 even a party dives only with cover, at a target on its way home with 25% health
  // or less.
  if (hero.level < 5 && !(isRecalling && targetHealth <= 0.25 && hasCover)) return false;
  // Better divers need less surplus: at skill 0.5 a target with 500 health and shield requires 540
  // damage, at skill 1 only 510.
  return party.damage >= (target.hp + getShieldTotal(target)) * (1.14 - 0.12 * diveSkill);
}

function canEndure({ hero, target, profile }: DiveSite, { members, endurance }: DiveParty): boolean {
  const health = healthRatio(hero);
  const isAlone = members.length === 1;
  // A cautious hero on a kill streak would risk it for a target that keeps dying, so the demands
  // rise.
  const risksShutdown =
    isAlone && hero.killStreak >= 4 && target.deathStreak >= 3 && profile.retreatCaution >= 0.6;
  if (risksShutdown) return endurance >= 4.3 && health >= 0.74;
  if (endurance < (isAlone && !isGoingHome(target) ? 3.6 : 2.8)) return false;
  return health >= 0.62 || (healthRatio(target) < 0.15 && health >= 0.45);
}

function announceDive(
  { world, hero, target, turret, tactical }: DiveSite,
  { members, tank }: DiveParty,
  telemetry: AiTelemetry | undefined,
): void {
  const now = world.timeSec;
  const { blackboard } = tactical;
  // Keeping the running plan preserves `createdAt`; renewing it would restart the wait for the
  // tank and count the dive again.
  if (liveNote(blackboard.divePlan, now)?.targetHeroId === target.id) return;
  blackboard.divePlan = {
    turretId: turret.id,
    targetHeroId: target.id,
    primaryTankId: tank.id,
    participants: members.map(({ id }) => id),
    createdAt: now,
    expiresAt: now + PLAN_SEC,
  };
  telemetry?.incHero(hero.id, 'coordinatedDives');
}
