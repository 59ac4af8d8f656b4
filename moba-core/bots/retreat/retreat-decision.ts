import type { RetreatReason } from '#core/bots/agent/bot-seat';
import { type BotMemory, botMemory } from '#core/bots/awareness/bot-memory';
import { countWithin } from '#core/bots/awareness/enemies/heroes-around';
import { isInOwnFountain } from '#core/bots/awareness/lanes/lane-queries';
import { canHealAtHome } from '#core/bots/awareness/places/ring-sense';
import { hasUpperHand } from '#core/bots/awareness/team/party-size';
import { liveNote } from '#core/bots/awareness/team/team-notes';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import { isLastStand } from '#core/bots/retreat/last-stand';
import type { BrainTurn } from '#core/bots/turn/brain-turn';
import { clamp, distSq, isWithin } from '#core/kernel/geometry';
import { isInTurretReach } from '#core/lanes/structures/turret-reach';
import type { Unit } from '#core/model/unit';

/** How far above the limit its health must be before a retreating hero returns. */
const HYSTERESIS = 0.14;
const KITE_BLOCKING_ENEMIES = 2;
/** Minimum duration of a retreat, so that heroes do not change their mind immediately. */
const LEAST_SEC = 2;
/** After a retreat, the hero waits this long before it approaches the same enemies again. */
const REGROUP_SEC = 4;

/**
 * Whether the hero retreats. Starts when the hero is injured or outnumbered, depending on the bot's
 * caution. Ends at its base, or when the hero is healthy enough and no longer pursued.
 */
export function decideRetreat(turn: BrainTurn): boolean {
  const { seat, context, now } = turn;
  const { world, hero } = context;
  const memory = botMemory(hero);
  const isCommitted = now < memory._retreatCommitUntil;
  const isAtHome = isInOwnFountain(world, hero);
  if (seat.retreating) {
    const mayEnd = !isCommitted && now - memory._retreatBeganAt >= LEAST_SEC;
    if (isAtHome || (mayEnd && isOver(turn))) endRetreat(turn);
  } else if (!isAtHome && (isCommitted || now >= memory._diveCommitUntil)) {
    const reason = isCommitted ? committedReason(memory, now) : reasonToRetreat(turn);
    if (reason) {
      seat.retreating = true;
      seat.retreatReason = reason;
      memory._retreatBeganAt = now;
    }
  }

  turn.isFrontlineFallback = !isCommitted && !mustGoHome(turn);
  turn.isKiteBlocked = isCommitted || turn.nearEnemyCount >= KITE_BLOCKING_ENEMIES || hasMeleeOnHeels(turn);
  turn.mustStay = !seat.retreating && isNeededHere(turn);
  return false;
}

const HEELS = 300;

/** Whether a melee enemy is so close that turning around to attack would allow another hit. */
function hasMeleeOnHeels({ context: { hero }, focusTarget }: BrainTurn): boolean {
  return (
    focusTarget?.stats.rangeType === 'melee' && isWithin(hero, focusTarget, focusTarget.stats.range + HEELS)
  );
}

/** Above this health, the hero only retreats as far as the next own turret. */
const FALLBACK_HEALTH = 0.45;

function mustGoHome({ context, health }: BrainTurn): boolean {
  return health < FALLBACK_HEALTH && canHealAtHome(context.world, context.hero);
}

function committedReason({ _escapeFlashUntil, _noWayUntil }: BotMemory, now: number): RetreatReason {
  if (now < _escapeFlashUntil) return 'escape_flash';
  return now < _noWayUntil ? 'blocked' : 'going_home';
}

function reasonToRetreat(turn: BrainTurn): RetreatReason | undefined {
  const { context, health, nearEnemyCount } = turn;
  if (isLastStand(turn) || isRegrouping(turn)) return undefined;
  if (health < LEAST_AT_BOSS && isFoughtByBoss(context)) return 'fought_by_boss';
  if (nearEnemyCount === 0) {
    const isExhausted = health < exhaustedHealth(turn) && canHealAtHome(context.world, context.hero);
    return isExhausted ? 'exhausted' : undefined;
  }
  if (health < leastHealth(turn)) return 'injured';
  return isOverrun(turn) ? 'overrun' : undefined;
}

/** After such a short retreat, the hero does not retreat again from enemies who did not follow. */
function isRegrouping({ context: { hero, visibleEnemies }, now }: BrainTurn): boolean {
  const { _regroupUntil } = botMemory(hero);
  const isUnhurt = hero.lastDamagedAt < _regroupUntil - REGROUP_SEC;
  return now < _regroupUntil && isUnhurt && !isFollowed(hero, visibleEnemies);
}

const CALM_RADIUS = 720;

export function isFollowed(hero: Unit, enemies: readonly Unit[]): boolean {
  return countWithin(enemies, hero, CALM_RADIUS) > 0;
}

