/*
 * Travels through the open world offline and takes two pictures in each region, one on the ground
 * and one in flight. The first region is where the player enters; the others are reached through
 * the map.
 */
import type { Route } from '../route.ts';
import { WorldPlayer } from '../world-player.ts';

/**
 * Runs before the page's own scripts and fills in the settings only if none are stored.
 */
const QUALITY = `localStorage.vantor_rift_client_settings_v1 ??= '{"quality":"medium","mobilePerfMigratedV1":true}'`;
const JOURNEYS = [
  ['yujing', /玉京|Yujing/],
  ['yunhai', /云海|Cloud/],
  ['yaoyu', /妖域|Wastes/],
] as const;

/** All regions of the open world: the arrival point, and the view from a flying sword. */
export const route: Route = {
  async walk(visitor) {
    await visitor.page.addInitScript(QUALITY);
    const player = await WorldPlayer.enterOffline(visitor);
    const lookAbout = async (region: string) => {
      await player.wait(1);
      await player.stop(region);
      await player.act('KeyN', '御剑', 'Fly');
      await player.walkAhead(2.5);
      // Moves the camera's target away from the player; the wait below gives the view time to
      // follow.
      await player.ask('openWorld.view.orbit.targetDistance = 26');
      await player.wait(1);
      await player.stop(`${region}-flight`);
    };
    await lookAbout('taoyuan');
    for (const [region, name] of JOURNEYS) {
      await visitor.press('舆图', /^Map$/);
      await visitor.page.locator('article', { hasText: name }).getByRole('button').click();
      await player.arrive();
      await lookAbout(region);
    }
  },
};
