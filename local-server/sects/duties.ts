/*
 * Reports a player's sect status and handles the daily check-in and gold donations. Both of these
 * first require a membership, then settle the prize or payment and note the action in the
 * account's book, and finally pass through `contribute`, which credits the member and lets the
 * sect grow. Wallet and book go by account, while membership and contribution go by role.
 */
import type { MySectStatus } from '#shared/account-api/sects';
import { economyWeek } from '#shared/economy/economy-day';
import { gold, jade } from '#shared/economy/reward-grants';
import { growSect, mayReviewApplications, SECT_CHECK_IN } from '#shared/social/sect-rules';
import { openBook, writeInBook } from '../events/account-book';
import { readBalances } from '../wallet/holdings';
import { applyLedger } from '../wallet/ledger';
import { applicationsTo } from './membership';
import { questsOf } from './quests';
import {
  type Actor,
  describeOwnSect,
  membershipOf,
  requireMembership,
  type Sect,
  saveSect,
} from './sect-records';

/*
 * Daily tasks of sect members. Progress is stored for the account, so changing sect or region does not pay
 * twice.
 */

export const CHECK_IN_ACTION = 'sect_check_in';

export function readStatus(actor: Actor): MySectStatus {
  const { server } = actor;
  const book = openBook(actor);
  // Without a sect both stay empty, yet today's check-in is still reported, because it comes from
  // the book.
  const { sect, role = null } = membershipOf(server, actor.roleId) ?? {};
  return {
    sectId: sect?.sectId ?? null,
    mySect: sect ? describeOwnSect(server, sect) : null,
    myRole: role,
    checkedInToday: book.count(CHECK_IN_ACTION, 'day') > 0,
    applications: sect && mayReviewApplications(role) ? applicationsTo(server, sect.sectId) : [],
    weeklyQuests: sect ? questsOf(book) : [],
  };
}

export function checkIn(actor: Actor) {
  const { sect } = requireMembership(actor);
  writeInBook(actor, (book) => {
    book.claim({
      id: CHECK_IN_ACTION,
      span: 'day',
      prizes: [gold(SECT_CHECK_IN.spiritStone), jade(SECT_CHECK_IN.jade)],
    });
    // The claim above is for the prize; this count is what `readStatus` reads for
    // `checkedInToday`.
    book.add(CHECK_IN_ACTION);
  });
  contribute(actor, sect, SECT_CHECK_IN.sectActivity);
  return { reward: SECT_CHECK_IN, balances: readBalances(actor.server, actor.accountId) };
}

export function donate(actor: Actor, amount: number) {
  const { server, accountId } = actor;
  const before = requireMembership(actor).sect;
  const balances = applyLedger(server, { accountId, reason: 'sect:donation', spend: [gold(amount)] });
  writeInBook(actor, (book) => book.add('sect_donation', amount));
  const sect = contribute(actor, before, amount);
  return { balances, sect, leveledUp: sect.level > before.level };
}

function contribute({ server, roleId }: Actor, before: Sect, amount: number): Sect {
  // The right-hand sides see the old row. With 30 in `weekly` from this week, a gift of 10 gives
  // 40; from an earlier week it gives 10, since the sum starts again at 0.
  server.db.run(
    `UPDATE sect_members SET contribution = contribution + ?1, weekly = IIF(week = ?2, weekly, 0) + ?1, week = ?2
     WHERE role_id = ?3`,
    ...[amount, economyWeek(server.clock.now()), roleId],
  );
  let growth = growSect(before, amount);
  // One large gift can pass several levels. Further rounds add 0, so the amount is not counted
  // twice.
  while (growth.contribution >= growth.nextLevelReq) growth = growSect(growth, 0);
  const sect = { ...before, ...growth };
  saveSect(server, sect);
  return sect;
}
