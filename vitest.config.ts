import { defineConfig } from 'vitest/config';
import { longestFirst } from './tests/longest-first.ts';

export default defineConfig({
  test: {
    include: ['**/*.test.ts', '**/*.test.tsx'],
    exclude: ['node_modules/**', 'dist/**', '.cache/**', 'tests/browser/**'],
    reporters: 'minimal',
    silent: 'passed-only',
    setupFiles: 'tests/patience.ts',
    expect: { poll: { timeout: 30_000 } },
    testTimeout: 180_000,
    hookTimeout: 60_000,
    pool: 'threads',
    // Those play whole matches.
    sequence: { sequencer: longestFirst(/\/(tools|tests)\/|caster-director|adventure-session|draft\.test/) },
  },
});
