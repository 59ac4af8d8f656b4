/*
 * Brings a hero home by recall, either on the spot or after a short walk to a better position.
 * Both triggers, base defence and the regular check, end in goHome, which starts the channel or
 * stores a walk in seat.recallReposition. Later turns resume that walk through walkToRecall until
 * it ends in a recall, expires or is disturbed. keepChannelling then watches the channel, and when
 * it gives up it sets a pause in the bot memory that recallWhenDue respects. Once home,
 * restInFountain holds the hero until it has healed enough.
 */
import type { RecallReposition } from '#core/bots/agent/bot-seat';
import { botMemory } from '#core/bots/awareness/bot-memory';
import { findAttackableEnemyStructure, isInOwnFountain } from '#core/bots/awareness/lanes/lane-queries';
import { liveNote } from '#core/bots/awareness/team/team-notes';
import { manaRatio } from '#core/bots/awareness/unit-ratios';
import { decideRecall, type RecallDecision } from '#core/bots/recall/recall-decision';
import { assessRecallSafety, type RecallSafety } from '#core/bots/recall/recall-safety';
import { computeRetreatPoint } from '#core/bots/retreat/retreat-point';
import type { BrainTurn } from '#core/bots/turn/brain-turn';
import { isStructureSafeToHit } from '#core/bots/turrets/turret-cover';
import { dist, distSq, pointTowards } from '#core/kernel/geometry';
import { LANE_CONFIG } from '#core/lanes/lane-config';

/** Recalling: immediately if that is safe, otherwise from a better position. */

/** Starts the recall channel. */
export function recall({ context: { world, hero } }: BrainTurn): void {
  world.applyUnitCommand(hero, { type: 'Recall' });
}

/**
 * A hero that is already channelling is refused, so a second Recall command cannot be issued over
 * a running channel.
 */
function mayRecall({ context: { world, hero }, canMove }: BrainTurn): boolean {
  return canMove && world.mode.allowRecall && !hero.channelState;
}

function assessSafety({ seat, context: { world, hero, team, visibleEnemies } }: BrainTurn): RecallSafety {
  return assessRecallSafety(world, hero, team, visibleEnemies, seat.fogMemory);
}

/** Records that the hero plans to recall, now or after a walk. Statistics only count the recall itself. */
function intendRecall({ seat, context: { hero, telemetry } }: BrainTurn, isNow: boolean): void {
  seat.currentIntent = 'RECALL';
  if (isNow) telemetry.recordIntent(hero.id, 'RECALL');
}

/**
 * Called only where the channel really starts, so a planned walk that is abandoned leaves no trace
 * in the count.
 */
function countPlannedRecall({ context: { hero, telemetry }, now }: BrainTurn): void {
  botMemory(hero)._lastPlannedRecallAt = now;
  telemetry.incHero(hero.id, 'recallsPlanned');
}

// ---------------------------------------------------------------- the walk

const ARRIVED_SQ = 185 * 185;

/** Continues the walk to a safer position and recalls there. */
export function walkToRecall(turn: BrainTurn): boolean {
  const { seat, context } = turn;
  const { hero, moveTo } = context;
  const walk = seat.recallReposition;
  // When the hero merely cannot move or is channelling, the walk stays stored and can resume on a
  // later turn, but its expiry time keeps running.
  if (!walk || !mayRecall(turn)) return false;
  if (isWalkOver(turn, walk)) {
    seat.recallReposition = null;
    return false;
  }
  const { safe, exposedInEnemyHalf, turretBlocked } = assessSafety(turn);
  const isThere = distSq(hero.x, hero.y, walk.x, walk.y) <= ARRIVED_SQ;
  // On the way, safety alone is not enough: the hero stops early only if it is neither exposed in
  // the enemy half nor blocked by a turret. At the destination those two no longer count,
  // otherwise the hero could walk on although the spot is safe.
  if (safe && (isThere || (!exposedInEnemyHalf && !turretBlocked))) {
    seat.recallReposition = null;
    intendRecall(turn, true);
    if (walk.reason === 'planned') countPlannedRecall(turn);
    recall(turn);
  } else {
    // Must happen before moveTo, which reads the new target. Without it, a hero at an unsafe
    // destination would be sent to the spot where it already stands until the walk expires.
    if (isThere) moveWalkHomeward(turn, walk);
    intendRecall(turn, false);
    moveTo(walk.x, walk.y, walk.isEmergency);
  }
  return true;
}

