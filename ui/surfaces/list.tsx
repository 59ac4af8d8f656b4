import { Fragment, type ReactNode } from 'react';
import { Button } from '#ui/controls/button.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Spinner } from '#ui/marks/progress.tsx';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import type { LineGlyphName } from '#ui/ornaments/line-glyphs';
import { classNames } from '#ui/theme/class-names';
import text from '#ui/theme/text.module.css';
import styles from './list.module.css';

interface ListProps<Item> {
  /** Absent while they are still loading. */
  items: readonly Item[] | null | undefined;
  error?: string | null;
  onRetry?: () => unknown;
  /** Shown when the list is empty, usually an `Empty`. */
  empty: ReactNode;
  keyOf: (item: Item) => string | number;
  className?: string;
  children: (item: Item, index: number) => ReactNode;
}

/**
 * A scrolling list that also shows when it is loading, empty or failed to load. A class may lay it out as a
 * grid.
 */
export function List<Item>({ items, error, onRetry, empty, keyOf, className, children }: ListProps<Item>) {
  if (error) return <Failed message={error} onRetry={onRetry} />;
  if (!items) return <Loading />;
  if (items.length === 0) return empty;
  return (
    <div className={classNames(styles.list, className)}>
      {items.map((item, index) => (
        <Fragment key={keyOf(item)}>{children(item, index)}</Fragment>
      ))}
    </div>
  );
}

interface RowProps {
  picture?: ReactNode;
  title: ReactNode;
  detail?: ReactNode;
  /** Marks the player's own row. */
  highlighted?: boolean;
  /** Placed at the end of the row: buttons or a number. */
  children?: ReactNode;
}

/** The usual row of a list: a friend, a task, a match. */
export function Row({ picture, title, detail, highlighted, children }: RowProps) {
  return (
    <div className={classNames(styles.row, highlighted && styles.highlighted)}>
      {picture}
      <div className={styles.words}>
        <div className={classNames(text.oneLine, styles.title)}>{title}</div>
        {detail && <div className={text.faint}>{detail}</div>}
      </div>
      {children}
    </div>
  );
}

export function Loading({ message }: { message?: string }) {
  const { say } = useI18n();
  return (
    <div className={styles.face} role="status">
      <Spinner className={styles.spinner} />
      <p className={text.soft}>{message ?? say('加载中…', 'Loading…')}</p>
    </div>
  );
}

interface EmptyProps {
  title: string;
  /** What the player can do about it. */
  hint?: string;
  glyph?: LineGlyphName;
  /** A button for that. */
  children?: ReactNode;
}

export function Empty({ title, hint, glyph = 'scroll', children }: EmptyProps) {
  return (
    <div className={styles.face}>
      <MoonGate glyph={glyph} />
      <p>{title}</p>
      {hint && <p className={text.faint}>{hint}</p>}
      {children}
    </div>
  );
}

export function Failed({ message, onRetry }: { message: string; onRetry?: () => unknown }) {
  const { say, translate } = useI18n();
  return (
    <div className={styles.face} role="alert" data-tone="cinnabar">
      <MoonGate glyph="warning" />
      <p>{translate(message)}</p>
      {onRetry && (
        <Button size="small" glyph="refresh" onClick={() => onRetry()}>
          {say('重试', 'Try again')}
        </Button>
      )}
    </div>
  );
}

function MoonGate({ glyph }: { glyph: LineGlyphName }) {
  return (
    <span className={styles.gate}>
      <LineGlyphIcon name={glyph} size={30} />
    </span>
  );
}
