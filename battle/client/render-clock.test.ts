/*
 * Drives a real `RenderClock` and `SnapshotBuffer` with simulated time, so each expectation
 * depends only on the frames and steps given. For live matches, a helper alternates between the
 * arrival of a tick's frame and two display steps, and reports how far each step moved the clock.
 * The replay cases instead move a playhead by hand and call `stepReplay` directly. They share that
 * playhead and one decoder state, while each has its own clock and buffer.
 */
import { describe, expect, it } from 'vitest';
import { RenderClock, type ReplayPlayhead } from '#battle/client/render-clock';
import { SnapshotBuffer } from '#battle/client/snapshot-buffer';
import { createSnapshotDecodeState } from '#shared/wire/snapshot-state';

const FRAME_SEC = 1 / 60;

/** A clock that receives a frame for each tick and is stepped with each display frame. */
class RunningClock {
  readonly clock = new RenderClock();
  readonly buffer = new SnapshotBuffer();
  readonly state = createSnapshotDecodeState();
  nowMs = 100_000;

  constructor(readonly mode: 'online' | 'offline_core' = 'offline_core') {}

  /** Runs for a number of ticks in real time, while the match advances `rate` ticks in each. */
  run(ticks: number, rate = 1, onStep: (stepMs: number) => void = () => {}): this {
    for (let i = 0; i < ticks; i++) {
      this.receive(rate);
      this.draw(onStep);
    }
    return this;
  }

  /** The frames of so many ticks arrive together with the last of them. */
  stall(ticks: number): this {
    // Time passes without frames first; then all of them arrive at the same `nowMs`, so the first
    // is the latest and each further one is less late.
    for (let i = 0; i < ticks; i++) this.draw();
    for (let i = 0; i < ticks; i++) this.receive();
    return this;
  }

  private receive(rate = 1): void {
    this.state.lastTick += rate;
    // At a rate of 0.5 only every second call yields a whole tick and thus a frame; at 4 each
    // frame is four ticks after the last.
    if (!Number.isInteger(this.state.lastTick)) return;
    const frameMs = this.clock.noteLiveFrame(this.state.lastTick, this.mode, this.nowMs);
    this.buffer.store(this.state, frameMs, 0);
  }

  private draw(onStep: (stepMs: number) => void = () => {}): void {
    for (let half = 0; half < 2; half++) {
      this.nowMs += FRAME_SEC * 1000;
      const before = this.clock.smoothRenderTimeMs;
      this.clock.stepSmooth(this.buffer, this.mode, this.nowMs, FRAME_SEC);
      onStep(this.clock.smoothRenderTimeMs - before);
    }
  }

  /**
   * Positive while the clock is behind the newest frame; needs at least one stored frame.
   */
  get lagMs(): number {
    return this.buffer.newest!.serverTimeMs - this.clock.smoothRenderTimeMs;
  }
}

describe('the delay of an online view', () => {
  // 70 + 1.9 * 10 + 15 = 104; without jitter or distance the minimum of 70 remains; 70 + 190 + 35
  // = 295 is limited to 200.
  it.each([
    [130, 10, 104],
    [60, 0, 70],
    [200, 100, 200],
  ])('for a round trip of %i ms and a jitter of %i ms is %i ms', (rttMs, jitterMs, delayMs) => {
    const clock = new RenderClock();
    clock.adaptDelay(rttMs, jitterMs, FRAME_SEC);
    expect(Math.abs(clock.adaptiveInterpDelayMs - 100)).toBeLessThanOrEqual(0.5);
    // Each call changes the delay by at most 0.5 ms, so the longest way, from 100 to 200, takes
    // 200 calls.
    for (let i = 0; i < 400; i++) clock.adaptDelay(rttMs, jitterMs, FRAME_SEC);
    expect(clock.adaptiveInterpDelayMs).toBeCloseTo(delayMs);
  });
});

