import { distSq } from '#core/kernel/geometry';
import type { Unit } from '#core/model/unit';
import type { MatchWorld } from '#core/world/match-world';

/** A hero that keeps walking for this long without moving this far is trapped by other units. */
const CAGED_AFTER_SEC = 0.35;
const ESCAPED_DIST = 22;
/** A hero that turns back twice within this time finds no way around the others. */
const TURNS_BACK_SEC = 1;
/** Ticks for which a trapped hero can walk through other units. */
const UNWEDGE_TICKS = 12;

/** Detects heroes trapped by other units; runs once per tick. */
export function trackHeroBodyblockCage(world: MatchWorld, hero: Unit, isPressing: boolean): void {
  const state = hero.customState;
  if (state._unwedgeTicks) {
    state._unwedgeTicks--;
    state._cageCheckAt = 0;
    return;
  }
  if (!isPressing) {
    if (state._cageCheckAt) state._cageCheckAt = 0;
    return;
  }
  const startedAt = state._cageCheckAt ?? 0;
  const fromX = state._cageCheckX ?? hero.x;
  const fromY = state._cageCheckY ?? hero.y;
  const hasMoved = startedAt === 0 || distSq(hero.x, hero.y, fromX, fromY) >= ESCAPED_DIST * ESCAPED_DIST;
  if (turnsBackAgain(state, world.timeSec) || (!hasMoved && world.timeSec - startedAt >= CAGED_AFTER_SEC)) {
    state._unwedgeTicks = UNWEDGE_TICKS;
    state._cageCheckAt = 0;
  } else if (hasMoved) {
    state._cageCheckAt = world.timeSec;
    state._cageCheckX = hero.x;
    state._cageCheckY = hero.y;
  }
}

/** Whether the hero walks to and fro in front of others, because neither side leads past them. */
function turnsBackAgain(state: Unit['customState'], now: number): boolean {
  const {
    _minionSteerLatX: x = 0,
    _minionSteerLatY: y = 0,
    _cageSideX: lastX = 0,
    _cageSideY: lastY = 0,
  } = state;
  state._cageSideX = x;
  state._cageSideY = y;
  if (x * lastX + y * lastY >= 0) return false;
  const isAgain = now - (state._turnedBackAt ?? Number.NEGATIVE_INFINITY) <= TURNS_BACK_SEC;
  state._turnedBackAt = now;
  return isAgain;
}
