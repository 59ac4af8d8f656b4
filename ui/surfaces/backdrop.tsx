import { Picture } from '#ui/pictures/picture.tsx';
import { classNames } from '#ui/theme/class-names';
import styles from './backdrop.module.css';

/**
 * "night" is the normal one; "dawn" is for victories and treasure, "ember" for defeats, "void" for trials.
 */
export type BackdropMood = 'night' | 'dawn' | 'ember' | 'void';

interface BackdropProps {
  mood?: BackdropMood;
  /** A painting of the screen's own, shown instead of the palace if the build contains it. */
  src?: string;
  /** Darker, for a screen with a lot of text. */
  dim?: boolean;
  /**
   * Stops the mist, on screens where the device is busy: every frame of its drift has to be composited anew.
   */
  still?: boolean;
}

/** The mountain palace with drifting mist. It fills the positioned parent, behind the parent's content. */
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
