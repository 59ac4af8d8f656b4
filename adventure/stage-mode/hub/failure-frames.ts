import { createRunFromTicket, type StageTicket } from '#adventure/stage/run/run-from-ticket';
import type { StageSnapshot } from '#adventure/stage/run/run-snapshot';
import { replayTrace } from '#adventure/stage/run/run-verification';
import type { RunOutcome } from '#adventure/stage-mode/hub/stage-hub';

/** Maximum working time without a break, so that the page remains responsive. */
const SLICE_MS = 8;

/** Replays the run up to its first failure and returns the frames around it. Never rejects. */
export async function cutFailureFrames(
  ticket: StageTicket,
  { report, trace }: RunOutcome,
  isWanted: () => boolean,
): Promise<StageSnapshot[]> {
  const frames: StageSnapshot[] = [];
  const failure = report.firstFailure;
  if (!failure || trace.length === 0) return frames;
  try {
    const run = createRunFromTicket(ticket);
    let sliceEnd = 0;
    for (const tick of replayTrace(run, trace)) {
      if (tick > failure.replayEndTick || !isWanted()) break;
      run.drainCombatEvents();
      if (tick >= failure.replayStartTick) frames.push(run.getSnapshot());
      if (performance.now() < sliceEnd) continue;
      await new Promise((resume) => setTimeout(resume));
      sliceEnd = performance.now() + SLICE_MS;
    }
  } catch {
    // The frames found so far are still useful.
  }
  return frames;
}
