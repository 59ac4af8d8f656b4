/*
 * Runs a real battle client against a test server over a socket that holds messages back in both
 * directions, to check movement prediction under delay. One simulated clock drives it: a timer
 * advances the time and then releases the queued messages that have fallen due, while the client
 * reads the same time through the mocked `performance.now`.
 */
import { setTimeout as sleep } from 'node:timers/promises';
import { expect, onTestFinished, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import { BattleClient } from '#battle/client/battle-client';
import { openBattle } from '#server/testing/online-match';
import { startTestServer } from '#server/testing/test-server';
import { BATTLE_WS_PATH } from '#shared/transport/battle-messages';
import { WsBattleTransport } from '#shared/transport/ws-battle-transport';
import { WireCommandType } from '#shared/wire/wire-enums';

const ONE_WAY_MS = 60;
const STEP_MS = 16;

let time = 0;
const underWay: { dueAt: number; arrive: () => void }[] = [];

/** Time passes in equal steps for both sides, however late a busy machine begins the next one. */
function passTime(): void {
  time += STEP_MS;
  // Looking only at the head is enough: each entry gets the same delay, so the queue stays ordered
  // by due time. A message queued at 0 is due at 60 and arrives on the fourth step, at 64.
  while (underWay[0] && underWay[0].dueAt <= time) underWay.shift()!.arrive();
}

class FarSocket extends WebSocket {
  override send(bytes: Uint8Array): void {
    underWay.push({ dueAt: time + ONE_WAY_MS, arrive: () => super.send(bytes) });
  }

  override emit(event: string, ...values: unknown[]): boolean {
    // Only incoming messages wait; events such as open and close pass at once.
    if (event !== 'message') return super.emit(event, ...values);
    underWay.push({ dueAt: time + ONE_WAY_MS, arrive: () => super.emit(event, ...values) });
    return true;
  }
}

test("with a delay of 120 ms the player's hero starts before the server knows, never jumps, and ends where the server has it", async () => {
  vi.spyOn(performance, 'now').mockImplementation(() => time);
  const timer = setInterval(passTime, STEP_MS);
  onTestFinished(() => {
    clearInterval(timer);
    vi.restoreAllMocks();
  });
  const local = await startTestServer();
  const player = await local.player();
  const { world, matchId, seats } = openBattle(local, 'match_1v1', { blue: [player], red: [] });
  const { hero } = seats[0]!;
  const platform = {
    now: () => performance.now(),
    setTimeout,
    clearTimeout,
    createWebSocket: (url: string) => new FarSocket(url),
  };
  const client = new BattleClient(new WsBattleTransport(platform as never), platform);
  await client.connect({
    wsUrl: local.url.replace('http', 'ws') + BATTLE_WS_PATH,
    token: player.client.accessToken,
    matchId,
  });
  while (world.isFountainBarrierActive()) world.stepTick();
  client.transport.sendLoadProgress(100);
  const { walk } = client.prediction;
  const corrections = new Set<string>();
  const play = async (ms: number) => {
    // Counts simulated milliseconds, so a slow machine takes longer but plays the same span.
    for (let last = performance.now(), end = last + ms; last < end; ) {
      await sleep(STEP_MS);
      const now = performance.now();
      client.update((now - last) / 1000);
      corrections.add(client.reconciliation.lastReconcile.action);
      last = now;
    }
  };
  await play(1500);
  // Corrections made while the match settles in do not count against the walk.
  corrections.clear();

  const start = { x: hero.x, y: hero.y };
  client.sendCommand({ type: WireCommandType.Move, x: start.x + 350, y: start.y + 350, flags: 0 });
  // Nothing is awaited since the command was sent, so the timer cannot have released it: any
  // movement here is the client's own prediction.
  client.update(0.016);
  expect(walk.x).toBeGreaterThan(start.x + 1);
  await play(2500);
  expect(corrections).not.toContain('snap');
  expect(hero.x).toBeGreaterThan(start.x + 200);
  expect(Math.hypot(walk.x - hero.x, walk.y - hero.y)).toBeLessThan(25);
  client.disconnect();
  await local.close();
});
