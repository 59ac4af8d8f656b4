import { Backdrop } from '#ui/surfaces/backdrop.tsx';
import { Loading } from '#ui/surfaces/list.tsx';
import styles from './loading-veil.module.css';

/**
 * Shown while a screen is loading: with a background picture if `fullscreen`, otherwise on top of the
 * previous screen.
 */
export function LoadingVeil({ isZh, fullscreen = false }: { isZh: boolean; fullscreen?: boolean }) {
  return (
    <div className={styles.veil}>
      {fullscreen && <Backdrop dim still />}
      <Loading message={isZh ? '灵气汇聚 · 载入中...' : 'Channeling Realm...'} />
    </div>
  );
}
