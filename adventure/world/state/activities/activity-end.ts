/*
 * Closes a running activity in one of two ways. Finishing turns the score into stones, experience,
 * hero mastery and a summary, and then stops the activity; stopping alone only clears it away.
 * Both leave the activity null, which is how the rest of the state knows that none is running.
 */
import { activitiesById } from '#adventure/world/catalog/activities';
import { getStyleRank } from '#adventure/world/catalog/ranks';
import { advanceBounty } from '#adventure/world/state/progress/daily-bounties';
import { ensureHeroMastery, grantReward } from '#adventure/world/state/progress/rewards';
import type { WorldState } from '#adventure/world/state/world-state';

const UNFINISHED_SHARE = 0.45;
const ACTIVITY_MASTERY = { completed: 55, unfinished: 20 };

/** Ends the activity. The reward depends on the score, except for the sky chest. */
export function finishActivity(state: WorldState, completed: boolean, detailZh: string): void {
  // A second call finds no activity and pays nothing.
  if (!state.activity) return;
  const { kind, nameZh, score: exactScore } = state.activity;
  const { rewardStonesBase, rewardExpBase } = activitiesById.get(kind)!;
  // The displayed rank may come from the style points if they are higher, but the loot bonus below
  // depends on the score alone.
  const { rank } = getStyleRank(Math.max(state.style.points, exactScore));
  // With a base of 200 stones and a bonus of 20 %, a completed activity pays 240 and an unfinished
  // one 90.
  const earned = completed ? 1 + getStyleRank(exactScore).lootBonusPct / 100 : UNFINISHED_SHARE;
  const mult = kind === 'sky_chest' ? 1 : earned;
  const stones = Math.round(rewardStonesBase * mult);
  const exp = Math.round(rewardExpBase * mult);
  const score = Math.round(exactScore);
  grantReward(state, { stones, exp });
  state.activityHighScores[kind] = Math.max(state.activityHighScores[kind] ?? 0, score);
  advanceBounty(state, 'bounty_activity_clear', 1);
  ensureHeroMastery(state).points += completed ? ACTIVITY_MASTERY.completed : ACTIVITY_MASTERY.unfinished;
  const reward = { rewardStones: stones, rewardExp: exp };
  state.lastActivitySummary = { kind, nameZh, completed, rank, score, ...reward, detailZh };
  // Called after the summary is stored; it leaves the summary in place for display.
  stopActivity(state);
  state.pushEventAbove(state.player, 2.6, {
    kind: 'callout',
    label: `🏆 ${nameZh} [${rank}] +${stones}灵石`,
    color: '#fde047',
  });
}

/**
 * Ends the activity without a reward and removes all its objects except stones. Lists are replaced instead
 * of modified, because callers may be iterating them.
 */
export function stopActivity(state: WorldState): void {
  // Telegraphs are removed by their source. Those of the barrage carry this name instead of a
  // mob's id, so it has to be listed by hand.
  const sources = new Set(['bullet_hell']);
  for (const { id } of state.mobs.filter(({ activityTag }) => activityTag)) {
    sources.add(id);
    // The spatial index is kept beside the list of mobs, so each mob must be taken out of both.
    state.aoi.remove(id);
  }
  state.activity = null;
  state.mobs = state.mobs.filter(({ id }) => !sources.has(id));
  state.telegraphs = state.telegraphs.filter(({ sourceId }) => !sources.has(sourceId));
  state.pickups = state.pickups.filter(({ kind }) => kind === 'loot_stone');
}
