import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** Casts a cheap damaging skill at a minion, a monster or a hero while the mana lasts. */
export function castWaveClearSkill(
  _world: World,
  _hero: Unit,
  _target: Unit,
  _relaxedManaFloor = false,
): boolean {
  return false;
}
