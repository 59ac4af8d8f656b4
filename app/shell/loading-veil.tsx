import { Backdrop } from '#ui/surfaces/backdrop.tsx';
import { Loading } from '#ui/surfaces/list.tsx';
import styles from './loading-veil.module.css';

/** Covers the wait for a screen: over the palace when `fullscreen`, else over what was there. */
export function LoadingVeil({ isZh, fullscreen = false }: { isZh: boolean; fullscreen?: boolean }) {
  return (
    <div className={styles.veil}>
      {fullscreen && <Backdrop dim still />}
      <Loading message={isZh ? '灵气汇聚 · 载入中...' : 'Channeling Realm...'} />
    </div>
  );
}
