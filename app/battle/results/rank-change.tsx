/*
 * Shows a ranked player where the match has left them: the emblem, a line of news, the name of the
 * rank, its stars and a badge with the points. The row of the earner decides whether there is
 * anything to show, and rankNews words the line. A rise, meaning a placement or a promotion,
 * changes the tone, animates the emblem and drops the stars.
 */
import { rankNews, signed } from '#app/battle/results/rank-news';
import type { ResultView } from '#app/battle/results/result-view';
import { Badge } from '#ui/marks/badge.tsx';
import { RankEmblem } from '#ui/rank/rank-emblem.tsx';
import { rankLabel } from '#ui/rank/rank-label';
import { RankStars } from '#ui/rank/rank-stars.tsx';
import text from '#ui/theme/text.module.css';
import styles from './rank-change.module.css';

/** The rank after a ranked match, and what the match has done to it. */
export function RankChange({ earner, rank: known, enrichedPlayers }: ResultView) {
  // Zero points still count as a result, so only a missing lpDelta together with a missing
  // rankMove hides this. Training and watched matches have no earner and end here too.
  if (earner?.lpDelta === undefined && !earner?.rankMove) return null;
  const { lpDelta = 0, starDelta = 0, rankMove } = earner;
  // The account is loaded at its own time.
  const rank = rankMove?.rank ?? known;
  const news = rankNews(earner, enrichedPlayers);
  const isRise = rankMove?.event === 'placed' || rankMove?.event === 'promoted';
  // A rise outranks the points. Without one, -15 gives cinnabar, while +20 and 0 both give jade.
  const tone = isRise ? 'gold' : lpDelta < 0 ? 'cinnabar' : 'jade';
  return (
    <div className={styles.change} data-tone={tone} data-rise={isRise}>
      <RankEmblem rank={rank} size={40} animated={isRise} />
      <div>
        {news && <p className={styles.news}>{news}</p>}
        <p className={styles.rank}>
          <b className={isRise ? text.lettering : undefined}>{rankLabel(rank).replace(' · ', '\n')}</b>
          {!isRise && !rank?.placement && (
            <RankStars
              stars={rank?.stars ?? 0}
              maxStars={rank?.starsMax}
              delta={starDelta}
              width={54}
              className={styles.stars}
            />
          )}
          {lpDelta !== 0 && <Badge tone={lpDelta > 0 ? 'jade' : 'cinnabar'}>{signed(lpDelta)}</Badge>}
        </p>
      </div>
    </div>
  );
}
