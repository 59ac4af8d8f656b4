import type { PlayTeam, Team, UnitKind } from '#core/model/basics';
import type { RangeType } from '#core/model/unit-stats';
import type { CampSnapshot, FogBitmap } from '#core/model/vision-records';

/** The state of the world as plain data: complete ("all") or as seen by one team. */
export interface MatchWorldSnapshot {
  tick: number;
  timeSec: number;
  viewerTeam: PlayTeam | 'all';
  winner: PlayTeam | null;
  units: MatchSnapshotUnit[];
  projectiles: MatchSnapshotProjectile[];
  camps: CampSnapshot[];
  /** Cells visible to the team; only in team views. */
  visionBitmap?: FogBitmap;
}

export interface MatchSnapshotUnit {
  id: number;
  kind: UnitKind;
  team: Team;
  heroId: string | undefined;
  x: number;
  y: number;
  facing: number;
  hp: number;
  maxHp: number;
  mp: number;
  maxMp: number;
  shieldTotal: number;
  alive: boolean;
  level: number;
  ccMask: number;
  bushId: number;
  form: string;
  range: number;
  rangeType: RangeType;
  wardDisabled: boolean | undefined;
}

export interface MatchSnapshotProjectile {
  id: number;
  ownerId: number;
  team: Team;
  key: string;
  x: number;
  y: number;
  vx: number;
  vy: number;
  radius: number;
}
