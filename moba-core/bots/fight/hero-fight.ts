import type { BotSeat } from '#core/bots/agent/bot-seat';
import type { BotWorld } from '#core/bots/agent/bot-world';
import { botMemory } from '#core/bots/awareness/bot-memory';
import type { TacticalMap } from '#core/bots/awareness/team/tactical-map';
import { liveNote } from '#core/bots/awareness/team/team-notes';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import { issueAttackUnitIfNeeded } from '#core/bots/fight/attack-order';
import {
  type CombatPositioningAdvice,
  type CombatPositioningInput,
  planCombatPositioning,
} from '#core/bots/fight/fight-positioning';
import { hesitates, isBeginner } from '#core/bots/fight/hesitation';
import { moveThrottled } from '#core/bots/movement/move-throttled';
import { tryCombo } from '#core/bots/skills/combo';
import { tryOffensiveKillFlash } from '#core/bots/spells/kill-flash';
import type { BotCombatContext } from '#core/bots/turn/bot-contexts';
import { evaluateTowerDive, type TowerDiveDecision } from '#core/bots/turrets/tower-dive';
import { isInAttackRange } from '#core/combat/auto-attacks';
import { dist, normalize } from '#core/kernel/geometry';
import { turretReach, turretReachWithMargin } from '#core/lanes/structures/turret-reach';
import { canMove } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';

/** One turn of a fight against an enemy hero: checks turrets and position, then uses skills and attacks. */
export function executeCombatAgainstHero(
  world: BotWorld,
  seat: BotSeat,
  hero: Unit,
  tier: BotDifficultyProfile,
  takeover: boolean,
  positioning: CombatPositioningInput,
  target: Unit,
  allies: readonly Unit[],
  visibleEnemies: readonly Unit[],
  tactical: TacticalMap,
  humanAllyIds: ReadonlySet<number>,
  dive?: TowerDiveDecision,
): void {
  const { telemetry } = world.ai;
  const verdict = dive ?? evaluateTowerDive(world, hero, target, allies, tier, tactical, telemetry);
  const fight: BotCombatContext = {
    world,
    hero,
    tier,
    takeover,
    target,
    visibleEnemies,
    allies,
    humanAllyIds,
    combo: seat.combo,
    rollChance: (probability) => world.rng.ai.next() < probability,
    telemetry,
    tactical,
  };
  if (fightAtTurret(seat, fight, verdict)) return;
  if (hesitates(fight)) {
    if (hero.autoAttack.targetId !== null || hero.moveWaypoints.length > 0)
      world.applyUnitCommand(hero, { type: 'Stop' });
    return;
  }

  const isWindingUp = hero.autoAttack.phase === 'windup';
  if (isWindingUp && healthRatio(hero) > 0.25 && healthRatio(target) > 0.16) return;
  if (!isWindingUp && canMove(hero)) {
    const advice = planCombatPositioning(positioning, target, allies, visibleEnemies);
    if (advice && takePosition(seat, fight, advice)) return;
  }
  countGank(fight);
  if (tryCombo(fight)) return;
  if (tryOffensiveKillFlash(world, seat, hero, tier, takeover, target, allies, visibleEnemies)) return;
  if (!isFutileChase(fight)) issueAttackUnitIfNeeded(world, hero, target.id);
  else if (hero.autoAttack.targetId !== null) world.applyUnitCommand(hero, { type: 'Stop' });
}

// ---------------------------------------------------------------- at a turret

const STAND_OFF_MARGIN = 65;
/** An enemy who steps out of sight for a moment is still there, so the hero does not turn back to the turret. */
const STAND_OFF_SEC = 1;

