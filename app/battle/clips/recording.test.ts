/*
 * Tests the battle recorder and the highlight export with fakes in place of the browser's
 * recorder, video, document and clock. Drawing is simulated by a helper that moves timers and
 * match time forward together and then calls the registered render listeners, from which the
 * recorder takes its frames. Match time, listeners and the size of recorded data are shared
 * between the tests, so they are reset before each one.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { DvrRecorder } from '#app/battle/clips/dvr-recorder';
import type { HighlightExportOptions } from '#app/replays/export/export-records';
import { exportHighlightVideo } from '#app/replays/export/highlight-exporter';
import type { HighlightMoment } from '#shared/view/spectate-records';

/** Replaces browser objects: every property and every call returns the object itself. */
const anything: never = new Proxy(() => {}, {
  // As a number it counts as 0, and loops over it end at once because it iterates as an empty
  // list. Awaiting it would never finish, since its then calls nothing back.
  get: (_, key) =>
    key === Symbol.toPrimitive ? () => 0 : key === Symbol.iterator ? [].values.bind([]) : anything,
  // Without true, an assignment would throw in strict mode.
  set: () => true,
  apply: () => anything,
}) as never;

class FakeRecorder extends EventTarget {
  /**
   * Size of the data that a recording delivers when it stops. The usual 5000 is enough for a slot
   * to be kept.
   */
  static bytes: number;
  /**
   * Rejects the recorder's first choice, which names a codec, so the second one is used.
   */
  static readonly isTypeSupported = (type: string) => type === 'video/webm';
  state = 'recording';
  ondataavailable!: (event: { data: Blob }) => void;
  start() {}
  pause() {}
  resume() {}
  stop() {
    // The order matters: the state is inactive first, then the data arrives, then the event.
    // DvrSlot reads its pieces as soon as the event has come.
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
    // Delayed, so that the handler may also be assigned after the source.
    queueMicrotask(() => this.onloadedmetadata());
  }
  set currentTime(_: number) {
    this.onseeked();
  }
}

const listeners = new Set<() => void>();
let matchSec = 0;
const view = {
  canvas3d: anything,
  canvasOverlay: anything,
  getMatchTimeSec: () => matchSec,
  registerPostRender: (listener: () => void) => {
    listeners.add(listener);
    return () => listeners.delete(listener);
  },
};

/**
 * Two seconds at the usual 20 ms make 100 frames. Advancing only the timers, without this
 * function, imitates a view that no longer draws.
 */
async function draw(seconds: number, frameMs = 20): Promise<void> {
  for (let ms = 0; ms < seconds * 1000; ms += frameMs) {
    await vi.advanceTimersByTimeAsync(frameMs);
    matchSec += frameMs / 1000;
    for (const listener of listeners) listener();
  }
}

/**
 * A real event target, because the loss of the picture must reach the listeners on the canvas.
 */
const scene = new EventTarget() as HTMLCanvasElement;
const losePicture = () => scene.dispatchEvent(new Event('webglcontextlost'));

function hidePage(): void {
  Object.assign(document, { hidden: true }).dispatchEvent(new Event('visibilitychange'));
}

