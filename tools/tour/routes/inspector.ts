/*
 * Plays a watched match far enough to have fights to inspect, then opens the damage inspector and
 * visits its views in turn. The filters are chosen by their labels in the visitor's language, and
 * the preview comes last, after an attacker has been picked.
 */
import { ScriptedPlayer } from '../../scene/scripted-player.ts';
import type { Route } from '../route.ts';

/** Every view of the combat inspector, over the first fights of a watched match. */
export const route: Route = {
  async walk(visitor) {
    await visitor.open('?autostart=spectate&debug=combat&noworker&quality=low&seed=7');
    const player = new ScriptedPlayer(visitor.page);
    await player.takeTheClock();
    await player.play(110);
    await visitor.press('DEV 伤害算式', 'Damage inspector');
    await player.play(1);
    await visitor.page
      .getByLabel(visitor.say('视角', 'Show'), { exact: true })
      .selectOption({ label: visitor.say('涉及英雄', 'With heroes') });
    await visitor.stop('hits');
    await visitor.press('文本', 'Text');
    await visitor.stop('report');
    // The third entry names the stop, since the labels differ from it.
    for (const [zh, en, stop] of [
      ['战场统计', 'Totals', 'analytics'],
      ['时间轴', 'Timeline', 'timeline'],
      ['单位属性', 'Unit stats', 'units'],
    ] as const) {
      await visitor.press(zh, en);
      await visitor.stop(stop);
    }
    // Options count from 0, so this takes the second one in the list.
    await visitor.page
      .getByLabel(visitor.say('释放者', 'Attacker'), { exact: true })
      .selectOption({ index: 1 });
    await player.play(1);
    await visitor.press('伤害预览', 'Preview');
    await visitor.stop('preview');
  },
};
