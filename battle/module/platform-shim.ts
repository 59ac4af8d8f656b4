import type { PlatformSocket } from '#shared/platform/platform-adapter';
import type { SocketPlatform } from '#shared/transport/battle-socket';

/** More in one frame means that timers keep setting each other off. */
const MOST_TIMERS_PER_FRAME = 1000;
const CONNECTING = 0;
const OPEN = 1;
const CLOSED = 3;

interface Timer {
  dueMs: number;
  callback: () => void;
}

/**
 * Clock, timers and sockets for an engine that has none. Timers run inside `frame`. A socket is a mailbox: the shell
 * reads from the frame that one is wanted, opens the real one, and carries the bytes.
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

  /** Also those that a timer of this very pass sets, when they are due at once. */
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

  /** Timer ids go on counting, so that a stale one never meets a new timer. */
  reset(): void {
    this.timers.clear();
    this.outgoing = [];
    this.socket = null;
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
  /** Never called: the shell tells of failures as of any other end. */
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

/** Each character carries one byte. */
function bytesOf(text: string): Uint8Array<ArrayBuffer> {
  const bytes = new Uint8Array(text.length);
  for (let i = 0; i < text.length; i++) bytes[i] = text.charCodeAt(i);
  return bytes;
}
