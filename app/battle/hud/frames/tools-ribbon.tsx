/*
 * Draws the row of tool buttons at the edge of the battle screen and, below it, the player's own
 * score and the state of the connection. The buttons act on the battle panels or the sound and
 * hold no state of their own; the settings decide which figures appear. Connection is exported and
 * can stand alone: connectionOf turns a snapshot into a level, a text, a hint and a lag flag, and
 * the component just draws them.
 */
import { useBattle } from '#app/battle/battle-model';
import { setBattlePanel, toggleBattlePanel, toggleScoreboardPin } from '#app/battle/battle-panels';
import { useOpensPanel } from '#app/battle/hud/action-bar/slot.tsx';
import { useHud, useSelf } from '#app/battle/hud/use-hud';
import { toggleBattleSound } from '#app/battle/session/apply-settings';
import type { BattleSession } from '#app/battle/session/battle-session';
import { useSettings } from '#app/settings/settings-model';
import type { NetworkQuality } from '#shared/view/battle-objects';
import type { HudSnapshot } from '#shared/view/hud-snapshot';
import { ObjectiveIcon } from '#ui/icons/icons.tsx';
import { say } from '#ui/language/i18n';
import { useI18n } from '#ui/language/use-i18n';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import type { LineGlyphName } from '#ui/ornaments/line-glyphs';
import styles from './top-edge.module.css';

export function ToolsRibbon({ session, isCompact = false }: { session: BattleSession; isCompact?: boolean }) {
  useI18n();
  const isMuted = useBattle((battle) => battle.soundMuted);
  const { showKda, showNetInfo } = useSettings((state) => state.settings);
  // The key is printed on the button and in its hint only while K really opens a panel; the button
  // works without it.
  const hasDetailsKey = useOpensPanel('K');
  // A spectator has no hero, so the skills button and the own score are left out for him.
  const plays = !session.launch.spectate;
  // The compact form drops the scoreboard button and the whole second row. In the full form, that
  // row is drawn only if at least one of its parts will be, so a spectator with network info
  // switched off gets no empty ribbon.
  return (
    <div className={styles.tools} data-compact={isCompact}>
      <nav className={styles.ribbon}>
        {plays && (
          <Tool
            glyph="scroll"
            label={say('功法', 'Skills')}
            keyCap={hasDetailsKey ? 'K' : undefined}
            hint={
              hasDetailsKey
                ? say('查看仙将功法与技能详情 [K]', 'Skill Codex & Details [K]')
                : say('查看仙将功法与技能详情', 'Skill Codex & Details')
            }
            data-testid="pc-skill-details-btn"
            onClick={() => toggleBattlePanel('skill_details')}
          />
        )}
        {!isCompact && (
          <Tool
            glyph="sword_clash"
            label={say('战绩', 'Board')}
            keyCap="Tab"
            hint={say('查看对局战绩 [Tab]', 'Toggle Scoreboard [Tab]')}
            onClick={toggleScoreboardPin}
          />
        )}
        <Tool
          glyph={isMuted ? 'sound_off' : 'sound'}
          hint={isMuted ? say('取消静音', 'Unmute Audio') : say('静音', 'Mute Audio')}
          data-muted={isMuted}
          onClick={() => toggleBattleSound(session)}
        />
        <Tool
          glyph="settings"
          hint={say('设置', 'Settings')}
          onClick={() => setBattlePanel('settings', true)}
        />
        <Tool
          glyph="menu"
          hint={say('菜单 (Esc)', 'Menu (Esc)')}
          onClick={() => toggleBattlePanel('pause')}
        />
      </nav>
      {!isCompact && ((showKda && plays) || showNetInfo) && (
        <p className={styles.ribbon}>
          {showKda && plays && <OwnScore />}
          {showNetInfo && <NetInfo />}
        </p>
      )}
    </div>
  );
}

/**
 * Without a label the button shows just its glyph, and the hint becomes its accessible name.
 */
