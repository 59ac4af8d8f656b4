/*
 * Keeps the style meter, which rises with hits, dodges and combos and falls once nothing has added
 * to it for a while. Points change here only through setStylePoints, so the rank fields stay in
 * step with them. A perfect dodge takes two calls: checkPerfectDodgeWindow finds the warning and
 * marks it as used, and triggerPerfectDodge pays the rewards without checking again. Combos are
 * found by comparing the latest actions with the hero's signature combos.
 */
import { groundDistance } from '#adventure/common/ground-geometry';
import { countDown } from '#adventure/common/run-arithmetic';
import { betterStyleRank, getStyleRank } from '#adventure/world/catalog/ranks';
import type { ComboToken, SignatureCombo } from '#adventure/world/heroes/signature-combos';
import { pushCooldowns } from '#adventure/world/state/fight/live-sandbox';
import { isInsideTelegraph } from '#adventure/world/state/fight/telegraph-area';
import { advanceBounty } from '#adventure/world/state/progress/daily-bounties';
import { ensureHeroMastery, unlockTitle } from '#adventure/world/state/progress/rewards';
import type { StyleState } from '#adventure/world/state/world-records';
import type { WorldState } from '#adventure/world/state/world-state';
import { clamp } from '#core/kernel/geometry';

const STYLE = { maxPoints: 1400, holdSec: 5.5, firstDecayRate: 85, decayRate: 95 };
const PERFECT_DODGE = {
  windowSec: 0.52,
  cooldownCutSec: 2.5,
  manaShare: 0.2,
  score: 180,
  style: 130,
  countForTitle: 3,
  remembered: 32,
};
const COMBO = { keptTokens: 8, cooldownSec: 4.5, masteryPerDifficulty: 35, styleShare: 0.65 };
/** In the dojo, combos only count if the dummies were hit recently and are close. */
const DOJO_FOCUS = { sinceHitSec: 1.5, radius: 14 };

/** Even adding 0 points delays their decrease. */
export function addStylePoints(state: WorldState, amount: number, text?: string, color = '#fbbf24'): void {
  const { style } = state;
  setStylePoints(style, style.points + amount);
  style.decayTimer = STYLE.holdSec;
  if (text) {
    style.lastCallout = { text, color, id: state.calloutSeq++ };
    state.pushEventAbove(state.player, 2.5, { kind: 'callout', label: text, color });
  }
  if (style.rank === 'SSS') unlockTitle(state, 'title_sss_stylist');
  // A drill leaves the hero's mastery alone, though the meter and the title above still count.
  if (state.activeQuestDrill) return;
  const mastery = ensureHeroMastery(state);
  mastery.bestStyleRank = betterStyleRank(mastery.bestStyleRank, style.rank);
}

export function decayStyle({ style }: WorldState, dt: number): void {
  if (style.decayTimer > 0) {
    style.decayTimer = countDown(style.decayTimer, dt);
    if (style.decayTimer > 0) return;
    // Reached once, in the step in which the hold runs out. That step is charged in full at the
    // lower rate: with a dt of 0.2 it costs 17 points, and each later step costs 19.
    style.comboHits = 0;
    style.recentTokens = [];
    setStylePoints(style, style.points - STYLE.firstDecayRate * dt);
  } else if (style.points > 0) setStylePoints(style, style.points - STYLE.decayRate * dt);
}

function setStylePoints(style: StyleState, points: number): void {
  style.points = clamp(points, 0, STYLE.maxPoints);
  Object.assign(style, getStyleRank(style.points));
}

