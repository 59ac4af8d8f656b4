import { rewarded, type WaitingWin } from '#adventure/save/stage-wins';
import { migrateStoredCharacter } from '#adventure/world/characters/character-repair';
import { refuse } from '../frame/refusal';
import type { Adventurer } from './stage-profiles';

type Roster = Record<string, unknown>;

/**
 * Pays heroes for the trials that they have won on other devices while they were played. Returns the same roster if there
 * are none.
 */
export function addMissedWins(player: Adventurer, played: Roster, stored: Roster): Roster {
  let joined = played;
  for (const heroId of Object.keys(played)) {
    const { character: hero } = migrateStoredCharacter(played[heroId], heroId);
    const { stageStars, paidRuns } = migrateStoredCharacter(stored[heroId], heroId).character;
    let missing = stageStars - hero.stageStars;
    if (missing <= 0) continue;
    const missed: WaitingWin[] = [];
    for (const win of findWins(player, { heroId, paidRuns, besides: hero.paidRuns })) {
      if (missing <= 0) break;
      missing -= win.stars;
      missed.push(win);
    }
    if (missing !== 0) refuse('VERSION_CONFLICT');
    joined = { ...joined, [heroId]: missed.reduceRight(rewarded, hero) };
  }
  return joined;
}

/**
 * The latest come first. Heroes only remember their latest runs. Of the others, one may still be waiting for its payment
 * on the device that has won it, so those that were surely paid precede them.
 */
function findWins(
  { server, accountId }: Adventurer,
  { heroId, paidRuns = [], besides = [] }: { heroId: string; paidRuns?: string[]; besides?: string[] },
): WaitingWin[] {
  return server.db.all<WaitingWin>(
    `SELECT id AS runId, ?2 AS heroId, floor, stars, stones + first_clear_bonus AS stones FROM stage_runs
     WHERE account_id = ?1 AND ticket ->> 'heroId' = ?2 AND stars > 0
       AND id NOT IN (SELECT value FROM json_each(?4))
     ORDER BY id IN (SELECT value FROM json_each(?3)) DESC, finished_at DESC`,
    ...[accountId, heroId, JSON.stringify(paidRuns), JSON.stringify(besides)],
  );
}
