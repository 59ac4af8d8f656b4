/*
 * Turns a stretch of a live media stream into one finished film, or into nothing if too little was
 * drawn. Recording begins in the constructor. From then on the owner reports drawn frames, which
 * move the end in match time, and passes on pauses, so that only running time is counted. Sealing
 * stops the recorder, waits for its last data and builds the film, while a plain stop leaves the
 * data unused.
 */
import type { Film } from '#app/battle/clips/clip-shelf';
import { withKnownLength } from '#app/replays/webm-length';

const BITS_PER_SECOND = 1_450_000;
const PIECE_MS = 1000;
/**
 * Shorter recordings are discarded. If drawing is too slow, they contain only a still picture, and replaying
 * the match looks better.
 */
const LEAST = { bytes: 2048, fps: 4, sec: 0.4 };

/** One recording made with the platform's recorder. */
export class DvrSlot {
  readonly startWallMs = performance.now();
  private readonly recorder: MediaRecorder;
  private readonly chunks: Blob[] = [];
  private readonly stopped: Promise<unknown>;
  private endMatchSec: number;
  private frames = 0;
  private recordedMs = 0;
  /** Undefined while paused. */
  private runningSinceMs: number | undefined = this.startWallMs;

  constructor(
    stream: MediaStream,
    private readonly mimeType: string,
    readonly startMatchSec: number,
  ) {
    this.endMatchSec = startMatchSec;
    this.recorder = new MediaRecorder(stream, { mimeType, videoBitsPerSecond: BITS_PER_SECOND });
    this.recorder.ondataavailable = ({ data }) => this.chunks.push(data);
    // Registered before the start, so the event is not missed if stop is called long before seal
    // waits for it.
    this.stopped = new Promise((resolve) => this.recorder.addEventListener('stop', resolve));
    this.recorder.start(PIECE_MS);
  }

  noteFrame(matchSec: number): void {
    this.frames++;
    this.endMatchSec = matchSec;
  }

  setPaused(isPaused: boolean): void {
    const now = performance.now();
    // While paused, this adds zero, so a second pause in a row counts no time twice.
    this.recordedMs += now - (this.runningSinceMs ?? now);
    this.runningSinceMs = isPaused ? undefined : now;
    if (this.recorder.state !== 'inactive') this.recorder[isPaused ? 'pause' : 'resume']();
  }

  stop(): void {
    if (this.recorder.state !== 'inactive') this.recorder.stop();
  }

  async seal(): Promise<Film | undefined> {
    this.stop();
    this.setPaused(true);
    await this.stopped;
    const { startMatchSec, endMatchSec } = this;
    const durationRealSec = Math.max(LEAST.sec, this.recordedMs / 1000);
    const recorded = new Blob(this.chunks, { type: this.mimeType });
    // Ten recorded seconds need at least 40 frames.
    if (recorded.size <= LEAST.bytes || this.frames < LEAST.fps * durationRealSec) return undefined;
    return {
      blob: await withKnownLength(recorded, durationRealSec),
      startMatchSec,
      endMatchSec,
      durationRealSec,
    };
  }
}
