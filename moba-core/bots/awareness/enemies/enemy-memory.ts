import type { TacticalMap } from '#core/bots/awareness/team/tactical-map';
import type {
  EnemyCooldownWatch,
  EnemyJukeHabit,
  TeamBlackboard,
} from '#core/bots/awareness/team/team-blackboard';
import type { ObservedCastKind } from '#core/model/systems';
import type { World } from '#core/model/world-api';

/** A skill used on an enemy hero, whose reaction is still to be evaluated. */
export interface JukeProbe {
  targetId: number;
  firedAt: number;
  /** Unit direction of the shot. */
  dirX: number;
  dirY: number;
  /** Where the target stood when the skill was used. */
  startX: number;
  startY: number;
}

export interface JukeBias {
  sideBias: number;
  samples: number;
}

const READY_FIELD: Readonly<Record<ObservedCastKind, keyof EnemyCooldownWatch>> = {
  flash: 'flashReadyAt',
  ult: 'ultReadyAt',
  cc: 'keyCcReadyAt',
  tp: 'tpReadyAt',
  stasis: 'stasisReadyAt',
};

/** The time at which a spell is ready is never moved to an earlier one. */
export function recordObservedEnemyCast(
  { enemyCooldowns }: TeamBlackboard,
  enemyId: number,
  kind: ObservedCastKind,
  readyAt: number,
): void {
  let watch = enemyCooldowns.get(enemyId);
  if (!watch) {
    watch = { flashReadyAt: 0, ultReadyAt: 0, keyCcReadyAt: 0, tpReadyAt: 0, stasisReadyAt: 0 };
    enemyCooldowns.set(enemyId, watch);
  }
  const field = READY_FIELD[kind];
  watch[field] = Math.max(watch[field], readyAt);
}

/** 0 if the spell is ready or was never seen. */
export function remainingCooldown(
  { enemyCooldowns }: TeamBlackboard,
  enemyId: number,
  kind: ObservedCastKind,
  nowSec: number,
): number {
  const readyAt = enemyCooldowns.get(enemyId)?.[READY_FIELD[kind]] ?? 0;
  return Math.max(0, readyAt - nowSec);
}

const HABIT_LIFE_SEC = 90;
const HABIT_FADE_SEC = 140;
const LEAST_TRUST = 0.35;

/** The habit's strength, which decreases with the time since it was last observed. */
export function fadedJukeBias(habit: EnemyJukeHabit | undefined, nowSec: number): JukeBias | null {
  if (!habit || habit.samples < 1) return null;
  const age = nowSec - habit.lastUpdatedAt;
  if (age > HABIT_LIFE_SEC) return null;
  return {
    sideBias: habit.sideBias * Math.max(LEAST_TRUST, 1 - age / HABIT_FADE_SEC),
    samples: habit.samples,
  };
}

/** Dodging is evaluated within this period; later the target may have turned for other reasons. */
const DODGE_SEC = { from: 0.35, to: 1.2 };
const SIDESTEP = 45;
const LEARNING_RATE = 0.35;

/** Evaluates recent skills: to which side did each target move? */
export function learnJukeHabits(map: TacticalMap, world: World): void {
  const { pendingJukeProbes, team } = map;
  let pending = 0;
  for (const probe of pendingJukeProbes) {
    const age = world.timeSec - probe.firedAt;
    if (age < DODGE_SEC.from) {
      pendingJukeProbes[pending++] = probe;
      continue;
    }
    const target = world.getUnit(probe.targetId);
    if (age > DODGE_SEC.to || !target?.alive || !world.isUnitVisibleToTeam(team, target)) continue;
    const left = (target.y - probe.startY) * probe.dirX - (target.x - probe.startX) * probe.dirY;
    const side = Math.abs(left) < SIDESTEP ? 0 : Math.sign(left);
    noteDodge(map.blackboard, target.id, side, world.timeSec);
  }
  pendingJukeProbes.length = pending;
}

function noteDodge({ enemyJukeHabits }: TeamBlackboard, enemyId: number, side: number, now: number): void {
  const habit = enemyJukeHabits.get(enemyId);
  if (!habit) {
    enemyJukeHabits.set(enemyId, { sideBias: side, samples: 1, lastUpdatedAt: now });
    return;
  }
  habit.sideBias += (side - habit.sideBias) * LEARNING_RATE;
  habit.samples++;
  habit.lastUpdatedAt = now;
}

/** A trap seen once remains known until it disappears. */
export function refreshKnownTraps(
  { team, enemyTraps, seenTrapIds, blackboard }: TacticalMap,
  world: World,
): void {
  const known = blackboard.revealedEnemyTraps;
  known.length = 0;
  if (enemyTraps.length === 0) seenTrapIds.clear();
  for (const trap of enemyTraps) {
    if (world.isUnitVisibleToTeam(team, trap)) seenTrapIds.add(trap.id);
    if (seenTrapIds.has(trap.id)) known.push({ x: trap.x, y: trap.y });
  }
}
