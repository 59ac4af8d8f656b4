import { constants, setPriority } from 'node:os';
import { parentPort } from 'node:worker_threads';
import { verifyStageRun } from '#adventure/stage/run/run-verification';
import { checkDeviceMatch } from './device-match';

/** The results that this thread can check by replaying them. */
const CHECKS = { stage: verifyStageRun, match: checkDeviceMatch };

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
  try {
    const check = CHECKS[kind] as (...evidence: unknown[]) => unknown;
    tell({ id, verdict: await check(...evidence) });
  } catch (error) {
    tell({ id, fault: error });
  }
});
