import { useStore } from 'zustand';
import { toastStore } from '#ui/layers/toast-store';
import styles from './toasts.module.css';

export function Toasts() {
  const toasts = useStore(toastStore);
  return (
    <div className={styles.toasts} role="status">
      {toasts.map(({ id, text, tone }) => (
        <p key={id} className={styles.toast} data-tone={tone}>
          {text}
        </p>
      ))}
    </div>
  );
}
