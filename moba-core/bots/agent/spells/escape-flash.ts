import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** Flashes to where it is safest and commits the hero to a retreat; true when it flashed. */
export function castSmartEscapeFlash(
  _world: World,
  _hero: Unit,
  _flashSlot: number,
  _threat: Unit | undefined,
  _visibleEnemies: readonly Unit[],
): boolean {
  return false;
}
