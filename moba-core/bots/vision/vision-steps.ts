/*
 * Carries out the warding and area-watching steps of a bot's turn. tendWards has to come first,
 * because it stores its outcome in turn.warding, where patrolSweep, walkToUrgentWard and
 * walkToWard find their destination. Those steps return false when their conditions do not hold,
 * and true after ordering a move. holdVision works from turn.visionSpot instead and needs no ward
 * result. Timers in the bot memory link the turns: _wardWalkUntil keeps the ward check running
 * during a walk, and _holdPatrolAt delays the next move of a hero that holds vision.
 */
import { botMemory } from '#core/bots/awareness/bot-memory';
import {
  findAttackableEnemyStructure,
  hasVisibleEnemyMinionNear,
} from '#core/bots/awareness/lanes/lane-queries';
import { fightHero } from '#core/bots/fight/fight-steps';
import { type LoopPace, loopPeriod, loopPoint, loopStep, takeStep } from '#core/bots/movement/idle-loops';
import { holdFire } from '#core/bots/movement/standing';
import { isReady } from '#core/bots/spells/loadout-slots';
import { type BrainTurn, isWindingUp } from '#core/bots/turn/brain-turn';
import { moveWithAntiFacecheck } from '#core/bots/vision/facecheck';
import type { VisionSpot } from '#core/bots/vision/vision-spot';
import { runWarding } from '#core/bots/vision/warding';
import { dist, distSq, pointTowards } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';

/** Placing and removing wards, sweeping, and watching areas. */

// ---------------------------------------------------------------- regular ward check

const CALM_SEC = 1.5;
/**
 * An enemy structure this close and below half health is worth finishing, so the hero does not
 * leave it for a ward.
 */
const SIEGE_RADIUS = 950;
const CRUMBLING = 0.5;
const ROUND = 3;
const JUST_WARDED_SEC = 0.35;
/** After starting to walk to a ward position, the bot continues for at least this long. */
const WALK_SEC = 1.2;

/**
 * Places and removes wards; stores the result for the steps that walk to a ward position. Runs only every
 * third turn, unless it is urgent.
 */
export function tendWards(turn: BrainTurn): boolean {
  const { seat, context, now, order } = turn;
  const { world, hero, role, tier, tactical, telemetry } = context;
  const { lastWardAt, decisionCounter } = seat;
  const mayMove = mayWalkToWards(turn);
  // The tests run from cheap to expensive: the scan over all units comes last, and only if the
  // hero may walk at all.
  const isDue =
    decisionCounter % ROUND === 0 ||
    now - lastWardAt < JUST_WARDED_SEC ||
    isWardingUrgent(turn) ||
    (mayMove && hasEnemyWardNear(turn));
  // Leaves turn.warding as it was, so the walking steps see whatever the turn already held.
  if (!isDue) return false;
  turn.warding = runWarding(world, hero, role, tier, tactical, lastWardAt, telemetry, mayMove, order);
  // Written back even if nothing was placed; the next call passes this value to runWarding again
  // and measures JUST_WARDED_SEC from it.
  seat.lastWardAt = turn.warding.newLastWardAt;
  // Makes the following turns count as urgent, so the destination is recomputed on each of them.
  // Otherwise the hero would have one only on every third turn and would stop and start.
  if (turn.warding.moveToWardPos) botMemory(hero)._wardWalkUntil = now + WALK_SEC;
  return turn.warding.actionTaken;
}

function mayWalkToWards({ context, now, order }: BrainTurn): boolean {
  const { world, hero } = context;
  if (order === 'DEFEND_BASE' || order === 'BACKDOOR' || now - hero.lastHeroDamageTakenAt < CALM_SEC) {
    return false;
  }
  const structure = findAttackableEnemyStructure(world, hero, SIEGE_RADIUS);
  // At exactly half health the hero may still walk away.
  return !structure || structure.hp >= CRUMBLING * structure.stats.maxHp;
}