describe('the clock of a live match', () => {
  it('runs evenly a little behind the newest frame', () => {
    const running = new RunningClock().run(60);
    running.run(60, 1, (stepMs) => expect(stepMs).toBeCloseTo(FRAME_SEC * 1000, 0));
    expect(running.lagMs).toBeGreaterThan(-10);
    expect(running.lagMs).toBeLessThan(55);
  });

  it('speeds up after a small gap and skips a large one', () => {
    const running = new RunningClock().run(30);
    const { clock } = running;
    // Less than the local jump limit of 95 ms, so the clock catches up by running at most 4%
    // faster. The further 100 ms below exceed the limit and are skipped in one step.
    clock.smoothRenderTimeMs -= 60;
    running.run(1, 1, (stepMs) => expect(stepMs / (FRAME_SEC * 1000)).toBeCloseTo(1.04, 1));
    clock.smoothRenderTimeMs -= 100;
    running.run(1);
    expect(running.lagMs).toBeLessThan(55);
  });

  it.each(['online', 'offline_core'] as const)('shows the present again after a stall (%s)', (mode) => {
    // Covers stalls on both sides of the anchor's jump limits, 220 ms locally and 260 ms online.
    for (let ticks = 3; ticks < 60; ticks++) {
      const running = new RunningClock(mode).run(60);
      const { lagMs } = running;
      expect(running.stall(ticks).run(15).lagMs - lagMs).toBeLessThan(60);
    }
  });

  it('does not run ahead of a match that a busy server plays too slowly', () => {
    // The first slow ticks bring the average lateness past 40 ms; from then on `stepSmooth` holds
    // the clock at the newest frame.
    const running = new RunningClock('online').run(60).run(60, 0.5);
    running.run(120, 0.5, () => expect(running.lagMs).toBeGreaterThanOrEqual(0));
  });

  it.each([4, 0.25])('keeps pace with a match that is played at %f times its speed', (rate) => {
    const running = new RunningClock().run(10);
    running.clock.setSpectatePlaybackRate(rate, running.nowMs);
    running.run(40, rate);
    running.run(80, rate, (stepMs) => {
      // Leaves room for the 4% speed correction, but not for a jump.
      expect(stepMs / (FRAME_SEC * 1000 * rate)).toBeGreaterThan(0.95);
      expect(stepMs / (FRAME_SEC * 1000 * rate)).toBeLessThan(1.05);
    });
  });

  it.each([
    ['soon', 1],
    [20, 8],
    [0.1, 0.25],
  ])('takes a playback rate of %s as %f', (asked, rate) => {
    const clock = new RenderClock();
    clock.setSpectatePlaybackRate(asked, 0);
    expect(clock.spectatePlaybackRate).toBe(rate);
  });
});

describe('the clock of a replay', () => {
  const state = createSnapshotDecodeState();
  const playhead = { at: 1000, paused: false };
  const replay: ReplayPlayhead = {
    getPlayheadMs: () => playhead.at,
    getDurationMs: () => 5000,
    getPlaybackRate: () => 1,
    isPaused: () => playhead.paused,
  };

  it('follows the playhead evenly, stops during a pause and starts again after a jump', () => {
    const clock = new RenderClock();
    const buffer = new SnapshotBuffer();
    for (let i = 0; i < 5; i++) buffer.store(state, 800 + 50 * i, 0);
    clock.stepReplay(buffer, replay, FRAME_SEC);
    expect(clock.replayRenderTimeMs).toBe(1000);

    for (let i = 0; i < 90; i++) {
      playhead.at += FRAME_SEC * 1000;
      // A frame every 50 ms gives a lag of 1.18 * 50 = 59 ms, which the limits of 40 and 80 below
      // enclose.
      if (i % 3 === 0) buffer.store(state, playhead.at, 0);
      const before = clock.replayRenderTimeMs;
      clock.stepReplay(buffer, replay, FRAME_SEC);
      expect(clock.replayRenderTimeMs - before).toBeLessThanOrEqual(1.25 * FRAME_SEC * 1000 + 0.01);
      // At first the clock has no lag yet and may stand still at the newest frame.
      if (i > 10) expect(clock.replayRenderTimeMs).toBeGreaterThan(before);
    }
    expect(playhead.at - clock.replayRenderTimeMs).toBeGreaterThan(40);
    expect(playhead.at - clock.replayRenderTimeMs).toBeLessThan(80);

    playhead.paused = true;
    const stoodAt = clock.replayRenderTimeMs;
    clock.stepReplay(buffer, replay, FRAME_SEC);
    expect(clock.replayRenderTimeMs).toBe(stoodAt);

    // A playhead that moves back counts as a jump even during a pause; 500 is before all buffered
    // frames, so the oldest is shown.
    playhead.at = 500;
    clock.stepReplay(buffer, replay, FRAME_SEC);
    expect(clock.replayRenderTimeMs).toBe(buffer.oldest!.serverTimeMs);
  });

  it('arrives at the last frame, although the replay pauses at its end', () => {
    const clock = new RenderClock();
    const buffer = new SnapshotBuffer();
    for (let i = 0; i < 5; i++) buffer.store(state, 4800 + 50 * i, 0);
    Object.assign(playhead, { at: 4900, paused: false });
    clock.stepReplay(buffer, replay, FRAME_SEC);
    // 100 ms ahead is not yet a jump. At the end the lag is dropped and the pause ignored, so
    // steps of 16.7 ms arrive well within ten calls.
    Object.assign(playhead, { at: 5000, paused: true });
    for (let i = 0; i < 10; i++) clock.stepReplay(buffer, replay, FRAME_SEC);
    expect(clock.replayRenderTimeMs).toBe(5000);
  });
});
