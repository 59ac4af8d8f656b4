import { build } from 'vite';

/** What is loaded by itself and knows no modules: the service worker, and the battle of the native shells. */
const SCRIPTS = {
  serviceWorker: {
    entry: 'app/release/service-worker/service-worker.ts',
    name: 'worker',
    path: 'sw.js',
    footer: '',
  },
  battleModule: {
    entry: 'battle/module/main.ts',
    name: 'Battle',
    path: 'native/battle.js',
    // The value of a script is that of its last expression.
    footer: 'Battle;',
  },
};

/** Builds the script into one file with all that it needs. */
export async function buildClassicScript(
  script: keyof typeof SCRIPTS,
  root: string,
  outDir: string,
): Promise<void> {
  const { entry, name, path, footer } = SCRIPTS[script];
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
      rolldownOptions: { output: { postFooter: footer, generatedCode: { symbols: false } } },
    },
  });
}
