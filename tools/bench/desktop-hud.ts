import { openGame } from '../scene/game-page.ts';
import { ScriptedPlayer } from '../scene/scripted-player.ts';
import { print } from '../terminal/report-text.ts';

/*
 * The script time that the desktop HUD needs for a snapshot in a 10v10 match of the built game: creating it,
 * calling all listeners, and rendering with React.
 *
 *   npx vite build && npx tsx tools/bench/desktop-hud.ts
 */

const SNAPSHOTS = 300;
/**
 * Runs in the page, hence as text; returns the sorted times. React renders in a microtask, which `await` lets
 * run.
 */
const MEASURE = `(async () => {
  const publish = battle.hud.publishWhenDue.bind(battle.hud);
  battle.hud.publishWhenDue = () => {};
  const times = [];
  for (let count = 0; count < ${SNAPSHOTS}; count++) {
    battle.stepFrame(1 / 12);
    await new Promise((resolve) => setTimeout(resolve));
    const start = performance.now();
    publish(0, 0, true);
    await null;
    times.push(performance.now() - start);
  }
  delete battle.hud.publishWhenDue;
  return times.sort((a, b) => a - b);
})()`;

const game = await openGame({ path: '?autostart=10v10&noworker&quality=low&seed=7' });
const { page } = game;
const player = new ScriptedPlayer(page);
try {
  await player.takeTheClock();
  await player.play(120);
  await measure('the frame alone');
  await page.evaluate('battle.mobileUiHandlers.onToggleScoreboard(); battle.mobileUiHandlers.onOpenShop()');
  await page.getByRole('tab', { name: /^(全部|All)/ }).click();
  await measure('with scoreboard and the whole shop');
} finally {
  await game.close();
}

async function measure(name: string): Promise<void> {
  const times = await page.evaluate<number[]>(MEASURE);
  const at = (share: number) => times[Math.floor(share * SNAPSHOTS)]!.toFixed(1);
  print(`${name}: median ${at(0.5)} ms, nine in ten under ${at(0.9)} ms`);
}
