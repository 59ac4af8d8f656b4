// Uses only Node.js, because these files run before any package is installed.
import { spawn, spawnSync } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, statSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';

export const root = dirname(dirname(dirname(fileURLToPath(import.meta.url))));

// Many machines set this for all programs. Here each tool needs its own value: a build "production", tests "test".
delete process.env.NODE_ENV;

/** Runs a program and shows its output. If it fails, this process ends with the same exit code. */
export function run(command, args, options = {}) {
  const { error, status, signal } = spawnSync(command, args, { cwd: root, stdio: 'inherit', ...options });
  if (error) fail(`${command} could not start: ${error.message}`);
  requireSuccess([command, ...args].join(' '), status, signal);
}

function requireSuccess(program, status, signal) {
  if (signal) fail(`The system has ended this program (${signal}): ${program}`);
  if (status !== 0) process.exit(status);
}

export function fail(message) {
  console.error(message);
  process.exit(1);
}

/** Runs a program of an installed package. */
export function runTool(name, args, options) {
  run(process.execPath, [join(root, 'node_modules', ...toolPaths[name]), ...args], options);
}

const toolPaths = {
  biome: ['@biomejs', 'biome', 'bin', 'biome'],
  tsc: ['typescript', 'bin', 'tsc'],
  vitest: ['vitest', 'vitest.mjs'],
  vite: ['vite', 'bin', 'vite.js'],
};

export function requireNode() {
  const [major = 0, minor = 0] = process.versions.node.split('.').map(Number);
  if (major < 20 || (major === 20 && minor < 19)) {
    fail(`Node.js 20.19 or newer is needed; this is ${process.versions.node}.`);
  }
}

/** Installs the packages when they are missing or older than the lock file. */
export async function installPackages() {
  const installed = join(root, 'node_modules', '.package-lock.json');
  const lock = join(root, 'package-lock.json');
  // An install for production leaves out what builds the game.
  const hasTools = existsSync(join(root, 'node_modules', 'vite'));
  if (hasTools && existsSync(installed) && statSync(installed).mtimeMs >= statSync(lock).mtimeMs) return;
  console.log('Installing packages ...');
  const args = ['ci', '--include=dev', '--no-audit', '--no-fund', '--loglevel=error'];
  const npm = spawn('npm', args, { cwd: root, stdio: 'inherit', shell: process.platform === 'win32' });
  // After Ctrl+C, npm still removes what it has begun. Another start in the meantime would fail.
  let isInterrupted = false;
  const awaitNpm = () => {
    isInterrupted = true;
    console.log('\nStopping the installation. Please wait ...');
  };
  process.on('SIGINT', awaitNpm);
  const [status, signal] = await once(npm, 'exit').catch((error) =>
    fail(`npm could not start: ${error.message}`),
  );
  process.off('SIGINT', awaitNpm);
  if (isInterrupted) process.exit(status || 1);
  requireSuccess('npm ci', status, signal);
}
