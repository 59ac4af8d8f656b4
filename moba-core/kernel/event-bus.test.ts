/*
 * Checks how the bus numbers, delivers and hands over events, using minimal `Heal` records that
 * differ in tick and optional number.
 */
import { describe, expect, it } from 'vitest';
import { EventBus } from '#core/kernel/event-bus';
import type { MatchEvent } from '#core/model/match-events';

const event = (tick: number, seqInTick?: number): MatchEvent =>
  ({ type: 'Heal', tick, timeSec: tick / 30, seqInTick, sourceId: 1, targetId: 2, amount: 3 }) as MatchEvent;

describe('event bus', () => {
  it('numbers the events of each tick and leaves given numbers alone', () => {
    const bus = new EventBus();
    // A given 7 does not advance the counter, so the next event of tick 1 gets 1. The last one
    // gets 0 again, because the bus remembers just the latest tick it numbered.
    for (const one of [event(1), event(1, 7), event(1), event(2), event(1)]) bus.emit(one);
    expect(bus.drain().map(({ seqInTick }) => seqInTick)).toEqual([0, 7, 1, 0, 0]);
  });

  it('lets listeners add fields, emit in turn, join late and leave', () => {
    const bus = new EventBus();
    const heard: string[] = [];
    const leave = bus.subscribe((one) => {
      heard.push(`a${one.tick}`);
      Object.assign(one, { note: 'seen' });
      if (one.tick === 1) {
        bus.subscribe((late) => heard.push(`b${late.tick}`));
        bus.emit(event(2));
      }
    });
    bus.emit(event(1));
    leave();
    bus.emit(event(3));
    // The nested emit of tick 2 finishes before tick 1 reaches the late listener, hence b2 before
    // b1. The queue still holds tick 1 first, since events are queued before listeners run.
    expect(heard).toEqual(['a1', 'a2', 'b2', 'b1', 'b3']);
    expect(bus.drain()).toMatchObject([{ tick: 1, note: 'seen' }, { tick: 2, note: 'seen' }, { tick: 3 }]);
  });

  it('keeps its queue the same list until a drain takes events away', () => {
    const bus = new EventBus();
    const queue = bus.peek();
    expect(bus.drain()).toEqual([]);
    expect(bus.peek()).toBe(queue);
    bus.emit(event(1));
    expect(bus.drain()).toBe(queue);
    expect(bus.peek()).not.toBe(queue);
  });
});