const FARTHER = 800;

/**
 * If the position turns out not to be safe, for example next to a camp, the hero continues towards its
 * base.
 */
function moveWalkHomeward({ context: { world, hero, team } }: BrainTurn, walk: RecallReposition): void {
  // Measures from the hero, not from the old target, and changes the walk object held by the seat,
  // so the next turn continues towards the new point. The expiry time is untouched, so repeated
  // extensions cannot prolong the walk.
  const { x, y } = pointTowards(hero, world.map.fountain[team], FARTHER);
  const point = world.navGrid.clampToWalkable(x, y, team);
  walk.x = point.x;
  walk.y = point.y;
}

const CALM_SEC = 2;
const DISTURBING_SQ = 950 * 950;

function isWalkOver(turn: BrainTurn, walk: RecallReposition): boolean {
  const { context, now, order, mustStay } = turn;
  const { world, hero, visibleEnemies } = context;
  if (isInOwnFountain(world, hero) || now >= walk.expiresAt) return true;
  // Emergency walks end only in the fountain or on expiry. The checks below apply to planned
  // walks, which give way to urgent orders, recent damage and nearby enemies.
  if (walk.isEmergency) return false;
  if (mustStay || order === 'DEFEND_BASE' || order === 'BACKDOOR') return true;
  if (now - hero.lastDamagedAt < CALM_SEC) return true;
  return visibleEnemies.some(({ x, y }) => distSq(hero.x, hero.y, x, y) <= DISTURBING_SQ);
}

/** Recalls or starts walking to a better position; returns false if neither is possible now. */
function goHome(turn: BrainTurn, reason: RecallReposition['reason'], seconds: number): boolean {
  const { seat, context, now } = turn;
  const { world, hero, team, visibleEnemies, moveTo } = context;
  const { safe, combatBlocked, enemyTooClose } = assessSafety(turn);
  if (safe) {
    intendRecall(turn, true);
    if (reason === 'planned') countPlannedRecall(turn);
    recall(turn);
    return true;
  }
  // Close combat cannot be solved by walking to a recall spot, so the caller gets false and
  // nothing is stored. Any other obstacle to safety leads to the walk below.
  if (combatBlocked || enemyTooClose) return false;
  const { x, y } = computeRetreatPoint(world, hero, team, visibleEnemies);
  const isEmergency = reason !== 'planned';
  // The expiry is an absolute game time: a walk of 8.5 seconds begun at 100 ends at 108.5.
  seat.recallReposition = { x, y, reason, isEmergency, expiresAt: now + seconds };
  intendRecall(turn, false);
  moveTo(x, y, isEmergency);
  return true;
}

// ---------------------------------------------------------------- defending the base

/** Weaker bots walk home to defend. */
export const DEFENCE_TELEPORT_SKILL = 0.3;
const FAR_FROM_HOME_SQ = 3800 * 3800;
const DEFENCE_WALK_SEC = 7.5;
/** Duration of a recall including preparation. */
export const RECALL_SEC = 9.5;

/** Recalls if the base is attacked, unless walking is faster. */
export function recallToDefend(turn: BrainTurn): boolean {
  const { context, order, assignment } = turn;
  const { world, hero, team, tier } = context;
  if (order !== 'DEFEND_BASE' || !mayRecall(turn) || tier.tpMacroSkill < DEFENCE_TELEPORT_SKILL) return false;
  const home = world.map.fountain[team];
  if (distSq(hero.x, hero.y, home.x, home.y) <= FAR_FROM_HOME_SQ) return false;
  const threatened = assignment?.anchor ?? home;
  // The walking distance a recall would spare: the way from the hero to the threatened place,
  // minus the way there from the fountain. It is negative if the hero is already closer than the
  // fountain.
  const saved =
    dist(hero.x, hero.y, threatened.x, threatened.y) - dist(home.x, home.y, threatened.x, threatened.y);
  // During the recall the hero could have walked this far. At speed 340 that is 9.5 * 340 = 3230
  // units, so a recall that spares 3000 is refused and one that spares 4700 goes ahead.
  if (saved <= RECALL_SEC * hero.stats.ms) return false;
  return goHome(turn, 'base_defense', DEFENCE_WALK_SEC);
}

