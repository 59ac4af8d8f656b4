import type { TeamSituation } from '#core/bots/command/team-situation';

export interface BossFight {
  alliesNear: number;
  enemiesNear: number;
  enemiesInPit: number;
  /** Health fraction of the epic monster. */
  bossHp: number;
  smiteReady: boolean;
  bait?: boolean;
}

/** Whether a team at an epic monster turns on the enemies there, or leaves the monster to them. */
export function decideBossTactic(
  _situation: TeamSituation,
  _fight: BossFight,
): { turn: boolean; pullOff: boolean } {
  return { turn: false, pullOff: false };
}
