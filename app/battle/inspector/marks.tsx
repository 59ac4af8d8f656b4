/*
 * Small building blocks that the views of the inspector share: lines, boxes, rows, names, badges
 * and bars, and a hook that measures an element. The components keep no state; colours and labels
 * come from the shared tables, and names are made readable just before display. Damage by type
 * becomes shares of a whole, which the bar then draws as widths.
 */
import { type ComponentProps, type ReactNode, useEffect, useState } from 'react';
import styles from '#app/battle/inspector/inspector.module.css';
import { DAMAGE_TYPE_STYLES, DAMAGE_TYPES, TEAM_COLORS } from '#app/battle/inspector/inspector-labels';
import { inspectedName } from '#app/battle/inspector/unit-names';
import type { DamageByType } from '#core/combat/inspector/trace-filter';
import type { DamageType } from '#core/model/basics';
import { translate } from '#shared/text/translate';

/** A label on the left and its value on the right. */
export function Line({
  children,
  figure,
  quiet,
}: {
  children: ReactNode;
  /**
   * Left out only when undefined, so a figure of 0 is still shown.
   */
  figure?: ReactNode;
  quiet?: boolean;
}) {
  return (
    <span className={styles.line} data-quiet={quiet}>
      <span>{children}</span>
      {figure !== undefined && <b>{figure}</b>}
    </span>
  );
}

export function Box({
  title,
  figure,
  children,
}: {
  title: ReactNode;
  figure?: ReactNode;
  children?: ReactNode;
}) {
  return (
    <section className={styles.box}>
      <h4>
        <Line figure={figure}>{title}</Line>
      </h4>
      {children}
    </section>
  );
}

/**
 * Other properties come last, so a caller can replace the class or the type. Without a chosen
 * value, the button is not announced as a toggle.
 */
export function RowButton({ chosen, ...button }: ComponentProps<'button'> & { chosen?: boolean }) {
  return <button type="button" className={styles.row} aria-pressed={chosen} {...button} />;
}

export function Dot({ color }: { color: string }) {
  return <i className={styles.dot} style={{ background: color }} />;
}

export function UnitName({
  name,
  team,
  color,
}: {
  name: string;
  team: keyof typeof TEAM_COLORS;
  /**
   * Takes the place of the team's colour.
   */
  color?: string;
}) {
  return (
    <>
      <Dot color={color ?? TEAM_COLORS[team]} />
      {inspectedName(name)}
    </>
  );
}

export function TypeBadge({ type }: { type: DamageType }) {
  const { label, color } = DAMAGE_TYPE_STYLES[type];
  return (
    <span className={styles.typeBadge} style={{ color }}>
      {translate(label)}
    </span>
  );
}

export interface BarPart {
  /**
   * A fraction of the whole bar: 0.25 fills a quarter. Values above 1 are cut to 1, and parts of 0
   * or less are not drawn.
   */
  share: number;
  color: string;
  title?: string;
}

/** A bar divided into parts according to their shares. */
export function Bar({ parts }: { parts: readonly BarPart[] }) {
  return (
    <span className={styles.bar}>
      {parts.map(
        ({ share, color, title }, index) =>
          share > 0 && (
            <i
              // biome-ignore lint/suspicious/noArrayIndexKey: parts have only their place
              key={index}
              title={title}
              style={{ width: `${100 * Math.min(1, share)}%`, background: color }}
            />
          ),
      )}
    </span>
  );
}

/**
 * If the whole is 0, types without damage give 0 / 0. That is not a number, fails the bar's test
 * for a positive share and draws nothing.
 */
export function partsByType(byType: DamageByType, whole: number): BarPart[] {
  return DAMAGE_TYPES.map((type) => ({ share: byType[type] / whole, color: DAMAGE_TYPE_STYLES[type].color }));
}

/** Returns the current size of an element. */
export function useBoxSize(initial: { width: number; height: number }) {
  // Kept as state rather than in a ref, so that the effect runs again when the element appears or
  // is replaced.
  const [box, setBox] = useState<HTMLElement | null>(null);
  const [size, setSize] = useState(initial);
  useEffect(() => {
    if (!box) return;
    // The observer also reports once when observation begins, which replaces the initial size by
    // the real one.
    const observer = new ResizeObserver(() => setSize({ width: box.clientWidth, height: box.clientHeight }));
    observer.observe(box);
    return () => observer.disconnect();
  }, [box]);
  return [setBox, size] as const;
}
