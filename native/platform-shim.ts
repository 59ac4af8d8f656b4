import type { PlatformSocket } from '#shared/platform/platform-adapter';
import type { SocketPlatform } from '#shared/transport/battle-socket';

/** Protects against timers that keep scheduling each other. */
const MOST_TIMERS_PER_FRAME = 1000;
const CONNECTING = 0;
const OPEN = 1;
const CLOSED = 3;

interface Timer {
  dueMs: number;
  callback: () => void;
}

/**
 * Clock, timers and sockets for engines without them. Timers run during `frame`. For sockets, the frame
 * tells the app to open a real one, and the app transfers the data.
 */
export class HostPlatformShim implements SocketPlatform {
  /** Sockets asked for since the start. */
  socketEpoch = 0;
  /** The epoch of the last socket that was closed from this side. */
  closeSocketEpoch = 0;
  private outgoing: number[][] = [];
  private socket: HostSocketShim | null = null;
  private readonly timers = new Map<number, Timer>();
  private timerCount = 0;

  now(): number {
    return Date.now();
  }

  setTimeout(callback: () => void, delayMs = 0): number {
    this.timers.set(++this.timerCount, { dueMs: this.now() + delayMs, callback });
    return this.timerCount;
  }

  clearTimeout(timer: unknown): void {
    this.timers.delete(timer as number);
  }

  /** Includes timers started during this call if they are due immediately. */
  runDueTimers(): void {
    let left = MOST_TIMERS_PER_FRAME;
    for (const [id, { dueMs, callback }] of this.timers) {
      if (dueMs > this.now()) continue;
      this.timers.delete(id);
      callback();
      if (--left === 0) return;
    }
  }

  createWebSocket(_url: string): HostSocketShim {
    const epoch = ++this.socketEpoch;
    this.outgoing = [];
    this.socket = new HostSocketShim({
      send: (bytes) => this.outgoing.push(Array.from(bytes)),
      close: () => {
        this.closeSocketEpoch = epoch;
      },
    });
    return this.socket;
  }

  /** What the shell's real socket has to tell. */
  deliver(kind: string, data: string): void {
    this.socket?.deliver(kind, data);
  }

  /** The bytes that are to leave, one list for each message. */
  takeOutgoing(): number[][] {
    const { outgoing } = this;
    this.outgoing = [];
    return outgoing;
  }

  /** Timer ids are not reset, so that an old id never refers to a new timer. */
  reset(): void {
    this.timers.clear();
    this.outgoing = [];
    this.socketEpoch = 0;
    this.closeSocketEpoch = 0;
  }
}

interface Mailbox {
  send(bytes: Uint8Array): void;
  close(): void;
}

class HostSocketShim implements PlatformSocket {
  readyState = CONNECTING;
  binaryType = 'arraybuffer';
  onopen: ((event: never) => unknown) | null = null;
  onmessage: ((event: never) => unknown) | null = null;
  /** Never called: the app reports errors as a closed connection. */
  onerror: ((event: never) => unknown) | null = null;
  onclose: ((event: never) => unknown) | null = null;

  constructor(private readonly mailbox: Mailbox) {}

  /** The battle's transport sends nothing but bytes. */
  send(data: Parameters<PlatformSocket['send']>[0]): void {
    this.mailbox.send(data as Uint8Array);
  }

  close(): void {
    this.readyState = CLOSED;
    this.mailbox.close();
  }

  deliver(kind: string, data: string): void {
    if (this.readyState === CLOSED) return;
    if (kind === 'open') {
      this.readyState = OPEN;
      this.onopen?.({} as never);
    } else if (kind === 'close') {
      this.readyState = CLOSED;
      this.onclose?.({} as never);
    } else this.onmessage?.({ data: bytesOf(data).buffer } as never);
  }
}

/** Each character represents one byte. */
function bytesOf(text: string): Uint8Array<ArrayBuffer> {
  const bytes = new Uint8Array(text.length);
  for (let i = 0; i < text.length; i++) bytes[i] = text.charCodeAt(i);
  return bytes;
}
