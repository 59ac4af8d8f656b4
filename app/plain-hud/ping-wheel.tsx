/*
 * Draws the ping choices in a ring and marks the selected one. It handles no pointer events
 * itself: place and selection both come in with the wheel state.
 */
import type { PingWheelState } from '#app/battle/input/input-records';
import { PING_WHEEL_SLOTS } from '#app/battle/input/ping-wheel';
import { PingType } from '#shared/wire/wire-enums';
import { say } from '#ui/language/i18n';

/**
 * A record over the whole enum, so a new ping type does not compile until it has its word here.
 */
const WORDS: Readonly<Record<PingType, string>> = {
  [PingType.Normal]: say('注意', 'Look'),
  [PingType.Danger]: say('危险', 'Danger'),
  [PingType.Missing]: say('敌人消失', 'Missing'),
  [PingType.OnMyWay]: say('正在路上', 'On my way'),
  [PingType.Assist]: say('请求协助', 'Help'),
  [PingType.Retreat]: say('撤退', 'Retreat'),
  [PingType.Attack]: say('进攻', 'Attack'),
  [PingType.Rally]: say('集合', 'Rally'),
};

/** The pings round the place where the button went down; the hand leans towards the one to send. */
export function PingWheel({ wheel }: { wheel: PingWheelState }) {
  // Each word is turned to its angle, pushed out 6em and turned back to stay upright. CSS angles
  // run clockwise from the right, so 90 lands straight below the centre.
  return (
    <ul className="ping-wheel" style={{ left: wheel.originX, top: wheel.originY }}>
      {PING_WHEEL_SLOTS.map(({ pingType, angle }) => (
        <li
          key={pingType}
          aria-current={pingType === wheel.selectedPing}
          style={{ transform: `rotate(${angle}deg) translate(6em) rotate(${-angle}deg)` }}
        >
          {WORDS[pingType]}
        </li>
      ))}
    </ul>
  );
}
