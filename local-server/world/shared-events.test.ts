/*
 * Drives a shared event by hand, without a real area: both kinds of message end up in one list,
 * whose order shows how the event went.
 */
import { expect, test } from 'vitest';
import type { WorldPush } from '#adventure/visit/world-messages';
import { SharedEvents } from './shared-events';

test('an event is won together, and each player gets the right share, even if two have the same name', () => {
  const heard: WorldPush[] = [];
  const tell = (push: WorldPush) => void heard.push(push);
  const events = new SharedEvents({ tell, announce: tell });
  const [a, b] = ['1', '2'].map((roleId) => ({
    roleId,
    identity: { accountId: roleId, name: '天命者' },
    state: { player: { level: 9 } },
  }));
  events.start(a!, 'treasure_goblin');
  // Has no effect, because the goblin is already there.
  events.start(b!, 'demon_tide');
  // The goal is 5 × (60 + 25 × 9) = 1425, and this player's share stops there. With the other's
  // 375, the total is 1800, so they get 0.4 + 0.6 × 1425 / 1800 = 0.875 and 0.525 of the reward.
  for (let count = 0; count < 99; count++) events.act(a!, { damage: 9e9, claimChest: true });
  events.act(b!, { damage: 375, claimChest: false });
  events.step(1);
  expect(heard.map(({ t }) => t)).toEqual(['world_event_state', 'world_event_state']);
  events.step(10);
  expect(heard.at(-1)).toMatchObject({
    t: 'world_event_end',
    event: { status: 'completed', kind: 'treasure_goblin' },
    payouts: [
      { playerId: '1', stones: 263 },
      { playerId: '2', stones: 158 },
    ],
  });

  events.start(b!, 'sky_chest');
  events.step(60);
  expect(heard.at(-1)).toMatchObject({ event: { status: 'expired' }, payouts: [] });
});