/** Whether a roll now would dodge an attack at the last moment. Each warning only counts once. */
export function checkPerfectDodgeWindow(state: WorldState): boolean {
  const { player, recentTelegraphDodgeIds: credited } = state;
  const dodged = state.telegraphs.find((warning) => {
    // A warning of 1.5 seconds that has run for 1.1 leaves 0.4, which is inside the window of
    // 0.52. After only 0.9 seconds, the roll would be too early.
    const left = warning.duration - warning.elapsed;
    if (warning.fromPlayer || credited.has(warning.id) || left < 0 || left > PERFECT_DODGE.windowSec)
      return false;
    return isInsideTelegraph(warning, player.x, player.z);
  });
  if (!dodged) return false;
  if (credited.add(dodged.id).size > PERFECT_DODGE.remembered) credited.clear();
  return true;
}

export function triggerPerfectDodge(state: WorldState): void {
  const { player, activity } = state;
  for (const key of ['Q', 'W', 'E'] as const)
    player.cooldowns[key] = countDown(player.cooldowns[key], PERFECT_DODGE.cooldownCutSec);
  pushCooldowns(state);
  // With 350 of 400 mana, the gain of 80 stops at 400.
  player.mp = Math.min(player.maxMp, player.mp + PERFECT_DODGE.manaShare * player.maxMp);
  state.style.perfectDodgeCount++;
  state.totalPerfectDodges++;
  if (activity) {
    activity.perfectDodges++;
    activity.score += PERFECT_DODGE.score;
  }
  addStylePoints(state, PERFECT_DODGE.style, '✨ 极限闪避! CD-2.5s', '#38bdf8');
  advanceBounty(state, 'bounty_perfect_dodge', 1);
  if (state.totalPerfectDodges >= PERFECT_DODGE.countForTitle) unlockTitle(state, 'title_perfect_dodge');
}

/** Records an action and gives points for every signature combo it completes. */
export function recordComboToken(state: WorldState, token: ComboToken): void {
  // Q and D are recorded even when the hero is idle in the dojo; other tokens are dropped then.
  if (token !== 'Q' && token !== 'D' && isIdleInDojo(state)) return;
  const { recentTokens } = state.style;
  if (recentTokens.push(token) > COMBO.keptTokens) recentTokens.shift();
  for (const combo of state.heroProfile.signatureCombos) {
    const isComplete = combo.steps.every(
      (step, index) => recentTokens.at(index - combo.steps.length) === step,
    );
    if (isComplete && state.simTimeSec >= (state.recentComboCooldowns.get(combo.id) ?? 0))
      scoreCombo(state, combo);
  }
}

/**
 * Either a hit within the last 1.5 seconds or a living dummy within the radius is enough for
 * actions to count. Outside the dojo, the hero is never idle in this sense.
 */
function isIdleInDojo({ activity, simTimeSec, lastDojoHitAtSec, mobs, player }: WorldState): boolean {
  if (activity?.kind !== 'combo_dojo' || simTimeSec - lastDojoHitAtSec <= DOJO_FOCUS.sinceHitSec)
    return false;
  return !mobs.some(
    (mob) => mob.isTrainingDummy && mob.alive && groundDistance(mob, player) <= DOJO_FOCUS.radius,
  );
}

function scoreCombo(state: WorldState, { id, nameZh, difficulty, bonusScore }: SignatureCombo): void {
  const { activity } = state;
  // Stores the time at which the combo may score again, not a remaining duration, so nothing has
  // to count it down.
  state.recentComboCooldowns.set(id, state.simTimeSec + COMBO.cooldownSec);
  if (!state.activeQuestDrill) {
    const mastery = ensureHeroMastery(state);
    mastery.combosCompleted++;
    mastery.points += difficulty * COMBO.masteryPerDifficulty;
  }
  if (activity) {
    activity.combosCompleted++;
    activity.score += bonusScore;
  }
  advanceBounty(state, 'bounty_signature_combo', 1);
  // A combo of difficulty 3 with a bonus of 200 gives 105 mastery points, 200 activity score and
  // 130 style points.
  addStylePoints(state, COMBO.styleShare * bonusScore, `🏆 招牌连招 · ${nameZh}!`, '#fde047');
}
