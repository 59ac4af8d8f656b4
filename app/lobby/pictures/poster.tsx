import { Icon } from '#ui/icons/icons.tsx';
import { Picture } from '#ui/pictures/picture.tsx';
import type { BackdropMood } from '#ui/surfaces/backdrop.tsx';
import styles from './poster.module.css';

/** A painting, with an emblem and a sky to show if the painting is missing from the build. */
export interface PosterArt {
  poster: string;
  emblem: string;
  mood: BackdropMood;
}

/** Fills the background of a `Card` and darkens it behind the text. */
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
