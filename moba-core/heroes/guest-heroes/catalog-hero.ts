import type { HeroBuildData, HeroClass, HeroData, SkillData } from '#core/heroes/data/hero-data';
import type { SkillKey } from '#core/model/basics';
import type { RangeType } from '#core/model/unit-stats';

/** A hero with its own skills, all described as data. */
export interface CatalogHero {
  readonly id: string;
  readonly nameZh: string;
  readonly titleZh: string;
  readonly role: HeroClass;
  readonly coreRoles: readonly string[];
  readonly lanes: readonly string[];
  readonly resourceType: string;
  readonly rangeType: RangeType;
  readonly stats: CatalogHeroStats;
  readonly primaryColor: string;
  readonly secondaryColor: string;
  readonly skills: Readonly<Record<SkillKey, SkillData>>;
  readonly build: CatalogHeroBuild;

  /** For bots: the hero's role in fights, and its main type of damage. */
  readonly aiArchetype: 'fighter' | 'mage' | 'support' | 'assassin' | 'marksman' | 'tank';
  readonly damageProfile: 'ad' | 'ap' | 'tank';
  readonly ratings?: { readonly control: number };

  // Shown by the client only.
  readonly roleEn?: string;
  readonly damageType?: string;
  readonly vfxTheme?: string;
  /** Image address by slot: "burst", "ring", "trail" or "ult". */
  readonly vfxSprites?: Readonly<Record<string, string>>;
  readonly levelOrder?: readonly number[];
  readonly tagsZh?: readonly string[];
}

/** One or two summoner spells, and lists of items to buy. */
export interface CatalogHeroBuild extends Required<Omit<HeroBuildData, 'spells'>> {
  readonly spells: readonly [string, string?];
  readonly primaryMinors?: readonly string[];
  readonly secondaryTree?: string;
  readonly secondaryMinors?: readonly string[];
  readonly shards?: readonly string[];
}

export type CatalogHeroStats = Required<
  Pick<
    HeroData,
    | 'baseHp'
    | 'hpPerLevel'
    | 'hpRegen5'
    | 'hpRegen5PerLevel'
    | 'baseMana'
    | 'manaPerLevel'
    | 'mpRegen5'
    | 'mpRegen5PerLevel'
    | 'baseAd'
    | 'adPerLevel'
    | 'baseArmor'
    | 'armorPerLevel'
    | 'baseMr'
    | 'mrPerLevel'
    | 'baseAs'
    | 'asGrowthPct'
    | 'moveSpeed'
    | 'attackRange'
    | 'attackCooldown'
    | 'projectileSpeed'
  >
>;

/** Converts a catalog hero into the format of the hero data table. */
export function catalogHeroToHeroData(hero: CatalogHero): HeroData {
  const { runeTree, keystone } = hero.build;
  const { stats } = hero;
  return {
    id: hero.id,
    name: hero.nameZh,
    title: hero.titleZh,
    role: hero.role,
    lanes: [...hero.lanes],
    resourceType: hero.resourceType,
    rangeType: hero.rangeType,
    baseHp: stats.baseHp,
    hpPerLevel: stats.hpPerLevel,
    hpRegen5: stats.hpRegen5,
    hpRegen5PerLevel: stats.hpRegen5PerLevel,
    baseMana: stats.baseMana,
    manaPerLevel: stats.manaPerLevel,
    mpRegen5: stats.mpRegen5,
    mpRegen5PerLevel: stats.mpRegen5PerLevel,
    baseAd: stats.baseAd,
    adPerLevel: stats.adPerLevel,
    baseArmor: stats.baseArmor,
    armorPerLevel: stats.armorPerLevel,
    baseMr: stats.baseMr,
    mrPerLevel: stats.mrPerLevel,
    baseAs: stats.baseAs,
    asGrowthPct: stats.asGrowthPct,
    moveSpeed: stats.moveSpeed,
    attackRange: stats.attackRange,
    attackCooldown: stats.attackCooldown,
    projectileSpeed: stats.projectileSpeed,
    attackWindupPct: 0.2,
    collisionRadius: 64,
    primaryColor: hero.primaryColor,
    secondaryColor: hero.secondaryColor,
    skills: hero.skills,
    recommendedBuild: { spells: spellPairOf(hero.build), runeTree, keystone },
    skins: [{ id: `${hero.id}_classic` }],
  };
}

/** If a build names only one summoner spell, the second is filled in. */
export function spellPairOf({ spells }: Pick<CatalogHeroBuild, 'spells'>): readonly [string, string] {
  return [spells[0], spells[1] ?? 's_ignite'];
}
