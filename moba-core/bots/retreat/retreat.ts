/*
 * Plays the turn of a bot that is retreating. Protective skills and spells come first, then a
 * recall or a walk to a place where one is possible, then a shot at the pursuer, and finally
 * movement. A bot falling back to the front line heads for a turret and may end its retreat there,
 * while others run to an ambush, a turret or the fountain. Those runs pass through
 * resolveWallSafeRetreatPoint, which may replace the destination with a point on a safer way. The
 * seat carries the retreat from turn to turn, and the bot memory holds a short period in which
 * recalling is not attempted.
 */
import { botMemory } from '#core/bots/awareness/bot-memory';
import { liveNote } from '#core/bots/awareness/team/team-notes';
import { assessRecallSafety } from '#core/bots/recall/recall-safety';
import { recall } from '#core/bots/recall/recall-steps';
import { endRetreat, isFollowed } from '#core/bots/retreat/retreat-decision';
import { computeRetreatPoint } from '#core/bots/retreat/retreat-point';
import { resolveWallSafeRetreatPoint } from '#core/bots/retreat/wall-safe-retreat';
import { tryDefensiveSelfSkill } from '#core/bots/skills/ally-skills';
import { tryEmergencySpells } from '#core/bots/spells/emergency-spells';
import type { BrainTurn } from '#core/bots/turn/brain-turn';
import { findNearestOwnTurret } from '#core/bots/turrets/own-turrets';
import { dist, distSq, isWithin, pointTowards } from '#core/kernel/geometry';
import { enemyTeam, type Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';

const EMERGENCY_HEALTH = 0.28;
const EMERGENCY_HEALTH_OUTNUMBERED = 0.36;
const CLEAR_OF_THREAT = 1050;
const NEAR_HOME = 2100;
/** With more health than this, a hero that only steps back to the next own turret does not recall. */
const UNHURT = 0.75;

/**
 * While retreating, the turn consists only of this step: protect the hero, recall if safe, otherwise run.
 */
export function retreat(turn: BrainTurn): boolean {
  // False means that the hero is not retreating and the turn is still free. From here on the
  // result is true, even if no order was given.
  const { seat, context, health, focusTarget, nearEnemyCount, isEscaping, canMove } = turn;
  if (!seat.retreating) return false;
  const { world, hero, team, tier, visibleEnemies, telemetry } = context;
  seat.currentIntent = 'RETREAT';
  telemetry.recordIntent(hero.id, 'RETREAT');
  tryDefensiveSelfSkill(world, hero);
  // With two or more enemies near, emergency spells are considered from 36% health down instead of
  // 28%.
  if (health < (nearEnemyCount >= 2 ? EMERGENCY_HEALTH_OUTNUMBERED : EMERGENCY_HEALTH)) {
    tryEmergencySpells(world, hero, tier, focusTarget, visibleEnemies, nearEnemyCount);
  }

  // Without a focus target, the general threat point counts only while escaping.
  const threat = focusTarget ?? (isEscaping ? turn.threatPoint : undefined);
  // Distance matters only during an escape from a known threat; then the hero must be at least
  // 1050 away before it thinks of recalling.
  const isClear = !isEscaping || !threat || dist(hero.x, hero.y, threat.x, threat.y) >= CLEAR_OF_THREAT;
  const isWalkingOn = turn.now < botMemory(hero)._walkHomeUntil;
  // During a fallback to the front line, a hero at 80% health does not recall, while one at 60%
  // may.
  const mayGoHome = isClear && !isWalkingOn && !(turn.isFrontlineFallback && health > UNHURT);
  if (world.mode.allowRecall && !hero.channelState && canMove && mayGoHome) {
    const safety = assessRecallSafety(world, hero, team, visibleEnemies, seat.fogMemory);
    if (safety.safe) {
      // A recall starts from the present position, so a stored reposition is dropped.
      seat.recallReposition = null;
      recall(turn);
      return true;
    }
    const home = world.map.fountain[team];
    const isFar = distSq(hero.x, hero.y, home.x, home.y) > NEAR_HOME * NEAR_HOME;
    // If combat or a close enemy prevents the recall, another spot is not sought, and the hero
    // goes on to shoot or run below.
    const mayWalk = !turn.isFrontlineFallback && !safety.combatBlocked && !safety.enemyTooClose;
    // Within 2100 of the fountain the hero simply continues home instead of looking for a spot to
    // recall.
    if (mayWalk && isFar && seekRecallSpot(turn, threat)) return true;
  }
  // A shot uses up the turn, so the movement below must not follow it. A hero that cannot move
  // ends its turn here as well.
  if (takePartingShot(turn) || !canMove) return true;
  if (turn.isFrontlineFallback) fallBackToFrontline(turn);
  else runTo(turn, pickRefuge(turn), threat);
  return true;
}

const AT_SPOT = 100;
const WALK_ON_SEC = 4;

/**
 * Returns false if the hero has arrived but cannot recall, for example next to a camp; otherwise it would
 * stay there forever.
 */
function seekRecallSpot(turn: BrainTurn, threat: Vec2 | undefined): boolean {
  const { world, hero, team, visibleEnemies } = turn.context;
  const spot = computeRetreatPoint(world, hero, team, visibleEnemies, threat);
  // Being near the spot is not enough: while waypoints remain, the hero is still moving and has
  // not settled there.
  if (isWithin(hero, spot, AT_SPOT) && hero.moveWaypoints.length === 0) {
    // Blocks both the recall and the search for a spot for 4 seconds, because retreat checks this
    // time first. If the hero arrives at 120, it walks on until 124; without the pause it would be
    // sent back to the same spot on the next turn.
    botMemory(hero)._walkHomeUntil = turn.now + WALK_ON_SEC;
    return false;
  }
  runTo(turn, spot, threat);
  return true;
}

/**
 * Passes isEscaping on as the urgent flag, which widens the range in which enemies count and skips
 * the remembered point.
 */
function runTo({ context, isEscaping }: BrainTurn, goal: Vec2, threat: Vec2 | undefined): void {
  const { world, hero, team, visibleEnemies, moveTo } = context;
  const { x, y } = resolveWallSafeRetreatPoint(world, hero, team, goal, threat, visibleEnemies, isEscaping);
  moveTo(x, y, true);
}

// ---------------------------------------------------------------- attacking while retreating

const SHOT_KITING_SKILL = 0.55;
const SHOT_HEALTH = 0.22;
const READY_SEC = 0.08;
const SHOT_MARGIN = 40;

/** A ranged hero turns around when its attack is ready, and continues running after the shot. */
function takePartingShot({ context, focusTarget, isEscaping, isKiteBlocked, health }: BrainTurn): boolean {
  const { hero, tier, attackUnit } = context;
  const { stats, autoAttack } = hero;
  if (isEscaping || isKiteBlocked || !focusTarget || stats.rangeType !== 'ranged') return false;
  // Below 22% health the hero keeps running rather than stopping for a shot.
  if (tier.kitingSkill < SHOT_KITING_SKILL || health < SHOT_HEALTH) return false;
  // A shot already being prepared at the focus target holds the turn, so no move is ordered during
  // it. A windup against another target does not.
  if (autoAttack.phase === 'windup') return autoAttack.targetId === focusTarget.id;
  // An attack that is ready within 0.08 seconds counts as ready.
  if (autoAttack.cooldownRemaining > READY_SEC) return false;
  if (dist(hero.x, hero.y, focusTarget.x, focusTarget.y) > stats.range + SHOT_MARGIN) return false;
  attackUnit(focusTarget.id);
  return true;
}

// ---------------------------------------------------------------- choosing a destination

const BEHIND_FRONT_TURRET = 320;
const LAST_LINE = 1400;
const AHEAD = 450;
const ARRIVED = 280;

/** Retreats to the next own turret. The retreat ends there unless enemies have followed. */
function fallBackToFrontline(turn: BrainTurn): void {
  const { world, hero, team, visibleEnemies, moveTo } = turn.context;
  const home = world.map.fountain[team];
  const enemyNexus = world.map.nexus[enemyTeam(team)];
  const front = findNearestOwnTurret(world, team, hero, dist(hero.x, hero.y, home.x, home.y) + AHEAD);
  // Without a suitable turret, the place is 1400 from the own fountain in the direction of the
  // enemy nexus.
  const place = front
    ? pointTowards(front, home, BEHIND_FRONT_TURRET)
    : pointTowards(home, enemyNexus, LAST_LINE);
  const { x, y } = world.navGrid.clampToWalkable(place.x, place.y, team);
  // When enemies have followed, the hero keeps its order to go there and the retreat continues,
  // even on arrival.
  if (isWithin(hero, { x, y }, ARRIVED) && !isFollowed(hero, visibleEnemies)) endRetreat(turn);
  else moveTo(x, y, true);
}

/** Allies waiting in ambush, a turret on the way, or the base. */
function pickRefuge(turn: BrainTurn): Vec2 {
  const { context } = turn;
  // The order is the priority: each search returns undefined if its conditions fail, and the
  // fountain is the final answer.
  return findAmbushOnWay(turn) ?? findTurretOnWay(turn) ?? context.world.map.fountain[context.team];
}

const BAIT_SKILL = 0.3;
const BAIT_DISTANCE = 780;
const AMBUSH_RADIUS = 1050;
const AMBUSH_DETOUR = 280;

/** Leads pursuers into the ambush. */
function findAmbushOnWay({ context, focusTarget, now }: BrainTurn): Vec2 | undefined {
  const { world, hero, team, tier, tactical } = context;
  if (!focusTarget || tier.bushAmbushSkill < BAIT_SKILL) return undefined;
  // A pursuer farther than 780 behind would hardly be drawn into the bush.
  if (dist(hero.x, hero.y, focusTarget.x, focusTarget.y) > BAIT_DISTANCE) return undefined;
  const ambush = liveNote(tactical.blackboard.ambushPlan, now);
  // The hero's own ambush is no help to it; another bot must be lying in wait.
  if (!ambush || ambush.participants.includes(hero.id)) return undefined;
  const { pos } = ambush;
  if (dist(hero.x, hero.y, pos.x, pos.y) > AMBUSH_RADIUS) return undefined;
  const home = world.map.fountain[team];
  // If the hero is 4000 from home, the ambush may be up to 4280 from it, so a small step back is
  // accepted.
  const isOnWay = dist(pos.x, pos.y, home.x, home.y) <= dist(hero.x, hero.y, home.x, home.y) + AMBUSH_DETOUR;
  return isOnWay ? pos : undefined;
}

const COVER_CAUTION = 0.4;
const CHASER_DISTANCE = 760;
const LEAST_COVER_DISTANCE = 240;
const MOST_COVER_DISTANCE = 960;
const COVER_DETOUR = 160;
const BEHIND_TURRET = 290;

/**
 * Finds the nearest own turret that covers the hero from a pursuer within 760, and returns a point
 * 290 behind it on the side facing home.
 */
function findTurretOnWay({ context, focusTarget, isEscaping }: BrainTurn): Vec2 | undefined {
  const { world, hero, team, tier } = context;
  if (!focusTarget || tier.retreatCaution < COVER_CAUTION) return undefined;
  if (dist(hero.x, hero.y, focusTarget.x, focusTarget.y) > CHASER_DISTANCE) return undefined;
  const home = world.map.fountain[team];
  const wayHome = dist(hero.x, hero.y, home.x, home.y) + COVER_DETOUR;
  let cover: Unit | undefined;
  let least = MOST_COVER_DISTANCE;
  for (const turret of world.allStructures) {
    if (turret.kind !== 'turret' || !turret.alive || turret.team !== team) continue;
    const distance = dist(hero.x, hero.y, turret.x, turret.y);
    // Turrets within 240 are left out, so a hero already beside one runs on to the next refuge
    // instead of stopping there.
    if (distance <= LEAST_COVER_DISTANCE || distance >= least) continue;
    if (dist(turret.x, turret.y, home.x, home.y) >= wayHome) continue;
    cover = turret;
    least = distance;
  }
  if (!cover) return undefined;
  const behind = pointTowards(cover, home, BEHIND_TURRET);
  const place = world.navGrid.clampToWalkable(behind.x, behind.y, team);
  // While escaping, a detour around a wall is too slow, so the turret is dropped and pickRefuge
  // falls back to the fountain.
  const isWalledOff =
    isEscaping &&
    world.navGrid.raycastWall(hero.x, hero.y, place.x, place.y, team, 'none', hero.terrainRadius).hit;
  return isWalledOff ? undefined : place;
}
