/*
 * Finds chances for joint attacks and writes them to the team's blackboard as notes with an expiry
 * time. callGank looks for the best-rated enemy laner for the jungler, while callAmbush takes the
 * first moving enemy for whom a bush and enough hidden allies are found. Both need a turn with a
 * tactical map. Each stamps the commander when it writes a note, and that stamp and a still live
 * note hold back the next call of the same kind.
 */
import { LANES } from '#core/bots/awareness/lanes/lane-waves';
import { findNearestAmbushBush } from '#core/bots/awareness/places/bushes';
import { liveNote } from '#core/bots/awareness/team/team-notes';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import type { CommanderTurn, CommittedOrder } from '#core/bots/command/commander-turn';
import { countWithin } from '#core/bots/command/team-distances';
import { findFoughtMonster } from '#core/bots/jungle/camp-queries';
import { isGankWorthTheWay, wayToShelter } from '#core/bots/roam/gank-odds';
import { clamp, distSq, isWithin, pointTowards } from '#core/kernel/geometry';
import type { LaneId } from '#core/model/basics';
import type { Unit } from '#core/model/unit';

/* Opportunities for several members that a single bot would not notice. */

// ---------------------------------------------------------------- ganks

const GANK = { everySec: 25, fromSec: 150, skill: 0.45, health: 0.6, level: 3, range: 3800, lifeSec: 18 };
/** Minimum score for which the jungler is called away from its camps. */
const CLEAR_CHANCE = 36;
/**
 * The helper may be much weaker than the caller, who needs 0.6. The range is measured to the
 * target, not to the caller.
 */
const HELPER = { range: 1700, health: 0.35 };
const MOST_DANGER = 2;

/** Calls the jungler to attack a laner who is too far forward or has little health, if an ally can help. */
export function callGank(turn: CommanderTurn, { order }: CommittedOrder): void {
  const { now, commander, situation: s, tactical, world, team, enemyTeam, telemetry } = turn;
  const { blackboard } = tactical!;
  if (order !== 'LANING' || now < GANK.fromSec || s.tempoSkill < GANK.skill) return;
  if (now - commander.lastGankCallAt < GANK.everySec || liveNote(blackboard.gankCall, now)) return;
  // planBuffRaid in turn refuses to start while a gank call is live, so the jungler is not claimed
  // by both plans.
  if (liveNote(blackboard.buffRaid, now)) return;
  const caller = findGanker(turn);
  const chance = caller && findGankTarget(turn, caller);
  if (!chance) return;

  const { target, lane } = chance;
  // The rally point lies on the target's side towards its own nexus, so that the attack comes from
  // where it would retreat.
  const behind = pointTowards(target, world.map.nexus[enemyTeam], 360);
  // Without a bush in reach the rally point is the open spot itself, and bushId is 0.
  const bush = findNearestAmbushBush(world, team, behind.x, behind.y, 1200);
  // Copied, because the unit moves on while the note must keep the place where the target was last
  // seen.
  const position = { x: target.x, y: target.y };
  blackboard.gankCall = {
    callerId: caller.id,
    lane,
    targetHeroId: target.id,
    rallyPos: bush ? { x: bush.x, y: bush.y } : behind,
    bushId: bush?.bushId ?? 0,
    createdAt: now,
    expiresAt: now + GANK.lifeSec,
    lastKnownTargetPos: position,
    targetLastSeenAt: now,
    isDive: false,
  };
  // Stamped only when a call is made. A search without result costs no waiting time and may be
  // repeated at the next decision.
  commander.lastGankCallAt = now;
  telemetry?.incHero(caller.id, 'ganksStarted');
}

function findGanker({ world, situation, roleByUnitId, humanAllyIds }: CommanderTurn): Unit | undefined {
  for (const ally of situation.aliveAllies) {
    if (roleByUnitId.get(ally.id) !== 'jungle' || humanAllyIds.has(ally.id)) continue;
    // A channel or a camp fight already under way is not broken off for a gank.
    if (ally.channelState || findFoughtMonster(world, ally)) continue;
    if (ally.level >= GANK.level && healthRatio(ally) >= GANK.health) return ally;
  }
  return undefined;
}

function findGankTarget(turn: CommanderTurn, caller: Unit): { target: Unit; lane: LaneId } | undefined {
  const { tactical, world, situation: s } = turn;
  let best: { target: Unit; lane: LaneId } | undefined;
  // Starting at the minimum score means that a target must beat 36, not just reach it. Of equal
  // targets the first one found stays.
  let bestChance = CLEAR_CHANCE;
  for (const lane of LANES) {
    for (const id of tactical!.getWave(lane).enemyLanerIds) {
      const target = world.getUnit(id);
      if (!target || !s.visibleEnemies.includes(target) || !isWithin(target, caller, GANK.range)) continue;
      const chance = rateGank(turn, caller, target, lane);
      // The best score rises only after the kill check has passed, so a highly rated target that
      // would escape does not shut out a lower one that can be killed.
      if (chance <= bestChance || !promisesKill(turn, caller, target)) continue;
      best = { target, lane };
      bestChance = chance;
    }
  }
  return best;
}

