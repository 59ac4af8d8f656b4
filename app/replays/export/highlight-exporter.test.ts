/*
 * Runs whole exports against a simulated browser and view, whose frames the tests draw by hand.
 * The first tests cover recordings that succeed: stopped early, abandoned by the view, or slower
 * than the match. The table then breaks an export at different stages and checks the message as
 * well as the clean-up.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { HighlightExportOptions } from '#app/replays/export/export-records';
import { exportHighlightVideo } from '#app/replays/export/highlight-exporter';
import {
  draw,
  FakeRecorder,
  fakeBrowser,
  listeners,
  restoreBrowser,
  view,
} from '#app/replays/testing/recorded-view';
import type { HighlightMoment } from '#shared/view/spectate-records';

const scene = new EventTarget() as HTMLCanvasElement;
const losePicture = () => scene.dispatchEvent(new Event('webglcontextlost'));

/**
 * The property must change before the event, because the exporter reads `document.hidden` in its
 * listener.
 */
function hidePage(): void {
  Object.assign(document, { hidden: true }).dispatchEvent(new Event('visibilitychange'));
}

beforeEach(fakeBrowser);
afterEach(restoreBrowser);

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

  // The two answers differ in size, so 6000 bytes prove which one became the film. The line at 3
  // seconds was never reached and is therefore not reported as missing.
  it('that is stopped early keeps the lines so far, and a final version replaces the recording', async () => {
    vi.stubGlobal(
      'fetch',
      async (path: string) =>
        new Response(new Uint8Array(path.includes('v1') ? 4095 : 6000), {
          headers: { 'Content-Type': 'video/mp4' },
        }),
    );
    const { promise, stopEarly } = start();
    await draw(2);
    stopEarly();
    const missingTracks = [{ cueId: 'at0', reason: 'audio_context_unavailable' }];
    expect(await promise).toMatchObject({ durationSec: 2, ext: 'mp4', sizeBytes: 6000, missingTracks });
  });

  // After one drawn second of four, the watchdog needs 3.15 idle seconds to reach 4.15. Its next
  // check comes within 250 ms, so 3400 ms are enough.
  it('ends by itself when the view stops drawing', async () => {
    const { promise } = start();
    await draw(1);
    await vi.advanceTimersByTimeAsync(3400);
    expect(await promise).toMatchObject({ ext: 'webm', mastered: false });
  });

  // The reported times are those of the recording, not of the match, so the line planned for 3
  // seconds comes later.
  it('contains the whole highlight, even if the device shows it more slowly, and its lines wait', async () => {
    const { promise } = start();
    await draw(10, 1000, 500);
    const { durationSec, effectiveCues } = await promise;
    expect(durationSec).toBeGreaterThan(7);
    expect(effectiveCues[1]!.startSec).toBeGreaterThan(5);
  });

  // Each row has a part of the message, changed options and a mishap, which receives the export's
  // `cancel`.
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
    // The handler is attached before the mishap, so that an early rejection is not reported as
    // unhandled.
    const failure = promise.catch(String);
    await mishap?.(cancel);
    await draw(5);
    expect(await failure).toContain(words);
    expect([listeners.size, vi.getTimerCount()]).toEqual([0, 0]);
  });
});
