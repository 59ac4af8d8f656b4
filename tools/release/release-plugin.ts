import { readFileSync } from 'node:fs';
import { resolve } from 'node:path';
import type { Plugin } from 'vite';
import { buildClassicScript } from './classic-scripts.ts';
import { publishRelease } from './publish-release.ts';
import { replaceRelease } from './replace-release.ts';

/** All scripts get names of core files, so that a stored release always contains the whole code. */
export const CORE_SCRIPT_NAME = ({ name }: { name: string }) =>
  `assets/moba-${name.replace(/[^\w-]/g, '-')}-[hash].js`;

/**
 * Runs after the page has been built: builds the service worker and the native shells' battle module, and
 * publishes everything as a release, which then takes the place of the one before.
 */
export function release(): Plugin {
  let folder = 'dist';
  return {
    name: 'release',
    apply: 'build',
    config({ root = '.', build }) {
      folder = resolve(root, build?.outDir ?? folder);
      // The game is often being played meanwhile, and a build may fail or be broken off.
      return { build: { outDir: '.cache/build' } };
    },
    generateBundle() {
      const source = readFileSync(resolve(this.environment.config.root, 'LICENSES.md'));
      this.emitFile({ type: 'asset', fileName: 'licenses/fonts-and-art.md', source });
    },
    async writeBundle() {
      const {
        root,
        build: { outDir },
      } = this.environment.config;
      await buildClassicScript('serviceWorker', root, outDir);
      await buildClassicScript('battleModule', root, outDir);
      await publishRelease(
        resolve(root, outDir),
        JSON.parse(readFileSync(resolve(root, 'package.json'), 'utf8')).version,
      );
      replaceRelease(folder, resolve(root, outDir));
    },
  };
}
