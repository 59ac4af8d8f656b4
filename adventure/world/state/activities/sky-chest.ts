/*
 * Hides a chest at a random place, marks that place on the run as the target and posts one guard 5
 * away from it. The win does not come from here: walking up to the chest makes the pickup code
 * open it and finish the activity, so the guard need not be killed.
 */
import { worldRegions } from '#adventure/world/catalog/regions';
import { type ActivityRules, spawnActivityMob } from '#adventure/world/state/activities/activity-rules';
import { spawnLootOrb } from '#adventure/world/state/activities/pickups';
import type { WorldActivityRun } from '#adventure/world/state/world-records';
import type { WorldState } from '#adventure/world/state/world-state';
import { clampToRegion } from '#adventure/world/terrain/region-terrain';
import { cos, sin } from '#core/kernel/deterministic-math';
import type { ScenePoint } from '#core/sessions/arena-scene';

const DROP = { nearest: 36, spread: 20, fromEdge: 18, radius: 1.5, stones: 320 };

/** A guarded chest somewhere in the region. Reaching it wins the activity. */
export const SKY_CHEST: ActivityRules = {
  begin(state, run) {
    const { level, attackPower, maxHp } = state.player;
    const { x, z } = drawPlace(state);
    run.targetX = x;
    run.targetZ = z;
    spawnLootOrb(state, { x, z }, { kind: 'sky_chest', value: DROP.stones, label: '九霄灵脉宝箱' });
    spawnActivityMob(state, {
      id: state.nextId('act_guard1'),
      nameZh: '镇箱妖卫',
      nameEn: 'Relic Guardian',
      modelId: 'minion_super_red',
      modelScale: 1.45,
      level: level + 1,
      x: x - 4,
      z: z + 3,
      hp: Math.round(attackPower * 10),
      ad: Math.round(maxHp * 0.06),
      moveSpeed: 5.2,
    });
  },
};

/** Where players have to go for the chest, or undefined if there is none. */
export function chestPlaceOf(activity: WorldActivityRun | null): ScenePoint | undefined {
  // The kind is checked because a brawl stores its ring's centre in the same target fields.
  const { kind, targetX: x, targetZ: z } = activity ?? {};
  return kind === 'sky_chest' && x !== undefined && z !== undefined ? { x, z } : undefined;
}

function drawPlace(state: WorldState): ScenePoint {
  const { region } = state.player;
  const angle = state.rand() * 2 * Math.PI;
  // Measured from the region's origin, not from the player. The draw gives 36 to 56, cut off 18
  // short of the playable radius: with a radius of 60, draws above 42 all become 42.
  const distance = Math.min(
    worldRegions[region].playableRadius - DROP.fromEdge,
    DROP.nearest + state.rand() * DROP.spread,
  );
  return clampToRegion(region, cos(angle) * distance, sin(angle) * distance, DROP.radius);
}
