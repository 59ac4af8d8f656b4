import { SKILL_KEYS } from '#core/model/basics';
import type { SkillDefinition } from '#core/model/hero-definition';
import type { Unit } from '#core/model/unit';

/**
 * The hero's skill that a damage key belongs to: the key is the skill's id, or the id with a suffix.
 * Skills of other forms and of recasts count while they are in their slot.
 */
export function findSkillForSourceKey(
  hero: Unit,
  sourceKey: string,
): { slot: number; def: SkillDefinition } | undefined {
  for (let slot = 0; slot < SKILL_KEYS.length; slot++) {
    const key = SKILL_KEYS[slot]!;
    for (const def of [hero.heroDef?.skills[key], hero.skills?.[key].def]) {
      if (def && (sourceKey === def.id || sourceKey.startsWith(`${def.id}_`))) return { slot, def };
    }
  }
  return undefined;
}

/** 0 to 3 for Q, W, E, R. */
export function skillSlotForSourceKey(hero: Unit, sourceKey: string | undefined): number | undefined {
  return sourceKey === undefined ? undefined : findSkillForSourceKey(hero, sourceKey)?.slot;
}
