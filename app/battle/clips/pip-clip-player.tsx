/*
 * Plays the clip of a highlight in a small window, where the viewer can pause, seek, loop, change
 * the speed or move on to the export panel. The replay to show lives in the battle store: without
 * one nothing is rendered, and closing the window sets it back to null. Inside the window, the
 * video element leads. Buttons act on the element, and its events write the paused state and the
 * progress back into React. A different clip, offset or starting rate creates a new video element,
 * which gets its speed and position once its metadata is loaded.
 */
import { type MouseEvent, useRef, useState } from 'react';
import { useBattle } from '#app/battle/battle-model';
import { setBattlePanel } from '#app/battle/battle-panels';
import type { ClipAnswer } from '#app/battle/clips/clip-shelf';
import { clamp } from '#core/kernel/geometry';
import { clockOf } from '#shared/text/clock';
import type { HighlightMoment } from '#shared/view/spectate-records';
import { IconButton } from '#ui/controls/button.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { CornerFrame } from '#ui/ornaments/corners.tsx';
import { RibbonLabel } from '#ui/ornaments/plaques.tsx';
import text from '#ui/theme/text.module.css';
import styles from './pip-clip-player.module.css';

export interface PipReplay extends ClipAnswer {
  highlight: HighlightMoment;
  initialRate: number;
}

/**
 * A replay may start at a rate outside this list. Then no rate button appears pressed.
 */
const PIP_RATE_CHOICES = [0.35, 0.65, 1];
const USUAL_RATE = 0.65;
/** Playback starts at least this long before the end of the clip. */
const TAIL_SEC = 0.5;

export function BattleClipPlayer({ isCompact }: { isCompact: boolean }) {
  const pip = useBattle((battle) => battle.pictureInPicture);
  const client = useBattle((battle) => battle.session?.client);
  if (!pip) return null;
  const close = () => useBattle.setState({ pictureInPicture: null });
  const openStudio = (studioHighlight: HighlightMoment): void => {
    // One update closes the window and hands over the highlight, so it is already in the store
    // when the panel opens.
    useBattle.setState({ pictureInPicture: null, studioHighlight });
    setBattlePanel('exporter', true);
  };
  return (
    <PipClipPlayer
      pip={pip}
      isCompact={isCompact}
      // A clip may show more than the recording from which the studio makes its films.
      onOpenExportStudio={client?.hasRecorded(pip.highlight) ? openStudio : undefined}
      onClose={close}
    />
  );
}

interface PipClipPlayerProps {
  pip: PipReplay;
  isCompact: boolean;
  /**
   * If left out, the export button is not shown.
   */
  onOpenExportStudio?: (highlight: HighlightMoment) => void;
  onClose: () => void;
}

