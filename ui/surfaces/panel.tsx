import type { ComponentProps, ReactNode } from 'react';
import { classNames } from '#ui/theme/class-names';
import text from '#ui/theme/text.module.css';
import styles from './panel.module.css';

interface PanelProps extends Omit<ComponentProps<'section'>, 'title'> {
  title?: string;
  /** Placed at the end of the title's line. */
  tools?: ReactNode;
  /** A plain, recessed area for a group inside a window or another panel, without the panel's own frame. */
  inset?: boolean;
}

export function Panel({ title, tools, inset, className, children, ...section }: PanelProps) {
  return (
    <section className={classNames(inset ? styles.inset : styles.panel, className)} {...section}>
      {title && <Heading tools={tools}>{title}</Heading>}
      {children}
    </section>
  );
}

/** The title of a group, followed by a line that runs to the right edge. */
export function Heading({ tools, children }: { tools?: ReactNode; children: ReactNode }) {
  return (
    <header className={styles.heading}>
      <h3 className={text.lettering}>{children}</h3>
      <span className={styles.rule} />
      {tools}
    </header>
  );
}
