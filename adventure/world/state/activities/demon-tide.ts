/*
 * Sends three waves in a ring around the activity's centre, each scaled from the player's level,
 * attack power and health. The run's wave counter links the steps: it holds the number of waves
 * already sent and so doubles as the index of the next. Once no mob of the run lives, a step sends
 * the next wave without a pause, or awards the title and the win after the last.
 */
import { pointAround } from '#adventure/common/ground-geometry';
import { finishActivity } from '#adventure/world/state/activities/activity-end';
import {
  type ActivityRules,
  centreOf,
  hasLivingMobs,
  spawnActivityMob,
  VICTORY_SCORE,
} from '#adventure/world/state/activities/activity-rules';
import { unlockTitle } from '#adventure/world/state/progress/rewards';
import type { WorldActivityRun } from '#adventure/world/state/world-records';
import type { WorldState } from '#adventure/world/state/world-state';

const TIDE_ROLES = {
  warlord: {
    nameZh: '赤渊妖潮统领',
    nameEn: 'Tide Warlord',
    modelId: 'mob_golem',
    modelScale: 1.7,
    moveSpeed: 4.8,
    isElite: true,
  },
  healer: {
    nameZh: '灵泉疗愈妖巫',
    nameEn: 'Tide Healer',
    modelId: 'minion_healer_red',
    modelScale: 1.35,
    moveSpeed: 5.8,
  },
  archer: {
    nameZh: '裂隙魔弓手',
    nameEn: 'Rift Archer',
    modelId: 'minion_ranged_red',
    modelScale: 1.35,
    moveSpeed: 5.8,
    attackRange: 8.5,
  },
  swarmer: {
    nameZh: '妖潮前锋',
    nameEn: 'Tide Swarmer',
    modelId: 'mob_wolf',
    modelScale: 1.35,
    moveSpeed: 5.8,
  },
};

const WAVES: readonly (readonly (keyof typeof TIDE_ROLES)[])[] = [
  ['swarmer', 'swarmer', 'swarmer', 'swarmer'],
  ['swarmer', 'healer', 'swarmer', 'archer', 'swarmer'],
  ['warlord', 'healer', 'swarmer'],
];

const KILL_SCORE = { elite: 240, normal: 90, healerBonus: 180 };

/** Three waves whose strength depends on the player's. */
export const DEMON_TIDE: ActivityRules = {
  begin(state, run) {
    // Must be set before the first wave, whose callout shows it.
    run.maxWaves = WAVES.length;
    spawnDemonTideWave(state, run);
  },

  step(state, run) {
    if (hasLivingMobs(state, run)) return;
    if (run.wave < run.maxWaves) {
      spawnDemonTideWave(state, run);
      return;
    }
    unlockTitle(state, 'title_demon_slayer');
    run.score += VICTORY_SCORE;
    finishActivity(state, true, '全歼三波裂隙妖潮！获得称号【百妖斩】！');
  },

  onKill(_state, run, mob) {
    run.score += mob.isElite ? KILL_SCORE.elite : KILL_SCORE.normal;
    // Healers are recognised by their English name, so no other role may share it. One is worth 90
    // + 180 = 270.
    if (mob.nameEn !== TIDE_ROLES.healer.nameEn) return;
    run.score += KILL_SCORE.healerBonus;
    run.priorityHealerKills++;
  },
};

function spawnDemonTideWave(state: WorldState, run: WorldActivityRun): void {
  const { player } = state;
  // Read before the counter goes up: a counter of 0 picks the first list, and the wave is then
  // numbered 1. Callers must make sure that a wave is left.
  const roles = WAVES[run.wave]!;
  const wave = ++run.wave;
  for (const [place, role] of roles.entries()) {
    const isWarlord = role === 'warlord';
    // Even places stand at 11 and odd ones at 14, and each wave is turned by a further 0.4
    // radians. Ordinary mobs have 6.6, 8 and 9.4 times the player's attack power as health in
    // waves 1 to 3; the warlord has 15 times.
    spawnActivityMob(state, {
      id: state.nextId(`act_tide_w${wave}_${place}`),
      ...TIDE_ROLES[role],
      level: player.level + wave,
      ...pointAround(
        centreOf(run),
        (place / roles.length) * 2 * Math.PI + 0.4 * wave,
        place % 2 === 0 ? 11 : 14,
      ),
      hp: Math.round(player.attackPower * (isWarlord ? 15 : 5.2 + 1.4 * wave)),
      ad: Math.round(player.maxHp * (isWarlord ? 0.08 : 0.04)),
    });
  }
  state.pushEventAbove(player, 2.4, {
    kind: 'callout',
    label: `🔥 裂隙妖潮 · 第 ${wave}/${run.maxWaves} 波来袭!`,
    color: '#f43f5e',
  });
}
