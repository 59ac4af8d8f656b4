import type { SkillKey } from '#core/model/basics';
import type { SkillSlotState, Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** Skills that help: whom to heal or shield, and the reflexes that do so outside a combo. */

export type AllyFilter = (ally: Unit) => boolean;

/** The ally in reach that needs a heal or shield most. */
export function pickHealShieldTarget(
  _world: World,
  _hero: Unit,
  _skill: SkillSlotState,
  _allies: readonly Unit[],
  _enemies: readonly Unit[],
  _filter: AllyFilter,
): Unit | undefined {
  return undefined;
}

/** The same among the allies to whom the hero may safely go. */
export function pickSkillHealTarget(
  _world: World,
  _hero: Unit,
  _slot: SkillKey,
  _allies: readonly Unit[],
  _enemies: readonly Unit[],
): Unit | undefined {
  return undefined;
}

/** Casts a skill that is meant for allies on the one that needs it. */
export function tryAllyTargetedSkill(_world: World, _hero: Unit, _allies: readonly Unit[]): boolean {
  return false;
}

/** Casts a skill that protects the hero itself when it is under pressure. */
export function tryDefensiveSelfSkill(_world: World, _hero: Unit): boolean {
  return false;
}
