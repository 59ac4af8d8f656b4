/*
 * Shows a rating as large text over a round SVG medal, with a label. `victory` picks one of two
 * palettes, which colours the drawing and sets `data-tone` for the style sheet.
 */
import { useId } from 'react';
import text from '#ui/theme/text.module.css';
import styles from './rating-medallion.module.css';

/**
 * Both palettes need the same keys, because the component destructures whichever one it picks.
 */
const VICTORY = { tone: 'gold', outer: '#DFB658', inner: '#5DF2F5', centre: '#267878', edge: '#113c46' };
const DEFEAT = { tone: 'cinnabar', outer: '#E07864', inner: '#F7E6AA', centre: '#6c2c2e', edge: '#3a1a20' };

export function RatingMedallion({
  rating,
  victory,
  label,
}: {
  /**
   * Shown with one decimal, so 9 becomes "9.0".
   */
  rating: number;
  victory: boolean;
  label: string;
}) {
  // Gradient ids count for the whole page. With a fixed id, a defeat medal next to a victory medal
  // could be filled with the wrong gradient.
  const id = useId();
  const { tone, outer, inner, centre, edge } = victory ? VICTORY : DEFEAT;
  return (
    <div className={styles.medallion} data-tone={tone}>
      <svg viewBox="-60 -60 120 120" fill="none" aria-hidden="true">
        <radialGradient id={id}>
          <stop stopColor={centre} />
          <stop offset={1} stopColor={edge} />
        </radialGradient>
        <circle r={54} fill={`url(#${id})`} stroke={outer} strokeWidth={2} />
        <circle r={47} stroke={inner} strokeDasharray="6 4" opacity={0.8} />
        <path
          d="M0-54 38.2-38.2 54 0 38.2 38.2 0 54-38.2 38.2-54 0-38.2-38.2z"
          stroke={outer}
          opacity={0.6}
        />
        {[0, 90, 180, 270].map((turn) => (
          <path key={turn} d="m0-59 4 5-4 5-4-5z" fill={inner} transform={`rotate(${turn})`} />
        ))}
      </svg>
      <span className={styles.label}>{label}</span>
      <strong className={text.lettering}>{rating.toFixed(1)}</strong>
    </div>
  );
}
