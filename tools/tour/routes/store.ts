/*
 * Leads a guest through the store, from the shelves of its home page to purchases, a gift code, a
 * free claim and the exchange. What he cannot earn during the route is put into his account by
 * give, straight through the server's ledger. Each such grant comes before the window that needs
 * it is opened.
 */
import { AD_FREE_PASS } from '#server/rewards/videos';
import { applyLedger, type Unlock } from '#server/wallet/ledger';
import { DAY_MS } from '#shared/economy/economy-day';
import { item, type RewardGrant } from '#shared/economy/reward-grants';
import type { Route } from '../route.ts';
import type { Visitor } from '../visitor.ts';
import { enterAsGuest } from '../ways-in.ts';

/** A new account spends its welcome gift, runs out of money, and earns more. */
export const route: Route = {
  async walk(visitor) {
    await enterAsGuest(visitor);
    give(visitor, item('king_crystal', 1));
    await visitor.press(/仙宝阁|仙宝商城/, /Store/);
    await visitor.see('天阙名将', 'Celestial Heroes');
    await visitor.stop('home');
    await visitor.press(/^新品$/, /^New$/);
    await visitor.stop('home-new');
    await visitor.press(/^促销$/, /^Sale$/);
    await visitor.stop('home-sale');
    await visitor.press(/^返场$/, /^Return$/);
    await visitor.stop('home-return');

    await visitor.press(/^商品$/, /^Goods$/);
    await visitor.press('4800金', '4800G');
    await visitor.stop('question');
    await visitor.press('购买', /^Buy$/);
    await visitor.see('购买成功', 'Purchased');
    await visitor.stop('heroes');
    // The refused purchase answers with status 400. It has to be announced before the press, as
    // the request starts with it.
    visitor.expectFailure(/400 for .*store\/buy/);
    await visitor.press('688钻', '688D');
    await visitor.press('道具', 'Items');
    // The first press chooses the item and the second one confirms the purchase.
    await visitor.press('立即购买', /^Buy$/);
    await visitor.press('购买', /^Buy$/);
    await visitor.see('已售罄', 'Sold Out');
    await visitor.stop('items');

    await visitor.press('全部免费获取途径', 'See how to earn');
    await visitor.stop('earn');
    // The route types no code: pressing it here has to fill the text box, which Enter then
    // submits.
    await visitor.press('QIONGSHA');
    await visitor.page.getByRole('textbox').press('Enter');
    await visitor.see('兑换成功', 'Redeemed');
    await visitor.press('购买记录', 'Orders');
    await visitor.stop('orders');
    // The pass lasts for one day and lets the visitor claim the reward directly, without a video.
    give(visitor, { ...AD_FREE_PASS, forMs: DAY_MS });
    await visitor.press('视频福利', 'Video rewards');
    await visitor.press('直接领取', /^Claim$/);
    await visitor.see('已到账', 'Received');
    await visitor.stop('videos');

    await visitor.press(/^兑换$/, /^Exchange$/);
    await visitor.press('英雄碎片', 'Heroes');
    await visitor.stop('fragments');
    await visitor.press('星耀水晶', 'Star Vault');
    await visitor.stop('crystals');
  },
};

function give({ server: { server } }: Visitor, grant: RewardGrant | Unlock): void {
  // The query takes an account without a condition, so it finds the right one only while the
  // server has a single account. This route brings no companion.
  const { id: accountId } = server.db.get<{ id: string }>('SELECT id FROM accounts')!;
  applyLedger(server, { accountId, reason: 'tour', grant: [grant] });
}
