/*
 * Shows the ping wheel from the battle store at the point where it was opened, with the selected
 * ping marked.
 */
import { useBattle } from '#app/battle/battle-model';
import { PING_WHEEL_ENTRIES } from '#app/battle/hud/minimap/ping-kinds';
import { hue } from '#app/battle/hud/pieces.tsx';
import { PING_COLORS } from '#shared/view/ping-colors';
import { useI18n } from '#ui/language/use-i18n';
import styles from './minimap.module.css';

/** Only displays the wheel. The input controller handles the choice and sends the ping. */
export function PingWheelView() {
  const { say } = useI18n();
  const wheel = useBattle((battle) => battle.pingWheel);
  // Nothing is rendered while the wheel is missing or inactive. The offsets of the entries count
  // from the origin set on the list.
  if (!wheel?.active) return null;
  return (
    <ul className={styles.wheel} style={{ left: wheel.originX, top: wheel.originY }}>
      {PING_WHEEL_ENTRIES.map(({ type, zh, en, dx, dy }) => (
        <li
          key={type}
          aria-current={type === wheel.selectedPing}
          style={{ ...hue(PING_COLORS[type]), left: dx, top: dy }}
        >
          {say(zh, en)}
        </li>
      ))}
    </ul>
  );
}
