/*
 * Turns a chosen pairing into the match record that the versus and loading screens show, without
 * asking a server. The local player comes first on the blue team, then the blue bots, then the red
 * ones. Ranks are null throughout, so a caller who knows the player's rank has to add it.
 */
import { getModeRules } from '#core/map/mode-rules';
import type { PlayTeam } from '#core/model/basics';
import type { RunePage } from '#core/model/runes';
import type { SeatRole } from '#core/model/systems';
import type { MatchRosterEntry, MatchStartInfo } from '#shared/lobby/lobby-records';
import { spellsForLane } from '#shared/lobby/mode-spells';
import { botSeat, type Lineup, LOCAL_PLAYER_ID } from './bot-lineup';

/** The heroes and players of both teams. */
export interface Pairing extends Lineup {
  modeId: string;
  aiTier?: string;
  localHeroId: string;
  localLane?: SeatRole;
  skinId?: string;
  spells?: string[];
}

export interface MatchFlowChoice extends Pairing {
  aiTier: string;
  localLane: SeatRole;
  skinId: string;
  spells: string[];
  runePage: RunePage;
}

export interface MatchFlowLaunchRequest extends MatchFlowChoice {
  vsMatchPreview: MatchStartInfo;
}

/** Creates the data for the versus screen. In practice, there are only dummies to fight. */
export function buildVsMatchPreview(choice: Pairing, playerName: string): MatchStartInfo {
  const { modeId, aiTier, localHeroId: heroId, localLane: lane, skinId, spells } = choice;
  // Training modes get no red entries, whatever enemy heroes were chosen. The enemy lanes then go
  // unread.
  const enemyHeroes = getModeRules(modeId).isTrainingMode ? [] : choice.enemyHeroes;
  // The local player sits before his bots, so two allies get the seats 1 and 2, while red bots
  // start at 0. Lanes are read by the hero's index, so both lists must have the same order.
  const bots = (team: PlayTeam, heroIds: string[], lanes: SeatRole[]): MatchRosterEntry[] =>
    heroIds.map((botHeroId, index) => ({
      ...botSeat(team, team === 'blue' ? index + 1 : index),
      heroId: botHeroId,
      team,
      rank: null,
      isBot: true,
      lane: lanes[index]!,
      spells: spellsForLane(modeId, lanes[index]!),
    }));
  return {
    matchId: 'local_match',
    playerId: LOCAL_PLAYER_ID,
    wsPath: '',
    mapMode: modeId,
    ruleset: modeId,
    aiTier,
    roster: [
      {
        playerId: LOCAL_PLAYER_ID,
        name: playerName,
        heroId,
        skinId,
        team: 'blue',
        rank: null,
        isBot: false,
        lane,
        spells,
      },
      ...bots('blue', choice.allyHeroes, choice.allyLanes),
      ...bots('red', enemyHeroes, choice.enemyLanes),
    ],
  };
}
