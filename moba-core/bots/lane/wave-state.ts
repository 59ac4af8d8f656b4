import type { LaneWaveState } from '#core/bots/awareness/lanes/lane-waves';
import { liveNote } from '#core/bots/awareness/team/team-notes';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import { isEpicObjectiveRespawningSoon } from '#core/bots/objectives/objective-timers';
import type { BotActionContext } from '#core/bots/turn/bot-contexts';
import { hasSmite } from '#core/content/items/shop';
import { distSq, isWithin } from '#core/kernel/geometry';

/** How a bot treats the wave in its lane. */
export type WaveState = 'HARD_PUSH' | 'SHOVE_BLIND' | 'BASIC_LH' | 'FREEZE' | 'SLOW_PUSH';

/** The input of all rules below. */
interface LaneView {
  context: BotActionContext;
  wave: LaneWaveState;
  now: number;
}

/** Below the first skill, a bot attacks every minion it sees; below the second, it does not plan. */
const BLIND_SKILL = 0.2;
const PLAIN_SKILL = 0.28;
/** Match time from which waves are always pushed. */
export const PUSHING_FROM_SEC = 660;
/** Gold with which a laner would like to recall. */
const SHOPPING_GOLD = 1350;

/** Decided on every turn from the wave, the match time and the team's order. */
export function chooseWaveState(context: BotActionContext): WaveState {
  const { forceHardPush, tier, role, hero, tactical, lane, world } = context;
  if (forceHardPush) return 'HARD_PUSH';
  const skill = tier.waveControlSkill;
  if (skill < BLIND_SKILL) return 'SHOVE_BLIND';
  const view: LaneView = { context, wave: tactical.getWave(lane), now: world.timeSec };
  if (mustClear(view)) return 'HARD_PUSH';
  if (skill < PLAIN_SKILL) {
    const isSaving = role !== 'support' && tier.economyDiscipline >= 0.42 && hero.gold >= SHOPPING_GOLD;
    return isSaving ? 'HARD_PUSH' : 'BASIC_LH';
  }
  return playForTeammate(view) ?? (isPushWorthIt(view) ? 'HARD_PUSH' : shapeWave(view));
}

/** Whether the wave is too large to be farmed slowly. */
function mustClear({ context, wave, now }: LaneView): boolean {
  const { enemyMinions, allyMinions, pushDepth, unattendedTowerThreat } = wave;
  const margin = context.tier.waveControlSkill >= 0.5 ? 3 : 2;
  return (
    now >= PUSHING_FROM_SEC ||
    enemyMinions >= allyMinions + margin ||
    (enemyMinions >= 5 && pushDepth <= -0.18) ||
    unattendedTowerThreat
  );
}

const GANKER_RADIUS = 2300;
const AMBUSH_RADIUS = 1850;

/** Keeps the wave in place while allies prepare to attack the enemy laner. */
function playForTeammate({ context, wave, now }: LaneView): WaveState | undefined {
  const { hero, lane, allies, tactical } = context;
  if (wave.enemyMinions < 1 || wave.enemyMinions > 5) return undefined;
  const call = liveNote(tactical.blackboard.gankCall, now);
  let hasCompany = false;
  if (call?.lane === lane) {
    for (const ally of allies) {
      hasCompany ||= ally.id === call.callerId && ally.alive && isWithin(hero, ally, GANKER_RADIUS);
    }
  }
  const ambush = liveNote(tactical.blackboard.ambushPlan, now);
  hasCompany ||=
    ambush !== undefined &&
    !ambush.participants.includes(hero.id) &&
    isWithin(hero, ambush.pos, AMBUSH_RADIUS);
  if (!hasCompany) return undefined;
  return wave.pushDepth <= 0.15 ? 'FREEZE' : 'BASIC_LH';
}

/** Whether something important elsewhere makes it worthwhile to clear the wave first. */
function isPushWorthIt(view: LaneView): boolean {
  const { context, wave, now } = view;
  const { world, hero, tier, lane } = context;
  const { allyMinions, enemyMinions, pushDepth } = wave;
  const { waveControlSkill, macroTempoSkill } = tier;
  if (hero.gold >= SHOPPING_GOLD || healthRatio(hero) < 0.4 || isFirstRecallWindow(view)) return true;
  const isLaneEmpty = wave.enemyLanerId === null && now >= 150;
  if (isLaneEmpty && enemyMinions >= 2) return true;
  if (isEpicObjectiveRespawningSoon(world, Math.round(22 + 18 * tier.objectiveSetupSkill))) return true;
  if (waveControlSkill >= 0.4 && allyMinions >= 6 && pushDepth >= -0.05) return true;
  if (macroTempoSkill >= 0.55) {
    if (now >= 190 && now <= 225 && allyMinions >= 2) return true;
    const untilPioneer = world.mode.pioneerFirstSpawnSec - now;
    if (lane !== 'bot' && untilPioneer <= 26 && untilPioneer >= -5) return true;
  }
  return wave.enemyT1PlatesLeft > 0 && isLaneEmpty && allyMinions >= 3;
}