/** Shows a highlight in slow motion, in a small window above the running match. */
function PipClipPlayer({ pip, isCompact, onOpenExportStudio, onClose }: PipClipPlayerProps) {
  const { say } = useI18n();
  const { clip, highlight, offsetRealSec } = pip;
  const video = useRef<HTMLVideoElement>(null);
  // A rate of 0 also falls back to the usual one.
  const initialRate = pip.initialRate || USUAL_RATE;
  const [rate, setRate] = useState(initialRate);
  const [isPaused, setPaused] = useState(false);
  const [loops, setLoops] = useState(true);
  const [isExpanded, setExpanded] = useState(false);
  // Played share of the clip, from 0 to 1.
  const [progress, setProgress] = useState(0);
  // Another replay begins at its own speed. The window keeps its size.
  const wanted = [clip.url, offsetRealSec, initialRate].join();
  // The replay for which the rate was last reset.
  const [shown, setShown] = useState(wanted);
  // Setting state while rendering makes React render again at once, before the old rate can be
  // seen with the new clip. Storing the new value first makes the condition false next time, which
  // prevents an endless loop.
  if (shown !== wanted) {
    setShown(wanted);
    setRate(initialRate);
  }
  const isTiny = isCompact && !isExpanded;
  // A clip of 10 s can be entered up to 9.5 s. One of 0.4 s gives 0 instead of a negative time.
  const lastEntrySec = Math.max(0, clip.durationRealSec - TAIL_SEC);

  const changeRate = (chosen: number): void => {
    setRate(chosen);
    // The rate is not a prop of the video, so state and element must be changed together.
    video.current!.playbackRate = chosen;
  };
  const play = (fromSec?: number): void => {
    if (fromSec !== undefined) video.current!.currentTime = fromSec;
    // The promise is rejected if the browser blocks playback or a pause interrupts it. The button
    // stays right anyway, because it follows the play and pause events.
    video.current!.play().catch(() => {});
  };
  // A new video element plays at normal speed, so the rate is applied again here. In a clip of 10
  // s, an offset of 4 starts at 4 s, but one of 9.7 is past the last entry and starts at 0.
  const begin = (): void => {
    changeRate(rate);
    play(offsetRealSec < lastEntrySec ? offsetRealSec : 0);
  };
  const toggle = () => (isPaused ? play() : video.current!.pause());
  const seek = ({ nativeEvent, currentTarget }: MouseEvent<HTMLElement>): void => {
    // A click at 50 px on a bar 200 px wide gives 0.25, which is 2.5 s in a clip of 10 s. Clamping
    // keeps clicks on the edge within the clip.
    video.current!.currentTime =
      clamp(nativeEvent.offsetX / currentTarget.clientWidth, 0, 1) * clip.durationRealSec;
  };
  return (
    <aside className={styles.pip} data-compact={isCompact} data-expanded={isExpanded}>
      {!isCompact && <CornerFrame size="sm" />}
      <header>
        {isCompact ? (
          <b>{say('小窗回放', 'REPLAY')}</b>
        ) : (
          <RibbonLabel size="xs" label={say('玉镜回放', 'REPLAY')} />
        )}
        <p className={text.oneLine}>{say(highlight.titleZh, highlight.titleEn)}</p>
        <time>{clockOf(highlight.timeSec)}</time>
        <IconButton
          glyph="fullscreen"
          label={isExpanded ? say('缩小小窗', 'Compact PiP') : say('放大小窗', 'Expand PiP')}
          onClick={() => setExpanded(!isExpanded)}
        />
        <IconButton glyph="close" label={say('关闭小窗回放', 'Close PiP Replay')} onClick={onClose} />
      </header>
      <div className={styles.picture}>
        <video
          key={wanted}
          ref={video}
          src={clip.url}
          muted
          playsInline
          autoPlay
          loop={loops}
          onLoadedMetadata={begin}
          onPlay={() => setPaused(false)}
          onPause={() => setPaused(true)}
          onTimeUpdate={({ currentTarget }) =>
            setProgress(Math.min(1, currentTarget.currentTime / clip.durationRealSec))
          }
          onClick={toggle}
        />
        <span>
          {rate < 1
            ? `${rate}x ${say('慢放 · 主屏直播进行中', 'Slow-Mo · Main LIVE')}`
            : say('主屏直播进行中', 'Main LIVE')}
        </span>
        <div className={styles.bar} aria-hidden onClick={seek}>
          <i style={{ scale: `${progress} 1` }} />
        </div>
      </div>
      <footer>
        <IconButton
          glyph={isPaused ? 'lotus_play' : 'lotus_pause'}
          label={isPaused ? say('继续播放', 'Play') : say('暂停', 'Pause')}
          onClick={toggle}
        />
        <IconButton
          glyph="replay"
          label={say('从头重播本段', 'Restart Clip')}
          onClick={() => play(Math.min(offsetRealSec, lastEntrySec))}
        />
        {!isTiny && (
          <IconButton
            glyph="refresh"
            label={say('循环播放开关', 'Toggle Loop')}
            aria-pressed={loops}
            onClick={() => setLoops(!loops)}
          />
        )}
        {PIP_RATE_CHOICES.map((choice) => (
          <button
            key={choice}
            type="button"
            aria-pressed={choice === rate}
            onClick={() => changeRate(choice)}
          >
            {choice}x
          </button>
        ))}
        {onOpenExportStudio && (
          <button type="button" className={styles.export} onClick={() => onOpenExportStudio(highlight)}>
            {isTiny ? say('导出', 'Exp') : say('导出视频', 'Export')}
          </button>
        )}
      </footer>
    </aside>
  );
}
