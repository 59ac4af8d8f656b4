/*
 * Turns a chosen skill and aim into a cast command, after checking that a mobility skill does not
 * carry the hero into turret range. The point, unit and direction variants share this check and
 * report whether the world accepted the command. The check passes early for committed dives and
 * likely kills, and otherwise has to hold for every living enemy turret near the landing point. An
 * accepted directional shot is also passed to the tactical map of the hero's team, together with
 * the hero it was aimed at.
 */
import type { BotWorld } from '#core/bots/agent/bot-world';
import { botMemory } from '#core/bots/awareness/bot-memory';
import { atan2 } from '#core/kernel/deterministic-math';
import { dist, distSq, normalize } from '#core/kernel/geometry';
import { turretReach } from '#core/lanes/structures/turret-reach';
import { hasMinionCoverAtTurret } from '#core/lanes/structures/turret-threat';
import type { SkillKey } from '#core/model/basics';
import type { SkillSlotState, Unit } from '#core/model/unit';
import { SkillSlotIndex } from '#core/model/unit-command';
import type { World } from '#core/model/world-api';

/** Casts that do not move the hero under an enemy turret. Each returns whether the cast was accepted. */

/** Whether the skill's own conditions allow this target. */
export function skillCanCastOn(world: World, hero: Unit, skill: SkillSlotState, target: Unit): boolean {
  const { def, rank } = skill;
  if (!def.canCast) return true;
  const { targetType } = def;
  // Skills cast on the spot get no position and use the direction the hero faces; the others get
  // the target's position and the angle towards it. An id is passed just for skills aimed at a
  // unit.
  const isOnSpot = targetType === 'self' || targetType === 'none';
  const isAtUnit = targetType === 'enemyUnit' || targetType === 'allyUnit' || targetType === 'anyUnit';
  return def.canCast({
    world,
    caster: hero,
    skill,
    def,
    rank,
    targetId: isAtUnit ? target.id : undefined,
    targetPos: isOnSpot ? undefined : { x: target.x, y: target.y },
    angle: isOnSpot ? hero.facing : atan2(target.y - hero.y, target.x - hero.x),
  });
}

/**
 * Added to the turret's reach, so that landing just outside its range is still treated as inside.
 */
const TURRET_MARGIN = 40;
/** A cast that ends at least this much farther from the turret counts as an escape. */
const ESCAPE = 25;
/**
 * A hero target at or below this share of health may be followed under a turret, provided the
 * caster has at least `KILLER_HEALTH` of its own.
 */
const KILL_HEALTH = 0.14;
const KILLER_HEALTH = 0.62;

/**
 * Returns false if a mobility skill would end in range of an enemy turret. With `force`, this is checked
 * for every skill.
 */
export function isCastPointDiveSafe(
  world: World,
  hero: Unit,
  slot: SkillKey,
  x: number,
  y: number,
  target?: Unit,
  force = false,
): boolean {
  if (!force && !hero.skills?.[slot].def.isMobility) return true;
  const { team, stats } = hero;
  // Neutral units have no enemy turrets to respect here, and a bot that has committed to a dive
  // ignores them until the commitment ends.
  if (team === 'neutral' || world.timeSec < botMemory(hero)._diveCommitUntil) return true;
  const isAtHero = target?.kind === 'hero';
  if (isAtHero && target.hp <= KILL_HEALTH * target.stats.maxHp && hero.hp >= KILLER_HEALTH * stats.maxHp) {
    return true;
  }
  const { allStructures, spatialHash } = world;
  for (let i = 0; i < allStructures.length; i++) {
    const turret = allStructures[i]!;
    if (turret.kind !== 'turret' || !turret.alive || turret.team === team) continue;
    const reach = turretReach(turret, hero.radius) + TURRET_MARGIN;
    const landingSq = distSq(x, y, turret.x, turret.y);
    // Compared as squares, so the root is taken just for turrets whose reach covers the landing
    // point.
    if (landingSq > reach * reach) continue;
    // Moving outwards is allowed even if the landing is still in reach: from 500 to 530 gains 30
    // and passes, from 500 to 510 does not.
    if (Math.sqrt(landingSq) - dist(hero.x, hero.y, turret.x, turret.y) >= ESCAPE) continue;
    // Minion cover helps neither when going for a hero nor when the turret is already aiming at
    // the caster.
    if (isAtHero || turret.turretData?.currentTargetId === hero.id) return false;
    // Passing one turret does not end the loop, because another may cover the same point.
    if (!hasMinionCoverAtTurret(spatialHash, team, turret, stats.rangeType === 'melee')) return false;
  }
  return true;
}

