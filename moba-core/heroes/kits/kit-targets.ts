import { dist } from '#core/kernel/geometry';
import { CC_MASK_BLOCKS_DASH, isOutOfPlay, isTargetable } from '#core/model/crowd-control';
import type { SkillCommitContext } from '#core/model/hero-definition';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

// Which units the skills of heroes may target.

/** Whether the caster may target the unit as an enemy; neutral monsters count as enemies of everyone. */
export function isHostileTargetable(caster: Unit, unit: Unit): boolean {
  return (
    isTargetable(unit) &&
    unit.id !== caster.id &&
    unit.team !== caster.team &&
    unit.kind !== 'ward' &&
    unit.kind !== 'flag'
  );
}

export function isValidEnemyHeroTarget(caster: Unit, unit: Unit): boolean {
  return unit.kind === 'hero' && isHostileTargetable(caster, unit);
}

export function isValidSkillTarget(caster: Unit, unit: Unit, allowStructures = false): boolean {
  if (!isHostileTargetable(caster, unit)) return false;
  switch (unit.kind) {
    case 'turret':
    case 'inhibitor':
    case 'nexus':
      return allowStructures;
    case 'hero':
    case 'minion':
    case 'monster':
    case 'summon':
      return true;
    default:
      return false;
  }
}

export function isValidAllyHero(caster: Unit, unit: Unit, includeSelf = true): boolean {
  return (
    unit.alive &&
    unit.kind === 'hero' &&
    unit.team === caster.team &&
    (includeSelf || unit.id !== caster.id) &&
    !isOutOfPlay(unit)
  );
}

/**
 * Whether crowd control prevents the unit from dashing. New dash orders are refused; a dash skill that is
 * already in its windup takes effect without moving the hero.
 */
export function isHeldInPlace(unit: Unit): boolean {
  return (unit.ccMask & CC_MASK_BLOCKS_DASH) !== 0;
}

/** The unit at which a skill was aimed. */
export function aimedUnit({ world, targetId }: SkillCommitContext): Unit | undefined {
  return targetId === undefined ? undefined : world.getUnit(targetId);
}

/** The other hero of the team within range with the lowest `rate`; the first one in a tie. */
export function findAllyNear(
  world: World,
  hero: Unit,
  { range, rate }: { range: number; rate: (ally: Unit) => number },
): Unit | undefined {
  let best: Unit | undefined;
  let lowest = Number.POSITIVE_INFINITY;
  for (const ally of world.getHeroes()) {
    if (!isValidAllyHero(hero, ally, false) || dist(hero.x, hero.y, ally.x, ally.y) > range) continue;
    const rating = rate(ally);
    if (rating >= lowest) continue;
    best = ally;
    lowest = rating;
  }
  return best;
}
