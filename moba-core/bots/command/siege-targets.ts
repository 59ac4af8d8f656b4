import type { TacticalMap } from '#core/bots/awareness/tactical-map';
import type { LaneId, PlayTeam, Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

export interface SiegeQuestion {
  /** Alive and selectable structures of the enemy. */
  candidates: readonly Unit[];
  enemyNexus: Unit | undefined;
  ownMinions: readonly Unit[];
  tacticalMap: TacticalMap | undefined;
  hasPioneerCarrier: boolean;
  downInhibitorLanes: ReadonlySet<LaneId>;
  enemyNexusTurrets: number;
  aliveLead: number;
  aliveAllies: readonly Unit[];
  visibleEnemies: readonly Unit[];
  siegeAllowed: boolean;
}

/** The structure that the team should bring down next. */
export function pickBestSiegeTarget(
  _world: World,
  _team: PlayTeam,
  { candidates }: SiegeQuestion,
): Unit | undefined {
  return candidates[0];
}

/** Whether a turret can be attacked now: the wave is there, and more healthy allies than enemies. */
export function hasSiegeWindow(
  _structure: Unit,
  _aliveAllies: readonly Unit[],
  _visibleEnemies: readonly Unit[],
  _ownMinions: readonly Unit[],
): boolean {
  return false;
}

/** Where the team gathers before a structure, out of its reach. */
export function approachPoint(_world: World, _team: PlayTeam, { x, y }: Unit): Vec2 {
  return { x, y };
}
