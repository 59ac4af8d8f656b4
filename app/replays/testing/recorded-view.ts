import { vi } from 'vitest';

/** Replaces browser objects: every property and every call returns the object itself. */
const anything: never = new Proxy(() => {}, {
  get: (_, key) =>
    key === Symbol.toPrimitive ? () => 0 : key === Symbol.iterator ? [].values.bind([]) : anything,
  set: () => true,
  apply: () => anything,
}) as never;

export class FakeRecorder extends EventTarget {
  static bytes: number;
  static readonly isTypeSupported = (type: string) => type === 'video/webm';
  state = 'recording';
  ondataavailable!: (event: { data: Blob }) => void;
  start() {}
  pause() {}
  resume() {}
  stop() {
    this.state = 'inactive';
    this.ondataavailable({ data: new Blob([new Uint8Array(FakeRecorder.bytes)]) });
    this.dispatchEvent(new Event('stop'));
  }
}

/** Plays whatever was recorded. */
class FakeVideo {
  onseeked!: () => void;
  onloadedmetadata!: () => void;
  set src(_: string) {
    queueMicrotask(() => this.onloadedmetadata());
  }
  set currentTime(_: number) {
    this.onseeked();
  }
}

export const listeners = new Set<(dtSec: number) => void>();
export const clock = { matchSec: 0 };

/** A battle view whose picture can be recorded without a browser. */
export const view = {
  canvas3d: anything,
  canvasOverlay: anything,
  getMatchTimeSec: () => clock.matchSec,
  registerPostRender: (listener: (dtSec: number) => void) => {
    listeners.add(listener);
    return () => listeners.delete(listener);
  },
};

/** A slow device moves the match by less than the time that a frame has taken. */
export async function draw(seconds: number, frameMs = 20, stepMs = frameMs): Promise<void> {
  for (let ms = 0; ms < seconds * 1000; ms += frameMs) {
    await vi.advanceTimersByTimeAsync(frameMs);
    clock.matchSec += stepMs / 1000;
    for (const listener of listeners) listener(stepMs / 1000);
  }
}

/** For `beforeEach`. */
export function fakeBrowser(): void {
  clock.matchSec = 0;
  FakeRecorder.bytes = 5000;
  listeners.clear();
  vi.useFakeTimers();
  vi.stubGlobal('MediaRecorder', FakeRecorder);
  const createElement = (tag: string) => (tag === 'video' ? new FakeVideo() : anything);
  vi.stubGlobal('document', Object.assign(new EventTarget(), { createElement, hidden: false }));
  vi.stubGlobal('innerWidth', 800);
  vi.stubGlobal('fetch', async () => new Response('', { status: 503 }));
}

export function restoreBrowser(): void {
  vi.useRealTimers();
  vi.unstubAllGlobals();
}
