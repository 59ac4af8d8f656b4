import type { MatchEvent } from '#core/model/match-events';

export type MatchEventListener = (event: MatchEvent) => void;

/**
 * Carries all events of a match. Listeners inside the world are called immediately; the host collects the
 * queued events once per step. All of them receive the same record, so a field added by a listener also
 * reaches the host.
 */
export class EventBus {
  private queue: MatchEvent[] = [];
  private readonly listeners: MatchEventListener[] = [];
  private lastSeqTick = -1;
  private seqInTickCounter = 0;

  /** Numbers the event within its tick (unless already numbered), queues it and calls the listeners. */
  emit(event: MatchEvent): void {
    if (event.seqInTick === undefined) {
      if (event.tick !== this.lastSeqTick) {
        this.lastSeqTick = event.tick;
        this.seqInTickCounter = 0;
      }
      event.seqInTick = this.seqInTickCounter++;
    }
    this.queue.push(event);
    // The length is read on every pass, so that listeners added during an event receive it, too.
    for (let i = 0; i < this.listeners.length; i++) this.listeners[i]?.(event);
  }

  /** Returns the function that ends this subscription. */
  subscribe(listener: MatchEventListener): () => void {
    this.listeners.push(listener);
    return () => {
      const index = this.listeners.indexOf(listener);
      if (index >= 0) this.listeners.splice(index, 1);
    };
  }

  /** The queue itself, not a copy. It stays the same array until a drain removes events. */
  peek(): readonly MatchEvent[] {
    return this.queue;
  }

  /**
   * Removes and returns the queued events. If there are none, the queue array is kept, so references from
   * `peek` stay valid.
   */
  drain(): MatchEvent[] {
    if (this.queue.length === 0) return [];
    const events = this.queue;
    this.queue = [];
    return events;
  }

  clear(): void {
    this.queue.length = 0;
  }
}
