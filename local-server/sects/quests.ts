/*
 * Weekly sect quests are worked out from the account's reward book, and nothing about them is
 * stored with the sect. Both ways to a reward, claimQuest for a member and the mail at the end of
 * a membership, take their state from questsOf and record the claim in the same book, so a change
 * of sect does not pay a quest twice.
 */
import type { SectQuest } from '#shared/account-api/sects';
import type { RewardBook } from '#shared/economy/events/reward-book';
import { SECT_QUESTS } from '#shared/social/sect-rules';
import { openBook, writeInBook } from '../events/account-book';
import { refuse } from '../frame/refusal';
import type { Server } from '../frame/server';
import { sendMail } from '../mail/mail';
import { findRole } from '../roles/roles';
import { readBalances } from '../wallet/holdings';
import { type Actor, requireMembership, type Sect } from './sect-records';

export function claimQuest(actor: Actor, id: string) {
  requireMembership(actor);
  writeInBook(actor, (book) => {
    const { done, rewards } = questsOf(book).find((quest) => quest.id === id) ?? refuse('NOT_FOUND');
    if (!done) refuse('TASK_NOT_COMPLETE');
    // A quest that was claimed before is still done and gets this far; the claim itself then
    // refuses it.
    book.claim({ id, span: 'week', prizes: rewards });
  });
  return { balances: readBalances(actor.server, actor.accountId) };
}

export function questsOf(book: RewardBook): SectQuest[] {
  return SECT_QUESTS.map(({ action, ...quest }) => {
    const progress = book.count(action, 'week');
    return {
      ...quest,
      progress,
      done: progress >= quest.target,
      claimed: book.timesClaimed(quest.id, 'week') > 0,
    };
  });
}

/** Only members can claim rewards. Those that a member has earned follow by mail when the membership ends. */
export function mailEarnedRewards(server: Server, { nameZh: sectName }: Sect, roleId: string): void {
  const owner = { server, accountId: findRole(server, roleId)!.accountId };
  for (const { id, done, claimed, titleZh, titleEn, rewards } of questsOf(openBook(owner))) {
    if (!done || claimed) continue;
    // Marks the quest as claimed without paying, because the prizes travel as attachments of the
    // mail. Prizes here would pay twice.
    writeInBook(owner, (book) => book.claim({ id, span: 'week', prizes: [] }));
    const params = { quest: { zh: titleZh, en: titleEn }, sectName };
    sendMail(server, roleId, {
      category: 'sect',
      topic: 'sect.weekly_reward',
      params,
      attachments: [...rewards],
    });
  }
}
