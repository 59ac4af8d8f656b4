/*
 * Decides when a bot leaves its lane to attack an enemy elsewhere, and lets allies take part. A
 * cheap window check can run first; the start function then searches for a target and writes one
 * call to the team's blackboard. On later turns that call is what keeps the caller going, and it
 * is also what a laner reads to join. Searches are spaced out through a timestamp in the bot's
 * memory, while continuing a gank is not.
 */
import { botMemory } from '#core/bots/awareness/bot-memory';
import { LANES } from '#core/bots/awareness/lanes/lane-waves';
import type { TacticalMap } from '#core/bots/awareness/team/tactical-map';
import { liveNote } from '#core/bots/awareness/team/team-notes';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import { pickSiegeFlankBush } from '#core/bots/roam/flank-bush';
import {
  commitsToDive,
  gankRadius,
  isCrashing,
  isFitToGank,
  listGankTargets,
  mayLeaveLane,
} from '#core/bots/roam/gank-gates';
import { continueGank, isInvolved } from '#core/bots/roam/gank-pursuit';
import { pickGankTarget } from '#core/bots/roam/gank-target';
import { tryCombo } from '#core/bots/skills/combo';
import { type BotActionContext, combatContextOf } from '#core/bots/turn/bot-contexts';
import { distSq } from '#core/kernel/geometry';
import type { LaneId } from '#core/model/basics';
import type { SeatRole } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

// ---------------------------------------------------------------- quick check

const OPEN = { progress: 0.14, health: 0.68, siegeHealth: 0.65, flashProgress: 0.24 };

/**
 * Whether the hero could start or continue a gank now. Runs for every bot on every turn; has no side
 * effects.
 */
export function isGankWindowOpen(
  world: World,
  hero: Unit,
  role: SeatRole,
  lane: LaneId,
  tactical: TacticalMap,
  profile: BotDifficultyProfile,
  allies: readonly Unit[],
): boolean {
  if (hero.team === 'neutral' || !isFitToGank(hero, profile)) return false;
  const call = liveNote(tactical.blackboard.gankCall, world.timeSec);
  // Somebody already in a gank skips the lane checks below, which only decide about leaving.
  if (call && isInvolved(call, hero)) return true;
  if (!mayLeaveLane(world, hero, role, lane, tactical, profile, allies)) return false;
  const radius = gankRadius(role);
  for (const targetLane of LANES) {
    const isSieged = isCrashing(tactical.getWave(targetLane));
    const targets = listGankTargets(world, hero, role, lane, tactical, targetLane, radius);
    for (const target of targets) {
      const progress = tactical.computeLaneProgress(world, targetLane, target.x, target.y);
      const health = healthRatio(target);
      // One matching target is enough. At progress 0.2 and health 0.7 neither limit here is met,
      // but the window still opens if the target's flash is on cooldown, since 0.2 is below 0.24.
      if (progress < OPEN.progress || health < OPEN.health) return true;
      if (isSieged && health < OPEN.siegeHealth) return true;
      if (progress < OPEN.flashProgress && tactical.isEnemyFlashOnCd(target.id, world.timeSec)) return true;
    }
  }
  return false;
}

// ---------------------------------------------------------------- starting a gank

const SEARCH_PAUSE_SEC = 0.8;
const CALL_SEC = 18;

/** Whether a hero who may leave its lane would start a gank now. */
export function hasGankTarget(context: BotActionContext): boolean {
  // Fitness and permission to leave the lane are not checked here, so the caller has to settle
  // them first.
  return isSearchDue(context) && pickGankTarget(context) !== undefined;
}

function isSearchDue({ world, hero }: BotActionContext): boolean {
  // This only reads the timestamp. Asking for a target therefore does not use up the search; only
  // an attempt to start does.
  return world.timeSec - botMemory(hero)._lastGankEvalAt >= SEARCH_PAUSE_SEC;
}

