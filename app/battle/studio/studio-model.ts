/*
 * Keeps the state of the highlight studio and carries out its actions: choosing a highlight,
 * editing and previewing lines, recording and downloading. The components read one store and call
 * the methods of Studio, which write back to it. Recording hands the current choices to
 * captureHighlight, follows its phases and progress in the store, and ends with a film or an error
 * there. Opening pauses the match, and the function that open() returns must run at the end,
 * because it cancels the export, saves the film and gives the match back.
 */
import { createStore, type StoreApi } from 'zustand';
import { useBattle } from '#app/battle/battle-model';
import { lastSecondsOf } from '#app/battle/observer/playback';
import type { BattleSession } from '#app/battle/session/battle-session';
import { draftCues, MANUAL_HIGHLIGHT_ID } from '#app/battle/studio/caster-lines';
import { captureHighlight, type FilmChoices } from '#app/battle/studio/highlight-capture';
import { buildCueSrt, fileStemOf } from '#app/battle/studio/subrip';
import { speakCasterSequence, speakCasterText, stopCasterSpeech } from '#app/caster/voice/line-player';
import type { HighlightExportCue } from '#app/replays/export/export-cues';
import type { HighlightExportHandle, HighlightExportResult } from '#app/replays/export/export-records';
import { EXPORT_CANCELLED } from '#app/replays/export/highlight-exporter';
import { translate } from '#shared/text/translate';
import type { HighlightMoment } from '#shared/view/spectate-records';
import { downloadFile } from '#ui/files/download-file';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';

export interface StudioState {
  highlight: HighlightMoment;
  cues: readonly HighlightExportCue[];
  /** The line that is being played as a preview. */
  markedCueId: string | null;
  choices: FilmChoices;
  /**
   * Leaves 'idle' when record() starts and comes back to it however the export ends. Without
   * casters' voices it goes straight to 'recording'.
   */
  phase: 'idle' | 'voices' | 'recording' | 'mastering';
  elapsedSec: number;
  /**
   * Holds the chosen length at first, then whatever length the exporter reports with its progress.
   */
  totalSec: number;
  /**
   * Owns an object URL, which dropResult() revokes. Clear it through that method only.
   */
  result: HighlightExportResult | null;
  /**
   * Has a meaning only together with a result. It is set to false with each new film.
   */
  isFilmSaved: boolean;
  error: string | null;
}

const USUAL_CHOICES: FilmChoices = {
  aspect: '16:9',
  quality: '1080p',
  fps: 30,
  durationSec: 16,
  rate: 0.8,
  style: 'cinematic',
  includeCasterVoice: true,
  includeMicVoiceover: false,
  includeGameSound: true,
};
const PREVIEW_RATE = 1.12;
/** The same moment, noted while recording and again while watching, may differ by this much. */
const SAME_MOMENT_SEC = 1.5;

/** State and actions of the highlight studio while it is open. */
export class Studio {
  readonly highlights: readonly HighlightMoment[];
  readonly store: StoreApi<StudioState>;
  /**
   * Set while an export is under way, so that the bar can cancel it or finish it early.
   */
  running: HighlightExportHandle | undefined;
  /**
   * Tells record(), once its export has ended, whether the match is still the studio's to pause.
   */
  private isOpen = false;

  constructor(private readonly session: BattleSession) {
    const { studioHighlight: asked } = useBattle.getState();
    this.highlights = highlightsOf(session, asked);
    // A moment that was asked for is found among the recorded ones or as the last entry, which is
    // then built from it. Otherwise the best-scored highlight is chosen, or the last seconds if
    // there is no other.
    const highlight = asked
      ? (this.highlights.find((moment) => isSameMoment(moment, asked)) ?? this.highlights.at(-1)!)
      : this.highlights[0]!;
    this.store = createStore<StudioState>(() => ({
      highlight,
      cues: draftCues(highlight, USUAL_CHOICES.durationSec),
      markedCueId: null,
      choices: USUAL_CHOICES,
      phase: 'idle',
      elapsedSec: 0,
      totalSec: 0,
      result: null,
      isFilmSaved: false,
      error: null,
    }));
  }

