import type { ReactNode } from 'react';
import { IconButton } from '#ui/controls/button.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Modal } from '#ui/layers/window.tsx';
import { Panel } from '#ui/surfaces/panel.tsx';
import { classNames } from '#ui/theme/class-names';
import styles from './drawer.module.css';

interface DrawerProps {
  title: string;
  side?: 'left' | 'right';
  onClose: () => void;
  className?: string;
  children: ReactNode;
}

/** A window that slides in from one side of the screen and lays its children out in a column. */
export function Drawer({ title, side = 'right', onClose, className, children }: DrawerProps) {
  const { say } = useI18n();
  const close = <IconButton glyph="close" label={say('关闭', 'Close')} onClick={onClose} />;
  return (
    <Modal
      aria-label={title}
      onClose={onClose}
      className={classNames(styles.drawer, styles[side], className)}
    >
      <Panel title={title} tools={close} className={styles.column}>
        {children}
      </Panel>
    </Modal>
  );
}
