/*
 * Gets a bot out of the fire of enemy turrets. One scan over the structures collects the nearby
 * turrets in a shared list and picks the one to flee from; the escape point is computed from that
 * list, so the scan has to come first. An escape also writes deadlines into the bot's memory,
 * which isStructureSafeToHit reads to hold back attacks on turrets. The entry for regular turns
 * adds a condition: a committed dive is not interrupted.
 */
import type { BotSeat } from '#core/bots/agent/bot-seat';
import type { BotWorld } from '#core/bots/agent/bot-world';
import { botMemory } from '#core/bots/awareness/bot-memory';
import type { TacticalMap } from '#core/bots/awareness/team/tactical-map';
import { moveThrottled } from '#core/bots/movement/move-throttled';
import { findTurretEscapePoint } from '#core/bots/movement/safe-points';
import type { BrainTurn } from '#core/bots/turn/brain-turn';
import { hasDurableTurretCover } from '#core/bots/turrets/turret-cover';
import { dist } from '#core/kernel/geometry';
import { turretReach } from '#core/lanes/structures/turret-reach';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

const THREAT_MARGIN = 140;
const UNCOVERED_MARGIN = 35;
const SHOT_MARGIN = 55;
const ESCAPE_SEC = 2;
const KEEP_OUT_SEC = 1.8;
const NO_DIVE_SEC = 3.2;
const COUNT_SEC = 1.5;

/** Turrets to avoid while escaping; reused by every call. */
const threatening: Unit[] = [];

/**
 * Leaves the range of a turret that is shooting at the hero or is about to; returns whether the hero
 * started to walk.
 */
export function tryEscapeTurretAggro(
  world: BotWorld,
  seat: BotSeat,
  hero: Unit,
  tactical: TacticalMap,
): boolean {
  const turret = findTurretToEscape(world, seat, hero);
  if (!turret) return false;
  const now = world.timeSec;
  const memory = botMemory(hero);
  // The search above has just filled the list, so the point is chosen with every nearby turret
  // given, not just the one found.
  const point = findTurretEscapePoint(world, seat.team, hero, threatening, tactical);
  memory._diveAbortUntil = now + NO_DIVE_SEC;
  // Ends a dive commitment at once; otherwise leaveTurretReach would refuse to continue the escape
  // until it ran out.
  memory._diveCommitUntil = 0;
  memory._turretEscapeUntil = now + ESCAPE_SEC;
  memory._turretNoReenterUntil = now + KEEP_OUT_SEC;
  memory._turretEscapePos = point;
  memory._turretEscapeTurretId = turret.id;
  seat.currentIntent = 'RETREAT';
  if (now - memory._lastTurretEscStatAt > COUNT_SEC) {
    memory._lastTurretEscStatAt = now;
    world.ai.telemetry.incHero(hero.id, 'turretAggroEscapes');
  }
  moveThrottled(world, seat, hero, point.x, point.y, true, true);
  return true;
}

/** Also fills the list of turrets to avoid. */
function findTurretToEscape(world: World, { team }: BotSeat, hero: Unit): Unit | undefined {
  const { allStructures } = world;
  const isShotAt = hasTurretShotAt(world, hero);
  // Emptied before each scan, because the list still holds the turrets of the previous call,
  // perhaps made for another hero.
  threatening.length = 0;
  let found: Unit | undefined;
  for (let i = 0; i < allStructures.length; i++) {
    const turret = allStructures[i]!;
    if (!turret.alive || !turret.turretData || turret.team === team) continue;
    // Negative when the hero is already within reach.
    const beyond = dist(hero.x, hero.y, turret.x, turret.y) - turretReach(turret, hero.radius);
    const isTarget = turret.turretData.currentTargetId === hero.id;
    if (!isTarget && beyond > THREAT_MARGIN) continue;
    threatening.push(turret);
    // At 50 beyond the reach, a hero flees only if it is the target or a shot is flying at it; at
    // 30, missing minion cover is enough.
    if (
      isTarget ||
      (isShotAt && beyond <= SHOT_MARGIN) ||
      (beyond <= UNCOVERED_MARGIN && !hasDurableTurretCover(world, team, turret, hero))
    ) {
      // The loop goes on, because the remaining turrets must still enter the list; a later match
      // replaces this one.
      found = turret;
    }
  }
  return found;
}

/**
 * A shot in flight still counts after the turret has switched to another target.
 */
function hasTurretShotAt({ primitives }: World, hero: Unit): boolean {
  const { missiles } = primitives;
  for (let i = 0; i < missiles.length; i++) {
    const { alive, isTurretShot, team, targetId } = missiles[i]!;
    if (alive && isTurretShot && team !== hero.team && targetId === hero.id) return true;
  }
  return false;
}

// ---------------------------------------------------------------- during a regular turn

/** A hero that has decided to dive stays under the turret until the dive is over. */
export function leaveTurretReach({ seat, context, now, canMove }: BrainTurn): boolean {
  const { world, hero, tactical } = context;
  if (!canMove || now < botMemory(hero)._diveCommitUntil) return false;
  return tryEscapeTurretAggro(world, seat, hero, tactical);
}
