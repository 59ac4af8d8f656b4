import { spawnSync } from 'node:child_process';
import { expect, test } from 'vitest';

test('a minute of every mode runs without a fault, whoever plays, and shows no team what it cannot see', () => {
  const options = ['--count', '10', '--minutes', '1', '--sight'];
  const { stdout, status } = spawnSync('npx', ['tsx', 'tools/steady.ts', ...options], { encoding: 'utf8' });
  expect(stdout).toContain('10 matches');
  expect(stdout).toContain('faults: 0');
  expect(status).toBe(0);
}, 180_000);
