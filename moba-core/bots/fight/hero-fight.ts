/*
 * Runs one turn of a bot against an enemy hero as a chain of steps, where the first step that
 * takes over ends the turn. A turret verdict comes first, then an attack in progress, then
 * positioning, and only after these the combo, the kill flash and the plain attack. The steps
 * share one combat context built at the start. Changing their order changes the bot's priorities,
 * since a later step runs only when the earlier ones let it through.
 */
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
  // A verdict the caller has already reached is used as it is; otherwise it is worked out here.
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
  // Comes before the windup check, so that even a hero in the middle of an attack obeys the turret
  // verdict.
  if (fightAtTurret(seat, fight, verdict)) return;

  const isWindingUp = hero.autoAttack.phase === 'windup';
  // A new order could spoil the attack in progress. That risk is accepted when the hero is down to
  // 25% health or the target to 16%; positioning is skipped even then.
  if (isWindingUp && healthRatio(hero) > 0.25 && healthRatio(target) > 0.16) return;
  if (!isWindingUp && canMove(hero)) {
    const advice = planCombatPositioning(positioning, target, allies, visibleEnemies);
    // Once there is advice, takePosition ends the turn in every case, so the steps below run
    // without advice or when the hero cannot move.
    if (advice && takePosition(seat, fight, advice)) return;
  }
  // Has to come before the combo and the flash, which may end the turn.
  countGank(fight);
  if (tryCombo(fight)) return;
  if (tryOffensiveKillFlash(world, seat, hero, tier, takeover, target, allies, visibleEnemies)) return;
  issueAttackUnitIfNeeded(world, hero, target.id);
}

// ---------------------------------------------------------------- at a turret

const STAND_OFF_MARGIN = 65;

/** Returns true if the hero must stay outside the turret's range; it has then already acted. */
function fightAtTurret(
  seat: BotSeat,
  fight: BotCombatContext,
  { decision, turret, escapePos }: TowerDiveDecision,
): boolean {
  const { world, hero, target } = fight;
  if (!turret || decision === 'no_tower' || decision === 'dive_commit') return false;
  // A move order during the windup would cost the hero its attack.
  const isFree = canMove(hero) && hero.autoAttack.phase !== 'windup';
  const reach = turretReach(turret, hero.radius);
  const distance = dist(hero.x, hero.y, turret.x, turret.y);
  if (decision === 'poke_outside_tower') {
    if (tryCombo(fight)) return true;
    // The 28 units of slack keep a hero at the very edge of the turret's range from attacking
    // there.
    if (distance > reach + 28 && isInAttackRange(hero, target)) {
      issueAttackUnitIfNeeded(world, hero, target.id);
    } else if (isFree) {
      const towards = normalize(target.x - turret.x, target.y - turret.y);
      const away = turretReachWithMargin(turret, hero.radius, STAND_OFF_MARGIN);
      // The point lies on the line from the turret through the target, just outside the range, so
      // the hero waits on the target's side.
      moveThrottled(world, seat, hero, turret.x + towards.x * away, turret.y + towards.y * away, true);
    }
    // The turn ends even if nothing could be ordered; otherwise the normal fight would lead the
    // hero in.
    return true;
  }
  // Cancels a dive, or leaves the turret's range.
  if (distance > reach + 25 && isInAttackRange(hero, target)) {
    issueAttackUnitIfNeeded(world, hero, target.id);
  } else if (isFree && escapePos && distance <= reach + 40) {
    // With a reach of 800, a hero up to 840 units away walks to the escape point unless it could
    // attack from beyond 825. Farther out it stays where it is.
    moveThrottled(world, seat, hero, escapePos.x, escapePos.y, true, true);
  }
  return true;
}

// ---------------------------------------------------------------- position

const SOON_READY_SEC = 0.12;

/** Skills and attacks that are ready take priority over moving to a better position. */
function takePosition(seat: BotSeat, fight: BotCombatContext, advice: CombatPositioningAdvice): boolean {
  const { world, hero, target } = fight;
  const { action, x, y } = advice;
  // Holding gives no order at all and still ends the turn.
  if (action === 'hold') return true;
  // A flanking hero goes straight on its detour, without stopping for skills or attacks.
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
  // The caller is not counted as a participant in its own gank, nor is a hero who fights someone
  // other than the called target.
  if (!call || call.callerId === hero.id || call.targetHeroId !== target.id) return;
  // The time of creation identifies the call, so further turns in the same gank add nothing.
  if (memory._lastGankCallId === call.createdAt) return;
  memory._lastGankCallId = call.createdAt;
  telemetry?.incHero(hero.id, 'ganksParticipated');
}
