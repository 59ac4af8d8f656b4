/*
 * Turns a highlight into a video file while the battle view replays it. `make` first has `film`
 * prepare the voices, fix the layout, wait for a valid first frame and record; then it checks the
 * result, may have it converted and describes it. Frames and voices are driven by the view's
 * render callback through `pumpFrames`. Two abort signals hold the run together: one carries the
 * error that rejects the promise, the other releases what the recording uses. A failure triggers
 * both, a normal end only the second.
 */
import { stopCasterSpeech } from '#app/caster/voice/line-player';
import {
  CLIMAX_FRACTION,
  type CueFitResult,
  fitCuesToDuration,
  fitExportCues,
  type HighlightExportCue,
  spanOf,
} from '#app/replays/export/export-cues';
import type {
  HighlightExportHandle,
  HighlightExportOptions,
  HighlightExportResult,
} from '#app/replays/export/export-records';
import { ExportSoundtrack } from '#app/replays/export/export-soundtrack';
import { isBlackAt } from '#app/replays/export/film-check';
import { FrameComposer } from '#app/replays/export/frame-composer';
import {
  AUDIO_BITS_PER_SECOND,
  masterExportOnServer,
  pickExportMimeType,
  SMALLEST_FILM_BYTES,
  videoBitRateOf,
} from '#app/replays/export/recording-format';
import { withKnownLength } from '#app/replays/webm-length';

export const EXPORT_CANCELLED = '已取消导出';
const TEXTS = {
  noRecorder: '当前浏览器不支持 MediaRecorder 视频录制，请使用新版 Chrome / Edge / Safari',
  notFound: '历史高光定位失败或可用录像不足，请重选片段、降低播放倍率或缩短台词',
  wrongFrame: '回放首帧与所选片段不符，请重试',
  noFrame: '等待回放首帧超时，请重试',
  broken: '视频录制中断，请重试',
  hidden: '游戏切到后台时无法录制，请重试',
  tooLong: '配音超出成片时长上限，超长台词已保留为字幕，可缩短文案后重试',
};
const FIRST_FRAME_TIMEOUT_MS = 4000;
const PIECE_MS = 1000;
const PROGRESS_INTERVAL_MS = 200;
/** If the view stops drawing, the recording is ended this long after the end of the video. */
const WATCHDOG_LATE_SEC = 0.15;
const WATCHDOG_INTERVAL_MS = 250;
/** Voices are started this long before their line, so that the game's sound has time to fade. */
const VOICE_LEAD_SEC = 0.1;

/** Records the battle view in real time and adds broadcast graphics. */
export function exportHighlightVideo(options: HighlightExportOptions): HighlightExportHandle {
  const run = new ExportRun(options);
  return { promise: run.make(), stopEarly: () => run.stopEarly(), cancel: () => run.cancel() };
}

class ExportRun {
  /** Aborted with the error when the export fails. */
  private readonly failure = new AbortController();
  /** Aborted when the recording ends for any reason, which releases everything it uses. */
  private readonly filming = new AbortController();
  /**
   * Unset until recording has begun, which tells `stopEarly` whether there is anything to keep.
   */
  private recorder: MediaRecorder | undefined;

  constructor(private readonly options: HighlightExportOptions) {}

  async make(): Promise<HighlightExportResult> {
    const { options } = this;
    const type = pickExportMimeType();
    if (!type) throw new Error(TEXTS.noRecorder);
    const composer = new FrameComposer(options);
    const soundtrack = new ExportSoundtrack(options, this.filming.signal);
    this.atEnd(() => stopCasterSpeech({ abortPendingTts: true }));
    // The recording's resources are released on success too, before the slower checks and
    // conversion. The failure signal stays usable, so the player can still cancel.
    const { fit, told, recorded, seconds } = await this.film(composer, soundtrack, type.mimeType).finally(
      () => this.filming.abort(),
    );
    if (recorded.size < SMALLEST_FILM_BYTES) throw new Error(TEXTS.broken);
    const own = await withKnownLength(recorded, seconds);
    // The size of the file does not show this, because sound also takes space.
    if (await this.unlessFailed(isBlackAt(own, seconds / 2))) throw new Error(TEXTS.broken);

    // An MP4 needs no conversion. If the conversion yields nothing, the player gets the device's
    // own recording.
    const master = type.ext === 'mp4' ? undefined : await this.master(own);
    // A cancellation during the conversion must end here, before an object URL is created that
    // nobody would revoke.
    this.failure.signal.throwIfAborted();
    const blob = master ?? own;
    // Lines that were never reached are not in `told`. If the recording stops after 2 seconds, a
    // line from 0 to 3 is reported as ending at 2.
    const effectiveCues = fitCuesToDuration(told, seconds);
    return {
      ...(master ? { mimeType: 'video/mp4', ext: 'mp4' } : type),
      blob,
      url: URL.createObjectURL(blob),
      durationSec: Math.round(seconds * 10) / 10,
      sizeBytes: blob.size,
      width: composer.canvas.width,
      height: composer.canvas.height,
      fps: options.fps,
      hasCasterVoiceTrack: effectiveCues.some(({ id }) => fit.rates.has(id)),
      effectiveCues,
      missingTracks: soundtrack.missingTracksOf(effectiveCues, fit),
      truncatedWarning: fit.omitted.size > 0 ? TEXTS.tooLong : undefined,
      lacksMicrophone: soundtrack.lacksMicrophone,
      mastered: master !== undefined || type.ext === 'mp4',
    };
  }

