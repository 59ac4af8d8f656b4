/*
 * Describes in one record how the fight for an epic monster ended: damage by side, flags and a
 * verdict. `ObjectiveKillEvent` can carry it.
 */
import type { PlayTeam } from '#core/model/basics';

/**
 * Has no 'crab', unlike `ObjectiveType`, so that value must be ruled out before assigning one to
 * the other.
 */
export type ContestedObjective = 'dragon' | 'elder_dragon' | 'pioneer' | 'baron';
export type ObjectiveVerdict = 'secure' | 'contested' | 'steal' | 'smite_steal' | 'unknown_fall';

/** How an epic monster was taken: uncontested, contested or stolen. */
export interface ObjectiveEvidence {
  unitId: number;
  objectiveType: ContestedObjective;
  spawnBatch: number;
  resetEpoch: number;
  killerTeam: PlayTeam | null;
  killerId: number | null;
  blueEffectiveDamage: number;
  redEffectiveDamage: number;
  opponentDamageShare: number;
  opponentParticipated: boolean;
  opponentActiveWithin3s: boolean;
  isContested: boolean;
  isSteal: boolean;
  isSmiteSteal: boolean;
  isSmiteDuel: boolean;
  verdict: ObjectiveVerdict;
  lethalCauseId?: string;
}
