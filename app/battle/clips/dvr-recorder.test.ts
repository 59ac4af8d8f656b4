/*
 * Checks which match seconds the recorder can still show as a clip, using a fake browser and a
 * fake view. The tests draw some seconds of a match, pin highlights or pause along the way, and
 * then request a window of match time. Long draws of 160 seconds serve to push out older clips
 * that no highlight holds.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { DvrRecorder } from '#app/battle/clips/dvr-recorder';
import {
  clock,
  draw,
  fakeBrowser,
  listeners,
  restoreBrowser,
  view,
} from '#app/replays/testing/recorded-view';

beforeEach(fakeBrowser);
afterEach(restoreBrowser);

describe('clips', () => {
  it('show the moment itself, and pinned ones are kept longer than others', async () => {
    const recorder = new DvrRecorder(view);
    await draw(22);
    recorder.pinHighlightSoon('kill', 22);
    await draw(160);
    // The window opens at 16 but the clip only at 20, so the offset is 0 and not negative.
    const { clip, offsetRealSec } = (await recorder.requestClipForWindow(16, 26, 'kill'))!;
    expect([Math.round(clip.startMatchSec), Math.round(clip.endMatchSec), offsetRealSec]).toEqual([
      20, 24, 0,
    ]);
    // These seconds were drawn too, but no highlight is named here and newer clips have displaced
    // them.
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
    recorder.pinHighlightSoon('streak', 28);
    await draw(10);
    // The last argument is the moment that the clip must contain: 28, the latest kill, and not the
    // first one at 19.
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
    // Moves one highlight on to 28, while the other still needs the footage around 20.
    recorder.pinHighlightSoon('streak', 28);
    await draw(160);
    const { clip } = (await recorder.requestClipForWindow(14, 24, 'duel', 20))!;
    // Proves that old clips were really released; otherwise the next check would pass without
    // testing anything.
    expect(revoke).toHaveBeenCalled();
    expect(revoke).not.toHaveBeenCalledWith(clip.url);
  });

  it('do not include skipped parts or pauses', async () => {
    const recorder = new DvrRecorder(view);
    await draw(8);
    // The match clock jumps from 8 to 300, so the window from 100 to 110 was never drawn.
    clock.matchSec = 300;
    await draw(4);
    recorder.setPaused(true);
    await vi.advanceTimersByTimeAsync(5000);
    recorder.setPaused(false);
    await draw(4);
    expect(await recorder.requestClipForWindow(100, 110)).toBeUndefined();
    // Recording resumed at 300, so second 301 lies about one second into the clip. The five paused
    // seconds must not add to that.
    expect((await recorder.requestClipForWindow(301, 309))?.offsetRealSec).toBeCloseTo(1, 0);
  });

  it('are not recorded while the view is too slow', async () => {
    const recorder = new DvrRecorder(view);
    await draw(12, 50);
    // The window lies within the twelve drawn seconds, so only the slow drawing explains the
    // missing clip.
    expect(await recorder.requestClipForWindow(2, 12)).toBeUndefined();
  });
});
