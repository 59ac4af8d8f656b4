/*
 * Checks which lanes the modes offer and how a player's wishes are reduced to them.
 */
import { expect, test } from 'vitest';
import { lanesToChoose, wishesIn } from './lane-wishes';

test.each([
  ['ranked_5v5', 'top jungle mid bot support'],
  ['match_3v3', 'top jungle bot'],
  ['ranked_1v1', ''],
  ['aram_5v5', ''],
  ['royale_solo', ''],
])('players of %s can ask only for lanes that they may get', (modeId, lanes) => {
  expect(lanesToChoose(modeId).join(' ')).toBe(lanes);
});

test('wishes for lanes that a mode lacks do not count in it', () => {
  expect(wishesIn('match_3v3', ['support', 'top'])).toEqual(['top']);
  // The player's order must survive, although the list of lanes has top before support.
  expect(wishesIn('match_5v5', ['support', 'top'])).toEqual(['support', 'top']);
});