/**
 * Whether a wave with a cannon minion can be pushed into the enemy turret now, to recall for the first time
 * without losing gold.
 */
function isFirstRecallWindow({ context, wave, now }: LaneView): boolean {
  const { hero, tier, lane } = context;
  return (
    tier.waveControlSkill >= 0.6 &&
    tier.economyDiscipline >= 0.65 &&
    lane !== 'bot' &&
    hero.deaths === 0 &&
    now >= 168 &&
    now <= 225 &&
    (wave.enemyCannons >= 1 || wave.allyMinions >= 5) &&
    wave.pushDepth >= -0.18
  );
}

/** Without urgent reasons: builds up large waves, or keeps them near the own turret. */
function shapeWave(view: LaneView): WaveState {
  const { context, wave } = view;
  const { hero, tier } = context;
  const { allyMinions, enemyMinions, pushDepth } = wave;
  const canBuildUp = tier.waveControlSkill >= 0.35;
  if (canBuildUp && isLevelWithinReach(view)) return 'SLOW_PUSH';
  const isHoldable = enemyMinions <= 5 && enemyMinions >= Math.max(1, allyMinions);
  if (hero.deaths >= 2 && pushDepth <= 0.05 && isHoldable) return 'FREEZE';
  const bySide = playSide(view);
  if (bySide) return bySide;

  const lead = enemyMinions - allyMinions;
  if (pushDepth < -0.14 && enemyMinions < 6 && lead > 0 && lead <= 4) return 'FREEZE';
  const isEven = pushDepth >= -0.22 && pushDepth <= 0.22;
  return canBuildUp && isEven && lead <= 0 && allyMinions <= 5 ? 'SLOW_PUSH' : 'BASIC_LH';
}

const NEARLY_SIX_XP = 1950;

/** Whether the next wave brings an important level: the laner who clears it first gets an advantage. */
function isLevelWithinReach({ context, wave, now }: LaneView): boolean {
  const { hero, lane, tier } = context;
  if (now >= 85 && now <= 167) {
    const { pushDepth, allyMinions, enemyMinions } = wave;
    const hasWave = pushDepth >= -0.18 && allyMinions >= enemyMinions;
    if (hero.level === 1 || (lane !== 'bot' && tier.waveControlSkill >= 0.6 && hasWave)) return true;
  }
  return now >= 260 && now <= 430 && hero.level === 5 && hero.xp >= NEARLY_SIX_XP;
}

const SIGHTING_SEC = 14;
const JUNGLER_RADIUS = 3400;

/**
 * On the side the team neglects, a laner stays near its turret; on the favoured side, it prepares a dive.
 */
function playSide({ context, wave, now }: LaneView): WaveState | undefined {
  const { hero, lane, tier, allies, tactical } = context;
  const { allyMinions, enemyMinions, pushDepth, frontlineX, frontlineY } = wave;
  if (lane === 'mid' || tier.macroTempoSkill < 0.5) return undefined;
  const { strongSide, enemyJunglerSighting: sighting, missingEnemyCount } = tactical.blackboard;
  if (lane !== strongSide) {
    const isElsewhere = sighting && sighting.side !== lane && now - sighting.seenAt <= SIGHTING_SEC;
    if (missingEnemyCount < 1 || isElsewhere) return undefined;
    const isHoldable =
      enemyMinions < 6 && enemyMinions >= Math.max(1, allyMinions - 1) && enemyMinions - allyMinions <= 4;
    if (pushDepth > 0.08) return 'BASIC_LH';
    return isHoldable ? 'FREEZE' : undefined;
  }
  if (tier.waveControlSkill < 0.6 || allyMinions < enemyMinions) return undefined;
  if (pushDepth < -0.25 || pushDepth > 0.28) return undefined;
  for (const ally of allies) {
    if (ally === hero || !ally.alive || !hasSmite(ally)) continue;
    if (distSq(ally.x, ally.y, frontlineX, frontlineY) <= JUNGLER_RADIUS * JUNGLER_RADIUS) return 'SLOW_PUSH';
  }
  return undefined;
}
