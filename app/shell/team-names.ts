import type { BattleLaunchConfig } from '#battle/launch-config';
import { translate } from '#shared/text/translate';
import { say } from '#ui/language/i18n';

export type TeamNames = Required<Pick<BattleLaunchConfig, 'blueTeamName' | 'redTeamName'>>;

/**
 * Returns the names of both teams as the player reads them. Launches and stored replays contain Chinese names,
 * names that were typed, or none.
 */
export function teamNamesOf({ blueTeamName, redTeamName }: Partial<TeamNames>): TeamNames {
  return {
    blueTeamName: translate(blueTeamName || '') || say('天庭战队', 'CELESTIAL'),
    redTeamName: translate(redTeamName || '') || say('妖盟战队', 'DEMON'),
  };
}
