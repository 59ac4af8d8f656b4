import { REGION_IDS } from '#adventure/world/catalog/region-records';
import type { Route } from '../route.ts';
import { WorldPlayer } from '../world-player.ts';

/** The end of a region's quests, what its elder says then, and the call of the next region until all is done. */
export const route: Route = {
  async walk(visitor) {
    await visitor.drawLess();
    const player = await WorldPlayer.enterOffline(visitor);
    for (const region of REGION_IDS) {
      await player.wait(1);
      if (region !== 'taoyuan') await player.stop(region);
      // The fights would take an hour: the route only claims what they earn.
      const finishQuest = `(() => {
        const { world } = openWorld;
        const quest = Object.values(world.quests).find(({ questId, claimed }) =>
          questId.startsWith('q_${region}') && !claimed);
        if (quest) Object.assign(quest, { kills: 3, completed: true });
        openWorld.publish();
        return quest !== undefined;
      })()`;
      while (await player.ask(finishQuest)) {
        await visitor.press('领奖', 'Claim');
        await player.wait(0.5);
      }
      if (region === 'taoyuan') {
        await player.stop('call');
        await visitor.press(/^装备/, /^Shop/);
        await player.stop('shop');
        await visitor.page.keyboard.press('Escape');
      }
      await player.ask(`openWorld.showPanel('npc', openWorld.store.getState().snapshot.region.npcs[0].id)`);
      await player.stop(`${region}-elder`);
      if (region === 'yaoyu') return;
      await visitor.press('启程', 'Travel');
      await player.arrive();
    }
  },
};