export function castPointSkill(
  world: World,
  hero: Unit,
  slot: SkillKey,
  x: number,
  y: number,
  target?: Unit,
): boolean {
  if (!isCastPointDiveSafe(world, hero, slot, x, y, target)) return false;
  const command = { type: 'Cast', slot: SkillSlotIndex[slot], targetKind: 'point', x, y } as const;
  return world.applyUnitCommand(hero, command).ok;
}

export function castUnitSkill(world: World, hero: Unit, slot: SkillKey, targetId: number): boolean {
  const target = world.getUnit(targetId);
  // Without a unit for this id there is no landing point to check, and the answer to the command
  // decides the result.
  if (target && !isCastPointDiveSafe(world, hero, slot, target.x, target.y, target)) return false;
  const command = { type: 'Cast', slot: SkillSlotIndex[slot], targetKind: 'unit', targetId } as const;
  return world.applyUnitCommand(hero, command).ok;
}

/** Shoots towards a point; the team's tactical map then observes how the target dodges. */
export function castDirectionalSkill(
  world: BotWorld,
  hero: Unit,
  slot: SkillKey,
  x: number,
  y: number,
  target?: Unit,
): boolean {
  // Coordinates that are not finite would spoil the angle and slip through the distance
  // comparisons of the turret check.
  if (!Number.isFinite(x) || !Number.isFinite(y)) return false;
  if (!isCastPointDiveSafe(world, hero, slot, x, y, target)) return false;
  const angle = atan2(y - hero.y, x - hero.x);
  const command = { type: 'Cast', slot: SkillSlotIndex[slot], targetKind: 'direction', x, y, angle } as const;
  // A refused command returns before the observation, so the tactical map does not learn from
  // shots that were not fired.
  if (!world.applyUnitCommand(hero, command).ok) return false;
  watchDodge(world, hero, x, y, target);
  return true;
}

/**
 * Squared to match `distSq`; an enemy within 220 of the aim point counts as the one being shot at.
 */
const SHOT_AT_SQ = 220 * 220;

function watchDodge(world: BotWorld, hero: Unit, x: number, y: number, target: Unit | undefined): void {
  if (hero.team === 'neutral') return;
  // A shot without a hero as its target, such as one into a hidden place, is attributed to an
  // enemy near the aim point.
  const subject = target?.kind === 'hero' ? target : findHeroNear(world, hero, x, y);
  // A target handed in by the caller has not been checked for visibility yet, and unseen heroes
  // must not be recorded.
  if (!subject || !world.isUnitVisibleToViewer(hero, subject)) return;
  const shot = normalize(x - hero.x, y - hero.y);
  const tactical = world.ai.tacticalMaps[hero.team];
  tactical.recordSkillshotFired(subject.id, shot.x, shot.y, subject.x, subject.y, world.timeSec);
}

function findHeroNear(world: World, hero: Unit, x: number, y: number): Unit | undefined {
  // Takes the first match in the order of `world.heroes`, which need not be the nearest.
  return world.heroes.find(
    (enemy) =>
      enemy.alive &&
      enemy.team !== hero.team &&
      distSq(enemy.x, enemy.y, x, y) <= SHOT_AT_SQ &&
      world.isUnitVisibleToViewer(hero, enemy),
  );
}
