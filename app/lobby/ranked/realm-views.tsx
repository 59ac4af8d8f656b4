import { apiClient } from '#app/account/api-client';
import type { RankInfo } from '#shared/matchmaking/rank-record';
import { RANKED_CONFIG } from '#shared/matchmaking/ranked-config';
import { resolveRankTier } from '#shared/ranks/rank-labels';
import { formatNumber, plural } from '#ui/language/amounts';
import { useI18n } from '#ui/language/use-i18n';
import { Window } from '#ui/layers/window.tsx';
import { Badge } from '#ui/marks/badge.tsx';
import { Progress } from '#ui/marks/progress.tsx';
import { RankEmblem } from '#ui/rank/rank-emblem.tsx';
import { rankLabel } from '#ui/rank/rank-label';
import { RankStars } from '#ui/rank/rank-stars.tsx';
import { Panel } from '#ui/surfaces/panel.tsx';
import text from '#ui/theme/text.module.css';
import styles from './ranked.module.css';
import { type RankDetail, realmTerms, seasonPrize, standingOf, winRate } from './ranked-rules';

export function RankCard({ rank, detail }: { rank: RankInfo | null; detail: RankDetail }) {
  const { say } = useI18n();
  const { points, progressPct, stars, starsMax, couragePct, promo, promoProtect, demotionWarning } =
    standingOf(rank, detail);
  const { games = 0, wins = 0 } = detail;
  const isMissing = apiClient.loggedIn && detail.games === undefined;
  return (
    <div className={styles.standing}>
      {!rank?.placement && <RankStars stars={stars} maxStars={starsMax} width={150} />}
      <RankEmblem rank={rank} size={200} showDivision animated className={styles.emblem} />
      <h1 className={text.lettering}>{rankLabel(rank).replace(' · ', '\n')}</h1>
      <p>
        {promo?.active && (
          <Badge tone="gold">{`${say('晋级赛', 'Promotion')} ${promo.wins ?? 0}–${promo.losses}`}</Badge>
        )}
        {promoProtect > 0 && (
          <Badge tone="jade">
            {say(`保级 ${promoProtect} 场`, `Protected for ${plural(promoProtect, 'game')}`)}
          </Badge>
        )}
        {demotionWarning && <Badge tone="cinnabar">{say('降级预警', 'Close to demotion')}</Badge>}
      </p>
      <Progress label={say('胜点', 'Points')} value={progressPct} max={100}>
        <span className={styles.figure}>{points} LP</span>
      </Progress>
      <Progress label={say('勇者积分', 'Brave Points')} value={couragePct} max={100} tone="jade">
        <span className={styles.figure}>{`${say('勇者', 'Brave Points')} ${couragePct}%`}</span>
      </Progress>
      <p className={text.soft}>
        {isMissing
          ? '…'
          : say(
              `${games} 场 · ${wins} 胜 · 胜率 ${winRate(detail)}%`,
              `${plural(games, 'game')} · ${plural(wins, 'win')} · ${winRate(detail)}%`,
            )}
      </p>
    </div>
  );
}

export function Realms({ rank, onClose }: { rank: RankInfo | null; onClose: () => void }) {
  const { say } = useI18n();
  return (
    <Window title={say('十重境界', 'The ten ranks')} size="large" className={styles.realms} onClose={onClose}>
      {RANKED_CONFIG.tiers.map((tier, tierIndex) => {
        const emblem = { tierId: tier.id, tierIndex, division: Math.min(1, tier.divisions) };
        const prize = seasonPrize(tier);
        return (
          <Panel key={tier.id} inset data-own={tier.id === rank?.tierId}>
            <RankEmblem rank={emblem} size={110} className={styles.emblem} />
            <h3 className={text.lettering}>{say(`${tier.name}境`, resolveRankTier(emblem).english)}</h3>
            <p className={text.faint}>{realmTerms(tier)}</p>
            {prize && <Badge tone="gold">{say(`赛季奖 ${prize} 灵石`, `${formatNumber(prize)} Gold`)}</Badge>}
          </Panel>
        );
      })}
    </Window>
  );
}
