import type { LaneProjection } from '#core/lanes/lane-geometry';
import type { MapLayout } from '#core/model/map-layout';
import type { MinionData } from '#core/model/minions';
import type { TelemetrySink } from '#core/model/systems';
import type { Unit } from '#core/model/unit';

/*
 * Rules shared by the movement and targeting of lane minions: how far they may be lured away from their
 * lane, and when they give up a chase.
 */

/** How long a minion ignores a hero after giving up the chase. */
export const MINION_LEASH_IGNORE_SEC = 3;
/**
 * A minion farther than this from its lane stops everything and returns until it is within the second
 * distance.
 */
export const OFF_LANE = 700;
export const BACK_ON_LANE = 260;
/** How long a hero or summoned unit may stay out of reach before the minion gives up. */
export const OUT_OF_REACH_SEC = 3.5;
/** A target this far beyond attack range still counts as reached. */
export const REACH_SLACK = 12;
/** Distance beyond attack range from which pursuing a target counts as a chase. */
export const CHASING = 35;

const NEAR_NEXUS = 1650;

/** Distance between the edges of two bodies, at least 0. */
export function edgeDistance(a: Unit, b: Unit): number {
  const dx = b.x - a.x;
  const dy = b.y - a.y;
  return Math.max(0, Math.sqrt(dx * dx + dy * dy) - a.radius - b.radius);
}

/** Near the enemy nexus, minions fight everything and ignore the distance to their lane. */
export function isNearEnemyNexus(minion: Unit, map: MapLayout): boolean {
  const { x, y } = minion.team === 'blue' ? map.nexus.red : map.nexus.blue;
  const dx = x - minion.x;
  const dy = y - minion.y;
  return dx * dx + dy * dy <= NEAR_NEXUS * NEAR_NEXUS;
}

/** Sends a minion back to its lane, towards the next waypoint after the point where it rejoins it. */
export function startReturnToLane(minion: Unit, data: MinionData, onLane: LaneProjection): void {
  data.returningToLane = true;
  data.waypointIndex = onLane.nextWaypointIndex;
  dropEverything(minion, data);
}

export function endReturnToLane(data: MinionData, onLane: LaneProjection): void {
  data.returningToLane = false;
  data.waypointIndex = onLane.nextWaypointIndex;
}

export function dropEverything(minion: Unit, data: MinionData): void {
  minion.autoAttack.targetId = null;
  data.aggroHeroId = null;
  data.aggroOriginX = undefined;
  data.aggroOriginY = undefined;
}

/** Clears the hero or summoned unit that the minion was chasing. */
export function forgetChase(data: MinionData): void {
  data.aggroOriginX = undefined;
  data.aggroOriginY = undefined;
  data.aggroLastAttackAt = undefined;
}

export function ignoreHero(data: MinionData, heroId: number, now: number): void {
  data.leashIgnoreHeroId = heroId;
  data.leashIgnoreUntil = now + MINION_LEASH_IGNORE_SEC;
}

/** Distance from where the current chase began; 0 when it chases nobody. */
export function driftOf(minion: Unit, data: MinionData): number {
  if (data.aggroOriginX === undefined || data.aggroOriginY === undefined) return 0;
  const dx = minion.x - data.aggroOriginX;
  const dy = minion.y - data.aggroOriginY;
  return Math.sqrt(dx * dx + dy * dy);
}

export function logMinion(
  telemetry: TelemetrySink | undefined,
  now: number,
  minion: Unit,
  message: string,
  data: Record<string, unknown>,
): void {
  if (!telemetry?.enabled) return;
  telemetry.log(now, 'minion', message, { team: minion.team, unitId: minion.id, data });
}
