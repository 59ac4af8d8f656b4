import { cos, sin } from '#core/kernel/deterministic-math';
import type { Unit } from '#core/model/unit';

/** About 110 degrees away from where the pioneer looks. */
const BEHIND = -0.35;

/** Whether the hero stands where a pioneer's rear eye can be hit. */
export function isStruckFromBehind(pioneer: Unit, hero: Unit): boolean {
  const dx = hero.x - pioneer.x;
  const dy = hero.y - pioneer.y;
  const distance = Math.sqrt(dx * dx + dy * dy);
  if (distance < 0.0001) return false;
  return (dx * cos(pioneer.facing) + dy * sin(pioneer.facing)) / distance < BEHIND;
}
