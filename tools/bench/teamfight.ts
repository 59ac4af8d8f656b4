import { openGame } from '../scene/game-page.ts';
import { ScriptedPlayer } from '../scene/scripted-player.ts';
import { print } from '../terminal/report-text.ts';

/*
 * The cost of a frame while a spectator watches a teamfight of the built game: draw calls, and the processor
 * time for match, view and drawing.
 *
 *   npx vite build && npx tsx tools/bench/teamfight.ts [high|low]
 */

const FRAMES = 180;
/** Whether at least three living heroes of each side are close together, and three of all are hurt. */
const FIGHT = `(() => {
  const heroes = battle.latestUnits.filter((unit) => unit.kind === 'hero' && unit.alive);
  return heroes.some((middle) => {
    const near = heroes.filter((hero) => Math.hypot(hero.x - middle.x, hero.y - middle.y) < 1100);
    const hurt = near.filter((hero) => hero.hp < 0.8 * hero.maxHp).length;
    return hurt > 2 && ['blue', 'red'].every((team) => near.filter((hero) => hero.team === team).length > 2);
  });
})()`;
const PLAY = `(() => {
  let calls = 0;
  for (let count = 0; count < ${FRAMES}; count++) {
    battle.stepFrame(1 / 60);
    calls = Math.max(calls, battle.renderer.getPerfMetrics().drawCalls);
  }
  return calls;
})()`;

const quality = process.argv[2] ?? 'high';
// The first teamfight of this match comes early.
const SEED = 15;
const game = await openGame({ path: `?autostart=spectate&noworker&quality=${quality}&seed=${SEED}` });
try {
  const { page } = game;
  const player = new ScriptedPlayer(page);
  const inspector = await page.context().newCDPSession(page);
  await inspector.send('Performance.enable');
  const processorSec = async () => {
    const { metrics } = await inspector.send('Performance.getMetrics');
    return metrics.find(({ name }) => name === 'ThreadTime')!.value;
  };
  await player.takeTheClock();
  await player.playUntil(FIGHT, 2400);
  await player.drawWithoutDriver();
  const calls = await page.evaluate(PLAY);
  const start = await processorSec();
  await page.evaluate(PLAY);
  const frameMs = (1000 * ((await processorSec()) - start)) / FRAMES;
  const time = await page.evaluate('Math.round(battle.session.getMatchTimeSec())');
  print(
    `${quality}, ${time} s into the match: at most ${calls} draw calls, and ${frameMs.toFixed(2)} ms a frame`,
  );
} finally {
  await game.close();
}
