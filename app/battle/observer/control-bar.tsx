/*
 * Lays out the spectator's playback controls, the timeline and the switches for director,
 * statistics and further tools. Buttons act on the session's `spectating` and `client` or change
 * the observer state through `choose`; the new state returns through `useBattle`. The timeline
 * serves replay files as well as live broadcasts, and derives its range and whether it can seek
 * from the transport and the delay. While the slider is dragged, its position is held locally and
 * playback moves only on release.
 */
import { type CSSProperties, useState } from 'react';
import { useBattle } from '#app/battle/battle-model';
import { choose, useArt, useObservation } from '#app/battle/observer/observer-context';
import { nextRate } from '#app/battle/observer/playback';
import { ReplayButtons } from '#app/battle/observer/replay-controls.tsx';
import { Tool } from '#app/battle/observer/tool.tsx';
import { ViewTools } from '#app/battle/observer/view-tools.tsx';
import type { Companions } from '#app/battle/session/companions';
import { clamp } from '#core/kernel/geometry';
import { ReplayTransport } from '#shared/replay/replay-transport';
import { clockOf } from '#shared/text/clock';
import { plural } from '#ui/language/amounts';
import { say } from '#ui/language/i18n';
import styles from './controls.module.css';

/** Playback and frequently used functions; everything else is behind "more". */
export function ControlBar() {
  const { session, match, isNarrow } = useObservation();
  const { paused, rate } = useBattle((battle) => battle.playback);
  const { hudVisibility, showsPanel, showsTools } = useBattle((battle) => battle.observer);
  const isDirected = match.hud.spectatorDirector?.enabled === true;
  // The panel can be switched on and still be unseen in the "clean" HUD, so the button reflects
  // what is visible, not the stored flag.
  const isPanelSeen = showsPanel && hudVisibility !== 'clean';
  // Also restores the full HUD: pressed in "clean" with `showsPanel` true, it keeps the panel on
  // and makes it appear instead of switching it off. On narrow screens the tools are closed, on
  // others they stay as they were.
  const togglePanel = (): void =>
    choose({ hudVisibility: 'full', showsPanel: !isPanelSeen, showsTools: showsTools && !isNarrow });
  return (
    <nav className={styles.bar} data-tools={showsTools} aria-label={say('观战控制', 'Spectator controls')}>
      {showsTools && <ViewTools />}
      <div className={styles.row}>
        <Tool
          glyph={paused ? 'lotus_play' : 'lotus_pause'}
          label={paused ? say('播放', 'Play') : say('暂停', 'Pause')}
          bare
          onClick={() => session.spectating.togglePause()}
        />
        <Tool label={`${rate}×`} onClick={() => session.spectating.setPlayback({ rate: nextRate(rate) })} />
        <Timeline />
        <Tool
          art={useArt('director')}
          label={directorWords(isDirected)}
          bare={isNarrow}
          isOn={isDirected}
          onClick={() => session.client.toggleDirector()}
        />
        <ReplayButtons />
        <Tool
          glyph="scroll"
          label={say('数据', 'Stats')}
          bare={isNarrow}
          isOn={isPanelSeen}
          onClick={togglePanel}
        />
        <Tool
          glyph="more"
          label={say('更多', 'More')}
          bare
          isOn={showsTools}
          onClick={() => choose({ showsTools: !showsTools })}
        />
      </div>
    </nav>
  );
}

/**
 * Shared with the layer for the hidden HUD, so that both name the director's state alike.
 */
export function directorWords(isDirected: boolean): string {
  return isDirected ? say('乾坤导播中', 'Director ON') : say('手动视角 · 恢复导播', 'Manual · Resume');
}

/**
 * Indexed by the kind of a bookmark; a new kind needs a tone here, or the lookup in the timeline
 * fails to compile.
 */
const MARK_TONES = {
  kill: 'cinnabar',
  tower: 'azure',
  dragon: 'gold',
  baron: 'violet',
  herald: 'violet',
} as const;

