import { afterAll, expect, test } from 'vitest';
import { playMatch } from '../testing/acquaintances';
import { startTestServer } from '../testing/test-server';

const running = await startTestServer();
afterAll(() => running.close());

test('what a bot did in the place of an absent player brings the player neither rating nor award', async () => {
  const player = await running.player();
  const present = playMatch(running.server, player, 'blue');
  const absent = playMatch(running.server, player, 'blue', { absentSec: 500 });
  expect([present.mvp, absent.mvp]).toEqual(['mvp', null]);
  expect(absent.rating).toBeLessThan(present.rating);
});
