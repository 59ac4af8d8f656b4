// `npm test`: linter, types, tests, production build and browser tests, on a machine with nothing but Node.js.
import { findOrInstallBrowser } from './browser.mjs';
import { installPackages, requireNode, runTool } from './prepare.mjs';

const steps = [
  ['Linter', () => runTool('biome', ['ci', '--diagnostic-level=error', '.'])],
  ['Types', () => runTool('tsc', ['-b'])],
  ['Tests', () => runTool('vitest', ['run'])],
  ['Production build', () => runTool('vite', ['build', '--logLevel', 'warn'])],
  ['Browser tests', runBrowserTests],
];

requireNode();
installPackages();
for (const [name, step] of steps) {
  const start = Date.now();
  console.log(`\n== ${name}`);
  step();
  console.log(`== ${name}: passed in ${((Date.now() - start) / 1000).toFixed(1)} s`);
}

function runBrowserTests() {
  const CHROMIUM = findOrInstallBrowser();
  runTool('vitest', ['run', '--config', 'vitest.browser.config.ts'], { env: { ...process.env, CHROMIUM } });
}
