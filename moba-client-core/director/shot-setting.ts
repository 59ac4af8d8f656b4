import type { DirectorCandidate, PitType } from '#client/director/director-records';
import type { DirectorState } from '#client/director/director-state';
import { localBeat } from '#client/director/event-intake';
import { velocityOf } from '#client/director/hero-watch';
import { clamp, clamp01, distanceBetween, isWithin } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';

/** The data of a shot that all styles use to compose it. */
export interface ShotSetting {
  state: DirectorState;
  shot: DirectorCandidate;
  /** Empty in an instant replay, which shows only one hero. */
  heroPoints: readonly Vec2[];
  spread: number;
  baseDistanceM: number;
  crowd: number;
  /** Metres and degrees by which the view is widened for many heroes. */
  crowdZoom: number;
  crowdFov: number;
  /** From 0 to 1: how far to zoom in on a kill or ultimate, and out after a kill. */
  push: number;
  pullback: number;
  isClimax: boolean;
  isUltFocus: boolean;
  pit: PitType | undefined;
  focusVelX: number;
  focusVelY: number;
}

/** How closely a shot follows the speed of its hero. */
const PACE = { calm: 0.92, skirmish: 0.65, teamfight: 0, objective: 0 };
const PULLBACK_SEC = 2.2;

export function settingOf(state: DirectorState, shot: DirectorCandidate): ShotSetting {
  const { spanX = 0, spanY = 0, isHighlightReplay, hasLaneOpponent } = shot;
  const heroPoints = isHighlightReplay ? [] : state.lastAliveHeroes;
  const spread = Math.max(shot.spread, 0.54 * spanX, 0.88 * spanY);
  let crowd = 0;
  let farthest = spread;
  for (const point of heroPoints) {
    if (!isWithin(point, shot, 2200)) continue;
    crowd++;
    farthest = Math.max(farthest, distanceBetween(point, shot));
  }
  const lift = crowd >= 3 ? clamp(1.8 + 0.95 * (crowd - 2), 1.8, 4.4) : 1.4;
  const hasCompany = !isHighlightReplay && (crowd >= 2 || hasLaneOpponent);
  const crowdZoom = hasCompany ? Math.min(5.6, lift + clamp((farthest - 420) / 480, 0, 2.2)) : 0;
  const { pushRemain, isMajorClimax, isUlt, postClimaxAge: age } = localBeat(state, shot);
  const { vx, vy } = velocityOf(state, shot.focusHeroId);
  return {
    state,
    shot,
    heroPoints,
    spread,
    baseDistanceM: clamp(19.6 + spread / 100, 19.6, 33.5),
    crowd,
    crowdZoom,
    crowdFov: Math.min(3.2, 0.58 * crowdZoom),
    push: pushRemain,
    pullback: age > 0 && age < PULLBACK_SEC ? Math.sin((age / PULLBACK_SEC) * Math.PI) : 0,
    isClimax: isMajorClimax,
    isUltFocus: isUlt && !isHighlightReplay,
    pit: shot.pitType ?? state.pits.find((pit) => isWithin(pit, shot, 1300))?.type,
    focusVelX: vx * PACE[shot.heatLevel],
    focusVelY: vy * PACE[shot.heatLevel],
  };
}

/**
 * In a chase, the view leaves space in front of the running hero, up to `mostM` along the width of the
 * screen.
 */
export function chaseLead({ state, shot }: ShotSetting, yawRad: number, mostM: number): number {
  if (shot.fightPhase !== 'chase') return 0;
  const { vx, vy } = velocityOf(state, shot.focusHeroId);
  const speed = Math.hypot(vx, vy);
  const along = (vx * Math.cos(yawRad) + vy * Math.sin(yawRad)) / Math.max(220, speed);
  return along * mostM * clamp01((speed - 75) / 220);
}
