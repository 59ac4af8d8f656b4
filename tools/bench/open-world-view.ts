import { openGame } from '../scene/game-page.ts';
import { print } from '../terminal/report-text.ts';

/*
 * The cost of an open world frame in the built game at high quality: draw calls, and the processor time for
 * updating and drawing it. In each region the view is tested at every monster and villager, in four
 * directions.
 *
 *   npx vite build && npx tsx tools/bench/open-world-view.ts
 */

const REGIONS = ['taoyuan', 'yujing', 'yunhai', 'yaoyu'];
const FRAMES = 240;
const SHOWN = `window.openWorld?.store.getState().region === 'mapped'`;
/**
 * The graphics driver has its own process, but if it draws in software, the page would have to wait for it.
 */
const DRAW_NOTHING = `(() => {
  const gl = openWorld.view.renderer.renderer.getContext();
  for (const name of ['drawArrays', 'drawElements', 'drawArraysInstanced', 'drawElementsInstanced', 'clear'])
    gl[name] = () => {};
})()`;
/** Moves to the view with the most draw calls and returns their number. */
const FIND_BUSIEST = `(() => {
  const { world, view, scene, store } = openWorld;
  const look = ({ x, z, yaw }) => {
    world.teleportTo(world.player.region, x + 2, z + 2);
    view.orbit.yaw = view.orbit.targetYaw = yaw;
    openWorld.advance(0.001);
    scene.draw();
    return view.renderer.getPerfMetrics().drawCalls;
  };
  const places = [...world.mobs, ...store.getState().snapshot.region.npcs];
  const views = places.flatMap(({ x, z }) => [0, 1, 2, 3].map((turn) => ({ x, z, yaw: (turn * Math.PI) / 2 })));
  const calls = views.map(look);
  const most = Math.max(...calls);
  look(views[calls.indexOf(most)]);
  return most;
})()`;
const PLAY = `for (let count = 0; count < ${FRAMES}; count++) {
  openWorld.advance(1 / 60);
  openWorld.scene.draw();
}`;

const game = await openGame({
  beforeScripts: `localStorage.vantor_rift_client_settings_v1 ??= '{"quality":"high"}'`,
});
const { page } = game;
page.setDefaultTimeout(120_000);
try {
  const inspector = await page.context().newCDPSession(page);
  await inspector.send('Performance.enable');
  const processorSec = async () => {
    const { metrics } = await inspector.send('Performance.getMetrics');
    return metrics.find(({ name }) => name === 'ThreadTime')!.value;
  };
  await page.getByRole('button', { name: /离线进入|Play offline/ }).click();
  await page.getByRole('button', { name: /九州世界|World/ }).click();
  await page.waitForFunction(SHOWN);
  await page.evaluate(DRAW_NOTHING);
  for (const region of REGIONS) {
    await page.evaluate(
      `openWorld.stop(), openWorld.world.teleportTo('${region}', 0, 14), openWorld.enterNewRegion()`,
    );
    await page.waitForFunction(SHOWN);
    const calls = await page.evaluate(FIND_BUSIEST);
    await page.evaluate(PLAY);
    const start = await processorSec();
    await page.evaluate(PLAY);
    const frameMs = (1000 * ((await processorSec()) - start)) / FRAMES;
    print(`${region}: at most ${calls} draw calls, and ${frameMs.toFixed(2)} ms a frame there`);
  }
} finally {
  await game.close();
}
