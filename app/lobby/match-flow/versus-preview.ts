/*
 * Turns the choices made before a match into the roster and match information for its launch. The
 * player comes first, then the allied bots, then the enemies, with lanes and spells for the bots
 * worked out on the way.
 */
import { startingSpells } from '#app/lobby/loadout/spell-choice';
import { assignLanesToHeroes } from '#battle/host/lane-assignment';
import type { PlayTeam } from '#core/model/basics';
import type { RunePage } from '#core/model/runes';
import type { SeatRole } from '#core/model/systems';
import { defaultSpellsForLane, LANE_FILL_ORDER } from '#shared/lanes/lane-defaults';
import type { MatchRosterEntry, MatchStartInfo } from '#shared/lobby/lobby-records';
import { botSeat, type Lineup, LOCAL_PLAYER_ID } from './bot-lineup';

export interface MatchFlowChoice extends Lineup {
  modeId: string;
  aiTier: string;
  localHeroId: string;
  localLane: SeatRole;
  skinId: string;
  spells: string[];
  runePage: RunePage;
}

/**
 * The choices together with the preview built from them. Changing a choice afterwards would leave
 * the preview outdated, so build both anew.
 */
export interface MatchFlowLaunchRequest extends MatchFlowChoice {
  vsMatchPreview: MatchStartInfo;
}

/** The match as the versus screen shows it. Bots get their lanes by the host's own rule. */
export function buildVsMatchPreview(choice: MatchFlowChoice, playerName: string): MatchStartInfo {
  const { modeId, aiTier, localHeroId: heroId, localLane: lane, skinId, spells } = choice;
  // Lanes are matched to heroes by index. Blue bots count from 1 because the player is on that
  // team: allyHeroes[0] gets 1, but enemyHeroes[0] gets 0.
  const bots = (team: PlayTeam, heroIds: string[], lanes: readonly SeatRole[]): MatchRosterEntry[] =>
    assignLanesToHeroes(heroIds, lanes).map((botLane, index) => ({
      ...botSeat(team, team === 'blue' ? index + 1 : index),
      heroId: heroIds[index],
      team,
      rank: null,
      isBot: true,
      lane: botLane,
      spells: startingSpells(modeId, defaultSpellsForLane(botLane)),
    }));
  // The player's lane is withheld from the allies. With 'mid' taken, they share the remaining
  // lanes, while the enemies can fill all of them.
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
      ...bots(
        'blue',
        choice.allyHeroes,
        LANE_FILL_ORDER.filter((free) => free !== lane),
      ),
      ...bots('red', choice.enemyHeroes, LANE_FILL_ORDER),
    ],
  };
}
