import { ScriptedPlayer } from '../../scene/scripted-player.ts';
import type { Route } from '../route.ts';

/**
 * For each effect, the method that a real event calls, and which of its arguments is the position to look at.
 */
const MOMENTS = [
  ['ward', 'spawnWardPlaceEffect', 0],
  ['minions', 'spawnMinionMissileLaunch', 0],
  ['monster', 'spawnMonsterAttackVfx', 3],
  ['hit', 'spawnHitImpact', 0],
  ['turret', 'spawnTurretCastBurst', 0],
  ['spell', 'spawnSummonerSpellVfx', 1],
] as const;

/** Waits in a watched match for each effect in turn, and photographs it while it plays. */
export const route: Route = {
  async walk(visitor) {
    await visitor.open('?autostart=spectate&noworker&quality=low&seed=7');
    const player = new ScriptedPlayer(visitor.page);
    await player.takeTheClock();
    await visitor.page.evaluate('battle.director.update = () => {}; battle.camera.followEntity(null)');
    for (const [stop, spawn, at] of MOMENTS) {
      await visitor.page.evaluate(`{
        const { vfx, camera } = battle;
        const spawn = vfx.${spawn};
        window.wasSeen = false;
        vfx.${spawn} = (...args) => {
          const [x, y] = args.slice(${at});
          camera.snapFocus(x, y);
          vfx.setCameraFocus(x / 100, -y / 100, 30);
          (vfx.${spawn} = spawn)(...args);
          wasSeen = true;
        };
      }`);
      await player.playUntil('wasSeen', 300);
      await player.draw();
      await visitor.stop(stop);
    }
  },
};
