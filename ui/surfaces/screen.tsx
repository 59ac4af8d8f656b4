import type { ReactNode } from 'react';
import { IconButton } from '#ui/controls/button.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Backdrop } from '#ui/surfaces/backdrop.tsx';
import { classNames } from '#ui/theme/class-names';
import text from '#ui/theme/text.module.css';
import styles from './screen.module.css';

interface ScreenProps {
  /** Without it the screen has no header. */
  title?: string;
  onBack?: () => void;
  /** Placed at the end of the header: tabs or a wallet. */
  tools?: ReactNode;
  backdrop?: ReactNode;
  /** Set on the body, which fills the space below the header, inside the safe area. */
  className?: string;
  children: ReactNode;
}

/** A whole screen: a backdrop, a header with the back button, and a body. */
export function Screen({
  title,
  onBack,
  tools,
  backdrop = <Backdrop dim />,
  className,
  children,
}: ScreenProps) {
  const { say } = useI18n();
  return (
    <section className={styles.screen} aria-label={title}>
      {backdrop}
      {title && (
        <header className={styles.head}>
          {onBack && (
            <IconButton glyph="back" data-way-back="" label={say('返回', 'Back')} onClick={onBack} />
          )}
          <h1 className={text.lettering}>{title}</h1>
          <div className={styles.tools}>{tools}</div>
        </header>
      )}
      <div className={classNames(styles.body, className)}>{children}</div>
    </section>
  );
}
