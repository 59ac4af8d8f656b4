/*
 * Sets up two harmless targets and turns the hits on them into a damage rate, a score and finally
 * mastery points. Each hit adds a sample to a sliding window on the world state, from which the
 * peak rate is taken. When the time is up, the peak and the score flow into the hero's lasting
 * mastery record.
 */
import { perSkill } from '#adventure/world/characters/skill-points';
import {
  type ActivityRules,
  isAtRegionCentre,
  spawnActivityMob,
} from '#adventure/world/state/activities/activity-rules';
import { pushCooldowns } from '#adventure/world/state/fight/live-sandbox';
import { ensureHeroMastery } from '#adventure/world/state/progress/rewards';
import type { WorldState } from '#adventure/world/state/world-state';

const DPS_WINDOW_SEC = 4;
const DOJO_SCORE = { perDamage: 0.25, perFastWeave: 85, perCombo: 260 };
const DOJO_MASTERY = { least: 25, scorePerPoint: 25 };

/** Two training dummies, one of which moves, with a display of the damage dealt. */
export const COMBO_DOJO: ActivityRules = {
  begin(state) {
    const { x, z, level } = state.player;
    const ahead = { x, z: z - 6.5 };
    // The usual place is 6.5 ahead of the player; if that is the region's centre, both dummies
    // move to the side.
    const [still, moving] = isAtRegionCentre(ahead)
      ? [
          { x: x + 6.5, z: z + 1.5 },
          { x: x + 10.5, z: z - 3.5 },
        ]
      : [ahead, { x: x + 7.5, z: ahead.z }];
    const dummy = { modelScale: 1.35, level, hp: 99999, ad: 0, isTrainingDummy: true };
    spawnActivityMob(state, {
      id: state.nextId('act_dummy_static'),
      nameZh: '玄铁演武桩（木人靶）',
      nameEn: 'Iron Training Dummy',
      modelId: 'mob_golem',
      moveSpeed: 0,
      ...dummy,
      ...still,
    });
    spawnActivityMob(state, {
      id: state.nextId('act_dummy_move'),
      nameZh: '灵动演武傀儡（移动靶）',
      nameEn: 'Moving Target Dummy',
      modelId: 'minion_melee_red',
      moveSpeed: 4.5,
      ...dummy,
      ...moving,
    });
  },

  onHit(state, run, _mob, lost) {
    const { simTimeSec: now, dojoDamageSamples: samples } = state;
    state.lastDojoHitAtSec = now;
    samples.push({ t: now, dmg: lost });
    // The sample just pushed has age 0, so the loop stops before the list is empty.
    while (now - samples[0]!.t > DPS_WINDOW_SEC) samples.shift();
    // The sum is divided by the full window even after the first hit: 2000 damage in one burst
    // counts as 500 per second.
    run.peakDps = Math.max(
      run.peakDps,
      Math.round(samples.reduce((sum, { dmg }) => sum + dmg, 0) / DPS_WINDOW_SEC),
    );
    // The score is rebuilt from the run's totals on each hit, which overwrites points added
    // elsewhere. 10000 damage, 4 fast weaves and 2 combos give 2500 + 340 + 520 = 3360.
    run.score = Math.round(
      run.totalDamage * DOJO_SCORE.perDamage +
        run.fastQaCount * DOJO_SCORE.perFastWeave +
        run.combosCompleted * DOJO_SCORE.perCombo,
    );
  },

  outlast(state, { score, totalDamage, peakDps, combosCompleted }) {
    const mastery = ensureHeroMastery(state);
    mastery.bestDojoDps = Math.max(mastery.bestDojoDps, peakDps);
    // A score of 3360 earns 134 points, and a run without a single hit still earns 25.
    mastery.points += Math.max(DOJO_MASTERY.least, Math.round(score / DOJO_MASTERY.scorePerPoint));
    return `总伤害 ${Math.round(totalDamage)} · 峰值DPS ${peakDps} · 招牌连招 ${combosCompleted}次`;
  },
};

/** Everything is ready again at once; a running activity no longer counts as a standard one. */
export function resetDojoCooldowns(state: WorldState): void {
  const { player, activity } = state;
  if (activity) activity.standardEligible = false;
  player.cooldowns = perSkill(() => 0);
  player.spellCooldowns = [0, 0];
  player.dodgeCooldown = 0;
  player.mp = player.maxMp;
  pushCooldowns(state);
}
