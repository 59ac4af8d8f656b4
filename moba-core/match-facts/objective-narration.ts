/*
 * Builds the Chinese sentence for an epic monster kill from its evidence, with the verdict
 * choosing the wording. Names are optional: a missing team name falls back to the standard label,
 * and a missing killer name leaves the team as the subject.
 */
import { TEAM_LABELS_ZH } from '#core/match-facts/hero-names';
import type { PlayTeam } from '#core/model/basics';
import type { ObjectiveEvidence } from '#core/model/objective-evidence';

export const TURRET_NAMES_ZH = { T1: '一塔', T2: '二塔', T3: '高地塔', nexus: '门牙塔' } as const;

/** The sentence that describes how an epic monster was killed. */
export function narrateObjectiveKill(
  evidence: ObjectiveEvidence,
  objectiveName: string,
  teamNames: Partial<Record<PlayTeam, string>> = {},
  killerName = '',
): string {
  const { killerTeam, verdict } = evidence;
  if (!killerTeam || verdict === 'unknown_fall') return `${objectiveName}倒下`;
  const team = teamNames[killerTeam] ?? TEAM_LABELS_ZH[killerTeam];
  const duel = evidence.isSmiteDuel ? '双方拼惩戒，' : '';
  switch (verdict) {
    case 'smite_steal':
      // A killer's name replaces the team here, while the other sentences put the team in front of
      // the name.
      return `${duel}${killerName || team}用惩戒抢下${objectiveName}`;
    case 'steal':
      return `${duel}${team}${killerName}抢下${objectiveName}`;
    case 'contested':
      return `${duel}双方争夺，${team}${killerName}拿下${objectiveName}`;
    default:
      return `${team}${killerName}拿下${objectiveName}`;
  }
}
