import { type ClipAnswer, ClipShelf, LEAD_SEC } from '#app/battle/clips/clip-shelf';
import { DvrSlot } from '#app/battle/clips/dvr-slot';
import {
  copyView,
  createFilmSurface,
  type RegisterPostRender,
  type ViewCanvases,
} from '#app/replays/view-frame';
import { clamp } from '#core/kernel/geometry';

export interface DvrRecorderOptions extends ViewCanvases {
  getMatchTimeSec(): number;
  registerPostRender: RegisterPostRender;
}

const FRAME = { width: 640, height: 360, fps: 20 };
const SLOT = { durationMs: 18_000, overlapMs: 450, youngestSealedMs: 1200 };
const START_DELAY_MS = 2500;
const PIN_DELAY_SEC = 2.2;
/**
 * Limits by the average time between frames: fewer frames are recorded while drawing is slow, and none while
 * it is very slow.
 */
const EASE = { busyMs: 25, busySpacingMs: 75, strugglingMs: 36, restMs: 3000 };
/** Between two frames, the match clock never moves this far, even at the fastest playback rate. */
const CLOCK_JUMP_SEC = 1.5;
const MIME_TYPES = ['video/webm;codecs=vp8', 'video/webm', 'video/mp4'];

/**
 * Records a battle as short overlapping clips, so that highlights can be replayed while the match continues.
 */
export class DvrRecorder {
  private readonly mimeType = MIME_TYPES.find((type) => globalThis.MediaRecorder?.isTypeSupported(type));
  private readonly shelf = new ClipShelf();
  /** Oldest first. There are two while a new slot replaces an old one. */
  private readonly slots = new Set<DvrSlot>();
  private readonly timers = new Set<ReturnType<typeof setTimeout>>();
  /** Resolves when all finished slots are available as clips. */
  private shelving: Promise<unknown> = Promise.resolve();
  private capture:
    | { surface: CanvasRenderingContext2D; stream: MediaStream; unsubscribe(): void }
    | undefined;
  private lastMatchSec = 0;
  private lastDrawMs = 0;
  private lastRenderCbMs = 0;
  private emaFrameMs = 16.7;
  private autoBackpressureUntilMs = 0;
  private paused = false;
  private disposed = false;

  constructor(private readonly view: DvrRecorderOptions) {
    if (this.mimeType) this.after(START_DELAY_MS, () => this.startCapture());
  }

  pinHighlightSoon(highlightId: string, timeSec: number): void {
    this.after(PIN_DELAY_SEC * 1000, () =>
      this.requestClipForWindow(Math.max(0, timeSec - LEAD_SEC), timeSec + PIN_DELAY_SEC, highlightId),
    );
  }

  /**
   * Returns undefined if no clip shows the moment. If only the current slot does, the slot is finished early.
   */
  async requestClipForWindow(
    startSec: number,
    endSec: number,
    highlightId?: string,
    momentSec = Math.min(startSec + LEAD_SEC, endSec),
  ): Promise<ClipAnswer | undefined> {
    const stretch = { startSec, endSec, momentSec };
    await this.shelving;
    const shelved = this.shelf.take(stretch, highlightId);
    if (shelved) return shelved;
    const running = [...this.slots].find(
      ({ startMatchSec, startWallMs }) =>
        startMatchSec <= momentSec && performance.now() - startWallMs >= SLOT.youngestSealedMs,
    );
    if (running) this.sealSlot(running);
    await this.shelving;
    return this.shelf.take(stretch, highlightId);
  }

  setPaused(paused: boolean): void {
    if (paused === this.paused) return;
    this.paused = paused;
    this.lastRenderCbMs = 0;
    for (const slot of this.slots) slot.setPaused(paused);
  }

  dispose(): void {
    this.disposed = true;
    for (const timer of this.timers) clearTimeout(timer);
    this.dropSlots();
    this.capture?.unsubscribe();
    for (const track of this.capture?.stream.getTracks() ?? []) track.stop();
    this.capture = undefined;
    this.shelf.clear();
  }

  private startCapture(): void {
    const surface = createFilmSurface(FRAME.width, FRAME.height);
    if (!surface?.canvas.captureStream) return;
    surface.imageSmoothingQuality = 'low';
    const stream = surface.canvas.captureStream(FRAME.fps);
    this.capture = {
      surface,
      stream,
      unsubscribe: this.view.registerPostRender(() => this.afterRender(surface)),
    };
  }

  private afterRender(surface: CanvasRenderingContext2D): void {
    if (this.paused) return;
    const matchSec = this.view.getMatchTimeSec();
    // After a jump in time, the footage from before and after must not end up in one clip.
    if (Math.abs(matchSec - this.lastMatchSec) > CLOCK_JUMP_SEC) this.dropSlots();
    this.lastMatchSec = matchSec;
    if (!this.isFrameDue(performance.now())) return;
    try {
      if (this.slots.size === 0) this.startSlot();
      copyView(surface, this.view);
      for (const slot of this.slots) slot.noteFrame(matchSec);
    } catch {
      // Errors of the recorder must not stop the battle view.
    }
  }

  private isFrameDue(now: number): boolean {
    if (this.lastRenderCbMs > 0)
      this.emaFrameMs += 0.1 * (clamp(now - this.lastRenderCbMs, 4, 200) - this.emaFrameMs);
    this.lastRenderCbMs = now;
    if (this.emaFrameMs > EASE.strugglingMs) this.autoBackpressureUntilMs = now + EASE.restMs;
    const spacingMs = this.emaFrameMs > EASE.busyMs ? EASE.busySpacingMs : 1000 / FRAME.fps - 2;
    if (now < this.autoBackpressureUntilMs || now - this.lastDrawMs < spacingMs) return false;
    this.lastDrawMs = now;
    return true;
  }

  private startSlot(): void {
    const slot = new DvrSlot(this.capture!.stream, this.mimeType!, this.lastMatchSec);
    this.slots.add(slot);
    this.after(
      SLOT.durationMs - SLOT.overlapMs,
      () => this.slots.has(slot) && !this.paused && this.startSlot(),
    );
    this.after(SLOT.durationMs, () => this.sealSlot(slot));
  }

  private sealSlot(slot: DvrSlot): void {
    if (!this.slots.delete(slot)) return;
    const shelved = slot.seal().then((film) => film && !this.disposed && this.shelf.add(film));
    this.shelving = Promise.allSettled([this.shelving, shelved]).then(() => {});
  }

  private dropSlots(): void {
    for (const slot of this.slots) slot.stop();
    this.slots.clear();
  }

  private after(delayMs: number, work: () => unknown): void {
    if (this.disposed) return;
    const timer = setTimeout(() => {
      this.timers.delete(timer);
      work();
    }, delayMs);
    this.timers.add(timer);
  }
}
