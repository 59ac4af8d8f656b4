/*
 * Plays back recorded arena snapshots around a failure, one per step, with buttons and a slider to
 * move by hand. `index` is the single position that the plan, the heading and the slider share. A
 * timer advances it while `isPlaying`, and `seek` stops the timer before it jumps.
 */
import { useEffect, useState } from 'react';
import type { LessonFailure } from '#adventure/stage/run/lesson-records';
import type { StageSnapshot } from '#adventure/stage/run/run-snapshot';
import { ArenaPlan } from '#adventure/stage-mode/arena-plan.tsx';
import { clamp } from '#core/kernel/geometry';
import { TICK_DT } from '#core/model/basics';
import { Button } from '#ui/controls/button.tsx';
import { Slider } from '#ui/controls/slider.tsx';
import { useI18n } from '#ui/language/use-i18n';
import shared from './hub.module.css';
import styles from './result.module.css';

/** Replays the seconds around the player's first failure, seen from above. Requires at least one frame. */
export function FailureFrameViewer({
  frames,
  failure,
}: {
  frames: readonly StageSnapshot[];
  failure: LessonFailure;
}) {
  const { say } = useI18n();
  const [index, setIndex] = useState(0);
  const [isPlaying, setPlaying] = useState(false);
  const [speed, setSpeed] = useState(0.5);
  useEffect(() => {
    if (!isPlaying) return;
    // Steps 30 frames a second at full speed: 33 ms at 1×, and 67 ms at 0.5×. The updater gets the
    // latest index, so the effect need not restart on every frame. The remainder makes playback
    // loop from the last frame to the first.
    const timer = setInterval(
      () => setIndex((shown) => (shown + 1) % frames.length),
      Math.round(1000 / 30 / speed),
    );
    // Changing the speed or pausing must end the old timer, or two would advance the index
    // together.
    return () => clearInterval(timer);
  }, [isPlaying, speed, frames]);
  const last = frames.length - 1;
  // Unlike playback, this stops at the ends: one step back from 0 stays at 0.
  const seek = (wanted: number) => {
    setPlaying(false);
    setIndex(clamp(wanted, 0, last));
  };
  const { tick: failTick, replayStartTick, replayHint } = failure;
  // Assumes one frame per tick, beginning at `replayStartTick`: index 12 with a start of 300 is
  // tick 312.
  const tick = replayStartTick + index;
  return (
    <section className={styles.viewer}>
      <h3>
        {say(
          `首次失误 ±3s 回放（Tick ${tick} / 失误点 ${failTick}）`,
          `First mistake at ${secondsAt(failTick)}s (showing ${secondsAt(tick)}s)`,
        )}
      </h3>
      <ArenaPlan frame={frames[index]!} width={156} height={116} hint={replayHint} hasRoundWarnings />
      <div>
        <div className={shared.buttons}>
          <Button size="small" onClick={() => setPlaying(!isPlaying)}>
            {isPlaying ? say('暂停', 'Pause') : say('播放', 'Play')}
          </Button>
          <Button size="small" onClick={() => setSpeed(speed === 1 ? 0.5 : 1)}>
            {speed}×
          </Button>
          <Button size="small" onClick={() => seek(index - 1)}>
            ◀
          </Button>
          <Button size="small" onClick={() => seek(index + 1)}>
            ▶
          </Button>
        </div>
        <Slider label={say('回放进度', 'Position')} value={index} max={last} onChange={seek} />
        <small>
          {say(
            '蓝点=玩家 · 红点=敌方 · 绿箭头=安全撤离侧移方向 · 淡红圈=危险预警',
            'Blue: you · Red: enemies · Green: the way out · Pale red circles: warnings',
          )}
        </small>
      </div>
    </section>
  );
}

const secondsAt = (tick: number) => (tick * TICK_DT).toFixed(1);