function isWardingUrgent({ context, now, order }: BrainTurn): boolean {
  const { world, hero } = context;
  if (order === 'PREPARE_DRAGON' || order === 'PREPARE_BARON') return true;
  const { _sweepPatrolUntil, _wardWalkUntil } = botMemory(hero);
  // Both timers cover actions that span several turns and would stall if the check waited for its
  // regular round.
  if (now < _sweepPatrolUntil || now < _wardWalkUntil) return true;
  if (hero.trinket?.itemId === 't_red' && isReady(hero.trinket)) return true;
  const { targetId } = hero.autoAttack;
  // An attack on a ward that is already under way keeps the check running until the target
  // changes.
  return targetId !== null && world.getUnit(targetId)?.kind === 'ward';
}

const WARD_RADIUS_SQ = 860 * 860;

function hasEnemyWardNear({ context, visibleIds }: BrainTurn): boolean {
  const { world, hero, team } = context;
  const { units } = world;
  for (let i = 0; i < units.length; i++) {
    const ward = units[i]!;
    if (ward.kind !== 'ward' || !ward.alive || ward.team === team || ward.team === 'neutral') continue;
    // A ward the bot cannot see must not affect its decisions, so distance alone is not enough.
    if (distSq(hero.x, hero.y, ward.x, ward.y) <= WARD_RADIUS_SQ && visibleIds.has(ward.id)) return true;
  }
  return false;
}

/** Walks through the swept area while the trinket is active. */
export function patrolSweep(turn: BrainTurn): boolean {
  const { context, warding, canMove, focusTarget } = turn;
  const { isSweepPatrol, moveToWardPos } = warding;
  if (!isSweepPatrol || !moveToWardPos || !canMove || focusTarget || isWindingUp(turn)) return false;
  moveWithAntiFacecheck(context, moveToWardPos.x, moveToWardPos.y, false, false);
  return true;
}

// ---------------------------------------------------------------- walking to a ward position

const PRESSING = 5;
/**
 * Two thresholds for wardPriority: from 5 on, any role may go; at 4, role, time and nearby minions
 * decide.
 */
const IMPORTANT = 4;
const LANE_RADIUS = 950;

/** A ward so urgent that it takes priority over the intent. */
export function walkToUrgentWard(turn: BrainTurn): boolean {
  const { seat, context, now, order, warding, canMove, focusTarget, isJungleBusy } = turn;
  const { world, hero, role } = context;
  const place = warding.moveToWardPos;
  if (!place || !canMove || focusTarget || isJungleBusy || isWindingUp(turn)) return false;
  // These orders already tell the hero to be somewhere else, and a detour would undo them.
  switch (order) {
    case 'DEFEND_BASE':
    case 'BACKDOOR':
    case 'JOIN_SKIRMISH':
    case 'CATCH_WAVE':
      return false;
    default:
  }
  switch (seat.currentIntent) {
    case 'OBJECTIVE_CONTEST':
    case 'SIEGE_TOWER':
    case 'GANK_ROAM':
    case 'CATCH_WAVE':
      return false;
    // Wave control keeps only the jungler from going; laners are judged by isWardWorthTheWalk.
    case 'WAVE_CONTROL':
      if (role === 'jungle') return false;
      break;
    default:
  }
  if (world.jungle.hasBaronBuff(hero, now) || !isWardWorthTheWalk(turn)) return false;
  context.moveTo(place.x, place.y);
  return true;
}

/** Heroes who have minions to kill leave them only for the most urgent wards. */
function isWardWorthTheWalk(turn: BrainTurn): boolean {
  const { context, now, order, warding } = turn;
  // A missing priority counts as 0, which passes only under the two PREPARE orders.
  const priority = warding.wardPriority ?? 0;
  if (order === 'PREPARE_DRAGON' || order === 'PREPARE_BARON' || priority >= PRESSING) return true;
  if (priority < IMPORTANT) return false;
  switch (context.role) {
    case 'support':
      return true;
    case 'jungle':
      // At priority 4 the jungler refuses from 82 s up to, but not including, 115 s.
      return now < 82 || now >= 115;
    case 'mid':
      return now < 92 || !isAtMinions(turn);
    default:
      // For example, at 130 s with priority 4, a hero in this group goes if no visible enemy
      // minion is within 950, and stays otherwise. At 120 s it stays in either case.
      return now >= 125 && !isAtMinions(turn);
  }
}

