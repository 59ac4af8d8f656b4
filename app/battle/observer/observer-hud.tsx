/*
 * Puts together the whole screen for watching a match. The outer component turns the latest
 * snapshot into an observation and provides it to everything below, then picks between the hidden
 * layer and the full frame. The frame gives way to a banner during an instant replay, and
 * otherwise arranges its parts according to the viewer's choices in the battle store. Smaller
 * helpers announce a delayed picture, size the minimap and colour the kill feed.
 */
import { useLayoutEffect, useMemo } from 'react';
import { useBattle } from '#app/battle/battle-model';
import { BattleClipPlayer } from '#app/battle/clips/pip-clip-player.tsx';
import { KillFeed } from '#app/battle/hud/frames/kill-feed.tsx';
import { ToolsRibbon } from '#app/battle/hud/frames/tools-ribbon.tsx';
import { fitHud } from '#app/battle/hud/layout-fit';
import { PcMinimap } from '#app/battle/hud/minimap/pc-minimap.tsx';
import { KEEPS_FOCUS } from '#app/battle/hud/pieces.tsx';
import { ObserverTeamPanel } from '#app/battle/observer/analysis/observer-team-panel.tsx';
import { BroadcastChat } from '#app/battle/observer/broadcast-chat.tsx';
import { ControlBar } from '#app/battle/observer/control-bar.tsx';
import { HeroRail } from '#app/battle/observer/hero-tiles.tsx';
import { HiddenLayer, Subtitle } from '#app/battle/observer/hidden-layer.tsx';
import { MatchBar } from '#app/battle/observer/match-bar.tsx';
import { choose, ObservationContext, useObservation } from '#app/battle/observer/observer-context';
import { HighlightOffer, ReplayBanner } from '#app/battle/observer/replay-controls.tsx';
import { TeamfightBox } from '#app/battle/observer/teamfight-box.tsx';
import { isNarrowWindow, SIDES, watchedMatchOf } from '#app/battle/observer/watched-match';
import type { BattleSession } from '#app/battle/session/battle-session';
import { useSettings } from '#app/settings/settings-model';
import { useViewport } from '#app/shell/viewport-model';
import type { KillFeedEntry } from '#shared/view/hud-snapshot';
import { say } from '#ui/language/i18n';
import { useI18n } from '#ui/language/use-i18n';
import type { Tone } from '#ui/theme/tone';
import styles from './observer.module.css';

/** The HUD for watching a match or a replay. */
export function ObserverHud({ session }: { session: BattleSession }) {
  useI18n();
  const hud = useBattle((battle) => battle.hud);
  const isHidden = useBattle(({ observer }) => observer.hudVisibility === 'hidden');
  // Mobile controls make the layout narrow at any size. Otherwise the window decides, and one
  // short side is enough: 1280 by 540 is narrow because its height is not above 560.
  const isNarrow = useViewport((viewport) => viewport.controlMode === 'mobile' || isNarrowWindow(viewport));
  // The memo keeps the same object until the session, the layout or the snapshot changes. Other
  // renders, such as one for hiding the HUD, therefore don't pass a new context value to all its
  // readers. Without a snapshot the result is falsy and nothing is drawn.
  const observation = useMemo(
    () => hud && { session, isNarrow, match: watchedMatchOf(hud, hud.selectedTargetId, session.launch) },
    [session, isNarrow, hud],
  );
  const isFilming = useBattle(({ panels }) => panels.has('exporter'));
  // Open on wide screens and closed on narrow ones, until the viewer changes it.
  useLayoutEffect(() => choose({ showsPanel: !isNarrow, showsTools: !isNarrow }), [isNarrow]);
  // This has to stay below the hooks, which React needs to run in the same order on every render.
  if (!observation || isFilming) return null;
  // The clip player stands beside the keyed frame, not in it, so hiding the HUD or changing the
  // layout doesn't mount it again.
  return (
    <ObservationContext value={observation}>
      <div className={styles.hud} data-narrow={isNarrow} {...KEEPS_FOCUS}>
        {isHidden ? <HiddenLayer /> : <Frame key={String(isNarrow)} />}
        <BattleClipPlayer isCompact={isNarrow} />
      </div>
    </ObservationContext>
  );
}

