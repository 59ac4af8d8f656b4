/*
 * Small inline marks for the hub's views: a row of stars, and wrappers that set an icon or symbol
 * before their children.
 */
import type { ReactNode } from 'react';
import { FULL_STARS } from '#adventure/save/stage-profile';
import { Icon } from '#ui/icons/icons.tsx';
import styles from './hub.module.css';

/**
 * `stars` must lie between 0 and `FULL_STARS`, since `repeat` throws on a negative count. Screen
 * readers get the label in place of the single glyphs.
 */
export function StarRow({ stars }: { stars: number }) {
  return (
    <span className={styles.stars} role="img" aria-label={`${stars}/${FULL_STARS}`}>
      <b>{'★'.repeat(stars)}</b>
      {'☆'.repeat(FULL_STARS - stars)}
    </span>
  );
}

export function Stamina({ children }: { children: ReactNode }) {
  return (
    <span className={styles.fact}>
      <i className={styles.drop} />
      {children}
    </span>
  );
}

export function Power({ children }: { children: ReactNode }) {
  return (
    <span className={styles.fact}>
      <Icon folder="ui" name="menu_battle" size={18} />
      {children}
    </span>
  );
}

export function Stones({ children }: { children: ReactNode }) {
  return <span className={styles.stones}>◆ {children}</span>;
}
