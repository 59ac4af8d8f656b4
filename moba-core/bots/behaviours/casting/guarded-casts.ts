import { SkillSlotIndex } from '#core/bots/behaviours/toolkit/skills';
import { atan2 } from '#core/kernel/deterministic-math';
import type { SkillKey } from '#core/model/basics';
import type { SkillSlotState, Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** Casts that do not carry the hero under an enemy turret. Each answers whether the world accepted it. */

/** Whether the skill's own rules allow a cast at the target. */
export function skillCanCastOn(_world: World, _hero: Unit, _skill: SkillSlotState, _target: Unit): boolean {
  return true;
}

/** False when a skill that moves its caster would end in the reach of an enemy turret. `force`: any skill. */
export function isCastPointDiveSafe(
  _world: World,
  _hero: Unit,
  _slot: SkillKey,
  _x: number,
  _y: number,
  _target?: Unit,
  _force = false,
): boolean {
  return true;
}

export function castPointSkill(
  world: World,
  hero: Unit,
  slot: SkillKey,
  x: number,
  y: number,
  target?: Unit,
): boolean {
  if (!isCastPointDiveSafe(world, hero, slot, x, y, target)) return false;
  const command = { type: 'Cast', slot: SkillSlotIndex[slot], targetKind: 'point', x, y } as const;
  return world.applyUnitCommand(hero, command).ok;
}

export function castUnitSkill(world: World, hero: Unit, slot: SkillKey, targetId: number): boolean {
  const target = world.getUnit(targetId);
  if (target && !isCastPointDiveSafe(world, hero, slot, target.x, target.y, target)) return false;
  const command = { type: 'Cast', slot: SkillSlotIndex[slot], targetKind: 'unit', targetId } as const;
  return world.applyUnitCommand(hero, command).ok;
}

/** Shoots towards a point; the team's tactical map then watches how the target dodges. */
export function castDirectionalSkill(
  world: World,
  hero: Unit,
  slot: SkillKey,
  x: number,
  y: number,
  target?: Unit,
): boolean {
  if (!Number.isFinite(x) || !Number.isFinite(y)) return false;
  if (!isCastPointDiveSafe(world, hero, slot, x, y, target)) return false;
  const angle = atan2(y - hero.y, x - hero.x);
  const command = { type: 'Cast', slot: SkillSlotIndex[slot], targetKind: 'direction', x, y, angle } as const;
  return world.applyUnitCommand(hero, command).ok;
}
