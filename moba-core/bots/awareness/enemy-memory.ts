import type {
  EnemyCooldownWatch,
  EnemyJukeHabit,
  TeamBlackboard,
} from '#core/bots/awareness/team-blackboard';
import type { ObservedCastKind } from '#core/model/systems';

/** A shot at an enemy hero whose dodge is still to be judged. */
export interface JukeProbe {
  targetId: number;
  firedAt: number;
  /** Unit direction of the shot. */
  dirX: number;
  dirY: number;
  /** Where the target stood when the shot left. */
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

/** A ready time only ever grows. */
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

/** 0 when the spell is ready or was never seen. */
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

/** What is left of the habit after the time since it was last seen. */
export function fadedJukeBias(habit: EnemyJukeHabit | undefined, nowSec: number): JukeBias | null {
  if (!habit || habit.samples < 1) return null;
  const age = nowSec - habit.lastUpdatedAt;
  if (age > HABIT_LIFE_SEC) return null;
  return {
    sideBias: habit.sideBias * Math.max(LEAST_TRUST, 1 - age / HABIT_FADE_SEC),
    samples: habit.samples,
  };
}
