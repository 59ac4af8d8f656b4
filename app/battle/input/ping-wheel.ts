import { PingType } from '#shared/wire/wire-enums';

/** Angles in degrees, clockwise from the right. */
export const PING_WHEEL_SLOTS: readonly { pingType: PingType; angle: number }[] = [
  { pingType: PingType.Danger, angle: -90 },
  { pingType: PingType.Attack, angle: -45 },
  { pingType: PingType.OnMyWay, angle: 0 },
  { pingType: PingType.Rally, angle: 45 },
  { pingType: PingType.Assist, angle: 90 },
  { pingType: PingType.Retreat, angle: 135 },
  { pingType: PingType.Missing, angle: 180 },
  { pingType: PingType.Normal, angle: -135 },
];

const DEAD_ZONE_PX = 22;

/** Returns the ping in the direction of the pointer, or undefined close to the middle. */
export function pingInDirection(dx: number, dy: number): PingType | undefined {
  if (Math.hypot(dx, dy) <= DEAD_ZONE_PX) return undefined;
  const angle = (Math.atan2(dy, dx) * 180) / Math.PI;
  const distanceTo = (slot: { angle: number }): number => {
    const difference = Math.abs(angle - slot.angle) % 360;
    return Math.min(difference, 360 - difference);
  };
  return PING_WHEEL_SLOTS.reduce((best, slot) => (distanceTo(slot) < distanceTo(best) ? slot : best))
    .pingType;
}
