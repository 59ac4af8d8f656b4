import { defineConfig } from 'vitest/config';
import { longestFirst } from './tests/longest-first.ts';

export default defineConfig({
  test: {
    include: ['**/*.test.ts', '**/*.test.tsx'],
    exclude: ['node_modules/**', 'dist/**', '.cache/**', 'tests/browser/**'],
    reporters: 'minimal',
    silent: 'passed-only',
    setupFiles: 'tests/patience.ts',
    // These limits end only what hangs, however busy the machine is.
    expect: { poll: { timeout: 120_000 } },
    testTimeout: 800_000,
    hookTimeout: 240_000,
    // Those play whole matches.
    sequence: { sequencer: longestFirst(/\/(tools|tests)\/|caster-director|adventure-session|draft\.test/) },
  },
});
