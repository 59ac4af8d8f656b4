import { expect, test, vi } from 'vitest';
import { useBattle } from '#app/battle/battle-model';
import { followWakeLock } from '#app/boot/wake-lock';

test('a phone stays awake for minutes after a touch and while a film plays, but not when it is left lying', async () => {
  vi.useFakeTimers();
  const page = new EventTarget();
  let locks = 0;
  const request = async () => {
    locks++;
    return { release: async () => locks-- };
  };
  vi.stubGlobal('document', page);
  vi.stubGlobal('addEventListener', page.addEventListener.bind(page));
  vi.stubGlobal('navigator', { wakeLock: { request } });
  const locksAfter = async (minutes: number) => {
    await vi.advanceTimersByTimeAsync(minutes * 60_000);
    return locks;
  };
  followWakeLock();
  expect(await locksAfter(4)).toBe(1);
  page.dispatchEvent(new Event('pointerdown'));
  expect(await locksAfter(4)).toBe(1);
  useBattle.setState({ launch: { kind: 'replay', modeId: 'classic_5v5', spectate: true } });
  expect(await locksAfter(60)).toBe(1);
  useBattle.setState({ playback: { paused: true, rate: 1 } });
  expect(await locksAfter(6)).toBe(0);
});
