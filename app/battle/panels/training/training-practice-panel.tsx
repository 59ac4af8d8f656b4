/*
 * Draws the training tools as a folded button with a short status, or as an open drawer. The state
 * of the match arrives through a subscription to the transport, while presses go out through the
 * handlers made from the session. The switches show what the status reports and not what was
 * pressed last. The trajectory of the next dummy and the folding are kept here, above both views,
 * so folding the panel does not reset the trajectory.
 */
import { useState, useSyncExternalStore } from 'react';
import { KEEPS_FOCUS } from '#app/battle/hud/pieces.tsx';
import { leaveBattle } from '#app/battle/launch/launch-battle';
import { quickStartMode } from '#app/battle/launch/local-ready-check';
import {
  type Assists,
  calibrationText,
  freePracticeText,
  type PracticeHandlers,
  practiceRows,
} from '#app/battle/panels/training/practice-tiles';
import { SpellChoice } from '#app/battle/panels/training/spell-choice.tsx';
import { isLeftHandedLayout } from '#app/battle/screen/mobile/overlay-layout';
import type { BattleSession } from '#app/battle/session/battle-session';
import { handleTrainingAction } from '#app/battle/session/training-actions';
import { useSettings } from '#app/settings/settings-model';
import { useViewport } from '#app/shell/viewport-model';
import type { WorkerBattleTransport } from '#battle/worker/worker-battle-transport';
import type { CalibrationDrillState, DummyTrajectory } from '#core/sessions/training-records';
import { WireCommandType } from '#shared/wire/wire-enums';
import { Button, IconButton } from '#ui/controls/button.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Badge } from '#ui/marks/badge.tsx';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import text from '#ui/theme/text.module.css';
import styles from './training.module.css';

/** Shown until the training match has reported its settings. */
const FIRST_ASSISTS: Assists = {
  noCd: false,
  invincible: false,
  infiniteResource: false,
  minionsPaused: true,
};

/** The panel with the tools for training. */
export function TrainingPracticePanel({
  session,
  trainingTransport,
}: {
  session: BattleSession;
  trainingTransport: WorkerBattleTransport;
}) {
  const { say } = useI18n();
  const isMobile = useViewport(({ controlMode }) => controlMode === 'mobile');
  // Mirroring applies just to mobile controls, whatever the stored layout says on a desktop.
  const isMirrored = useSettings(
    ({ hudLayoutStore }) => isMobile && isLeftHandedLayout(hudLayoutStore.mobile),
  );
  // Both functions are passed without their object, so they must work without a receiver. The
  // getter has to return the same value until something changes, or React would keep rendering.
  const status = useSyncExternalStore(
    trainingTransport.subscribeTrainingStatus,
    trainingTransport.getTrainingStatus,
  );
  // Read on the first render alone: open on a desktop and folded on mobile. A later change of the
  // control mode does not fold or open the panel.
  const [isExpanded, setExpanded] = useState(!isMobile);
  // The whole pair of value and setter is kept together, because practiceRows takes it as one
  // argument.
  const trajectory = useState<DummyTrajectory>('stationary');
  // Before the first report the status is empty, and these defaults let the tiles be drawn
  // regardless. The calibration has no such default and is left out until then.
  const { assists = FIRST_ASSISTS, dummyCount = 0 } = status ?? {};
  // Compared with false so that a missing status does not count as free practice.
  const isFree = status?.isStandardEligible === false;
  const handlers = handlersOf(session);
  if (!isExpanded) {
    return (
      <div className={styles.folded} data-touch={isMobile} data-mirrored={isMirrored} {...KEEPS_FOCUS}>
        <Button size="small" glyph="compass" onClick={() => setExpanded(true)}>
          {say('训练指令', 'Practice')}
        </Button>
        {status && (
          <p>
            {calibrationText(status.calibration)} · {status.calibration.recentDps} DPS
            {isFree && <em>{freePracticeText(assists)}</em>}
          </p>
        )}
      </div>
    );
  }
  // Tiles are keyed by glyph, because their labels change with the language and the trajectory.
  // The spell choice sends its pair down the same path as the tiles, as a set_spells action.
  return (
    <section className={styles.drawer} data-mirrored={isMirrored} {...KEEPS_FOCUS}>
      <header>
        <h2 className={text.lettering}>{say('演武训练指令', 'Practice Controls')}</h2>
        {isFree && <Badge tone="gold">{say('自由练习·不计标准成绩', 'Free · Unranked')}</Badge>}
        <IconButton
          glyph="back"
          label={say('收起训练面板', 'Collapse Training Panel')}
          onClick={() => setExpanded(false)}
        />
      </header>
      <div className={styles.rows}>
        {status && (
          <Calibration
            drill={status.calibration}
            dummyCount={status.dummyCount}
            onRetry={() => handlers.onTrainingAction({ kind: 'reset_calibration' })}
          />
        )}
        {practiceRows(handlers, { ...assists, dummyCount }, trajectory).map(({ label, tiles }) => (
          <div key={label} className={styles.row}>
            <b>{label}</b>
            <div className={styles.tiles}>
              {tiles.map(({ label, glyph, isActive, isDisabled, press }) => (
                <button
                  key={glyph}
                  type="button"
                  aria-pressed={isActive}
                  disabled={isDisabled}
                  onClick={press}
                >
                  <LineGlyphIcon name={glyph} size={16} />
                  {label}
                </button>
              ))}
            </div>
          </div>
        ))}
        <SpellChoice
          isMobile={isMobile}
          onChoose={(spells) => handlers.onTrainingAction({ kind: 'set_spells', spells })}
        />
      </div>
    </section>
  );
}

