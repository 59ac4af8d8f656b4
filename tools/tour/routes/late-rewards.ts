/*
 * Walks a guest through rewards that depend on stored data, which the walk writes straight into
 * the server's database while the client is between two entries. The first entry gives the guest a
 * role, the data is written for it, and the second entry shows the result: season mail, horn items
 * for the world chat, and a hero pack. The chat and the pack rely on items granted together with
 * the season change.
 */
import { openSeason } from '#server/matches/ladder';
import { writeStanding } from '#server/matches/standings';
import { applyLedger } from '#server/wallet/ledger';
import { item } from '#shared/economy/reward-grants';
import { RANKED_CONFIG } from '#shared/matchmaking/ranked-config';
import type { Route } from '../route.ts';
import type { Visitor } from '../visitor.ts';
import { enterAsGuest, seeLobby } from '../ways-in.ts';

/**
 * Things that arrive later: the reward for a season that has ended, chat that a horn item unlocks, and a pack
 * that takes owned items into account.
 */
export const route: Route = {
  async walk(visitor) {
    await visitor.drawLess();
    await enterAsGuest(visitor);
    // Needs the role from the entry above. The page is then opened again, so that the client
    // enters with the changed data.
    endSeason(visitor);
    await visitor.open();
    await visitor.press('进入游戏', /^Enter$/);
    await seeLobby(visitor);
    await visitor.press('仙邮', 'Mail');
    await visitor.press('赛季奖励', 'Season Rewards');
    await visitor.stop('season-mail');
    await visitor.press('领取附件', 'Claim gift');
    await visitor.see('已领取', 'Claimed');
    await visitor.stop('season-claimed');

    await visitor.press('世界传音', 'World chat');
    await speak(visitor, visitor.say('晚上好，各位仙友', 'Good evening, everybody'));
    // The horn is chosen after an ordinary line was sent, so the log holds both kinds of message
    // for the picture.
    await visitor.press(/^传音喇叭/, /^Realm Horn/);
    await visitor.stop('horn-ready');
    await speak(
      visitor,
      visitor.say('五排缺一个稳健中单，金丹以上来！', 'Ranked five needs a solid mid laner, come along!'),
    );
    await visitor.stop('horn-line');
    await visitor.press('关闭', 'Close');

    await visitor.press(/^(仙途)?活动/, /^Events/);
    await visitor.press(/^背包$/, /^Bag$/);
    const heroes = visitor.page.getByRole('dialog').last().getByRole('combobox').last();
    await heroes.selectOption('orik');
    await visitor.stop('pack-owned');
    // This hero was granted for a limited time only, so the pack shows another state than for the
    // one before.
    await heroes.selectOption('kazar');
    await visitor.stop('pack-on-trial');
  },
};

/**
 * Takes the last dialog and its last text box, then waits for the words in the log, so a picture
 * taken afterwards contains them.
 */
async function speak({ page }: Visitor, words: string): Promise<void> {
  await page.getByRole('dialog').last().getByRole('textbox').last().fill(words);
  await page.keyboard.press('Enter');
  await page.getByRole('log').getByText(words).waitFor();
}

/** Gives the only player of this server a high rank, and ends the season. */
function endSeason({ server: { server } }: Visitor): void {
  const { id, accountId } = server.db.get<{ id: string; accountId: string }>(
    'SELECT id, account_id AS accountId FROM roles ORDER BY created_at DESC',
  )!;
  const [first] = RANKED_CONFIG.seasons;
  // The standing is first written as one of the open season. The UPDATE below then moves this row
  // to the first configured season, so it has to come second.
  writeStanding(server, id, { ...openSeason(), rung: 28, lp: 40, placementLeft: 0 });
  server.db.run('UPDATE standings SET season_id = ? WHERE role_id = ?', first!.id, id);
  // The hero is lent for 1e8 ms, which is 100,000 seconds or almost 28 hours, so the loan outlasts
  // the walk.
  applyLedger(server, {
    accountId,
    reason: 'tour',
    grant: [item('speaker_horn', 3), item('hero_choice_pack', 1), { type: 'hero', id: 'kazar', forMs: 1e8 }],
  });
}
