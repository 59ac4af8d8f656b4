import type { DirectorCandidate } from '#client/director/director-records';
import { bestOf, type DirectorState, MAJOR_MOVE, SCENE_REACH } from '#client/director/director-state';
import { isWithin } from '#core/kernel/geometry';

/** Minimum time on a shot before one of a higher tier may replace it, by tier. */
const YIELD_SEC = [Infinity, 8.5, 8.5, 2.5, 1.5];
/** A shot of the same tier must be better by this factor, and wait this long. Fights wait less. */
const RIVAL = { better: 1.3, urgentSec: 3.5, quietSec: 8.5 };
/** How long a shot is kept after its subject has disappeared. */
const LINGER_SEC = 0.8;
/** Whoever dies in the picture is seen to fall before the camera leaves. */
const FALL_SEC = 0.8;
/** Recently shown positions count less, unless somebody is about to die there. */
const RETURN = { withinSec: 10, share: 0.7 };

export interface ShotChoice {
  shot: DirectorCandidate | null;
  /** The reason for the decision, for the diagnostics. */
  holdReason: 'locked' | 'first' | 'best' | 'held' | 'lingering' | 'lost' | 'higher_tier' | 'better';
}

export function effectiveScore(state: DirectorState, candidate: DirectorCandidate): number {
  const isReturn =
    candidate.priorityTier < 4 &&
    !isWithin(candidate, state.focus, MAJOR_MOVE) &&
    state.isRecentShotOrigin(candidate, RETURN.withinSec);
  return candidate.score * (isReturn ? RETURN.share : 1);
}

/** Keeps the current shot until something clearly more important has waited long enough. */
export function chooseShot(
  state: DirectorState,
  candidates: readonly DirectorCandidate[],
  locked: DirectorCandidate | undefined,
): ShotChoice {
  const { activeCandidate: active, playheadSec } = state;
  const rank = (candidate: DirectorCandidate) =>
    1000 * candidate.priorityTier + effectiveScore(state, candidate);
  const best = bestOf(candidates, rank) ?? null;
  // A death elsewhere takes priority over a remark, but not over the commentary's planned shots.
  const isRemark = locked !== undefined && locked.priorityTier < 4 && !state.storyLock?.storyboardOwned;
  if (locked && !(isRemark && best?.priorityTier === 4)) return { shot: locked, holdReason: 'locked' };
  if (!active || !best) return { shot: best ?? active, holdReason: 'first' };

  const sequels = candidates.filter((other) => other.id === active.id || isWithin(other, active, MAJOR_MOVE));
  const sequel = bestOf(sequels, (other) => rank(other) + (other.id === active.id ? 0.3 * other.score : 0));
  state.missingSinceSec = sequel ? null : (state.missingSinceSec ?? playheadSec);
  if (isFallShown(state)) return { shot: sequel ?? active, holdReason: 'held' };
  if (!sequel) {
    const isLingering = playheadSec - state.missingSinceSec! < LINGER_SEC && best.priorityTier < 4;
    return isLingering ? { shot: active, holdReason: 'lingering' } : { shot: best, holdReason: 'lost' };
  }
  if (sequels.includes(best)) return { shot: sequel, holdReason: 'best' };

  const ageSec = playheadSec - state.activeSinceSec;
  const isBetter = effectiveScore(state, best) > RIVAL.better * sequel.score;
  if (isBetter && best.priorityTier > sequel.priorityTier && ageSec >= YIELD_SEC[best.priorityTier]!) {
    return { shot: best, holdReason: 'higher_tier' };
  }
  const hasWaited = ageSec >= (best.priorityTier >= 3 ? RIVAL.urgentSec : RIVAL.quietSec);
  return isBetter && hasWaited ? { shot: best, holdReason: 'better' } : { shot: sequel, holdReason: 'held' };
}

function isFallShown({ lastFall, playheadSec, focus }: DirectorState): boolean {
  return (
    lastFall !== null && playheadSec - lastFall.timeSec < FALL_SEC && isWithin(lastFall, focus, SCENE_REACH)
  );
}
