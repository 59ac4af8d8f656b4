import type { Route } from '../route.ts';
import { enterOffline } from '../ways-in.ts';
import { WorldPlayer } from '../world-player.ts';

const HERB = `openWorld.world.findNearestGatherNode(60)`;
const isDone = (quest: string) => `openWorld.world.quests.${quest}?.completed`;
const LEARN = ['Control+Digit1', 'Control+Digit2', 'Control+Digit3', 'Control+Digit4'];

/** The first region's quests to their end, the call of the next region, and the arrival in each of them. */
export const route: Route = {
  async walk(visitor) {
    await visitor.drawLess();
    await enterOffline(visitor);
    await visitor.press('九州世界', 'World');
    const player = await WorldPlayer.enter(visitor);
    const learn = async () => {
      for (const [slot, key] of LEARN.entries())
        if (await player.ask(`openWorld.world.player.skillPoints > 0`))
          await player.press(`levelup_${slot}`, key);
      await player.wait(0.2);
    };
    const go = async () => {
      await visitor.press('寻路', /^Go$/);
      await player.wait(60, 'openWorld.controls.moveTarget === null');
    };
    await learn();
    await go();
    await player.fightUntil(isDone('q_taoyuan_foxes'));
    await visitor.press('领奖', 'Claim');
    await learn();

    await go();
    for (let turn = 0; turn < 3 && !(await player.ask(isDone('q_taoyuan_herbs'))); turn++) {
      await player.pressUntil(HERB, 'openWorld.world.player.gatheringNodeId !== null');
      await player.wait(10, 'openWorld.world.player.gatheringNodeId === null');
    }
    await visitor.press('领奖', 'Claim');
    await learn();

    for (let attempt = 0; attempt < 6 && !(await player.ask(isDone('q_taoyuan_treant'))); attempt++) {
      await player.wait(30, 'openWorld.world.player.alive');
      await go();
      if (attempt === 0) await player.stop('treant');
      await player.fightUntil(`${isDone('q_taoyuan_treant')} || !openWorld.world.player.alive`);
      await learn();
    }
    await visitor.press('领奖', 'Claim');
    await player.wait(2);
    await player.stop('call');
    await visitor.press(/装备/, /^Shop$/);
    await player.stop('shop');
    await visitor.page.keyboard.press('Escape');

    for (const region of ['yujing', 'yunhai', 'yaoyu']) {
      await visitor.press('启程', 'Travel');
      await player.arrive();
      await player.wait(1);
      await player.stop(region);
      // The later regions are for stronger heroes.
      await player.ask(`(() => {
        const { world } = openWorld;
        const chain = ['trial', 'iron', 'golem', 'patrol', 'roc', 'vanguard', 'jade', 'boss'];
        for (const id of chain.map((name) => 'q_${region}_' + name)) {
          world.acceptQuest(id);
          if (world.quests[id]) Object.assign(world.quests[id], { completed: true, claimed: true });
        }
        openWorld.publish();
      })()`);
    }
    await player.ask(`openWorld.showPanel('npc', 'yy_warden')`);
    await player.stop('farewell');
  },
};
