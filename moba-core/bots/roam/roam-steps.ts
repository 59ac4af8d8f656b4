/*
 * Holds steps of a bot's turn that take it away from ordinary laning: trips from a quiet lane,
 * ambushes and ganks. Each step checks its conditions from cheap to costly and returns true once
 * it has acted, or false so that another step can be tried. The trips require the laning order
 * with no target and no siege. The last two follow the seat's current intent and share plans with
 * allies through the team's blackboard.
 */
import { botMemory } from '#core/bots/awareness/bot-memory';
import { inferEnemyJunglerSide } from '#core/bots/awareness/enemies/jungler-tracking';
import { findNearestAmbushBush } from '#core/bots/awareness/places/bushes';
import { type AmbushPlan, liveNote } from '#core/bots/awareness/team/team-notes';
import { fightHero } from '#core/bots/fight/fight-steps';
import { runJungleRoutine } from '#core/bots/jungle/jungle-routine';
import { runLaneWaveRoutine } from '#core/bots/lane/lane-routine';
import { noteShortTrip } from '#core/bots/lane/support-steps';
import { standStill } from '#core/bots/movement/standing';
import { findPrey, tryBushAmbush } from '#core/bots/roam/ambush';
import { tryJoinGank, tryStartGank } from '#core/bots/roam/gank';
import type { BrainTurn } from '#core/bots/turn/brain-turn';
import { isPointUnderUnsafeEnemyTurret } from '#core/bots/turrets/turret-cover';
import { moveWithAntiFacecheck } from '#core/bots/vision/facecheck';
import { isInPlace } from '#core/bots/vision/vision-steps';
import { hasSmite } from '#core/content/items/shop';
import { dist, distSq } from '#core/kernel/geometry';
import type { LaneId } from '#core/model/basics';

// ---------------------------------------------------------------- short trips from a quiet lane

function isFreeLaner({ order, focusTarget, siegeStructure }: BrainTurn): boolean {
  return order === 'LANING' && !focusTarget && !siegeStructure;
}

const ESCORT_FROM_SEC = 198;
const ESCORT_TO_SEC = 238;
const ESCORT_TEMPO_SKILL = 0.6;
const ESCORT_HEALTH = 0.68;
const SMITER_RADIUS_SQ = 1700 * 1700;
const ESCORT_RADIUS = 2800;
const AT_CRAB = 480;

/**
 * Walks with a smite-bearing ally to a living crab. The ally must already be within 1700 of it and
 * the hero within 2800, so the hero follows a visit that is under way and does not start one.
 */
export function escortToCrab(turn: BrainTurn): boolean {
  const { context, now, health } = turn;
  const { world, hero, role, lane, tier, allies, tactical } = context;
  if ((role !== 'mid' && role !== 'support') || !isFreeLaner(turn)) return false;
  if (now < ESCORT_FROM_SEC || now > ESCORT_TO_SEC || health < ESCORT_HEALTH) return false;
  if (tier.macroTempoSkill < ESCORT_TEMPO_SKILL || tactical.getWave(lane).enemyMinions > 1) return false;
  // Only the first living ally with smite is considered, even if another one is nearer to a crab.
  const smiter = allies.find((ally) => ally !== hero && ally.alive && hasSmite(ally));
  if (!smiter) return false;
  const camps = world.jungle.getCampAliveMap();
  const crab = world.map.crabs.find(
    ({ id, pos }) =>
      camps.get(id)?.alive &&
      distSq(pos.x, pos.y, smiter.x, smiter.y) <= SMITER_RADIUS_SQ &&
      distSq(pos.x, pos.y, hero.x, hero.y) <= ESCORT_RADIUS * ESCORT_RADIUS,
  );
  // Once within 480 the step gives way, leaving the turn free for other actions.
  if (!crab || dist(hero.x, hero.y, crab.pos.x, crab.pos.y) <= AT_CRAB) return false;
  noteShortTrip(turn);
  moveWithAntiFacecheck(context, crab.pos.x, crab.pos.y, false);
  return true;
}

const ROAM_FROM_SEC = 180;
const ROAM_TEMPO_SKILL = 0.55;
const ROAM_HEALTH = 0.65;
const ROAM_RISK = 0.5;
const AT_LANE = 1300;

/** A mid laner without an opponent helps the side lane most in danger of a gank. */
export function roamToSideLane(turn: BrainTurn): boolean {
  const { context, now, health } = turn;
  const { hero, role, tier, tactical } = context;
  if (role !== 'mid' || !isFreeLaner(turn) || now < ROAM_FROM_SEC || health < ROAM_HEALTH) return false;
  if (tier.macroTempoSkill < ROAM_TEMPO_SKILL) return false;
  const mid = tactical.getWave('mid');
  // Leaving costs little only while no enemy laner is noted and at most one enemy minion is in the
  // lane.
  if (mid.enemyLanerId !== null || mid.enemyMinions > 1) return false;
  const { top, bot } = tactical.blackboard.fogBelief.laneGankRisk;
  let lane: LaneId | undefined;
  // The higher risk wins and a tie goes to top. With top at 0.7 and no ally there, bot at 0.6 can
  // still be chosen; with top at 0.6 and bot at 0.7, a missing ally in bot means no trip.
  if (top >= ROAM_RISK && top >= bot && tactical.getWave('top').hasAllyLanerNear) lane = 'top';
  else if (bot >= ROAM_RISK && tactical.getWave('bot').hasAllyLanerNear) lane = 'bot';
  if (!lane) return false;
  const { frontlineX, frontlineY } = tactical.getWave(lane);
  if (dist(hero.x, hero.y, frontlineX, frontlineY) <= AT_LANE) return false;
  // The goal is only the midpoint. A hero 4000 away is sent 2000 ahead, and the next call measures
  // again from its new position.
  moveWithAntiFacecheck(context, (hero.x + frontlineX) / 2, (hero.y + frontlineY) / 2, false);
  return true;
}

