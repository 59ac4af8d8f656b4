import { spawnSync } from 'node:child_process';
import { expect, test } from 'vitest';

function runMatch(...options: string[]) {
  const { status, stdout, stderr } = spawnSync('npx', ['tsx', 'tools/match.ts', ...options], {
    encoding: 'utf8',
  });
  return { status, stdout, stderr };
}

test('prints one object for a match, which is the same for the same seed', () => {
  const options = ['--json', '--seed', '7', '--minutes', '1', '--red', 'hard', '--blue-heroes', 'vagner'];
  const first = JSON.parse(runMatch(...options).stdout);
  expect(first).toMatchObject({ modeId: 'classic_5v5', seed: 7, ticks: 1800, winner: null, winReason: null });
  expect(first.hashes.map(({ tick }: { tick: number }) => tick)).toEqual([900, 1800]);
  expect(first.heroes).toHaveLength(10);
  expect(first.heroes[0]).toMatchObject({ heroId: 'vagner', team: 'blue', seat: 'top' });
  expect(JSON.parse(runMatch(...options).stdout).hashes).toEqual(first.hashes);
});

test.each([
  ['--mode', 'no_mode'],
  ['--blue', 'godlike'],
  ['--red-heroes', 'toString'],
])('refuses %s %s with one clear line', (...options) => {
  const { status, stdout, stderr } = runMatch(...options);
  expect(status).toBe(2);
  expect(stdout).toBe('');
  expect(stderr.trim().split('\n')).toHaveLength(1);
  expect(stderr).toContain(options[1]);
});
