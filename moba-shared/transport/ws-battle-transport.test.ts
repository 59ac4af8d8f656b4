/*
 * Runs the transport against a real WebSocket server on the loopback address, from the first
 * handshake through drops, silence and resumption to the final close. `Server` records what
 * arrives and answers each hello through `onHello`, which a test replaces to refuse, delay or end
 * a session. `Client` gives the transport a faster clock and timers, and records its states,
 * notices and delays. Tests act on one side, then wait with `until` for the effect on the other.
 * Both classes register their own clean-up, which runs after each test.
 */
import type { AddressInfo } from 'node:net';
import { afterEach, describe, expect, it } from 'vitest';
import { WebSocket, WebSocketServer } from 'ws';
import type { PlatformSocket } from '#shared/platform/platform-adapter';
import type { WsConnectOptions } from '#shared/transport/battle-socket';
import type { WakeSource } from '#shared/transport/wake-events';
import { WsBattleTransport } from '#shared/transport/ws-battle-transport';
import { WireWriter } from '#shared/wire/byte-io';
import { blankEntity } from '#shared/wire/entity-record';
import { decodeJsonFrame, encodeJsonFrame } from '#shared/wire/json-frame';
import { decodeSnapshotFrame, encodeSnapshotFrame } from '#shared/wire/snapshot-codec';
import { createSnapshotDecodeState, createSnapshotEncodeState } from '#shared/wire/snapshot-state';

/** The transport's clock and timers run faster than real time by this factor. */
const SPEED = 20;
/** After so long, the transport gives up an attempt that has no answer. */
const ATTEMPT_MS = 10000;
const WELCOME = {
  playerId: 'p1',
  heroEntityId: 3,
  team: 'red',
  phase: 'playing',
  serverTime: 5,
  sessionEpoch: 2,
};

const cleanUps: (() => void)[] = [];
// `splice(0)` empties the list as it returns it, so a clean-up does not run again after the next
// test.
afterEach(() => {
  for (const cleanUp of cleanUps.splice(0)) cleanUp();
});

/** A game server on this machine. By default it accepts every client. */
class Server {
  readonly hellos: Record<string, unknown>[] = [];
  readonly received: Uint8Array[] = [];
  url = '';
  /** The socket of the latest connection. */
  socket!: WebSocket;
  /**
   * Runs after each hello has been added to `hellos`, so a replacement can count the current
   * attempt by `hellos.length`.
   */
  onHello = (server: Server): void => server.send(encodeJsonFrame(64, WELCOME));
  /**
   * Port 0 lets the system choose a free port, so servers of tests running at the same time do not
   * collide.
   */
  private readonly listener = new WebSocketServer({ port: 0, host: '127.0.0.1' });

  /**
   * The chosen port can be read only once the server listens, so `url` stays empty until then.
   */
  static async start(): Promise<Server> {
    const server = new Server();
    await new Promise((resolve) => server.listener.on('listening', resolve));
    server.url = `ws://127.0.0.1:${(server.listener.address() as AddressInfo).port}/ws/battle`;
    return server;
  }

  private constructor() {
    cleanUps.push(() => this.stop());
    this.listener.on('connection', (socket) => {
      // A reconnect replaces the socket, so `send` and a test's `terminate` act on the newest
      // connection.
      this.socket = socket;
      socket.on('message', (data: Buffer) => {
        const bytes = new Uint8Array(data);
        // The first byte is the message type. Type 1 is the hello; all others go unread into
        // `received`, whose length therefore does not include hellos.
        if (bytes[0] !== 1) {
          this.received.push(bytes);
          return;
        }
        this.hellos.push(decodeJsonFrame(bytes));
        this.onHello(this);
      });
    });
  }

  send(bytes: Uint8Array | string): void {
    this.socket.send(bytes);
  }

  /**
   * Wraps a snapshot as the transport expects it: type 65, the length as a varint, then the bytes.
   */
  sendFrame(snapshot: Uint8Array): void {
    this.send(new WireWriter().u8(65).varint(snapshot.length).raw(snapshot).bytes());
  }

  /**
   * Ends open connections without a closing handshake and then refuses new ones, so a client sees
   * first a drop and then failed connects.
   */
  stop(): void {
    for (const socket of this.listener.clients) socket.terminate();
    this.listener.close();
  }
}

