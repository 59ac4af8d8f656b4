import { once } from 'node:events';
import { type AddressInfo, connect, createServer, type Socket } from 'node:net';

export interface SlowLineOptions {
  /** Half of the delay applies in each direction. */
  pingMs: number;
  /** Share of packets that must be sent again, which also holds back everything after them. */
  loss: number;
  /** Mean time after which a connection breaks. By default, connections last. */
  lifeMs?: number;
}

const RESEND_MS = 250;

export interface SlowLine {
  /** Its own address. */
  url: string;
  /** For this time nothing arrives on either side, not even that a connection was closed. */
  cut(ms: number): void;
  close(): void;
}

/** A bad connection to a server on this machine. */
export async function openSlowLine(
  serverUrl: string,
  { pingMs, loss, lifeMs }: SlowLineOptions,
): Promise<SlowLine> {
  const target = new URL(serverUrl);
  const sockets = new Set<Socket>();
  let cutUntil = 0;
  const relay = (from: Socket, to: Socket) => {
    let freeAt = 0;
    // Timers that end in the same millisecond may run in any order.
    const waiting: Buffer[] = [];
    from.on('data', (data) => {
      waiting.push(data);
      const delay = pingMs / 2 + (Math.random() < loss ? RESEND_MS : 0);
      freeAt = Math.max(freeAt, cutUntil, performance.now() + delay);
      setTimeout(() => to.writable && to.write(waiting.shift()!), freeAt - performance.now());
    });
    from.on('error', () => to.destroy());
    from.on('close', () =>
      setTimeout(() => to.destroy(), Math.max(pingMs / 2, cutUntil - performance.now())),
    );
    sockets.add(from);
  };
  const line = createServer((near) => {
    const far = connect(Number(target.port), target.hostname);
    relay(near, far);
    relay(far, near);
    if (lifeMs) setTimeout(() => near.destroy(), lifeMs * (0.5 + Math.random())).unref();
  });
  await once(line.listen(0, '127.0.0.1'), 'listening');
  return {
    url: `http://127.0.0.1:${(line.address() as AddressInfo).port}`,
    cut(ms) {
      cutUntil = performance.now() + ms;
    },
    close() {
      line.close();
      for (const socket of sockets) socket.destroy();
    },
  };
}
