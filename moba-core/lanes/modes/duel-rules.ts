import type { PlayTeam } from '#core/model/basics';
import type { Unit } from '#core/model/unit';

export interface DuelResult {
  winner: PlayTeam;
  reason: 'duel_first_blood' | 'duel_first_tower' | 'duel_100_cs';
}

const WINNING_CREEP_SCORE = 100;

/** A duel ends with the first kill, the first turret or 100 last hits, checked in this order. */
export function checkDuelWinCondition(
  units: readonly Unit[],
  firstBloodTeam: PlayTeam | null,
  firstTowerTeam: PlayTeam | null,
): DuelResult | null {
  if (firstBloodTeam) return { winner: firstBloodTeam, reason: 'duel_first_blood' };
  if (firstTowerTeam) return { winner: firstTowerTeam, reason: 'duel_first_tower' };
  for (let i = 0; i < units.length; i++) {
    const { kind, team, cs } = units[i]!;
    if (kind === 'hero' && team !== 'neutral' && cs >= WINNING_CREEP_SCORE) {
      return { winner: team, reason: 'duel_100_cs' };
    }
  }
  return null;
}
