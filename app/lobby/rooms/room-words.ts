import { type ModeNames, modeNames } from '#catalog/mode-cards';
import { getModeRules } from '#core/map/mode-rules';
import type { PlayTeam } from '#core/model/basics';
import type { CustomRoomView } from '#shared/lobby/lobby-records';
import { modeIdFromMatchInfo } from '#shared/lobby/match-modes';
import { GAME_MODE_OPTIONS } from '#shared/matchmaking/game-modes';
import { say } from '#ui/language/i18n';

const USUAL_RULES: ReadonlyMap<string, ModeNames> = new Map([
  ['match', ['匹配', 'Normal']],
  ['ranked', ['排位', 'Ranked']],
]);

/** The name of a room's map or rules. Maps that are named after a team size are shown as that size. */
export function roomChoiceName(id: string): string {
  return say(...(USUAL_RULES.get(id) ?? modeNames(id)));
}

const { mapModes, rulesets } = GAME_MODE_OPTIONS.custom;

/** The shrinking ring is offered among the rules, because it closes on the large map. */
export const ROOM_MAPS = mapModes.filter((id) => id !== 'royale');

/** Ranked matches differ from others only in their draft, which rooms do not have. */
const ROOM_RULES = rulesets.filter((id) => id !== 'ranked' && id !== 'doom_bots');

/** Special rules come with their map, so rooms on other maps cannot have them. */
export function roomRulesOn(mapMode: string): string[] {
  const mapUnder = (ruleset: string) => getModeRules(modeIdFromMatchInfo(mapMode, ruleset)).mapVariant;
  return ROOM_RULES.filter((ruleset) => mapUnder(ruleset) === mapUnder('match'));
}

export function freeSeatsIn(room: CustomRoomView, team: PlayTeam): number {
  return teamSizeIn(room) - room.members.filter((member) => member.team === team).length;
}

export function teamSizeIn({ mapMode, ruleset }: Pick<CustomRoomView, 'mapMode' | 'ruleset'>): number {
  return getModeRules(modeIdFromMatchInfo(mapMode, ruleset)).teamSize;
}
