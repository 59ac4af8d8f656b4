/*
 * Turns one player's part in a settled match into amounts that are added to the account's reward
 * book under the names of task events.
 */
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import type { MatchDetail, MatchPlayerStat } from '#shared/account-api/matches';
import type { TaskEvent } from '#shared/economy/progression';
import { GAME_MODES } from '#shared/matchmaking/game-modes';
import { type Owner, writeInBook } from './account-book';

/** What a settled match does for the tasks and missions of one of its players. */
export function recordMatchDeeds(owner: Owner, match: MatchDetail, player: MatchPlayerStat): void {
  const won = player.team === match.winner;
  const isRanked = GAME_MODES.get(match.modeId)?.queue === 'ranked';
  const role = HERO_DATA_TABLE.get(player.heroId)?.role;
  // The `Record` type demands an entry for each `TaskEvent`, so a new event can't be forgotten
  // here. A hero missing from the table has no role and counts for neither role task.
  const deeds: Record<TaskEvent, number | boolean> = {
    match_played: true,
    match_won: won,
    kills: player.kills,
    assists: player.assists,
    mvp: player.mvp === 'mvp',
    ranked_played: isRanked,
    'mode:bot': match.ruleset === 'bot' && won,
    'mode:match': match.ruleset !== 'bot',
    'hero_played:坦克': role === '坦克',
    'hero_played:辅助': role === '辅助',
  };
  writeInBook(owner, (book) => {
    // `Number` turns true into 1 and false into 0, so a win adds 1 and five kills add 5.
    for (const [deed, amount] of Object.entries(deeds)) book.add(deed, Number(amount));
  });
}
