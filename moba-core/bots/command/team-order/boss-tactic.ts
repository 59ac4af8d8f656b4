import type { TeamSituation } from '#core/bots/command/situation/team-situation';

export interface BossFight {
  alliesNear: number;
  enemiesNear: number;
  enemiesInPit: number;
  /** Health of the epic monster as a fraction. */
  bossHp: number;
  smiteReady: boolean;
  bait?: boolean;
}

/** Below this health, a Smite can decide the contest, so members who have it stay with the monster. */
const SMITE_HEALTH = { contested: 0.28, alone: 0.38 };

/** Whether a team at an epic monster attacks the enemies there, or retreats. */
export function decideBossTactic(
  { avgHealth, teamScore }: TeamSituation,
  { alliesNear, enemiesNear, enemiesInPit, bossHp, smiteReady, bait = false }: BossFight,
): { turn: boolean; pullOff: boolean } {
  const isLow = bossHp <= (enemiesInPit > 0 ? SMITE_HEALTH.contested : SMITE_HEALTH.alone);
  if (enemiesNear === 0 || (isLow && smiteReady)) return STAY;
  if (enemiesNear >= alliesNear + 2 || (enemiesNear > alliesNear && avgHealth < 0.38)) return PULL_OFF;
  if (bossHp <= SMITE_HEALTH.contested) return STAY;
  const isTrap =
    bait &&
    (alliesNear >= enemiesNear || (bossHp <= 0.65 && alliesNear >= enemiesNear - 1 && teamScore >= 0.08));
  return isTrap || enemiesNear >= 2 || enemiesInPit >= 1 ? TURN : STAY;
}

const STAY = { turn: false, pullOff: false };
const PULL_OFF = { turn: false, pullOff: true };
const TURN = { turn: true, pullOff: false };
