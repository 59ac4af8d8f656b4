import type { MatchDetail, MatchPlayerStat } from '#shared/account-api/matches';
import { addMatchProgress } from '#shared/economy/events/match-progress';
import { GAME_MODES } from '#shared/matchmaking/game-modes';
import { type Owner, writeInBook } from './account-book';

export function recordMatchProgress(owner: Owner, match: MatchDetail, player: MatchPlayerStat): void {
  writeInBook(owner, (book) =>
    addMatchProgress(book, {
      ...player,
      won: player.team === match.winner,
      isMvp: player.mvp === 'mvp',
      isRanked: GAME_MODES.get(match.modeId)?.queue === 'ranked',
      isAgainstBots: match.ruleset === 'bot',
    }),
  );
}
