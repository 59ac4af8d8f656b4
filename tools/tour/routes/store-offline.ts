/*
 * Buys goods and changes the profile without an account, then enters a second time to check that
 * the balance is still there.
 */
import type { Route } from '../route.ts';
import { enterOffline } from '../ways-in.ts';

/** The store with the wallet of the device, which survives a reload. */
export const route: Route = {
  async walk(visitor) {
    await enterOffline(visitor);
    await visitor.press(/仙宝阁|仙宝商城/, /Store/);
    await visitor.see('天阙名将', 'Celestial Heroes');
    await visitor.press(/^商品$/, /^Goods$/);
    await visitor.press('皮肤', 'Skins');
    await visitor.stop('skins');
    await visitor.press('道具', 'Items');
    // Nothing matches this search, which gives the empty list. It must be cleared again before the
    // purchase, or there would be nothing to buy.
    await visitor.page.getByRole('textbox').fill('???');
    await visitor.stop('no-match');
    await visitor.page.getByRole('textbox').fill('');
    await visitor.press('立即购买', /^Buy$/);
    await visitor.press('购买', /^Buy$/);
    await visitor.press('礼包', 'Packs');
    await visitor.stop('packs');
    await visitor.press(/^福利$/, /^Rewards$/);
    await visitor.stop('videos');
    await visitor.press(/^账号$/, 'Profile');
    await visitor.press('峡谷战神', 'War God of the Rift');
    await visitor.stop('account');
    await enterOffline(visitor);
    await visitor.see('15,800');
  },
};
