import { PING_WHEEL_ENTRIES } from '#app/battle/hud/minimap/ping-kinds';
import type { PingType } from '#shared/wire/wire-enums';

/** Angles in degrees, clockwise from the right. */
const PING_WHEEL_SLOTS = PING_WHEEL_ENTRIES.map(({ type, dx, dy }) => ({
  pingType: type,
  angle: angleOf(dx, dy),
}));

const DEAD_ZONE_PX = 22;

/** Returns the ping in the direction of the pointer, or undefined close to the middle. */
export function pingInDirection(dx: number, dy: number): PingType | undefined {
  if (Math.hypot(dx, dy) <= DEAD_ZONE_PX) return undefined;
  const angle = angleOf(dx, dy);
  const distanceTo = (slot: { angle: number }): number => {
    const difference = Math.abs(angle - slot.angle) % 360;
    return Math.min(difference, 360 - difference);
  };
  return PING_WHEEL_SLOTS.reduce((best, slot) => (distanceTo(slot) < distanceTo(best) ? slot : best))
    .pingType;
}

function angleOf(dx: number, dy: number): number {
  return (Math.atan2(dy, dx) * 180) / Math.PI;
}