  /**
   * Before the recording starts, there is nothing to keep, so this cancels. It may be called
   * repeatedly, by the player, the last frame, the watchdog and the clean-up.
   */
  stopEarly(): void {
    if (!this.recorder) this.cancel();
    else if (this.recorder.state !== 'inactive') this.recorder.stop();
  }

  cancel(): void {
    this.fail(new Error(EXPORT_CANCELLED));
  }

  private async film(composer: FrameComposer, soundtrack: ExportSoundtrack, mimeType: string) {
    const { canvas3d, cues, durationSec, quality, fps, onReadyToStartCapture } = this.options;
    // This must come before the layout, which needs the length of each voice.
    await this.unlessFailed(soundtrack.prepare());
    const fit = fitExportCues(cues, durationSec, soundtrack.voices);
    if (onReadyToStartCapture?.(fit.effectiveDurationSec) === false) throw new Error(TEXTS.notFound);
    await this.unlessFailed(this.firstFrame(() => composer.drawExportFrame(0, fit)));

    const stream = composer.canvas.captureStream(fps);
    this.atEnd(() => {
      for (const track of stream.getTracks()) track.stop();
    });
    const sound = soundtrack.start(fit);
    if (sound) stream.addTrack(sound);
    const recorder = new MediaRecorder(stream, {
      mimeType,
      videoBitsPerSecond: videoBitRateOf(quality, fps),
      audioBitsPerSecond: AUDIO_BITS_PER_SECOND,
    });
    const pieces: Blob[] = [];
    recorder.ondataavailable = ({ data }) => pieces.push(data);
    const breakOff = () => this.fail(new Error(TEXTS.broken));
    recorder.onerror = breakOff;
    // Nothing is drawn until the browser restores the picture, so the film would stand still.
    canvas3d.addEventListener('webglcontextlost', breakOff, { signal: this.filming.signal });
    recorder.start(PIECE_MS);
    this.recorder = recorder;
    this.failWhenHidden();
    // A failure must stop the recorder as well, not just reject the promise.
    this.atEnd(() => this.stopEarly());
    const startMs = performance.now();
    const told: HighlightExportCue[] = [];
    // A line is noted with the real time of the recording. If it becomes due 5.9 seconds after the
    // start and speaks in 0.1, it begins at 6, whatever time the layout had planned.
    this.pumpFrames(composer, fit, (cue, inSec) => {
      soundtrack.speak(cue, inSec, fit);
      const startSec = (performance.now() - startMs) / 1000 + inSec;
      told.push({ ...cue, startSec, endSec: startSec + spanOf(cue) });
    });
    // The recorder delivers its last piece before it reports the stop, so `pieces` is complete
    // afterwards.
    await this.unlessFailed(new Promise((resolve) => recorder.addEventListener('stop', resolve)));
    const seconds = (performance.now() - startMs) / 1000;
    return { fit, told, recorded: new Blob(pieces, { type: mimeType }), seconds };
  }

  /** A hidden page draws nothing, so the film would stand still. */
  private failWhenHidden(): void {
    const check = () => document.hidden && this.fail(new Error(TEXTS.hidden));
    document.addEventListener('visibilitychange', check, { signal: this.filming.signal });
  }

  /**
   * The promise itself never rejects: a timeout or a wrong frame goes to `fail`, so callers must
   * wrap it in `unlessFailed`. The frame is drawn inside the render callback.
   */
  private firstFrame(draw: () => void): Promise<void> {
    return new Promise((resolve) => {
      const timeout = setTimeout(() => this.fail(new Error(TEXTS.noFrame)), FIRST_FRAME_TIMEOUT_MS);
      this.atEnd(() => clearTimeout(timeout));
      const stopWaiting = this.onEveryRender(() => {
        stopWaiting();
        clearTimeout(timeout);
        if (this.options.confirmFirstFrame?.() === false) throw new Error(TEXTS.wrongFrame);
        draw();
        resolve();
      });
    });
  }

