/*
 * Drives a script from outside through text alone: calls go in as source code, and values come
 * back from an `Engine`. After `start`, a `frame` may raise the socket epoch, which makes the
 * shell dial, or name the current epoch for closing. Socket events return to the module through
 * `incoming`.
 */
import { createContext, runInContext } from 'node:vm';
import { getQuickJS } from 'quickjs-emscripten';
import { WebSocket } from 'ws';
import type { HostFrame } from '#native/host-frame';

/** Runs code in an environment that provides only the language, and returns its value. */
export type Engine = (code: string) => unknown;

export function bareContext(): Engine {
  const context = createContext();
  return (code) => runInContext(code, context);
}

export async function embeddedEngine(): Promise<Engine> {
  const context = (await getQuickJS()).newContext();
  return (code) => {
    const handle = context.unwrapResult(context.evalCode(code));
    // QuickJS runs promise callbacks only on demand, so they are drained here, before the value is
    // read.
    context.runtime.executePendingJobs();
    return handle.consume(context.dump);
  };
}

/** A small native shell: it calls the module, and transmits the requests in its frames to the real server. */
export class NativeShell {
  private wsUrl = '';
  private epoch = 0;
  private socket: WebSocket | null = null;

  constructor(
    private readonly engine: Engine,
    script: string,
  ) {
    engine(`${script}0`);
  }

  call(name: string, ...args: unknown[]): unknown {
    // An undefined argument joins as nothing: `report('open')` becomes `Battle.incoming("open",)`,
    // where the trailing comma is legal.
    return this.engine(`Battle.${name}(${args.map((arg) => JSON.stringify(arg)).join()})`);
  }

  start(config: Record<string, unknown>): void {
    this.call('start', JSON.stringify(config));
    this.hangUp();
    this.epoch = 0;
    this.wsUrl = String(config.wsUrl ?? '');
  }

  frame(dtSec = 1 / 30): HostFrame {
    const frame: HostFrame = JSON.parse(String(this.call('frame', dtSec)));
    if (frame.socketEpoch > this.epoch) {
      this.hangUp();
      this.epoch = frame.socketEpoch;
      this.dial();
    }
    // ws throws on sending while it is still connecting, so the module has to wait for 'open'.
    for (const bytes of frame.outgoing) this.socket?.send(Uint8Array.from(bytes));
    if (frame.closeSocketEpoch === this.epoch) this.hangUp();
    return frame;
  }

  /** Breaks the connection without closing it. */
  breakLine(): void {
    this.socket?.terminate();
  }

  /**
   * Forgetting the socket first silences its late events, so the module hears no 'close' after a
   * hang-up, but does after `breakLine`.
   */
  hangUp(): void {
    const { socket } = this;
    this.socket = null;
    socket?.close();
  }

  private dial(): void {
    const socket = new WebSocket(this.wsUrl);
    const report = (kind: string, data?: string) => {
      if (this.socket === socket) this.call('incoming', kind, data);
    };
    this.socket = socket;
    socket.on('open', () => report('open'));
    socket.on('message', (data: Buffer) => report('message', data.toString('latin1')));
    socket.on('close', () => report('close'));
    // Without a listener an 'error' event would throw; 'close' follows it anyway.
    socket.on('error', () => {});
  }
}
