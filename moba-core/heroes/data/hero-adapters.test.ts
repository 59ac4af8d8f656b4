/*
 * Checks how hero data become a definition, by overriding single fields of one minimal hero and
 * comparing only the parts a case is about. The catalog case goes through two conversions, first
 * into hero data and then into a definition, so it covers values that the first step fixes before
 * the second could apply its own defaults.
 */
import { describe, expect, it } from 'vitest';
import { levelGrowthFactor } from '#core/combat/stat-growth';
import { buildHeroDefinition } from '#core/heroes/data/hero-adapters';
import type { HeroData, SkillData } from '#core/heroes/data/hero-data';
import type { CatalogHero } from '#core/heroes/guest-heroes/catalog-hero';
import { catalogHeroToHeroData } from '#core/heroes/guest-heroes/catalog-hero';
import type { SkillKey } from '#core/model/basics';

/**
 * The overrides come last, so a case can set an id or replace any of the neutral numbers.
 */
const skill = (slot: SkillKey, rest: Partial<SkillData> = {}): SkillData => ({
  slot,
  name: slot,
  cooldown: 10,
  manaCost: 50,
  damage: 0,
  adRatio: 0,
  apRatio: 0,
  ...rest,
});

/**
 * Optional fields are left out on purpose of the defaults: each value a case sees for them was
 * filled in by the builder.
 */
const HERO: HeroData = {
  id: 'tester',
  name: '试',
  role: '战士',
  baseHp: 600,
  hpPerLevel: 100,
  baseMana: 300,
  manaPerLevel: 40,
  baseAd: 60,
  adPerLevel: 3,
  baseArmor: 30,
  armorPerLevel: 4,
  baseMr: 30,
  mrPerLevel: 1,
  moveSpeed: 340,
  attackRange: 175,
  attackCooldown: 1.56,
  skills: { Q: skill('Q'), W: skill('W'), E: skill('E'), R: skill('R') },
};

describe('heroes from data', () => {
  // The rows sit on the edges of the rules: range 350 is the first ranged one, and a cooldown of
  // 0.25 is raised to 0.4, which gives 1 / 0.4 = 2.5 attacks per second.
  it.each<[Partial<HeroData>, object]>([
    [{ attackRange: 350 }, { rangeType: 'ranged', projectileSpeed: 1600 }],
    [{ attackRange: 349 }, { rangeType: 'melee', projectileSpeed: 0 }],
    [{ attackCooldown: 1.56 }, { as: 0.641 }],
    [{ attackCooldown: 0.25 }, { as: 2.5 }],
    [{ asGrowthPct: 3 }, { asGrowth: 0.03, hpRegen5: 6.5, collisionRadius: 65, terrainRadius: 35 }],
  ])('%j gives the base stats %j', (data, stats) => {
    expect(buildHeroDefinition({ ...HERO, ...data }).baseStats).toMatchObject(stats);
  });

  it('grow on the slow early curve', () => {
    const { growthCurve } = buildHeroDefinition(HERO).baseStats;
    expect(levelGrowthFactor(6, growthCurve)).toBeCloseTo(3.95);
  });

  it('start in their first form, and carry its skills', () => {
    const form = {
      rangeType: 'melee',
      attackRange: 150,
      projectileSpeed: 0,
      attackWindupPct: 0.2,
      skills: { Q: skill('Q', { id: 'tester_hammer_q' }), W: skill('W'), E: skill('E') },
    } as const;
    // The first form has no id and takes its key, while the second keeps its own id "gun" but is
    // still found under "cannon".
    const def = buildHeroDefinition({ ...HERO, forms: { hammer: form, cannon: { ...form, id: 'gun' } } });
    expect(def.defaultForm).toBe('hammer');
    expect(def.forms?.cannon?.id).toBe('gun');
    expect(def.formSkills?.hammer?.Q.id).toBe('tester_hammer_q');
    expect(buildHeroDefinition(HERO)).toMatchObject({
      defaultForm: 'default',
      defaultSpells: ['s_ignite', 's_flash'],
      resourceType: 'mana',
      title: '试',
    });
    // An unknown resource falls back to mana instead of failing.
    expect(buildHeroDefinition({ ...HERO, resourceType: 'rage' }).resourceType).toBe('mana');
  });

  it('come from the catalog with a fixed body and windup', () => {
    const { name, role, skills, ...stats } = HERO;
    const hero = {
      id: 'guest',
      nameZh: name,
      titleZh: '客',
      role,
      lanes: ['mid'],
      rangeType: 'ranged',
      stats: { ...stats, baseAs: 0.7, projectileSpeed: 1800, collisionRadius: 99 },
      skills,
      build: { spells: ['s_flash', 's_heal'], runeTree: 'pojun', keystone: 'r_k_conq' },
    } as unknown as CatalogHero;
    const def = buildHeroDefinition(catalogHeroToHeroData(hero));
    expect(def).toMatchObject({ id: 'guest', title: '客', defaultSpells: ['s_flash', 's_heal'] });
    // The radius of 99 in the record is ignored, and the given attack speed of 0.7 wins over the
    // 0.641 that the cooldown of 1.56 would yield.
    expect(def.baseStats).toMatchObject({ collisionRadius: 64, attackWindupPct: 0.2, as: 0.7 });
  });
});
