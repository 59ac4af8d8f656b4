/*
 * Opens the windows of the open world one after another in a single offline game and photographs
 * them. Wealth, quest progress and the end of activities are set by script, while the windows
 * themselves are worked through their visible buttons. Most sections close what they opened,
 * because a press reaches only the top window. The last part tests travel: a practice run left for
 * another region, then a recall.
 */
import type { Route } from '../route.ts';
import { WorldPlayer } from '../world-player.ts';

/** All windows of the open world, and the rest of its header. */
export const route: Route = {
  async walk(visitor) {
    // This affects only pages opened later, so it has to come before the world is entered.
    await visitor.drawLess();
    const player = await WorldPlayer.enterOffline(visitor);
    const close = () => visitor.press('关闭', 'Close');

    await player.ask(`Object.assign(openWorld.world.player, { gold: 3200, spiritStones: 640 }),
      Object.assign(openWorld.world.player.materials, { spirit_herb: 5, star_iron: 3, demon_core: 2 }),
      openWorld.publish()`);
    // The gold, stones and materials given above pay for the purchase, the donation and the
    // brewing that follow.
    await visitor.press('装备', 'Shop');
    await player.stop('shop');
    await visitor.press(/^购买/, /^Buy/);
    await visitor.press('修行', 'Build');
    await player.stop('build');
    // The spells lie further down the same window, so they are scrolled into view for a second
    // picture.
    await visitor.page.getByText(visitor.say('仙术', 'Spells'), { exact: true }).scrollIntoViewIfNeeded();
    await player.stop('combos');
    await close();

    await visitor.press('宝阁', 'Pavilion');
    await visitor.press(/^捐献/, /^Donate/);
    await player.stop('sect');
    await visitor.press('炼丹炼器', 'Alchemy & Forge');
    await visitor.press('开炉炼丹', 'Brew Elixir');
    await player.stop('forge');
    await visitor.press('受限拍卖行', 'Auction House');
    await player.stop('auction');
    await close();

    await visitor.press('奇遇', 'Activities');
    await player.stop('activities');
    await visitor.press('立即开启', 'Launch');
    await player.wait(2);
    await player.stop('dojo');
    await visitor.press('刷新冷却', 'Reset cooldowns');
    // The practice is ended by script, so that the duel below starts from the ordinary world.
    await player.ask('openWorld.world.stopActivity()');

    await visitor.press('奇遇', 'Activities');
    await visitor.press('切磋', 'Duel');
    await player.wait(0.5);
    await player.stop('duel');
    await player.ask('openWorld.ring.cancel()');

    await visitor.press('英雄', 'Heroes');
    await player.stop('heroes');
    await close();
    await visitor.press('舆图', /^Map$/);
    await player.stop('map');
    await close();

    await visitor.press('菜单', 'Menu');
    await player.stop('menu');
    await visitor.press('九州传音', 'Chat');
    await player.stop('chat');
    await close();
    // The menu is opened anew for each of its windows, since closing one does not lead back to it.
    await visitor.press('菜单', 'Menu');
    await visitor.press('组队秘境', 'Co-op realms');
    await player.stop('realm');
    await close();
    // A phone has no keys to assign, so this window is visited only elsewhere.
    if (!visitor.isPhone) {
      await visitor.press('菜单', 'Menu');
      await visitor.press('键位', 'Keys');
      await player.stop('keys');
      await close();
    }

    // Whoever leaves a practice run for another region is brought back by its end.
    await player.ask(`Object.assign(openWorld.world.quests.q_taoyuan_foxes,
      { kills: 3, completed: true, claimed: true }), openWorld.showPanel('npc', 'ty_elder'), openWorld.publish()`);
    await visitor.press('再练本段', 'Drill');
    await visitor.press('舆图', /^Map$/);
    // The player leaves the region in the middle of the drill. Ending it must then bring back both
    // the player and the drawn scene, which is why the scene's own region is checked below.
    await visitor.press('御剑传送', 'Teleport');
    await player.arrive();
    await visitor.press('结束', 'End');
    await player.arrive();
    await player.wait(1, "openWorld.scene.regionId === 'taoyuan'");
    await player.stop('home');

    await visitor.press('锁定正北', 'Lock north');
    // The angle and its target are set together, so the view has no old target left to turn back
    // to.
    await player.ask('openWorld.view.orbit.yaw = openWorld.view.orbit.targetYaw = 1');
    await visitor.press('回城补给', 'Recall');
    await player.wait(1);
    await player.stop('recall');
    // The recall is complete when the player's z equals that of the region's spawn point exactly.
    await player.wait(
      4,
      'openWorld.world.player.z === openWorld.store.getState().snapshot.region.spawnPoint.z',
    );
  },
};
