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
  'public',
  'index.html',
  'vite.config.ts',
  'package-lock.json',
];

requireNode();
installPackages();
if (newestChange(SOURCES) > builtAt()) {
  console.log('Building the game ...');
  runTool('vite', ['build', '--logLevel', 'warn']);
}
const { register } = await import('tsx/esm/api');
register();
await import('../../local-server/main.ts');

function builtAt() {
  const page = join(root, 'dist', 'index.html');
  return existsSync(page) ? statSync(page).mtimeMs : 0;
}

function newestChange(names, folder = root) {
  let newest = 0;
  for (const name of names) {
    const path = join(folder, name);
    if (!existsSync(path)) continue;
    const stat = statSync(path);
    newest = Math.max(newest, stat.isDirectory() ? newestChange(readdirSync(path), path) : stat.mtimeMs);
  }
  return newest;
}
