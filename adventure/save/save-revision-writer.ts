import type { WorldRewardClaim } from '#shared/account-api/world';

/** The refusal if another device has saved in the meantime. */
export const CONFLICT = 'VERSION_CONFLICT';

/** Sends one write with the expected revision and returns the server's reply. */
export type SaveOperation = (expectedRevision: number) => Promise<{ revision?: unknown }>;

/**
 * A write that can be recognised later, so that one without a reply is not mistaken for that of another device.
 * What it has sent is also kept on the device, for the next visit.
 */
export interface SentWrite {
  /** The mark of a save. */
  mark?: string;
  claim?: WorldRewardClaim;
  /** Returns the revision of the stored save if it is the one that was sent. */
  readBack(): Promise<number | undefined>;
}

/**
 * Writes a cloud save. Writes are sent one after the other, each with the expected revision. After another
 * device has written, no further writes are possible until the save is read again with a new writer.
 */
export class SaveRevisionWriter {
  private tail: Promise<void> = Promise.resolve();
  private conflict: unknown;
  /** The last write, if it has no reply yet or has lost it. */
  unconfirmed: SentWrite | undefined;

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

  write(operation: SaveOperation, sent?: SentWrite): Promise<void> {
    return this.enqueue(async () => {
      await this.settle();
      this.unconfirmed = sent;
      const { revision } = await operation(this.revision);
      if (!isRevision(revision) || revision <= this.revision) throw new Error('未收到有效的存档版本');
      this.revision = revision;
      this.unconfirmed = undefined;
    });
  }

  /** Rejects if another device has written, which ends all writing here, or if that cannot be determined. */
  check(readRevision: () => Promise<number>): Promise<void> {
    return this.enqueue(async () => {
      const stored = await readRevision();
      if (stored > this.revision) await this.settle();
      if (stored > this.revision) throw new Error(CONFLICT);
    });
  }

  private enqueue(operation: () => Promise<void>): Promise<void> {
    const step = this.tail.then(async () => {
      if (this.blocked) throw this.conflict;
      try {
        await operation();
      } catch (error) {
        if (isVersionConflict(error)) this.conflict = error;
        throw error;
      }
    });
    this.tail = step.catch(() => undefined);
    return step;
  }

  /** Done only once for a write that has arrived, because a claim then also adds its reward. */
  private async settle(): Promise<void> {
    const stored = (await this.unconfirmed?.readBack()) ?? this.revision;
    // It has arrived, and trials were won on another device since. What comes next can only be added as a late save.
    if (stored > this.revision + 1) throw new Error(CONFLICT);
    if (stored !== this.revision + 1) return;
    this.revision++;
    this.unconfirmed = undefined;
  }
}

function isRevision(value: unknown): value is number {
  return Number.isSafeInteger(value) && (value as number) >= 0;
}

export function isVersionConflict(error: unknown): boolean {
  const { errorName, message } = (error ?? {}) as { errorName?: unknown; message?: unknown };
  return errorName === CONFLICT || message === CONFLICT;
}
