import { useI18n } from '#ui/language/use-i18n';
import styles from './world-hud.module.css';

/** Tells a fallen player when the hero rises. */
export function Fallen({ respawnSec }: { respawnSec: number }) {
  const { say } = useI18n();
  return (
    <div className={styles.fallen} role="status">
      {say('神魂归位', 'Returning')} <b>{Math.ceil(respawnSec)}</b>
    </div>
  );
}
