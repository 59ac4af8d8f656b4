/*
 * Shows one lane as a marker that is a button when lanes can be selected and a plain element
 * otherwise. Both forms share the props collected in `beacon`; only the button reports hovering to
 * its parent.
 */
import type { SeatRole } from '#core/model/systems';
import { LANE_INFO } from '#shared/lanes/lane-roles';
import { useI18n } from '#ui/language/use-i18n';
import { Picture } from '#ui/pictures/picture.tsx';
import styles from './lane-beacon.module.css';

interface LaneBeaconProps {
  lane: SeatRole;
  active: boolean;
  anchor: { xPct: number; yPct: number };
  onSelectLane?: (lane: SeatRole) => void;
  setHoveredLane: (change: (hovered: SeatRole | null) => SeatRole | null) => void;
}

/** Placed at its lane's anchor point on the map. */
export function LaneBeacon({ lane, active, anchor, onSelectLane, setHoveredLane }: LaneBeaconProps) {
  const { say } = useI18n();
  const { zh, en, iconUrl } = LANE_INFO[lane];
  const beacon = {
    className: styles.beacon,
    style: { left: `${anchor.xPct}%`, top: `${anchor.yPct}%` },
    'data-active': active,
    children: (
      <>
        <span className={styles.tile}>
          <Picture src={iconUrl} />
          {active && <span className={styles.wisp} />}
        </span>
        <span className={styles.name}>{say(zh, en)}</span>
        <span className={styles.stem} />
      </>
    ),
  };
  if (!onSelectLane) return <div {...beacon} />;
  // Leaving clears the hovered lane only if it is still this one. If the pointer has already
  // entered another beacon, a late leave event must not wipe out that beacon's value, hence the
  // updater function instead of a plain null.
  return (
    <button
      type="button"
      title={say(`切换分路：${zh}`, `Switch to ${en}`)}
      aria-pressed={active}
      onClick={() => onSelectLane(lane)}
      onPointerEnter={() => setHoveredLane(() => lane)}
      onPointerLeave={() => setHoveredLane((hovered) => (hovered === lane ? null : hovered))}
      {...beacon}
    />
  );
}