function Timeline() {
  const { session, match } = useObservation();
  const bookmarks = useBattle((battle) => battle.markers);
  const delay = useBattle((battle) => battle.spectateDelay);
  // Undefined unless the user is moving the slider. While set, it replaces the playhead in the
  // clock, the fill and the input, so that advancing playback doesn't pull the thumb away.
  const [scrubMs, setScrubMs] = useState<number>();
  const { transport, spectating } = session;
  const playheadMs = match.hud.matchTimeSec * 1000;
  const isFile = transport instanceof ReplayTransport;
  // Whoever came back to his match has recorded only the rest of it.
  const startMs = isFile ? transport.getStartMs() : 0;
  // A live match has no fixed end: the range reaches to the live edge, or to the playhead if that
  // is further or no delay is known.
  const durationMs = isFile
    ? transport.getDurationMs()
    : Math.max(playheadMs, (delay?.liveEdgeSec ?? 0) * 1000);
  // In a local broadcast, playback can only move forward.
  const canSeek =
    isFile || (delay !== null && session.launch.kind === 'online' && transport.seek !== undefined);
  // Gives the stylesheet a share from 0 to 1. With a range from 600000 to 1800000 ms, a time of
  // 900000 gives 0.25. The minimum of 1 ms avoids dividing by zero when the range is empty.
  const placeOf = (timeMs: number) =>
    ({ '--at': clamp((timeMs - startMs) / Math.max(1, durationMs - startMs), 0, 1) }) as CSSProperties;

  // Ends a drag or a keyboard change. Key release, blur and pointer release can all arrive for one
  // change, so the position is cleared first and a later call finds nothing to do.
  const commit = (): void => {
    if (scrubMs === undefined) return;
    setScrubMs(undefined);
    // A delayed broadcast may no longer hold its beginning, so the target is raised to the
    // earliest second that can be rewound to: with `rewindMinSec` 30.5, a target of 10000 becomes
    // 30500.
    spectating.seek(clamp(scrubMs, Math.round((delay?.rewindMinSec ?? 0) * 1000), durationMs));
  };
  // Bookmarks pass through a map by time because the time is their React key. Of several at the
  // same millisecond, the last is drawn.
  return (
    <>
      {canSeek && (
        <Tool
          glyph="back"
          label={say('上一事件', 'Previous event')}
          bare
          disabled={bookmarks.length === 0}
          onClick={() => spectating.jumpToMarker(-1)}
        />
      )}
      {canSeek && (
        <Tool
          glyph="forward"
          label={say('下一事件', 'Next event')}
          bare
          disabled={bookmarks.length === 0}
          onClick={() => spectating.jumpToMarker(1)}
        />
      )}
      <time>{clockOf((scrubMs ?? playheadMs) / 1000)}</time>
      <div className={styles.timeline} style={placeOf(scrubMs ?? playheadMs)}>
        {[...new Map(bookmarks.map((mark) => [mark.timeMs, mark])).values()].map(
          ({ timeMs, kind, label }) => (
            <i key={timeMs} title={label()} data-tone={MARK_TONES[kind]} style={placeOf(timeMs)} />
          ),
        )}
        <input
          type="range"
          aria-label={say('时间轴', 'Timeline')}
          min={startMs}
          max={durationMs}
          value={scrubMs ?? playheadMs}
          disabled={!canSeek}
          onChange={(event) => setScrubMs(event.target.valueAsNumber)}
          onKeyUp={commit}
          onBlur={commit}
          onPointerCancel={() => setScrubMs(undefined)}
          // Gives the keyboard focus back to the battle.
          onPointerUp={(event) => {
            commit();
            // The delay lets React render the cleared position first, so the blur handler doesn't
            // seek again. The element is passed as an argument because `currentTarget` is reset
            // once the event has been handled.
            setTimeout((input: HTMLElement) => input.blur(), 0, event.currentTarget);
          }}
        />
      </div>
      {isFile ? (
        <time>{clockOf(durationMs / 1000)}</time>
      ) : (
        <b
          className={styles.live}
          data-behind={delay?.mode === 'start'}
          title={preparationWords(session.companions.commentary)}
        >
          {say('直播', 'LIVE')}
        </b>
      )}
    </>
  );
}

/** How many seconds the prepared commentary is ahead of a delayed broadcast. */
function preparationWords(commentary: Companions['commentary']): string | undefined {
  // Without commentary the empty object leaves `enabled` undefined, so the live badge gets no
  // title.
  const { enabled, delaySec, scheduledCount = 0 } = commentary?.getLookaheadStatus() ?? {};
  if (!enabled) return undefined;
  return say(
    `延迟 ${delaySec} 秒，解说已备好 ${scheduledCount} 句`,
    `${delaySec} s behind, ${plural(scheduledCount, 'line')} ready`,
  );
}