function isAtMinions({ context, visibleIds }: BrainTurn): boolean {
  const { world, hero, team } = context;
  return hasVisibleEnemyMinionNear(world, team, hero.x, hero.y, LANE_RADIUS, visibleIds);
}

const MID_VISION_SKILL = 0.5;
const FREE_VISION_SKILL = 0.75;

/** A ward that is not urgent. */
export function walkToWard(turn: BrainTurn): boolean {
  const { seat, context, order, warding, canMove, focusTarget } = turn;
  const { role, tier, tactical, moveTo } = context;
  const place = warding.moveToWardPos;
  if (!place || !canMove || focusTarget || isWindingUp(turn)) return false;
  // Any other intent outranks a ward that is not urgent.
  if (seat.currentIntent !== 'ADVANCE_MACRO' && seat.currentIntent !== 'WAVE_CONTROL') return false;
  // Supports and junglers are always free here. A mid laner needs skill, an important ward and at
  // most one enemy minion in the wave; failing that, it can still qualify like the rest, with a
  // skill of 0.75 and no minions nearby.
  const isFree =
    order === 'PREPARE_DRAGON' ||
    order === 'PREPARE_BARON' ||
    role === 'support' ||
    role === 'jungle' ||
    (role === 'mid' &&
      tier.visionControlSkill >= MID_VISION_SKILL &&
      (warding.wardPriority ?? 0) >= IMPORTANT &&
      tactical.getWave('mid').enemyMinions <= 1) ||
    (tier.visionControlSkill >= FREE_VISION_SKILL && !isAtMinions(turn));
  if (!isFree) return false;
  moveTo(place.x, place.y);
  return true;
}

// ---------------------------------------------------------------- watching an area

const CONTACT = 760;
const STEP_BACK = 520;
/**
 * After avoiding a fight, the hero stays away for this long, because the enemies are probably still there.
 */
const STAY_BACK_SEC = 4;
const EARLY_AFTER_WAVE_SEC = 20;
const EARLY_SEC = 105;
const HURT = 0.8;

/**
 * Claims the turn whenever the intent is HOLD_VISION and a spot exists, even if the hero just
 * stands still, so a true result does not mean that a move was ordered.
 */
export function holdVision(turn: BrainTurn): boolean {
  const { seat, context, now, focusTarget, visionSpot, canMove } = turn;
  if (seat.currentIntent !== 'HOLD_VISION' || !visionSpot) return false;
  const { world, hero, team, moveTo } = context;
  const memory = botMemory(hero);
  // A target farther away than this is ignored, and the hero goes on holding its spot.
  if (focusTarget && dist(hero.x, hero.y, focusTarget.x, focusTarget.y) <= CONTACT) {
    if (givesWay(turn)) {
      const { x, y } = pointTowards(hero, world.map.fountain[team], STEP_BACK);
      moveTo(x, y, true);
      // The same timer gates the walk back below. Without it, the hero would turn around on the
      // next turn and meet the same enemies again.
      memory._holdPatrolAt = now + STAY_BACK_SEC;
    } else {
      fightHero(turn, focusTarget);
    }
  } else if (isInPlace(context.allies, hero, visionSpot)) {
    watch(turn, visionSpot);
  } else if (canMove && now >= memory._holdPatrolAt) {
    moveWithAntiFacecheck(context, visionSpot.x, visionSpot.y, false, false);
  }
  return true;
}

/** In the early game, bots avoid a fight that others could join. */
function givesWay({
  context,
  now,
  order,
  health,
  canMove,
  nearEnemyCount,
  nearAllyCount,
}: BrainTurn): boolean {
  // An invading team accepts early fights, unless it is outnumbered before 105 s. With INVADE_BUFF
  // at 60 s, two enemies against one ally make the hero give way, while one against one lets it
  // fight.
  const isBeforeLanes =
    (now < context.world.mode.firstWaveSec + EARLY_AFTER_WAVE_SEC && order !== 'INVADE_BUFF') ||
    (now < EARLY_SEC && nearEnemyCount > nearAllyCount);
  return isBeforeLanes && canMove && (nearEnemyCount >= nearAllyCount || health < HURT);
}

