import type { ComponentProps, ReactNode } from 'react';
import { classNames } from '#ui/theme/class-names';
import text from '#ui/theme/text.module.css';
import styles from './panel.module.css';

interface PanelProps extends Omit<ComponentProps<'section'>, 'title'> {
  title?: string;
  /** Stands at the end of the title's line. */
  tools?: ReactNode;
  /** A quiet hollow, for a group inside a window or another panel, in place of lacquer and gold. */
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

/** The title of a group, with a rule that runs out to the right. */
export function Heading({ tools, children }: { tools?: ReactNode; children: ReactNode }) {
  return (
    <header className={styles.heading}>
      <h3 className={text.lettering}>{children}</h3>
      <span className={styles.rule} />
      {tools}
    </header>
  );
}
