/** Match-wide counters of the score bar. Towers and dragons count what the side has taken. */
export interface GlobalStats {
  blueKills: number;
  redKills: number;
  blueTowers: number;
  redTowers: number;
  blueDragons: number;
  redDragons: number;
  /** 0 none, 1 blue, 2 red. */
  dragonSoulTeam: number;
  /** 0 none, 1 blue, 2 red. */
  baronTeam: number;
  surrenderActive: boolean;
  surrenderYes: number;
  surrenderNo: number;
  /** Match second of the next spawn; 0 when none is pending. */
  dragonNextSpawnSec?: number;
  baronNextSpawnSec?: number;
}
