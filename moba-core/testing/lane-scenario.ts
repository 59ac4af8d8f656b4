import { computeMinionStats } from '#core/lanes/minion-stats';
import { type LaneId, type PlayTeam, TICKS_PER_SECOND, type Vec2 } from '#core/model/basics';
import type { MinionType } from '#core/model/minions';
import type { Unit } from '#core/model/unit';
import type { UnitBaseStats } from '#core/model/unit-stats';
import { type Scenario, type ScenarioOptions, scenario } from '#core/testing/scenario';
import { getMinionCallbacks } from '#core/world/system-callbacks';

/** A match with the rules of lane minions but no waves: tests place the minions they need. */
export function laneScenario(options: ScenarioOptions & { atSec?: number } = {}): Scenario {
  const match = scenario({ spawners: true, ...options });
  match.world.minions.paused = true;
  match.world.tick = Math.round((options.atSec ?? 0) * TICKS_PER_SECOND);
  return match;
}

export interface LaneMinionOptions extends Vec2 {
  lane?: LaneId;
  /** Stats that differ from those of the minion's type. */
  base?: Partial<UnitBaseStats>;
}

/** A minion with the stats of the first wave. */
export function laneMinion(
  match: Pick<Scenario, 'world'>,
  team: PlayTeam,
  minionType: MinionType,
  { lane = 'mid', base, x, y }: LaneMinionOptions,
): Unit {
  const { baseStats, gold, xp } = computeMinionStats(minionType, 0)!;
  const minion = getMinionCallbacks(match.world).spawnMinionUnit({
    team,
    lane,
    minionType,
    x,
    y,
    baseStats: { ...baseStats, ...base },
    goldReward: gold,
    xpReward: xp,
  })!;
  minion.minionData!.formationSlot = 0;
  return minion;
}

export function livingMinions(match: Scenario, team?: PlayTeam, lane?: LaneId): Unit[] {
  return match.world.units.filter(
    (unit) =>
      unit.kind === 'minion' &&
      unit.alive &&
      (!team || unit.team === team) &&
      (!lane || unit.minionData?.lane === lane),
  );
}
