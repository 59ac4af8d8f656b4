// `npm test`: linter, types, tests, production build and browser tests, on a machine with nothing but Node.js.
import { findOrInstallBrowser } from './browser.mjs';
import { installPackages, requireNode, runTool } from './prepare.mjs';

const steps = [
  ['Linter', () => runTool('biome', ['ci', '--diagnostic-level=error', '.'])],
  ['Types', () => runTool('tsc', ['-b'])],
  ['Tests (some three minutes)', () => runTool('vitest', ['run'])],
  ['Production build', () => runTool('vite', ['build', '--logLevel', 'warn'])],
  ['Browser tests (some eight minutes)', runBrowserTests],
];

requireNode();
installPackages();
const begun = Date.now();
for (const [name, step] of steps) {
  const start = Date.now();
  console.log(`\n== ${name}`);
  step();
  console.log(`== passed in ${secondsSince(start)} s`);
}
console.log(`\nAll ${steps.length} steps passed in ${secondsSince(begun)} s.`);

function secondsSince(start) {
  return Math.round((Date.now() - start) / 1000);
}

function runBrowserTests() {
  const CHROMIUM = findOrInstallBrowser();
  runTool('vitest', ['run', '--config', 'vitest.browser.config.ts'], { env: { ...process.env, CHROMIUM } });
}
