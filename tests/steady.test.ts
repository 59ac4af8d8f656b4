/*
 * Runs the steady tool in a process of its own, once for each kind of player, and judges it by its
 * printed totals and exit status.
 */
import { spawnSync } from 'node:child_process';
import { expect, test } from 'vitest';

test.each(['bots', 'random'])(
  'a minute of every mode with %s players runs without a fault, and shows no team what it cannot see',
  (players) => {
    const options = ['--count', '10', '--minutes', '1', '--players', players, '--sight'];
    const args = ['--import', 'tsx', 'tools/steady.ts', ...options];
    const { stdout, status } = spawnSync(process.execPath, args, { encoding: 'utf8' });
    // The dot stops at a line break, so both counts must stand on one line.
    expect(stdout).toMatch(/all: 10 matches.*faults: 0/);
    expect(status).toBe(0);
  },
);
