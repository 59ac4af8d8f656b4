/*
 * Draws a rank's stars as a shallow arc of three to five places, or as a single star with a number
 * when there are more stars than places. The row is clamped first, then each place gets a state
 * from the present stars and the latest change, and the inner star component only draws the state
 * it is handed.
 */
import { useI18n } from '#ui/language/use-i18n';
import { classNames } from '#ui/theme/class-names';
import { rem } from '#ui/theme/rem';
import styles from './rank.module.css';

interface RankStarsProps {
  stars: number;
  maxStars?: number;
  width?: number;
  /** Stars that were just gained; negative if they were lost. */
  delta?: number;
  className?: string;
}

export function RankStars({ stars, maxStars = 5, width = 140, delta = 0, className }: RankStarsProps) {
  const { say } = useI18n();
  // Between 3 and 5 places are drawn whatever the caller asks for: maxStars 7 gives 5, and 1 gives
  // 3.
  const count = Math.min(5, Math.max(3, maxStars));
  if (stars > count) {
    return (
      <span className={classNames(styles.pill, className)}>
        <Star state="filled" />×{stars}
        {delta !== 0 && (
          <span data-tone={delta > 0 ? 'jade' : 'cinnabar'}>({delta > 0 ? `+${delta}` : delta})</span>
        )}
      </span>
    );
  }
  const filled = Math.max(0, stars);
  // Places count from 0, and filled - delta is the total before the change. With 3 stars and delta
  // 2 it was 1, so places 1 and 2 are gained; with delta -1 it was 4, so place 3 is lost.
  const stateOf = (star: number) => {
    if (star < filled) return star >= filled - delta ? 'gained' : 'filled';
    return star < filled - delta ? 'lost' : 'empty';
  };
  // The drop grows with the square of the distance from the middle, so five stars sit 14, 4, 0, 4
  // and 14 pixels low.
  return (
    <span
      role="img"
      aria-label={say(`${filled} / ${count} 星`, `${filled} / ${count} stars`)}
      className={classNames(styles.stars, className)}
      style={{ minWidth: rem(width), height: rem(Math.round(0.28 * width)), fontSize: rem(width / 6) }}
    >
      {[...Array(count).keys()].map((star) => (
        <Star key={star} state={stateOf(star)} drop={Math.round((star - (count - 1) / 2) ** 2 * 3.5)} />
      ))}
    </span>
  );
}

function Star({ state, drop = 0 }: { state: 'filled' | 'gained' | 'lost' | 'empty'; drop?: number }) {
  return (
    <svg
      viewBox="0 0 24 24"
      className={styles.star}
      data-state={state}
      style={{ translate: `0 ${rem(drop)}` }}
      aria-hidden="true"
    >
      <path d="m12 1.5 3.2 6.8 7.3 1-5.3 5.1 1.3 7.4-6.5-3.6-6.5 3.6 1.3-7.4-5.3-5.1 7.3-1z" />
    </svg>
  );
}
