import type { FogMemory } from '#core/bots/awareness/fog-memory';
import type { TacticalMap } from '#core/bots/awareness/tactical-map';
import type { World } from '#core/model/world-api';

/** Repaints the grids of power, danger and fog risk and the team's beliefs about unseen enemies. */
export function refreshInfluence(
  _map: TacticalMap,
  _world: World,
  _fogMemories: readonly FogMemory[],
): void {}
