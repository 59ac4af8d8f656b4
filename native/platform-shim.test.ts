/*
 * Checks the two services that `HostPlatformShim` offers to the battle code: timers that run when
 * `runDueTimers` is called, and a socket whose traffic passes through `deliver` and
 * `takeOutgoing`.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { HostPlatformShim } from '#native/platform-shim';

// Freezes the clock, so time moves just where a test sets it.
beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

test('timers run in order when they are due, and one that starts itself again does not block the others', () => {
  const platform = new HostPlatformShim();
  const ran: string[] = [];
  platform.setTimeout(() => {
    ran.push('first');
    platform.setTimeout(() => ran.push('set by the first'), 0);
  }, 10);
  const dropped = platform.setTimeout(() => ran.push('dropped'), 5);
  platform.setTimeout(() => ran.push('late'), 20);
  platform.clearTimeout(dropped);
  platform.runDueTimers();
  expect(ran).toEqual([]);
  // After 12 ms the timer of 10 is due and that of 20 is not.
  vi.setSystemTime(Date.now() + 12);
  platform.runDueTimers();
  expect(ran).toEqual(['first', 'set by the first']);

  platform.reset();
  const again = () => platform.setTimeout(again, 0);
  // Timer ids go on rising after a reset, so an old id can't match a new timer.
  expect(again()).toBeGreaterThan(dropped);
  platform.runDueTimers();
  expect(ran).not.toContain('late');
});

test('a socket carries whole messages of bytes, until another takes its place', () => {
  const platform = new HostPlatformShim();
  // Without a socket, an event must simply be ignored.
  platform.deliver('open', '');
  const socket = platform.createWebSocket('ws://first');
  const heard: number[][] = [];
  socket.onmessage = ({ data }: { data: ArrayBuffer }) => heard.push([...new Uint8Array(data)]);
  // Each character carries one byte, its low eight bits: 0x100 becomes 0.
  platform.deliver('message', '\u0000ÿ\u0080\u0100');
  expect(heard).toEqual([[0, 255, 128, 0]]);
  socket.send(new Uint8Array([1, 2]));
  socket.send(new Uint8Array([3]));
  expect([platform.takeOutgoing(), platform.takeOutgoing()]).toEqual([[[1, 2], [3]], []]);

  // Still waiting when the second socket is created, and therefore discarded.
  socket.send(new Uint8Array([4]));
  const next = platform.createWebSocket('ws://second');
  expect(platform.takeOutgoing()).toEqual([]);
  // When the first socket reports its end late, the second one must not react.
  socket.close();
  expect([platform.socketEpoch, platform.closeSocketEpoch]).toEqual([2, 1]);
  platform.deliver('open', '');
  expect([socket.readyState, next.readyState]).toEqual([3, 1]);
});
