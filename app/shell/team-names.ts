import type { BattleLaunchConfig } from '#battle/launch-config';
import { say } from '#ui/language/i18n';

export type TeamNames = Required<Pick<BattleLaunchConfig, 'blueTeamName' | 'redTeamName'>>;

/** Returns the names of both teams, with default names if none were given. */
export function teamNamesOf({ blueTeamName, redTeamName }: Partial<TeamNames>): TeamNames {
  return {
    blueTeamName: blueTeamName || say('天庭战队', 'CELESTIAL'),
    redTeamName: redTeamName || say('妖盟战队', 'DEMON'),
  };
}
