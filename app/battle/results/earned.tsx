import type { ResultView } from '#app/battle/results/result-view';
import { say } from '#ui/language/i18n';
import { Badge } from '#ui/surfaces/badge.tsx';
import styles from './earned.module.css';

/** What the match has put into the wallet, or why it hasn't. */
export function Earned({ spiritStonePayout, jadePayout, payout, noRewardsNote }: ResultView) {
  if (spiritStonePayout + jadePayout === 0)
    return noRewardsNote && <p className={styles.earned}>{noRewardsNote}</p>;
  const chips = [
    spiritStonePayout > 0 && `+${spiritStonePayout} ${say('金币', 'Gold')}`,
    jadePayout > 0 && `+${jadePayout} ${say('钻石', 'Diamonds')}`,
    payout?.firstWinTriggered === true && say('含每日首胜奖励', 'Includes First Win'),
    payout?.mvpTriggered === true && say('含 MVP/SVP 表现钻石', 'Includes MVP Bonus'),
  ].filter((chip) => chip !== false);
  return (
    <p className={styles.earned}>
      {say('本局已入账：', 'Match Earned:')}
      {chips.map((chip) => (
        <Badge key={chip} tone="gold">
          {chip}
        </Badge>
      ))}
    </p>
  );
}
