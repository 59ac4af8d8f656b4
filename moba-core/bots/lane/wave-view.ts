import { botMemory } from '#core/bots/awareness/bot-memory';
import { findNearest } from '#core/bots/awareness/enemies/heroes-around';
import { isLaningPhase } from '#core/bots/awareness/lanes/laning-phase';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import { minionAttackDamage } from '#core/bots/fight/attack-damage';
import type { BotActionContext } from '#core/bots/turn/bot-contexts';
import { distSq, isWithin } from '#core/kernel/geometry';
import { createLaneProjection, projectOntoLane } from '#core/lanes/lane-geometry';
import { turretAttackRange, turretReachWithMargin } from '#core/lanes/structures/turret-reach';
import { enemyTeam, type PlayTeam } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** The minions around a laner, and everything that affects its position. */
export interface WaveView {
  /** Enemy minions visible to the team. */
  readonly enemies: Unit[];
  readonly own: Unit[];
  /** The enemy minion that is farthest forward. */
  front: Unit;
  /** Unit vector from the front back along the lane, towards the own base. */
  backX: number;
  backY: number;
  /** Number of allied minions at the front, which attract attacks. */
  cover: number;
  /**
   * Enemy minions that would defend their hero, and the damage they would deal to the bot until they stop.
   */
  crowd: number;
  helpDamage: number;
  /** Whether the wave threatens the nexus, so that nobody may leave it alone. */
  isInOwnBase: boolean;
  /** The own turret that attacks this wave. */
  turret: Unit | undefined;
  /** The enemy turret, if close enough to matter. */
  enemyTurret: Unit | undefined;
  /** Whether the laner avoids that turret's range even if minions are in it. */
  avoidsTurret: boolean;
  /** An opponent too strong to fight at close range. */
  bully: Unit | undefined;
}

const SIGHT = 1300;
/** Distance from the nexus to the inhibitors. */
const BASE_RADIUS = 1900;
const FRONT_RADIUS_SQ = 650 * 650;
const CROWD_RADIUS_SQ = 800 * 800;
const HELP_SEC = 2;

const around: Unit[] = [];
const projection = createLaneProjection();
const view: Omit<WaveView, 'front'> & { front: Unit | undefined } = {
  enemies: [],
  own: [],
  front: undefined,
  backX: 1,
  backY: 0,
  cover: 0,
  crowd: 0,
  helpDamage: 0,
  isInOwnBase: false,
  turret: undefined,
  enemyTurret: undefined,
  avoidsTurret: false,
  bully: undefined,
};

/**
 * Describes the wave in front of the bot; undefined if no enemy minion is near. The record is shared by all
 * bots and reused by the next call.
 */
export function lookAtWave(context: BotActionContext): WaveView | undefined {
  const { world, hero, team, role, lane, forceHardPush } = context;
  // In the early game, a laner crossing another lane leaves its minions alone.
  const keepsToLane = isLaningPhase(world) && role !== 'jungle' && !forceHardPush;
  const { enemies, own } = view;
  const visibleIds = world.vision.getTeamVisibleSet(team);
  enemies.length = 0;
  own.length = 0;
  view.crowd = 0;
  view.helpDamage = 0;
  const count = world.spatialHash.queryRadius(hero.x, hero.y, SIGHT, around);
  for (let i = 0; i < count; i++) {
    const unit = around[i]!;
    if (unit.kind !== 'minion' || !unit.alive) continue;
    if (unit.team === team) {
      own.push(unit);
    } else if (unit.team !== 'neutral' && visibleIds.has(unit.id)) {
      if (keepsToLane && (unit.minionData?.lane ?? lane) !== lane) continue;
      enemies.push(unit);
      if (distSq(unit.x, unit.y, hero.x, hero.y) > CROWD_RADIUS_SQ) continue;
      view.crowd++;
      view.helpDamage += minionAttackDamage(unit, hero) * unit.stats.as * HELP_SEC;
    }
  }
  if (enemies.length === 0) return undefined;

  const points = world.map.lanes[lane];
  const home = world.map.nexus[team];
  let leastSq = Number.POSITIVE_INFINITY;
  for (let i = 0; i < enemies.length; i++) {
    const minion = enemies[i]!;
    const distanceSq = distSq(minion.x, minion.y, home.x, home.y);
    if (distanceSq >= leastSq) continue;
    leastSq = distanceSq;
    view.front = minion;
  }
  const { x, y } = view.front!;
  // Enemy minions march in the opposite direction, towards the own base.
  const { dirX, dirY, lateralDist } = projectOntoLane(x, y, points, enemyTeam(team), projection);
  const isOnLane = lateralDist <= LANE_WIDTH && (dirX !== 0 || dirY !== 0);
  const length = Math.max(1, Math.sqrt(leastSq));
  view.backX = isOnLane ? dirX : (home.x - x) / length;
  view.backY = isOnLane ? dirY : (home.y - y) / length;
  view.cover = 0;
  for (let i = 0; i < own.length; i++) {
    if (distSq(own[i]!.x, own[i]!.y, x, y) <= FRONT_RADIUS_SQ) view.cover++;
  }
  view.isInOwnBase = leastSq <= BASE_RADIUS * BASE_RADIUS;
  view.turret = findTurretAt(world, team, x, y);
  view.enemyTurret = findTurretAt(world, enemyTeam(team), hero.x, hero.y, SIGHT);
  view.avoidsTurret = view.enemyTurret !== undefined && avoidsTurret(context, view.enemyTurret);
  view.bully = view.turret ? undefined : findStrongerOpponent(context);
  return view as WaveView;
}

