/** The refusal if another device has saved in the meantime. */
export const CONFLICT = 'VERSION_CONFLICT';

/** Sends one write with the expected revision and returns the server's reply. */
export type SaveOperation = (expectedRevision: number) => Promise<{ revision?: unknown }>;

/** Reads the stored save and returns its revision if it is the one that was sent. */
export type SaveReadBack = () => Promise<number | undefined>;

/**
 * Writes a cloud save. Writes are sent one after the other, each with the expected revision. After another
 * device has written, no further writes are possible until the save is read again with a new writer.
 */
export class SaveRevisionWriter {
  private tail: Promise<void> = Promise.resolve();
  private conflict: unknown;
  /** Set while it is unknown whether the last write arrived. */
  private unconfirmed: SaveReadBack | undefined;

  constructor(public revision: number) {
    if (!isRevision(revision)) throw new RangeError('无效的九州存档版本');
  }

  get blocked(): boolean {
    return this.conflict !== undefined;
  }

  /** Whether the last write has no reply yet, or has lost it. */
  get isUnsure(): boolean {
    return this.unconfirmed !== undefined;
  }

  /** Called when another device has taken over the save. */
  giveWay(): void {
    this.conflict ??= new Error(CONFLICT);
  }

  /**
   * With `readBack`, a write without a reply can be recognised later and is not mistaken for that of
   * another device.
   */
  write(operation: SaveOperation, readBack?: SaveReadBack): Promise<void> {
    return this.enqueue(async () => {
      await this.settle();
      this.unconfirmed = readBack;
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
    if (!this.unconfirmed || (await this.unconfirmed()) !== this.revision + 1) return;
    this.revision++;
    this.unconfirmed = undefined;
  }
}

function isRevision(value: unknown): value is number {
  return Number.isSafeInteger(value) && (value as number) >= 0;
}

function isVersionConflict(error: unknown): boolean {
  const { errorName, message } = (error ?? {}) as { errorName?: unknown; message?: unknown };
  return errorName === CONFLICT || message === CONFLICT;
}
