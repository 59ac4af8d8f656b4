/*
 * Feeds server messages into a staged visit and checks what they do to the player's health,
 * currency, duel and saves. Each test stages a visit of its own, so nothing carries over between
 * them. The id 'self' stands for the player, and 'other' for anyone else.
 */
import { expect, test } from 'vitest';
import { createServerEvents } from '#adventure/open-world/server/server-events';
import { stageVisit } from '#adventure/open-world/testing/staged-visit';
import type { WorldDuel } from '#adventure/visit/world-messages';

function visit() {
  const open = stageVisit();
  const { world, ring } = open;
  world.setOnline(true);
  return { open, world, player: world.player, ring, hear: createServerEvents(open) };
}

test('a victory over a player pays the bounty that the server names, and is saved', () => {
  const { open, player, hear } = visit();
  const { gold } = player;
  hear.onPvpKill!({
    killerId: 'self',
    killerName: '',
    victimId: 'other',
    victimName: '',
    bountyGold: 300,
    killerStreak: 1,
    killerNewBounty: 300,
  });
  expect([player.gold - gold, open.saves]).toEqual([300, 1]);
});

test("a shared event pays the player's own share, also if another has his name, and is saved", () => {
  const { open, player, hear } = visit();
  const { spiritStones: stones } = player;
  const event = { eventId: 'e', status: 'completed', starterName: '' };
  // The first entry has the player's name but another id. A match by name alone would pay 90
  // instead of 70.
  hear.onSharedEventUpdate!(event, [
    { playerId: 'other', name: player.name, stones: 90 },
    { playerId: 'self', name: '', stones: 70 },
  ]);
  expect([player.spiritStones - stones, open.saves]).toEqual([70, 1]);
});

test('a duel takes its health from the server, leaves other challenges open, and pays whoever wins it', () => {
  const { open, player, ring, hear } = visit();
  const { spiritStones: stones } = player;
  const duel: WorldDuel = {
    duelId: 'd',
    status: 'pending',
    challengerId: 'other',
    challengerName: '',
    targetId: 'self',
    targetName: '',
    hpByPlayer: { self: 900, other: 400 },
    maxHp: 1000,
  };
  hear.onDuelUpdate!(duel);
  const other = { ...duel, duelId: 'e' };
  hear.onDuelUpdate!(other);
  // Only duel d starts, so its own invitation must go while the one for e stays.
  hear.onDuelUpdate!({ ...duel, status: 'active' });
  expect(ring.duel).toMatchObject({ myHp: 900, peerHp: 400 });
  expect(open.store.getState().invitations).toEqual([other]);
  hear.onDuelUpdate!({ ...duel, status: 'ended', winnerId: 'self' });
  expect([ring.duel, player.spiritStones - stones, open.saves]).toEqual([null, 160, 1]);
});

test('blows that the server reports wound the hero, and stun him for a shorter time if a player strikes', () => {
  const { world, player, hear } = visit();
  // The server sends the health that is left. The hero ends at exactly 300, and the 9 damage is
  // not subtracted again.
  const blow = { targetId: 'self', damage: 9 };
  hear.onCombatVfx!({ kind: 'mob_hit', sourceId: 'ty_wolf_1', x: 0, z: 0, ...blow, targetHp: 300 });
  expect(player.hp).toBe(300);
  hear.onPvpHit!({ ...blow, attackerId: 'other', remainingHp: 200, maxHp: 700, cc: 'stun', ccDuration: 2 });
  world.step({ moveX: 0, moveZ: 0 });
  // A stun of 2 s from a player lasts about 1.2 s. The tolerances are 0.5 health and 0.05 s.
  expect([player.hp, player.stunTimer]).toEqual([expect.closeTo(200, 0), expect.closeTo(1.2, 1)]);
});
