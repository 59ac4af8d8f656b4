/*
 * Draws battles in a real page and checks their cost, their shaders and what they leave behind,
 * and also tests the page's store of downloaded files. Most tests share one page, whose global
 * functions such as `show` are called as text. Its list of errors is shared too, so an error in
 * one test also shows up in later ones that check the list.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type GamePage, openGame } from '../../tools/scene/game-page.ts';

let scene: GamePage;

beforeAll(async () => {
  scene = await openGame({ path: 'tools/scene/harness.html', fromSource: true, width: 320, height: 180 });
  // `show` is set by the page's own scripts, so a call right after opening could come too early.
  await scene.page.waitForFunction('window.show');
});

afterAll(() => scene.close());

test('a teamfight of 200 units is drawn with few calls', async () => {
  const frame = await scene.page.evaluate<{ drawCalls: number; triangles: number }>(
    "show('ford?fight=13&fog')",
  );
  expect(frame.drawCalls).toBeLessThan(350);
  // The lower limit keeps an empty picture from passing as a cheap one.
  expect(frame.triangles).toBeGreaterThan(100_000);
  // Shaders that do not compile are reported as errors.
  expect(scene.errors).toEqual([]);
});

test('the single lane and the shrinking ring have shaders that compile', async () => {
  const path = 'tools/scene/harness.html?variant=aram&quality=low';
  // The variant is part of the address, so this test needs a page of its own.
  const lane = await openGame({ path, fromSource: true, width: 320, height: 180 });
  await lane.page.waitForFunction('window.show');
  await lane.page.evaluate("show('bridge?x=5300&y=1400&ring=8')");
  expect(lane.errors).toEqual([]);
  await lane.close();
});

test('battles leave nothing on the graphics card', async () => {
  // The first count is left out: what a first battle loads once and keeps is no leak. From the
  // second on, the counts must not change.
  const [, second, ...later] = await scene.page.evaluate<object[]>('countLeftovers(3)');
  for (const counts of later) expect(counts).toEqual(second);
  expect(scene.errors).toEqual([]);
});

test('the store of downloads keeps the 64 files used last, each in one version', async () => {
  // Passed as text, so that the page's own loader resolves the import.
  const kept = await scene.page.evaluate(`(async () => {
    const store = await import('/moba-client-core/platform/asset-byte-store.ts');
    const has = async (url) => (await store.readAssetBytesFromDb(url)) !== null;
    for (let k = 0; k < 65; k += 1) {
      await store.writeAssetBytesToDb('/assets/' + k + '.glb?v=1', new ArrayBuffer(65536));
      await new Promise((resolve) => setTimeout(resolve, 2));
    }
    await store.writeAssetBytesToDb('/assets/small.glb', new ArrayBuffer(65535));
    const urls = ['/assets/0.glb?v=1', '/assets/1.glb?v=1', '/assets/1.glb?v=2', '/assets/small.glb'];
    return Promise.all(urls.map(has));
  })()`);
  // With 65 files written, number 0 is the oldest and gives way, while number 1 stays. Its second
  // version was never written and is not mistaken for the first. The small file has 65,535 bytes,
  // one fewer than the others, and is not kept.
  expect(kept).toEqual([false, true, false, false]);
});
