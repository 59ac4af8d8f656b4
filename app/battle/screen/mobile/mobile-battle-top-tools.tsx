/*
 * Places page controls over the canvas of a touch battle: a foldable tool strip, the settings
 * button and the latest chat lines. The screen size, the safe area, the player's HUD profile and
 * the scoreboard's bounds go into one layout calculation, whose styles are handed down to the
 * parts. The buttons open panels through the battle store and don't show them themselves. Chat
 * bypasses the layout data: it selects its own lines from the store and takes only its position
 * from above.
 */
import { type CSSProperties, useState } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { type BattleState, useBattle } from '#app/battle/battle-model';
import { offersWaveCommand, setBattlePanel } from '#app/battle/battle-panels';
import { layOutOverlay } from '#app/battle/screen/mobile/overlay-layout';
import { chatLineText, chatSender } from '#app/battle/session/battle-chat';
import type { BattleSession } from '#app/battle/session/battle-session';
import { ChatStickerText } from '#app/online/chat/chat-sticker-text.tsx';
import { useSettings } from '#app/settings/settings-model';
import { useViewport } from '#app/shell/viewport-model';
import { readSafeAreaInsets } from '#client/viewport/safe-area';
import { useI18n } from '#ui/language/use-i18n';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import styles from './mobile-overlay.module.css';

const RECENT_LINES = 2;
/**
 * Measured in match time, so lines don't grow older while the match clock stands still.
 */
const RECENT_SEC = 5;

/** Controls of a touch battle that are part of the page. All others are drawn on the canvas. */
export function MobileBattleTopTools({ session }: { session: BattleSession }) {
  const { say } = useI18n();
  const { width, height } = useViewport();
  const profile = useSettings((state) => state.hudLayoutStore.mobile);
  // Read with every snapshot, so that it is updated after the size of the touch HUD has changed.
  const scoreboard = useBattle(useShallow(() => session.client.getMobileScoreboardBounds()));
  // Worked out on every render, because the safe-area insets are read directly and have no
  // subscription here. A render caused by the viewport, the profile or the scoreboard picks up
  // their current values.
  const layout = layOutOverlay({ width, height, insets: readSafeAreaInsets(), profile, scoreboard });
  const hint = say('设置与暂停', 'Settings & Pause');
  const { modeId } = session.launch;
  return (
    <div className={styles.overlay} data-left-handed={layout.isLeftHanded}>
      {layout.strip && (
        <ToolStrip
          place={layout.strip}
          isMirrored={layout.isStripMirrored}
          hasDoctrine={modeId !== 'training' && offersWaveCommand(modeId)}
        />
      )}
      <button
        type="button"
        className={styles.settings}
        style={layout.settingsButton}
        title={hint}
        aria-label={hint}
        onClick={() => setBattlePanel('pause', true)}
      >
        <LineGlyphIcon name="settings" size={18} />
      </button>
      <RecentChat place={layout.chatLines} />
    </div>
  );
}

interface ToolStripProps {
  place: CSSProperties;
  /**
   * Taken from the layout, which sets it if the strip stands to the right of the scoreboard, or,
   * for a strip placed by the player, if the layout is left-handed.
   */
  isMirrored: boolean;
  hasDoctrine: boolean;
}

function ToolStrip({ place, isMirrored, hasDoctrine }: ToolStripProps) {
  const { say } = useI18n();
  // Kept only while the strip is mounted. If the player's profile hides the strip and later shows
  // it again, it comes back unfolded.
  const [isCollapsed, setCollapsed] = useState(false);
  const hint = isCollapsed ? say('展开司阵与功法', 'Expand tools') : say('折叠司阵与功法', 'Collapse tools');
  return (
    <div className={styles.strip} data-mirrored={isMirrored} style={place}>
      {!isCollapsed && hasDoctrine && (
        <button
          type="button"
          title={say('基地司阵台（兵线配置）', 'Base Minion Doctrine')}
          onClick={() => setBattlePanel('doctrine', true)}
        >
          <LineGlyphIcon name="flag" size={12} />
          {say('司阵', 'Wave')}
        </button>
      )}
      {!isCollapsed && (
        <button
          type="button"
          title={say('查看技能详情', 'Skill Details')}
          onClick={() => setBattlePanel('skill_details', true)}
        >
          <LineGlyphIcon name="scroll" size={12} />
          {say('功法', 'Skills')}
        </button>
      )}
      <button
        type="button"
        className={styles.fold}
        title={hint}
        aria-label={hint}
        aria-expanded={!isCollapsed}
        onClick={() => setCollapsed(!isCollapsed)}
      >
        <LineGlyphIcon name={isCollapsed ? 'back' : 'forward'} size={14} />
      </button>
    </div>
  );
}

function RecentChat({ place }: { place: CSSProperties }) {
  const { say } = useI18n();
  const isWanted = useSettings(({ settings }) => settings.inMatchTextChat);
  // The selector builds a new array on each call. The shallow comparison looks at the lines
  // themselves, so the list renders again only when a line comes or goes, not with every snapshot.
  const lines = useBattle(useShallow(recentLines));
  if (!isWanted) return null;
  return (
    <ol className={styles.chat} style={place} aria-live="polite">
      {lines.map((line) => (
        <li key={line.id} data-tone={line.channel === 'team' ? 'jade' : 'gold'}>
          <b>{chatSender(line) + say('：', ': ')}</b>
          <ChatStickerText text={chatLineText(line)} />
        </li>
      ))}
    </ol>
  );
}

/**
 * Cuts to the newest two lines first and checks their age afterwards, so an older line never moves
 * up to replace an expired one. At 65 seconds, a line from second 60 still stays (65 - 60 = 5),
 * while one from 59 is dropped. Without a snapshot the time counts as 0, which keeps lines from
 * second 0 or later.
 */
function recentLines({ chatLines, hud }: BattleState) {
  return chatLines
    .slice(-RECENT_LINES)
    .filter(({ timeSec }) => (hud?.matchTimeSec ?? 0) - timeSec <= RECENT_SEC);
}
