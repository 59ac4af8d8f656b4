import type { Route } from '../route.ts';
import { enterOffline } from '../ways-in.ts';
import { WorldPlayer } from '../world-player.ts';

const LOW_QUALITY = `localStorage.vantor_rift_client_settings_v1 ??= '{"quality":"low","mobilePerfMigratedV1":true}'`;
const HERB = `openWorld.world.gatherNodes.find(({ id }) => id.startsWith('ty_herb'))`;

/** Alone and offline: the first quest, a fight, gathering, a flight, another hero and another region. */
export const route: Route = {
  async walk(visitor) {
    await visitor.page.addInitScript(LOW_QUALITY);
    await enterOffline(visitor);
    await visitor.press('九州世界', 'World');
    const player = await WorldPlayer.enter(visitor);
    await player.stop('arrival');

    await player.walkAhead(1.5);
    await visitor.press('寻路', /^Go$/);
    await player.wait(30, 'openWorld.controls.moveTarget === null');
    await player.stop('hunting-ground');
    await player.fightUntil('openWorld.world.mobs.some(({ hp, maxHp }) => hp < maxHp)');
    await player.stop('fight');
  },
};
