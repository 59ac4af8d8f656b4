/*
 * A button that shows a hero's portrait inside a ring filled in proportion to `xpRatio`, with the
 * level as text. `Picture` chooses between the portrait and a coloured character. The ring is one
 * SVG circle whose dash length is the filled share.
 */
import { Picture } from '#ui/pictures/picture.tsx';
import styles from './portrait-xp-button.module.css';

interface PortraitXpButtonProps {
  xpRatio: number;
  level: number;
  portraitUrl?: string | null;
  fallbackChar: string;
  fallbackBg: string;
  heroName: string;
  /**
   * Only sets `data-dead` for the style sheet; the button still takes clicks.
   */
  isDead?: boolean;
  onClick?: () => void;
  title?: string;
}

/**
 * Shared by the dark track, the thin jade line and the bright arc, so that all three lie on the
 * same circle.
 */
const RADIUS = 47;
/**
 * Also the gap of the dash pattern: a gap of a full turn keeps a second dash from appearing.
 */
const CIRCUMFERENCE = 2 * Math.PI * RADIUS;

export function PortraitXpButton(props: PortraitXpButtonProps) {
  const {
    xpRatio,
    level,
    portraitUrl,
    fallbackChar,
    fallbackBg,
    heroName,
    isDead = false,
    onClick,
    title,
  } = props;
  // A ratio of 0.25 gives a dash of about 73.8 out of 295.3, starting at the top because of the
  // quarter turn back. At 0.005 or less the arc is left out, since its round caps would show as a
  // dot.
  const ratio = Math.min(1, xpRatio);
  return (
    <button type="button" className={styles.button} onClick={onClick} title={title} data-dead={isDead}>
      <span className={styles.portrait}>
        <Picture
          src={portraitUrl}
          alt={heroName}
          fetchPriority="high"
          fallback={<span style={{ background: fallbackBg }}>{fallbackChar}</span>}
        />
      </span>
      <svg viewBox="-54 -54 108 108" fill="none" aria-hidden="true">
        <circle r={52.5} stroke="var(--gold-light)" strokeWidth={0.8} />
        <circle r={50.6} stroke="var(--gold)" strokeWidth={1.4} />
        <circle r={RADIUS} stroke="var(--ink-2)" strokeWidth={4.5} />
        <circle r={RADIUS} stroke="var(--jade-deep)" />
        {ratio > 0.005 && (
          <circle
            r={RADIUS}
            stroke="#ffe99c"
            strokeWidth={3.4}
            strokeLinecap="round"
            strokeDasharray={`${ratio * CIRCUMFERENCE} ${CIRCUMFERENCE}`}
            transform="rotate(-90)"
          />
        )}
        {[-90, 0, 90].map((turn) => (
          <path key={turn} d="m0-56 3 4-3 4-3-4z" fill="var(--gold-light)" transform={`rotate(${turn})`} />
        ))}
      </svg>
      <span className={styles.level}>Lv.{level}</span>
    </button>
  );
}
