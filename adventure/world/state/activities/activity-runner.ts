/*
 * Runs at most one activity at a time and leaves its particular rules to a table with one entry
 * per kind. Starting one clears the previous one, creates a fresh run and lets the rules set the
 * scene. Each step then counts down the time, calls the rules and settles the result when time is
 * up, while hits and kills are passed on as they happen. Independently of this, a timer announces
 * the next activity of the rotation.
 */
import { countDown } from '#adventure/common/run-arithmetic';
import {
  ACTIVITY_ROTATION_SEC,
  type ActivityId,
  activitiesById,
  worldActivities,
} from '#adventure/world/catalog/activities';
import { finishActivity, stopActivity } from '#adventure/world/state/activities/activity-end';
import type { ActivityRules } from '#adventure/world/state/activities/activity-rules';
import { BATTLE_ROYALE } from '#adventure/world/state/activities/battle-royale';
import { BULLET_HELL } from '#adventure/world/state/activities/bullet-hell';
import { COMBO_DOJO } from '#adventure/world/state/activities/combo-dojo';
import { DEMON_TIDE } from '#adventure/world/state/activities/demon-tide';
import { SKY_CHEST } from '#adventure/world/state/activities/sky-chest';
import { TREASURE_HUNT } from '#adventure/world/state/activities/treasure-hunt';
import { announce } from '#adventure/world/state/announcements';
import { stopQuestReplayDrill } from '#adventure/world/state/progress/quest-drill';
import { NEVER_SEC, type WorldMob } from '#adventure/world/state/world-records';
import type { WorldState } from '#adventure/world/state/world-state';

export interface ActivityOptions {
  /** In entertainment mode, the demon tide shortens the hero's cooldowns. */
  mode?: 'entertainment' | 'standard';
}

/**
 * The record type demands an entry for every activity id, so a new activity does not compile
 * without its rules.
 */
const RULES: Record<ActivityId, ActivityRules> = {
  combo_dojo: COMBO_DOJO,
  bullet_hell: BULLET_HELL,
  treasure_goblin: TREASURE_HUNT,
  demon_tide: DEMON_TIDE,
  sky_chest: SKY_CHEST,
  battle_royale: BATTLE_ROYALE,
};

const TIDE_HASTE_PCT = 45;
const FIRST_SPAWN_SEC = 0.8;
const FIRST_ORB_SEC = 1.6;

/** Starts an activity around the player and ends a running drill or activity. Returns false for unknown ids. */
export function startActivity(
  state: WorldState,
  activityId: string,
  { mode = 'entertainment' }: ActivityOptions = {},
): boolean {
  const activity = activitiesById.get(activityId);
  // Checked before anything is stopped, so that an unknown id leaves a running activity untouched.
  if (!activity) return false;
  stopQuestReplayDrill(state);
  // The previous activity ends without a reward or summary.
  stopActivity(state);
  const { player } = state;
  const { id: kind, nameZh, nameEn, durationSec, accentColor } = activity;
  // Entertainment is the default mode, so a demon tide started without options is hastened by 45 %
  // and is not eligible as a standard run.
  const isHastened = kind === 'demon_tide' && mode === 'entertainment';
  state.activity = {
    kind,
    nameZh,
    nameEn,
    durationSec,
    timeRemainingSec: durationSec,
    centerX: player.x,
    centerZ: player.z,
    score: 0,
    totalDamage: 0,
    peakDps: 0,
    orbsCollected: 0,
    perfectDodges: 0,
    fastQaCount: 0,
    combosCompleted: 0,
    wave: 0,
    maxWaves: 0,
    hasteBonusPct: isHastened ? TIDE_HASTE_PCT : 0,
    dojoInfiniteCd: false,
    standardEligible: !isHastened,
    walkDodgeCount: 0,
    shieldAbsorbCount: 0,
    invulnEvadeCount: 0,
    hitCount: 0,
    goblinUnstuckCount: 0,
    priorityHealerKills: 0,
    aiOpponentOnly: false,
  };
  // The timers and samples below live in the state, not in the run, and would otherwise carry over
  // from the previous activity.
  state.lastActivitySummary = null;
  state.activitySpawnTimer = FIRST_SPAWN_SEC;
  state.activityOrbTimer = FIRST_ORB_SEC;
  state.activityPatternStep = 0;
  state.dojoDamageSamples = [];
  state.lastDojoHitAtSec = NEVER_SEC;
  state.goblinStuckSec = 0;
  state.goblinLastPos = null;
  // The run must already be stored in the state: new mobs take their tag from it, and untagged
  // ones would neither count as foes nor be removed at the end. The timers are reset before this
  // call, so the rules may set their own.
  RULES[kind].begin(state, state.activity);
  state.pushEventAbove(player, 2.6, { kind: 'callout', label: `🎯 活动开启：${nameZh}`, color: accentColor });
  return true;
}

export function stepActivity(state: WorldState, dt: number): void {
  // Counts on whether or not an activity is running.
  state.nextRotationSec -= dt;
  if (state.nextRotationSec <= 0) featureNextActivity(state);
  const run = state.activity;
  if (!run) return;
  // Taken out of their object, these functions are called without a receiver, so rules must not
  // use "this" in them.
  const { step, outlast } = RULES[run.kind];
  run.timeRemainingSec = countDown(run.timeRemainingSec, dt);
  step?.(state, run, dt);
  // The rules may have finished the activity in this very step. Their result then stands, even if
  // the time ran out at the same moment.
  if (!state.activity || run.timeRemainingSec > 0) return;
  // Reaching the end of the time is a victory only for rules with an outlast function. The others
  // count as unfinished and pay the reduced share.
  finishActivity(state, outlast !== undefined, outlast?.(state, run) ?? '奇遇时间结束，已结算参与奖励');
}

export function scoreActivityHit(state: WorldState, mob: WorldMob, lost: number): void {
  const run = state.activity;
  if (!run) return;
  // Damage to any mob counts, even to one that does not belong to the activity; rules that care
  // must check the tag themselves.
  run.totalDamage += lost;
  RULES[run.kind].onHit?.(state, run, mob, lost);
}

/** Returns whether the mob belonged to the running activity. */
export function scoreActivityKill(state: WorldState, mob: WorldMob): boolean {
  const run = state.activity;
  // Unlike hits, kills count only for mobs of this activity. For others the rules are not called
  // and the result is false.
  if (!run || mob.activityTag !== run.kind) return false;
  RULES[run.kind].onKill?.(state, run, mob);
  return true;
}

/** Only an announcement: any activity may be started at any time. */
function featureNextActivity(state: WorldState): void {
  state.nextRotationSec = ACTIVITY_ROTATION_SEC;
  // Wraps from the last activity to the first, so the index stays within the list.
  state.nextRotationIdx = (state.nextRotationIdx + 1) % worldActivities.length;
  const { nameZh } = worldActivities[state.nextRotationIdx]!;
  const text = `【奇遇轮换】${nameZh} 已就绪，点击右上旗标「奇遇」立即参与！`;
  announce(state, { sender: '九霄仙使', text });
}