const COVER_FROM_SEC = 165;
const COVER_TEMPO_SKILL = 0.6;
const PUSHED = 0.18;
const COVER_DISTANCE = 760;
const BUSH_RADIUS = 720;
const MOST_DANGER = 1.35;
const IN_PLACE = 160;

/** Stands between the mid lane and the enemy jungler. */
export function coverMidRiver(turn: BrainTurn): boolean {
  const { context, now } = turn;
  const { world, hero, team, role, tier, allies, tactical, moveTo } = context;
  if (role !== 'mid' || !isFreeLaner(turn) || now < COVER_FROM_SEC) return false;
  if (tier.macroTempoSkill < COVER_TEMPO_SKILL) return false;
  const { enemyMinions, pushDepth } = tactical.getWave('mid');
  // The wave must be cleared and pushed far enough before the hero leaves it.
  if (enemyMinions > 0 || pushDepth < PUSHED) return false;
  const { side, dx, dy } = inferEnemyJunglerSide(world, hero, team, allies, tactical);
  if (!side) return false;
  const { width, height } = world.map;
  // The post lies off the map's centre towards the inferred side and is then clamped to walkable
  // ground. A direction of (0.6, -0.8) shifts it by (456, -608).
  const post = world.navGrid.clampToWalkable(
    width / 2 + COVER_DISTANCE * dx,
    height / 2 + COVER_DISTANCE * dy,
    team,
  );
  const { x, y } = findNearestAmbushBush(world, team, post.x, post.y, BUSH_RADIUS) ?? post;
  if (isPointUnderUnsafeEnemyTurret(world, team, x, y, hero.radius)) return false;
  // A hero already within 160 gets false, so this step brings it to the post but does not hold it
  // there.
  if (tactical.sampleDanger(x, y) >= MOST_DANGER || dist(hero.x, hero.y, x, y) <= IN_PLACE) return false;
  moveTo(x, y);
  return true;
}

// ---------------------------------------------------------------- ambushes and ganks

export function layAmbush(turn: BrainTurn): boolean {
  const { seat, context, now } = turn;
  if (seat.currentIntent !== 'BUSH_AMBUSH') return false;
  const { hero, tactical } = context;
  const plan = liveNote(tactical.blackboard.ambushPlan, now);
  // The initiator also removes enemy vision of the bush, and cancels the ambush if it fails.
  const isOwn = plan?.leaderId === hero.id && botMemory(hero)._ambushState?.startedAt === plan.createdAt;
  // Without a live plan the optional chain yields undefined and this branch is taken, so a plan is
  // certain to exist below it.
  if (isOwn || !plan?.participants.includes(hero.id))
    return tryBushAmbush(context) || runLaneWaveRoutine(context);
  waitInAmbush(turn, plan);
  return true;
}

/**
 * Checks for prey first, so that a hero still on its way attacks as well. Otherwise it stands
 * still in place or walks there if it can move.
 */
function waitInAmbush(turn: BrainTurn, { createdAt, pos }: AmbushPlan): void {
  const { context, canMove } = turn;
  const { hero, allies, visibleEnemies, tactical, telemetry, moveTo } = context;
  const prey = findPrey(hero, visibleEnemies);
  if (prey) {
    const memory = botMemory(hero);
    // The plan's creation time keeps the hero from counting the same ambush twice.
    if (memory._lastAmbushTrigAt !== createdAt) {
      memory._lastAmbushTrigAt = createdAt;
      telemetry.incHero(hero.id, 'ambushesTriggered');
    }
    // The plan is removed for the whole team before the fight, so allies stop waiting for prey
    // that has already come.
    tactical.blackboard.ambushPlan = null;
    fightHero(turn, prey);
  } else if (isInPlace(allies, hero, pos)) {
    standStill(context);
  } else if (canMove) {
    moveTo(pos.x, pos.y);
  }
}

export function gankOrRoam(turn: BrainTurn): boolean {
  const { seat, context, focusTarget, trade, nearAllyCount, nearEnemyCount } = turn;
  if (seat.currentIntent !== 'GANK_ROAM') return false;
  // Joining comes first. It refuses the hero's own call, so a caller falls through to
  // tryStartGank, which continues the gank.
  if (tryJoinGank(context) || tryStartGank(context)) return true;
  // Equal numbers are enough to fight, for example two against two, even when the trade is not
  // judged safe.
  if (focusTarget && (trade?.safeToEngage || nearAllyCount >= nearEnemyCount)) {
    fightHero(turn, focusTarget);
    return true;
  }
  return context.role === 'jungle' ? runJungleRoutine(context) : runLaneWaveRoutine(context);
}
