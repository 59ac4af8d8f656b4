/*
 * Plays the duel rules through on a staged visit, without a real server: pushes are handed
 * straight to the handlers of `createServerEvents`. A test typically summons a sparring master,
 * disturbs the duel and then alternates `world.step` with `ring.step`, because the world moves the
 * fighters while the ring watches the bounds and the outcome. The cases cover leaving a duel,
 * staying in its ring, the health at its start and the reward at its end. The elixir test is the
 * exception: it needs a fight with another player, not a duel.
 */
import { expect, test } from 'vitest';
import { groundDistance } from '#adventure/common/ground-geometry';
import { startWorldActivity } from '#adventure/open-world/actions/activities';
import { summonSparringMaster } from '#adventure/open-world/actions/duels';
import { switchWorldHero } from '#adventure/open-world/actions/heroes';
import { takeElixir } from '#adventure/open-world/actions/pavilion';
import { setOffForQuest, travelTo } from '#adventure/open-world/actions/travel';
import type { OpenWorld } from '#adventure/open-world/open-world';
import { createServerEvents } from '#adventure/open-world/server/server-events';
import { stageVisit } from '#adventure/open-world/testing/staged-visit';
import type { WorldPushes } from '#adventure/visit/world-messages';
import { worldQuests } from '#adventure/world/catalog/quests';

const REST = { moveX: 0, moveZ: 0 };
/**
 * The killer is neither the player nor the sparring master, so this fall comes from outside the
 * duel and has to end it.
 */
const FALL: WorldPushes['world_pvp_kill'] = {
  killerId: 'stranger',
  killerName: '',
  victimId: 'self',
  victimName: '',
  bountyGold: 300,
  killerStreak: 1,
  killerNewBounty: 300,
};

/** A player about to meet a sparring master, 60 m from where heroes arrive. */
function visit() {
  const open = stageVisit();
  const { x, z } = open.world.player;
  open.world.teleportTo('taoyuan', x, z - 60);
  return open;
}

// Each action moves the hero or starts something away from the ring. After one step of world and
// ring, the duel must be gone and the hero within 1 m of where the action left him. A ring still
// running would pull him back.
test.each<[string, (open: OpenWorld) => void]>([
  ['changes hero', (open) => switchWorldHero(open, 'lyra')],
  ['recalls', (open) => travelTo(open, 'taoyuan')],
  ['sets off for a quest', (open) => setOffForQuest(open, worldQuests.values().next().value!)],
  ['sets off for a chest', (open) => startWorldActivity(open, 'sky_chest')],
  ['falls to a third player', (open) => createServerEvents(open).onPvpKill!(FALL)],
])('whoever %s during a duel is not held back by its ring', (_, act) => {
  const open = visit();
  const { world, ring } = open;
  summonSparringMaster(open, 'normal');
  act(open);
  const { x, z } = world.player;
  world.step(REST);
  ring.step();
  expect([ring.duel, groundDistance(world.player, { x, z }) < 1]).toEqual([null, true]);
});

test('the ring of a duel holds whoever runs off', () => {
  const open = visit();
  const { world, ring } = open;
  summonSparringMaster(open, 'normal');
  const { centerX: x, centerZ: z, radius } = ring.duel!;
  // A duel places the hero 7 m to the negative x side of the centre, so 30 m more put him 23 m
  // beyond it on the other side.
  world.player.x += 30;
  ring.step();
  expect(groundDistance(world.player, { x, z })).toBeLessThan(radius + 1);
});

test('a duel ends the activity, whose fire could burn a player whom the ring holds', () => {
  const open = visit();
  startWorldActivity(open, 'battle_royale');
  summonSparringMaster(open, 'normal');
  expect([open.ring.duel?.isOnline, open.world.activity]).toEqual([false, null]);
});

