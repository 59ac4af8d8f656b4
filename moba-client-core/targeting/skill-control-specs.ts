import type { TargetFilter } from '#client/targeting/cast-targets';
import { isSpellRecasting } from '#client/targeting/spell-control-specs';
import { castRangeAtRank } from '#core/combat/casts';
import { sharedHeroRegistry } from '#core/heroes/hero-roster';
import type { SkillCcRules } from '#core/model/cast-permission';
import { type SkillIndicator, type SkillTargetType, skillOfForm } from '#core/model/hero-definition';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import type { SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';

/** How a hero's skill is aimed on a touch screen. */
export interface SkillControlSpec extends SkillCcRules {
  /** Absent if the hero's skills are unknown. */
  id?: string;
  targetType: SkillTargetType;
  castRange: number;
  castTime: number;
  isMobility: boolean;
  isEscapeMobility: boolean;
  indicator?: SkillIndicator;
}

type Detail = SelfHeroHudDetail | null | undefined;

const UNKNOWN_RANGE = 800;
const UNIT_FILTERS: Partial<Record<SkillTargetType, TargetFilter>> = {
  enemyUnit: 'enemy',
  allyUnit: 'ally',
  anyUnit: 'any',
};
/** Skills for allies that cannot be cast on oneself. */
const FOR_OTHERS_ONLY: ReadonlySet<string | undefined> = new Set(['tangseng_w']);

/** For the current rank of the skill and the current form of the hero. */
export function getSkillIndicatorSpec(
  heroId: string | undefined,
  slot: number,
  self?: Detail,
  formId?: string,
): SkillControlSpec {
  const hero = sharedHeroRegistry.get(heroId ?? '');
  const skill = skillOfForm(hero, formId ?? self?.formId ?? hero?.defaultForm, slot);
  const { id, indicator, castTime = 0, isMobility = false, isEscapeMobility = false } = skill ?? {};
  const { castableWhileCC, canCastWhileSilenced } = skill ?? {};
  const targetType = isSpellRecasting(self, slot) ? 'self' : (skill?.targetType ?? 'direction');
  const toldRange = self?.skillRanges[slot] ?? UNKNOWN_RANGE;
  let castRange = skill ? (castRangeAtRank(skill, self?.skillLevels[slot] ?? 1) ?? 0) : toldRange;
  if (indicator?.range !== undefined) castRange = indicator.range;
  else if (castRange <= 0 && indicator?.shape === 'selfAoe') castRange = indicator.radius ?? 0;
  else if (castRange <= 0) castRange = needsNoAim(targetType) ? 0 : toldRange;
  return {
    id,
    targetType,
    castRange,
    castTime,
    isMobility,
    isEscapeMobility,
    castableWhileCC,
    canCastWhileSilenced,
    indicator,
  };
}

/** The same for a hero from a frame. */
export function skillInSlot(
  hero: InterpolatedUnit | undefined,
  self: Detail,
  slot: number,
): SkillControlSpec {
  return getSkillIndicatorSpec(self?.heroId ?? hero?.heroId, slot, self, hero && formOf(hero, self));
}

/** Undefined for the hero's default form. */
export function formOf(hero: InterpolatedUnit, self: Detail): string | undefined {
  return self?.formId ?? hero.formId ?? (hero.subType === 1 ? 'cannon' : undefined);
}

export function needsNoAim(targetType: SkillTargetType): boolean {
  return targetType === 'self' || targetType === 'none';
}

/** The possible targets of a skill; undefined for skills without a target unit. */
export function unitFilterOf({ id, targetType }: SkillControlSpec): TargetFilter | undefined {
  return FOR_OTHERS_ONLY.has(id) ? 'allyOther' : UNIT_FILTERS[targetType];
}
