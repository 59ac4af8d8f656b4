/*
 * Shows the store's current toast, if there is one. The status region stays mounted while empty,
 * so screen readers can announce what appears in it, and the id as key gives even a repeated text
 * a new element.
 */
import { useStore } from 'zustand';
import { useI18n } from '#ui/language/use-i18n';
import { toastStore } from '#ui/layers/toast-store';
import styles from './toasts.module.css';

export function Toasts() {
  const { translate } = useI18n();
  const toast = useStore(toastStore);
  return (
    <div className={styles.toasts} role="status">
      {toast && (
        <p key={toast.id} className={styles.toast} data-tone={toast.tone}>
          {translate(toast.text)}
        </p>
      )}
    </div>
  );
}
