import { build } from 'vite';

const BUILT_INS = ['Array', 'Map', 'Math', 'Number', 'Object', 'Set', 'Uint8Array'];

/**
 * Scripts loaded on their own, without modules: the service worker and the battle module of the native
 * apps.
 */
const SCRIPTS = {
  serviceWorker: {
    entry: 'app/release/service-worker/service-worker.ts',
    name: 'worker',
    path: 'sw.js',
    intro: '',
    footer: '',
  },
  battleModule: {
    entry: 'native/main.ts',
    name: 'Battle',
    path: 'native/battle.js',
    // Embedded engines look up a global variable by name on every access, so built-in objects are copied to
    // local constants.
    intro: `const { ${BUILT_INS.join(', ')} } = globalThis;`,
    // The value of a script is the value of its last expression.
    footer: 'Battle;',
  },
};

/** Bundles the script and everything it imports into one file. */
export async function buildClassicScript(
  script: keyof typeof SCRIPTS,
  root: string,
  outDir: string,
): Promise<void> {
  const { entry, name, path, intro, footer } = SCRIPTS[script];
  await build({
    root,
    configFile: false,
    publicDir: false,
    logLevel: 'warn',
    build: {
      outDir,
      emptyOutDir: false,
      target: 'es2022',
      lib: { entry, name, fileName: () => path, formats: ['iife'] },
      rolldownOptions: { output: { intro, postFooter: footer, generatedCode: { symbols: false } } },
    },
  });
}
