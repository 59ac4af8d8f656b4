/*
 * Compacts the unit list in one pass, keeping its order and the same array, so holders of the list
 * see the result. The id lookup and hero list are updated along with it.
 */
import { isMatchHero } from '#core/combat/unit-death';
import type { Unit } from '#core/model/unit';
import { isStructure } from '#core/model/unit-kinds';
import type { MatchWorld } from '#core/world/match-world';

/** Removes dead units that do not respawn from the world's lists, in place. */
export function pruneDeadTransientUnits(world: MatchWorld): void {
  const { units } = world;
  let kept = 0;
  for (let i = 0; i < units.length; i++) {
    const unit = units[i]!;
    if (unit.alive || staysWhenDead(unit)) {
      units[kept++] = unit;
      continue;
    }
    world.unitById.delete(unit.id);
    if (unit.kind === 'hero') world.heroes.splice(world.heroes.indexOf(unit), 1);
  }
  // With five units and two removed, the three survivors fill the first places and this cuts off
  // the leftovers.
  units.length = kept;
}

function staysWhenDead(unit: Unit): boolean {
  return isStructure(unit) || isMatchHero(unit);
}
