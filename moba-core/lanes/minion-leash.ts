import type { LaneProjection } from '#core/lanes/lane-geometry';
import type { MapLayout } from '#core/model/map-layout';
import type { MinionData } from '#core/model/minions';
import type { AiTelemetry } from '#core/model/systems';
import type { Unit } from '#core/model/unit';

/*
 * What movement and targeting of lane minions share: how far a minion may be drawn off its lane, and how it lets
 * go of whoever draws it.
 */

/** So long a minion leaves a hero alone that it has chased too far. */
export const MINION_LEASH_IGNORE_SEC = 3;
/** Farther off its lane than this, a minion drops everything and goes back until it is this near. */
export const OFF_LANE = 700;
export const BACK_ON_LANE = 260;
/** So long a hero or summon may stay out of reach before the minion gives up. */
export const OUT_OF_REACH_SEC = 3.5;
/** A target this far beyond attack range still counts as reached. */
export const REACH_SLACK = 12;
/** Farther out than this, a chase counts against the leash. */
export const CHASING = 35;

const NEAR_NEXUS = 1650;

/** Distance between the rims of two bodies, at least 0. */
export function edgeDistance(a: Unit, b: Unit): number {
  const dx = b.x - a.x;
  const dy = b.y - a.y;
  return Math.max(0, Math.sqrt(dx * dx + dy * dy) - a.radius - b.radius);
}

/** At the enemy nexus minions fight whatever is there, wherever their lane lies. */
export function isNearEnemyNexus(minion: Unit, map: MapLayout): boolean {
  const { x, y } = minion.team === 'blue' ? map.nexus.red : map.nexus.blue;
  const dx = x - minion.x;
  const dy = y - minion.y;
  return dx * dx + dy * dy <= NEAR_NEXUS * NEAR_NEXUS;
}

/** Sends a minion back to its lane, toward the waypoint ahead of the place where it meets it. */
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

/** The minion fights no hero or summon any more. */
export function forgetChase(data: MinionData): void {
  data.aggroOriginX = undefined;
  data.aggroOriginY = undefined;
  data.aggroLastAttackAt = undefined;
}

export function ignoreHero(data: MinionData, heroId: number, now: number): void {
  data.leashIgnoreHeroId = heroId;
  data.leashIgnoreUntil = now + MINION_LEASH_IGNORE_SEC;
}

/** How far the minion stands from where its chase began; 0 when it chases nobody. */
export function driftOf(minion: Unit, data: MinionData): number {
  if (data.aggroOriginX === undefined || data.aggroOriginY === undefined) return 0;
  const dx = minion.x - data.aggroOriginX;
  const dy = minion.y - data.aggroOriginY;
  return Math.sqrt(dx * dx + dy * dy);
}

export function logMinion(
  telemetry: AiTelemetry | undefined,
  now: number,
  minion: Unit,
  message: string,
  data: Record<string, unknown>,
): void {
  if (!telemetry?.enabled) return;
  telemetry.log(now, 'minion', message, { team: minion.team, unitId: minion.id, data });
}
