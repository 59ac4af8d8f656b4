import { Icon } from '#ui/icons/icons.tsx';
import { Picture } from '#ui/pictures/picture.tsx';
import type { BackdropMood } from '#ui/surfaces/backdrop.tsx';
import styles from './poster.module.css';

/** A painting, and what stands for it in a build without it: an emblem under a sky. */
export interface PosterArt {
  poster: string;
  emblem: string;
  mood: BackdropMood;
}

/** Fills a `Card` behind its words, and darkens towards them. */
export function Poster({ art, shade = 'bottom' }: { art: PosterArt; shade?: 'bottom' | 'left' }) {
  const sky = (
    <>
      <Picture src={`/assets/ui/kit/backdrop_${art.mood}.webp`} />
      <Icon folder="ui" name={art.emblem} size={shade === 'left' ? 40 : 84} className={styles.emblem} />
    </>
  );
  return (
    <span className={styles.poster} data-shade={shade}>
      <Picture src={art.poster} fallback={sky} />
    </span>
  );
}
