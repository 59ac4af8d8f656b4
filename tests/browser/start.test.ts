import { expect, test } from 'vitest';
import { openGame } from './game-page.ts';

test('the page opens without errors', async () => {
  const game = await openGame();
  await game.page.waitForSelector('h1');
  expect(await game.page.textContent('h1')).toContain('Vantor Rift');
  expect(game.errors).toEqual([]);
  await game.close();
});
