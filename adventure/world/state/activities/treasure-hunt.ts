/*
 * Releases a sprite that cannot hurt the player and pays for damaging it. Hits add score and make
 * it spill stones as its health falls, and the kill spills a last batch and wins the run. The
 * stones become ordinary pickups, so they count only once the player collects them. If time runs
 * out first, the sprite has escaped.
 */
import { finishActivity } from '#adventure/world/state/activities/activity-end';
import {
  type ActivityRules,
  isAtRegionCentre,
  spawnActivityMob,
} from '#adventure/world/state/activities/activity-rules';
import { spawnLootOrb } from '#adventure/world/state/activities/pickups';
import { unlockTitle } from '#adventure/world/state/progress/rewards';
import type { WorldMob } from '#adventure/world/state/world-records';
import type { WorldState } from '#adventure/world/state/world-state';

const SPILL = { perTenth: 2, value: 35 };
const CAPTURE = { stones: 6, value: 45, score: 500 };
const SCORE_PER_DAMAGE = 0.2;

/** A fleeing sprite that drops spirit stones for every tenth of its health lost. */
export const TREASURE_HUNT: ActivityRules = {
  begin(state) {
    const { x, z, level, attackPower } = state.player;
    const ahead = { x: x + 6, z: z - 8 };
    spawnActivityMob(state, {
      id: state.nextId('act_goblin'),
      nameZh: '鎏金幻灵盗宝妖',
      nameEn: 'Golden Treasure Sprite',
      modelId: 'mob_wolf',
      modelScale: 1.55,
      level: level + 2,
      ...(isAtRegionCentre(ahead) ? { x: x + 9, z: z + 3 } : ahead),
      hp: Math.round(attackPower * 24),
      ad: 0,
      moveSpeed: 8.6,
      isElite: true,
      isTreasureSprite: true,
    });
  },

  onHit(state, run, mob, lost) {
    run.score += Math.round(lost * SCORE_PER_DAMAGE);
    // Despite its name, lastDropPct holds tenths. A fall from 2400 to 1700 of 2400 health leaves 7
    // whole tenths, so 3 are lost and 6 stones drop; a further hit down to 1690 drops none.
    const tenths = Math.floor((mob.hp / Math.max(1, mob.maxHp)) * 10);
    const tenthsLost = (mob.lastDropPct ?? 10) - tenths;
    // The mark is never raised, so health that was regained and lost again does not pay twice.
    if (!mob.isTreasureSprite || tenthsLost <= 0) return;
    mob.lastDropPct = tenths;
    spill(state, mob, SPILL.perTenth * tenthsLost, SPILL.value);
  },

  onKill(state, run, sprite) {
    spill(state, sprite, CAPTURE.stones, CAPTURE.value);
    unlockTitle(state, 'title_treasure_hunter');
    run.score += CAPTURE.score;
    finishActivity(state, true, '成功擒获鎏金盗宝妖！满地灵石爆仓！');
  },

  outlast: (_state, run) => `盗宝妖逃遁，已收集掉落灵石球 ${run.orbsCollected} 份！`,
};

function spill(state: WorldState, sprite: WorldMob, count: number, value: number): void {
  for (let stone = 0; stone < count; stone++) spawnLootOrb(state, sprite, { kind: 'loot_stone', value });
}
