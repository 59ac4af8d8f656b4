/*
 * Enters offline and visits the windows that would otherwise depend on an account. The mail, tasks
 * and friends still open, while the tribunal asks the visitor to sign in.
 */
import type { Route } from '../route.ts';
import { enterOffline } from '../ways-in.ts';

/** What the social window, the profile and the tribunal show without an account. */
export const route: Route = {
  async walk(visitor) {
    await enterOffline(visitor);
    await visitor.press('仙邮', 'Mail');
    await visitor.see('领取附件', 'Claim gift');
    await visitor.stop('mail');
    await visitor.press('仙务公告', /^Tasks/);
    await visitor.stop('tasks');
    await visitor.press('道友录', /^Friends/);
    await visitor.stop('friends');
    await visitor.press(/^关闭$/, /^Close$/);
    // Without the exact match, a longer title that contains these words would be found too.
    await visitor.pressOn(visitor.page.getByTitle(visitor.say('个人主页', 'Profile'), { exact: true }));
    await visitor.press('战绩', 'History');
    await visitor.stop('history');
    await visitor.press('天衡司', 'Tribunal');
    await visitor.see('前往登录', 'Sign in');
    await visitor.stop('tribunal');
  },
};