const AT_SPOT_SQ = 145 * 145;
const NEAR_SPOT_SQ = 265 * 265;
const TAKEN_SQ = 155 * 155;

/** At the point, or next to it if it is in a bush or occupied. */
export function isInPlace(allies: readonly Unit[], hero: Unit, spot: Vec2): boolean {
  // Up to 145 is in place and beyond 265 is not. In between, being in a bush or finding the spot
  // taken by an ally is enough; otherwise two heroes would push for the same point endlessly.
  const distanceSq = distSq(hero.x, hero.y, spot.x, spot.y);
  if (distanceSq <= AT_SPOT_SQ) return true;
  if (distanceSq > NEAR_SPOT_SQ) return false;
  if (hero.bushId > 0) return true;
  return allies.some(
    (ally) => ally !== hero && ally.alive && distSq(ally.x, ally.y, spot.x, spot.y) <= TAKEN_SQ,
  );
}

const WATCH_PACE: LoopPace = { period: 1.15, perHero: 0.12, rhythms: 5, idFactor: 17, offset: 3 };
const CROWDING_SQ = 110 * 110;
const CROWDED_STEP = 105;
const LEAST_STEP = 38;

/** Waits near the position, with small movements. */
function watch(turn: BrainTurn, spot: VisionSpot): void {
  const { context, now, canMove } = turn;
  const { world, hero, allies, telemetry } = context;
  holdFire(turn.context);
  telemetry.incHero(hero.id, 'visionHoldTicks');
  // A step still in progress is left to finish.
  if (!canMove || hero.moveWaypoints.length > 0) return;
  const crowding = allies.find(
    (ally) => ally !== hero && ally.alive && distSq(hero.x, hero.y, ally.x, ally.y) <= CROWDING_SQ,
  );
  const memory = botMemory(hero);
  // Crowding skips the wait, so that heroes standing on top of each other separate at once.
  if (!crowding && now < memory._holdPatrolAt) return;
  // Set before the point is checked, so a rejected point also uses up the pause and the next
  // attempt waits for a new one.
  memory._holdPatrolAt = now + loopPeriod(WATCH_PACE, hero.id);
  const point = crowding ? stepAside(turn, spot, crowding) : nextWatchPoint(turn, spot);
  // A step must not reveal the hero: if the spot belongs to a bush, the new point has to lie in
  // that same bush.
  const isHidden = spot.bushId <= 0 || world.vision.getBushIdAt(point.x, point.y) === spot.bushId;
  if (isHidden && distSq(spot.x, spot.y, point.x, point.y) <= AT_SPOT_SQ) takeStep(turn, point, LEAST_STEP);
}

function stepAside({ context }: BrainTurn, spot: Vec2, { x, y }: Unit): Vec2 {
  const { world, hero, team } = context;
  // Falls back to 1 when both share the same x; with equal positions the length would otherwise be
  // 0 and the division would fail.
  const dx = hero.x - x || 1;
  const dy = hero.y - y;
  const scale = CROWDED_STEP / Math.sqrt(dx * dx + dy * dy);
  // The offset starts at the spot, not at the hero, so repeated steps cannot drift away. With dx
  // 30 and dy 40 the length is 50, the scale 2.1 and the offset (63, 84), which is 105 long and
  // within the 145 that watch allows.
  return world.navGrid.clampToWalkable(spot.x + dx * scale, spot.y + dy * scale, team);
}

function nextWatchPoint(turn: BrainTurn, spot: Vec2): Vec2 {
  const step = loopStep(WATCH_PACE, turn.context.hero.id, turn.now);
  // Varies the last argument from step to step while keeping it below 130: step 1 gives 115, step
  // 2 gives 100 and step 3 gives 129.
  return loopPoint(turn, spot, step, 86 + ((step * 29) % 44));
}
