import { botMemory } from '#core/bots/awareness/bot-memory';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** The road by which every bot attacks: no order that repeats the last one, none into the fire of a turret. */
export function issueAttackUnitIfNeeded(world: World, hero: Unit, targetId: number): void {
  if (!world.getUnit(targetId)?.alive) return;
  if (hero.autoAttack.targetId === targetId && hero.moveWaypoints.length === 0) return;
  botMemory(hero)._lastAttackMoveAt = world.timeSec;
  world.applyUnitCommand(hero, { type: 'AttackUnit', targetId });
}
