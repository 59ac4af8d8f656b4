import { parseArgs } from 'node:util';
import type { Material, Mesh, Object3D } from 'three';
import type { GameClient } from '#client/game-client/game-client';
import { openGame } from '../scene/game-page.ts';

/*
 * Lists the shader programs of a battle's first picture and the objects that use them:
 *
 *   npx vite build && npx tsx tools/bench/programs.ts [--query "quality=high"] [--later]
 *
 * The 3D library builds a separate program for each different key. With `--later` the list also includes
 * programs that are built while the match runs.
 */

interface ProgramRow {
  key: string;
  users: string[];
}

const { values } = parseArgs({
  options: { query: { type: 'string', default: '' }, later: { type: 'boolean', default: false } },
});
const game = await openGame({ path: `?autostart=5v5&${values.query}`, width: 320, height: 180 });
await game.page.waitForFunction('window.battle?.loader.timeline.firstFrameMs');
if (values.later)
  await game.page.waitForFunction('battle.loader.latePrograms.length === 0', undefined, { timeout: 600_000 });
const programs = await game.page.evaluate(listPrograms).finally(game.close);
for (const { key, users } of programs) {
  console.log(`\n${key}`);
  for (const user of users) console.log(`  ${user}`);
}
console.log(`\n${programs.length} shader programs`);
for (const error of game.errors) console.log(error);

/** Runs in the page. */
function listPrograms(): ProgramRow[] {
  const { scene, renderer } = (window as unknown as { battle: GameClient }).battle.renderer;
  const users = new Map<unknown, Set<string>>();
  scene.traverse((object: Object3D) => {
    const name = object.name || object.parent?.name || object.type;
    for (const material of [(object as Mesh).material ?? []].flat() as Material[]) {
      const { programs = new Map() } = renderer!.properties.get(material) as {
        programs?: Map<string, unknown>;
      };
      for (const program of programs.values())
        users.set(
          program,
          (users.get(program) ?? new Set()).add(`${material.name || material.type} of ${name}`),
        );
    }
  });
  return renderer!.info.programs!.map((program) => ({
    key: program.cacheKey,
    users: [...(users.get(program) ?? [])].slice(0, 6),
  }));
}
