/*
 * Expresses health and mana as fractions of their maximum, dividing by at least 1 to avoid a zero
 * divisor.
 */
import type { Unit } from '#core/model/unit';

export function healthRatio({ hp, stats }: Unit): number {
  return hp / Math.max(1, stats.maxHp);
}

/** 1 for heroes without mana. */
export function manaRatio({ mp, stats, resourceType }: Unit): number {
  return resourceType === 'mana' ? mp / Math.max(1, stats.maxMp) : 1;
}
