// `npm start`: installs what is missing, builds what is needed and starts the local server with the game.
import { existsSync, readdirSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { installPackages, requireNode, root, runTool } from './prepare.mjs';

const SOURCES = [
  'moba-core',
  'moba-shared',
  'battle',
  'moba-client-core',
  'v4Catalog',
  'ui',
  'adventure',
  'app',
  'native',
  'public',
  'tools/art',
  'tools/release',
  'index.html',
  'vite.config.ts',
  'package.json',
  'package-lock.json',
];

requireNode();
await installPackages();
const { register } = await import('tsx/esm/api');
register();
if (newestChange(SOURCES) > builtAt()) {
  // A second start must not replace the game that is being played.
  await (await import('../../local-server/data-folder.ts')).requireUsableData();
  console.log('Building the game ...');
  runTool('vite', ['build', '--logLevel', 'warn']);
}
await import('../../local-server/main.ts');

/** The manifest is written last, so an interrupted build does not have one. */
function builtAt() {
  const manifest = join(root, 'dist', 'asset-manifest.json');
  return existsSync(manifest) ? statSync(manifest).mtimeMs : 0;
}

/** The time of a folder changes when a file in it is removed. */
function newestChange(names, folder = root) {
  let newest = 0;
  for (const name of names) {
    const path = join(folder, name);
    if (!existsSync(path)) continue;
    const stat = statSync(path);
    newest = Math.max(newest, stat.mtimeMs, stat.isDirectory() ? newestChange(readdirSync(path), path) : 0);
  }
  return newest;
}
