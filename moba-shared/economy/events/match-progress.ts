/*
 * Turns one finished match into additions to the player's tallies, one for each TaskEvent. Tasks
 * and missions read their progress from these tallies later, so a match must be passed in once per
 * player: a repeated call counts it again.
 */
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import type { TaskEvent } from '#shared/economy/progression';
import type { RewardBook } from './reward-book';

export interface MatchProgress {
  heroId: string;
  kills: number;
  assists: number;
  won: boolean;
  isMvp: boolean;
  isRanked: boolean;
  isAgainstBots: boolean;
}

/** Records a finished match for the tasks and missions of one of its players. */
export function addMatchProgress(book: RewardBook, match: MatchProgress): void {
  const { won, isAgainstBots } = match;
  const role = HERO_DATA_TABLE.get(match.heroId)?.role;
  // The Record type demands an entry for each TaskEvent, so a new event does not compile until it
  // is counted here.
  const amounts: Record<TaskEvent, number | boolean> = {
    match_played: true,
    match_won: won,
    kills: match.kills,
    assists: match.assists,
    mvp: match.isMvp,
    ranked_played: match.isRanked,
    'mode:bot': isAgainstBots && won,
    'mode:match': true,
    'hero_played:坦克': role === '坦克',
    'hero_played:辅助': role === '辅助',
  };
  // Number turns true into 1 and false into 0: a lost match with 5 kills adds 5 to kills and 0 to
  // match_won.
  for (const [action, amount] of Object.entries(amounts)) book.add(action, Number(amount));
}
