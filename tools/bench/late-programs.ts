import { parseArgs } from 'node:util';
import { openGame } from '../scene/game-page.ts';
import { ScriptedPlayer } from '../scene/scripted-player.ts';
import { print } from '../terminal/report-text.ts';

/*
 * Lists the shader programs that a running match only builds in the frame that needs them, and what needed
 * them. A player feels each as a short halt; there should be none.
 *
 *   npx vite build && npx tsx tools/bench/late-programs.ts [--minutes 4] [--query "quality=high"]
 *
 * A bot plays the hero, and every frame is drawn, but without the driver, so that it takes no longer than the
 * match itself.
 */

const { values } = parseArgs({
  options: { minutes: { type: 'string', default: '4' }, query: { type: 'string', default: 'quality=high' } },
});
const CHUNK_SEC = 20;

/** Runs in the page, hence as text. Whatever the first frame needs is built by then. */
const WATCH = `(() => {
  const view = battle.renderer.renderer;
  const gl = view.getContext();
  const [link, draw] = [gl.linkProgram.bind(gl), view.renderBufferDirect];
  let drawn;
  window.late = [];
  view.renderBufferDirect = (...details) => {
    drawn = details;
    draw(...details);
    drawn = undefined;
  };
  gl.linkProgram = (program) => {
    link(program);
    if (!drawn) return;
    const [, , , material, object] = drawn;
    const names = [];
    for (let at = object; at; at = at.parent) if (at.name) names.push(at.name);
    late.push(Math.round(battle.session.getMatchTimeSec()) + ' s: ' + (material.name || material.type) + ' of ' + names.slice(0, 3).join(' in '));
  };
})()`;

const game = await openGame({ path: `?autostart=5v5&noworker&seed=15&${values.query}` });
try {
  const { page } = game;
  const player = new ScriptedPlayer(page);
  await player.takeTheClock();
  await player.drawWithoutDriver();
  await player.play(1);
  await page.evaluate(WATCH);
  for (let sec = 0; sec < 60 * Number(values.minutes); sec += CHUNK_SEC) await player.play(CHUNK_SEC);
  const late = await page.evaluate<string[]>('late');
  print(`${late.length} programs were built in the frame that needed them`);
  for (const line of late) print(`  ${line}`);
} finally {
  await game.close();
}
