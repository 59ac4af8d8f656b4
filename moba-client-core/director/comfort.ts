/*
 * Reduces motion in a pose, measures how restless a series of poses is, and samples the director's
 * decisions. The three parts do not call each other. `ComfortMeter` compares each pose with the
 * one noted before it, so poses must arrive in playing order, while the diagnostic samples live in
 * an array that the caller owns and passes in.
 */
import type { DirectorPose } from '#client/camera/camera-poses';
import type { DirectorCandidate } from '#client/director/director-records';
import type { DirectorState } from '#client/director/director-state';
import { effectiveScore } from '#client/director/shot-choice';

/** For viewers who prefer less motion. */
export function calmed(pose: DirectorPose): DirectorPose {
  // Returns a new pose and leaves the given one unchanged. The yaw limit is never raised: 0.45
  // becomes 0.3, 0.2 stays, and a missing one becomes 0.3.
  return {
    ...pose,
    rollDeg: 0,
    steadicamFloatAmpM: 0,
    broadcastShake: undefined,
    craneLiftScale: 0.35 * (pose.craneLiftScale ?? 0),
    arcBendScale: 0.35 * (pose.arcBendScale ?? 0),
    maxYawRateRad: Math.min(pose.maxYawRateRad ?? 0.35, 0.3),
  };
}

export interface ComfortMetrics {
  durationSec: number;
  labelChanges: number;
  focusSwitches: number;
  hardCuts: number;
  totalPanCoreUnits: number;
  maxYawVelRadPerSec: number;
  zoomReversals: number;
}

/**
 * Changes of distance below this between two noted poses neither count as a reversal nor change
 * the remembered direction.
 */
const LEAST_ZOOM_M = 1.5;

/** Counts camera movements that could be uncomfortable to watch. */
export class ComfortMeter {
  private readonly counts = {
    labelChanges: 0,
    focusSwitches: 0,
    hardCuts: 0,
    totalPanCoreUnits: 0,
    maxYawVelRadPerSec: 0,
    zoomReversals: 0,
  };
  /**
   * Null until the first pose is noted; `read` then reports a duration of 0.
   */
  private startSec: number | null = null;
  private lastSec = 0;
  private label = '';
  private focusHeroId: number | null = null;
  private pose: DirectorPose | null = null;
  /**
   * The sign of the last zoom that was large enough, or 0 before there was one.
   */
  private zoomDir = 0;
  private cutId = 0;

  note(
    pose: DirectorPose,
    dtSec: number,
    { playheadSec, lastReason: [label], lastFocusHeroId }: DirectorState,
  ): void {
    const { counts, pose: before } = this;
    this.startSec ??= playheadSec;
    // Jumping back in the playback does not shorten the measured time.
    this.lastSec = Math.max(this.lastSec, playheadSec);
    if (before) {
      if (label !== this.label) counts.labelChanges++;
      // Only a direct change from one hero to another counts. Going from hero 3 to none and then
      // to hero 5 adds nothing, because the null is remembered in between.
      if (lastFocusHeroId !== null && this.focusHeroId !== null && lastFocusHeroId !== this.focusHeroId)
        counts.focusSwitches++;
      // Several poses may carry the same cut, so its id decides whether it is new. The jump of a
      // new cut is left out of the panned distance.
      if (pose.transitionHint === 'cut' && pose.cutTransitionId !== this.cutId) counts.hardCuts++;
      else counts.totalPanCoreUnits += Math.hypot(pose.focusX - before.focusX, pose.focusY - before.focusY);
      // Very short steps count as no turn, which avoids dividing by zero.
      const yawVel = dtSec > 0.001 ? Math.abs(pose.yawRad - before.yawRad) / dtSec : 0;
      counts.maxYawVelRadPerSec = Math.max(counts.maxYawVelRadPerSec, yawVel);
      const zoom = pose.distanceM - before.distanceM;
      if (Math.abs(zoom) >= LEAST_ZOOM_M) {
        // Going from 20 to 22 m and then to 20.2 m counts once, as the signs differ. The first
        // large zoom is multiplied by 0 and never counts.
        if (zoom * this.zoomDir < 0) counts.zoomReversals++;
        this.zoomDir = Math.sign(zoom);
      }
    }
    this.label = label;
    this.focusHeroId = lastFocusHeroId;
    // The pose is kept by reference, so the caller must not change it afterwards, or the next
    // comparison would be wrong.
    this.pose = pose;
    // A pose without a cut id keeps the last known one.
    this.cutId = pose.cutTransitionId || this.cutId;
  }

  /**
   * Can be called at any time, as it resets nothing. The rounded values must come after the spread
   * to replace the raw ones.
   */
  read(): ComfortMetrics {
    const { counts } = this;
    return {
      ...counts,
      durationSec: rounded(this.lastSec - (this.startSec ?? 0), 3),
      totalPanCoreUnits: Math.round(counts.totalPanCoreUnits),
      maxYawVelRadPerSec: rounded(counts.maxYawVelRadPerSec, 4),
    };
  }
}

export interface DirectorDiagnosticSample {
  timeSec: number;
  epoch: number;
  activeId: string | null;
  activeTier: number;
  focusX: number;
  focusY: number;
  holdReason: string;
  topCandidates: (Pick<
    DirectorCandidate,
    'id' | 'priorityTier' | 'score' | 'x' | 'y' | 'heatLevel' | 'reasonZh' | 'focusHeroId'
  > & { effectiveScore: number })[];
}

/**
 * At least 0.095 seconds between samples and 600 of them cover about 57 seconds or more.
 */
const DIAGNOSTICS = { everySec: 0.095, most: 600 };

/** Keeps the director's decisions of the last minute, for developers who tune it. */
export function recordDiagnosticSample(
  samples: DirectorDiagnosticSample[],
  state: DirectorState,
  {
    epoch,
    holdReason,
    candidates,
  }: { epoch: number; holdReason: string; candidates: readonly DirectorCandidate[] },
): void {
  const { playheadSec, activeCandidate: active, focus } = state;
  // With no samples yet the difference is infinite, so the first one is taken at once.
  if (playheadSec - (samples.at(-1)?.timeSec ?? -Infinity) < DIAGNOSTICS.everySec) return;
  // `toSorted` leaves the caller's list as it is. The tier comes before the raw score: tier 2 with
  // score 1 ranks above tier 1 with score 90. The effective score is recorded but does not affect
  // the ranking.
  const top = candidates.toSorted((a, b) => b.priorityTier - a.priorityTier || b.score - a.score).slice(0, 3);
  samples.push({
    timeSec: rounded(playheadSec, 3),
    epoch,
    activeId: active?.id ?? null,
    activeTier: active?.priorityTier ?? 0,
    focusX: Math.round(focus.x),
    focusY: Math.round(focus.y),
    holdReason,
    topCandidates: top.map((candidate) => {
      const { id, priorityTier, score, x, y, heatLevel, reasonZh, focusHeroId } = candidate;
      const scores = {
        score: rounded(score, 2),
        effectiveScore: rounded(effectiveScore(state, candidate), 2),
      };
      return {
        id,
        priorityTier,
        ...scores,
        x: Math.round(x),
        y: Math.round(y),
        heatLevel,
        reasonZh,
        focusHeroId,
      };
    }),
  });
  // Each call adds at most one sample, so removing the oldest one is enough to keep the limit.
  if (samples.length > DIAGNOSTICS.most) samples.shift();
}

function rounded(value: number, decimals: number): number {
  return Number(value.toFixed(decimals));
}
