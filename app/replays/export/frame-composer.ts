/*
 * Composes the picture of a video on one canvas, which the recorder captures. The constructor
 * prepares the graphics once, and `drawExportFrame` then paints them over a copy of the battle
 * view, from back to front. The times in the layout decide which subtitle is shown, and the film's
 * length decides the banner and the fades.
 */
import { activeCueAt, type CueFitResult } from '#app/replays/export/export-cues';
import type { HighlightExportOptions } from '#app/replays/export/export-records';
import { buildExportFrameArt, buildTitleBanner } from '#app/replays/export/frame-art';
import type { Brush, OverlayGraphic } from '#app/replays/export/overlay-graphic';
import { filmSizeOf } from '#app/replays/export/recording-format';
import { ScoreboardBar } from '#app/replays/export/scoreboard-bar';
import { ExportSubtitleCard } from '#app/replays/export/subtitle-card';
import { copyView, createFilmSurface } from '#app/replays/view-frame';
import { clamp } from '#core/kernel/geometry';
import { say } from '#ui/language/i18n';

/** Shares of the video's length. */
const BANNER = { from: 0.28, until: 0.82, fade: 0.06 };
/** Duration of the fade from black at the start and to black at the end. */
const FADE_SEC = { in: 0.3, out: 0.45 };

/** Draws the frames of a video: the battle view with broadcast graphics on top. */
export class FrameComposer {
  private readonly frame: Brush;
  private readonly art: OverlayGraphic;
  private readonly scoreboard: ScoreboardBar;
  private readonly banner: OverlayGraphic;
  private readonly cards: ReadonlyMap<string, ExportSubtitleCard>;

  constructor(private readonly options: HighlightExportOptions) {
    const size = filmSizeOf(options.aspect, options.quality);
    const frame = createFilmSurface(size.width, size.height);
    if (!frame) throw new Error('无法创建视频合成画布');
    frame.imageSmoothingQuality = innerWidth <= 960 || innerHeight <= 560 ? 'low' : 'medium';
    this.frame = frame;
    this.art = buildExportFrameArt(size);
    this.scoreboard = new ScoreboardBar(size, { blue: options.blueTeamName, red: options.redTeamName });
    this.banner = buildTitleBanner(
      say(options.highlight.titleZh, options.highlight.titleEn),
      size,
      this.scoreboard.box,
    );
    // Cards are made from the original lines and found by id, so a layout may move a line in time
    // but must keep its id.
    this.cards = new Map(options.cues.map((cue) => [cue.id, new ExportSubtitleCard(cue, size, frame)]));
  }

  get canvas(): HTMLCanvasElement {
    return this.frame.canvas;
  }

  /** May only be called by a post-render listener. */
  drawExportFrame(timeSec: number, { effectiveCues, effectiveDurationSec: lengthSec }: CueFitResult): void {
    const { frame, options } = this;
    try {
      copyView(frame, options);
    } catch {
      // If the view cannot be copied, a plain ground replaces it, so that the previous frame does
      // not shine through the graphics.
      this.cover('#060c18');
    }
    this.art.copyTo(frame);
    const hud = options.getHudSnapshot();
    const matchSec = hud?.matchTimeSec ?? options.highlight.timeSec;
    this.scoreboard.show(hud, matchSec);
    this.scoreboard.copyTo(frame);

    frame.globalAlpha = titleOpacityAt(timeSec, Math.max(1, lengthSec));
    if (frame.globalAlpha > 0.01) this.banner.copyTo(frame);
    // The brush is shared, so the card and the fade below would otherwise inherit the banner's
    // opacity.
    frame.globalAlpha = 1;

    const cue = activeCueAt(effectiveCues, timeSec);
    if (cue) this.cards.get(cue.id)?.copyTo(frame, timeSec);
    // Whichever end of the film is nearer in fade time decides: 0.1 seconds after the start, a
    // third of the light is there. Frames drawn after the end give more than 1, hence the limit
    // below.
    const darkness = 1 - Math.min(timeSec / FADE_SEC.in, (lengthSec - timeSec) / FADE_SEC.out);
    if (darkness > 0) this.cover(`rgba(4, 8, 16, ${Math.min(1, darkness).toFixed(3)})`);
  }

  private cover(colour: string): void {
    this.frame.fillStyle = colour;
    this.frame.fillRect(0, 0, this.canvas.width, this.canvas.height);
  }
}

/**
 * For a film of 10 seconds, the banner appears at 2.8, is opaque from 3.4 to 7.6 and is gone at
 * 8.2. At 3.1, the result is 0.5.
 */
export function titleOpacityAt(timeSec: number, lengthSec: number): number {
  const { from, until, fade } = BANNER;
  const shownSec = Math.min(timeSec - from * lengthSec, until * lengthSec - timeSec);
  return clamp(shownSec / (fade * lengthSec), 0, 1);
}
