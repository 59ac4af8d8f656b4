/*
 * Puts the level as a number on a medallion picture, or on a drawn hexagon as its fallback, and
 * passes the tone for that level to the style sheet.
 */
import { useId } from 'react';
import { useI18n } from '#ui/language/use-i18n';
import { Picture } from '#ui/pictures/picture.tsx';
import { rem, square } from '#ui/theme/rem';
import styles from './badges.module.css';
import { FULL_PAGE_LEVEL, HEXAGON, INSCRIPTION_PICTURES } from './inscription-art';

/** Shows the total level of a page. */
export function InscriptionLevelMedallion({ level, size = 38 }: { level: number; size?: number }) {
  const { say } = useI18n();
  const gradient = useId();
  const drawn = (
    <svg viewBox="0 0 32 32" aria-hidden="true">
      <linearGradient id={gradient} x2="0" y2="1">
        <stop />
        <stop offset="1" />
      </linearGradient>
      <path d={HEXAGON} fill={`url(#${gradient})`} />
    </svg>
  );
  // The number grows with the medallion but never falls below 9.5: size 38 gives 12.92, rounded to
  // 13, while size 24 would give 8 and gets 9.5.
  return (
    <span
      className={styles.medallion}
      style={square(size)}
      data-tone={levelTone(level)}
      title={say(`铭文总等级 Lv.${level}`, `Inscriptions: level ${level}`)}
    >
      <Picture src={INSCRIPTION_PICTURES.medallion} fallback={drawn} />
      <b style={{ fontSize: rem(Math.max(9.5, Math.round(size * 0.34))) }}>{level}</b>
    </span>
  );
}

/**
 * The limit itself counts as full: 150 is gold, 149 is azure.
 */
export function levelTone(level: number): 'gold' | 'azure' {
  return level >= FULL_PAGE_LEVEL ? 'gold' : 'azure';
}
