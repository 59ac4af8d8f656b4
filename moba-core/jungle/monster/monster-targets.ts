import type { MonsterRules } from '#core/jungle/monster/monster-rules';
import { distanceToCamp, edgeDistance, type MonsterTick } from '#core/jungle/monster/monster-tick';
import { dist } from '#core/kernel/geometry';
import { CC_FLAGS, isTargetable } from '#core/model/crowd-control';
import type { MonsterData } from '#core/model/monsters';
import type { Unit } from '#core/model/unit';

// How monsters choose targets. They never attack on sight, only after being hit.

/** A monster sees units in a bush only within this distance, or if they hurt it a moment ago. */
const BUSH_SIGHT = 140;
const BUSH_MEMORY_SEC = 2.5;

/** Distance beyond the leash at which a target is always lost. */
const LOST_BEYOND_LEASH = 650;
/**
 * Targets slightly beyond attack range still count as within reach. The monster leaves such a target only
 * for one that is clearly closer.
 */
const AT_HAND_SLACK = 45;
const CLEARLY_CLOSER = 40;
/** Attackers are preferred over other units, unless those are much closer. */
const THREAT_AT_HAND_SLACK = 60;
const THREAT_PREFERENCE = 120;

/** Target conditions shared by camp and epic monsters. */
export function isVisibleToMonster(monster: Unit, data: MonsterData, candidate: Unit, now: number): boolean {
  const { ccMask, bushId } = candidate;
  if (!isTargetable(candidate)) return false;
  if ((ccMask & CC_FLAGS.stealth) !== 0 && (ccMask & CC_FLAGS.true_sight) === 0) return false;
  if (bushId <= 0 || bushId === monster.bushId) return true;
  if (edgeDistance(monster, candidate) <= BUSH_SIGHT) return true;
  const isKnown = candidate.id === data.lastAttackerId || threatOf(data, candidate.id) > 0;
  return isKnown && now - data.lastDamagedByHeroAt <= BUSH_MEMORY_SEC;
}

export function threatOf(data: MonsterData, unitId: number): number {
  return data.threatTable?.get(unitId) ?? 0;
}

export function addThreat(data: MonsterData, unitId: number, amount: number): void {
  data.threatTable ??= new Map();
  data.threatTable.set(unitId, threatOf(data, unitId) + amount);
}

/** Whether the monster should leave its still valid target for this attacker. */
export function isBetterTarget(monster: Unit, target: Unit, rival: Unit): boolean {
  const distance = edgeDistance(monster, target);
  if (distance <= monster.stats.range + AT_HAND_SLACK) return false;
  return edgeDistance(monster, rival) + CLEARLY_CLOSER < distance;
}

/**
 * Keeps, changes or clears the monster's target and returns the one for this tick. Goes through all units
 * once; allocates nothing.
 */
export function chooseTarget(
  monster: Unit,
  data: MonsterData,
  tick: MonsterTick,
  rules: MonsterRules,
): Unit | null {
  const { leashRadius, campX = data.spawnX, campY = data.spawnY } = data;
  const reach = leashRadius + rules.reachBeyondLeash(monster);
  const current = data.aggroTargetId === null ? undefined : tick.getUnit(data.aggroTargetId);
  const holds =
    current !== undefined &&
    rules.isValidTarget(monster, data, current, tick) &&
    distanceToCamp(data, current) <= reach &&
    dist(monster.x, monster.y, current.x, current.y) <= leashRadius + LOST_BEYOND_LEASH;

  let threat: Unit | null = null;
  let threatDistance = Number.POSITIVE_INFINITY;
  let nearest: Unit | null = null;
  let nearestDistance = Number.POSITIVE_INFINITY;
  const { units } = tick;
  for (let i = 0; i < units.length; i++) {
    const unit = units[i]!;
    if (!rules.isPrey(unit)) continue;
    const dx = unit.x - campX;
    const dy = unit.y - campY;
    const fromCampSq = dx * dx + dy * dy;
    if (fromCampSq > reach * reach) continue;
    const isInside = fromCampSq <= leashRadius * leashRadius;
    const hurtIt = threatOf(data, unit.id) > 0;
    if (!(isInside || hurtIt) || !rules.isValidTarget(monster, data, unit, tick)) continue;
    const distance = edgeDistance(monster, unit);
    if (hurtIt && distance < threatDistance) {
      threat = unit;
      threatDistance = distance;
    }
    if (isInside && distance < nearestDistance) {
      nearest = unit;
      nearestDistance = distance;
    }
  }

  if (holds) {
    const goesFirst =
      threatDistance <= monster.stats.range + THREAT_AT_HAND_SLACK ||
      threatDistance <= nearestDistance + THREAT_PREFERENCE;
    const rival = threat && goesFirst ? threat : nearest;
    if (!rival || rival === current) return current;
    const isOutside = distanceToCamp(data, current) > leashRadius;
    const takesOver = isOutside
      ? edgeDistance(monster, rival) + CLEARLY_CLOSER < edgeDistance(monster, current)
      : isBetterTarget(monster, current, rival);
    if (!takesOver) return current;
    return switchTarget(monster, data, rival, tick, rules);
  }
  const next = threat ?? nearest;
  if (!next) {
    monster.autoAttack.targetId = null;
    return null;
  }
  return next.id === data.aggroTargetId ? next : switchTarget(monster, data, next, tick, rules);
}

function switchTarget(
  monster: Unit,
  data: MonsterData,
  target: Unit,
  tick: MonsterTick,
  rules: MonsterRules,
): Unit {
  data.aggroTargetId = target.id;
  rules.onTargetSwitch(monster, data, tick);
  return target;
}
