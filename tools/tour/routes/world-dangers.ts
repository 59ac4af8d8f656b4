/*
 * Visits each region offline, puts the player near its world boss and photographs the first marked
 * attack. A brawl in one region follows at the end. The world is steered by scripts run in the
 * page, while `WorldPlayer` lets time pass between them.
 */
import { REGION_IDS } from '#adventure/world/catalog/region-records';
import type { Route } from '../route.ts';
import { WorldPlayer } from '../world-player.ts';

const hasWarning = 'openWorld.world.telegraphs.length > 0';

/** The marked attacks of all bosses as the player sees them in time to dodge, and the safe ring of a brawl. */
export const route: Route = {
  async walk(visitor) {
    const player = await WorldPlayer.enterOffline(visitor);
    await player.ask('openWorld.world.grantExp(1e6)');
    for (const region of REGION_IDS) {
      // The region where the player already stands is not entered a second time.
      await player.ask(`(() => {
        const { world } = openWorld;
        if (world.player.region !== '${region}') { world.enterRegion('${region}'); openWorld.enterNewRegion(); }
      })()`);
      await player.arrive();
      // One step aside and seven in depth put the player about 7.1 from the boss.
      await player.ask(`(() => {
        const { world } = openWorld;
        const boss = world.mobs.find(({ isWorldBoss }) => isWorldBoss);
        world.teleportTo(world.player.region, boss.x + 1, boss.z + 7);
      })()`);
      await player.wait(12, hasWarning);
      // The mark is given a moment to develop before the picture.
      await player.wait(0.4);
      await player.stop(`${region}-warning`);
    }
    await player.ask(
      `openWorld.world.teleportTo('yaoyu', 0, 28), openWorld.world.startActivity('battle_royale')`,
    );
    await player.wait(1);
    await player.stop('brawl-ring');
  },
};
