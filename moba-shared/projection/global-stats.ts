/*
 * Sums up a match for the score bar. Kills, fallen turrets and the baron buff come from one pass
 * over the units, while dragons, the dragon soul and spawn times are read from the jungle before
 * it. Nothing is kept between calls, so the result follows the current state alone.
 */
import type { JungleManager } from '#core/jungle/jungle-manager';
import type { PlayTeam } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { GlobalStats } from '#shared/wire/global-stats';

export interface StatsSource {
  readonly units: readonly Unit[];
  readonly timeSec: number;
  readonly jungle: Pick<
    JungleManager,
    'teamDragonCounts' | 'teamDragonSoul' | 'hasBaronBuff' | 'getObjectiveRespawnSec'
  >;
}

/** The values of the score bar. There are no surrender votes in local matches. */
export function computeGlobalStats({ units, timeSec, jungle }: StatsSource): GlobalStats {
  // Both values are seconds left, which `spawnSecond` turns into match time: at 100 s with 30.4 s
  // left the result is 131.
  const { dragonSec, baronSec } = jungle.getObjectiveRespawnSec(timeSec);
  const { teamDragonSoul } = jungle;
  const stats: GlobalStats = {
    blueKills: 0,
    redKills: 0,
    blueTowers: 0,
    redTowers: 0,
    blueDragons: countDragons(jungle, 'blue'),
    redDragons: countDragons(jungle, 'red'),
    dragonSoulTeam: teamDragonSoul.blue ? 1 : teamDragonSoul.red ? 2 : 0,
    baronTeam: 0,
    surrenderActive: false,
    surrenderYes: 0,
    surrenderNo: 0,
    dragonNextSpawnSec: spawnSecond(timeSec, dragonSec),
    baronNextSpawnSec: spawnSecond(timeSec, baronSec),
  };
  for (let i = 0; i < units.length; i++) {
    const unit = units[i]!;
    const isBlue = unit.team === 'blue';
    if (unit.kind === 'hero') {
      if (isBlue) stats.blueKills += unit.kills;
      else stats.redKills += unit.kills;
      // The first living hero found with the buff decides the team, 1 for blue and 2 for red as in
      // `dragonSoulTeam`. After that the buff isn't looked up again.
      if (stats.baronTeam === 0 && unit.alive && jungle.hasBaronBuff(unit, timeSec)) {
        stats.baronTeam = isBlue ? 1 : 2;
      }
    } else if (unit.kind === 'turret' && !unit.alive) {
      // A fallen turret scores for the other team, and only as long as it stays in `units`.
      if (isBlue) stats.redTowers++;
      else stats.blueTowers++;
    }
  }
  return stats;
}

function countDragons({ teamDragonCounts }: StatsSource['jungle'], team: PlayTeam): number {
  let count = 0;
  for (const slain of Object.values(teamDragonCounts[team])) count += slain;
  return count;
}

/** 0 if no spawn is scheduled. */
function spawnSecond(timeSec: number, leftSec: number): number {
  // Without the tolerance, a time that is a whole number of ticks could be rounded up.
  return leftSec > 0 ? Math.max(1, Math.ceil(timeSec + leftSec - 0.000001)) : 0;
}
