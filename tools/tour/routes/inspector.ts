import { ScriptedPlayer } from '../../scene/scripted-player.ts';
import type { Route } from '../route.ts';

/** Every view of the combat inspector, over the first fights of a watched match. */
export const route: Route = {
  async walk(visitor) {
    await visitor.open('?autostart=spectate&debug=combat&noworker&quality=low&seed=7');
    const player = new ScriptedPlayer(visitor.page);
    await player.takeTheClock();
    await player.play(110);
    await visitor.press('DEV 伤害算式');
    await player.play(1);
    await visitor.page.getByLabel('视角').selectOption({ label: '涉及英雄' });
    await visitor.stop('hits');
    for (const [tab, stop] of [
      ['战场统计', 'analytics'],
      ['时间轴', 'timeline'],
      ['单位属性', 'units'],
    ] as const) {
      await visitor.press(tab);
      await visitor.stop(stop);
    }
    await visitor.page.getByLabel('释放者').selectOption({ index: 1 });
    await player.play(1);
    await visitor.press('伤害预览');
    await visitor.stop('preview');
  },
};
