/*
 * Prepares a guest's account directly on the server and then looks at it through the interface. A
 * recorded match, a report that counts against the role, and the earned frames are stored before
 * the profile is opened, because its tabs and the later appeal show just these. Filing a ticket
 * and the appeal come last and start from the same profile.
 */
import { findRole } from '#server/roles/roles';
import { recordMatch } from '#server/testing/acquaintances';
import { applyLedger } from '#server/wallet/ledger';
import { EARNED_FRAMES } from '#shared/economy/earned-frames';
import { item } from '#shared/economy/reward-grants';
import type { Route } from '../route.ts';
import type { Visitor } from '../visitor.ts';
import { enterAsGuest } from '../ways-in.ts';

/** The sections of a profile with a match, a penalty and frames to wear, a support ticket and an appeal. */
export const route: Route = {
  async walk(visitor) {
    await enterAsGuest(visitor);
    const { server } = visitor.server;
    // The guest who has just entered owns the only role, so the query needs no condition.
    const { id } = server.db.get<{ id: string }>('SELECT id FROM roles')!;
    // Names no columns, so the values must follow the table's own order. The three placeholders
    // take the recorded match, the role and the time.
    const verdict = "INSERT INTO match_reports VALUES (NULL, ?, 'another', ?, 'afk', '', 'auto', ?)";
    // The match is recorded while the arguments are evaluated, so it exists before the report that
    // refers to it. The time comes from the server's clock, not the machine's.
    server.db.run(verdict, recordMatch(server, [id]), id, server.clock.now());
    const { accountId } = findRole(server, id)!;
    applyLedger(server, { accountId, reason: 'tour', grant: EARNED_FRAMES.map((frame) => item(frame, 1)) });
    await seeProfile(visitor);
    await fileTicketAndAppeal(visitor);
  },
};

async function seeProfile(visitor: Visitor): Promise<void> {
  await visitor.pressOn(visitor.page.getByTitle(visitor.say('个人主页', 'Profile'), { exact: true }));
  await visitor.see('100%');
  // The model is awaited only on larger screens.
  if (!visitor.isPhone) await visitor.page.getByRole('dialog').locator('[data-hero-loaded="true"]').waitFor();
  await visitor.stop('home');
  for (const [zh, en] of [
    ['游戏', 'Heroes'],
    ['荣誉', 'Honors'],
    ['名片', 'Card'],
    ['装扮', 'Style'],
    ['战绩', 'History'],
  ] as const) {
    // The search is limited to tabs inside the dialog, so the same word elsewhere on the page
    // cannot be hit.
    await visitor.pressOn(
      visitor.page.getByRole('dialog').getByRole('tab', { name: visitor.say<string>(zh, en) }),
    );
    // Opens the match that was recorded before the walk.
    if (en === 'History') await visitor.press('胜利', 'WIN');
    // One of the earned frames granted earlier; without the grant there would be none to try on.
    if (en === 'Style') await visitor.press('赛季星辉头像框', 'Starlit Season Frame');
    await visitor.stop(en.toLowerCase());
  }
}

async function fileTicketAndAppeal(visitor: Visitor): Promise<void> {
  await visitor.press('反馈 BUG', 'Report a bug');
  await visitor.page.locator('textarea').fill('The dragon walked through a wall.');
  await visitor.stop('feedback');
  await visitor.press('提交反馈', /^Submit$/);
  await visitor.see('待受理', 'Bug · Open');
  await visitor.stop('tickets');
  await visitor.page.keyboard.press('Escape');
  await visitor.press('天衡司', 'Tribunal');
  // There is something to object to only because of the report inserted at the start.
  await visitor.press('我有异议', 'Submit Appeal');
  await visitor.page.locator('textarea').fill('My line was down.');
  await visitor.press('提交申诉', 'Confirm Appeal');
  await visitor.see('申诉待复核', 'Pending Review');
  await visitor.stop('tribunal');
}
