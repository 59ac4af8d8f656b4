/*
 * Plays whole activities through the public state of a world: each test starts one, places the
 * player or strikes its mobs directly, runs some steps and checks score, rewards or wounds. The
 * clock is fixed, so time passes only through the steps. Rewards are compared with values read
 * beforehand, because the player's own stock is changed in place.
 */
import { expect, test } from 'vitest';
import { groundDistance } from '#adventure/common/ground-geometry';
import { WorldPlayerState } from '#adventure/world/state/world-player-state';
import type { WorldMob } from '#adventure/world/state/world-records';

function begin(activityId: string) {
  const world = new WorldPlayerState({ now: () => 1000 });
  world.startActivity(activityId);
  const { player } = world;
  // Kept by reference, because the world sets its activity to null when it ends, while this object
  // can still be read.
  return { world, player, run: world.activity! };
}

/**
 * The player gives no movement input, so tests change its position by assignment.
 */
function play(world: WorldPlayerState, steps: number): void {
  for (let step = 0; step < steps; step++) world.step({ moveX: 0, moveZ: 0 });
}

/**
 * Ordinary mobs of the region have no tag and are left out, as are dead ones.
 */
const foesOf = ({ mobs }: WorldPlayerState) => mobs.filter(({ activityTag, alive }) => activityTag && alive);

test('the demon tide comes in three waves, and whoever defeats them has won', () => {
  const { world, player } = begin('demon_tide');
  // Twelve foes in all: eleven beasts and the warlord. Each blow of a million kills, and the
  // single step afterwards lets the activity notice the empty field and send the next wave or end.
  for (const size of [4, 5, 3]) {
    const foes = foesOf(world);
    expect(foes).toHaveLength(size);
    for (const foe of foes) world.damageMob(foe, 1e6);
    play(world, 1);
  }
  // Eleven beasts, more for the two healers among them, their warlord, and the victory.
  const score = 11 * 90 + 2 * 180 + 240 + 650;
  expect(world.lastActivitySummary).toMatchObject({ completed: true, score });
  expect(world.bounties.find(({ id }) => id === 'bounty_activity_clear')!.progress).toBe(1);
  expect([world.equipTitle('title_demon_slayer'), player.equippedTitleId]).toEqual([
    true,
    'title_demon_slayer',
  ]);
});

test('in the barrage, whoever stands still is struck, and whoever fetches an orb is healed and paid', () => {
  const { world, player, run } = begin('bullet_hell');
  play(world, 150);
  expect(run.hitCount).toBeGreaterThan(0);
  expect(player.hp).toBeLessThan(player.maxHp);
  // Read after the wounds, since healing can only show while health is below the maximum.
  const { hp, spiritStones } = player;
  Object.assign(player, world.pickups[0]);
  play(world, 2);
  expect(run.orbsCollected).toBe(1);
  expect([player.hp > hp, player.spiritStones]).toEqual([true, spiritStones + 15]);
});

test('whoever reaches the guarded chest has won its treasure', () => {
  const { world, player, run } = begin('sky_chest');
  expect(foesOf(world)).toHaveLength(1);
  const { spiritStones, materials } = player;
  // The number is copied before the win, whereas materials remains the player's live object and
  // shows the new amount afterwards.
  const { jade_essence } = materials;
  Object.assign(player, { x: run.targetX, z: run.targetZ });
  play(world, 1);
  expect(world.lastActivitySummary).toMatchObject({ completed: true, score: 600, rewardStones: 260 });
  // The 260 stones are the reward of the activity, paid without a bonus for score; the other 320
  // come on top of it from the chest.
  expect([player.spiritStones - spiritStones, materials.jade_essence - jade_essence]).toEqual([320 + 260, 2]);
});

test('in the brawl, the ring burns whoever stands outside, and each rival brings gold', () => {
  const { world, player, run } = begin('battle_royale');
  const { gold } = player;
  // Stunned mobs cannot add wounds of their own, so that any loss of health comes from the ring.
  for (const mob of world.mobs) mob.stunTimer = 99;
  const woundsAt = (x: number) => {
    Object.assign(player, { x, z: run.targetZ });
    play(world, 31);
    return (player.maxHp - player.hp) / player.maxHp;
  };
  // The order matters, because health is not restored in between: the stay inside must cost
  // nothing for the second value to be the ring's burn alone, about 8 % of maximum health.
  expect([woundsAt(run.targetX!), woundsAt(run.targetX! + 60)]).toEqual([0, expect.closeTo(0.08)]);
  for (const rival of foesOf(world)) world.damageMob(rival, 1e6);
  play(world, 1);
  expect(world.lastActivitySummary!.completed).toBe(true);
  expect(player.gold - gold).toBe(4 * 280);
});

test('whoever starts the brawl far from its ring burns only after the time for the way there', () => {
  const world = new WorldPlayerState({ now: () => 1000 });
  const { player } = world;
  // Set before the start, since the activity takes the player's position at that moment as its
  // centre.
  player.z = -60;
  world.startActivity('battle_royale');
  for (const mob of world.mobs) mob.stunTimer = 99;
  // After 450 steps the player is still unhurt; within the next 300 the ring has begun to burn.
  play(world, 15 * 30);
  expect(player.hp).toBe(player.maxHp);
  play(world, 10 * 30);
  expect(player.hp).toBeLessThan(player.maxHp);
});

test('the treasure sprite runs away, and whoever picks up what it drops is paid', () => {
  const { world, player } = begin('treasure_goblin');
  const [sprite] = foesOf(world) as [WorldMob];
  const gap = () => groundDistance(player, sprite);
  const before = gap();
  play(world, 60);
  expect(gap()).toBeGreaterThan(before + 10);
  // A wound of 15 % of its full health is enough to make the sprite drop something.
  world.damageMob(sprite, 0.15 * sprite.maxHp);
  // Read after the blow, so that only the stones from the pickup are counted.
  const { spiritStones } = player;
  Object.assign(player, { x: sprite.x, z: sprite.z });
  play(world, 1);
  expect(player.spiritStones - spiritStones).toBe(140);
});
