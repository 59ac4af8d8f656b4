import { buildHeroDefinition, FALLBACK_HERO_SPELLS } from '#core/heroes/data/hero-adapters';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import type { SkillKey } from '#core/model/basics';
import type { HeroDefinition, SkillDefinition } from '#core/model/hero-definition';
import type { UnitBaseStats } from '#core/model/unit-stats';

/**
 * Finds the definition of a hero id: a registered one, or one built from the hero data table on first use.
 * Ids come from launch configs, so lookups use maps.
 */
export class HeroRegistry {
  private readonly defs = new Map<string, HeroDefinition>();

  /** Replaces an earlier definition of the same id but keeps its position. */
  register(def: HeroDefinition): void {
    this.defs.set(def.id, def);
  }

  registerMany(defs: readonly HeroDefinition[]): void {
    for (const def of defs) this.register(def);
  }

  get(heroId: string): HeroDefinition | undefined {
    return this.defs.get(heroId) ?? getHeroDefinitionFromData(heroId);
  }

  has(heroId: string): boolean {
    return this.defs.has(heroId) || HERO_DATA_TABLE.has(heroId);
  }

  /** Registered definitions first, then those heroes of the data table that have none. */
  list(): HeroDefinition[] {
    const all = [...this.defs.values()];
    for (const heroId of HERO_DATA_TABLE.keys()) {
      const def = this.defs.has(heroId) ? undefined : getHeroDefinitionFromData(heroId);
      if (def) all.push(def);
    }
    return all;
  }

  /** Removes all registered definitions; heroes of the data table remain available. */
  clear(): void {
    this.defs.clear();
  }
}

const builtFromData = new Map<string, HeroDefinition>();

/** The definition of a hero from its data alone, without its kit; always the same record. */
export function getHeroDefinitionFromData(heroId: string): HeroDefinition | undefined {
  const built = builtFromData.get(heroId);
  if (built) return built;
  const data = HERO_DATA_TABLE.get(heroId);
  if (!data) return undefined;
  const def = buildHeroDefinition(data);
  builtFromData.set(heroId, def);
  return def;
}

export type PartialHeroDefinition = Partial<
  Pick<HeroDefinition, 'name' | 'resourceType' | 'forms' | 'defaultForm'>
> & {
  baseStats?: Partial<UnitBaseStats>;
  skills?: Partial<Record<SkillKey, SkillDefinition>>;
};

/** A generic fighter whose skills do nothing, for unknown ids. */
export function createPlaceholderHeroDef(
  heroId: string,
  partial: PartialHeroDefinition = {},
): HeroDefinition {
  const skill = (slot: SkillKey) => partial.skills?.[slot] ?? createInertSkill(heroId, slot);
  return {
    id: heroId,
    name: partial.name || heroId,
    title: heroId,
    roles: ['fighter'],
    resourceType: partial.resourceType ?? 'mana',
    baseStats: { ...PLACEHOLDER_STATS, ...partial.baseStats },
    skills: { Q: skill('Q'), W: skill('W'), E: skill('E'), R: skill('R') },
    defaultSpells: FALLBACK_HERO_SPELLS,
    defaultForm: partial.defaultForm,
    forms: partial.forms,
  };
}

const PLACEHOLDER_STATS: UnitBaseStats = {
  hp: 600,
  hpGrowth: 90,
  mp: 350,
  mpGrowth: 40,
  hpRegen5: 7.5,
  hpRegen5Growth: 0.7,
  mpRegen5: 8,
  mpRegen5Growth: 0.6,
  ad: 62,
  adGrowth: 3.5,
  as: 0.658,
  asGrowth: 0.03,
  armor: 34,
  armorGrowth: 3.8,
  mr: 32,
  mrGrowth: 1.25,
  ms: 340,
  range: 175,
  rangeType: 'melee',
  projectileSpeed: 1600,
  attackWindupPct: 0.2,
  collisionRadius: 65,
  terrainRadius: 35,
  visionRadius: 1350,
};

function createInertSkill(heroId: string, slot: SkillKey): SkillDefinition {
  const isUltimate = slot === 'R';
  return {
    id: `${heroId}_${slot.toLowerCase()}`,
    name: `${heroId}_${slot}`,
    slot,
    targetType: 'none',
    castRange: 0,
    castTime: 0,
    cooldown: isUltimate ? [90, 75, 60] : [8, 7, 6, 5, 4],
    cost: isUltimate ? [100, 100, 100] : [40, 45, 50, 55, 60],
    onCommit: () => {},
  };
}
