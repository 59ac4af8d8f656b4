/*
 * Reads the smaller weekly and daily extras, and records the daily skin vote. A vote is a claim in
 * the reward book together with a row in `skin_votes`, from which the totals are counted when they
 * are read.
 */
import type { EventsExtras } from '#shared/account-api/events';
import { economyDayKey } from '#shared/economy/economy-day';
import { SKIN_VOTE_CANDIDATES, SKIN_VOTE_GOLD, WEEKEND_BUFFS } from '#shared/economy/events/event-tables';
import { gold } from '#shared/economy/reward-grants';
import type { Call } from '../frame/subject';
import { weeklyFreeHeroIds } from '../store/catalog';
import { writeInBook } from './account-book';
import { isBoosted } from './boosts';

export const VOTE_TABLES = `
  CREATE TABLE skin_votes (
    account_id TEXT NOT NULL REFERENCES accounts, day_key TEXT NOT NULL, skin_id TEXT NOT NULL,
    PRIMARY KEY (account_id, day_key)
  );
  CREATE INDEX skin_votes_by_skin ON skin_votes (skin_id);
`;

export function readExtras(call: Call): EventsExtras {
  const { db, clock } = call.server;
  const sql = 'SELECT skin_id FROM skin_votes WHERE account_id = ? AND day_key = ?';
  const vote = db.get<{ skin_id: string }>(sql, call.accountId, economyDayKey(clock.now()));
  const candidates = SKIN_VOTE_CANDIDATES.map(({ heroId, skinId, tagZh, tagEn }) => ({
    heroId,
    id: skinId,
    tag: call.language === 'zh' ? tagZh : tagEn,
    votes: db.get<{ votes: number }>('SELECT COUNT(*) AS votes FROM skin_votes WHERE skin_id = ?', skinId)!
      .votes,
  }));
  return {
    skinVote: { votedSkinId: vote?.skin_id ?? '', candidates: candidates.sort((a, b) => b.votes - a.votes) },
    weekendBuffs: { activeIds: WEEKEND_BUFFS.map(({ id }) => id).filter((id) => isBoosted(call, id)) },
    weeklyFree: weeklyFreeHeroIds(clock.now()),
  };
}

export function voteForSkin(call: Call, skinId: string): void {
  writeInBook(call, (book) => {
    // The claim comes first: if it is refused, the row below is not written, and the vote already
    // cast today stays as it is.
    book.claim({ id: 'skin_vote', span: 'day', prizes: [gold(SKIN_VOTE_GOLD)] });
    call.server.db.run(
      'INSERT OR REPLACE INTO skin_votes VALUES (?, ?, ?)',
      call.accountId,
      economyDayKey(book.keeper.now),
      skinId,
    );
  });
}