/**
 * Shows the progress of the drill with its measurements. Retrying is left to the caller, which
 * sends reset_calibration.
 */
function Calibration({
  drill,
  dummyCount,
  onRetry,
}: {
  drill: CalibrationDrillState;
  dummyCount: number;
  onRetry: () => void;
}) {
  const { say } = useI18n();
  // Null stands for no measured delay and gives a dash, while a delay of 0 is still shown as "0
  // ms".
  const delay = drill.lastPostCommitMoveMs === null ? '—' : `${drill.lastPostCommitMoveMs} ms`;
  return (
    <div className={styles.calibration}>
      <p>
        <b>{calibrationText(drill)}</b> {say(`木桩 ${dummyCount}个`, `Dummies: ${dummyCount}`)} ｜{' '}
        {drill.recentDps} DPS
        <br />
        {say('提前移动', 'Early moves')} {drill.earlyMoveCancels} · {say('出手后位移', 'Move delay')} {delay}
      </p>
      <button type="button" onClick={onRetry}>
        {say('重练', 'Retry')}
      </button>
    </div>
  );
}

/**
 * Joins the tiles to the running session. Training actions need the whole session, while emotes,
 * recall and voice go straight to its client. The client's methods are called inside arrow
 * functions, so they keep their receiver when the tiles pass the handlers around.
 */
function handlersOf(session: BattleSession): PracticeHandlers {
  const { client } = session;
  return {
    onTrainingAction: (action) => handleTrainingAction(session, action),
    onTriggerEmote: (emoteId) => client.triggerLocalEmote(emoteId),
    onTriggerRecall: () => client.sendCommand({ type: WireCommandType.Recall }),
    // The hero is looked up at the press, so the cue fits the one in play at that moment. Without
    // a render state the id is empty.
    onPlayVoiceCue: (cue) =>
      client.audio.playHeroVo(client.getLocalHeroRenderState()?.heroId ?? '', cue, true),
    // The running battle is left before the new training match is started.
    onSwitchHero: () => {
      leaveBattle();
      quickStartMode('training');
    },
  };
}
