import { useStore } from 'zustand';
import { toastStore } from '#ui/layers/toast-store';
import styles from './toasts.module.css';

export function Toasts() {
  const toast = useStore(toastStore);
  return (
    <div className={styles.toasts} role="status">
      {toast && (
        <p key={toast.id} className={styles.toast} data-tone={toast.tone}>
          {toast.text}
        </p>
      )}
    </div>
  );
}
