/*
 * Shows the outcome of a match's payout in two sizes, a full line and a single badge. Both give
 * the gold and jade amounts to earnedSums and let its result decide: with sums they list them, and
 * without sums they show the confirmation note, if there is one.
 */
import { earnedSums } from '#app/battle/results/result-rewards';
import type { ResultView } from '#app/battle/results/result-view';
import { say } from '#ui/language/i18n';
import { Badge } from '#ui/marks/badge.tsx';
import styles from './earned.module.css';

/** Shows what the player earned in the match, or that the server has yet to confirm it. */
export function Earned(view: ResultView) {
  const { confirmationNote, spiritStonePayout: gold, jadePayout: jade } = view;
  const sums = earnedSums({ gold, jade });
  // Returning here also skips the bonuses, which are named just beside actual sums.
  if (sums.length === 0) return confirmationNote && <p className={styles.earned}>{confirmationNote}</p>;
  return (
    <p className={styles.earned}>
      {say('本局已入账：', 'Match Earned:')}
      {[...sums, ...bonusesOf(view)].map((chip) => (
        <Badge key={chip} tone="gold">
          {chip}
        </Badge>
      ))}
    </p>
  );
}

/** A short version of the same text. */
export function EarnedInBrief(view: ResultView) {
  const { confirmationNote, payout, spiritStonePayout: gold, jadePayout: jade } = view;
  const sums = earnedSums({ gold, jade });
  if (sums.length === 0) return confirmationNote && <Badge>{confirmationNote}</Badge>;
  // The short form mentions the first win but leaves out the MVP bonus.
  const firstWin = payout?.firstWinTriggered ? say('（含首胜）', ' (first win)') : '';
  return <Badge tone="gold">{sums.join(say('，', ', ')) + firstWin}</Badge>;
}

function bonusesOf({ payout }: ResultView): string[] {
  // Comparing with true turns a missing payout into false, the one value the filter has to remove.
  return [
    payout?.firstWinTriggered === true && say('含每日首胜奖励', 'Includes First Win'),
    payout?.mvpTriggered === true && say('含 MVP/SVP 表现钻石', 'Includes MVP Bonus'),
  ].filter((bonus) => bonus !== false);
}
