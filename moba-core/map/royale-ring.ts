/*
 * Closes a ring in phases, each of which waits and then shrinks in a straight line to a smaller
 * radius. A zone is created once and then advanced by steps that change it in place, while a
 * forecast of a later radius only reads it. Both get the radius from the same helper, so they
 * agree apart from the time lost between phases.
 */
import { dist } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import type { RoyalePhase, RoyaleZone } from '#core/model/map-layout';

/**
 * Each phase must start at the radius where the one before ended, or the ring would jump.
 */
export const ROYALE_PHASES: readonly [RoyalePhase, ...RoyalePhase[]] = [
  { phase: 1, startRadius: 11000, endRadius: 7200, waitSec: 75, shrinkSec: 60, dpsMaxHpPct: 0.015 },
  { phase: 2, startRadius: 7200, endRadius: 4400, waitSec: 65, shrinkSec: 55, dpsMaxHpPct: 0.03 },
  { phase: 3, startRadius: 4400, endRadius: 2400, waitSec: 55, shrinkSec: 50, dpsMaxHpPct: 0.05 },
  { phase: 4, startRadius: 2400, endRadius: 1000, waitSec: 50, shrinkSec: 45, dpsMaxHpPct: 0.08 },
  { phase: 5, startRadius: 1000, endRadius: 350, waitSec: 45, shrinkSec: 40, dpsMaxHpPct: 0.12 },
  { phase: 6, startRadius: 350, endRadius: 0, waitSec: 35, shrinkSec: 45, dpsMaxHpPct: 0.18 },
];

/** In the last phase, dead heroes no longer respawn. */
export const LAST_STAND_PHASE_INDEX = ROYALE_PHASES.length - 1;
/**
 * The first five phases last 135 + 120 + 105 + 95 + 85 = 540 seconds.
 */
export const LAST_STAND_FROM_SEC = ROYALE_PHASES.slice(0, LAST_STAND_PHASE_INDEX).reduce(
  (sum, { waitSec, shrinkSec }) => sum + waitSec + shrinkSec,
  0,
);

export function createRoyaleZone(centerX: number, centerY: number): RoyaleZone {
  const [first] = ROYALE_PHASES;
  return {
    centerX,
    centerY,
    currentRadius: first.startRadius,
    phaseIndex: 0,
    phaseElapsed: 0,
    shrinking: false,
    dpsMaxHpPct: first.dpsMaxHpPct,
  };
}

/**
 * Advances the ring in place. One call ends at most one phase and ignores excess time; the last phase never
 * ends.
 */
export function stepRoyaleZone(zone: RoyaleZone, dt: number): void {
  const lastIndex = ROYALE_PHASES.length - 1;
  const phase = ROYALE_PHASES[Math.min(zone.phaseIndex, lastIndex)] ?? ROYALE_PHASES[0];
  // Set before the phase can advance below, so the damage changes one step after the index does.
  zone.dpsMaxHpPct = phase.dpsMaxHpPct;
  zone.phaseElapsed += dt;

  const shrunkSec = zone.phaseElapsed - phase.waitSec;
  zone.shrinking = shrunkSec >= 0 && shrunkSec < phase.shrinkSec;
  zone.currentRadius = radiusAt(phase, zone.phaseElapsed);
  if (shrunkSec >= phase.shrinkSec && zone.phaseIndex < lastIndex) {
    zone.phaseIndex++;
    // The excess is dropped, not carried over, so the ring lags by less than one step per phase.
    zone.phaseElapsed = 0;
  }
}

/** The ring's radius after this many more seconds. */
export function ringRadiusIn({ phaseIndex, phaseElapsed }: RoyaleZone, seconds: number): number {
  let elapsed = phaseElapsed + seconds;
  for (let i = phaseIndex; i < ROYALE_PHASES.length; i++) {
    const phase = ROYALE_PHASES[i]!;
    const length = phase.waitSec + phase.shrinkSec;
    if (elapsed < length) return radiusAt(phase, elapsed);
    // Here the excess is carried into the next phase.
    elapsed -= length;
  }
  return 0;
}

/** Moves a place to at most this distance from the ring's centre, on the same side of it. */
export function pullTowardsCentre({ centerX, centerY }: RoyaleZone, place: Vec2, radius: number): void {
  const distance = dist(centerX, centerY, place.x, place.y);
  // This also keeps the centre itself, with distance 0, away from the division.
  if (distance <= radius) return;
  place.x = centerX + ((place.x - centerX) * radius) / distance;
  place.y = centerY + ((place.y - centerY) * radius) / distance;
}

function radiusAt({ startRadius, endRadius, waitSec, shrinkSec }: RoyalePhase, elapsed: number): number {
  const shrunkSec = elapsed - waitSec;
  if (shrunkSec < 0) return startRadius;
  if (shrunkSec >= shrinkSec) return endRadius;
  // In phase 1 at 105 seconds: 11000 + (-3800 * 30) / 60 = 9100.
  return startRadius + ((endRadius - startRadius) * shrunkSec) / shrinkSec;
}
