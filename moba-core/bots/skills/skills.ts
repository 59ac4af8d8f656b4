import { checkSkillReady, valueAtRank } from '#core/combat/casts';
import type { SkillData } from '#core/heroes/data/hero-data';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import type { SkillKey } from '#core/model/basics';
import { canSwitchForm } from '#core/model/crowd-control';
import type { SkillSlotState, Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** Queries about a hero's skills. */

/** The range at the skill's rank; 0 for a skill not yet learned. */
export function skillCastRange({ def, rank }: SkillSlotState): number {
  const { castRange } = def;
  if (typeof castRange === 'number') return castRange;
  return castRange && rank > 0 ? valueAtRank(castRange, rank) : 0;
}

export function skillRangeOr({ skills }: Unit, slot: SkillKey, fallback: number): number {
  return (skills && skillCastRange(skills[slot])) || fallback;
}

/** How far a skill has an effect: the radius for instant self-casts, otherwise the range. */
export function skillEffectiveRadius(hero: Unit, skill: SkillSlotState, kitSkill?: SkillData): number {
  const { targetType, indicator } = skill.def;
  const range = skillCastRange(skill);
  if (targetType !== 'self' && targetType !== 'none') return range;
  return indicator?.radius ?? (range || kitSkill?.radius || hero.stats.range);
}

export function isSkillReady(world: World, hero: Unit, slot: SkillKey): boolean {
  const skill = hero.skills?.[slot];
  if (!skill || !hero.alive) return false;
  return checkSkillReady(hero, skill.def, skill, world.mode.zeroSkillCost) === 'OK';
}

/** The data of the skill currently in the slot; undefined if it has been temporarily replaced. */
export function getKitSkillRecord(hero: Unit, slot: SkillKey): SkillData | undefined {
  const { heroId = '', form, skills } = hero;
  const data = HERO_DATA_TABLE.get(heroId);
  if (!data || !skills) return undefined;
  const formSkills = slot === 'R' ? undefined : data.forms?.[form]?.skills[slot];
  const record = formSkills ?? data.skills[slot];
  const recordId = record.id ?? `${heroId}_${slot.toLowerCase()}`;
  return recordId === skills[slot].def.id ? record : undefined;
}

/** Whether a hero with two forms could reach the target better in the other form. */
export function isFormSwitchUseful(hero: Unit, distance: number): boolean {
  const forms = Object.values(hero.heroDef?.forms ?? {});
  if (forms.length !== 2 || !canSwitchForm(hero)) return false;
  const other = forms.find(({ id }) => id !== hero.form);
  if (!other) return false;
  if (other.rangeType === 'ranged') {
    return distance > hero.stats.range + 140 && distance <= other.attackRange + 80;
  }
  return distance <= other.attackRange + 50 && hero.hp >= 0.55 * hero.stats.maxHp;
}

/** Skills that reveal an area. */
export function isScoutingSkillId(skillId: string): boolean {
  return skillId.includes('scout') || skillId.includes('reveal') || skillId.includes('hawk');
}