/** Rendered anew when the layout changes, which closes the details of a fight. */
function Frame() {
  const { session, match, isNarrow } = useObservation();
  const { hudVisibility, activeTab, showsPanel, showsMinimap } = useBattle((battle) => battle.observer);
  const replayed = useBattle((battle) => battle.activeInstantReplay);
  const isChatOpen = useBattle((battle) => battle.chatChannel !== null);
  if (replayed) return <ReplayBanner highlight={replayed} />;

  // The teamfight tab makes the hero rails compact just as the clean view does, but leaves the
  // ribbon and the panel in place. The fight's box appears in both cases, and also whenever the
  // panel is closed.
  const isClean = hudVisibility === 'clean' || activeTab === 'teamfight';
  const teamfight = match.hud.spectateAnalytics?.teamfight;
  return (
    <>
      <MatchBar />
      {SIDES.map((side) => (
        <HeroRail key={side} side={side} isCompact={isNarrow || isClean} />
      ))}
      <div className={styles.feed}>
        <KillFeed mark={killFeedDot} />
      </div>
      {hudVisibility !== 'clean' && (
        <div className={styles.ribbon}>
          <ToolsRibbon session={session} isCompact={isNarrow} />
        </div>
      )}
      {showsMinimap && <Minimap />}
      {isChatOpen && <BroadcastChat />}
      <div className={styles.foot}>
        <div className={styles.middle}>
          <BroadcastStart />
          <HighlightOffer />
          <Subtitle />
          {teamfight && (isClean || !showsPanel) && (
            <TeamfightBox fight={teamfight} isFeatured={activeTab === 'teamfight' && showsPanel} />
          )}
          {showsPanel && hudVisibility !== 'clean' && <ObserverTeamPanel />}
        </div>
        <ControlBar />
      </div>
    </>
  );
}

/** The picture of a broadcast stands still until the match is far enough ahead. */
function BroadcastStart() {
  const { launch } = useObservation().session;
  const { bufferingSec = 0, delaySec = 0 } = useBattle(({ spectateDelay }) => spectateDelay) ?? {};
  // A missing delay counts as zero seconds, so nothing is announced then or once the buffer has
  // run down.
  if (launch.kind !== 'online' || bufferingSec === 0) return null;
  // The time only runs down once the match has begun.
  const isLoading = bufferingSec >= delaySec;
  // With a delay of 30 s, the first text stays while 30 s are still to come. At 12 s the second
  // one counts down.
  return (
    <p className={styles.subtitle}>
      {isLoading
        ? say(
            `玩家正在载入，开局 ${delaySec} 秒后开播`,
            `The players are loading. The picture follows ${delaySec}s later.`,
          )
        : say(`约 ${bufferingSec} 秒后开播`, `The picture comes in about ${bufferingSec}s`)}
    </p>
  );
}

function Minimap() {
  const { session, isNarrow } = useObservation();
  const { width, height } = useViewport();
  // Narrow layouts read the same `pc` widgets. It is `isCompactSpectate` that tells `fitHud` about
  // the difference.
  const { widgets } = useSettings((state) => state.hudLayoutStore.pc);
  const minimapSize = useSettings(({ settings }) => settings.minimapSize);
  const { minimapPx } = fitHud({ width, height, widgets, minimapSize, isCompactSpectate: isNarrow });
  return (
    <div className={styles.minimap}>
      <PcMinimap engine={session.client} controller={session.input} sizePx={minimapPx} />
    </div>
  );
}

function killFeedDot(entry: KillFeedEntry) {
  return <i className={styles.dot} data-tone={killFeedDotTone(entry)} />;
}

function killFeedDotTone({ kind = 'kill', isFirstBlood, multiKill }: KillFeedEntry): Tone {
  if (kind !== 'kill') return kind === 'tower' ? 'azure' : 'violet';
  // The order matters: a first blood stays gold even if it is also a double kill. An entry without
  // a kind has been treated as a kill by now.
  return isFirstBlood ? 'gold' : multiKill >= 2 ? 'cinnabar' : 'jade';
}
