import { openGame } from '../scene/game-page.ts';
import { print } from '../terminal/report-text.ts';

/*
 * What a frame of the open world costs in the built game, at high quality: the script of its step and its drawing, and
 * the draw calls. Each region is looked at from every place where something lives, in four directions.
 *
 *   npx vite build && npx tsx tools/bench/open-world-view.ts
 */

const REGIONS = ['taoyuan', 'yujing', 'yunhai', 'yaoyu'];
const SHOWN = `window.openWorld?.store.getState().region === 'mapped'`;
const FRAMES = 120;
/** As text, for the page: the view with the most draw calls, and the sorted times of frames there. */
const MEASURE = `(async () => {
  const { world, view, scene } = openWorld;
  const { region } = world.player;
  const look = (place, yaw) => {
    world.teleportTo(region, place.x + 2, place.z + 2);
    view.orbit.yaw = view.orbit.targetYaw = yaw;
    openWorld.advance(0.001);
    scene.draw();
    return { place, yaw, calls: view.renderer.getPerfMetrics().drawCalls };
  };
  const places = [...world.mobs, ...openWorld.store.getState().snapshot.region.npcs].map(({ x, z }) => ({ x, z }));
  const views = places.flatMap((place) => [0, 1, 2, 3].map((turn) => look(place, (turn * Math.PI) / 2)));
  const busiest = views.reduce((one, other) => (other.calls > one.calls ? other : one));
  look(busiest.place, busiest.yaw);
  const times = [];
  for (let count = 0; count < ${FRAMES}; count++) {
    const start = performance.now();
    openWorld.advance(1 / 60);
    scene.draw();
    times.push(performance.now() - start);
    await new Promise((resolve) => setTimeout(resolve));
  }
  return { calls: busiest.calls, times: times.sort((a, b) => a - b) };
})()`;

const game = await openGame({
  beforeScripts: `localStorage.vantor_rift_client_settings_v1 ??= '{"quality":"high"}'`,
});
const { page } = game;
page.setDefaultTimeout(120_000);
try {
  await page.getByRole('button', { name: /离线进入|Play offline/ }).click();
  await page.getByRole('button', { name: /九州世界|World/ }).click();
  await page.waitForFunction(SHOWN);
  // Pixels are drawn in software here, and tell nothing of a player's machine.
  await page.setViewportSize({ width: 320, height: 180 });
  for (const region of REGIONS) {
    await page.evaluate(
      `openWorld.stop(), openWorld.world.teleportTo('${region}', 0, 14), openWorld.enterNewRegion()`,
    );
    await page.waitForFunction(SHOWN);
    const { calls, times } = await page.evaluate<{ calls: number; times: number[] }>(MEASURE);
    const at = (share: number) => times[Math.floor(share * FRAMES)]!.toFixed(1);
    print(`${region}: at most ${calls} draw calls; a frame there takes ${at(0.5)} ms, one in ten ${at(0.1)}`);
  }
} finally {
  await game.close();
}
