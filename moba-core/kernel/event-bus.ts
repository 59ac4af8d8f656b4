import type { MatchEvent } from '#core/model/match-events';

export type MatchEventListener = (event: MatchEvent) => void;

/**
 * Everything that others must learn about a match passes here. Events wait in a queue until the host
 * drains it, once per step, and reach the world's own listeners at once. All of them see the same
 * record: a field that a listener adds arrives at the host.
 */
export class EventBus {
  private queue: MatchEvent[] = [];
  private readonly listeners: MatchEventListener[] = [];
  private lastSeqTick = -1;
  private seqInTickCounter = 0;

  /** Numbers the event within its tick, unless it has a number, queues it and tells the listeners. */
  emit(event: MatchEvent): void {
    if (event.seqInTick === undefined) {
      if (event.tick !== this.lastSeqTick) {
        this.lastSeqTick = event.tick;
        this.seqInTickCounter = 0;
      }
      event.seqInTick = this.seqInTickCounter++;
    }
    this.queue.push(event);
    // The length is read anew for each call: who subscribes during an event still hears of it.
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

  /** The live queue. It stays the same growing list until a drain takes events away. */
  peek(): readonly MatchEvent[] {
    return this.queue;
  }

  /** Hands over the waiting events. Without any, the queue stays the list that observers remember. */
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
