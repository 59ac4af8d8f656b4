import type { CSSProperties, ReactNode } from 'react';
import { classNames } from '#ui/theme/class-names';
import type { Tone } from '#ui/theme/tone';
import styles from './badge.module.css';

/** A short label on something: a role, a state, a rarity. */
export function Badge({
  tone = 'plain',
  className,
  style,
  children,
}: {
  tone?: Tone;
  className?: string;
  style?: CSSProperties;
  children: ReactNode;
}) {
  return (
    <span className={classNames(styles.badge, className)} style={style} data-tone={tone}>
      {children}
    </span>
  );
}

/**
 * The number of new things, shown at the corner of the positioned parent unless `inline`. `true` shows a dot,
 * 0 nothing.
 */
export function CountBadge({
  count,
  inline,
}: {
  count: number | boolean | string | undefined;
  inline?: boolean;
}) {
  if (!count) return null;
  return (
    <span className={classNames(styles.count, !inline && styles.corner)}>
      {count !== true && (Number(count) > 99 ? '99+' : count)}
    </span>
  );
}

export function KeyCap({ children }: { children: ReactNode }) {
  return <kbd className={styles.key}>{children}</kbd>;
}
