import type { HeroData, HeroPassiveData, HeroSkinData, SkillData } from '#core/heroes/data/hero-data';
import { fillText } from '#core/heroes/data/hero-texts';
import { SKILL_KEYS, type SkillKey } from '#core/model/basics';

/**
 * A hero as written in its data file. `defineHero` adds ids, single values for the lists per rank, the
 * default skin, and the numbers in the texts.
 */
export interface HeroRecord extends Omit<HeroData, 'passive' | 'skills' | 'skins' | 'forms'> {
  readonly title: string;
  readonly passive: Omit<HeroPassiveData, 'id'>;
  readonly skills: Readonly<Record<SkillKey, SkillRecord>>;
  readonly classicSkin: Required<Pick<HeroSkinData, 'theme' | 'capeColor' | 'metalness'>>;
}

export interface SkillRecord extends Omit<SkillData, DerivedSkillField> {
  readonly description: string;
  readonly cooldowns: readonly number[];
  /** Resource taken by a cast, the same at every rank; 0 when absent. */
  readonly cost?: number;
  readonly adRatio?: number;
  readonly apRatio?: number;
}

type DerivedSkillField =
  | 'id'
  | 'slot'
  | 'description'
  | 'cooldown'
  | 'cooldowns'
  | 'manaCost'
  | 'costs'
  | 'damage'
  | 'adRatio'
  | 'apRatio';

/** The type of a hero's data with exactly the optional fields that its record has, for the hero's kit. */
export type DefinedHero<T extends HeroRecord = HeroRecord> = HeroData & {
  readonly id: T['id'];
  readonly title: string;
  readonly passive: HeroPassiveData & T['passive'];
  readonly skills: { readonly [Slot in SkillKey]: SkillData & T['skills'][Slot] & { readonly id: string } };
};

export function defineHero<T extends HeroRecord>(record: T): DefinedHero<T> {
  const { id, title, passive, skills, classicSkin, ...rest } = record;
  const { primaryColor, secondaryColor, accentColor } = record;
  const colors = { primaryColor, secondaryColor, accentColor };
  const skin = { id: `${id}_classic`, name: title, tier: '经典', priceCoupon: 0 };
  return {
    price: { spiritStone: 0, coupon: 0 },
    baseAp: 0,
    apPerLevel: 0,
    baseCrit: 0,
    collisionRadius: 65,
    selectRadius: 85,
    ...rest,
    id,
    title,
    passive: { ...passive, id: `${id}_p`, description: fillText(passive.description, passive.numbers) },
    skills: Object.fromEntries(SKILL_KEYS.map((slot) => [slot, completeSkill(id, slot, skills[slot])])),
    skins: [{ ...skin, ...colors, ...classicSkin }],
  } as unknown as DefinedHero<T>;
}

function completeSkill(heroId: string, slot: SkillKey, record: SkillRecord): SkillData {
  const { cost = 0, cooldowns, damages, ...rest } = record;
  const skill: SkillData = {
    adRatio: 0,
    apRatio: 0,
    ...rest,
    id: `${heroId}_${slot.toLowerCase()}`,
    slot,
    cooldown: cooldowns[0] ?? 0,
    cooldowns,
    manaCost: cost,
    costs: cooldowns.map(() => cost),
    damage: damages?.[0] ?? 0,
    damages,
  };
  return { ...skill, description: fillText(record.description, record.numbers, skill) };
}