class Client {
  readonly states: string[] = [];
  readonly notices: [code: string, detail?: string][] = [];
  /** Delays of all timers that the transport has set. */
  readonly delays: number[] = [];
  /**
   * At 20, a delay of 500 ms takes 25 real ms. Tests may change it while connected; it applies to
   * timers set afterwards.
   */
  timerSpeed = SPEED;
  /** Attempts get the full time, because a busy machine answers late, unless a test waits for their end. */
  attemptSpeed = 1;
  /**
   * Tests replace this to stop the clock. The platform calls it through `this`, so the replacement
   * also takes effect on an existing transport.
   */
  now = () => performance.now() * SPEED;
  /**
   * The listeners that the transport has subscribed, or null while it has none. Calling them
   * simulates a returning network or page.
   */
  wakeUp: { network: () => void; page: () => void } | null = null;
  readonly transport: WsBattleTransport;

  constructor() {
    const platform = {
      now: () => this.now(),
      setTimeout: (callback: () => void, ms: number) => {
        this.delays.push(ms);
        // The time limit of an attempt is recognised by its length alone. It lasts 10 real seconds
        // at speed 1 and half a second at 20. `delays` keeps the unscaled value.
        return setTimeout(callback, ms / (ms === ATTEMPT_MS ? this.attemptSpeed : this.timerSpeed));
      },
      clearTimeout: (timer: unknown) => clearTimeout(timer as NodeJS.Timeout),
      createWebSocket: (url: string) => new WebSocket(url) as unknown as PlatformSocket,
    };
    const wakeSource: WakeSource = {
      subscribe: (network, page) => {
        this.wakeUp = { network, page };
        return () => {
          this.wakeUp = null;
        };
      },
    };
    this.transport = new WsBattleTransport(platform, wakeSource);
    this.transport.onStateChange((state) => this.states.push(state));
    this.transport.onNotice((...notice) => this.notices.push(notice));
    cleanUps.push(() => this.transport.disconnect());
  }

  /** The delays before its attempts to reconnect. */
  get backOff(): number[] {
    return this.delays.filter((ms) => ms !== ATTEMPT_MS);
  }
}

/**
 * Polls every 2 ms for at least a minute of real time, unless the test runner's own limit ends the
 * test sooner. The error quotes the source text of the condition by default.
 */
async function until(condition: () => boolean, what = condition.toString()): Promise<void> {
  for (let i = 0; i < 30_000; i++) {
    if (condition()) return;
    await pause(2);
  }
  throw new Error(`never happened: ${what}`);
}

function pause(ms: number): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, ms));
}

/**
 * Returns after the welcome, so tests can start from an open session. `options` come last and can
 * override the defaults.
 */
async function connected(
  options: Partial<WsConnectOptions> = {},
): Promise<{ server: Server; client: Client }> {
  const server = await Server.start();
  const client = new Client();
  await client.transport.connect({ wsUrl: server.url, token: 't0', matchId: 'm1', ...options });
  return { server, client };
}

