import { type ComponentProps, type MouseEvent, useState } from 'react';
import { CountBadge } from '#ui/marks/badge.tsx';
import { Spinner } from '#ui/marks/progress.tsx';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import type { LineGlyphName } from '#ui/ornaments/line-glyphs';
import { classNames } from '#ui/theme/class-names';
import styles from './button.module.css';

interface PressProps extends Omit<ComponentProps<'button'>, 'onClick'> {
  /** If this returns a promise, the button shows as waiting until the promise settles. */
  onClick?: (event: MouseEvent<HTMLButtonElement>) => unknown;
  /** Shows that a request is running; the button ignores presses meanwhile. */
  waiting?: boolean;
}

interface ButtonProps extends PressProps {
  /** "gold" is for the main action of a view; "quiet" is text without a plate. */
  variant?: 'gold' | 'jade' | 'azure' | 'cinnabar' | 'ink' | 'quiet';
  size?: 'small' | 'medium' | 'large';
  glyph?: LineGlyphName;
}

export function Button({
  variant = 'ink',
  size = 'medium',
  glyph,
  className,
  children,
  ...press
}: ButtonProps) {
  return (
    <Pressable className={classNames(styles.button, styles[variant], styles[size], className)} {...press}>
      {glyph && <LineGlyphIcon name={glyph} size={size === 'large' ? 22 : 16} />}
      {children}
    </Pressable>
  );
}

/**
 * A round button that shows only a glyph, and perhaps a `count` of new things. `label` is its accessible name and its
 * tooltip. Fingers see no tooltips: give a short `word`, which replaces the glyph on touch screens, where a wrong guess
 * would do harm.
 */
export function IconButton(
  props: Omit<PressProps, 'children'> & {
    glyph: LineGlyphName;
    label: string;
    word?: string;
    count?: number;
  },
) {
  const { glyph, label, word, count, className, ...press } = props;
  return (
    <Pressable
      className={classNames(styles.round, word && styles.worded, className)}
      aria-label={count ? `${label} ${count}` : label}
      title={label}
      {...press}
    >
      <LineGlyphIcon name={glyph} size={18} />
      {word && <span className={styles.word}>{word}</span>}
      <CountBadge count={count} />
    </Pressable>
  );
}

/**
 * A button without a look of its own. While it waits it is not marked `disabled`, because a disabled button would lose
 * the keyboard focus.
 */
export function Pressable({ onClick, waiting, children, ...button }: PressProps) {
  const [pending, setPending] = useState(false);
  const busy = waiting || pending;
  const press = (event: MouseEvent<HTMLButtonElement>) => {
    if (busy) return event.preventDefault();
    const answer = onClick?.(event);
    if (!(answer instanceof Promise)) return;
    setPending(true);
    void answer.finally(() => setPending(false));
  };
  return (
    <button type="button" aria-busy={busy} aria-disabled={busy || undefined} onClick={press} {...button}>
      <span className={styles.face}>{children}</span>
      {busy && <Spinner className={styles.spinner} />}
    </button>
  );
}
