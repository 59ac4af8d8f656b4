import { atan2 } from '#core/kernel/deterministic-math';
import { SKILL_KEYS, type SkillKey } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { CastCommand } from '#core/model/unit-command';

/** The order a player would give to cast the hero's skill at the unit, however the skill is aimed. */
export function castOrderAt(hero: Unit, slot: SkillKey, target: Unit): CastCommand {
  const order = { type: 'Cast', slot: SKILL_KEYS.indexOf(slot) } as const;
  switch (hero.skills?.[slot].def.targetType) {
    case 'enemyUnit':
      return { ...order, targetKind: 'unit', targetId: target.id };
    case 'ground':
      return { ...order, targetKind: 'point', x: target.x, y: target.y };
    case 'direction':
      return { ...order, targetKind: 'direction', angle: atan2(target.y - hero.y, target.x - hero.x) };
    default:
      return { ...order, targetKind: 'none' };
  }
}
