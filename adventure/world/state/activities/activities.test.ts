import { expect, test } from 'vitest';
import { WorldPlayerState } from '#adventure/world/state/world-player-state';

function begin(activityId: string) {
  const world = new WorldPlayerState({ now: () => 1000 });
  world.startActivity(activityId);
  const { player } = world;
  return { world, player, run: world.activity! };
}

function play(world: WorldPlayerState, steps: number): void {
  for (let step = 0; step < steps; step++) world.step({ moveX: 0, moveZ: 0 });
}

const foesOf = ({ mobs }: WorldPlayerState) => mobs.filter(({ activityTag, alive }) => activityTag && alive);

test('the demon tide comes in three waves, and whoever defeats them has won', () => {
  const { world, player } = begin('demon_tide');
  for (const size of [4, 5, 3]) {
    const foes = foesOf(world);
    expect(foes).toHaveLength(size);
    for (const foe of foes) world.damageMob(foe, 1e6);
    play(world, 1);
  }
  expect(world.lastActivitySummary).toMatchObject({ completed: true });
  expect(player.unlockedTitles).toContain('title_demon_slayer');
});

test('in the barrage, whoever stands still is struck, and whoever fetches an orb is healed and paid', () => {
  const { world, player, run } = begin('bullet_hell');
  play(world, 150);
  expect(run.hitCount).toBeGreaterThan(0);
  expect(player.hp).toBeLessThan(player.maxHp);
  const { hp, spiritStones } = player;
  Object.assign(player, world.pickups[0]);
  play(world, 1);
  expect(run.orbsCollected).toBe(1);
  expect([player.hp > hp, player.spiritStones]).toEqual([true, spiritStones + 15]);
});

test('whoever reaches the guarded chest has won its treasure', () => {
  const { world, player, run } = begin('sky_chest');
  expect(foesOf(world)).toHaveLength(1);
  const { spiritStones, materials } = player;
  const { jade_essence } = materials;
  Object.assign(player, { x: run.targetX, z: run.targetZ });
  play(world, 1);
  expect(world.lastActivitySummary).toMatchObject({ completed: true, rewardStones: 260 });
  expect([player.spiritStones - spiritStones, materials.jade_essence - jade_essence]).toEqual([320 + 260, 2]);
});

test('in the brawl, the ring burns whoever stands outside, and each rival brings gold', () => {
  const { world, player, run } = begin('battle_royale');
  const { gold } = player;
  for (const mob of world.mobs) mob.stunTimer = 99;
  const woundsAt = (x: number) => {
    Object.assign(player, { x, z: run.targetZ });
    play(world, 31);
    return Math.round(player.maxHp - player.hp);
  };
  expect([woundsAt(run.targetX!), woundsAt(run.targetX! + 60)]).toEqual([0, 56]);
  for (const rival of foesOf(world)) world.damageMob(rival, 1e6);
  play(world, 1);
  expect(world.lastActivitySummary).toMatchObject({ completed: true });
  expect(player.gold - gold).toBe(4 * 280);
});