  /**
   * Pauses the match or replay until the studio is closed: its end would close the studio and lose the film.
   * Returns a function that closes the studio and cancels a running export.
   */
  open(): () => void {
    // Read before the studio pauses the match, so that closing can restore what the player had.
    const wasPaused = useBattle.getState().playback.paused;
    this.isOpen = true;
    this.session.instantReplays.exit();
    this.holdMatch(true);
    return () => {
      this.isOpen = false;
      this.running?.cancel();
      // A match that begins closes the studio without asking.
      if (!this.store.getState().isFilmSaved) this.downloadFilm();
      // Comes after the download, which takes the film from the store.
      this.dropResult();
      stopCasterSpeech();
      this.holdMatch(wasPaused);
      // The constructor reads this moment, so leaving it would make the next studio open on it
      // again.
      useBattle.setState({ studioHighlight: undefined });
    };
  }

  /**
   * Drafts new lines, so edits to the old ones are gone, and drops the film without asking. The
   * panel asks beforehand.
   */
  chooseHighlight(highlight: HighlightMoment): void {
    stopCasterSpeech();
    this.dropResult();
    this.store.setState(({ choices }) => ({ highlight, cues: draftCues(highlight, choices.durationSec) }));
  }

  /** When the length changes, the times of the lines are scaled with it. */
  choose(change: Partial<FilmChoices>): void {
    const { choices, cues } = this.store.getState();
    // From 16 s to 20 s the factor is 1.25, so a line from 4 s to 8 s moves to 5 s to 10 s. A
    // change of any other setting gives a factor of 1 and leaves the times alone.
    const stretch = (change.durationSec ?? choices.durationSec) / choices.durationSec;
    this.store.setState({
      choices: { ...choices, ...change },
      cues: cues.map((cue) => ({ ...cue, startSec: cue.startSec * stretch, endSec: cue.endSec * stretch })),
    });
  }

  /**
   * Lines with other ids keep their objects, and an unknown id changes nothing.
   */
  editCue(id: string, change: Partial<HighlightExportCue>): void {
    this.store.setState(({ cues }) => ({
      cues: cues.map((cue) => (cue.id === id ? { ...cue, ...change } : cue)),
    }));
  }

  previewCue({ id, text, speakerId: casterId, emotion, gender, audioUrl }: HighlightExportCue): void {
    const { audio } = this.session.client;
    // Browsers let sound start only after a gesture of the user, so this runs directly in the
    // click.
    audio.unlock();
    void speakCasterText(text, PREVIEW_RATE, {
      casterId,
      emotion,
      gender,
      audioUrl,
      audioCtx: audio.getAudioContext(),
    });
    this.store.setState({ markedCueId: id });
  }

  /**
   * The callback moves the mark from line to line as the sequence goes on, whereas previewCue()
   * sets it once.
   */
  previewAll(): void {
    speakCasterSequence(this.store.getState().cues, (markedCueId) => this.store.setState({ markedCueId }));
  }

  /**
   * Does not reject when the export fails: the error goes into the store, and the lines after the
   * try block run in either case.
   */
  async record(): Promise<void> {
    const { session, store } = this;
    const { highlight, cues, choices } = store.getState();
    const canvasOverlay = session.canvases.overlay;
    session.client.audio.unlock();
    // Checked before the phase changes, so the window stays on screen and can show the error.
    if (!canvasOverlay) {
      store.setState({
        error: say('未找到 3D 渲染画布，请在观战或回放画面中导出', 'Battle canvas not available'),
      });
      return;
    }
    stopCasterSpeech();
    // Also clears the error of an earlier attempt.
    this.dropResult();
    store.setState({
      phase: choices.includeCasterVoice ? 'voices' : 'recording',
      elapsedSec: 0,
      totalSec: choices.durationSec,
    });
    try {
      // Lines that are empty or hold only spaces are left out of the film, but stay in the list.
      this.running = captureHighlight(session, {
        ...choices,
        highlight,
        cues: cues.filter(({ text }) => text.trim()),
        canvasOverlay,
        // The match has to run while it is being recorded, and is held again during mastering.
        onPhase: (phase) => {
          this.holdMatch(phase !== 'recording');
          store.setState({ phase });
        },
        onProgress: (_fraction, elapsedSec, totalSec) => store.setState({ elapsedSec, totalSec }),
      });
      const result = await this.running.promise;
      store.setState({ result, isFilmSaved: false });
      showToast(successTextOf(result));
    } catch (error) {
      // A cancelled export rejects as well, with a known message. That was the player's wish, so
      // it is not shown as an error.
      const message = error instanceof Error ? error.message : String(error);
      if (message !== EXPORT_CANCELLED) store.setState({ error: message });
    }
    this.running = undefined;
    // If the studio was closed meanwhile, its cleanup has already restored the player's own pause
    // state, and pausing here would stop the match behind his back.
    if (this.isOpen) this.holdMatch(true);
    store.setState({ phase: 'idle' });
  }

