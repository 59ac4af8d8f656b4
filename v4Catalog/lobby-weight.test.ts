/*
 * Follows value imports from the catalog's own files to find everything that loading it pulls in.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { expect, it } from 'vitest';

const FOLDERS = new Map([
  ['core', 'moba-core'],
  ['shared', 'moba-shared'],
  ['catalog', 'v4Catalog'],
]);
/**
 * Type imports are skipped, since they vanish before the code runs.
 */
const VALUE_IMPORT = /^(?:import|export) (?!type)[^;]*?from '#(\w+)\/([^']+)'/gm;

it('loads neither hero kits nor the world, because the lobby reads the catalog long before a match', () => {
  const own = readdirSync('v4Catalog', { recursive: true, encoding: 'utf8' });
  const loaded = new Set(
    own.filter((file) => /(?<!\.test)\.ts$/.test(file)).map((file) => `v4Catalog/${file}`),
  );
  // A Set also visits entries added during the loop, so indirect imports are followed too.
  for (const file of loaded) {
    for (const [, floor, path] of readFileSync(file, 'utf8').matchAll(VALUE_IMPORT)) {
      loaded.add(`${FOLDERS.get(floor!)}/${path}.ts`);
    }
  }
  // Proves that the walk really left the catalog.
  expect(loaded).toContain('moba-core/heroes/data/hero-data-table.ts');
  expect([...loaded].filter((file) => /^moba-core\/(world|bots|heroes\/(kits|skills))\//.test(file))).toEqual(
    [],
  );
});
