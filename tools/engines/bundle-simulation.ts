import { fileURLToPath } from 'node:url';
import { build } from 'vite';

/** The simulation as one script, built like the game's own worker. It needs neither modules nor a page. */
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
