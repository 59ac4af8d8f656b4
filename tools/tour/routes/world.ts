/*
 * Plays the beginning of the open world offline, through the keys and buttons a player has. The
 * story runs in order: the elder's quest sends the player to the foxes, its reward is claimed, and
 * herbs are gathered next. Flight, another hero and another region follow. Most steps wait for a
 * state of the world instead of a fixed time, so each begins when the previous one has taken
 * effect.
 */
import type { Route } from '../route.ts';
import { WorldPlayer } from '../world-player.ts';

/**
 * Both targets are source text for the page. The elder's is a fixed place, while the herb's is
 * looked up from where the player stands.
 */
const ELDER = `({ x: -9, z: 10 })`;
const HERB = `openWorld.world.findNearestGatherNode(60)`;

/**
 * Alone and offline: the first quest, a fight, gathering, flying, a different hero and a different region.
 */
export const route: Route = {
  async walk(visitor) {
    await visitor.drawLess();
    const player = await WorldPlayer.enterOffline(visitor);
    await player.stop('arrival');

    await player.press('levelup_0', 'Control+Digit1');
    await player.walkAhead(0.7);
    await player.pressUntil(ELDER, 'openWorld.store.getState().panel !== null');
    await player.stop('elder');
    await visitor.press('寻路', /^Go$/);
    // The target is cleared when the guided walk is over, so null means that the player may act
    // again.
    await player.wait(30, 'openWorld.controls.moveTarget === null');
    // The first hit on any creature is enough for the picture; the fight then goes on until the
    // quest is complete.
    await player.fightUntil('openWorld.world.mobs.some(({ hp, maxHp }) => hp < maxHp)');
    await player.stop('fight');
    await player.fightUntil('openWorld.world.quests.q_taoyuan_foxes.completed');
    await visitor.press('领奖', 'Claim');
    await player.stop('quest-done');

    await visitor.press('寻路', /^Go$/);
    await player.wait(40, `openWorld.controls.moveTarget === null`);
    await player.pressUntil(HERB, 'openWorld.world.player.gatheringNodeId !== null');
    await player.wait(1);
    await player.stop('gathering');
    // This quest counts gathered herbs in `kills` too.
    await player.wait(10, 'openWorld.world.quests.q_taoyuan_herbs.kills > 0');

    // Flying is locked for a time, and the key is pressed only once the lock has run down to 0.
    await player.wait(10, 'openWorld.world.flightLockSec === 0');
    await player.act('KeyN', '御剑', 'Fly');
    await player.walkAhead(1.5);
    await player.stop('flight');

    await visitor.press('英雄', 'Heroes');
    await player.stop('heroes');
    await visitor.press(/莱拉|织星/, /Lyra/);
    await player.stop('another-hero');
    await visitor.press('舆图', /^Map$/);
    await player.stop('map');
    await visitor.press('御剑传送', 'Teleport');
    await player.arrive();
    await player.wait(1);
    await player.stop('another-region');
  },
};