beforeEach(() => {
  matchSec = 0;
  FakeRecorder.bytes = 5000;
  listeners.clear();
  vi.useFakeTimers();
  vi.stubGlobal('MediaRecorder', FakeRecorder);
  const createElement = (tag: string) => (tag === 'video' ? new FakeVideo() : anything);
  vi.stubGlobal('document', Object.assign(new EventTarget(), { createElement, hidden: false }));
  vi.stubGlobal('innerWidth', 800);
  // Requests to the server fail unless a test replaces this.
  vi.stubGlobal('fetch', async () => new Response('', { status: 503 }));
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

describe('clips', () => {
  it('show the moment itself, and pinned ones are kept longer than others', async () => {
    const recorder = new DvrRecorder(view);
    await draw(22);
    // The first slot runs from about 2.5 s to 20.5 s, the second begins near 20 s. The pin takes
    // effect at 24.2 s and seals the second slot early, so its clip covers 20 to 24. The window
    // asked for below begins before the clip, hence the offset 0.
    recorder.pinHighlightSoon('kill', 22);
    await draw(160);
    const { clip, offsetRealSec } = (await recorder.requestClipForWindow(16, 26, 'kill'))!;
    expect([Math.round(clip.startMatchSec), Math.round(clip.endMatchSec), offsetRealSec]).toEqual([
      20, 24, 0,
    ]);
    expect(await recorder.requestClipForWindow(24, 34)).toBeUndefined();
    expect(await recorder.requestClipForWindow(130, 140)).toBeDefined();
    recorder.dispose();
    expect([await recorder.requestClipForWindow(16, 26, 'kill'), listeners.size]).toEqual([undefined, 0]);
  });

  it('show the last kill of a highlight that grows', async () => {
    const recorder = new DvrRecorder(view);
    await draw(19);
    recorder.pinHighlightSoon('streak', 19);
    await draw(9);
    // The first slot ended near 20.5 s and cannot show a kill at 28 s, so the highlight needs a
    // later clip.
    recorder.pinHighlightSoon('streak', 28);
    await draw(10);
    const { clip } = (await recorder.requestClipForWindow(13, 32.5, 'streak', 28))!;
    expect(clip.startMatchSec).toBeLessThan(28);
    expect(clip.endMatchSec).toBeGreaterThan(28);
  });

  it('stay for a highlight when another one of the same clip grows', async () => {
    const revoke = vi.spyOn(URL, 'revokeObjectURL');
    const recorder = new DvrRecorder(view);
    await draw(19);
    recorder.pinHighlightSoon('streak', 19);
    await draw(1);
    recorder.pinHighlightSoon('duel', 20);
    await draw(8);
    recorder.pinHighlightSoon('streak', 28);
    await draw(160);
    const { clip } = (await recorder.requestClipForWindow(14, 24, 'duel', 20))!;
    // Shows that clips were really dropped in the meantime. Otherwise the next check would prove
    // nothing.
    expect(revoke).toHaveBeenCalled();
    expect(revoke).not.toHaveBeenCalledWith(clip.url);
  });

  it('do not include skipped parts or pauses', async () => {
    const recorder = new DvrRecorder(view);
    await draw(8);
    // A jump of more than 1.5 s drops the running slot. The next one starts near 300 s, so a
    // window from 301 s has an offset of about 1 s.
    matchSec = 300;
    await draw(4);
    recorder.setPaused(true);
    await vi.advanceTimersByTimeAsync(5000);
    recorder.setPaused(false);
    await draw(4);
    expect(await recorder.requestClipForWindow(100, 110)).toBeUndefined();
    expect((await recorder.requestClipForWindow(301, 309))?.offsetRealSec).toBeCloseTo(1, 0);
  });

  it('are not recorded while the view is too slow', async () => {
    const recorder = new DvrRecorder(view);
    // Nine steps of 50 ms lift the average from 16.7 to about 37 ms, above the limit of 36. The
    // few frames recorded before that are too few for a clip.
    await draw(12, 50);
    expect(await recorder.requestClipForWindow(2, 12)).toBeUndefined();
  });
});

describe('an export', () => {
  const start = (changes: Partial<HighlightExportOptions> = {}) =>
    exportHighlightVideo({
      ...view,
      aspect: '16:9',
      quality: '720p',
      fps: 30,
      durationSec: 4,
      highlight: { titleZh: '', timeSec: 0 } as HighlightMoment,
      blueTeamName: '',
      redTeamName: '',
      cues: [0, 3].map((startSec) => ({
        id: `at${startSec}`,
        text: '好',
        speakerId: 'lingxi',
        emotion: 'calm',
        gender: 'female',
        startSec,
        endSec: startSec + 1,
      })),
      getHudSnapshot: () => undefined,
      includeCasterVoice: true,
      includeMicVoiceover: false,
      monitorVoiceLive: false,
      ...changes,
    });

  it('that is stopped early keeps the lines so far, and a final version replaces the recording', async () => {
    vi.stubGlobal(
      'fetch',
      async (path: string) =>
        new Response(new Uint8Array(path.includes('v1') ? 4095 : 6000), {
          headers: { 'Content-Type': 'video/mp4' },
        }),
    );
    const { promise, stopEarly } = start();
    // By now only the line at 0 s has begun, so the one at 3 s must not be reported as missing.
    await draw(2);
    stopEarly();
    const missingTracks = [{ cueId: 'at0', reason: 'audio_context_unavailable' }];
    expect(await promise).toMatchObject({ durationSec: 2, ext: 'mp4', sizeBytes: 6000, missingTracks });
  });

  it('ends by itself when the view stops drawing', async () => {
    const { promise } = start();
    await draw(1);
    await vi.advanceTimersByTimeAsync(3200);
    expect(await promise).toMatchObject({ ext: 'webm', mastered: false });
  });

  // Each row gives words of the expected error, changed options and what goes wrong after the
  // start.
  it.each<[string, Partial<HighlightExportOptions>, ((cancel: () => void) => unknown)?]>([
    ['已取消导出', {}, (cancel) => cancel()],
    ['已取消导出', {}, (cancel) => draw(1).then(cancel)],
    ['历史高光定位失败', { onReadyToStartCapture: () => false }],
    ['回放首帧与所选片段不符', { confirmFirstFrame: () => false }],
    ['等待回放首帧超时', {}, () => vi.advanceTimersByTimeAsync(4100)],
    ['游戏切到后台', {}, () => draw(1).then(hidePage)],
    ['视频录制中断', {}, () => Object.assign(FakeRecorder, { bytes: 100 })],
    ['视频录制中断', { canvas3d: scene }, () => draw(1).then(losePicture)],
  ])('fails with %s and releases the view', async (words, changes, mishap) => {
    const { promise, cancel } = start(changes);
    // Attached at once, because the promise may be rejected while the mishap or the drawing is
    // still running.
    const failure = promise.catch(String);
    await mishap?.(cancel);
    await draw(5);
    expect(await failure).toContain(words);
    expect([listeners.size, vi.getTimerCount()]).toEqual([0, 0]);
  });
});