  /**
   * Draws frames until the end of the video. Its time is that of the match: if a device can't keep up, the
   * recording takes longer, but contains everything, and the casters wait for their moments.
   */
  private pumpFrames(
    composer: FrameComposer,
    fit: CueFitResult,
    tell: (cue: HighlightExportCue, inSec: number) => void,
  ): void {
    const { fps, onProgress, onClimaxMoment } = this.options;
    const lengthSec = fit.effectiveDurationSec;
    const startMs = performance.now();
    // The infinite past makes the first render report progress at once.
    const last = { renderMs: startMs, drawnMs: startMs, toldMs: -Infinity, fraction: 0 };
    // A copy, because lines are taken off as they are told, while the layout is still needed for
    // drawing. Lines must be in order of their start, since only the first is examined.
    const waiting = [...fit.effectiveCues];
    let timeSec = 0;
    // With a length of 20 and the last render at 15, it ends the recording at the first check
    // after 5.15 idle seconds.
    const watchdog = setInterval(() => {
      const idleSec = (performance.now() - last.renderMs) / 1000;
      if (timeSec + idleSec >= lengthSec + WATCHDOG_LATE_SEC) this.stopEarly();
    }, WATCHDOG_INTERVAL_MS);
    this.atEnd(() => clearInterval(watchdog));
    this.onEveryRender((dtSec) => {
      const now = performance.now();
      last.renderMs = now;
      timeSec += dtSec;
      // After a slow frame, several lines may be due. One starting at 5 is told at 4.93 with a
      // delay of 0.07, an overdue one with 0.
      while (waiting[0] && waiting[0].startSec <= timeSec + VOICE_LEAD_SEC) {
        const cue = waiting.shift()!;
        tell(cue, Math.max(0, cue.startSec - timeSec));
      }
      const fraction = Math.min(1, timeSec / Math.max(1, lengthSec));
      // The 2 ms of tolerance accept a render that comes slightly early. At 30 frames per second,
      // 31.3 ms are enough instead of 33.3, so the frame is not put off until the next render.
      if (now - last.drawnMs >= 1000 / fps - 2) {
        last.drawnMs = now;
        composer.drawExportFrame(timeSec, fit);
      }
      if (now - last.toldMs >= PROGRESS_INTERVAL_MS || fraction === 1) {
        last.toldMs = now;
        onProgress?.(fraction, timeSec, lengthSec);
      }
      // Comparing with the previous fraction lets this happen once, when the threshold is crossed:
      // at 6.8 seconds of 20.
      if (last.fraction < CLIMAX_FRACTION && fraction >= CLIMAX_FRACTION) onClimaxMoment?.();
      last.fraction = fraction;
      if (timeSec >= lengthSec) this.stopEarly();
    });
  }

  /**
   * This uses the failure signal, because the other one has already been aborted when the
   * conversion begins.
   */
  private master(film: Blob): Promise<Blob | undefined> {
    this.options.onMasteringStart?.();
    return masterExportOnServer(film, this.options.fps, this.failure.signal);
  }

  /** An error in `work` cancels the export without affecting the battle whose frame is being drawn. */
  private onEveryRender(work: (dtSec: number) => void): () => void {
    const unsubscribe = this.options.registerPostRender((dtSec) => {
      try {
        work(dtSec);
      } catch (error) {
        this.fail(error);
      }
    });
    // `firstFrame` also unsubscribes by itself, so unsubscribing twice must be harmless.
    this.atEnd(unsubscribe);
    return unsubscribe;
  }

  /**
   * Rejects as soon as the export fails, even if the awaited work never settles. The check at the
   * start is needed because a signal that is already aborted fires no further event.
   */
  private unlessFailed<T>(waiting: Promise<T>): Promise<T> {
    const { signal } = this.failure;
    return new Promise((resolve, reject) => {
      signal.throwIfAborted();
      signal.addEventListener('abort', () => reject(signal.reason));
      waiting.then(resolve, reject);
    });
  }

  /**
   * The first error wins, as aborting again does not change the reason. It is set before the
   * clean-up runs.
   */
  private fail(error: unknown): void {
    this.failure.abort(error);
    this.filming.abort();
  }

  /**
   * Must be called before the recording ends, because a listener added after the abort never runs.
   */
  private atEnd(release: () => void): void {
    this.filming.signal.addEventListener('abort', release);
  }
}