  downloadFilm(): void {
    const { result, highlight } = this.store.getState();
    if (!result) return;
    downloadFile(result.blob, `${fileStemOf(titleOf(highlight))}.${result.ext}`);
    this.store.setState({ isFilmSaved: true });
  }

  downloadSubtitles(): void {
    // A finished film brings the lines as they were timed in it. Before that, the drafted lines
    // are exported.
    const { result, cues, highlight } = this.store.getState();
    const file = new Blob([buildCueSrt(result?.effectiveCues ?? cues)], { type: 'text/plain;charset=utf-8' });
    downloadFile(file, `${fileStemOf(titleOf(highlight))}_${say('三人解说字幕', 'subtitles')}.srt`);
    showToast(
      say(
        result ? '已按成片时间轴导出 SRT 字幕' : '已导出预览字幕，录制后可下载成片字幕',
        'Exported .srt subtitle file',
      ),
    );
  }

  /**
   * Does no harm without a film: then it only clears the error. Revoking the URL lets the browser
   * free the video's memory.
   */
  dropResult(): void {
    const { result } = this.store.getState();
    if (result) URL.revokeObjectURL(result.url);
    this.store.setState({ result: null, error: null });
  }

  /**
   * A disposed session is left alone, which matters when the studio closes because its battle has
   * ended.
   */
  private holdMatch(paused: boolean): void {
    const { disposed, spectating } = this.session;
    if (!disposed) spectating.setPlayback({ paused });
  }
}

/**
 * Sorted by quality. The last entry stands for the last seconds of the match, or for those that the viewer has
 * just seen again, so the list is never empty.
 */
function highlightsOf({ client, launch }: BattleSession, asked?: HighlightMoment): HighlightMoment[] {
  const recorded = launch.replayHighlights ?? [];
  // A moment noted on both sides is kept once, in the version that came with the launch.
  const isNew = (seen: HighlightMoment) => !recorded.some((moment) => isSameMoment(moment, seen));
  const known = [...recorded, ...client.chronicle.highlights.filter(isNew)]
    .filter((highlight) => client.hasRecorded(highlight))
    .sort((a, b) => b.score - a.score);
  const isListed = asked && known.some((moment) => isSameMoment(moment, asked));
  // The moment's own data come first, so that the fixed id and texts below override them.
  // captureHighlight() recognises this entry by that id.
  const justNow = {
    ...(asked && !isListed ? asked : lastSecondsOf(client.getHudSnapshot()!, 'pip')),
    id: MANUAL_HIGHLIGHT_ID,
    titleZh: '战场实况',
    titleEn: 'Just now',
    summaryZh: '刚刚这几秒的战场画面',
    summaryEn: 'The seconds you just saw',
  };
  return [...known, justNow];
}

/**
 * The same id is enough. Otherwise the kind must agree too: two moments of one kind at 100 s and
 * 101.5 s are the same, at 100 s and 102 s they are not.
 */
function isSameMoment(one: HighlightMoment, other: HighlightMoment): boolean {
  const isSameTime = Math.abs(one.timeSec - other.timeSec) <= SAME_MOMENT_SEC;
  return one.id === other.id || (one.kind === other.kind && isSameTime);
}

/**
 * fileStemOf() deletes spaces, so the English title gets hyphens first: "Just now" becomes
 * "Just-now".
 */
function titleOf({ titleZh, titleEn }: HighlightMoment): string {
  return say(titleZh, titleEn.replaceAll(' ', '-'));
}

function successTextOf(result: HighlightExportResult): string {
  const { width, height, mastered, sizeBytes, missingTracks, truncatedWarning, lacksMicrophone } = result;
  const { length: missing } = missingTracks;
  // Notes that do not apply are false or empty and are filtered out, so the text ends without a
  // remark if all went well.
  const notes = [
    missing > 0 && say(`${missing} 句配音不可用，已保留字幕`, `${missing} voice track(s) unavailable`),
    lacksMicrophone &&
      say('麦克风不可用，成片没有你的声音', 'your voice is missing, because no microphone could be used'),
    truncatedWarning && translate(truncatedWarning),
  ].filter(Boolean);
  const facts = `${width}×${height}${mastered ? ' · H.264母版MP4' : ''} · ${(sizeBytes / 1024 / 1024).toFixed(1)} MB`;
  return say(
    `广播级三人解说短视频已生成（${facts}）${notes.length > 0 ? ` · 注意：${notes.join('；')}` : ''}`,
    `Broadcast HD highlight video ready!${notes.length > 0 ? ` (${notes.join('; ')})` : ''}`,
  );
}
