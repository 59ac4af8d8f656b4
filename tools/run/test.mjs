// `npm test`: linter, types, tests, production build and browser tests, on a machine with nothing but Node.js.
import { findOrInstallBrowser } from './browser.mjs';
import { installPackages, requireNode, runTool } from './prepare.mjs';

const isLogFile = !process.stdout.isTTY;
if (isLogFile) process.env.NO_COLOR = '1';

const steps = [
  ['Linter', runLinter],
  ['Types', () => runTool('tsc', ['-b'])],
  ['Tests (some four minutes)', () => runTool('vitest', ['run'])],
  ['Production build', () => runTool('vite', ['build', '--logLevel', 'warn'])],
  ['Browser tests (some eight minutes)', runBrowserTests],
];

requireNode();
await installPackages();
const begun = Date.now();
let current = '';
// A tool that fails ends this process.
process.on('exit', (code) => {
  if (code) console.log(`\n== FAILED: ${current}`);
});
for (const [name, step] of steps) {
  const start = Date.now();
  current = name;
  console.log(`\n== ${name}`);
  step();
  console.log(`== passed in ${secondsSince(start)} s`);
}
// The linter refuses tests that are switched off.
console.log(`\nAll ${steps.length} steps passed in ${secondsSince(begun)} s, and no test was skipped.`);

function secondsSince(start) {
  return Math.round((Date.now() - start) / 1000);
}

function runLinter() {
  runTool('biome', ['ci', '--diagnostic-level=error', ...(isLogFile ? ['--colors=off'] : []), '.']);
}

function runBrowserTests() {
  const CHROMIUM = findOrInstallBrowser();
  runTool('vitest', ['run', '--config', 'vitest.browser.config.ts'], { env: { ...process.env, CHROMIUM } });
}
