/*
 * Drives a WorkerMatch directly, with a callback in place of the page, and judges it by the
 * messages it posts and by the number of pending fake timers. The first test follows a match from
 * loading through a pause to its end, the second one that enters with a replayed past.
 */
import { afterEach, expect, test, vi } from 'vitest';
import type { LocalCoreInMessage } from '#battle/worker/protocol';
import { WorkerMatch } from '#battle/worker/worker-match';
import { encodeCommandBatch } from '#shared/wire/command-codec';
import { WireCommandType } from '#shared/wire/wire-enums';

afterEach(() => vi.useRealTimers());

test('a match that stands still wakes nobody, but takes orders and goes on at once', () => {
  vi.useFakeTimers();
  let frames = 0;
  const match = new WorkerMatch(({ t }) => void (t === 'frame' && frames++));
  const timersAfter = (message: LocalCoreInMessage) => {
    match.receive(message);
    return vi.getTimerCount();
  };
  const framesIn = (ms: number) => {
    frames = 0;
    vi.advanceTimersByTime(ms);
    return frames;
  };
  expect(timersAfter({ t: 'start', config: { seed: 7, waitForLoadReady: true } })).toBe(0);
  expect(timersAfter({ t: 'load_progress', pct: 100 })).toBe(1);
  expect(framesIn(1000)).toBeGreaterThan(28);

  expect(timersAfter({ t: 'pause', paused: true })).toBe(0);
  frames = 0;
  const order = { type: WireCommandType.LevelUp, slot: 0, seq: 1 } as const;
  const bytes = encodeCommandBatch({ sessionEpoch: 1, clientTick: 0, commands: [order] });
  // The paused match has no timer, so the one frame expected here comes from handling the order
  // itself.
  match.receive({ t: 'cmd', bytes });
  expect(frames).toBe(1);
  expect(timersAfter({ t: 'pause', paused: false })).toBe(1);
  // In 42 ms the 8 ms interval fires five times, yet these short steps add up to a single frame.
  expect(framesIn(42)).toBe(1);

  match.receive({ t: 'vote', voteKind: 1 });
  // Ten milliseconds leave room for one step, which finds the match over and clears the interval.
  framesIn(10);
  expect(vi.getTimerCount()).toBe(0);
});

test('a match that was replayed in advance goes on at once', () => {
  vi.useFakeTimers();
  const heard: string[] = [];
  const match = new WorkerMatch((message) => heard.push(message.t === 'notice' ? message.code : message.t));
  const config = { modeId: 'classic_1v1', seed: 7, unfinished: [{ seed: 7, ticks: 600, orders: '' }] };
  match.receive({ t: 'replay', config });
  expect(heard).toEqual(['match_replayed', 'match_replayed']);
  match.receive({ t: 'start', config });
  expect(heard[2]).toBe('welcome');
  expect(heard).toContain('frame');
});
