// `npm start`: installs what is missing, builds what is needed and serves the game.
import { existsSync, readdirSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { installPackages, requireNode, root, runTool } from './prepare.mjs';

const SOURCES = [
  'moba-core',
  'moba-shared',
  'battle',
  'moba-client-core',
  'v4Catalog',
  'adventure',
  'app',
  'index.html',
  'vite.config.ts',
  'package-lock.json',
];
const FIRST_PORT = Number(process.env.PORT ?? 4173);

requireNode();
installPackages();
if (newestChange(SOURCES) > builtAt()) {
  console.log('Building the game ...');
  runTool('vite', ['build', '--logLevel', 'warn']);
}
const { preview } = await import('vite');
const server = await preview({ root, logLevel: 'warn', preview: { port: FIRST_PORT, host: '127.0.0.1' } });
console.log(`Vantor Rift is ready: ${server.resolvedUrls?.local[0] ?? `http://127.0.0.1:${FIRST_PORT}/`}`);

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
