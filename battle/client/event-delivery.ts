import { clamp } from '#core/kernel/geometry';
import type { WireEventRecord } from '#shared/wire/event-record';
import { WireEventType } from '#shared/wire/wire-enums';

/** Handles one event, which is delivered this many seconds late. */
export type EventHandler = (record: WireEventRecord, lateSec: number) => void;

/** If a frame contains more events than this, some are dropped, because nobody could see them all. */
const FLOOD_ABOVE = 24;
const FLOOD_KEEPS = 12;
/** A frame usually has the events of two ticks. At high speed, up to eight such frames become one. */
const TICKS_PER_FRAME = 2;
const MOST_JOINED = 8;
const MOST_HELD = 256;

const { Assist, Cast, Damage, Crit, Heal, MissileSpawn, MissileHit, Kill, ObjectiveKill, TowerDestroy } =
  WireEventType;
const COMMON: ReadonlySet<number> = new Set([Damage, Crit, Heal, MissileSpawn, MissileHit]);
/** Events that must not be shown before the units they affect. */
const HELD: ReadonlySet<number> = new Set([...COMMON, Kill, Assist, ObjectiveKill, TowerDestroy]);

/**
 * Delivers the events of the frames, either immediately or when the view reaches their time. If a handler
 * causes further frames to arrive, their events are delivered afterwards.
 */
export class EventDelivery {
  private readonly handle: EventHandler;
  private readonly isShown: (unitId: number) => boolean;
  private readonly queue: WireEventRecord[] = [];
  private readonly queueLateSec: number[] = [];
  private isDelivering = false;

  private readonly held: WireEventRecord[] = [];
  private readonly heldMs: number[] = [];

  constructor(handle: EventHandler, isShown: (unitId: number) => boolean) {
    this.handle = handle;
    this.isShown = isShown;
  }

  /** Adds the events of one frame; `deliver` hands them on. Without a time, none are delayed. */
  accept(fresh: readonly WireEventRecord[], holdUntilMs: number | undefined): void {
    const ticks = fresh.length > 0 ? fresh.at(-1)!.tick - fresh[0]!.tick + 1 : 0;
    const joined = clamp(ticks / TICKS_PER_FRAME, 1, MOST_JOINED);
    const cutBefore = fresh.length > FLOOD_ABOVE * joined ? fresh.length - FLOOD_KEEPS * joined : 0;
    for (let i = 0; i < fresh.length; i++) {
      const record = fresh[i]!;
      const { event } = record;
      if (i < cutBefore && COMMON.has(event.type)) continue;
      // Whoever casts on appearing would otherwise do so before the view shows him, without effect or sound.
      const mustWait = HELD.has(event.type) || (event.type === Cast && !this.isShown(event.casterId));
      if (holdUntilMs !== undefined && mustWait) this.hold(record, holdUntilMs);
      else this.enqueue(record, 0);
    }
  }

  /** Delivers all events whose time has been reached. */
  release(renderMs: number): void {
    while (this.held.length > 0 && this.heldMs[0]! <= renderMs) {
      this.enqueue(this.held.shift()!, (renderMs - this.heldMs.shift()!) / 1000);
    }
    this.deliver();
  }

  deliver(): void {
    if (this.isDelivering) return;
    this.isDelivering = true;
    try {
      while (this.queue.length > 0) this.handle(this.queue.shift()!, this.queueLateSec.shift()!);
    } finally {
      this.isDelivering = false;
    }
  }

  clearHeld(): void {
    this.held.length = 0;
    this.heldMs.length = 0;
  }

  private hold(record: WireEventRecord, untilMs: number): void {
    this.held.push(record);
    this.heldMs.push(untilMs);
    if (this.held.length <= MOST_HELD) return;
    this.heldMs.shift();
    this.enqueue(this.held.shift()!, 0);
  }

  private enqueue(record: WireEventRecord, lateSec: number): void {
    this.queue.push(record);
    this.queueLateSec.push(lateSec);
  }
}
