/*
 * Shows how a finished run ended, what it paid and what to practise next, all taken from one
 * `settlement`. From here the player can repeat the run as practice, go to the training ground, or
 * move on. The continue button merely hides the result, while closing the window goes through
 * `closeOffer`. If the run earned a blessing, its choices appear inside the report, and picking
 * one starts the next floor directly.
 */
import { closeOffer, startStageRun } from '#adventure/stage-mode/hub/run-start';
import type { StageHub, StageSettlement } from '#adventure/stage-mode/hub/stage-hub';
import { whoIsPaid } from '#adventure/stage-mode/hub/sweeps-and-chests';
import { FailureFrameViewer } from '#adventure/stage-mode/hub/views/frame-viewer.tsx';
import { StarRow, Stones } from '#adventure/stage-mode/hub/views/marks.tsx';
import { BlessingChoices } from '#adventure/stage-mode/hub/views/tower-tabs.tsx';
import { StarGoals } from '#adventure/stage-mode/star-goals.tsx';
import { Button } from '#ui/controls/button.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Window } from '#ui/layers/window.tsx';
import { Badge } from '#ui/marks/badge.tsx';
import shared from './hub.module.css';
import styles from './result.module.css';

interface ResultWindowProps {
  hub: StageHub;
  settlement: StageSettlement;
  onRetestInTraining?(heroId: string): void;
}

export function ResultWindow({ hub, settlement, onRetestInTraining }: ResultWindowProps) {
  const { say, translate } = useI18n();
  const { result, session, report, earnedBlessing, replayFrames } = settlement;
  // `paid` is what was credited, which can be less than `result.rewardSpiritStones`. The bonus for
  // a first clear has its own badge.
  const { rewardSpiritStones: paid, firstClearBonus } = settlement;
  const { kind, stage, floor, seed, blessings, heroId } = session;
  // A run worth 100 stones that paid 40 gets the badge for the daily limit. Without a `runId` it
  // does not, because the badge from `whoIsPaid` or the one for practice already explains the
  // payment.
  const isLimited = session.runId && paid < result.rewardSpiritStones;
  // Whoever has just chosen a blessing goes on to its floor.
  const goOn = () => hub.set({ isResultShown: false });
  // Floor, seed, blessings and hero are those of the finished run, so practice repeats the same
  // conditions even if another hero has since been picked in the hub. `practiceReplay` marks the
  // session, and the window then says that stars and rewards do not count.
  const practise = () =>
    startStageRun(hub, kind, stage, { floor, seed, blessings, overrideHeroId: heroId, practiceReplay: true });
  // The order matters when several causes apply: a hero with no health left at the time limit
  // counts as fallen. The cauldron is what remains when neither health nor time explains the
  // defeat. The text is displayed only without a victory.
  const cause =
    result.remainingHpPct <= 0
      ? say('气血耗尽', 'You fell')
      : result.elapsedSec >= stage.timeLimitSec
        ? say('时限已到', 'Time ran out')
        : say('护法灵鼎被毁', 'The cauldron broke');
  // A missing score becomes a dash, but a score of 0 is still shown as 0.
  const figures = [
    [say('用时', 'Time'), `${result.elapsedSec.toFixed(1)}s`],
    [say('气血', 'Health'), `${result.remainingHpPct}%`],
    [say('评分', 'Score'), report.diagnosticScore ?? '—'],
  ];
  // The training button appears only if the host supplied a callback. It passes the hero of this
  // run.
  const footer = (
    <>
      {onRetestInTraining && (
        <Button variant="quiet" onClick={() => onRetestInTraining(heroId)}>
          {say('去训练场', 'Training ground')}
        </Button>
      )}
      <Button onClick={practise}>{say('无消耗重练', 'Free practice')}</Button>
      {/* Otherwise, it would lead past the blessings, and the next climb back to them. */}
      <Button variant={earnedBlessing ? 'ink' : 'gold'} onClick={goOn}>
        {say('继续', 'Continue')}
      </Button>
    </>
  );
  // The frame viewer needs at least one frame, so it is left out for an empty recording, even if
  // the report names a first failure.
  return (
    <Window title={say(stage.titleZh, stage.titleEn)} footer={footer} unasked onClose={() => closeOffer(hub)}>
      <div className={styles.result}>
        <section className={styles.verdict} data-tone={result.victory ? 'gold' : 'cinnabar'}>
          <h2>{result.victory ? say('破关', 'Victory') : say('惜败', 'Defeat')}</h2>
          {result.victory ? <StarRow stars={result.stars} /> : <p>{cause}</p>}
          <div className={shared.facts}>
            <Stones>+{paid}</Stones>
            {isLimited && <Badge>{say('今日已达上限', 'Daily limit reached')}</Badge>}
            {firstClearBonus > 0 && (
              <Badge tone="gold">
                {say('首通', 'First clear')} +{firstClearBonus}
              </Badge>
            )}
          </div>
          {session.practiceReplay ? (
            <Badge>{say('练习不计星数与奖励', 'Practice: no stars, no rewards')}</Badge>
          ) : (
            !session.runId && <Badge>{whoIsPaid()}</Badge>
          )}
          {result.victory && !session.practiceReplay && (
            <small>{say('在九州另得金币与修为', 'This hero also gets gold and XP in the World')}</small>
          )}
        </section>
        <div className={styles.report}>
          {earnedBlessing && <BlessingChoices hub={hub} />}
          <dl>
            {figures.map(([name, value]) => (
              <div key={name}>
                <dt>{name}</dt>
                <dd>{value}</dd>
              </div>
            ))}
          </dl>
          <StarGoals stage={stage} won={{ stars: result.stars, report }} />
          <p>{translate(report.completedSummaryZh)}</p>
          <p className={shared.stones}>{translate(report.topPracticeItemZh)}</p>
          {report.firstFailure && replayFrames.length > 0 && (
            <FailureFrameViewer frames={replayFrames} failure={report.firstFailure} />
          )}
        </div>
      </div>
    </Window>
  );
}