test('the fallen begin no duel, which would be lost at once, and no activity', () => {
  const open = visit();
  const { world, ring } = open;
  // A lost duel would show in this streak. It stays at 3 because the summons returns before any
  // ring begins, which leaves `ring.step` nothing to settle.
  world.player.duelWinStreak = 3;
  world.damagePlayer(1e6, { type: 'true' });
  summonSparringMaster(open, 'normal');
  ring.step();
  startWorldActivity(open, 'combo_dojo');
  expect([world.player.duelWinStreak, world.activity]).toEqual([3, null]);
});

test('no elixir is wasted while only the server decides about the health', () => {
  const open = visit();
  const { world } = open;
  world.player.craftedItems.qi_elixir = 1;
  world.setOnline(true);
  const drink = () => {
    takeElixir(open, 'qi_elixir');
    return world.player.craftedItems.qi_elixir;
  };
  // The server now keeps the hero's health, so the first drink is refused and the elixir stays at
  // 1. After the fall is reported, the second drink goes through and leaves 0.
  world.applyServerPvpHit({ targetHp: 100 });
  const leftInFight = drink();
  createServerEvents(open).onPvpKill!(FALL);
  expect([leftInFight, drink()]).toEqual([1, 0]);
});

test('the wounded begin a duel unhurt', () => {
  const open = visit();
  const { world, ring } = open;
  // A tenth of the health is left, yet the ring must show a full bar after its first step, since
  // starting a duel heals the hero beforehand.
  world.player.hp = 0.1 * world.player.maxHp;
  summonSparringMaster(open, 'normal');
  const duel = ring.duel!;
  world.step(REST);
  ring.step();
  expect(duel.myHp).toBe(duel.maxHp);
});

test('a sparring master is seen striking for longer than a single step', () => {
  const open = visit();
  summonSparringMaster(open, 'normal');
  const foe = open.world.mobs.find(({ isDuelist }) => isDuelist)!;
  let steps = 0;
  for (let step = 0; step < 150; step++) {
    open.world.step(REST);
    open.ring.step();
    // Counts the steps in which the attack can be seen. If the state lasted a single step per
    // strike, 150 steps could not yield more than 20.
    if (foe.aggroState === 'attack') steps++;
  }
  expect(steps).toBeGreaterThan(20);
});

test('each stun is told to the other player once, also one that follows during the first, and shown as long as felt', () => {
  const open = visit();
  const { world, ring, strikes } = open;
  summonSparringMaster(open, 'normal');
  // The duel was begun on this device. Marking it as online makes the ring report stuns in
  // `strikes`, as it would against another player.
  ring.duel!.isOnline = true;
  const foe = world.mobs.find(({ isDuelist }) => isDuelist)!;
  for (const stunSec of [1, 2]) {
    foe.stunTimer = stunSec;
    // Nine steps are too few for the first stun to run out, so the second one overlaps it. Over 18
    // ring steps exactly two reports may appear.
    for (let step = 0; step < 9; step++) {
      ring.step();
      world.step(REST);
    }
  }
  expect(strikes.map(([, , stunSec]) => stunSec)).toEqual([1, 2]);
  // About 0.93 s: the ring starts from 1.2 s for the second stun, and eight of the nine steps have
  // counted it down by a thirtieth of a second each.
  expect(ring.duel!.peerStunSec).toBeCloseTo(1.2 - 8 / 30);
});

test.each([
  ['strikes the sparring master down', 1e6, 160],
  ['stands still', 0, 45],
])('whoever %s ends the duel alive, and is paid', (_, damage, stones) => {
  const open = visit();
  const { world, ring } = open;
  const before = world.player.spiritStones;
  summonSparringMaster(open, 'grandmaster');
  world.damageMob(world.mobs.find(({ isDuelist }) => isDuelist)!, damage);
  // The limit keeps a duel that does not end from hanging the test; the check for null below then
  // fails instead.
  for (let step = 0; step < 1800 && ring.duel; step++) {
    world.step(REST);
    ring.step();
  }
  expect([ring.duel, world.player.alive, world.player.spiritStones - before]).toEqual([null, true, stones]);
});
