/*
 * Gives the result stages a common frame: scenery behind, a header with the steps and the ways
 * onward, the stage's content, and an optional footer. Moving between stages goes through
 * `model.setStage`, and the new stage comes back in the view, where it selects the background's
 * opacity and the marked step. Stray clicks are guarded against for the whole section, and for
 * watchers the footer also starts inert.
 */
import type { CSSProperties, ReactNode } from 'react';
import { RESULT_STAGES, type ResultStage } from '#app/battle/results/result-model';
import type { ResultView } from '#app/battle/results/result-view';
import { DESKTOP_ART } from '#app/battle/results/result-words';
import { VoiceControlButton } from '#app/online/voice/voice-control-button.tsx';
import type { TextPair } from '#shared/text/text-pair';
import { Button } from '#ui/controls/button.tsx';
import { ASLEEP_MS, useRecentChange } from '#ui/controls/use-recent-change';
import { useStrayClickGuard } from '#ui/layers/use-stray-click-guard';
import { Picture } from '#ui/pictures/picture.tsx';
import styles from './stage-frame.module.css';

/**
 * The order here has no effect, since the steps follow `RESULT_STAGES`. A stage without a pair of
 * names fails the type check.
 */
const STEP_NAMES: Record<ResultStage, TextPair> = {
  splash: ['战果', 'Result'],
  team_likes: ['论功', 'Honors'],
  personal: ['修为', 'Personal'],
  scorecard: ['玉册', 'Scorecard'],
};

/** How much of the background shows: touch layout, desktop. */
const OPACITY: Record<ResultStage, [number, number]> = {
  splash: [0.5, 0.86],
  team_likes: [0.32, 0.78],
  personal: [0.34, 0.5],
  scorecard: [0.25, 0.4],
};

interface StageFrameProps {
  view: ResultView;
  heading?: ReactNode;
  forward?: { label: string; to: ResultStage };
  /**
   * The number of drifting marks, spread evenly in the middle of equal strips. Four of them stand
   * at 0.125, 0.375, 0.625 and 0.875 of the width, with phases of about 0.91, 0.74, 0.56 and 0.39,
   * so neighbours don't move in step.
   */
  motes?: number;
  /**
   * Without it no footer element is drawn.
   */
  footer?: ReactNode;
  children: ReactNode;
}

/**
 * The skip button leads straight to the scorecard and is left out there. It carries the
 * `data-way-back` mark except on the personal stage, so that two buttons don't claim it at once.
 */
export function StageFrame({ view, heading, forward, motes = 0, footer, children }: StageFrameProps) {
  const { stage, isDesktop, isWatched, model, word } = view;
  // For a watcher, the buttons appear without warning in the place of those that controlled the match.
  const hasJustAppeared = useRecentChange(isWatched === true, ASLEEP_MS);
  // Watchers have no defeat of their own, so they get the bright scenery and the gold tone
  // whichever side has won.
  const isBright = view.victory || isWatched;
  const background = isDesktop
    ? `${DESKTOP_ART}/${isBright ? 'bg_victory_pavilion' : 'bg_defeat_inkmist'}.webp`
    : `/assets/ui/kit/${isBright ? 'victory' : 'defeat'}_banner_bg.webp`;
  // The guard listens in the capture phase, so it meets a click before the buttons inside do. It
  // is a hook called within the markup, so no early return may be put above this.
  // `Number(isDesktop)` picks from the opacity pair: 0 for touch, 1 for desktop.
  return (
    <section
      className={styles.stage}
      data-tone={isBright ? 'gold' : 'cinnabar'}
      data-stage={stage}
      data-desktop={isDesktop}
      onClickCapture={useStrayClickGuard()}
    >
      <div className={styles.scenery} aria-hidden>
        <Picture src={background} style={{ opacity: OPACITY[stage][Number(isDesktop)] }} />
        {Array.from({ length: motes }, (_, place) => (place + 0.5) / motes).map((share) => (
          <i key={share} style={{ '--across': share, '--phase': (share * 7.3) % 1 } as CSSProperties} />
        ))}
      </div>
      <header className={styles.head}>
        <div className={styles.heading}>{heading}</div>
        <VoiceControlButton onlyInUse scope="match" compact popoverPlacement="bottom-right" />
        {!isWatched && <Steps {...view} />}
        {stage !== 'scorecard' && (
          // The personal stage has a way back of its own.
          <Button
            size="small"
            data-way-back={stage === 'personal' ? undefined : ''}
            onClick={() => model.setStage('scorecard')}
          >
            {word('skip')}
          </Button>
        )}
        {forward && (
          <Button size="small" variant="jade" onClick={() => model.setStage(forward.to)}>
            {forward.label}
          </Button>
        )}
      </header>
      <div className={styles.body}>{children}</div>
      {footer && (
        <footer className={styles.foot} inert={hasJustAppeared}>
          {footer}
        </footer>
      )}
    </section>
  );
}

/**
 * On desktop the steps are buttons that lead forward and back; on touch layouts they are dots that
 * only show the progress.
 */
function Steps({ stage, isDesktop, isTrainingSettlement, model, say }: ResultView) {
  const current = RESULT_STAGES.indexOf(stage);
  return (
    <nav className={isDesktop ? styles.steps : styles.dots} aria-label={say('结算进度', 'Result stages')}>
      {RESULT_STAGES.map((step, index) => {
        // With the current stage at index 2, steps 0 and 1 are marked as done and step 2 as
        // current.
        const marks = { 'aria-current': step === stage, 'data-done': index < current };
        // Training settlement has no use for these two stages. They stay in the row of buttons but
        // can't be pressed.
        const isSkipped = isTrainingSettlement && (step === 'team_likes' || step === 'personal');
        return isDesktop ? (
          <button
            key={step}
            type="button"
            {...marks}
            disabled={isSkipped}
            onClick={() => model.setStage(step)}
          >
            {say(...STEP_NAMES[step])}
          </button>
        ) : (
          <i key={step} {...marks} />
        );
      })}
    </nav>
  );
}