/** Returns true if the hero must stay outside the turret's range; it has then already acted. */
function fightAtTurret(
  seat: BotSeat,
  fight: BotCombatContext,
  { decision, turret, escapePos }: TowerDiveDecision,
): boolean {
  const { world, hero, target } = fight;
  if (!turret || decision === 'no_tower' || decision === 'dive_commit') return false;
  const isFree = canMove(hero) && hero.autoAttack.phase !== 'windup';
  const reach = turretReach(turret, hero.radius);
  const distance = dist(hero.x, hero.y, turret.x, turret.y);
  if (decision === 'poke_outside_tower') {
    if (tryCombo(fight)) return true;
    if (distance > reach + 28 && isInAttackRange(hero, target)) {
      issueAttackUnitIfNeeded(world, hero, target.id);
    } else if (isFree) {
      const towards = normalize(target.x - turret.x, target.y - turret.y);
      const away = turretReachWithMargin(turret, hero.radius, STAND_OFF_MARGIN);
      standOff(world, hero);
      moveThrottled(world, seat, hero, turret.x + towards.x * away, turret.y + towards.y * away, true);
    }
    return true;
  }
  // Cancels a dive, or leaves the turret's range.
  if (distance > reach + 25 && isInAttackRange(hero, target)) {
    issueAttackUnitIfNeeded(world, hero, target.id);
  } else if (isFree && escapePos && distance <= reach + 40) {
    standOff(world, hero);
    moveThrottled(world, seat, hero, escapePos.x, escapePos.y, true, true);
  }
  return true;
}

function standOff({ timeSec }: BotWorld, hero: Unit): void {
  const memory = botMemory(hero);
  const until = timeSec + STAND_OFF_SEC;
  memory._turretEscapeUntil = Math.max(memory._turretEscapeUntil, until);
  memory._turretNoReenterUntil = Math.max(memory._turretNoReenterUntil, until);
}

// ---------------------------------------------------------------- position

const SOON_READY_SEC = 0.12;

/** Skills and attacks that are ready take priority over moving to a better position. */
function takePosition(seat: BotSeat, fight: BotCombatContext, advice: CombatPositioningAdvice): boolean {
  const { world, hero, target } = fight;
  const { action, x, y } = advice;
  if (action === 'hold') return true;
  if (action !== 'flank') {
    if (tryCombo(fight)) return true;
    if (hero.autoAttack.cooldownRemaining <= SOON_READY_SEC && isInAttackRange(hero, target)) {
      issueAttackUnitIfNeeded(world, hero, target.id);
      return true;
    }
  }
  moveThrottled(world, seat, hero, x, y, true);
  return true;
}

/** Counts a gank once for each hero who joins it. */
function countGank({ world, hero, target, tactical, telemetry }: BotCombatContext): void {
  const call = liveNote(tactical?.blackboard.gankCall, world.timeSec);
  const memory = botMemory(hero);
  if (!call || call.callerId === hero.id || call.targetHeroId !== target.id) return;
  if (memory._lastGankCallId === call.createdAt) return;
  memory._lastGankCallId = call.createdAt;
  telemetry?.incHero(hero.id, 'ganksParticipated');
}

// ---------------------------------------------------------------- the chase

/** After this time without a hit, the hero checks whether it can still catch its target. */
const PATIENCE_SEC = 2.2;
/** Targets with less health than this are chased for longer. */
const WEAK_HEALTH = 0.15;
const WEAK_PATIENCE_SEC = 4.5;
const OUT_OF_REACH = 120;
const LEAST_SPEED = 120;
const GAIN = 1.08;

/** Whether the target is fleeing and the hero cannot catch up. */
function isFutileChase(fight: BotCombatContext): boolean {
  const { world, hero, target } = fight;
  const patienceSec = healthRatio(target) < WEAK_HEALTH ? WEAK_PATIENCE_SEC : PATIENCE_SEC;
  if (!isBeginner(fight) && world.timeSec - hero.lastHeroDamageDealtAt < patienceSec) return false;
  if (isInAttackRange(hero, target, OUT_OF_REACH)) return false;
  const distance = dist(hero.x, hero.y, target.x, target.y);
  const { x, y, vx, vy } = target;
  const awaySpeed = (vx * (x - hero.x) + vy * (y - hero.y)) / distance;
  return awaySpeed > LEAST_SPEED && (isBeginner(fight) || hero.stats.ms < awaySpeed * GAIN);
}
