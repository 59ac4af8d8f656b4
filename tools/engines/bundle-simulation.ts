import { fileURLToPath } from 'node:url';
import { build } from 'vite';

/**
 * Bundles the simulation into one script, like the worker of the game. The script needs neither modules nor a
 * page.
 */
export async function bundleSimulation(): Promise<string> {
  const result = await build({
    logLevel: 'error',
    build: {
      write: false,
      lib: {
        entry: fileURLToPath(new URL('simulation-script.ts', import.meta.url)),
        formats: ['iife'],
        name: 'simulation',
      },
    },
  });
  const [bundle] = Array.isArray(result) ? result : [result];
  if (!bundle || !('output' in bundle)) throw new Error('the bundler gave no bundle');
  return bundle.output[0].code;
}
