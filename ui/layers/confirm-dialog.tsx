import type { ReactNode } from 'react';
import { Button } from '#ui/controls/button.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Window } from '#ui/layers/window.tsx';
import styles from './confirm-dialog.module.css';

interface ConfirmDialogProps {
  title: string;
  confirmLabel?: string;
  cancelLabel?: string;
  /** For an action that cannot be undone. */
  danger?: boolean;
  /** If this returns a promise, the button shows as waiting until the promise settles. */
  onConfirm: () => unknown;
  onCancel: () => void;
  children: ReactNode;
}

export function ConfirmDialog(props: ConfirmDialogProps) {
  const { title, confirmLabel, cancelLabel, danger, onConfirm, onCancel, children } = props;
  const { say } = useI18n();
  const buttons = (
    <>
      <Button onClick={onCancel}>{cancelLabel ?? say('取消', 'Cancel')}</Button>
      <Button variant={danger ? 'cinnabar' : 'gold'} onClick={onConfirm}>
        {confirmLabel ?? say('确定', 'Confirm')}
      </Button>
    </>
  );
  return (
    <Window title={title} size="small" onClose={onCancel} footer={buttons} className={styles.question}>
      {children}
    </Window>
  );
}
