/*
 * Lets the player pick preferred lanes for a mode from a row of cards. The choice is kept by the
 * caller: a press works out the next list and hands it to `onChange`, and the cards change when
 * new props arrive.
 */
import type { SeatRole } from '#core/model/systems';
import { LANE_INFO } from '#shared/lanes/lane-roles';
import { lanesToChoose, wishesIn } from '#shared/lanes/lane-wishes';
import { Card } from '#ui/controls/card.tsx';
import { LaneIcon } from '#ui/icons/icons.tsx';
import { useI18n } from '#ui/language/use-i18n';
import styles from './party.module.css';
import { toggleLane } from './party-rules';

export function LaneWishes(props: {
  modeId: string;
  lanes: readonly SeatRole[];
  disabled?: boolean;
  onChange: (lanes: SeatRole[]) => void;
}) {
  const { modeId, disabled, onChange } = props;
  const { say } = useI18n();
  const choice = lanesToChoose(modeId);
  // The toggle starts from this list rather than from `props.lanes`, so what is sent on builds on
  // what the cards show.
  const lanes = wishesIn(modeId, props.lanes);
  // Modes without lanes to choose get nothing at all, not an empty fieldset.
  if (choice.length === 0) return null;
  return (
    <fieldset className={styles.lanes} aria-label={say('分路偏好', 'Preferred lanes')} disabled={disabled}>
      {choice.map((lane) => {
        const name = say(LANE_INFO[lane].zh, LANE_INFO[lane].en);
        return (
          <Card
            key={lane}
            aria-label={name}
            selected={lanes.includes(lane)}
            onClick={() => onChange(toggleLane(lanes, lane))}
          >
            <LaneIcon lane={lane} size={26} />
            <small>{name}</small>
          </Card>
        );
      })}
    </fieldset>
  );
}