// ---------------------------------------------------------------- regular recalls

const CHECK_SEC = 0.5;
const WALK_SEC = 8.5;

/** Regularly checks whether to recall, and does so unless the hero is busy. */
export function recallWhenDue(turn: BrainTurn): boolean {
  const { context, now, order, mustStay, warding } = turn;
  const { world, hero, role, lane, tier, tactical, visibleEnemies } = context;
  const memory = botMemory(hero);
  if (!mayRecall(turn) || mustStay || warding.isSweepPatrol) return false;
  if (order === 'DEFEND_BASE' || order === 'BACKDOOR') return false;
  if (now < memory._recallAbortUntil || now - memory._lastRecallCheckAt < CHECK_SEC) return false;
  // Set before the decision, so a refusal also counts as a check and the next one waits half a
  // second. Turns rejected above do not use up the interval.
  memory._lastRecallCheckAt = now;
  const decision = decideRecall(world, hero, role, lane, tier, tactical, visibleEnemies);
  if (!decision.shouldRecall || !mayLeave(turn, decision)) return false;
  // Low health makes this an emergency, so a walk that follows ignores disturbances and is not
  // counted as planned.
  return goHome(turn, decision.reason === 'low_hp' ? 'retreat' : 'planned', WALK_SEC);
}

const OPENING_SEC = 12;
const SIEGE_RADIUS = 1650;

/**
 * Low health overrides everything. The pre_objective reason overrides some of what isBusy reports,
 * such as epic monster orders, vision duty or a buff handoff, but not the conditions repeated
 * below. Its siege check is stricter, since any attackable structure within the wider radius keeps
 * the hero there.
 */
function mayLeave(turn: BrainTurn, { reason }: RecallDecision): boolean {
  if (reason === 'low_hp') return true;
  if (!isBusy(turn)) return true;
  if (reason !== 'pre_objective') return false;
  // To prepare for the next epic monster, a hero leaves more important tasks than to spend gold.
  const { context, now, order } = turn;
  const { world, hero } = context;
  return (
    !isOpening(turn) &&
    now >= botMemory(hero)._postGankShoveUntil &&
    !isInGank(turn) &&
    order !== 'JOIN_SKIRMISH' &&
    order !== 'CATCH_WAVE' &&
    !world.jungle.hasBaronBuff(hero, now) &&
    !findAttackableEnemyStructure(world, hero, SIEGE_RADIUS)
  );
}

function isBusy(turn: BrainTurn): boolean {
  const { context, now, order, assignment } = turn;
  const { world, hero, tactical } = context;
  switch (order) {
    case 'CATCH_WAVE':
    case 'JOIN_SKIRMISH':
    case 'CONTEST_DRAGON':
    case 'CONTEST_BARON':
    case 'CONTEST_HERALD':
    case 'PREPARE_DRAGON':
    case 'PREPARE_BARON':
    case 'INVADE_BUFF':
      return true;
    default:
  }
  // Without a live handoff both comparisons below see undefined, which matches no hero id.
  const handoff = liveNote(tactical.blackboard.buffHandoff, now);
  return (
    isOpening(turn) ||
    assignment?.isVisionHolder === true ||
    now < botMemory(hero)._postGankShoveUntil ||
    isInGank(turn) ||
    handoff?.junglerId === hero.id ||
    handoff?.recipientId === hero.id ||
    world.jungle.hasBaronBuff(hero, now) ||
    isSiegeWorthFinishing(turn)
  );
}

function isOpening({ context: { hero }, now }: BrainTurn): boolean {
  // A bot without a recorded first step counts as being in its opening, because the elapsed time
  // is then zero.
  return now - (botMemory(hero)._aiFirstStepAt ?? now) < OPENING_SEC;
}

function isInGank({ context: { hero, tactical }, now }: BrainTurn): boolean {
  const call = liveNote(tactical.blackboard.gankCall, now);
  return call?.callerId === hero.id || call?.coRoamerId === hero.id;
}

const FINISH_RADIUS = 1250;
const CRUMBLING = 0.55;
const FINISH_TEMPO_SKILL = 0.45;
const FIT = 0.5;

