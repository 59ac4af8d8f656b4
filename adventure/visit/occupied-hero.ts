import type { Unit } from '#core/model/unit';

/**
 * Whether an attack order would interrupt a cast or channel. A recall counts only until the next order, so whoever
 * attacks meanwhile gives it up.
 */
export function isOccupied(hero: Unit | undefined): boolean {
  const channel = hero?.channelState;
  return Boolean(hero?.pendingCast || (channel && channel.kind !== 'recall'));
}
