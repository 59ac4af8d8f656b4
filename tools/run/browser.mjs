import { spawnSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';
import { fail, run } from './prepare.mjs';

const NAMES = [
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
  'chrome',
  'chrome.exe',
  'Google Chrome',
];

/** Chrome's own folders on Windows and macOS, where its installer doesn't add it to PATH. */
const USUAL_FOLDERS = [
  ...['ProgramFiles', 'ProgramFiles(x86)', 'LOCALAPPDATA']
    .filter((name) => process.env[name])
    .map((name) => join(process.env[name], 'Google', 'Chrome', 'Application')),
  '/Applications/Google Chrome.app/Contents/MacOS',
];

/**
 * The path of a Chromium: from the variable CHROMIUM, from PATH, from Chrome's usual folder, or from Debian's
 * package, which is installed if this runs as root.
 */
export function findOrInstallBrowser() {
  if (process.env.CHROMIUM) return process.env.CHROMIUM;
  const found = findInstalled();
  if (found) return found;
  const canInstall = process.getuid?.() === 0 && spawnSync('apt-get', ['--version']).status === 0;
  if (canInstall) {
    console.log('Installing Chromium and a Chinese font ...');
    run('apt-get', ['update', '-qq']);
    run('apt-get', ['install', '-y', '-qq', '--no-install-recommends', 'chromium', 'fonts-noto-cjk']);
  }
  return findInstalled() ?? fail('The browser tests need Chromium: install it, or set CHROMIUM to its path.');
}

function findInstalled() {
  for (const folder of [...(process.env.PATH ?? '').split(delimiter), ...USUAL_FOLDERS]) {
    for (const name of NAMES) {
      if (folder && existsSync(join(folder, name))) return join(folder, name);
    }
  }
  return undefined;
}
