/*
 * Holds what lies on the ground to be collected, from the drop to the reward. Activities add items
 * through spawnLootOrb, and stepPickups ages them and hands those within reach to the collector of
 * their kind. The collectors pay the player and credit the running activity, if there is one;
 * opening the chest can also end it.
 */
import { groundDistance } from '#adventure/common/ground-geometry';
import { finishActivity } from '#adventure/world/state/activities/activity-end';
import { addStylePoints } from '#adventure/world/state/fight/style';
import { grantReward, unlockTitle } from '#adventure/world/state/progress/rewards';
import type { WorldPickup } from '#adventure/world/state/world-records';
import type { WorldState } from '#adventure/world/state/world-state';
import { clampToRegion } from '#adventure/world/terrain/region-terrain';
import type { ScenePoint } from '#core/sessions/arena-scene';

/**
 * A new kind needs an entry here, since lifetime, reach and effect are all looked up by kind.
 */
const PICKUP_KINDS = {
  sky_chest: { reach: 3.2, lifeSec: 65, collect: openSkyChest },
  spirit_orb: { reach: 2.5, lifeSec: 12, collect: takeSpiritOrb },
  loot_stone: { reach: 2.5, lifeSec: 20, collect: takeLootStone },
};

const PICKUP_COLOR = '#fde047';
const SPIRIT_ORB = { stones: 15, healShare: 0.08, style: 55 };
const CHEST_PRIZE = { materials: { jade_essence: 2, star_iron: 2 }, score: 600 };

export function spawnLootOrb(
  state: WorldState,
  at: ScenePoint,
  loot: Pick<WorldPickup, 'kind' | 'value' | 'label'>,
): void {
  const { x, z, groundY } = clampToRegion(state.player.region, at.x, at.z);
  state.pickups.push({
    id: state.nextId('pk'),
    ...loot,
    x,
    y: groundY,
    z,
    ttl: PICKUP_KINDS[loot.kind].lifeSec,
    color: PICKUP_COLOR,
  });
}

export function stepPickups(state: WorldState, dt: number): void {
  const { pickups, player } = state;
  const reached: WorldPickup[] = [];
  // Runs backwards so that removing an item does not shift those still to be visited.
  for (let index = pickups.length - 1; index >= 0; index--) {
    const pickup = pickups[index]!;
    pickup.ttl -= dt;
    if (pickup.ttl > 0 && groundDistance(player, pickup) > PICKUP_KINDS[pickup.kind].reach) continue;
    pickups.splice(index, 1);
    // An item that expires in this very step is lost, even with the player standing on it.
    if (pickup.ttl > 0) reached.push(pickup);
  }
  // Collecting waits until the loop is over, because a collector can finish the activity and
  // should not do so while the list is being cut.
  for (const pickup of reached) PICKUP_KINDS[pickup.kind].collect(state, pickup);
}

function openSkyChest(state: WorldState, chest: WorldPickup): void {
  grantReward(state, { stones: chest.value, materials: CHEST_PRIZE.materials });
  unlockTitle(state, 'title_treasure_hunter');
  state.pushEventAbove(chest, 1.2, {
    kind: 'pickup',
    label: `🎁 开启天降宝箱! +${chest.value} 灵石`,
    color: PICKUP_COLOR,
  });
  // The chest pays out in any case, but the score and the win need its own activity to be running
  // still.
  if (state.activity?.kind !== 'sky_chest') return;
  state.activity.score += CHEST_PRIZE.score;
  finishActivity(state, true, '抢先开启九霄灵脉宝箱！斩获仙玉髓与海量灵石！');
}

function takeSpiritOrb(state: WorldState, orb: WorldPickup): void {
  const { player } = state;
  player.spiritStones += SPIRIT_ORB.stones;
  player.hp = Math.min(player.maxHp, player.hp + SPIRIT_ORB.healShare * player.maxHp);
  // The orb's value goes to the score alone; the stones paid are a fixed 15.
  scoreOrb(state, orb.value);
  addStylePoints(state, SPIRIT_ORB.style);
  state.pushEventAbove(orb, 1, { kind: 'pickup', label: `+${orb.value} 灵珠`, color: PICKUP_COLOR });
}

function takeLootStone(state: WorldState, stone: WorldPickup): void {
  state.player.spiritStones += stone.value;
  // A stone worth 35 pays 35 spirit stones and 70 score.
  scoreOrb(state, 2 * stone.value);
  state.pushEventAbove(stone, 1, { kind: 'pickup', label: `+${stone.value} 灵石`, color: PICKUP_COLOR });
}

function scoreOrb({ activity }: WorldState, score: number): void {
  if (!activity) return;
  activity.orbsCollected++;
  activity.score += score;
}
