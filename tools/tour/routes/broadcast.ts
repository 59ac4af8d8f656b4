import { ScriptedPlayer } from '../../scene/scripted-player.ts';
import type { Route } from '../route.ts';

const DELAY_SEC = 30;

/** A broadcast with a delay: the camera arrives before the first kill. */
export const route: Route = {
  async walk(visitor) {
    await visitor.open(`?autostart=spectate&noworker&quality=low&seed=5&delay=${DELAY_SEC}`);
    const player = new ScriptedPlayer(visitor.page);
    await player.takeTheClock();
    // With this clock the match always stays ahead of the broadcast, even on a slow machine.
    await player.read('void (battle.session.transport.host.clock.monotonicMs = () => 0)');
    await player.playUntil('world.heroes.some(({ kills }) => kills > 0)', 1500);
    await player.play(DELAY_SEC - 3);
    await player.draw();
    await visitor.stop('before');
    await player.play(5);
    await player.draw();
    await visitor.stop('after');
  },
};
