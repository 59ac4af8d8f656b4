/*
 * Runs the real wake lock code against a fake page, a fake clock and a browser that refuses locks
 * until the first touch, and counts the locks still held.
 */
import { expect, test, vi } from 'vitest';
import { useBattle } from '#app/battle/battle-model';
import { followWakeLock } from '#app/boot/wake-lock';

class Lock {
  released = false;
  async release() {
    this.released = true;
  }
}

test('a phone stays awake for minutes after a touch and while a film plays, but not when it is left lying', async () => {
  vi.useFakeTimers();
  // A bare `EventTarget` has no `hidden`, so the code under test takes this page for a visible
  // one.
  const page = new EventTarget();
  const locks: Lock[] = [];
  let isTouched = false;
  const request = async () => {
    if (!isTouched) throw new Error('NotAllowedError');
    locks.push(new Lock());
    return locks.at(-1);
  };
  vi.stubGlobal('document', page);
  vi.stubGlobal('addEventListener', page.addEventListener.bind(page));
  vi.stubGlobal('navigator', { wakeLock: { request } });
  const locksAfter = async (minutes: number) => {
    await vi.advanceTimersByTimeAsync(minutes * 60_000);
    return locks.filter(({ released }) => !released).length;
  };
  followWakeLock();
  expect(await locksAfter(4)).toBe(0);
  isTouched = true;
  page.dispatchEvent(new Event('touchstart'));
  page.dispatchEvent(new Event('touchend'));
  expect(await locksAfter(4)).toBe(1);
  // The browser takes the lock from a hidden page.
  locks[0]!.released = true;
  page.dispatchEvent(new Event('visibilitychange'));
  expect(await locksAfter(4)).toBe(1);
  useBattle.setState({ launch: { kind: 'replay', modeId: 'classic_5v5', spectate: true } });
  // An hour is many times the patience of five minutes, so the timer must keep renewing itself.
  expect(await locksAfter(60)).toBe(1);
  useBattle.setState({ playback: { paused: true, rate: 1 } });
  // Six minutes are enough for the running timer to fire once and find the film paused.
  expect(await locksAfter(6)).toBe(0);
});
