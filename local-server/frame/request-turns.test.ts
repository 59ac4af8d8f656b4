import { setImmediate as nextTurn } from 'node:timers/promises';
import { expect, test, vi } from 'vitest';
import { awaitTurn } from './request-turns';
import { Server } from './server';

test('a crowd of requests holds up neither running matches nor another address', async () => {
  const server = new Server(undefined as never, '');
  const order: string[] = [];
  const match = setInterval(() => order.push('match'), 1);
  const request = async (address: string) => {
    await awaitTurn(server, address);
    // Blocks the event loop for 3 ms, so the 1 ms interval is due again before the next turn.
    for (const start = performance.now(); performance.now() < start + 3; );
    order.push(address);
  };
  await Promise.all(['crowd', 'crowd', 'crowd', 'friend'].map(request));
  clearInterval(match);
  expect(order.filter((who) => who !== 'match')).toEqual(['crowd', 'friend', 'crowd', 'crowd']);
  // Four requests leave three gaps. Ticks before the first request depend on timing and are cut
  // off.
  expect(order.slice(order.indexOf('crowd')).filter((who) => who === 'match')).toHaveLength(3);
});

test('a request that waits when the server closes is not begun without its data', async () => {
  const server = new Server({ close() {} } as never, '');
  const begin = vi.fn();
  void awaitTurn(server, 'player').then(begin);
  server.close();
  // The immediate scheduled by `awaitTurn` still fires, but finds the line emptied.
  await nextTurn();
  await nextTurn();
  expect(begin).not.toHaveBeenCalled();
});