/** Continues the hero's own gank, or starts one against the best target. */
export function tryStartGank(context: BotActionContext): boolean {
  const { world, hero, team, role, lane, tier, tactical, telemetry, allies, moveTo } = context;
  const now = world.timeSec;
  if (!isFitToGank(hero, tier)) return false;
  const call = liveNote(tactical.blackboard.gankCall, now);
  // A running gank is continued before the search pause is looked at, or it would stall between
  // two searches.
  if (call && isInvolved(call, hero)) return continueGank(context, call);

  if (!mayLeaveLane(world, hero, role, lane, tactical, tier, allies)) return false;
  if (!isSearchDue(context)) return false;
  const memory = botMemory(hero);
  // The time is stored before the result is known, so a failed search also waits. After one at
  // 300.0 the next is possible at 300.8.
  memory._lastGankEvalAt = now;
  const choice = pickGankTarget(context);
  if (!choice) return false;
  const { target, isDive } = choice;
  const { x, y } = target;
  const { bushId, pos } = pickSiegeFlankBush(world, hero.x, hero.y, x, y, team);
  // The target was picked just now, so its current position and time serve as the last sighting. A
  // call made at 300 carries an expiry of 318.
  tactical.blackboard.gankCall = {
    callerId: hero.id,
    lane: choice.lane,
    targetHeroId: target.id,
    rallyPos: pos,
    bushId,
    createdAt: now,
    expiresAt: now + CALL_SEC,
    lastKnownTargetPos: { x, y },
    targetLastSeenAt: now,
    isDive,
  };
  memory._lastGankedHeroId = target.id;
  telemetry.incHero(hero.id, 'ganksStarted');
  // The hero heads for the flank position and not for the target itself.
  moveTo(pos.x, pos.y, true);
  return true;
}

// ---------------------------------------------------------------- the laner who is already there

const JOIN = { gankSkill: 0.25, health: 0.35 };
const CO_ROAMER_RANGE_SQ = 3100 * 3100;
/** Attacking before the ganker is this close would only warn the target. */
const CALLER_RANGE_SQ = 2150 * 2150;
const LANER_RANGE_SQ = 1750 * 1750;
const FIGHT_RANGE_SQ = 850 * 850;

/** Joins a gank that an ally has started in the hero's lane. */
export function tryJoinGank(context: BotActionContext): boolean {
  const { world, hero, team, lane, tier, tactical, telemetry, moveTo, attackUnit } = context;
  if (tier.gankSkill < JOIN.gankSkill || healthRatio(hero) < JOIN.health) return false;
  const call = liveNote(tactical.blackboard.gankCall, world.timeSec);
  // The caller is turned away here because its own gank is carried on by tryStartGank.
  if (!call || call.callerId === hero.id) return false;
  // A co-roamer may come from another lane, may be up to 3100 away instead of 1750, and need not
  // wait for the caller to be near.
  const isCoRoamer = call.coRoamerId === hero.id;
  if (!isCoRoamer && call.lane !== lane) return false;
  const caller = world.getUnit(call.callerId);
  const target = world.getUnit(call.targetHeroId);
  if (!caller?.alive || !target?.alive || !world.vision.getTeamVisibleSet(team).has(target.id)) return false;

  const distanceSq = distSq(hero.x, hero.y, target.x, target.y);
  const isCallerNear = distSq(caller.x, caller.y, target.x, target.y) <= CALLER_RANGE_SQ;
  if (distanceSq > (isCoRoamer ? CO_ROAMER_RANGE_SQ : LANER_RANGE_SQ)) return false;
  if ((!isCoRoamer && !isCallerNear) || !mayFollow(context, target, call.isDive)) return false;

  const memory = botMemory(hero);
  // The creation time identifies the call, so a hero who joins on many turns is counted once for
  // the same gank.
  if (memory._lastGankCallId !== call.createdAt) {
    memory._lastGankCallId = call.createdAt;
    telemetry.incHero(hero.id, 'ganksParticipated');
  }
  // Beyond 850 the hero closes in. Within it a combo is tried first, and a plain attack follows
  // only if none was cast.
  if (distanceSq > FIGHT_RANGE_SQ) moveTo(target.x, target.y, true);
  else if (!tryCombo(combatContextOf(context, target))) attackUnit(target.id);
  return true;
}

const DIVE = { health: 0.5, targetHealth: 0.58 };

/** Follows a target under its turret only for a planned dive or a certain kill. */
function mayFollow(context: BotActionContext, target: Unit, isDive: boolean): boolean {
  // A planned dive still depends on current health: a hero at 0.6 against a target at 0.55
  // qualifies, but a hero at 0.45 does not. The final word is then with commitsToDive.
  const isCalled =
    isDive && healthRatio(context.hero) >= DIVE.health && healthRatio(target) <= DIVE.targetHealth;
  return !context.isUnsafeUnderEnemyTurret(target.x, target.y) || commitsToDive(context, target, isCalled);
}
