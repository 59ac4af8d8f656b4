import { WebSocket } from 'ws';
import type { AdventureHostFrame } from '#adventure/session/adventure-frame';
import type { AdventureHttpRequest } from '#adventure/session/request-relay';
import { WORLD_WS_PATH } from '#adventure/visit/world-messages';
import type { Clock } from '#server/frame/server';
import { API_BASE_PATH } from '#shared/account-api/operation';
import type { TestPlayer } from './test-server';

/** The part of a session that a native shell controls: the session itself, or the module that contains it. */
export interface AdventureHost {
  frame(dtSec: number): string;
  action(kind: string, x: number, y: number, n: number): unknown;
  incoming(kind: string, data: string): void;
  response(id: number, text: string): void;
}

const FRAME_SEC = 1 / 30;
/** The server checks results at the lowest priority, so a busy machine may need long. */
const LONGEST_WAIT_MS = 120_000;

/**
 * A native shell without a screen. It transmits the adventure's requests, packets and saves, and taps cells
 * of its panels.
 */
export class AdventureShell {
  view!: AdventureHostFrame;
  save: string | undefined;
  /** How many more responses to requests for each path will be lost. */
  readonly losses = new Map<string, number>();
  readonly carried: AdventureHttpRequest[] = [];
  private isAsking = false;
  private socket: WebSocket | undefined;
  private socketEpoch = 0;

  constructor(
    private readonly host: AdventureHost,
    private readonly player?: TestPlayer,
  ) {
    this.frame(0);
  }

  frame(dtSec = FRAME_SEC): AdventureHostFrame {
    this.view = JSON.parse(this.host.frame(dtSec));
    const { adventure, socketEpoch, closeSocketEpoch } = this.view;
    this.save = adventure.save ?? this.save;
    if (adventure.request) void this.carry(adventure.request);
    if (closeSocketEpoch >= this.socketEpoch) this.close();
    if (socketEpoch > this.socketEpoch) this.dial(socketEpoch);
    for (const packet of adventure.packets) this.socket?.send(packet);
    return this.view;
  }

  /**
   * Plays until the condition is met: in real time, or as fast as responses arrive. In that case the server's
   * clock is advanced too. The session's time stands while a request is under way, so its patience never ends.
   */
  async play(
    isDone: () => unknown,
    decide?: () => void,
    { hurried = false, clock }: { hurried?: boolean; clock?: Clock } = {},
  ): Promise<void> {
    const deadline = Date.now() + LONGEST_WAIT_MS;
    while (!isDone()) {
      if (Date.now() > deadline) throw new Error(`Still not done: ${isDone}`);
      decide?.();
      clock?.advance(Math.ceil(1000 * FRAME_SEC));
      // The engines of real shells also run pending tasks between two calls.
      await new Promise((resolve) => setTimeout(resolve, hurried ? 0 : FRAME_SEC * 1000));
      this.frame(this.isAsking ? 0 : FRAME_SEC);
    }
  }

  act(kind: string, place = { x: 0, z: 0 }, n = 0): void {
    this.host.action(kind, 100 * place.x, -100 * place.z, n);
  }

  tap(cellId: string): void {
    const cells = this.view.adventure.cells ?? [];
    const index = cells.findIndex(({ id }) => id === cellId);
    if (!cells[index]?.tap || cells[index].disabled)
      throw new Error(`${cellId} can't be tapped in ${this.view.adventure.panel}`);
    this.act('cell', undefined, index);
  }

  close(): void {
    const { socket } = this;
    this.socket = undefined;
    socket?.close();
  }

  private dial(epoch: number): void {
    const { origin } = this.player!.client.device;
    const socket = new WebSocket(origin.replace('http', 'ws') + WORLD_WS_PATH);
    this.socketEpoch = epoch;
    this.socket = socket;
    const tell = (kind: string, data = '') => {
      if (socket === this.socket) this.host.incoming(kind, data);
    };
    socket.on('open', () => tell('open'));
    socket.on('message', (data) => tell('message', String(data)));
    socket.on('close', () => tell('close'));
    // The socket also closes after an error, which is handled there.
    socket.on('error', () => {});
  }

  private async carry(request: AdventureHttpRequest): Promise<void> {
    this.carried.push(request);
    this.isAsking = true;
    const { id, path, body } = request;
    const { client } = this.player!;
    const response = await fetch(`${client.device.origin}${API_BASE_PATH}/${path}`, {
      method: body === undefined ? 'GET' : 'POST',
      headers: { authorization: `Bearer ${client.accessToken}`, 'content-type': 'application/json' },
      body: JSON.stringify(body),
    });
    const text = await response.text();
    const lost = this.losses.get(path) ?? 0;
    this.losses.set(path, lost - 1);
    this.isAsking = false;
    this.host.response(id, lost > 0 ? '' : text);
  }
}
