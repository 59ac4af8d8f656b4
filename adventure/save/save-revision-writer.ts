import type { WorldRewardClaim } from '#shared/account-api/world';

/** The refusal if another device has saved in the meantime. */
export const CONFLICT = 'VERSION_CONFLICT';

/** Sends one write with the expected revision and returns the server's reply. */
export type SaveOperation = (expectedRevision: number) => Promise<{ revision?: unknown }>;

/**
 * A claim that may have been granted without a reply. That is clarified before anything else is written. The device also
 * keeps it, for the next visit.
 */
export interface SentClaim {
  claim?: WorldRewardClaim;
  /** Returns the new revision if it was granted. */
  settle(): Promise<number | undefined>;
}

/**
 * Writes a cloud save. Writes are sent one after the other, each with the expected revision. After another
 * device has written, no further writes are possible until the save is read again with a new writer.
 */
export class SaveRevisionWriter {
  private tail: Promise<void> = Promise.resolve();
  private conflict: unknown;
  /** The last claim, if it has no reply yet or has lost it. */
  unconfirmed: SentClaim | undefined;
  /** Whether the last save had no reply. Only another save can follow then, because claims name the stored revision. */
  private isInDoubt = false;

  constructor(public revision: number) {
    if (!isRevision(revision)) throw new RangeError('无效的九州存档版本');
  }

  get blocked(): boolean {
    return this.conflict !== undefined;
  }

  /** Called when another device has taken over the save. */
  giveWay(): void {
    this.conflict ??= new Error(CONFLICT);
  }

  write(operation: SaveOperation, sent?: SentClaim): Promise<void> {
    const step = this.tail.then(async () => {
      if (this.blocked) throw this.conflict;
      try {
        if (sent && this.isInDoubt) throw new Error('存档未确认，请稍后重试');
        this.revision = (await this.unconfirmed?.settle()) ?? this.revision;
        this.unconfirmed = sent;
        this.isInDoubt = !sent;
        const { revision } = await operation(this.revision);
        if (!isRevision(revision) || revision <= this.revision) throw new Error('未收到有效的存档版本');
        this.revision = revision;
        this.unconfirmed = undefined;
        this.isInDoubt = false;
      } catch (error) {
        if (isVersionConflict(error)) this.conflict = error;
        throw error;
      }
    });
    this.tail = step.catch(() => undefined);
    return step;
  }
}

function isRevision(value: unknown): value is number {
  return Number.isSafeInteger(value) && (value as number) >= 0;
}

export function isVersionConflict(error: unknown): boolean {
  const { errorName, message } = (error ?? {}) as { errorName?: unknown; message?: unknown };
  return errorName === CONFLICT || message === CONFLICT;
}
