import type { Vec2 } from '#core/model/basics';
import type { Route } from '../route.ts';
import { Thumbs } from '../thumbs.ts';
import type { Visitor } from '../visitor.ts';

const STICK = { x: 160, y: 300 };
const UP_THE_LANE = { x: 42, y: -42 };

/** A duel's first minute under two thumbs, from either end of the map. */
export const route: Route = {
  only: 'phone',
  async walk(visitor) {
    // A build without models or voices has no lists of them.
    visitor.expectFailure(/404 for .*manifest\.json/);
    for (const side of ['blue', 'red']) await play(visitor, side);
  },
};

async function play(visitor: Visitor, side: string): Promise<void> {
  const { page } = visitor;
  const until = (condition: string) =>
    page.waitForFunction(
      `(({ self, units }, hero) => ${condition})(battle.mobileHud.lastHudState, battle.getLocalHeroRenderState())`,
    );
  await visitor.open(`?autostart=1v1&hero=valeria_hex_sheriff&tier=novice&seed=1&quality=low&side=${side}`);
  await page.waitForFunction('window.battle?.mobileHud.lastHudState?.self');
  await page.evaluate('battle.camera.setFlipRedSide(true)');
  const thumbs = await Thumbs.on(page);

  await thumbs.tap('levelup_0');
  await until('self.skillLevels[0] === 1');
  await visitor.stop(`${side}-fountain`);

  const offer = await page.evaluate<Vec2>('battle.mobileHud.buildDynamicRects().find(({ item }) => item)');
  const gold = await page.evaluate<number>('battle.getHudSnapshot().self.gold');
  await thumbs.tap({ x: offer.x + 20, y: offer.y + 20 });
  await until(`self.gold < ${gold}`);

  const home = await page.evaluate<Vec2>('(({ x, y }) => ({ x, y }))(battle.getLocalHeroRenderState())');
  await thumbs.hold(1, STICK, UP_THE_LANE);
  await until(`${side === 'blue' ? 1 : -1} * (hero.y - ${home.y}) > 1500`);
  await thumbs.hold(2, 'skill_0', { x: -20, y: -60 });
  await visitor.stop(`${side}-aiming`);
  await thumbs.lift(2);
  await until('self.cooldownsSec[0] > 0');
  await thumbs.cancelAll();
  await until('Math.hypot(hero.vx, hero.vy) < 1');

  await thumbs.tap('recall');
  await until('self.recalling');
  await until('self.inShopZone');
}
