import { type ReactNode, useState } from 'react';
import { Button } from '#ui/controls/button.tsx';
import { onFirstClick } from '#ui/controls/steady-press';
import { ASLEEP_MS, useRecentChange } from '#ui/controls/use-recent-change';
import { useI18n } from '#ui/language/use-i18n';
import { Window } from '#ui/layers/window.tsx';
import styles from './confirm-dialog.module.css';

/** A request may never be answered, so the player can leave the question after this time. */
const LONGEST_LOCK_MS = 5000;

interface ConfirmDialogProps {
  title: string;
  confirmLabel?: string;
  cancelLabel?: string;
  /** For an action that cannot be undone. */
  danger?: boolean;
  /** Appears in the middle of a fight, see `Window`. */
  unasked?: boolean;
  /**
   * If this returns a promise, the button shows as waiting until the promise settles, and the question can't be
   * closed for a while, because that would seem to undo the answer.
   */
  onConfirm: () => unknown;
  /** Also called if the player turns away while a confirmed request hangs. Its answer must then begin nothing. */
  onCancel: () => void;
  children: ReactNode;
}

export function ConfirmDialog(props: ConfirmDialogProps) {
  const { title, confirmLabel, cancelLabel, danger, unasked, onConfirm, onCancel, children } = props;
  const { say } = useI18n();
  const [isLocked, setLocked] = useState(false);
  // Quick taps that opened the question are not its answer. Whoever still taps on when he could read it means it.
  const isUnread = useRecentChange(`${title} ${confirmLabel}`, ASLEEP_MS);
  const confirm = () => {
    const answer = onConfirm();
    if (!(answer instanceof Promise)) return undefined;
    setLocked(true);
    const timer = setTimeout(() => setLocked(false), LONGEST_LOCK_MS);
    return answer.finally(() => {
      clearTimeout(timer);
      setLocked(false);
    });
  };
  const buttons = (
    <>
      <Button disabled={isLocked} onClick={onCancel}>
        {cancelLabel ?? say('取消', 'Cancel')}
      </Button>
      <Button variant={danger ? 'cinnabar' : 'gold'} onClick={isUnread ? onFirstClick(confirm) : confirm}>
        {confirmLabel ?? say('确定', 'Confirm')}
      </Button>
    </>
  );
  return (
    <Window
      title={title}
      size="small"
      locked={isLocked}
      unasked={unasked}
      onClose={onCancel}
      footer={buttons}
      className={styles.question}
    >
      {children}
    </Window>
  );
}