function rateGank(turn: CommanderTurn, caller: Unit, target: Unit, lane: LaneId): number {
  const { tactical, world, now } = turn;
  // Zero is below the minimum score, so a target without a helper nearby or in too dangerous a
  // place is never chosen.
  if (!hasHelper(turn, caller, target) || tactical!.sampleDanger(target.x, target.y) > MOST_DANGER) return 0;
  const depth = tactical!.computeLaneProgress(world, lane, target.x, target.y);
  const flash = tactical!.isEnemyFlashOnCd(target.id, now) ? 20 : 0;
  // Position gives up to 42, missing health up to 34 and a spent flash 20. A target at depth -0.07
  // with half its health gets 21 + 17 = 38 and passes even with flash ready; at depth 0.18 or
  // more, position adds nothing.
  return 42 * clamp((0.18 - depth) / 0.5, 0, 1) + 34 * (1 - healthRatio(target)) + flash;
}

function promisesKill(
  { world, tactical, profile, situation }: CommanderTurn,
  hero: Unit,
  target: Unit,
): boolean {
  const scene = { world, hero, tier: profile, tactical: tactical!, allies: situation.aliveAllies };
  // A target with no way left to its shelter is dropped before the odds are worked out.
  return wayToShelter(world, target) > 0 && isGankWorthTheWay(scene, target);
}

/**
 * Human allies count as helpers too, although they are never the caller.
 */
function hasHelper({ situation }: CommanderTurn, caller: Unit, target: Unit): boolean {
  for (const ally of situation.aliveAllies) {
    if (ally !== caller && healthRatio(ally) >= HELPER.health && isWithin(ally, target, HELPER.range))
      return true;
  }
  return false;
}

// ---------------------------------------------------------------- ambushes

const AMBUSH = { everySec: 40, fromSec: 240, skill: 0.45, bushRange: 900, memberRange: 1000, lifeSec: 5.5 };
const WALKING_SPEED = 40;
const AHEAD_SEC = 3;
const LURK_DANGER = 1.55;

/** Lets several members hide in a bush on an enemy's path, if no enemy sees them. */
export function callAmbush(turn: CommanderTurn): void {
  const { now, commander, situation: s, tactical, world } = turn;
  const { blackboard } = tactical!;
  if (now < AMBUSH.fromSec || now - commander.lastAmbushPlanAt < AMBUSH.everySec) return;
  if (turn.profile.bushAmbushSkill < AMBUSH.skill || liveNote(blackboard.ambushPlan, now)) return;
  for (const enemy of s.visibleEnemies) {
    // An enemy that hardly moves shows no path to lie in wait on. Comparing squares avoids the
    // root.
    if (enemy.vx * enemy.vx + enemy.vy * enemy.vy < WALKING_SPEED * WALKING_SPEED) continue;
    // An enemy moving at 300 units a second is expected 900 units further on, and the bush is
    // sought around that point.
    const x = enemy.x + enemy.vx * AHEAD_SEC;
    const y = enemy.y + enemy.vy * AHEAD_SEC;
    const bush = tactical!.findBestAmbushBush(world, x, y, AMBUSH.bushRange);
    if (!bush || tactical!.sampleDanger(bush.x, bush.y) > LURK_DANGER) continue;
    const participants = findAmbushers(turn, bush);
    // At least two must hide, and no fewer than the visible enemies around the target, itself
    // included. Three enemies walking together need three ambushers.
    if (participants.length < 2 || participants.length < countWithin(s.visibleEnemies, enemy, 900)) continue;
    blackboard.ambushPlan = {
      leaderId: participants[0]!,
      bushId: bush.bushId,
      pos: { x: bush.x, y: bush.y },
      lane: tactical!.classifyLane(world, bush.x, bush.y),
      participants,
      createdAt: now,
      expiresAt: now + AMBUSH.lifeSec,
    };
    commander.lastAmbushPlanAt = now;
    for (const id of participants) turn.telemetry?.incHero(id, 'ambushesStarted');
    return;
  }
}

/** Nearest first. If an enemy sees one of them, the whole ambush is cancelled. */
function findAmbushers(turn: CommanderTurn, bush: { x: number; y: number }): number[] {
  const { situation, humanAllyIds, world, enemyTeam } = turn;
  const ids: number[] = [];
  let leastSq = Number.POSITIVE_INFINITY;
  for (const ally of situation.aliveAllies) {
    const waySq = distSq(ally.x, ally.y, bush.x, bush.y);
    if (humanAllyIds.has(ally.id) || waySq > AMBUSH.memberRange * AMBUSH.memberRange) continue;
    if (healthRatio(ally) < GANK.health) continue;
    // Tested after distance and health, so an ally who would not take part may be seen without
    // harm. The empty list fails the caller's minimum of two, and the next enemy is tried.
    if (world.isUnitVisibleToTeam(enemyTeam, ally)) return [];
    // Only the first place is sure to be in order: ways of 500, 300 and 400 end up as 300, 500,
    // 400. The leader is taken from that place.
    if (waySq < leastSq) ids.unshift(ally.id);
    else ids.push(ally.id);
    leastSq = Math.min(leastSq, waySq);
  }
  return ids;
}
