import type { BattleLaunchConfig } from '#battle/launch-config';
import type { PlayTeam } from '#core/model/basics';
import type { TextPair } from '#shared/text/text-pair';
import { translate } from '#shared/text/translate';
import { say } from '#ui/language/i18n';

export type TeamNames = Required<Pick<BattleLaunchConfig, 'blueTeamName' | 'redTeamName'>>;

const USUAL_NAMES: Record<PlayTeam, TextPair> = {
  blue: ['天庭战队', 'CELESTIAL'],
  red: ['妖盟战队', 'DEMON'],
};

/**
 * Returns the names of both teams as the player reads them. Launches, live matches and stored replays contain
 * Chinese names, names that were typed, or none.
 */
export function teamNamesOf(
  { blueTeamName, redTeamName }: Partial<TeamNames>,
  usualNames = USUAL_NAMES,
): TeamNames {
  return {
    blueTeamName: translate(blueTeamName || '') || say(...usualNames.blue),
    redTeamName: translate(redTeamName || '') || say(...usualNames.red),
  };
}
