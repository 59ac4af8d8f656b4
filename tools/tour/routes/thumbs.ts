import type { Vec2 } from '#core/model/basics';
import { ScriptedPlayer } from '../../scene/scripted-player.ts';
import type { Route } from '../route.ts';
import { Thumbs } from '../thumbs.ts';
import type { Visitor } from '../visitor.ts';

const STICK = { x: 160, y: 300 };
const UP_THE_LANE = { x: 42, y: -42 };
const CAST_MS = 1000;
const MOST_TRIES = 300;
const soldier = (
  condition: string,
) => `battle.latestUnits.some((unit, _, __, away = Math.hypot(unit.x - hero.x, unit.y - hero.y)) =>
  unit.kind === 'minion' && unit.team !== hero.team && unit.alive && unit.visible && ${condition})`;

/** The first minutes of a duel with two thumbs on the touch controls, on either side of the map. */
export const route: Route = {
  only: 'phone',
  async walk(visitor) {
    for (const side of ['blue', 'red']) await play(visitor, side);
  },
};

async function play(visitor: Visitor, side: string): Promise<void> {
  const { page } = visitor;
  const player = new ScriptedPlayer(page);
  /** Advances in short steps, because a held stick repeats its order in real time. */
  const until = async (condition: string, meanwhile?: () => Promise<void>) => {
    for (let tries = 0; !(await player.read(condition)); tries++) {
      if (tries === MOST_TRIES) throw new Error(`never: ${condition}`);
      await meanwhile?.();
      await player.play(0.5);
    }
  };
  const stop = async (name: string) => {
    // The first picture requests missing icons.
    await player.draw();
    await player.draw();
    await visitor.stop(`${side}-${name}`);
  };
  const pastMiddle = `${side === 'blue' ? 1 : -1} * (hero.y - battle.mapScene.riftMap.height / 2)`;
  await visitor.open(
    `?autostart=1v1&hero=valeria_hex_sheriff&tier=novice&seed=1&quality=low&noworker&side=${side}`,
  );
  await player.takeTheClock();
  await page.evaluate('battle.camera.setFlipRedSide(true)');
  await player.play(12);
  const thumbs = await Thumbs.on(page);
  await stop('fountain');

  await thumbs.tap('levelup_0');
  await until('self.skillLevels[0] === 1');
  const offer = await player.read<Vec2>('battle.mobileHud.buildDynamicRects().find(({ item }) => item)');
  const gold = await player.read<number>('self.gold');
  await thumbs.tap({ x: offer.x + 20, y: offer.y + 20 });
  await until(`self.gold < ${gold}`);

  await thumbs.hold(1, STICK, UP_THE_LANE);
  await until(`${pastMiddle} > -2600`);
  await thumbs.hold(2, 'skill_0', { x: -20, y: -60 });
  await until('battle.mobileHud.activeWheel?.aiming');
  await player.play(0.2);
  await stop('aiming');
  await thumbs.lift(2);
  await until('self.cooldownsSec[0] > 0');
  await thumbs.cancelAll();
  // The hero stops only after the cast, which ends in real time too.
  await page.waitForTimeout(CAST_MS);
  await player.play(1.5);
  await player.playUntil('Math.hypot(hero.vx, hero.vy) < 1', 0.5);

  // The opponent would kill a hero who arrives before the minions, and a bot would take over from a player
  // who gives no orders.
  await until(soldier('unit.hp < 0.8 * unit.maxHp'), async () => {
    if (await player.read('battle.session.getMatchTimeSec() % 10 < 0.6')) await thumbs.tap('ping_rally');
  });
  await thumbs.hold(1, STICK, UP_THE_LANE);
  await until(soldier('away < 900'));
  await thumbs.lift(1);
  await until('self.cs > 0', async () => {
    if (await player.read(soldier('away < 950'))) await thumbs.tap('lasthit');
  });
  await thumbs.hold(1, STICK, { x: -UP_THE_LANE.x, y: -UP_THE_LANE.y });
  await stop('last-hit');
  await until(`${pastMiddle} < -2800`);
  await thumbs.lift(1);
  await page.waitForTimeout(CAST_MS);
  await player.play(1);
  await thumbs.tap('recall');
  await until('self.recalling');
  await player.play(3);
  await stop('recall');
  await until('self.inShopZone');
}
