import { parseArgs } from 'node:util';
import type { CDPSession } from 'playwright-core';
import { PATIENCE_MS } from '../scene/launch-browser.ts';
import { ArenaPlayer } from '../tour/arena-player.ts';
import type { Visitor } from '../tour/visitor.ts';
import { walkTour } from '../tour/walk.ts';
import { enterAsGuest, giveUp, lockIn, seeLobby, startMode } from '../tour/ways-in.ts';
import { WorldPlayer } from '../tour/world-player.ts';

/*
 * Repeatedly visits the lobby, a duel, a stage and the open world, and prints how much the page holds in
 * memory:
 *
 *   npx vite build && npx tsx tools/bench/soak.ts [--rounds 5]
 *
 * Heap, nodes and listeners are measured in the lobby after each round, after a garbage collection; "kept"
 * lists games that should have been released. The other columns are the renderer's "geometries / textures /
 * programs" in each game.
 */

const GAMES = ['battle', 'arena', 'openWorld'] as const;
type Game = (typeof GAMES)[number];

const { values } = parseArgs({ options: { rounds: { type: 'string', default: '5' } } });
const table: object[] = [];
const faults = await walkTour([{ name: 'soak', walk }], ['small-zh']);
console.table(table);
for (const fault of faults) console.log(`FAULT ${fault}`);
process.exit(faults.length > 0 ? 1 : 0);

async function walk(visitor: Visitor): Promise<void> {
  const inspector = await visitor.page.context().newCDPSession(visitor.page);
  await inspector.send('Performance.enable');
  await visitor.drawLess();
  await enterAsGuest(visitor);
  await visitor.page.evaluate('window.past = []');
  for (let round = 0; round < Number(values.rounds); round++) {
    const counts = { ...(await duel(visitor)), ...(await stage(visitor)), ...(await world(visitor)) };
    table.push({ ...(await whatIsHeld(visitor, inspector)), ...counts });
    console.log(JSON.stringify(table.at(-1)));
  }
}

async function duel(visitor: Visitor): Promise<object> {
  await startMode(visitor, '问道台', 'Solo Duel');
  await lockIn(visitor);
  // They are built one by one, which takes minutes on a busy machine without a graphics card.
  await visitor.page.waitForFunction('battle.loader.latePrograms.length === 0', undefined, {
    timeout: 3 * PATIENCE_MS,
  });
  const counts = await countDrawn(visitor, 'battle', 'battle.renderer');
  await giveUp(visitor);
  await visitor.press(/直达玉册|跳过/);
  await visitor.press('返回大厅', 'Back to lobby');
  await seeLobby(visitor);
  return counts;
}

async function stage(visitor: Visitor): Promise<object> {
  await visitor.press('渡劫闯关', 'Trials');
  await visitor.pressOn(visitor.page.locator('article footer button:visible').first());
  await ArenaPlayer.enter(visitor);
  await visitor.page.evaluate('arena.advance(0.1), arena.scene.draw()');
  const counts = await countDrawn(visitor, 'arena', 'arena.view.renderer');
  await visitor.press('设置与暂停', 'Settings & Pause');
  await visitor.press('撤离', 'Leave');
  await visitor.press('撤离', 'Leave');
  await visitor.press('返回', 'Back');
  await seeLobby(visitor);
  return counts;
}

async function world(visitor: Visitor): Promise<object> {
  await visitor.press('九州世界', 'World');
  await (await WorldPlayer.enter(visitor)).wait(1);
  await visitor.page.evaluate('openWorld.scene.draw()');
  const counts = await countDrawn(visitor, 'openWorld', 'openWorld.view.renderer');
  await visitor.press('菜单', 'Menu');
  await visitor.press('离开九州', /^Leave/);
  await visitor.press('返回大厅', 'Back to the lobby');
  await seeLobby(visitor);
  return counts;
}

async function countDrawn({ page }: Visitor, game: Game, renderer: string): Promise<object> {
  const drawn = await page.evaluate<string>(`(({ memory, programs }) => {
    past.push({ name: '${game}', game: new WeakRef(${game}) });
    return [memory.geometries, memory.textures, programs.length].join(' / ');
  })(${renderer}.renderer.info)`);
  return { [game]: drawn };
}

async function whatIsHeld({ page }: Visitor, inspector: CDPSession): Promise<object> {
  await inspector.send('HeapProfiler.collectGarbage');
  const { metrics } = await inspector.send('Performance.getMetrics');
  const metric = (wanted: string) => metrics.find(({ name }) => name === wanted)!.value;
  return {
    heapMb: Number((metric('JSHeapUsedSize') / 1e6).toFixed(1)),
    nodes: metric('Nodes'),
    listeners: metric('JSEventListeners'),
    kept: await page.evaluate<string>(
      `past.filter(({ game }) => game.deref()).map(({ name }) => name).join(' ')`,
    ),
  };
}
