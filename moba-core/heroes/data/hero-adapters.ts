/*
 * Turns one hero's data into the definition used by the simulation, filling in a default for each
 * optional statistic that is absent. Base statistics, skills and forms are built separately and
 * merged into one object. The skills of forms go through the same factory as the main ones, under
 * the same hero id, but are kept apart from the forms' attack values. Nothing is stored between
 * calls, so the result depends on the data and the constants here.
 */
import type { HeroData } from '#core/heroes/data/hero-data';
import { buildSkillDefinition } from '#core/heroes/skills/skill-factory';
import type { ResourceType } from '#core/model/basics';
import type { FormSkills, HeroDefinition, HeroForm } from '#core/model/hero-definition';
import type { UnitBaseStats } from '#core/model/unit-stats';

/** Attacks from this range on are ranged unless the data say otherwise. */
const RANGED_FROM = 350;
/**
 * Keeps the division below finite for a cooldown of 0 and limits derived attack speeds to 2.5; a
 * given `baseAs` is not limited by it.
 */
const MIN_ATTACK_COOLDOWN_SEC = 0.4;
const HERO_TERRAIN_RADIUS = 35;
/**
 * Used when the hero has no recommended build, or one without spells.
 */
export const FALLBACK_HERO_SPELLS: readonly [string, string] = ['s_ignite', 's_flash'];

/** Builds the definition of a hero from its data, without a passive. */
export function buildHeroDefinition(data: HeroData): HeroDefinition {
  const { id, skills } = data;
  return {
    id,
    name: data.name,
    title: data.title ?? data.name,
    roles: [data.role],
    resourceType: resourceTypeOf(data.resourceType),
    baseStats: buildBaseStats(data),
    skills: {
      Q: buildSkillDefinition(id, skills.Q),
      W: buildSkillDefinition(id, skills.W),
      E: buildSkillDefinition(id, skills.E),
      R: buildSkillDefinition(id, skills.R),
    },
    defaultSpells: data.recommendedBuild?.spells ?? FALLBACK_HERO_SPELLS,
    ...buildForms(data),
  };
}

/** Without a named growth curve, heroes use the common nonlinear one. */
function buildBaseStats(data: HeroData): UnitBaseStats {
  // Resolved before the object is built because the default projectile speed depends on it: 1600
  // for ranged heroes, 0 for melee ones.
  const rangeType = data.rangeType ?? (data.attackRange >= RANGED_FROM ? 'ranged' : 'melee');
  return {
    hp: data.baseHp,
    hpGrowth: data.hpPerLevel,
    mp: data.baseMana,
    mpGrowth: data.manaPerLevel,
    hpRegen5: data.hpRegen5 ?? 6.5,
    hpRegen5Growth: data.hpRegen5PerLevel ?? 0.6,
    mpRegen5: data.mpRegen5 ?? 7,
    mpRegen5Growth: data.mpRegen5PerLevel ?? 0.45,
    ad: data.baseAd,
    adGrowth: data.adPerLevel,
    as: data.baseAs ?? attackSpeedFromCooldown(data.attackCooldown),
    asGrowth: (data.asGrowthPct ?? 2.2) / 100,
    armor: data.baseArmor,
    armorGrowth: data.armorPerLevel,
    mr: data.baseMr,
    mrGrowth: data.mrPerLevel,
    ms: data.moveSpeed,
    range: data.attackRange,
    rangeType,
    projectileSpeed: data.projectileSpeed ?? (rangeType === 'ranged' ? 1600 : 0),
    attackWindupPct: data.attackWindupPct ?? 0.2,
    collisionRadius: data.collisionRadius ?? 65,
    terrainRadius: HERO_TERRAIN_RADIUS,
  };
}

/**
 * Rounds to three decimals: 1.56 seconds give 1000 / 1.56 = 641.03, then 641, and so 0.641 attacks
 * per second.
 */
function attackSpeedFromCooldown(cooldownSec: number): number {
  return Math.round(1000 / Math.max(MIN_ATTACK_COOLDOWN_SEC, cooldownSec)) / 1000;
}

function buildForms(data: HeroData): Pick<HeroDefinition, 'forms' | 'formSkills' | 'defaultForm'> {
  const entries = Object.entries(data.forms ?? {});
  // An empty record of forms counts as none, so `forms` and `formSkills` stay absent rather than
  // empty.
  if (!data.forms || entries.length === 0) return { defaultForm: 'default' };
  const forms: Record<string, HeroForm> = {};
  const formSkills: Record<string, FormSkills> = {};
  for (const [key, form] of entries) {
    const { rangeType, attackRange, projectileSpeed, attackWindupPct, skills } = form;
    forms[key] = { id: form.id ?? key, rangeType, attackRange, projectileSpeed, attackWindupPct };
    // Forms have no R of their own; their data type excludes it.
    formSkills[key] = {
      Q: buildSkillDefinition(data.id, skills.Q),
      W: buildSkillDefinition(data.id, skills.W),
      E: buildSkillDefinition(data.id, skills.E),
    };
  }
  // The hero starts in the form written first, named by its key and not by its `id`. Keys that
  // look like integers would be moved to the front by `Object.entries`.
  return { forms, formSkills, defaultForm: entries[0]?.[0] };
}

function resourceTypeOf(value: string | undefined): ResourceType {
  return value === 'energy' || value === 'none' ? value : 'mana';
}
