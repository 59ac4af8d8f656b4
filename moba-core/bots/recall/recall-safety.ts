import type { FogMemory } from '#core/bots/awareness/enemies/fog-memory';
import { canHeroSeePoint } from '#core/bots/awareness/enemies/perception';
import { turretSafeDistance } from '#core/bots/turrets/turret-cover';
import { dist, isWithin } from '#core/kernel/geometry';
import type { PlayTeam } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** Whether a recall started now could be completed, and what prevents it. */
export interface RecallSafety {
  /** True if none of the flags below is set. */
  safe: boolean;
  combatBlocked: boolean;
  turretBlocked: boolean;
  enemyTooClose: boolean;
  minionTooClose: boolean;
  exposedInEnemyHalf: boolean;
  /** The first flag that applies. */
  reason: 'combat' | 'turret' | 'enemy' | 'minion' | 'exposed' | 'ok';
}

export interface RecallSafetyOptions {
  /** Required seconds without damage; 4.5 by default. */
  minOutOfDamageSec?: number;
  /** If set, the own half of the map counts as safe even outside a bush. */
  allowOwnHalfOpen?: boolean;
}

export const CALM_SEC = 4.5;
/** How much closer to its own base the hero must be for its position to count as the own half. */
const HALF_MARGIN = 250;

export function assessRecallSafety(
  world: World,
  hero: Unit,
  team: PlayTeam,
  enemies: readonly Unit[],
  fogMemory?: FogMemory,
  { minOutOfDamageSec = CALM_SEC, allowOwnHalfOpen = false }: RecallSafetyOptions = {},
): RecallSafety {
  const now = world.timeSec;
  const isHidden = isHiddenInBush(hero, enemies);
  const home = world.map.fountain[team];
  const abroad = world.map.fountain[team === 'blue' ? 'red' : 'blue'];
  const combatBlocked =
    now - hero.lastDamagedAt < minOutOfDamageSec ||
    now - hero.lastHeroDamageTakenAt < minOutOfDamageSec ||
    hasIncomingDamageOverTime(world, hero, now);
  const turretBlocked = isNearEnemyTurret(world, hero);
  const enemyTooClose = isEnemyNear(hero, enemies) || isEnemyRemembered(world, hero, fogMemory);
  const minionTooClose = isDisturbed(world, hero, team, isHidden);
  const exposedInEnemyHalf =
    !isHidden &&
    !allowOwnHalfOpen &&
    dist(hero.x, hero.y, abroad.x, abroad.y) < dist(hero.x, hero.y, home.x, home.y) - HALF_MARGIN;

  let reason: RecallSafety['reason'] = 'ok';
  if (combatBlocked) reason = 'combat';
  else if (turretBlocked) reason = 'turret';
  else if (enemyTooClose) reason = 'enemy';
  else if (minionTooClose) reason = 'minion';
  else if (exposedInEnemyHalf) reason = 'exposed';
  return {
    safe: reason === 'ok',
    combatBlocked,
    turretBlocked,
    enemyTooClose,
    minionTooClose,
    exposedInEnemyHalf,
    reason,
  };
}

function isNearEnemyTurret({ allStructures }: World, hero: Unit): boolean {
  return allStructures.some((turret) => {
    if (turret.kind !== 'turret' || !turret.alive || turret.team === hero.team) return false;
    if (turret.turretData?.currentTargetId === hero.id) return true;
    return isWithin(turret, hero, turretSafeDistance(turret, hero.radius));
  });
}

// ---------------------------------------------------------------- enemy heroes

const ENEMY_RADIUS = 1350;
const BUSH_RADIUS = 400;

function isEnemyNear(hero: Unit, enemies: readonly Unit[]): boolean {
  return enemies.some((enemy) => enemy.alive && isWithin(enemy, hero, ENEMY_RADIUS));
}

/** Whether enemies neither see the hero nor are about to walk into it. */
function isHiddenInBush(hero: Unit, enemies: readonly Unit[]): boolean {
  if (hero.bushId <= 0) return false;
  return !enemies.some(
    (enemy) => enemy.alive && (enemy.bushId === hero.bushId || isWithin(enemy, hero, BUSH_RADIUS)),
  );
}

const MEMORY_SEC = 6.5;
const REMEMBERED_RADIUS = 1150;
const RUNNING_SPEED = 420;

/** A hidden enemy may have moved towards the hero since it was last seen. */
function isEnemyRemembered({ timeSec, getUnit }: World, hero: Unit, fogMemory?: FogMemory): boolean {
  if (!fogMemory) return false;
  for (const [enemyId, { x, y, seenAt }] of fogMemory) {
    const age = timeSec - seenAt;
    if (age < 0 || age > MEMORY_SEC || getUnit(enemyId)?.alive === false) continue;
    if (dist(hero.x, hero.y, x, y) - RUNNING_SPEED * age <= REMEMBERED_RADIUS) return true;
  }
  return false;
}

// ---------------------------------------------------------------- minions and monsters

const MINION_RADIUS = 1050;
const HIDDEN_MINION_RADIUS = 420;
const MONSTER_RADIUS = 460;
const ANGRY_MONSTER_RADIUS = 720;

function isDisturbed({ vision, units }: World, hero: Unit, team: PlayTeam, isHidden: boolean): boolean {
  const visibleIds = vision.getTeamVisibleSet(team);
  const minionRadius = isHidden ? HIDDEN_MINION_RADIUS : MINION_RADIUS;
  return units.some(
    (unit) =>
      unit.alive && unit.team !== team && disturbs(unit, hero, minionRadius) && visibleIds.has(unit.id),
  );
}

/** Whether an enemy minion, monster or summoned unit is close enough to interrupt a recall. */
export function disturbs(unit: Unit, hero: Unit, minionRadius: number): boolean {
  if (unit.kind === 'minion' || unit.kind === 'summon') return isWithin(unit, hero, minionRadius);
  const { monsterData } = unit;
  if (!monsterData || monsterData.resetting) return false;
  const isAngry = monsterData.aggroTargetId === hero.id;
  return isWithin(unit, hero, isAngry ? ANGRY_MONSTER_RADIUS : MONSTER_RADIUS);
}

// ---------------------------------------------------------------- incoming damage

const SHOT_RADIUS = 620;
const TOWARDS_HERO = 0.72;

/** Whether the hero has damage over time or a missile is flying towards it. */
export function hasIncomingDamageOverTime(world: World, hero: Unit, nowSec: number): boolean {
  const isBurning = hero.buffs.some(
    ({ dot, expireAt }) => dot !== undefined && dot.damagePerTick > 0 && expireAt > nowSec,
  );
  if (isBurning) return true;
  return world.primitives.missiles.some((missile) => {
    if (!missile.alive || missile.team === hero.team) return false;
    if (missile.targetId !== hero.id) {
      if (missile.kind !== 'line' && missile.kind !== 'boomerang') return false;
      const dx = hero.x - missile.x;
      const dy = hero.y - missile.y;
      const distance = Math.sqrt(dx * dx + dy * dy);
      if (distance > SHOT_RADIUS) return false;
      if ((missile.dirX * dx + missile.dirY * dy) / Math.max(1, distance) <= TOWARDS_HERO) return false;
    }
    return missile.isTurretShot === true || canHeroSeePoint(world, hero, missile);
  });
}