interface ToolProps {
  glyph: LineGlyphName;
  hint: string;
  label?: string;
  keyCap?: string;
  onClick: () => void;
}

/**
 * Whatever is not named here goes straight to the button element. That carries the click handler,
 * and also the data attributes, which TypeScript accepts in JSX without their being declared in
 * ToolProps.
 */
function Tool({ glyph, hint, label, keyCap, ...button }: ToolProps) {
  return (
    <button type="button" title={hint} aria-label={label ?? hint} {...button}>
      <LineGlyphIcon name={glyph} size={16} />
      {label && <span className={styles.word}>{label}</span>}
      {keyCap && <kbd>{keyCap}</kbd>}
    </button>
  );
}

function OwnScore() {
  const own = useSelf(({ kills, deaths, assists, cs, wardCount }) => ({
    kills,
    deaths,
    assists,
    cs,
    wardCount,
  }));
  // There may be no own hero in the snapshot, and then there is no score to show.
  if (!own) return null;
  return (
    <>
      <b>
        {own.kills} / <em data-tone="cinnabar">{own.deaths}</em> / <em data-tone="jade">{own.assists}</em>
      </b>
      <span title={say('补刀', 'CS')}>
        <ObjectiveIcon kind="minion" size={15} />
        {own.cs}
      </span>
      <span className={styles.wide} title={say('守卫', 'Wards')}>
        <ObjectiveIcon kind="ward" size={15} />
        {own.wardCount}
      </span>
    </>
  );
}

function NetInfo() {
  // Rounding inside the selector makes small changes of the frame rate yield the same number.
  const fps = useHud((hud) => Math.round(hud.fps));
  return (
    <>
      <Connection />
      <span className={styles.wide}>{fps} FPS</span>
    </>
  );
}

export function Connection() {
  const { level, text, hint, lags } = useHud(connectionOf);
  return (
    <span className={styles.net} data-level={level} title={hint}>
      <LineGlyphIcon name="signal" size={13} />
      {text}
      {lags && <mark>{say('弱网缓冲', 'LAG')}</mark>}
    </span>
  );
}

function connectionOf({ isLocalSession, networkQuality: quality, rttMs }: HudSnapshot) {
  // A local match has no network to measure, so this comes before any use of the delay. The result
  // has no lag flag, and the mark stays hidden.
  if (isLocalSession) {
    return {
      level: 'good',
      text: say('本地演武', 'Local'),
      hint: say('本地演武对局（零网络延迟）', 'Local Match (Offline)'),
    };
  }
  const { round } = Math;
  const delay = `${round(rttMs)}ms`;
  // A level reported with the network quality wins; the round trip is judged only when there is
  // none. While reconnecting, the text gives way to that state, but the hint still lists the
  // figures. The lag mark needs a degraded connection that is otherwise up, so it never appears
  // beside the reconnecting text.
  return {
    level: quality?.level ?? levelOf(rttMs),
    text: quality?.state === 'reconnecting' ? say('重连中', 'Reconn') : delay,
    hint: quality
      ? [
          `RTT ${delay}`,
          `${say('抖动', 'jitter')} ${round(quality.jitterMs)}ms`,
          `${say('丢包', 'lost')} ${round(quality.packetLossPct)}%`,
          `${say('插值', 'delayed by')} ${round(quality.interpDelayMs)}ms`,
        ].join(' · ')
      : delay,
    lags: quality?.degraded && quality.state === 'connected',
  };
}

/**
 * Each limit belongs to the worse level: 80 is fair, 150 is poor and 260 is critical. The
 * unrounded delay is judged, so 79.6 is still good although it is displayed as 80ms.
 */
function levelOf(rttMs: number): NetworkQuality['level'] {
  return rttMs < 80 ? 'good' : rttMs < 150 ? 'fair' : rttMs < 260 ? 'poor' : 'critical';
}