export function endRetreat({ seat, context, now }: BrainTurn): void {
  const memory = botMemory(context.hero);
  seat.retreating = false;
  memory._retreatCommitUntil = 0;
  memory._regroupUntil = now + REGROUP_SEC;
}

function isOver(turn: BrainTurn): boolean {
  const { health, nearEnemyCount, nearAllyCount, stance } = turn;
  if (mustGoHome(turn)) return false;
  if (nearEnemyCount === 0 || isLastStand(turn)) return true;
  const isMatch = stance === 'press' || (stance !== 'flee' && nearEnemyCount <= nearAllyCount);
  return isMatch && health >= leastHealth(turn) + HYSTERESIS;
}

const LEAST_AT_BOSS = 0.34;
const NEARLY_DEAD_BOSS = 0.15;

/** Whether an epic monster attacks the hero and will not die soon. */
function isFoughtByBoss({ hero, tactical }: BrainTurn['context']): boolean {
  return tactical.epicMonsters.some(
    (boss) =>
      boss.alive && boss.monsterData?.aggroTargetId === hero.id && healthRatio(boss) > NEARLY_DEAD_BOSS,
  );
}

/** Below this health, a hero retreats to its base even if no enemy is near. */
function exhaustedHealth({ context }: BrainTurn): number {
  return 0.16 + 0.16 * context.tier.retreatCaution;
}

const WITHOUT_HOME = 0.6;
/** Duellists hardly retreat: an opponent who gets away heals, and the fight begins again. */
const IN_DUEL = 0.35;
const WINNING = 0.14;
const FRESH_OPPONENT = 0.3;
const LOSING = 0.07;

/** The minimum health a hero needs to stay near the enemies around it. */
function leastHealth({ context, nearEnemyCount, nearAllyCount, focusTarget, health }: BrainTurn): number {
  const { world, hero, tier } = context;
  const odds = clamp(nearEnemyCount - nearAllyCount, -2, 2);
  let limit = 0.17 + 0.17 * tier.retreatCaution + 0.07 * odds;
  const opponent = focusTarget ? healthRatio(focusTarget) : 0;
  if (focusTarget && opponent < 0.6 * health) limit -= WINNING;
  else if (opponent > health + FRESH_OPPONENT) limit += LOSING;
  if (world.mode.duelWinConditions) return IN_DUEL * limit;
  return canHealAtHome(world, hero) ? limit : WITHOUT_HOME * limit;
}

const LEAST_CAUTION = 0.3;
const HURT = 0.6;
const PRESSING_SQ = 850 * 850;

/** Whether there are too many or too strong enemies nearby, and no own turret to compensate. */
function isOverrun({ context, order, nearEnemyCount, nearAllyCount, health, stance }: BrainTurn): boolean {
  const { hero, tier, visibleEnemies } = context;
  // The base itself must be defended, so heroes there do not retreat.
  if (order === 'DEFEND_BASE' || tier.retreatCaution < LEAST_CAUTION) return false;
  const surplus = nearEnemyCount - nearAllyCount;
  const isOutnumbered = stance !== 'press' && surplus >= (health < HURT ? 1 : 2);
  if (!isOutnumbered && stance !== 'flee') return false;
  let isPressed = false;
  for (const enemy of visibleEnemies) {
    isPressed ||= distSq(hero.x, hero.y, enemy.x, enemy.y) <= PRESSING_SQ;
  }
  return isPressed && !isUnderOwnTurret(context.world.allStructures, hero);
}

function isUnderOwnTurret(structures: readonly Unit[], hero: Unit): boolean {
  return structures.some(
    (turret) =>
      turret.kind === 'turret' && turret.alive && turret.team === hero.team && isInTurretReach(turret, hero),
  );
}

const FIT_TO_STAY = 0.4;
const FIGHT_RADIUS_SQ = 1500 * 1500;
const PIT_RADIUS_SQ = 2500 * 2500;

/** Whether the team is fighting here, is about to, or has just won and is attacking an objective. */
function isNeededHere({ context, now, health, order, assignment }: BrainTurn): boolean {
  const { hero, tactical } = context;
  if (health < FIT_TO_STAY) return false;
  if (order === 'GROUP_FIGHT' && hasUpperHand(context.world, context.team)) return true;
  const fight = liveNote(tactical.blackboard.teamEngageWindow, now);
  if (fight && distSq(hero.x, hero.y, fight.x, fight.y) <= FIGHT_RADIUS_SQ) return true;
  if (order !== 'CONTEST_BARON' && order !== 'CONTEST_DRAGON' && order !== 'CONTEST_HERALD') return false;
  const pit = assignment?.anchor;
  return pit !== undefined && distSq(hero.x, hero.y, pit.x, pit.y) <= PIT_RADIUS_SQ;
}
