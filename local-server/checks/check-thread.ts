import { constants, setPriority } from 'node:os';
import { setImmediate as nextTurn } from 'node:timers/promises';
import { parentPort } from 'node:worker_threads';
import { verifyStageRun } from '#adventure/stage/run/run-verification';
import { checkDeviceMatch } from './device-match';

/** The results that this thread can check by replaying them. */
const CHECKS = { stage: checkStageRun, match: checkDeviceMatch };

export type Checks = typeof CHECKS;
export type CheckKind = keyof Checks;
export type Verdict<Kind extends CheckKind> = Awaited<ReturnType<Checks[Kind]>>;

export interface CheckRequest<Kind extends CheckKind = CheckKind> {
  id: number;
  kind: Kind;
  evidence: Parameters<Checks[Kind]>;
}

export type CheckReply = { id: number; verdict: unknown } | { id: number; fault: unknown };

// Running matches have priority. On other systems, a priority applies to the whole process.
if (process.platform === 'linux') setPriority(constants.priority.PRIORITY_LOW);

parentPort?.on('message', async ({ id, kind, evidence }: CheckRequest) => {
  const tell = (reply: CheckReply) => parentPort?.postMessage(reply);
  // Many short checks could otherwise follow each other while a long one pauses.
  await nextTurn();
  try {
    const check = CHECKS[kind] as (...evidence: unknown[]) => unknown;
    tell({ id, verdict: await check(...evidence) });
  } catch (error) {
    tell({ id, fault: error });
  }
});

/**
 * Replays the run. Returns nothing if the result differs from the reported one. A server of the last release, which
 * loads this file if it runs on after an update of its sources, only pays if the verdict says `ok`.
 */
function checkStageRun(...run: Parameters<typeof verifyStageRun>) {
  const verdict = verifyStageRun(...run);
  return verdict.ok ? verdict : undefined;
}
