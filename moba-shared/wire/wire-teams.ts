import type { Team } from '#core/model/basics';
import { WireTeam } from '#shared/wire/wire-enums';

export function teamToWire(team: Team): WireTeam {
  if (team === 'blue') return WireTeam.Blue;
  return team === 'red' ? WireTeam.Red : WireTeam.Neutral;
}

/** For fields with only two teams: everything except red is sent as blue. */
export function sideToWire(team: Team): WireTeam {
  return team === 'red' ? WireTeam.Red : WireTeam.Blue;
}

export function teamFromCode(code: number): Team {
  if (code === WireTeam.Blue) return 'blue';
  return code === WireTeam.Red ? 'red' : 'neutral';
}
