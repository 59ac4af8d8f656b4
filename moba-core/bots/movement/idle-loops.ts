import { botMemory } from '#core/bots/awareness/bot-memory';
import { isInOwnFountain } from '#core/bots/awareness/lanes/lane-queries';
import type { BrainTurn } from '#core/bots/turn/brain-turn';
import { isPointUnderUnsafeEnemyTurret } from '#core/bots/turrets/turret-cover';
import { cos, sin } from '#core/kernel/deterministic-math';
import { distSq, isWithin } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';

/** Heroes that stay at a position make small steps instead of standing completely still. */

/** In radians. Steps turned by the golden angle never return to the same point. */
const GOLDEN_ANGLE = (137.5 * Math.PI) / 180;

/** Rhythm of the small steps; heroes start at different points of it. */
export interface LoopPace {
  /** Seconds between two steps. */
  readonly period: number;
  readonly perHero: number;
  readonly rhythms: number;
  readonly idFactor: number;
  /** Offset in steps between two heroes with consecutive ids. */
  readonly offset: number;
}

export function loopPeriod({ period, perHero, rhythms, idFactor }: LoopPace, heroId: number): number {
  return period + ((heroId * idFactor) % rhythms) * perHero;
}

/** Number of the current step. */
export function loopStep(pace: LoopPace, heroId: number, now: number): number {
  return Math.floor(now / loopPeriod(pace, heroId)) + heroId * pace.offset;
}

/** The walkable point for a step around a centre. */
export function loopPoint({ context }: BrainTurn, centre: Vec2, step: number, radius: number): Vec2 {
  const angle = step * GOLDEN_ANGLE;
  return context.world.navGrid.clampToWalkable(
    centre.x + radius * cos(angle),
    centre.y + radius * sin(angle),
    context.team,
  );
}

/** Walks to the point unless it is too close. */
export function takeStep({ context }: BrainTurn, { x, y }: Vec2, least: number): boolean {
  const { hero, moveTo } = context;
  if (distSq(hero.x, hero.y, x, y) < least * least) return false;
  moveTo(x, y, true);
  return true;
}

const HOVER_PACE: LoopPace = { period: 1.15, perHero: 0.12, rhythms: 5, idFactor: 19, offset: 7 };
const AT_GOAL_SQ = 125 * 125;
const HOVER_STEP = 95;
const LEAST_HOVER_STEP = 42;

/** Moves around a position instead of standing on it. */
export function hover(turn: BrainTurn, place: Vec2): boolean {
  const { context, now } = turn;
  const { world, hero, team } = context;
  const memory = botMemory(hero);
  if (distSq(hero.x, hero.y, place.x, place.y) > AT_GOAL_SQ || now < memory._anchorHoverAt) return false;
  if (hero.moveWaypoints.length > 0 || hero.autoAttack.targetId !== null || hero.channelState) return false;
  memory._anchorHoverAt = now + loopPeriod(HOVER_PACE, hero.id);
  const point = loopPoint(turn, place, loopStep(HOVER_PACE, hero.id, now), HOVER_STEP);
  if (isPointUnderUnsafeEnemyTurret(world, team, point.x, point.y, hero.radius)) return false;
  return takeStep(turn, point, LEAST_HOVER_STEP);
}

const RESTLESS = { afterSec: 12, spot: 100, againSec: 15 };
/** If small steps did not help, the hero tries a short walk. */
const WAY_OFF = { first: { length: 170, sec: 0.6 }, again: { length: 450, sec: 1.4 } };
const RESTLESS_PACE: LoopPace = { period: 0.5, perHero: 0, rhythms: 1, idFactor: 1, offset: 3 };
const GIVE_UP_SEC = 12;
/** A hero that finds no path tries again after this time. */
const RETRY_SEC = 3;

/**
 * A hero that has made no progress for a long time, because its goal is behind a wall or a crowd, tries
 * another position. If enemy turrets have blocked its way all the time, it walks towards its base.
 */
export function escapeStandstill(turn: BrainTurn): boolean {
  const { seat, context, now, canMove } = turn;
  const { world, hero, team } = context;
  const memory = botMemory(hero);
  if (now < memory._restlessUntil && hero.moveWaypoints.length > 0) return true;
  const isOnItsWay = hero.moveWaypoints.length > 0 || now - seat.lastMoveAt < RETRY_SEC;
  const isWaiting =
    !isOnItsWay || seat.currentIntent === 'HOLD_VISION' || seat.currentIntent === 'BUSH_AMBUSH';
  const isAtWork = hero.autoAttack.phase !== 'idle' || hero.castState !== null || hero.channelState !== null;
  memory._standingPt ??= { x: 0, y: 0 };
  const spot = memory._standingPt;
  if (isWaiting || isAtWork || !isWithin(hero, spot, RESTLESS.spot) || isInOwnFountain(world, hero)) {
    spot.x = hero.x;
    spot.y = hero.y;
    memory._standingSince = now;
  }
  if (now - memory._standingSince < RESTLESS.afterSec || !canMove) return false;
  if (now < memory._noWayUntil) memory._retreatCommitUntil = now + GIVE_UP_SEC;
  const sinceLast = now - memory._restlessUntil;
  const isAgain = RESTLESS.afterSec - WAY_OFF.again.sec <= sinceLast && sinceLast < RESTLESS.againSec;
  const { length, sec } = isAgain ? WAY_OFF.again : WAY_OFF.first;
  const point = loopPoint(turn, spot, loopStep(RESTLESS_PACE, hero.id, now), length);
  if (isPointUnderUnsafeEnemyTurret(world, team, point.x, point.y, hero.radius)) return false;
  memory._restlessUntil = now + sec;
  return takeStep(turn, point, RESTLESS.spot);
}
