/*
 * Finds a visible enemy ward or trap near the hero and attacks it. clearEnemyVision leaves a
 * running windup alone, lets findTarget choose the nearest suitable object, and then decides by
 * awareness, distance or luck whether the bot reacts. isWardOpen and isTrapOpen reject targets
 * that are useless or risky to approach. An active sweep, read from the bot memory, widens the
 * search and removes the element of luck.
 */
import { botMemory } from '#core/bots/awareness/bot-memory';
import { getObjectivePitCenter } from '#core/bots/awareness/places/map-queries';
import { hasOwnControlWardNear } from '#core/bots/awareness/team/team-wards';
import { isPointUnderEnemyTurretUnsafe } from '#core/bots/turrets/turret-cover';
import type { WardRound } from '#core/bots/vision/ward-round';
import { dist, distSq } from '#core/kernel/geometry';
import type { Unit } from '#core/model/unit';

const SURE_AWARENESS = 0.2;
const LUCK = 0.45;
const REACH_MARGIN = 90;

/** Destroys enemy wards and traps near the hero; returns true while it is doing so. */
export function clearEnemyVision(round: WardRound): boolean {
  const { world, hero, profile, telemetry } = round;
  const { phase, targetId } = hero.autoAttack;
  // A new command now could cancel the attack, so this branch only reports whether the windup is
  // aimed at a living ward of another team.
  if (phase === 'windup') {
    const target = targetId === null ? undefined : world.getUnit(targetId);
    return target?.kind === 'ward' && target.alive && target.team !== hero.team;
  }
  const isSweeping = world.timeSec < botMemory(hero)._sweepPatrolUntil;
  const target = findTarget(round, isSweeping);
  if (!target) return false;
  const isSure =
    profile.sweepWardAwareness >= SURE_AWARENESS ||
    isSweeping ||
    dist(hero.x, hero.y, target.x, target.y) <= hero.stats.range + REACH_MARGIN;
  // An unsure bot rolls again on each call, so it may notice a ward later that it has just
  // overlooked. The roll is skipped for sure bots.
  if (!isSure && world.rng.ai.next() >= LUCK) return false;
  // The command is not repeated for a target the hero is already attacking.
  const isOnIt =
    targetId === target.id || world.applyUnitCommand(hero, { type: 'AttackUnit', targetId: target.id }).ok;
  if (!isOnIt) return false;
  const memory = botMemory(hero);
  // Counted while the ward is down to its last health point, and the remembered id keeps later
  // calls from counting it twice.
  if (target.kind === 'ward' && target.hp <= 1 && memory._lastClearedWardId !== target.id) {
    memory._lastClearedWardId = target.id;
    telemetry?.incHero(hero.id, 'wardsCleared');
  }
  return true;
}

const RADIUS = { sweeping: 840, base: 520, byAwareness: 300, leastAwareness: 0.15 };
/** Extra walking distance for control wards. */
const CONTROL_BONUS = 140;

function findTarget(round: WardRound, isSweeping: boolean): Unit | undefined {
  const { world, hero, team, profile, visibleIds } = round;
  const awareness = Math.max(RADIUS.leastAwareness, profile.sweepWardAwareness);
  const { units } = world;
  let nearest: Unit | undefined;
  // Without a sweep, an awareness of 0.5 gives 670, and the lower limit of 0.15 gives 565. The
  // variable then holds the best distance so far.
  let least = isSweeping ? RADIUS.sweeping : Math.floor(RADIUS.base + RADIUS.byAwareness * awareness + 0.5);
  for (let i = 0; i < units.length; i++) {
    const unit = units[i]!;
    if (unit.kind !== 'ward' && !unit.summonData?.isTrap) continue;
    if (!unit.alive || !unit.selectable || unit.team === team || unit.team === 'neutral') continue;
    const distance = dist(hero.x, hero.y, unit.x, unit.y);
    // A control ward at 300 counts as 160 and beats a stealth ward at 200. The bonus also extends
    // the search radius by 140 for control wards.
    const way = unit.wardData?.kind === 'control' ? distance - CONTROL_BONUS : distance;
    if (way >= least || !visibleIds.has(unit.id)) continue;
    // Traps get the real distance, because it decides whether the hero stays clear of the trigger.
    const isOpen = unit.kind === 'ward' ? isWardOpen(round, unit) : isTrapOpen(round, unit, distance);
    if (!isOpen || isPointUnderEnemyTurretUnsafe(world, team, unit.x, unit.y)) continue;
    nearest = unit;
    least = way;
  }
  return nearest;
}

const BUSY = { skill: 0.55, pitRadiusSq: 1050 * 1050, controlRadius: 880 };
const LONELY = { skill: 0.58, missing: 2, fogRisk: 0.48, companySq: 950 * 950 };

/**
 * At contested objectives, the own control ward disables stealth wards. Wards that may be bait are not
 * approached alone.
 */
function isWardOpen(round: WardRound, { x, y, wardData }: Unit): boolean {
  const { world, team, profile, tactical, isContest } = round;
  if (wardData?.kind !== 'control') {
    // Less skilled bots skip this consideration and attack the stealth ward anyway.
    const isLeft = isContest && profile.visionControlSkill >= BUSY.skill && isAtPit(round, x, y);
    return !isLeft || !hasOwnControlWardNear(world.units, team, x, y, BUSY.controlRadius);
  }
  // All three conditions must hold: enough skill to suspect bait, at least two missing enemies,
  // and fog around the ward.
  const isRisky =
    profile.visionControlSkill >= LONELY.skill &&
    tactical.blackboard.missingEnemyCount >= LONELY.missing &&
    tactical.sampleFogRisk(x, y) >= LONELY.fogRisk;
  return !isRisky || hasCompany(round);
}

function isAtPit({ world }: WardRound, x: number, y: number): boolean {
  for (const pit of ['dragon', 'baron'] as const) {
    const center = getObjectivePitCenter(world, pit);
    if (center && distSq(center.x, center.y, x, y) <= BUSY.pitRadiusSq) return true;
  }
  return false;
}

function hasCompany({ world, hero }: WardRound): boolean {
  for (const ally of world.heroes) {
    if (ally === hero || !ally.alive || ally.team !== hero.team) continue;
    // Company is measured from the hero, not from the ward.
    if (distSq(ally.x, ally.y, hero.x, hero.y) <= LONELY.companySq) return true;
  }
  return false;
}

const TRAP = { skill: 0.5, triggerRadius: 135, rangeMargin: 95, distanceMargin: 55 };

/** Traps are only destroyed from a distance. */
function isTrapOpen({ hero, profile }: WardRound, { summonData }: Unit, distance: number): boolean {
  // With the default trigger of 135, the hero needs a range of at least 230 and must be more than
  // 190 away.
  const trigger = summonData?.trapTriggerRadius ?? TRAP.triggerRadius;
  return (
    profile.visionControlSkill >= TRAP.skill &&
    hero.stats.range >= trigger + TRAP.rangeMargin &&
    distance > trigger + TRAP.distanceMargin
  );
}
