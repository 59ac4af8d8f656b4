/*
 * Translates the result of one player in a finished match into amounts per task event, and adds
 * them to the account's reward book in one write.
 */
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import type { MatchDetail, MatchPlayerStat } from '#shared/account-api/matches';
import type { TaskEvent } from '#shared/economy/progression';
import { GAME_MODES } from '#shared/matchmaking/game-modes';
import { type Owner, writeInBook } from './account-book';

/** Records a finished match for the tasks and missions of one of its players. */
export function recordMatchProgress(owner: Owner, match: MatchDetail, player: MatchPlayerStat): void {
  const won = player.team === match.winner;
  const role = HERO_DATA_TABLE.get(player.heroId)?.role;
  const queue = GAME_MODES.get(match.modeId)?.queue;
  const amounts: Record<TaskEvent, number | boolean> = {
    match_played: true,
    match_won: won,
    kills: player.kills,
    assists: player.assists,
    mvp: player.mvp === 'mvp',
    ranked_played: queue === 'ranked',
    'mode:bot': won && (match.ruleset === 'bot' || queue === 'none'),
    'mode:match': true,
    'hero_played:坦克': role === '坦克',
    'hero_played:辅助': role === '辅助',
  };
  writeInBook(owner, (book) => {
    // Flags become 1 or 0 and counts stay as they are: a win with three assists adds 1 and 3.
    for (const [action, amount] of Object.entries(amounts)) book.add(action, Number(amount));
  });
}
