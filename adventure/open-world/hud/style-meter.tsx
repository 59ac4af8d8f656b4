/*
 * Draws the style rank straight from the given state, keeping none of its own, so the meter
 * vanishes and returns with the points.
 */
import type { StyleState } from '#adventure/world/state/world-records';
import { useI18n } from '#ui/language/use-i18n';
import styles from './style-meter.module.css';

/** The style rank with its loot bonus. Hidden without style points. */
export function StyleMeter({ style }: { style: StyleState }) {
  const { say } = useI18n();
  // The colour of the rank comes with the state and is applied as is.
  const { points, rank, labelZh, labelEn, color, lootBonusPct } = style;
  if (points <= 0) return null;
  return (
    <output className={styles.meter} style={{ color }} aria-label={say('连招评级', 'Style')}>
      <b>{rank}</b> {say(labelZh, labelEn)}
      {lootBonusPct > 0 && <small>{say(`收益 +${lootBonusPct}%`, `Loot +${lootBonusPct}%`)}</small>}
    </output>
  );
}
