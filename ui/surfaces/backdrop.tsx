import { Picture } from '#ui/pictures/picture.tsx';
import { classNames } from '#ui/theme/class-names';
import styles from './backdrop.module.css';

/** Moonlit jade for every day, a golden dawn for a victory or a treasure, embers for a defeat, violet for a trial. */
export type BackdropMood = 'night' | 'dawn' | 'ember' | 'void';

interface BackdropProps {
  mood?: BackdropMood;
  /** A screen's own painting, in place of the palace wherever the build has it. */
  src?: string;
  /** Darker, for a screen that is full of words. */
  dim?: boolean;
  /** The mist rests where the device has its hands full: every frame that it drifts must be put together anew. */
  still?: boolean;
}

/** The mountain palace, with drifting mist. Fills its positioned parent, behind the parent's content. */
export function Backdrop({ mood = 'night', src, dim, still }: BackdropProps) {
  const palace = <Picture src={`/assets/ui/kit/backdrop_${mood}.webp`} className={styles.painting} />;
  return (
    <div className={classNames(styles.backdrop, dim && styles.dim)} aria-hidden>
      <Picture src={src} className={styles.painting} fallback={palace} />
      <Picture
        src="/assets/ui/kit/mist.webp"
        className={classNames(styles.mist, !still && styles.drifting)}
      />
    </div>
  );
}
