import type { DefinedHero } from '#core/heroes/data/define-hero';
import { buildHeroDefinition } from '#core/heroes/data/hero-adapters';
import { recommendedRunePage } from '#core/heroes/data/recommended-runes';
import { aimedUnit, isValidAllyHero } from '#core/heroes/kits/kit-targets';
import { SKILL_KEYS, type SkillKey } from '#core/model/basics';
import type {
  HeroDefinition,
  HeroPassive,
  SkillCommitContext,
  SkillDefinition,
} from '#core/model/hero-definition';

/** The parts of a hero that its data record cannot express. */
export interface HeroKit {
  readonly roles: readonly string[];
  readonly passive?: Omit<HeroPassive, 'id' | 'name'>;
  readonly skills?: Partial<Readonly<Record<SkillKey, SkillChange>>>;
}

/** Fields that replace those which the data gave the skill. */
export type SkillChange = (built: SkillDefinition) => Partial<SkillDefinition>;

export type SkillEffect = (ctx: SkillCommitContext) => void;

export function buildHeroWithKit(
  data: DefinedHero,
  { roles, passive, skills = {} }: HeroKit,
): HeroDefinition {
  const built = buildHeroDefinition(data);
  const changed = SKILL_KEYS.map((slot) => {
    const skill = built.skills[slot];
    return [slot, { ...skill, ...skills[slot]?.(skill) }];
  });
  return {
    ...built,
    roles,
    defaultRunePage: recommendedRunePage(data),
    passive: { id: data.passive.id, name: data.passive.name, ...passive },
    skills: Object.fromEntries(changed) as HeroDefinition['skills'],
  };
}

/** Aims a skill at an allied hero, or at the caster if the order names nobody. */
export function aimedAtAlly(range: number): Partial<SkillDefinition> {
  return {
    targetType: 'allyUnit',
    selfTargetByDefault: true,
    castRange: range,
    indicator: { shape: 'target', range },
    canCast: (ctx) => {
      const target = aimedUnit(ctx);
      return !!target && isValidAllyHero(ctx.caster, target);
    },
  };
}

/** Adds an effect after what the skill's data describe. */
export function followedBy(effect: SkillEffect): SkillChange {
  return ({ onCommit }) => ({
    onCommit: (ctx) => {
      onCommit(ctx);
      effect(ctx);
    },
  });
}

/** Adds an effect before what the skill's data describe. */
export function precededBy(effect: SkillEffect): SkillChange {
  return ({ onCommit }) => ({
    onCommit: (ctx) => {
      effect(ctx);
      onCommit(ctx);
    },
  });
}
