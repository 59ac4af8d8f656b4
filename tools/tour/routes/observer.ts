import { ScriptedPlayer } from '../../scene/scripted-player.ts';
import type { Route } from '../route.ts';

const TABS = [
  ['聚焦', 'Focus'],
  ['经济', 'Gold'],
  ['伤害', 'DMG'],
  ['团战', 'TFUI'],
] as const;

/**
 * A watched match until its first highlight: the analysis, an instant replay, and all styles of the director.
 */
export const route: Route = {
  async walk(visitor) {
    // With a recorded clip, which only a fast machine has, the replay would open in a small window.
    await visitor.page.addInitScript(() => Reflect.deleteProperty(window, 'MediaRecorder'));
    await visitor.open('?autostart=spectate&noworker&quality=low&seed=9');
    const player = new ScriptedPlayer(visitor.page);
    const shoot = async (stop: string): Promise<void> => {
      await player.draw();
      await visitor.stop(stop);
    };
    await player.takeTheClock();
    await player.playUntil('battle.chronicle.highlights.length > 0', 400);
    await shoot('first-blood');
    if (visitor.isPhone) await visitor.press('数据', /^Stats$/);
    await visitor.stop('items');
    for (const [zh, en] of TABS) {
      await visitor.press(new RegExp(`^${zh}$`), new RegExp(`^${en}$`));
      await visitor.stop(en.toLowerCase());
    }
    await visitor.press('数据', /^Stats$/);
    await player.play(2);
    await visitor.press('慢放回看', 'Watch again');
    await visitor.see('精彩回放', 'Instant Replay');
    await player.play(7);
    await shoot('replay');
    await player.playUntil('!battle.isInInstantReplay()', 20);
    await player.play(1);
    if (visitor.isPhone) await visitor.press('更多', 'More');
    for (const style of ['cinematic', 'tactical', 'pov']) {
      await visitor.press('运镜', 'Style');
      await player.play(4);
      await shoot(style);
    }
  },
};
