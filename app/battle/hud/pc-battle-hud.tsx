/*
 * Lays out the desktop HUD from the viewport, the saved layout profile and the size of the root
 * font. `fitHud` works out the scales and positions, and the style helpers turn them into styles
 * for the containers. The session or its client is handed to the parts that need it. Parts that
 * concern the own hero are left out while the snapshot has none, but the score, chat, minimap and
 * others remain.
 */
import type { CSSProperties } from 'react';
import { useBattle } from '#app/battle/battle-model';
import { ActionBar } from '#app/battle/hud/action-bar/action-bar.tsx';
import { Bag } from '#app/battle/hud/action-bar/bag.tsx';
import { AllyFrames } from '#app/battle/hud/frames/ally-frames.tsx';
import { ChatLine } from '#app/battle/hud/frames/chat-line.tsx';
import { DeathRecap } from '#app/battle/hud/frames/death-recap.tsx';
import { KillFeed } from '#app/battle/hud/frames/kill-feed.tsx';
import { HeroNotices, MatchNotices } from '#app/battle/hud/frames/notices.tsx';
import { ScoreBar } from '#app/battle/hud/frames/score-bar.tsx';
import { TargetPanel } from '#app/battle/hud/frames/target-panel.tsx';
import { ToolsRibbon } from '#app/battle/hud/frames/tools-ribbon.tsx';
import {
  BAR_HEIGHT,
  controlStyle,
  FULL_HD_REM_PX,
  fitHud,
  halfStyle,
  widgetStyle,
} from '#app/battle/hud/layout-fit';
import { PcMinimap } from '#app/battle/hud/minimap/pc-minimap.tsx';
import { PingWheelView } from '#app/battle/hud/minimap/ping-wheel-view.tsx';
import { KEEPS_FOCUS } from '#app/battle/hud/pieces.tsx';
import { useHud } from '#app/battle/hud/use-hud';
import type { BattleSession } from '#app/battle/session/battle-session';
import { useSettings } from '#app/settings/settings-model';
import { useViewport } from '#app/shell/viewport-model';
import styles from './pc-battle-hud.module.css';

/**
 * The HUD of a desktop battle. It only positions its parts: each one reads the snapshots itself and is only
 * redrawn when its content has changed.
 */
export function PcBattleHud({ session }: { session: BattleSession }) {
  const { width, height } = useViewport();
  const profile = useSettings((state) => state.hudLayoutStore.pc);
  const { widgets } = profile;
  const minimapSize = useSettings(({ settings }) => settings.minimapSize);
  // Selects a boolean instead of the hero itself, so that changes to the hero's values do not
  // redraw the whole HUD.
  const hasHero = useHud(({ self }) => self !== null);
  const isWriting = useBattle(({ chatChannel }) => chatChannel !== null);

  const remPx = Number.parseFloat(getComputedStyle(document.documentElement).fontSize);
  // How much larger the root font is than at full HD, but never less than 1.
  const growth = Math.max(1, remPx / FULL_HD_REM_PX);
  // The fit is calculated for a viewport without the growth, and its pixel values are multiplied
  // by it afterwards. With a growth of 1.5, a width of 2880 is fitted as 1920, and a minimap of
  // 200 is shown at 300 pixels.
  const fit = fitHud({ width: width / growth, height: height / growth, widgets, minimapSize });
  // This is 1 as long as the root font is at least as large as at full HD, because the growth then
  // cancels out. With a smaller font it exceeds 1 and makes up for the smaller rem, so the bar
  // keeps the size that was calculated.
  const toRem = (FULL_HD_REM_PX * growth) / remPx;
  // The bar holds both the skills and, unless it stands apart, the bag. Its container therefore
  // ignores the opacity and visibility of the skill bar, and each half applies its own. Otherwise,
  // hiding the skills would hide the bag as well.
  const { scoreboard, teamframes, skillbar, itembar, minimap } = widgets;
  return (
    <div
      className={styles.hud}
      style={{ '--bar-height': `${fit.barScale * BAR_HEIGHT}px` } as CSSProperties}
      data-minimap-left={fit.isMinimapDockedLeft}
      data-training={session.launch.modeId === 'training'}
      {...KEEPS_FOCUS}
    >
      {hasHero && <HeroNotices />}
      <MatchNotices />
      <div className={styles.score} style={widgetStyle(scoreboard, fit.scoreScale)}>
        <ScoreBar />
      </div>
      <div className={styles.target} style={controlStyle(profile, 'pc_target')}>
        <TargetPanel />
        <DeathRecap />
      </div>
      <div className={styles.tools} style={controlStyle(profile, 'pc_kda')}>
        <ToolsRibbon session={session} />
      </div>
      <div className={styles.feed} style={controlStyle(profile, 'pc_killfeed')}>
        <KillFeed />
      </div>
      {/* Whoever has hidden the chat still sees what he writes. */}
      <div
        className={styles.chat}
        style={{ ...controlStyle(profile, 'pc_chat'), ...(isWriting && { display: undefined }) }}
      >
        <ChatLine session={session} />
      </div>
      {hasHero && (
        <>
          <div className={styles.allies} style={widgetStyle(teamframes, teamframes.scale)}>
            <AllyFrames engine={session.client} />
          </div>
          <div
            className={styles.bar}
            style={{
              ...widgetStyle({ ...skillbar, opacity: 1, visible: true }, fit.barScale * toRem),
              marginLeft: fit.barShiftPx * growth,
            }}
          >
            <div style={halfStyle(skillbar)}>
              <ActionBar session={session} />
            </div>
            {!fit.isBagApart && (
              <div style={{ ...halfStyle(itembar), zoom: fit.bagScale }}>
                <Bag session={session} />
              </div>
            )}
          </div>
          {fit.isBagApart && (
            <div className={styles.bag} style={widgetStyle(itembar, itembar.scale)}>
              <Bag session={session} />
            </div>
          )}
        </>
      )}
      <div className={styles.minimap} style={widgetStyle(minimap, 1, fit.isMinimapDockedLeft || undefined)}>
        <PcMinimap
          engine={session.client}
          controller={session.input}
          sizePx={Math.round(fit.minimapPx * growth)}
        />
      </div>
      <PingWheelView />
    </div>
  );
}
