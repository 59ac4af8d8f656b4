/*
 * Checks that `onlineFirst` keeps its order while the same `places` map is passed again.
 */
import { expect, test } from 'vitest';
import { onlineFirst } from './presence';

test('nobody in an open list moves from under a finger when others come and go', () => {
  const places = new Map<string, number>();
  const order = (online: string) => {
    const players = [...'abcde'].map((roleId) => ({
      roleId,
      status: online.includes(roleId) ? 'online' : 'offline',
    }));
    return onlineFirst(players, places)
      .map(({ roleId }) => roleId)
      .join('');
  };
  // Here b and d take places 0 and 1, then a takes 2.
  expect(['bd', 'abd', 'ad'].map(order)).toEqual(['bdace', 'bdace', 'bdace']);
  places.clear();
  expect(order('ad')).toBe('adbce');
});
