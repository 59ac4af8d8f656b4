import { TIME_SLACK } from '#adventure/common/run-arithmetic';
import { decodeStageInput, isStageInputTrace, type StageInputTrace } from '#adventure/stage/run/input-trace';
import { createRunFromTicket, type StageTicket } from '#adventure/stage/run/run-from-ticket';
import type { StageRunResult } from '#adventure/stage/run/run-result';
import type { StageRun } from '#adventure/stage/run/stage-run';

/** The result of a run as reported by a client. It is not trusted. */
export interface StageClaim
  extends Pick<StageRunResult, 'victory' | 'stars' | 'elapsedSec' | 'verificationHash'> {
  trace: unknown;
}

export type StageRefusal = 'malformed_trace' | 'unfinished_run' | 'hash_mismatch' | 'result_mismatch';

/** `result` is that of the server's replay and determines the rewards. */
export type StageVerdict = { ok: true; result: StageRunResult } | { ok: false; reason: StageRefusal };

/** Clients report no shorter time. */
export const LEAST_ELAPSED_SEC = 0.5;

/**
 * Replays the ticket with the claimed input. The stage's time limit also limits the work, however long the
 * input is.
 */
export function verifyStageRun(ticket: StageTicket, claim: StageClaim): StageVerdict {
  if (!isStageInputTrace(claim.trace)) return { ok: false, reason: 'malformed_trace' };
  const run = createRunFromTicket(ticket);
  for (const _tick of replayTrace(run, claim.trace));
  const { result } = run;
  if (!result) return { ok: false, reason: 'unfinished_run' };
  if (claim.verificationHash !== result.verificationHash) return { ok: false, reason: 'hash_mismatch' };
  const reported = ({ elapsedSec }: Pick<StageClaim, 'elapsedSec'>) =>
    Math.max(LEAST_ELAPSED_SEC, elapsedSec);
  const isSameTime = Math.abs(reported(claim) - reported(result)) <= TIME_SLACK;
  const holds = isSameTime && claim.victory === result.victory && claim.stars === result.stars;
  return holds ? { ok: true, result } : { ok: false, reason: 'result_mismatch' };
}

/**
 * Replays a run with recorded input until either ends. Yields after each tick, so that a page can pause in
 * between.
 */
export function* replayTrace(run: StageRun, trace: Readonly<StageInputTrace>): Generator<number, void> {
  for (const record of trace) {
    const input = decodeStageInput(record);
    for (let held = 0; held < record[0]; held++) {
      if (run.finished) return;
      run.step(input);
      yield run.tickCount;
    }
  }
}