describe('WsBattleTransport', () => {
  it('introduces itself, waits for the welcome and carries messages both ways', async () => {
    const server = await Server.start();
    const { transport, states } = new Client();
    const welcomes: unknown[] = [];
    transport.onWelcome((welcome) => welcomes.push(welcome));
    // There is no connection yet, so this ping must be dropped, not queued: the chat below is the
    // first message in `received`.
    transport.sendPing(1);
    await transport.connect({ wsUrl: server.url, token: 't0', matchId: 'm1' });
    expect(server.hellos).toEqual([{ version: 2, token: 't0', matchId: 'm1' }]);
    expect(welcomes).toEqual([WELCOME]);
    expect(states).toEqual(['connecting', 'connected']);

    const pongs: number[][] = [];
    const chats: unknown[] = [];
    transport.onPong((...times) => pongs.push(times));
    transport.onChat((chat) => chats.push(chat));
    transport.sendChat(2, '龙'.repeat(250));
    transport.sendLoadProgress(50);
    // Progress never goes back: after 50, a report of 30 is sent as 50 again.
    transport.sendLoadProgress(30);
    await until(() => server.received.length === 3);
    // The text is cut to 200 characters of three UTF-8 bytes each, which makes 600. Before them
    // come the type, the channel and a length of two bytes.
    expect(server.received[0]!.length).toBe(1 + 1 + 2 + 600);
    expect(server.received.slice(1)).toEqual([new Uint8Array([2, 50]), new Uint8Array([2, 50])]);
    server.send('a text only shows that the server lives');
    server.send(new Uint8Array([255, 1, 2]));
    server.send(new WireWriter().u8(66).varint(7).varint(9).bytes());
    server.send(new WireWriter().u8(71).u8(2).u16(0).str('司阵台').str('集合').bytes());
    // Messages arrive in order, so once the chat is here the pong has been handled too, and the
    // text and the unknown type 255 have done no harm.
    await until(() => chats.length === 1);
    expect(pongs).toEqual([[7, 9]]);
    expect(chats).toEqual([{ channel: 'system', senderId: 0, senderName: '司阵台', text: '集合' }]);
  });

  it('fails a first connect that is refused, never welcomed, closed or rejected', async () => {
    const server = await Server.start();
    const client = new Client();
    const attempt = () => client.transport.connect({ wsUrl: server.url });
    await expect(client.transport.connect({})).rejects.toThrow('WsBattleTransport.connect requires wsUrl');

    server.onHello = () => {};
    // The server stays silent, so the attempt must run into its time limit, here after 500 real
    // ms.
    client.attemptSpeed = SPEED;
    await expect(attempt()).rejects.toThrow('战斗服握手超时');
    client.attemptSpeed = 1;
    // Just one pair of states for two calls: the connect without a URL fails before it reports
    // anything.
    expect(client.states).toEqual(['connecting', 'closed']);

    server.onHello = ({ socket }) => socket.close(4019, 'replaced');
    await expect(attempt()).rejects.toThrow('战斗服连接已断开');
    expect(client.notices).toEqual([['replaced', 'replaced']]);

    server.onHello = () => server.send(encodeJsonFrame(69, { code: 'anticheat_kick', message: '已被移出' }));
    await expect(attempt()).rejects.toThrow('已被移出');

    server.stop();
    await expect(attempt()).rejects.toThrow('无法连接到战斗服务器');
    // Equals 600 ms for the transport, longer than the longest first delay of 575 ms, so a retry
    // would have begun by now.
    await pause(30);
    expect(client.backOff).toEqual([]);
    expect(client.states.at(-1)).toBe('closed');
  });

  it('comes back after a drop with a fresh token and reports its load progress again', async () => {
    let tokens = 0;
    // Called before each reconnect but not for the first connect, so the third attempt carries t3.
    const { server, client } = await connected({ refreshToken: async () => `t${++tokens}` });
    client.transport.sendLoadProgress(80);
    await until(() => server.received.length === 1);
    // The first two attempts fail, the third is accepted.
    server.onHello = () => {
      if (server.hellos.length < 4) server.socket.terminate();
      else server.send(encodeJsonFrame(64, WELCOME));
    };
    server.socket.terminate();
    await until(() => client.states.at(-1) === 'connected' && server.hellos.length === 4);
    // "reconnecting" is reported once for the whole outage, not for each failed attempt.
    expect(client.states).toEqual(['connecting', 'connected', 'reconnecting', 'connected']);
    const asked = { version: 2, token: 't3', matchId: 'm1', reconnect: true };
    expect(server.hellos[3]).toEqual({ ...asked, returnsTo: WELCOME.sessionEpoch });
    // Each delay is 1.75 times the one before, multiplied by a random factor from 0.85 to 1.15.
    // The bounds are slightly wider because delays are rounded to whole milliseconds.
    [500, 875, 1531.25].forEach((delay, attempt) => {
      expect(client.backOff[attempt]! / delay).toBeGreaterThanOrEqual(0.849);
      expect(client.backOff[attempt]! / delay).toBeLessThanOrEqual(1.151);
    });
    expect(client.transport.getReconnectAttempt()).toBe(0);
    // The second message comes without another call: the transport repeats the last progress after
    // the new welcome.
    await until(() => server.received.length === 2);
    expect(server.received[1]).toEqual(new Uint8Array([2, 80]));
  });

  it('says that it returns by itself only after the player has been in', async () => {
    const server = await Server.start();
    const { transport, states } = new Client();
    server.onHello = () => {
      if (server.hellos.length === 1) server.socket.terminate();
      else server.send(encodeJsonFrame(64, WELCOME));
    };
    // With `reconnect` set, the promise still rejects at the first failure, but the transport
    // keeps trying by itself. Without it, a failed first connect is final.
    const rejoining = transport.connect({ wsUrl: server.url, matchId: 'm1', reconnect: true });
    await expect(rejoining).rejects.toThrow('战斗服连接已断开');
    await until(() => states.at(-1) === 'connected');
    server.socket.terminate();
    await until(() => server.hellos.length === 3);
    // The first two hellos precede any welcome, so there is no session to return to. The third
    // names the epoch of the welcome received in between.
    expect(server.hellos.map(({ returnsTo }) => returnsTo)).toEqual([
      undefined,
      undefined,
      WELCOME.sessionEpoch,
    ]);
  });

  it('keeps the old token when the refresh fails, throws or hangs', async () => {
    // One entry for each reconnect, in this order: a rejected promise, an exception thrown during
    // the call, and a promise that never settles.
    const refreshes = [
      () => Promise.reject(new Error('offline')),
      () => {
        throw new Error('no session');
      },
      () => new Promise<string>(() => {}),
    ];
    let refresh = 0;
    const { server, client } = await connected({ refreshToken: () => refreshes[refresh++]!() });
    // Shortens the time limit to 500 real ms, so that the refresh that never settles holds up the
    // test only briefly.
    client.attemptSpeed = SPEED;
    for (let hellos = 2; hellos <= 4; hellos++) {
      server.socket.terminate();
      await until(() => server.hellos.length === hellos);
      expect(server.hellos.at(-1)).toMatchObject({ token: 't0', reconnect: true });
    }
  });

  it('resumes a spectator where it stood', async () => {
    const { server, client } = await connected({
      spectate: true,
      spectateStart: 'live',
      initialFogView: 'all',
    });
    const { transport } = client;
    transport.setFogViewMode('red');
    transport.setPlaybackRate(20);
    transport.seek(12500);
    transport.setPaused(true);
    await until(() => server.received.length === 4);
    // Skips the type, the channel and the length, which takes one byte for texts this short.
    const lines = server.received.map((bytes) => new TextDecoder().decode(bytes.subarray(3)));
    expect(lines).toEqual(['/vision red', '/spectate rate 8', '/spectate seek 12.50', '/spectate pause 1']);
    server.sendFrame(encodeSnapshotFrame({ serverTick: 5400, ackCmdSeq: 0, matchTimeDeci: 0, entities: [] }));
    // The server's word replaces the client's own choices: "live" becomes "start" and rate 8
    // becomes 2. The message does not mention the pause, so that stays as the client set it.
    server.send(encodeJsonFrame(67, { code: 'spectate_delay', detail: '{"mode":"start","playbackRate":2}' }));
    server.send(encodeJsonFrame(67, { code: 'spectate_delay', detail: 'not JSON' }));
    // The unreadable message is still passed on as a notice, but changes none of the remembered
    // settings.
    await until(() => client.notices.length === 2);
    server.socket.terminate();
    await until(() => server.hellos.length === 2);
    expect(JSON.stringify(server.hellos[1])).toBe(
      '{"version":2,"token":"t0","matchId":"m1","spectate":true,"spectateStart":"start","spectateVision":"red",' +
        '"spectateResume":{"tick":5400,"paused":true,"rate":2},"reconnect":true}',
    );
    // The jump replaces the remembered tick at once, without waiting for a frame: 60 seconds at 30
    // ticks per second give 1800 instead of 5400.
    transport.seek(60_000);
    server.socket.terminate();
    await until(() => server.hellos.length === 3);
    expect(server.hellos[2]?.spectateResume, 'a jump that the old line may have lost').toMatchObject({
      tick: 1800,
    });
  });

  it.each([
    ['a final close code', (server: Server) => server.socket.close(4018, 'logout_all')],
    [
      'a final error',
      (server: Server) => {
        server.send(encodeJsonFrame(69, { code: 'other_device_login', message: '' }));
        // Code 1000 is an ordinary close, so it is the error sent before it that must prevent a
        // reconnect.
        server.socket.close(1000);
      },
    ],
    [
      'game over',
      (server: Server) => {
        server.send(encodeJsonFrame(68, { winner: 'red', reason: 'surrender' }));
        server.socket.terminate();
      },
    ],
  ])('stays closed after %s, whatever wakes it', async (_, end) => {
    const { server, client } = await connected();
    end(server);
    await until(() => client.states.at(-1) === 'closed');
    // The listeners may already be gone, hence `?.`; if they are still there, calling them must
    // not reopen the session.
    client.wakeUp?.network();
    client.wakeUp?.page();
    await pause(30);
    expect(client.states).toEqual(['connecting', 'connected', 'closed']);
    expect(server.hellos.length).toBe(1);
  });

  it('requests a full frame after a lost one, and recovers', async () => {
    const { server, client } = await connected();
    const stopped = client.now();
    // With the clock stopped, frames 4 and 5 arrive at the same moment for the transport, however
    // slow the machine is.
    client.now = () => stopped;
    // The encoder's memory of what it last sent, against which the next frame is encoded. It
    // advances even if the frame is not delivered, which is how a loss is simulated.
    const sent = createSnapshotEncodeState();
    const held = createSnapshotDecodeState();
    client.transport.onFrame((snapshot) => {
      decodeSnapshotFrame(snapshot, held);
    });
    const hero = { ...blankEntity(), id: 3, maxHp: 600 };
    const encode = (serverTick: number, forceFull = false) => {
      // The hit points equal the tick, so they show which frame was applied last.
      hero.hp = serverTick;
      return encodeSnapshotFrame(
        { serverTick, ackCmdSeq: 0, matchTimeDeci: 0, forceFull, entities: [hero] },
        sent,
      );
    };
    server.sendFrame(encode(1));
    server.sendFrame(encode(2));
    encode(3); // This frame never arrives.
    server.sendFrame(encode(4));
    server.sendFrame(encode(5));
    await until(() => server.received.length > 0);
    // Frames 4 and 5 build on the missing frame 3, so they must leave the state of frame 2
    // untouched.
    expect(held.entities.get(3)!.hp).toBe(2);
    // A full frame needs no baseline, and frame 7 can build on it again.
    server.sendFrame(encode(6, true));
    server.sendFrame(encode(7));
    await until(() => held.lastTick === 7);
    expect(held.entities.get(3)!.hp).toBe(7);
    // Two mismatches within a quarter of a second cause only one request.
    expect(server.received).toEqual([new Uint8Array([9])]);
  });

  it('gives up a silent connection and tries again soon, but not while a frozen page catches up', async () => {
    const { server, client } = await connected();
    const now = performance.now() * SPEED;
    const stateAfter = (silentMs: number) => {
      client.transport.checkStale(now + silentMs);
      return client.states.at(-1);
    };
    // The long gap between the checks at 5600 and 20,000 looks like a frozen page, whose waiting
    // messages may still come in. The connection is therefore spared at first, still at 400 ms
    // after the gap, but no longer at 600 ms.
    expect([5600, 20_000, 20_400].map(stateAfter)).toEqual(['connected', 'connected', 'connected']);
    expect(stateAfter(20_600)).toBe('reconnecting');
    // A silent connection gets the fast delay of 350 ms, varied by 15 percent to between 298 and
    // 403. The normal first delay would be at least 425.
    expect(client.backOff[0]).toBeGreaterThanOrEqual(297);
    expect(client.backOff[0]).toBeLessThanOrEqual(403);
    await until(() => client.states.at(-1) === 'connected');
    expect(server.hellos.length).toBe(2);
  });

  it('soon gives up a connection that is silent since the network came back', async () => {
    const { client } = await connected();
    const now = performance.now() * SPEED;
    client.now = () => now;
    client.wakeUp!.network();
    // Checks follow each other closely enough not to look like a frozen page. After the network's
    // return, 2600 ms of silence are enough, while the test above tolerates 5600.
    for (const silentMs of [400, 1100]) client.transport.checkStale(now + silentMs);
    expect(client.states.at(-1)).toBe('connected');
    for (const silentMs of [2000, 2600]) client.transport.checkStale(now + silentMs);
    expect(client.states.at(-1)).toBe('reconnecting');
  });

  it('rests after 35 failed attempts until the network returns', async () => {
    const { server, client } = await connected();
    // The 35 delays add up to about 160 seconds, as they stay at 5 seconds from the sixth on. At
    // this speed they take about a third of a second instead of eight.
    client.timerSpeed = SPEED * 25;
    server.onHello = () => server.socket.terminate();
    server.socket.terminate();
    // Here "closed" is not final: the transport remains subscribed to the wake events.
    await until(() => client.states.at(-1) === 'closed');
    expect(client.backOff.length).toBe(35);
    client.timerSpeed = SPEED;
    server.onHello = () => server.send(encodeJsonFrame(64, WELCOME));
    client.wakeUp!.network();
    await until(() => client.states.at(-1) === 'connected');
  });

  it('only the newest of several connects counts, and nothing happens after a disconnect', async () => {
    const { server, client } = await connected();
    const { transport, states } = client;
    // Without a welcome, both connects below stay pending until something cancels them.
    server.onHello = () => {};
    const first = transport.connect({ wsUrl: server.url, matchId: 'm2' });
    const second = transport.connect({ wsUrl: server.url, matchId: 'm3' });
    await expect(first).rejects.toThrow('战斗连接已取消');
    await until(() => server.hellos.at(-1)?.matchId === 'm3');
    transport.disconnect();
    await expect(second).rejects.toThrow('战斗连接已取消');
    expect(client.wakeUp).toBeNull();
    const seen = states.length;
    server.send(encodeJsonFrame(64, WELCOME));
    await pause(30);
    // Starts at the "closed" of the disconnect, so any state caused by the late welcome would show
    // up as an extra entry.
    expect(states.slice(seen - 1)).toEqual(['closed']);
  });
});
