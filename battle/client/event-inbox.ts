import { decodeEventBlock } from '#shared/wire/event-codec';
import type { WireEventRecord } from '#shared/wire/event-record';

/** Filters repeated events, which senders include in case one was lost. */
export class EventInbox {
  /** Highest number seen; 0 before the first event. */
  lastSeq = 0;

  /** The records of an event block that were not seen before, in order. */
  apply(eventBytes: Uint8Array): { fresh: WireEventRecord[] } {
    const records = decodeEventBlock(eventBytes);
    const { lastSeq } = this;
    for (const { eventSeq } of records) this.lastSeq = Math.max(this.lastSeq, eventSeq);
    return { fresh: records.filter(({ eventSeq }) => eventSeq > lastSeq) };
  }

  reset(): void {
    this.lastSeq = 0;
  }
}
