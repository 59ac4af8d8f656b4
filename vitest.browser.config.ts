import { defineConfig } from 'vitest/config';
import { longestFirst } from './tests/longest-first.ts';

/** Tests that play the built game in a real browser. */
export default defineConfig({
  test: {
    include: ['tests/browser/**/*.test.ts'],
    reporters: 'minimal',
    silent: 'passed-only',
    globalSetup: 'tests/browser/shared-servers.ts',
    // These limits end only what hangs, however busy the machine is.
    expect: { poll: { timeout: 120_000 } },
    testTimeout: 800_000,
    hookTimeout: 240_000,
    // Each page draws with several threads, and for much of its time it waits for its match.
    maxWorkers: '40%',
    sequence: { sequencer: longestFirst(/(journeys|again)\.test\.ts$/) },
  },
});
