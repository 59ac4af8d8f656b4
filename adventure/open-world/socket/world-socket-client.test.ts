/*
 * Drives a real `WorldSocketClient` through a fake socket, with time passing only through `step`.
 * `enter` connects, opens the socket and delivers a welcome, so the tests that use it start online
 * as player "1" in channel 1. The last test needs no client and looks at the simulated figures
 * alone.
 */
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { buildAmbientPeers } from '#adventure/open-world/socket/ambient-peers';
import { WorldSocketClient } from '#adventure/open-world/socket/world-socket-client';
import { i18n } from '#ui/language/i18n';

/** A socket that the test opens and speaks for. */
class FakeSocket {
  static readonly OPEN = 1;
  /**
   * The client creates the socket itself, so the constructor leaves it here for the test to find.
   */
  static latest: FakeSocket;
  readyState = FakeSocket.OPEN;
  onopen?: () => void;
  onmessage?: (event: { data: string }) => void;
  constructor() {
    FakeSocket.latest = this;
  }
  send(): void {}
  close = vi.fn();
}

afterEach(() => vi.unstubAllGlobals());

async function enter() {
  vi.stubGlobal('WebSocket', FakeSocket);
  const account = { loggedIn: true, ensureFreshAccessToken: async () => 't' };
  const playerInfo = { name: '', heroId: 'lyra', level: 1, sectId: null };
  const onAreaLeft = vi.fn();
  const client = new WorldSocketClient(
    { account, regionId: 'taoyuan', playerInfo, url: 'ws://rift.test' },
    { onAreaLeft },
  );
  // Has to be awaited: the client fetches a token first, and only then creates the socket and sets
  // its handlers.
  await client.connectIfAuthenticated();
  const { latest: socket } = FakeSocket;
  const hear = (push: object) => socket.onmessage?.({ data: JSON.stringify(push) });
  socket.onopen?.();
  hear({ t: 'world_welcome', player: { id: '1', regionId: 'taoyuan', channelId: 1 }, nearbyPlayers: [] });
  const answer = () => hear({ t: 'pong', clientTs: Date.now() });
  return { client, socket, hear, answer, onAreaLeft };
}

test('a server that falls silent without closing the connection counts as lost, on the way to another region too', async () => {
  // Eleven silent seconds are tolerated and the twelfth is not; the answer in between starts the
  // count again.
  const { client, socket, answer, onAreaLeft } = await enter();
  client.step(11);
  answer();
  client.step(11);
  void client.switchRegionOrChannel('yujing');
  expect(client.getStatus().mode).toBe('online');
  client.step(1);
  expect(client.getStatus().mode).toBe('local');
  // Both the switch and the loss leave the area, but the callback comes only once per stay.
  expect([socket.close.mock.calls.length, onAreaLeft.mock.calls.length]).toEqual([1, 1]);
});

test('when the network comes back, a connection that no longer answers is given up soon', async () => {
  const page = new EventTarget();
  // Replaced before `enter`, because the client subscribes to wake events in its constructor.
  vi.stubGlobal('addEventListener', page.addEventListener.bind(page));
  const { client, answer } = await enter();
  for (const isAlive of [true, false]) {
    page.dispatchEvent(new Event('online'));
    client.step(2);
    if (isAlive) answer();
    client.step(2);
    expect(client.getStatus().mode).toBe(isAlive ? 'online' : 'local');
  }
});

test('players count their turns alike, and nobody has one among simulated players', async () => {
  const { client, hear } = await enter();
  expect([client.turn, client.getVisiblePeers().length]).toEqual([undefined, 3]);
  // One id on each side of the own "1", and not announced in order.
  for (const id of ['2', '0'])
    hear({ t: 'world_player_enter', player: { id, regionId: 'taoyuan', channelId: 1 } });
  expect(client.turn).toBe(1);
});

test('simulated players change their names with the language', () => {
  onTestFinished(() => i18n.setLocale('zh-CN'));
  // Built before the language changes, so the names have to follow it afterwards.
  const peers = [1, 2].map((channelId) => buildAmbientPeers('taoyuan', channelId)[0]!);
  i18n.setLocale('en-US');
  expect(peers.map(({ name }) => name)).toEqual(['Rivercleaver', 'Rivercleaver 2']);
});