const LEAST_CAUTION = 0.4;
/** Below this health, a laner that has already died avoids opponents. */
const AFRAID_HEALTH = 0.6;
const BEATEN_HEALTH = 0.9;
const LONG_RANGE = 500;

function findStrongerOpponent({ hero, role, tier, visibleEnemies }: BotActionContext): Unit | undefined {
  const enemy = findNearest(visibleEnemies, hero);
  if (!enemy || tier.retreatCaution < LEAST_CAUTION || !isWithin(hero, enemy, SIGHT)) return undefined;
  const health = healthRatio(hero);
  // From a distance, only heroes with a long range can still take last hits.
  const farmsFromAfar = hero.stats.range >= LONG_RANGE && role !== 'support' && role !== 'jungle';
  const isOutplayed = hero.deaths > hero.kills && enemy.kills > enemy.deaths;
  const isBeaten = farmsFromAfar && isOutplayed;
  return health < (isBeaten ? BEATEN_HEALTH : AFRAID_HEALTH) && health < healthRatio(enemy)
    ? enemy
    : undefined;
}

const GUARD_RADIUS = 1300;
const SHY_SEC = 3;

/**
 * Whether the hero just escaped from it, or it is so early that attacking anyone near it would make the
 * turret attack the hero.
 */
function avoidsTurret(
  { world, hero, forceHardPush, visibleEnemies }: BotActionContext,
  turret: Unit,
): boolean {
  const sinceEscape = world.timeSec - botMemory(hero)._turretEscapeUntil;
  if (!isLaningPhase(world) || forceHardPush) return sinceEscape < 0;
  return sinceEscape < SHY_SEC || visibleEnemies.some((enemy) => isWithin(enemy, turret, GUARD_RADIUS));
}

const TURRET_MARGIN = 60;

/** Whether a hero at that position would be in, or almost in, the enemy turret's range. */
export function isUnderEnemyTurret(
  { enemyTurret }: WaveView,
  { radius }: Unit,
  x: number,
  y: number,
): boolean {
  if (!enemyTurret) return false;
  const reach = turretReachWithMargin(enemyTurret, radius, TURRET_MARGIN);
  return distSq(enemyTurret.x, enemyTurret.y, x, y) <= reach * reach;
}

/** Minions farther from the lane belong to another lane or to a base. */
const LANE_WIDTH = 900;

/** The nearest of the team's turrets that can reach the point. */
function findTurretAt(
  { allStructures }: World,
  team: PlayTeam,
  x: number,
  y: number,
  margin = 0,
): Unit | undefined {
  let nearest: Unit | undefined;
  let leastSq = Number.POSITIVE_INFINITY;
  for (let i = 0; i < allStructures.length; i++) {
    const turret = allStructures[i]!;
    if (turret.kind !== 'turret' || !turret.alive || turret.team !== team) continue;
    const range = turretAttackRange(turret) + margin;
    const distanceSq = distSq(turret.x, turret.y, x, y);
    if (distanceSq > range * range || distanceSq >= leastSq) continue;
    nearest = turret;
    leastSq = distanceSq;
  }
  return nearest;
}