function isSiegeWorthFinishing({ context, health }: BrainTurn): boolean {
  const { world, hero, tier } = context;
  const structure = findAttackableEnemyStructure(world, hero, FINISH_RADIUS);
  if (!structure) return false;
  // Structures other than turrets are worth finishing at any health, turrets below 55 percent:
  // with 3000 maximum health, that means under 1650. A sturdier turret also demands skill, a fit
  // hero and a safe position.
  if (structure.kind !== 'turret' || structure.hp < CRUMBLING * structure.stats.maxHp) return true;
  return (
    tier.macroTempoSkill >= FINISH_TEMPO_SKILL && health > FIT && isStructureSafeToHit(world, hero, structure)
  );
}

// ---------------------------------------------------------------- during the channel

const FINISH_ABILITY_HEALTH = 0.22;
/** Assumed speed of an approaching enemy. */
const APPROACH_SPEED = 330;
const STRIKE_MARGIN = 180;
const FAR_ENEMY = 1250;
const NO_RECALL_SEC = 2.5;

/** Lets a recall finish, unless an enemy who would interrupt it is approaching. */
export function keepChannelling(turn: BrainTurn): boolean {
  const { context, now, health } = turn;
  const { hero } = context;
  const channel = hero.channelState;
  if (!channel) return false;
  if (channel.kind === 'ability') return health > FINISH_ABILITY_HEALTH;
  if (channel.kind === 'teleport') return true;
  // Shrinks as the channel proceeds, so the same enemy can matter early and be ignored near the
  // end.
  const secondsLeft = channel.endTime - now;
  for (const enemy of context.visibleEnemies) {
    const distance = dist(hero.x, hero.y, enemy.x, enemy.y);
    const strikeRange = enemy.stats.range + hero.radius + STRIKE_MARGIN;
    // An enemy matters if it can get into strike range before the channel ends, capped at
    // FAR_ENEMY. With range 150 and hero radius 50, strike range is 380. With five seconds left
    // the reach of 2030 is capped to 1250, so an enemy at 900 ends the recall. With one second
    // left the reach is 710, and the same enemy is ignored.
    if (distance > Math.min(FAR_ENEMY, strikeRange + APPROACH_SPEED * secondsLeft)) continue;
    // Keeps recallWhenDue from starting again at once. The base defence recall does not look at
    // this pause.
    botMemory(hero)._recallAbortUntil = now + NO_RECALL_SEC;
    return false;
  }
  return true;
}

// ---------------------------------------------------------------- at home

const HEALED = 0.92;
const HEALED_MANA = 0.8;
/** A hero leaving the fountain does not turn around to heal for less than this time. */
const LEAVING_SEC = 1;
const FIT_TO_DEFEND = 0.6;
/**
 * Lies 100 units inside the healing range, so a hero that stops at this distance is still being
 * healed.
 */
const HEAL_RADIUS = LANE_CONFIG.fountain.range - 100;

/** Heroes leave the fountain only when fully healed, unless the base is in danger. */
export function restInFountain({ context, health, order, canMove }: BrainTurn): boolean {
  const { world, hero, team, moveTo } = context;
  if (!world.mode.fountainHeals || !isInOwnFountain(world, hero)) return false;
  const { x, y } = world.map.fountain[team];
  // The fountain continues to heal while the hero walks out of it.
  const { healPctPerSec, manaPctPerSec } = LANE_CONFIG.fountain;
  // Seconds until a hero walking straight outwards passes the healing radius; zero if it is
  // already outside. The lower bound on speed prevents a division by zero.
  const walkSec = Math.max(0, HEAL_RADIUS - dist(hero.x, hero.y, x, y)) / Math.max(1, hero.stats.ms);
  // The dot product of velocity and the direction away from the fountain is positive when the hero
  // moves outwards.
  const isLeaving = hero.vx * (hero.x - x) + hero.vy * (hero.y - y) > 0;
  const healSec = isLeaving ? walkSec + LEAVING_SEC : walkSec;
  const isHealed =
    health + healSec * healPctPerSec >= HEALED && manaRatio(hero) + healSec * manaPctPerSec >= HEALED_MANA;
  // For defending the base, 60 percent health is enough and mana is ignored.
  if (isHealed || (order === 'DEFEND_BASE' && health >= FIT_TO_DEFEND)) return false;
  // Inside the radius no order is given, yet the result is still true, so the hero stays and
  // heals.
  if (canMove && distSq(hero.x, hero.y, x, y) > HEAL_RADIUS * HEAL_RADIUS) moveTo(x, y, true);
  return true;
}
